#pragma once

#include "drawing/ZyDrawerToZyBitmap.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

/// Paints into a bitmap with the fonts, colours and pictures that a control has. Both must outlive it.
class ZyDrawerUsingStyle final : public ZyDrawerToZyBitmap
{
public:
    ZyDrawerUsingStyle(ZyBitmap& bitmap, const ZyControl& control) : ZyDrawerToZyBitmap(bitmap), m_style(control)
    {
        SetTextShadowAlpha(control.GetStyle().GetTextShadowAlpha(control));
    }

    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override { return m_style.GetStdIcon(icon); }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override { return m_style.GetStdBitmap(bitmap); }
    const ZyFont& GetStdFont(ZyStdFont font) const override { return m_style.GetStdFont(font); }
    ZyColor GetStdColor(ZyStdColor color) const override { return m_style.GetStdColor(color); }
    int GetMetric(ZyStyleMetric metric) const override { return m_style.GetMetric(metric); }
    std::uint8_t GetStateAlpha() const override { return m_style.GetStateAlpha(); }
    int ScaleX(int length) const override { return m_style.ScaleX(length); }
    int ScaleY(int length) const override { return m_style.ScaleY(length); }
    ZyDrawState GetState() const override { return m_style.GetState(); }
    void SetState(ZyDrawState state) override { m_style.SetState(state); }

private:
    ZyControlDrawStyle m_style;
};
