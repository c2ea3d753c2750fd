#pragma once

#include <cstdint>

/// Selects a style's sizes and look for a control. Files name these values; their order is the order of the names.
enum class ZyControlType : std::uint8_t
{
    Empty, ///< Never painted itself: its children lie directly on what is below.
    NoBackground,
    Window,
    Panel,
    Control,
    Static,
    Button,
    CaptionButton,
    CheckBox,
    Tracker,
    Rotator,
    Knob,
    HScrollBar,
    VScrollBar,
    Edit,
    Switcher,
    ProgressBar,
    ListBox,
    TreeControl,
    TabSet,
    Menu,
    MenuBar
};

/// How large a control's caption is.
enum class ZyCaptionType : std::uint8_t
{
    None,
    Small,
    Normal,
    Large
};

/// The mouse pointers that a style provides.
enum class ZyStdCursor : std::uint8_t
{
    Arrow,
    Wait,
    Cross,
    IBeam,
    Link,
    No,
    Pen,
    Eraser,
    Selection,
    Move,
    Size,
    ArrowUD,
    ArrowLR,
    Hollow
};
