#pragma once

#include "core/text/ZyString.h"

class ZyControl;

// Manuals are made from what a window shows at this moment, so the control must have one. Failures throw.

/// Writes a web page with the picture and the help text of the control and of all that is visible inside it. Unless the
/// window is a dialog, each kind of control among them is explained, too. The pictures go into "images" beside it.
///
/// The documents "DTAGS" (in the head), "DBEGIN", "DBEGINMAIN" (only for a plug-in's editor) and "DEND" frame the page.
/// Developers add their own HTML as "GENDOC_INTRO.txt", "GENDOC_MIDI.txt", "GENDOC_1.txt" to "GENDOC_9.txt" and
/// "GENDOC_OUTRO.txt", in the folder that "DocumentationInserts" names in the configuration of all plug-ins.
void ZyGenerateDocumentation(const ZyControl& control, const ZyString& path);

/// The control's name as that of a file or a folder.
ZyString ZyGetManualName(const ZyControl& control);
/// Writes "NAME_documentation.htm" into a folder that need not exist, and returns its path.
ZyString ZyWriteManualInto(const ZyControl& control, const ZyString& folder);

/// Saves a picture of the control's window in the home folder, under the product's name and the first free number.
void ZySaveWindowSnapshot(ZyControl& control);
