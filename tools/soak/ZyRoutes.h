#pragma once

#include "soak/ZyScreen.h"

/// Clicks or keys in the window that opened last.
struct ZyStep
{
    int x = 0, y = 0; ///< At the style's usual size. Negative ones count from the right and from the bottom.
    int button = 0, clicks = 1;
    std::vector<ZyKeyCode> keys = {};
    std::string opens = {}; ///< The title of the window that comes, if one does.
};

/// A way from the editor to one of its windows.
struct ZyRoute
{
    std::string goal;
    std::vector<ZyStep> steps;
};

/// Together they open every window of the product. A new window needs one, and a button that moves changes one.
const std::vector<ZyRoute>& ZyGetRoutes();
