#pragma once

#include "core/ZyVector2D.h"
#include "gui/base/ZyAlignment.h"

/// How a control wants to be placed in the cell that a layout gives it. Its lengths are still to be scaled by the
/// style.
struct ZyPlacement
{
    /// The share of the free space along each axis. With 0 the control keeps its own extent.
    ZySize ratio{100, 100};
    ZySize border{0, 0};                             ///< Margins inside the cell.
    ZyAlignment alignment = ZyAlignment::LeftCenter; ///< Where an axis without a ratio puts the control.
    int space = 0;                                   ///< In rows and columns: more room behind the control.
    int columns = 1, rows = 1;                       ///< In grids: the cells that the control spans.
};
