// The names of the elements, and what each of them builds.

#include "gui/xml/ZyXmlElements.h"

#include "colors/ZyColorAttributes.h"
#include "colors/ZyColorButton.h"
#include "colors/ZyColorEditor.h"
#include "core/text/ZyNameComparison.h"
#include "dialogs/ZyDirectoryTreeControl.h"
#include "dialogs/ZyFileListBox.h"
#include "dialogs/ZyFileSelector.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyProgressBar.h"
#include "gui/controls/ZyRepeaterButton.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZySplitter.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "gui/controls/ZyStatic.h"
#include "gui/controls/ZyZoomer.h"
#include "gui/edits/ZyComboEdit.h"
#include "gui/edits/ZyEditAttributes.h"
#include "gui/lists/ZyMenuBar.h"
#include "gui/lists/ZyTabSet.h"
#include "gui/lists/ZyTreeControl.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZySwitcher.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyVector2DAttributes.h"
#include "gui/values/ZyVector2DEditor.h"
#include "gui/xml/ZyXmlControlChecks.h"
#include "gui/xml/ZyXmlLayouts.h"
#include "modulation/editor/ZySignalGeneratorAttributes.h"
#include "modulation/editor/ZySignalGeneratorEditor.h"

#include <algorithm>

namespace
{
template <typename Control>
std::unique_ptr<ZyControl> Create(ZyString name)
{
    return std::make_unique<Control>(std::move(name));
}

template <typename Edit>
std::unique_ptr<ZyControl> CreateEdit(ZyString name)
{
    constexpr bool hasKeyboardButton = true;
    return std::make_unique<Edit>(std::move(name), ZyString(), hasKeyboardButton);
}

template <typename Layout, auto... arguments>
ZyLayout& Add(ZyControl& owner, const ZyXMLItem&)
{
    return owner.AddLayout<Layout>(arguments...);
}

using enum ZyLayoutSide::Side;

constexpr ZyXmlLayout layouts[] = {
    {"grid", ZyAddGrid, ZyCheckGrid, ZyPlaceInGrid, ZyCheckPlaceInGrid},
    {"top", Add<ZyLayoutSide, Top>, ZyCheckLayout, ZyPlaceInRow, ZyCheckPlaceInRow},
    {"left", Add<ZyLayoutSide, Left>, ZyCheckLayout, ZyPlaceInRow, ZyCheckPlaceInRow},
    {"right", Add<ZyLayoutSide, Right>, ZyCheckLayout, ZyPlaceInRow, ZyCheckPlaceInRow},
    {"bottom", Add<ZyLayoutSide, Bottom>, ZyCheckLayout, ZyPlaceInRow, ZyCheckPlaceInRow},
    {"corner", Add<ZyLayoutCorner>, ZyCheckLayout, ZyPlaceInCorner, ZyCheckPlaceInCorner},
    {"vertical", Add<ZyLayoutClient, ZyAxis::Y>, ZyCheckLayout, ZyPlaceInRow, ZyCheckPlaceInRow},
    {"horizontal", Add<ZyLayoutClient, ZyAxis::X>, ZyCheckLayout, ZyPlaceInRow, ZyCheckPlaceInRow},
    {"overlay", Add<ZyLayoutSwitch>, ZyCheckLayout, ZyPlace, [](ZyXmlCheck&) {}},
    {"occupyborder", ZyAddBorder, ZyCheckBorder, ZyPlace, ZyCheckPlaceInBorder},
};

constexpr ZyXmlControl controls[] = {
    {"control", Create<ZyControl>, ZyCheckControl},
    {"panel", Create<ZyPanel>, ZyCheckControl},
    {"container", Create<ZyContainer>, ZyCheckControl},
    {"static", Create<ZyStatic>, ZyCheckControlWithContent},
    {"multilinestatic", Create<ZyStaticMultiLine>, ZyCheckControlWithContent},
    {"button", Create<ZyButton>, ZyCheckButton},
    {"repeaterbutton", Create<ZyRepeaterButton>, ZyCheckButton},
    {"checkbox", Create<ZyCheckBox>, ZyCheckCheckBox},
    {"comboedit", CreateEdit<ZyComboEdit>, ZyCheckComboEdit},
    {"edit", CreateEdit<ZyEdit>, ZyCheckControlWith<ZyEditAttributes>},
    {"multilineedit", CreateEdit<ZyMultiLineEdit>, ZyCheckControlWith<ZyEditAttributes>},
    {"tabset", Create<ZyTabSet>, ZyCheckTabSet},
    {"listbox", Create<ZyListBox>, ZyCheckListBox},
    {"treecontrol", Create<ZyTreeControl>, ZyCheckTree},
    {"menubar", Create<ZyMenuBar>, ZyCheckMenuBar},
    {"progressbar", Create<ZyProgressBar>, ZyCheckControlWith<ZyProgressBarAttributes>},
    {"scrollbar", Create<ZyScrollBar>, ZyCheckControlWith<ZyScrollBarAttributes>},
    {"tracker", Create<ZyTracker>, ZyCheckValueControl},
    {"rotator", Create<ZyRotator>, ZyCheckValueControl},
    {"knob", Create<ZyKnob>, ZyCheckValueControl},
    {"zoomer", Create<ZyZoomer>, ZyCheckControlWith<ZyZoomerAttributes>},
    {"splitter", Create<ZySplitter>, ZyCheckControlWith<ZySplitterAttributes>},
    {"switcher", Create<ZySwitcher>, ZyCheckValueControl},
    {"directorytree", Create<ZyDirectoryTreeControl>, ZyCheckTreeWithoutItems},
    {"coloreditor", Create<ZyColorEditor>, ZyCheckControlWith<ZyColorAttributes>},
    {"colorselectbutton", Create<ZyColorSelectButton>, ZyCheckColorButton},
    {"filelistbox", Create<ZyFileListBox>, ZyCheckListWithoutItems},
    {"fileselector", Create<ZyFileSelector>, ZyCheckControl},
    {"grapheditor", Create<ZyGraphEditor>, ZyCheckControl},
    {"signalgeneratoreditor", Create<ZySignalGeneratorEditor>, ZyCheckControlWith<ZySignalGeneratorAttributes>},
    {"vector2deditor", Create<ZyVector2DEditor>, ZyCheckControlWith<ZyVector2DAttributes>},
};

template <typename Row>
const Row* Find(std::span<const Row> table, const ZyString& name)
{
    const auto row =
        std::ranges::find_if(table, [&](const Row& each) { return ZyAreNamesEqual(name, ZyString(each.name)); });
    return row != table.end() ? &*row : nullptr;
}
} // namespace

std::span<const ZyXmlControl> ZyGetXmlControls() { return controls; }

std::span<const ZyXmlLayout> ZyGetXmlLayouts() { return layouts; }

const ZyXmlControl* ZyFindXmlControl(const ZyString& name) { return Find(ZyGetXmlControls(), name); }

const ZyXmlLayout* ZyFindXmlLayout(const ZyString& name) { return Find(ZyGetXmlLayouts(), name); }
