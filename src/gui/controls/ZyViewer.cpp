#include "gui/controls/ZyViewer.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZyStatic.h"

#include <cmath>

ZyViewer::ZyViewer(ZyString name, ZyContentData content, bool sizesItself)
    : ZyScroller(std::move(name), Bars::Vertical),
      m_static(&GetContainer().AddChild<ZyStaticMultiLine>("static", std::move(content))),
      m_margins(AddLayout<ZyLayoutOccupyBorder>(ZySize{10, 10}, ZySize{10, 10})),
      m_sizesItself(sizesItself)
{
    GetContainer().SetOverlayControl(m_static);
}

void ZyViewer::SetLongestLine(int width)
{
    m_longestLine = width;
    m_margins.SetLargestWidth(width);
    Refresh();
}

ZySize ZyViewer::ComputeMinimalView() const
{
    if (!m_sizesItself || !GetWindow())
        return {GetStyle().ScaleX(200), 0};
    const ZyRect screen = GetWindow()->GetWorkArea();
    return ChooseSize({std::max(1, screen.GetWidth() / 2), std::max(1, screen.GetHeight() / 2)});
}

ZySize ZyViewer::ChooseSize(ZySize largest) const
{
    ZySize size = m_static->GetMinimalSize();
    if (size.x > largest.x)
        size = {largest.x, GetContentHeight(largest.x)};
    const double area = static_cast<double>(size.x) * size.y;
    // What doesn't wrap, like a picture, would only get smaller.
    const double wanted = m_static->GetContent().CanWrap() ? std::sqrt(area * largest.x / largest.y) : size.x;
    int width = std::clamp(static_cast<int>(wanted), largest.x / 4, largest.x);
    if (m_longestLine)
        width = std::min(width, GetStyle().ScaleX(*m_longestLine));
    return {width, std::min(GetContentHeight(width), largest.y)};
}

ZySize ZyViewer::MeasureContent(ZySize view) const { return {view.x, GetContentHeight(view.x)}; }

int ZyViewer::GetContentHeight(int width) const { return m_static->ComputePlasticSizeWithBorders(ZyAxis::X, width); }

void ZyViewer::UpdatePlacement()
{
    ZyScroller::UpdatePlacement();
    SetTabStop(GetScrollBar(ZyAxis::Y).IsEnabled());
}

bool ZyViewer::OnKeyDown(const ZyKeyEvent& event)
{
    ZyScrollBar& bar = GetScrollBar(ZyAxis::Y);
    return bar.IsEnabled() && bar.PressKey(event.key);
}
