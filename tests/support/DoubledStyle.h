#pragma once

#include "gui/base/ZyStyle.h"

/// The plain style for a user who wants everything twice as large.
struct DoubledStyle : ZyStyle
{
    ZySize Scale(ZySize size) const override { return size + size; }
};
