#pragma once

#include "gui/base/ZyContentData.h"

class ZyControl;

/// What stands for a preset in lists and menus, or nothing to leave it out. The preset is never compressed; the control
/// has the style to scale with. Where it throws, the list shows that the preset is damaged.
using ZyPresetPicture = std::function<std::optional<ZyContentData>(const ZyXMLItem& preset, const ZyControl& view)>;

/// What a list or a tree shows for a name of any length, or for none.
ZyString ZyMakeShownName(const ZyString& name, const char* unnamed);

/// The preset's picture, or without such a function its name.
std::optional<ZyContentData> ZyGetPresetEntry(const ZyXMLItem& preset, const ZyPresetPicture& picture,
                                              const ZyControl& view);
