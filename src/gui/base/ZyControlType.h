#pragma once

#include "core/text/ZyEnumNames.h"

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
inline constexpr auto zyControlTypeNames = ZyEnumNames::UpTo<ZyControlType::MenuBar>(
    u"empty|nobackground|window|panel|control|static|button|captionbutton|checkbox|tracker|rotator|knob|"
    u"hscrollbar|vscrollbar|edit|switcher|progressbar|listbox|treecontrol|tabset|menu|menubar");

/// How large a control's caption is.
enum class ZyCaptionType : std::uint8_t
{
    None,
    Small,
    Normal,
    Large
};
inline constexpr auto zyCaptionTypeNames = ZyEnumNames::UpTo<ZyCaptionType::Large>(u"none|small|normal|large");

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
inline constexpr auto zyStdCursorNames = ZyEnumNames::UpTo<ZyStdCursor::Hollow>(
    u"arrow|wait|cross|ibeam|link|no|pen|eraser|selection|move|size|arrowud|arrowlr|hollow");
