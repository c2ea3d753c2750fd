/*
 * Numbers the colors, fonts, bitmaps, icons and metrics that a style provides, and describes the
 * state in which a control is painted. Each enumeration is followed by a table of its names in the
 * same order, which ties the spelling in files to the number in code. A new value therefore needs
 * its name at the same place in the table. ZyDrawState is a plain set of flags that travels by
 * value.
 */
#pragma once

#include "core/text/ZyEnumNames.h"

#include <cstdint>

// What a style provides by number. Files name these values; their order is the order of the names.

enum class ZyStdColor : std::uint8_t
{
    // Values count from 0 along with the names: Highlight is 2 and goes with the third name,
    // "highlight".
    Text,
    Shape,
    Highlight,
    Light,
    Dark,
    Red,
    Green,
    Blue
};
// The template argument is the last enumerator, so a color appended behind Blue has to replace it
// here as well.
inline constexpr auto zyStdColorNames =
    ZyEnumNames::UpTo<ZyStdColor::Blue>(u"text|shape|highlight|light|dark|red|green|blue");

enum class ZyStdFont : std::int8_t
{
    // The reason for the signed type. It has no entry in zyStdFontNames, which begins with Normal
    // at 0.
    Own = -1, ///< The font that the painted control asks for.
    Normal,
    Bold,
    Italic,
    Small,
    Large1,
    Large2,
    Large3,
    Large4
};
inline constexpr auto zyStdFontNames =
    ZyEnumNames::UpTo<ZyStdFont::Large4>(u"normal|bold|italic|small|large1|large2|large3|large4");

enum class ZyStdBitmap : std::uint8_t
{
    Yes,
    No,
    Notice,
    Question,
    Exclamation
};
inline constexpr auto zyStdBitmapNames =
    ZyEnumNames::UpTo<ZyStdBitmap::Exclamation>(u"yes|no|notice|question|exclamation");

// A type apart from ZyStdBitmap, so that ZyImageSource can tell them apart by type: the number 0
// is Left here and Yes there.
enum class ZyStdIcon : std::uint8_t
{
    Left,
    Right,
    Up,
    Down,
    Add,
    Delete,
    MoveUp,
    MoveDown,
    Duplicate,
    Report,
    List,
    Eye,
    Plus,
    Minus,
    Mul,
    Div,
    Close,
    Maximize,
    Unmaximize,
    Minimize,
    Help,
    Collapse,
    Load,
    Save,
    SaveAs,
    DeleteFile,
    Directory,
    DirectoryUp,
    Cancel,
    Ok,
    Default,
    Enable,
    Pencil,
    Selector,
    Eraser,
    Arrow,
    ClipboardCopy,
    ClipboardPaste,
    Process,
    Play,
    Pause,
    ZoomIn,
    ZoomOut,
    ZoomDefault,
    Bullet1,
    Bullet2,
    Bullet3,
    CheckBoxOff,
    CheckBoxOn,
    CheckBoxGrayed,
    WWW,
    Mail,
    Phone
};
// The text is split over several literals that the compiler joins, so each line but the last must
// end with its separator.
inline constexpr auto zyStdIconNames = ZyEnumNames::UpTo<ZyStdIcon::Phone>(
    u"left|right|up|down|add|delete|moveup|movedown|duplicate|report|list|eye|plus|minus|mul|div|close|maximize|"
    u"unmaximize|minimize|help|collapse|load|save|saveas|deletefile|directory|directoryup|cancel|ok|default|"
    u"enable|pencil|selector|eraser|arrow|clipboardcopy|clipboardpaste|process|play|pause|zoomin|zoomout|"
    u"zoomdefault|bullet1|bullet2|bullet3|checkboxoff|checkboxon|checkboxgrayed|www|mail|phone");

enum class ZyStyleMetric : std::uint8_t
{
    DefLayoutSpace,
    ScrollerLayoutSpace,
    // The names of the four values for content are spelled differently in the table, as in
    // "xspaceinzycontent". Files use that spelling, so the two can't be matched by renaming one.
    XSpaceInContent,
    YSpaceInContent,
    XBorderInContent,
    YBorderInContent,
    DefaultListBoxItemHeight,
    ListBoxItemCheckBoxSize,
    DefaultTreeItemHeight,
    TreeItemCheckBoxSize,
    AlphaEnabled,
    AlphaDisabled,
    TabSetLeftSize,
    TabSetRightSize,
    TabSetOverlapSize,
    MenuBarLeftSize,
    MenuBarRightSize,
    MenuBarOverlapSize,
    CheckBoxIconSize,
    MaxStdIconSizeX,
    MaxStdIconSizeY,
    MaxStdBitmapSizeX,
    MaxStdBitmapSizeY,
    HSplitterSize,
    VSplitterSize,
    WindowBorderSizeX,
    WindowBorderSizeY
};
inline constexpr auto zyStyleMetricNames = ZyEnumNames::UpTo<ZyStyleMetric::WindowBorderSizeY>(
    u"deflayoutspace|scrollerlayoutspace|xspaceinzycontent|yspaceinzycontent|xborderinzycontent|"
    u"yborderinzycontent|defaultlistboxitemheight|listboxitemcheckboxsize|defaulttreeitemheight|"
    u"treeitemcheckboxsize|alphaenabled|alphadisabled|tabsetleftsize|tabsetrightsize|tabsetoverlapsize|"
    u"menubarleftsize|menubarrightsize|menubaroverlapsize|checkboxiconsize|maxstdiconsizex|maxstdiconsizey|"
    u"maxstdbitmapsizex|maxstdbitmapsizey|hsplittersize|vsplittersize|windowbordersizex|windowbordersizey");

/// How a control looks just now.
struct ZyDrawState
{
    // The defaults describe an enabled control that has neither focus nor mouse.
    bool isEnabled = true;
    bool isFocused = false;
    bool isHovered = false;
    bool isPressed = false;  ///< Held down, or switched on.
    bool isInverted = false; ///< Painted on a light mark, so that light and dark change places.

    // Compares all the flags, and a flag added later is included by itself.
    friend constexpr bool operator==(const ZyDrawState&, const ZyDrawState&) = default;
};
