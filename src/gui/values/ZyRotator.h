#pragma once

#include "gui/values/ZyControlValueDragged.h"

/// A dial that is turned by dragging up and down, finely with Ctrl. A right click restores the default; a click with
/// Shift lets the user type the value.
class ZyRotator : public ZyControlValueDragged
{
public:
    explicit ZyRotator(ZyString name = {}, std::unique_ptr<ZyValue> value = {});

    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    bool OnPress(const ZyMouseEvent& event) override;
};
