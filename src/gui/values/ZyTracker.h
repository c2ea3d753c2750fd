#pragma once

#include "gui/values/ZyControlValueDragged.h"

/// A horizontal slider: the value follows the pointer, or a fine drag with Ctrl or the middle button. A click on its
/// value box lets the user type it.
///
/// With a second value it edits an interval, whose top limit belongs to the right button and to Alt.
class ZyTracker final : public ZyControlValueDragged
{
public:
    explicit ZyTracker(ZyString name = {}, std::unique_ptr<ZyValue> value = {}, std::unique_ptr<ZyValue> maxValue = {});

    /// Without the box at its right end, the text lies on the track. So does that of an interval, which is too long.
    void SetValueBox(bool hasValueBox);

    ZyValueSpan GetValueSpan() const override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, false}; }
    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    bool IsOnValueText(ZyPoint point) const override;
    int GetStepsPerPixel(const ZyMouseEvent&) const override { return 1; }
    ZyStdCursor GetRestingCursor() const override { return ZyStdCursor::Arrow; }
    void OnPlainRelease(const ZyMouseEvent& event) override;

    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnWheel(const ZyWheelEvent& event) override;

private:
    /// In the window's coordinates.
    struct Track
    {
        int start = 0, length = 1;
    };
    Track MeasureTrack() const;

    ZyLimit m_heldLimit = ZyLimit::Bottom;
    Track m_pressedTrack; ///< Counts for the whole drag: the value may be a size that moves the tracker itself.
    bool m_hasValueBox = true;
};
