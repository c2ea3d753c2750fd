#include "gui/lists/ZyViewItem.h"

#include "gui/lists/ZyListAttributes.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

void ZyViewItem::SetContent(ZyContentData content)
{
    m_content = std::move(content);
    if (const std::uint8_t placement = m_content.GetTextPlacement(); placement & ZyTextSingleLine)
        m_content.SetTextPlacement(placement | ZyTextEllipsis);
}

ZyCheckBoxState ZyViewItem::GetToggledCheck() const
{
    return check == ZyCheckBoxState::Off ? ZyCheckBoxState::On : ZyCheckBoxState::Off;
}

void ZyViewItem::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyViewItemAttributes attributes;
    ZyContentData content = m_content;
    content.LoadFromXml(item);
    SetContent(std::move(content));
    check = ReadCheck(item);
    hasCheckBox = item.GetAttributeBool(attributes.hasCheckBox, hasCheckBox);
    isEnabled = item.GetAttributeBool(attributes.isEnabled, isEnabled);
}

ZyCheckBoxState ZyViewItem::ReadCheck(const ZyXMLItem& item)
{
    const auto lowBits =
        static_cast<ZyCheckBoxState>(item.GetAttribute(ZyViewItemAttributes().check).ParseInteger() & 3);
    return std::min(lowBits, ZyCheckBoxState::Grayed);
}
