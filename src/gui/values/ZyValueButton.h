#pragma once

#include "gui/values/ZyControlValueDragged.h"

/// The smallest value control: a field with the text and a bar, dragged like a knob. A double click lets the user type
/// the value.
class ZyValueButton final : public ZyControlValueDragged
{
public:
    /// A click opens the menu instead of a drag when the value given here has only a few items.
    explicit ZyValueButton(ZyString name = {}, std::unique_ptr<ZyValue> value = {});

    /// A left click goes to the next item and a right click to the one before, unless Ctrl is held.
    void SetClickStepsItems(bool steps) { m_clickStepsItems = steps; }

    ZyVector2DT<bool> GetAdaptSize() const override { return {true, false}; }
    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    bool CanTakeBack() const override { return false; }
    ZyStdCursor GetRestingCursor() const override { return IsClicked() ? ZyStdCursor::Link : ZyStdCursor::ArrowUD; }
    void OnPlainRelease(const ZyMouseEvent& event) override;

    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDoublePress(const ZyMouseEvent& event) override;

private:
    bool IsClicked() const { return m_opensMenu || m_clickStepsItems; }
    bool StepsItems(const ZyMouseEvent& event) const { return m_clickStepsItems && !event.HasControl(); }

    bool m_opensMenu;
    bool m_clickStepsItems = false;
};
