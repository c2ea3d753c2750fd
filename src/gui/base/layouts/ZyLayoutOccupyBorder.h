#pragma once

#include "gui/base/layouts/ZyLayout.h"

#include <optional>

/// Places nothing: it keeps margins free around the room of the layouts behind it. All lengths count before the style
/// scales them.
class ZyLayoutOccupyBorder final : public ZyLayout
{
public:
    ZyLayoutOccupyBorder(ZySize low, ZySize high) : m_low(low), m_high(high) {}

    /// What a wider owner has beyond it stays free at the right.
    void SetLargestWidth(int width) { m_largestWidth = width; }

    /// Always throws: there is no room for a control.
    void AddControl(ZyControl& control) override;
    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;

private:
    ZySize m_low;  ///< Left and top.
    ZySize m_high; ///< Right and bottom.
    std::optional<int> m_largestWidth;
};
