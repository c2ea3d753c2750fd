#pragma once

#include "gui/base/layouts/ZyLayout.h"

/// Shows the first of its visible controls, like a page, with room for the largest of them all.
class ZyLayoutSwitch final : public ZyLayout
{
public:
    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;
    ZyControl* GetPage() const override;
    ZyVector2DT<bool> GetAdaptSize() const override;
};
