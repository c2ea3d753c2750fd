#pragma once

#include <cstdint>

/// What counts when a control's minimal size is worked out, and what becomes of the result.
struct ZyMeasuring
{
    enum class Resize : std::uint8_t
    {
        Never,
        /// Raises a size that is too small. A window also shrinks along an axis that its content doesn't grow in.
        Fit,
        OnlyGrow, ///< Not even a window shrinks.
        Exactly,  ///< Takes the result, even when it is smaller.
    };

    bool countsLayouts = true;
    bool countsFreeChildren = true; ///< Those that no layout places. Off for content that is scrolled.
    /// The minimal client width is there for texts, which the style also makes wider with its height.
    bool hasWidthForText = false;
    /// Plastic content asks for the proportions of the screen: long text in a message.
    bool fitsScreenAspect = false;
    double aspectFactor = 1; ///< Above 1 it asks for wider proportions.

    /// Off leaves the minimal size as it was set, and a window's controls unmeasured.
    bool detectsMinimalSize = true;
    bool keepsMinimalSize = false; ///< While it is detected: the minimal size that was set counts as the result.
    /// The minimal size becomes the layout ratio, so that siblings keep their proportions as they grow.
    bool savesRatio = false;
    Resize resize = Resize::Fit;
    bool adaptsSize = true; ///< Whether ZyWindow::AdaptAgain concerns the control.
};
