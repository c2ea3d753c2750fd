#pragma once

#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindowSystem.h"

/// The plain style for a user who wants everything twice as large.
struct DoubledStyle : ZyStyle
{
    ZySize Scale(ZySize size) const override { return size + size; }
};

/// Gives it to all windows that have no style of their own.
struct DoubledStyleScope
{
    DoubledStyleScope() { ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<DoubledStyle>()); }
    ~DoubledStyleScope() { ZyWindowSystem::Get().SetDefaultStyle(nullptr); }
};
