#pragma once

#include "core/ZyColor.h"
#include "core/ZyObject.h"
#include "drawing/ZyStyleItems.h"

class ZyBitmap;
class ZyFont;

/// A style's answers for the control that is being measured or painted, in the state that is set.
///
/// Belongs to the GUI thread. Fonts and pictures last until the style changes: ask for them when they are needed.
class ZyDrawStyle : public ZyObject
{
public:
    virtual const ZyBitmap& GetStdIcon(ZyStdIcon icon) const = 0;
    virtual const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const = 0;
    virtual const ZyFont& GetStdFont(ZyStdFont font) const = 0;
    virtual ZyColor GetStdColor(ZyStdColor color) const = 0;
    virtual int GetMetric(ZyStyleMetric metric) const = 0;
    /// The opacity of pictures.
    virtual std::uint8_t GetStateAlpha() const = 0;
    /// See ZyDrawerToZyBitmap::SetTextShadowAlpha.
    virtual std::uint8_t GetTextShadowAlpha() const = 0;
    virtual int ScaleX(int length) const = 0;
    virtual int ScaleY(int length) const = 0;

    ZyDrawState GetState() const { return m_state; }
    void SetState(ZyDrawState state) { m_state = state; }

private:
    ZyDrawState m_state;
};
