#include "gui/base/ZyControlDrawStyle.h"

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

ZyControlDrawStyle::ZyControlDrawStyle(const ZyControl& control) : m_control(control), m_style(control.GetStyle())
{
    SetState(control.GetDrawState());
}

const ZyBitmap& ZyControlDrawStyle::GetStdIcon(ZyStdIcon icon) const { return m_style.GetStdIcon(icon); }

const ZyBitmap& ZyControlDrawStyle::GetStdBitmap(ZyStdBitmap bitmap) const { return m_style.GetStdBitmap(bitmap); }

const ZyFont& ZyControlDrawStyle::GetStdFont(ZyStdFont font) const
{
    return m_style.GetStdFont(font == ZyStdFont::Own ? m_control.GetFont() : font);
}

ZyColor ZyControlDrawStyle::GetStdColor(ZyStdColor color) const
{
    return m_style.GetStdColor(color, &m_control, GetState());
}

int ZyControlDrawStyle::GetMetric(ZyStyleMetric metric) const { return m_style.GetMetric(metric); }

std::uint8_t ZyControlDrawStyle::GetStateAlpha() const
{
    return static_cast<std::uint8_t>(
        GetMetric(GetState().isEnabled ? ZyStyleMetric::AlphaEnabled : ZyStyleMetric::AlphaDisabled));
}

std::uint8_t ZyControlDrawStyle::GetTextShadowAlpha() const { return m_style.GetTextShadowAlpha(m_control); }

int ZyControlDrawStyle::ScaleX(int length) const { return m_style.Scale({length, 0}).x; }

int ZyControlDrawStyle::ScaleY(int length) const { return m_style.Scale({0, length}).y; }
