#pragma once

#include "core/text/ZyEnumNames.h"
#include "core/text/ZyString.h"

#include <array>
#include <memory>

class ZyBitmap;

/// How numbers are edited. Stored by name.
enum class ZyEditorMode
{
    Sliders,
    Knobs,
    Buttons,
};
inline constexpr auto zyEditorModeNames = ZyEnumNames::UpTo<ZyEditorMode::Buttons>(u"Sliders|Knobs|Buttons");

/// One setting for each editor mode.
template <typename T>
struct ZyPerEditorMode
{
    T sliders{}, knobs{}, buttons{};

    T operator[](ZyEditorMode mode) const
    {
        return std::array{sliders, knobs, buttons}[static_cast<std::size_t>(mode)];
    }
};

/// Where and how the automatic panel shows a parameter.
struct ZyParameterLook
{
    enum class Control
    {
        Usual,
        Switcher,      ///< For an integer, in every editor mode.
        Selector,      ///< For an enumeration: all items side by side.
        Button,        ///< For a switch.
        CaptionButton, ///< For a switch: in the caption of the last framed group, where there is one.
    };
    enum class Panels
    {
        None,
        Main,
        Advanced, ///< The window "Advanced settings".
        Both,
    };

    Control control = Control::Usual;
    Panels panels = Panels::Main;
    bool hasBoldLabel = false;
    /// Above 0 a new grid begins here, with that many controls side by side.
    ZyPerEditorMode<int> columns{};
    /// By how many places it stands later than it was added.
    ZyPerEditorMode<int> move{};

    // For a parameter that starts a group.
    bool isFramed = true;
    bool isCollapsable = false;
    ZyPerEditorMode<bool> isStacked{}; ///< Shares the row of the group before it.
    std::shared_ptr<const ZyBitmap> icon{};
};
