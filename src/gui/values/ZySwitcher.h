#pragma once

#include "gui/values/ZyControlValue.h"

/// One of a few items: two arrows, the wheel and the keys Up and Down step through them, and a click or Enter offers
/// them all.
class ZySwitcher final : public ZyControlValue
{
public:
    explicit ZySwitcher(ZyString name = {}, std::unique_ptr<ZyValue> value = {});

    int GetReadableWidth() const override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, false}; }
    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    bool OnPress(const ZyMouseEvent& event) override { return event.IsLeft() && HasSteps(); }
    bool OnRelease(const ZyMouseEvent& event) override;
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    void AddArrow(ZyString name, ZyStdIcon icon, int steps);
    void StepBy(int steps);
};
