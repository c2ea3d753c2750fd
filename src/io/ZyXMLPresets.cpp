#include "io/ZyXMLPresets.h"

#include "io/ZyXMLItemTreeIterator.h"

static void CompressPreset(ZyXMLItem& preset)
{
    ZyXMLItem compressed(preset.GetName());
    compressed.SetAttribute("name", preset.GetRequiredAttribute("name"));
    compressed.SetAttribute("compressed", "1");
    compressed.StoreAsHexText(preset);
    preset = std::move(compressed);
}

int CompressPresets(ZyXMLItem& root)
{
    int count = 0;
    ZyXMLItemTreeIterator items(root);
    while (ZyXMLItem* item = items.Next())
    {
        if (!item->IsNamed("preset"))
            continue;
        if (!item->HasAttribute("name"))
            return 0;
        if (item->HasAttribute("compressed"))
            continue;
        CompressPreset(*item);
        ++count;
    }
    return count;
}

std::vector<ZyXMLItem*> CollectPresets(const ZyXMLItem& folder)
{
    std::vector<ZyXMLItem*> presets;
    for (ZyXMLItem& preset : folder.GetSubItems("preset"))
        presets.push_back(&preset);
    for (const ZyXMLItem& subfolder : folder.GetSubItems("Directory"))
    {
        const auto inner = CollectPresets(subfolder);
        presets.insert(presets.end(), inner.begin(), inner.end());
    }
    return presets;
}
