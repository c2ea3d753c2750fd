#pragma once

#include "drawing/ZyDrawStyle.h"

class ZyControl;
class ZyStyle;

/// What a control's style answers for it, at first in the control's own state. Not to be kept.
class ZyControlDrawStyle final : public ZyDrawStyle
{
public:
    explicit ZyControlDrawStyle(const ZyControl& control);

    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override;
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override;
    const ZyFont& GetStdFont(ZyStdFont font) const override;
    ZyColor GetStdColor(ZyStdColor color) const override;
    int GetMetric(ZyStyleMetric metric) const override;
    std::uint8_t GetStateAlpha() const override;
    std::uint8_t GetTextShadowAlpha() const override;
    int ScaleX(int length) const override;
    int ScaleY(int length) const override;

private:
    const ZyControl& m_control;
    const ZyStyle& m_style;
};
