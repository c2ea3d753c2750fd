// What shows of a collapsed panel, and of a layout's pages. Nothing else may take the mouse or the keyboard.

#include "PlainStyle.h"
#include "TestWindow.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"

namespace
{
/// Controls of 60 by 60 in a window without borders.
struct Sheet
{
    Sheet()
    {
        ui.window.SetStyle(&style);
        ui.window.SetCaptionType(ZyCaptionType::None);
    }

    Probe& AddProbe(ZyControl& parent, const char* name)
    {
        Probe& probe = parent.AddChild<Probe>(name, heard);
        probe.SetMinimalClientSize({60, 60});
        return probe;
    }

    /// What a click in the middle of a control tells.
    std::string Click(const ZyControl& control)
    {
        heard.clear();
        ui.Click(control);
        return heard;
    }

    PlainStyle style;
    TestDesktop ui;
    std::string heard;
};

/// With a caption of 20 pixels, around a button.
struct Panel : Sheet
{
    Panel()
    {
        panel.SetTabStop(false);
        panel.SetCaption("Panel");
        panel.SetOverlayControl(&button);
    }

    ZyControl& panel = ui.window.AddChild<ZyControl>("panel");
    Probe& button = AddProbe(panel, "button");
};

using Place = void(ZyWindow& window, ZyControl& panel);

template <typename Layout, auto... arguments>
void PlaceIn(ZyWindow& window, ZyControl& panel)
{
    window.AddLayout<Layout>(arguments...).AddControl(panel);
}
} // namespace

GUI_TEST(Collapse, WindowHasRoomForTheHeaderAndGrowsWithTheContent)
{
    const std::pair<const char*, Place*> places[] = {
        {"strip", PlaceIn<ZyLayoutSide, ZyLayoutSide::Side::Top>},
        {"row", PlaceIn<ZyLayoutClient, ZyAxis::X>},
        {"column", PlaceIn<ZyLayoutClient, ZyAxis::Y>},
        {"grid", PlaceIn<ZyLayoutGrid, 1>},
        {"page", PlaceIn<ZyLayoutSwitch>},
        {"corner",
         [](ZyWindow& window, ZyControl& panel) {
             auto& frame = window.AddLayout<ZyLayoutCorner>();
             frame.SetSpace(-ZyStyle::GetDefault().GetMetric(ZyStyleMetric::DefLayoutSpace)); // No gap around the rest.
             frame.SetCorner(ZyLayoutCorner::Corner::LeftTop, panel);
         }},
        {"rest", [](ZyWindow& window, ZyControl& panel) { window.SetOverlayControl(&panel); }},
        {"free", [](ZyWindow&, ZyControl&) {}}};
    for (const auto& [name, place] : places)
    {
        Panel test;
        test.panel.SetCollapsed(true);
        place(test.ui.window, test.panel);
        test.ui.Open();
        EXPECT_EQ(test.ui.window.GetSize().y, 20) << name;
        test.panel.SetCollapsed(false);
        EXPECT_EQ(test.ui.window.GetSize().y, 80) << name;
        EXPECT_NE(test.Click(test.button).find("click"), std::string::npos) << name;
        test.panel.SetCollapsed(true);
        EXPECT_EQ(test.panel.GetCurrentSize().y, 20) << name;
    }
}

GUI_TEST(Collapse, KeyboardLeavesWhatIsFoldedAway)
{
    for (const bool isOpen : {true, false})
    {
        Panel test;
        PlaceIn<ZyLayoutSide, ZyLayoutSide::Side::Top>(test.ui.window, test.panel);
        Probe& other = test.AddProbe(test.ui.window, "other");
        PlaceIn<ZyLayoutSide, ZyLayoutSide::Side::Top>(test.ui.window, other);
        if (isOpen)
            test.ui.Open();
        test.button.SetFocus();
        test.panel.SetCollapsed(true);
        test.ui.Open();
        EXPECT_TRUE(other.IsFocusControl()) << isOpen;
        test.ui.Key(ZyKeyTab);
        EXPECT_TRUE(other.IsFocusControl()) << isOpen;
    }
}

GUI_TEST(Collapse, OnlyTheFirstVisiblePageIsPaintedClickedAndTypedInto)
{
    Sheet test;
    Probe &first = test.AddProbe(test.ui.window, "first"), &second = test.AddProbe(test.ui.window, "second");
    auto& pages = test.ui.window.AddLayout<ZyLayoutSwitch>();
    pages.AddControl(first);
    pages.AddControl(second);
    test.ui.Open();
    EXPECT_TRUE(first.paintings > 0 && second.paintings == 0);
    EXPECT_EQ(test.Click(first), "first:enter first:click ");
    test.ui.Key(ZyKeyTab);
    EXPECT_TRUE(first.IsFocusControl());

    first.Show(false);
    EXPECT_EQ(test.Click(second), "second:enter second:click ");
    EXPECT_GT(second.paintings, 0);
    first.Show(true);
    EXPECT_TRUE(first.IsFocusControl());
    EXPECT_EQ(test.Click(first), "first:enter first:click ");
}
