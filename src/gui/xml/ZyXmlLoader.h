#pragma once

class ZyControl;
class ZyString;
class ZyXMLItem;

/// Builds the content of a window from a description; docs/descriptions.md explains the format.
///
///     <window id="Note" caption="A note">
///         <bottom><button text="OK" modalvalue="ok"/></bottom>
///         <multilineedit id="Text" clientlayout="1"/>
///     </window>
///
/// A description is foreign input. All of it is checked before anything is built, so a fault leaves the window as it
/// was. For the GUI thread.
class ZyXmlLoader
{
public:
    /// Beyond these a description is refused: sums of lengths must fit an int, and measuring must come to an end.
    static constexpr int mostControlsAndLayouts = 5000;
    static constexpr int mostCells = 100'000; ///< That all grids and splitters together ask for; empty ones cost, too.
    static constexpr int deepestNesting = 64;

    /// Gives a window, or a control that stands for one, the root's attributes, and adds what the root holds. Throws
    /// for the first fault, and names its place: "window/top[2]/button[1]: ...".
    static void Load(ZyControl& window, const ZyXMLItem& description);
    /// The same; failures also name the file.
    static void LoadFile(ZyControl& window, const ZyString& path);
};
