#include "gui/controls/ZyScroller.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/controls/ZyScrollBar.h"
#include "io/ZyXMLItem.h"

ZyScroller::ZyScroller(ZyString name, Bars bars, ZyControlType type)
    : ZyPanel(std::move(name)), m_frame(AddLayout<ZyLayoutCorner>())
{
    SetControlType(type);
    GetMeasuring().countsFreeChildren = false;
    m_bars.x =
        &AddScrollBar("hscrollbar", ZyAxis::X, bars == Bars::Horizontal || bars == Bars::Both, m_frame.GetBottom());
    m_bars.y = &AddScrollBar("vscrollbar", ZyAxis::Y, bars == Bars::Vertical || bars == Bars::Both, m_frame.GetRight());
    m_container = &AddChild<ZyContainer>("container");
}

ZyScrollBar& ZyScroller::AddScrollBar(const char* name, ZyAxis along, bool isVisible, ZyLayout& edge)
{
    auto& bar = AddChild<ZyScrollBar>(name, along);
    bar.Show(isVisible);
    bar.OnNotify.Connect(*this, [this] { m_container->ScrollTo(GetContentOffset()); });
    edge.AddControl(bar);
    return bar;
}

void ZyScroller::Refresh()
{
    const ZySize former = ComputeMinimalView();
    m_container->UpdateMinimalSizes();
    if (ZyMax(ComputeMinimalView(), former) != former)
        InvalidateMinimalSize(); // Along an axis without a bar, the scroller must grow.
    else
        Relayout();
}

void ZyScroller::OnStyleChanged()
{
    const ZyStyle& style = GetStyle();
    m_frame.SetSpace(style.GetMetric(ZyStyleMetric::ScrollerLayoutSpace));
    for (ZyLayout* edge : {&m_frame.GetRight(), &m_frame.GetBottom()})
        edge->SetSpace(-style.GetMetric(ZyStyleMetric::DefLayoutSpace)); // Outside the bars is nothing to keep apart.
    m_bars.x->SetIncrease(style.ScaleX(16));
    m_bars.y->SetIncrease(style.ScaleY(16));
}

ZySize ZyScroller::ComputeMinimalView() const
{
    const ZySize content = m_container->GetMinimalSize();
    return {m_bars.x->IsVisible() ? 0 : content.x, m_bars.y->IsVisible() ? 0 : content.y};
}

ZySize ZyScroller::MeasureContent(ZySize) const { return m_container->GetMinimalSize(); }

void ZyScroller::UpdatePlacement()
{
    ZyPanel::UpdatePlacement();
    const ZySize view{GetLayoutRect().GetWidth(), GetLayoutRect().GetHeight()};
    const ZySize content = MeasureContent(view);
    const int width = FitScrollBar(ZyAxis::X, view.x, content.x), height = FitScrollBar(ZyAxis::Y, view.y, content.y);
    m_container->SetOffset(GetContentOffset());
    ZyLayout::PlaceInCell(*m_container, ZyRect::FromSize(0, 0, width, height));
}

/// Returns the container's extent along the bar.
int ZyScroller::FitScrollBar(ZyAxis along, int view, int content)
{
    ZyScrollBar& bar = GetScrollBar(along);
    if (!bar.IsVisible() || content <= view)
    {
        bar.Reset();
        return view;
    }
    bar.SetRange(0, content, bar.GetScrollPosition(), view);
    return content;
}

ZyPoint ZyScroller::GetContentOffset() const
{
    return {-m_bars.x->GetScrollPosition(), -m_bars.y->GetScrollPosition()};
}

bool ZyScroller::OnWheel(const ZyWheelEvent& event)
{
    const bool canScroll = m_bars.y->IsEnabled();
    if (canScroll)
        m_bars.y->TurnWheel(event.delta);
    return canScroll;
}

void ZyScroller::Reveal(const ZyControl& inner)
{
    if (!m_container->HasFocus())
        return;
    const ZyPoint start = inner.GetWindowPosition() - m_container->GetWindowPosition();
    const ZyPoint end = start + inner.GetSize();
    for (const ZyAxis along : {ZyAxis::X, ZyAxis::Y})
    {
        ZyScrollBar& bar = GetScrollBar(along);
        const int showsEnd = std::max(bar.GetScrollPosition(), ZyAt(end, along) - bar.GetPageSize());
        bar.SetScrollPosition(std::min(showsEnd, ZyAt(start, along)), ZyNotify::Yes);
    }
}

void ZyScroller::LoadFromXml(const ZyXMLItem& item)
{
    ZyPanel::LoadFromXml(item);
    for (ZyScrollBar* bar : {m_bars.x, m_bars.y})
        bar->Show(item.GetAttributeBool(bar->GetName(), bar->IsVisible()));
}
