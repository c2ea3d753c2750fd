#pragma once

#include "io/ZyXMLItem.h"

#include <stop_token>

class ZyStream;

// A list holds "preset" elements, also inside of "Directory" elements, which are its folders. To keep them small, a
// preset can hold its own document as compressed text: then it has only its name, the attribute "compressed", and the
// index of its exchange.

/// An attribute. Presets of the user's own lack it until they are sent; then it is 0, as for those of an old list. Else
/// it numbers the exchange that brought the preset. At the list itself it says where the next exchange begins.
inline constexpr std::u16string_view zyExchangeIndex = u"ExchangeIndex";
/// An attribute of a list: when its last exchange began.
inline constexpr std::u16string_view zyLastExchange = u"LastOnlineExchange";
/// An attribute of a plug-in's presets, and of settings that leave it: its name.
inline constexpr const char* zySettingsOwner = "ZyPlugin";

bool ZyIsPreset(const ZyXMLItem& item);
bool ZyIsPresetFolder(const ZyXMLItem& item);

// What lies directly in a folder, as ZyXMLItem::GetSubItems gives it.

auto ZyGetPresets(auto& folder) { return folder.GetSubItems("preset"); }
auto ZyGetPresetFolders(auto& folder) { return folder.GetSubItems("Directory"); }

const ZyXMLItem* ZyFindPresetFolder(const ZyXMLItem& parent, const ZyString& name); ///< Null when there is none.
ZyXMLItem& ZyAddPresetFolder(ZyXMLItem& parent, const ZyString& name);

/// A preset that has no settings yet, and the attributes of another one. The online exchange takes it as new.
ZyXMLItem ZyMakeBlankPreset(const ZyXMLItem& replaced);

bool ZyIsCompressed(const ZyXMLItem& preset);
void ZyCompressPreset(ZyXMLItem& preset);
/// Compresses all presets below the root and returns how many it changed. It stops at a preset without a name and
/// returns 0.
int ZyCompressPresets(ZyXMLItem& root);

/// A list that somebody else has made. Presets that hold more than the settings of one object may are left out, and the
/// others compressed at once. When it is told to stop, it throws.
struct ZyForeignPresets
{
    explicit ZyForeignPresets(ZyStream& document, const std::stop_token& stop = {});

    int leftOut = 0;
    ZyXMLItem list;
};

/// The folder's own presets, then those of each folder in it.
std::vector<ZyXMLItem*> ZyCollectPresets(ZyXMLItem& folder);
std::vector<const ZyXMLItem*> ZyCollectPresets(const ZyXMLItem& folder);

/// The preset as it was before it was compressed. Throws when it is damaged.
ZyXMLItem ZyGetPresetContent(const ZyXMLItem& preset);

/// The root of the list that holds the element.
const ZyXMLItem& ZyGetTopFolder(const ZyXMLItem& item);

/// The preset's position in the order of ZyCollectPresets, within the list that holds it.
int ZyGetPresetIndex(const ZyXMLItem& preset);

/// All that the preset holds, the name under which it was stored included, as a list keeps it.
ZyString ZyGetCompressedText(const ZyXMLItem& preset);

/// A number above 0 that belongs to what the preset holds, its name included, wherever it is. As in ZyCurrentPreset.
int ZyGetPresetMark(const ZyXMLItem& preset);

/// Whether two presets, or two folders with all that is in them, hold the same. Compression and the marks of the online
/// exchange make no difference.
bool ZyHoldTheSame(const ZyXMLItem& a, const ZyXMLItem& b);

// Both look for an element of an earlier reading of the list, from its old position on; null when it is gone.

/// A folder is known by its name and those above it. Among namesakes it is the one that holds the same.
const ZyXMLItem* ZyFindFolderAgain(const ZyXMLItem& list, const ZyXMLItem& folder);
ZyXMLItem* ZyFindFolderAgain(ZyXMLItem& list, const ZyXMLItem& folder);
const ZyXMLItem* ZyFindPresetAgain(const ZyXMLItem& list, const ZyXMLItem& preset);
ZyXMLItem* ZyFindPresetAgain(ZyXMLItem& list, const ZyXMLItem& preset);

/// Adds the source's presets that the target lacks, folder by folder, marked with the index of an exchange. Returns how
/// many. Presets are known by their names; those without one, by what they hold. When it is told to stop, it throws.
int ZyMergePresets(ZyXMLItem& target, const ZyXMLItem& source, int exchangeIndex, const std::stop_token& stop = {});
