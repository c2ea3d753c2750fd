#pragma once

#include "gui/controls/ZyStatic.h"

#include <array>

/// A caption on a ground that blends from one colour at the top to another at the bottom. A press posts OnNotify.
class ZyPanelGradient : public ZyStatic
{
public:
    /// A colour of the style, made darker or brighter by a factor, or one of the panel's own.
    struct Shade
    {
        ZyStdColor color = ZyStdColor::Shape;
        float factor = 1;
        ZyColor own{}; ///< Counts unless its alpha is 0.
    };

    enum class Edge
    {
        Left,
        Top,
        Right,
        Bottom
    };

    ZyPanelGradient(ZyString name, ZyContentData content);

    void SetColors(const Shade& top, const Shade& bottom);
    void SetEdgeLine(Edge edge, std::optional<Shade> line);
    void MakeClickable(); ///< Says so with the mouse pointer.

protected:
    void Paint(ZyDrawer& drawer) override;
    void SetOwnColors(std::uint32_t topRGB, std::uint32_t bottomRGB);

    bool OnPress(const ZyMouseEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    void PaintEdgeLines(ZyDrawer& drawer) const;

    Shade m_top{ZyStdColor::Light}, m_bottom{ZyStdColor::Dark};
    std::array<std::optional<Shade>, 4> m_edgeLines;
    bool m_isClickable = false;
};

/// White text on grey that fades to black.
class ZyPanelGradientBlack final : public ZyPanelGradient
{
public:
    ZyPanelGradientBlack(ZyString name, ZyContentData content);
};

class ZyPanelGradientRed final : public ZyPanelGradient
{
public:
    ZyPanelGradientRed(ZyString name, ZyContentData content);
};
