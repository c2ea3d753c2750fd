#include "parameters/ZyPanelParameters.h"

#include "io/ZyXMLItem.h"

namespace
{
ZyParameterInfo HideFromHost(ZyParameterInfo info)
{
    info.isExposed = info.isRandomizable = false;
    return info;
}

ZyParameterInfo StartGroup(ZyParameterInfo info)
{
    info.startsGroup = true;
    return info;
}
} // namespace

ZyPanelParameter::ZyPanelParameter(ZyParameterInfo info)
    : ZyParameter(HideFromHost(std::move(info)), 0, 0, 0, Values::Whole)
{}

ZyParameterGroup::ZyParameterGroup(ZyParameterInfo info) : ZyPanelParameter(StartGroup(std::move(info))) {}

void ZyParameterString::SetText(ZyString text)
{
    {
        const std::lock_guard guard(m_lock);
        m_text = std::move(text);
    }
    AnnounceChange();
}

ZyString ZyParameterString::FormatValue(double) const
{
    const std::lock_guard guard(m_lock);
    return m_text;
}

void ZyParameterString::Store(ZyXMLItem& item, const ZyString& key) const { item.SetAttribute(key, GetText()); }
void ZyParameterString::Load(const ZyXMLItem& item, const ZyString& key) { SetText(item.GetAttribute(key)); }
