#include "gui/controls/ZyViewer.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyStatic.h"

#include <cmath>

ZyViewer::ZyViewer(ZyString name, ZyContentData content, bool sizesItself)
    : ZyScroller(std::move(name), Bars::Vertical),
      m_static(&GetContainer().AddChild<ZyStaticMultiLine>("static", std::move(content))),
      m_sizesItself(sizesItself)
{
    AddLayout<ZyLayoutOccupyBorder>(ZySize{10, 10}, ZySize{10, 10});
    GetContainer().SetOverlayControl(m_static);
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
    const int width = std::clamp(static_cast<int>(std::sqrt(area * largest.x / largest.y)), largest.x / 4, largest.x);
    return {width, std::min(GetContentHeight(width), largest.y)};
}

ZySize ZyViewer::MeasureContent(ZySize view) const { return {view.x, GetContentHeight(view.x)}; }

int ZyViewer::GetContentHeight(int width) const { return m_static->ComputePlasticSizeWithBorders(ZyAxis::X, width); }
