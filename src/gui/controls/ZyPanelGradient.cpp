#include "gui/controls/ZyPanelGradient.h"

#include "drawing/ZyDrawer.h"

namespace
{
ZyColor Resolve(const ZyPanelGradient::Shade& shade, const ZyDrawer& drawer)
{
    if (shade.own.alpha != 0)
        return shade.own;
    ZyColor color = drawer.GetStdColor(shade.color);
    for (std::uint8_t* channel : {&color.red, &color.green, &color.blue})
        *channel = static_cast<std::uint8_t>(std::clamp(*channel * shade.factor, 0.f, 255.f));
    return color;
}

ZyColor MakeOpaque(ZyColor color) { return {color.blue, color.green, color.red, 255}; }

ZyContentData MakeWhite(ZyContentData content)
{
    content.SetColor(ZyColor::FromRGB(0xFFFFFF));
    return content;
}
} // namespace

ZyPanelGradient::ZyPanelGradient(ZyString name, ZyContentData content)
    : ZyStatic(std::move(name), std::move(content), true)
{
    SetControlType(ZyControlType::NoBackground);
}

void ZyPanelGradient::SetColors(const Shade& top, const Shade& bottom)
{
    m_top = top;
    m_bottom = bottom;
    Invalidate();
}

void ZyPanelGradient::SetOwnColors(std::uint32_t topRGB, std::uint32_t bottomRGB)
{
    SetColors({.own = ZyColor::FromRGB(topRGB)}, {.own = ZyColor::FromRGB(bottomRGB)});
}

void ZyPanelGradient::SetEdgeLine(Edge edge, std::optional<Shade> line)
{
    m_edgeLines[static_cast<std::size_t>(edge)] = line;
    Invalidate();
}

void ZyPanelGradient::MakeClickable()
{
    m_isClickable = true;
    SetPassive(false);
}

void ZyPanelGradient::Paint(ZyDrawer& drawer)
{
    drawer.FillRectangleGradient(GetClientRect(), MakeOpaque(Resolve(m_top, drawer)),
                                 MakeOpaque(Resolve(m_bottom, drawer)), false, ZyColorOp::Alphablend);
    PaintEdgeLines(drawer);
    ZyStatic::Paint(drawer);
}

void ZyPanelGradient::PaintEdgeLines(ZyDrawer& drawer) const
{
    const auto [left, top, right, bottom] = GetClientRect();
    const std::array<ZyRect, 4> edges{{{left, top, left, bottom},
                                       {left, top, right, top},
                                       {right, top, right, bottom},
                                       {left, bottom, right, bottom}}};
    for (std::size_t edge = 0; edge < edges.size(); ++edge)
        if (const auto& line = m_edgeLines[edge])
            drawer.FillRectangle(edges[edge], Resolve(*line, drawer), ZyColorOp::Alphablend);
}

bool ZyPanelGradient::OnPress(const ZyMouseEvent& event)
{
    if (event.IsLeft())
        PostNotify();
    return event.IsLeft();
}

ZyStdCursor ZyPanelGradient::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    return m_isClickable ? ZyStdCursor::Link : ZyStatic::GetCursor(point, own);
}

ZyPanelGradientBlack::ZyPanelGradientBlack(ZyString name, ZyContentData content)
    : ZyPanelGradient(std::move(name), MakeWhite(std::move(content)))
{
    SetOwnColors(0x404040, 0x000000);
}

ZyPanelGradientRed::ZyPanelGradientRed(ZyString name, ZyContentData content)
    : ZyPanelGradient(std::move(name), std::move(content))
{
    SetOwnColors(0x802020, 0x400000);
}
