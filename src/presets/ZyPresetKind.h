#pragma once

#include "core/text/ZyString.h"

#include <functional>

class ZyXMLItem;
struct ZyCurrentPreset;

/// What sets the presets of one object apart from those of others. How they look in a list is up to its ZyPresetBar.
struct ZyPresetKind
{
    /// Such as "ZySignalGenerator". It names the list's file, so all objects of one type share their presets.
    ZyString type;
    /// Writes the object's settings into a "preset" element. When that replaces another one, it still has the other's
    /// attributes: remove those that would be left out.
    std::function<void(ZyXMLItem& preset)> store;
    /// Takes the settings of a preset, which is never compressed. It may be damaged, or a wild mix of others: read it
    /// into a copy and swap, and throw with the object unchanged when it is of no use.
    std::function<void(const ZyXMLItem& preset)> load;
    /// Writes only what presets of no other kind hold: by that an archive is known. Needed where `store` writes more.
    std::function<void(ZyXMLItem& preset)> storeOwn = {};
    /// Off for presets that are shown as pictures, or whose settings hold a name.
    bool asksForName = true;
    /// Where the object itself keeps the manager's current preset, which then changes with its settings.
    ZyCurrentPreset* current = nullptr;
    /// Called when the object's settings have been stored as a preset of the list, which is now the current one: those
    /// that hold the manager's current preset have changed.
    std::function<void()> onStored = {};
    /// Asked when the preset window opens: whether it may start the regular online exchange.
    std::function<bool()> exchangesOnline = {};
    int exchangeIntervalDays = 7;
};
