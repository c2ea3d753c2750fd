#pragma once

#include "gui/base/layouts/ZyLayoutClient.h"

#include <array>

/// A frame of four corner controls and four edge strips around the room that it leaves.
class ZyLayoutCorner final : public ZyLayout
{
public:
    enum class Corner
    {
        LeftTop,
        RightTop,
        LeftBottom,
        RightBottom
    };

    /// Does nothing: a control joins a corner or an edge.
    void AddControl(ZyControl& control) override;
    void Detach(ZyControl& control) override;
    /// Centres a control in a corner and lets go of the one that was there.
    void SetCorner(Corner corner, ZyControl& control);

    ZyLayoutClient& GetLeft() { return m_left; }
    ZyLayoutClient& GetTop() { return m_top; }
    ZyLayoutClient& GetRight() { return m_right; }
    ZyLayoutClient& GetBottom() { return m_bottom; }

    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;
    ZyVector2DT<bool> GetAdaptSize() const override;
    bool IsEmpty() const override;

private:
    struct Frame
    {
        ZySize low{0, 0};  ///< Width of the left side, height of the top.
        ZySize high{0, 0}; ///< Width of the right side, height of the bottom.
        ZySize need{0, 0}; ///< Width that the rows need, height that the columns need.
    };

    ZyControl* GetCorner(Corner corner) const; ///< Null while it is hidden.
    Frame ComputeFrame(ZyControl& owner);

    ZyLayoutClient m_left{ZyAxis::Y}, m_right{ZyAxis::Y}, m_top{ZyAxis::X}, m_bottom{ZyAxis::X};
    std::array<ZyControl*, 4> m_corners{};
};
