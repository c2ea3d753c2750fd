#pragma once

#include "core/text/ZyEnumNames.h"

#include <cstdint>

class ZyBitmap;

// What controls and their style tell each other, so that neither knows the other's classes.

/// Files name these values; their order is the order of the names.
enum class ZyCheckBoxState : std::uint8_t
{
    Off,
    On,
    Grayed
};
inline constexpr auto zyCheckBoxStateNames = ZyEnumNames::UpTo<ZyCheckBoxState::Grayed>(u"off|on|grayed");

/// What the background of a check box shows.
struct ZyCheckMark
{
    ZyCheckBoxState state = ZyCheckBoxState::Off;
    bool isRadio = false;
    const ZyBitmap* picture = nullptr; ///< The control's own picture for the state, in place of the style's mark.
    std::uint8_t pictureOpacity = 255;
};

/// What the background of a tracker or progress bar shows, from 0 to 1. Knobs and rotators point at `to`.
struct ZyValueSpan
{
    double from = 0;
    double to = 0;
    bool wantsValueButton = false; ///< A field for the value's text beside a tracker, if the style has one.
};

/// The first and the last pixel of a scroll bar's thumb, along the bar.
struct ZyThumb
{
    int start = 0;
    int end = -1;

    friend constexpr bool operator==(const ZyThumb&, const ZyThumb&) = default;
};

struct ZyScrollBarMeasures
{
    int arrowLength = 0; ///< At each end.
    int minimalThumbLength = 0;
};

struct ZyTrackerMeasures
{
    int border = 0;           ///< Left free at each end of the track.
    int valueButtonWidth = 0; ///< 0 when the style has no value buttons.

    bool FitsButton(int trackerWidth) const { return valueButtonWidth > 0 && trackerWidth >= 1.3 * valueButtonWidth; }
};

/// How a row of a list, a tree or a menu looks just now.
struct ZyItemState
{
    bool isEnabled = true;
    bool isSelected = false;
    bool isCurrent = false; ///< The row that the keys move on from.
};
