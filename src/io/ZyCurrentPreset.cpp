/*
 * Keeps a preset's index and mark as two attributes of an object's settings. The index attribute
 * tells whether the pair is there at all: without it, loading and resetting do nothing.
 */
#include "io/ZyCurrentPreset.h"

#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

namespace
{
constexpr const char *indexName = "CurrentPresetIndex", *markName = "CurrentPresetMark";
} // namespace

void ZyCurrentPreset::StoreToXml(ZyXMLItem& settings) const
{
    settings.SetAttributeInt(indexName, index);
    ZyWriteUnless(0, settings, markName, mark); // So a project of an older version stays as it was.
}

void ZyCurrentPreset::LoadFromXml(const ZyXMLItem& settings)
{
    if (settings.HasAttribute(indexName))
        *this = {settings.GetAttributeInt(indexName), settings.GetAttributeInt(markName)};
}

void ZyCurrentPreset::RemoveFromXml(ZyXMLItem& settings)
{
    settings.RemoveAttribute(indexName);
    settings.RemoveAttribute(markName);
}

void ZyCurrentPreset::ResetInXml(ZyXMLItem& settings)
{
    // Without this check, settings that never named a preset would gain an index of 0.
    if (settings.HasAttribute(indexName))
        ZyCurrentPreset().StoreToXml(settings);
}
