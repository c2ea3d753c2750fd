#pragma once

#include "drawing/ZyDrawStyle.h"
#include "drawing/ZyDrawerToZyBitmap.h"

/// What controls paint through: it also answers for the style that they are painted in.
class ZyDrawer : public ZyDrawerToZyBitmap
{
public:
    /// The bitmap and the style must outlive the drawer.
    ZyDrawer(ZyBitmap& bitmap, ZyDrawStyle& style, ZyPoint origin = {})
        : ZyDrawerToZyBitmap(bitmap, origin), m_style(style)
    {
        SetTextShadowAlpha(style.GetTextShadowAlpha());
    }
    /// Paints the same from another origin on.
    ZyDrawer(const ZyDrawer& other, ZyPoint origin) : ZyDrawerToZyBitmap(other, origin), m_style(other.m_style) {}

    const ZyDrawStyle& GetStyle() const { return m_style; }
    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const { return m_style.GetStdIcon(icon); }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const { return m_style.GetStdBitmap(bitmap); }
    const ZyFont& GetStdFont(ZyStdFont font) const { return m_style.GetStdFont(font); }
    ZyColor GetStdColor(ZyStdColor color) const { return m_style.GetStdColor(color); }
    int GetMetric(ZyStyleMetric metric) const { return m_style.GetMetric(metric); }
    std::uint8_t GetStateAlpha() const { return m_style.GetStateAlpha(); }
    int ScaleX(int length) const { return m_style.ScaleX(length); }
    int ScaleY(int length) const { return m_style.ScaleY(length); }

    /// The state that the style's answers are for.
    ZyDrawState GetState() const { return m_style.GetState(); }
    void SetState(ZyDrawState state) { m_style.SetState(state); }

private:
    ZyDrawStyle& m_style;
};
