#include "gui/base/layouts/ZyLayoutCorner.h"

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

void ZyLayoutCorner::AddControl(ZyControl&) {}

void ZyLayoutCorner::Detach(ZyControl& control)
{
    ZyLayout::Detach(control);
    std::ranges::replace(m_corners, &control, nullptr);
}

void ZyLayoutCorner::SetCorner(Corner corner, ZyControl& control)
{
    ZyControl*& place = m_corners[static_cast<std::size_t>(corner)];
    if (place)
        Detach(*place);
    Attach(control);
    control.GetPlacement().alignment = ZyAlignment::Center;
    place = &control;
}

ZyControl* ZyLayoutCorner::GetCorner(Corner corner) const
{
    ZyControl* control = m_corners[static_cast<std::size_t>(corner)];
    return control && control->IsVisible() ? control : nullptr;
}

ZyLayoutCorner::Frame ZyLayoutCorner::ComputeFrame(ZyControl& owner)
{
    const auto measure = [&owner](ZyLayoutClient& edge) {
        ZyLayoutSizes sizes;
        edge.ComputeSize(owner, sizes, SizeComputer::Minimal);
        return sizes;
    };
    const ZyLayoutSizes left = measure(m_left), top = measure(m_top), right = measure(m_right),
                        bottom = measure(m_bottom);
    Frame frame{{left.used.x, top.used.y},
                {right.used.x, bottom.used.y},
                {std::max(top.need.x, bottom.need.x), std::max(left.need.y, right.need.y)}};
    const auto widen = [this](Corner corner, int& width, int& height) {
        if (const ZyControl* control = GetCorner(corner))
        {
            width = std::max(width, Measure(*control, ZyAxis::X, SizeComputer::Minimal));
            height = std::max(height, Measure(*control, ZyAxis::Y, SizeComputer::Minimal));
        }
    };
    widen(Corner::LeftTop, frame.low.x, frame.low.y);
    widen(Corner::RightTop, frame.high.x, frame.low.y);
    widen(Corner::LeftBottom, frame.low.x, frame.high.y);
    widen(Corner::RightBottom, frame.high.x, frame.high.y);
    return frame;
}

ZyRect ZyLayoutCorner::Arrange(ZyControl& owner, const ZyRect& area)
{
    const int spacing = GetSpacing(ZyStyle::GetDefault());
    const Frame frame = ComputeFrame(owner);
    const ZyRect inner{area.x1 + frame.low.x, area.y1 + frame.low.y, area.x2 - frame.high.x, area.y2 - frame.high.y};
    ZyRect left{area.x1, inner.y1, inner.x1 - 1, inner.y2}, right{inner.x2 + 1, inner.y1, area.x2, inner.y2};
    ZyRect top{inner.x1, area.y1, inner.x2, inner.y1 - 1}, bottom{inner.x1, inner.y2 + 1, inner.x2, area.y2};

    if (ZyControl* control = GetCorner(Corner::LeftTop))
    {
        PlaceInCell(*control, {area.x1, area.y1, inner.x1 - 1, inner.y1 - 1});
        top.x1 += spacing;
        left.y1 += spacing;
    }
    if (ZyControl* control = GetCorner(Corner::RightTop))
    {
        PlaceInCell(*control, {inner.x2 + 1, area.y1, area.x2, inner.y1 - 1});
        top.x2 -= spacing;
        right.y1 += spacing;
    }
    if (ZyControl* control = GetCorner(Corner::LeftBottom))
    {
        PlaceInCell(*control, {area.x1, inner.y2 + 1, inner.x1 - 1, area.y2});
        bottom.x1 += spacing;
        left.y2 -= spacing;
    }
    if (ZyControl* control = GetCorner(Corner::RightBottom))
    {
        PlaceInCell(*control, {inner.x2 + 1, inner.y2 + 1, area.x2, area.y2});
        bottom.x2 -= spacing;
        right.y2 -= spacing;
    }
    m_left.Arrange(owner, left);
    m_top.Arrange(owner, top);
    m_right.Arrange(owner, right);
    m_bottom.Arrange(owner, bottom);

    const auto gap = [spacing](int side) { return side > 0 ? spacing : 0; };
    return {inner.x1 + gap(frame.low.x), inner.y1 + gap(frame.low.y), inner.x2 - gap(frame.high.x),
            inner.y2 - gap(frame.high.y)};
}

void ZyLayoutCorner::ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer)
{
    const Frame frame = ComputeFrame(owner);
    const int spacing = GetSpacing(ZyStyle::GetDefault());
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        int extent = 0;
        for (const int side : {ZyAt(frame.low, axis), ZyAt(frame.high, axis)})
            extent += side > 0 ? side + spacing : 0;
        ZyAt(sizes.used, axis) += extent;
        ZyAt(sizes.need, axis) = std::max({0, ZyAt(sizes.need, axis) - extent, ZyAt(frame.need, axis)});
    }
    sizes.spareLow = sizes.spareHigh = {0, 0};
}

ZyVector2DT<bool> ZyLayoutCorner::GetAdaptSize() const
{
    ZyVector2DT<bool> axes{false, false};
    for (const ZyLayoutClient* edge : {&m_left, &m_top, &m_right, &m_bottom})
        axes = ZyEitherAxis(axes, edge->GetAdaptSize());
    return axes;
}

bool ZyLayoutCorner::IsEmpty() const
{
    return ZyLayout::IsEmpty() && m_left.IsEmpty() && m_top.IsEmpty() && m_right.IsEmpty() && m_bottom.IsEmpty();
}
