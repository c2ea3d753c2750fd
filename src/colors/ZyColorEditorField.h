#pragma once

#include "drawing/ZyBitmap.h"
#include "gui/base/ZyControl.h"
#include "raster/ZyHsv.h"

/// A colour's hue, saturation and value to point at: one of them on a strip, the other two on a plane at its left.
/// Each step of a component is a pixel, or more where the style is enlarged. A press or a drag posts OnNotify.
class ZyColorEditorField final : public ZyControl
{
public:
    /// The component that the strip shows.
    enum class Mode
    {
        Hue,
        Saturation,
        Value
    };

    explicit ZyColorEditorField(ZyString name = {});

    ZyHsv GetHsv() const { return m_hsv; }
    void SetHsv(ZyHsv hsv);
    /// Keeps what the colour doesn't tell: the hue for a grey, and the saturation, too, for black.
    void SetColor(ZyColor color);
    Mode GetMode() const { return m_mode; }
    void SetMode(Mode mode);

    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {false, false}; }

protected:
    void OnStyleChanged() override;
    void Paint(ZyDrawer& drawer) override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;

private:
    /// Lengths inside the field count steps.
    int ToPixels(int length) const { return length * m_plane.GetHeight() / steps; }
    int ToSteps(int pixels) const { return pixels * steps / m_plane.GetHeight(); }
    void RenderPlane();
    void RenderStrip();
    void PaintPlane(ZyDrawer& drawer, ZyPoint corner) const;
    void PaintStrip(ZyDrawer& drawer, ZyPoint corner) const;

    static constexpr int steps = 256; ///< Of a component.

    ZyHsv m_hsv{0, 128, 128};
    Mode m_mode = Mode::Hue;
    ZyBitmap m_plane, m_strip;
    bool m_isStripPressed = false; ///< A drag stays with the part where it began.
};
