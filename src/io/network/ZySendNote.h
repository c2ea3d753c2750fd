#pragma once

#include "io/network/ZyWebService.h"

#include <stop_token>

class ZyStream;

/// A message to the makers.
struct ZyNote
{
    ZyString subject;
    ZyString email; ///< The sender's address; may be empty.
    ZyString text;
    ZyString attachmentName = {}; ///< Without a name, nothing is attached.
    ZyString attachment = {};
    bool isAttachmentHexadecimal = false;
};

/// What somebody who submits a preset tells of himself. Every part may be empty.
struct ZyPresetAuthor
{
    ZyString name, email, website, notes;
};

/// A note that carries a preset, which is read from the stream's start.
ZyNote ZyMakePresetNote(const ZyPresetAuthor& author, ZyStream& preset, const ZyString& subject,
                        const ZyString& attachmentName);

/// Returns when the service has accepted the note. Throws its own text when it refuses.
void ZySendNote(const ZyNote& note, const ZyWebService& service, std::stop_token stop = {});
