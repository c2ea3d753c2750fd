#pragma once

#include "gui/base/layouts/ZyLayoutSideBase.h"

#include <optional>

/// Fills the whole area with one row or column and leaves nothing.
class ZyLayoutClient final : public ZyLayoutSideBase
{
public:
    explicit ZyLayoutClient(ZyAxis along) : m_along(along) {}

    /// Before the style scales it. Controls that share the area get no more than that, and no pixel more than each
    /// other: the end stays free.
    void SetLargestShare(int extent) { m_largestShare = extent; }

    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;
    ZyVector2DT<bool> GetAdaptSize() const override;

private:
    ZyAxis m_along;
    std::optional<int> m_largestShare;
};
