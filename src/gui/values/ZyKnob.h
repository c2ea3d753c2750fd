#pragma once

#include "gui/values/ZyRotator.h"

/// A small dial with a label and the value's text beside it. A click on these lets the user type the value.
class ZyKnob final : public ZyRotator
{
public:
    explicit ZyKnob(ZyString name = {}, std::unique_ptr<ZyValue> value = {}, ZyContentData label = {});

    void SetLabel(ZyContentData label);

    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, false}; }
    void Paint(ZyDrawer& drawer) override;

protected:
    bool IsOnValueText(ZyPoint point) const override;

private:
    ZyContentData GetShownLabel() const;

    ZyContentData m_label;
};
