#pragma once

#include "gui/base/layouts/ZyLayoutSideBase.h"

/// Docks its controls as one strip at a side of the area and leaves the rest.
class ZyLayoutSide : public ZyLayoutSideBase
{
public:
    enum class Side
    {
        Left,
        Top,
        Right,
        Bottom
    };

    explicit ZyLayoutSide(Side side) : m_side(side) {}

    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;
    ZyVector2DT<bool> GetAdaptSize() const override;

private:
    ZyAxis GetAcross() const { return m_side == Side::Left || m_side == Side::Right ? ZyAxis::X : ZyAxis::Y; }
    bool IsLowSide() const { return m_side == Side::Left || m_side == Side::Top; }
    void RefreshPlasticControl(int length) const;

    Side m_side;
};
