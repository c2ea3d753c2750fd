#include "gui/base/ZyControlContent.h"

#include "gui/base/ZyStyle.h"

ZyControlContent::ZyControlContent(ZyString name, ZyContentData content)
    : ZyControl(std::move(name)), m_content(std::move(content))
{}

void ZyControlContent::SetContent(ZyContentData content)
{
    m_content = std::move(content);
    OnContentSet(m_content);
    Invalidate();
}

void ZyControlContent::SetContentText(const ZyString& text)
{
    if (text == m_content.GetText())
        return;
    m_content.SetText(text);
    Invalidate();
}

void ZyControlContent::LoadFromXml(const ZyXMLItem& item)
{
    ZyControl::LoadFromXml(item);
    m_content.LoadFromXml(item);
    Invalidate();
}

ZySize ZyControlContent::ComputeMinimalSize()
{
    const ZyControlDrawStyle style = GetDrawStyle();
    const ZyContentData& content = GetShownContent();
    if (IsPlastic())
        return {content.ComputeMinimalWidth(style), content.ComputeUnwrappedHeight(style)};
    return content.ComputeSize(style);
}

int ZyControlContent::ComputePlasticSize(ZyAxis axis, int length) const
{
    const ZyContentData& content = GetShownContent();
    return axis == ZyAxis::X ? content.ComputeHeight(GetDrawStyle(), length)
                             : content.ComputeWidth(GetDrawStyle(), length);
}

void ZyControlContent::Paint(ZyDrawer& drawer)
{
    GetShownContent().Draw(drawer, GetStyle().MoveContentWhenPressed(*this, GetClientRect()));
}
