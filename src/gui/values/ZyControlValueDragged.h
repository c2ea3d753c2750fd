#pragma once

#include "gui/values/ZyControlValue.h"
#include "gui/values/ZyEndlessDrag.h"

/// What knobs, trackers and value buttons share: a drag up and down, the wheel, the keys, and Escape to take back what
/// a drag has done so far.
class ZyControlValueDragged : public ZyControlValue
{
protected:
    using ZyControlValue::ZyControlValue;

    /// Until the button is released, the mouse changes the value.
    void BeginHold();
    /// A hold in which moves up and down step the value.
    void BeginDrag(const ZyMouseEvent& press);
    bool IsHeld() const { return m_hold.has_value(); }
    bool IsDragging() const { return m_drag.has_value(); }

    /// Whether a click is meant to open the text entry.
    bool WantsTextEntry(ZyPoint point, bool hasShift) const;
    virtual bool IsOnValueText(ZyPoint /*point*/) const { return false; }
    virtual int GetStepsPerPixel(const ZyMouseEvent& event) const;
    virtual bool CanTakeBack() const { return IsHeld(); }
    /// What follows the pointer then stays where it was until the release.
    bool IsTakenBack() const { return m_hold && m_hold->isTakenBack; }
    /// Alt turns to the top limit of an interval.
    ZyLimit GetLimit(const ZyInputEvent& event) const;
    /// A button was released that held nothing.
    virtual void OnPlainRelease(const ZyMouseEvent& event);
    virtual ZyStdCursor GetRestingCursor() const { return ZyStdCursor::ArrowUD; }

    /// The lines of help for mouse, wheel and keys, which all kinds with a single value have. Some can be dragged by
    /// the middle button, too.
    static void AddDragHelp(ZyHelpDescription& help, bool hasMiddleDrag);
    /// Those, and the lines for Escape and Shift.
    void AddFullDragHelp(ZyHelpDescription& help, bool hasMiddleDrag) const;
    static constexpr const char* defaultHelp = "<control>Right mouse button</control> selects default value.";
    static constexpr const char* limitsHelp =
        "<control>Home key</control> configures minimal possible value, conversely "
        "<control>end key</control> setups a maximal one.";
    static constexpr const char* takeBackHelp =
        "<control>Esc or Backspace keys</control> restore the original value when hit during dragging.";

    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override { EndHold(); }
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    struct Hold
    {
        double bottom, top; ///< The values' positions before it.
        bool isTakenBack = false;
        int steps = 0; ///< Of the drag so far.
    };

    bool IsShiftHeld() const;
    void EndHold();
    void TakeBack();

    std::optional<Hold> m_hold;
    std::optional<ZyEndlessDrag> m_drag;
};
