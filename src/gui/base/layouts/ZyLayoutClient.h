#pragma once

#include "gui/base/layouts/ZyLayoutSideBase.h"

/// Fills the whole area with one row or column and leaves nothing.
class ZyLayoutClient final : public ZyLayoutSideBase
{
public:
    explicit ZyLayoutClient(ZyAxis along) : m_along(along) {}

    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;
    ZyVector2DT<bool> GetAdaptSize() const override;

private:
    ZyAxis m_along;
};
