#pragma once

#include "gui/base/ZyContentData.h"

/// A picture of colours side by side, each as a band of that size: what stands for a preset of colours.
ZyContentData ZyMakeColorBands(std::span<const ZyColor> colors, ZySize band);
