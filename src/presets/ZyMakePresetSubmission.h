#pragma once

#include "io/network/ZySendNote.h"

class ZyPresetManager;

/// The note that offers the present settings of the manager's object to the makers, as a test preset with its author.
ZyNote ZyMakePresetSubmission(const ZyPresetManager& manager, const ZyPresetAuthor& author);
