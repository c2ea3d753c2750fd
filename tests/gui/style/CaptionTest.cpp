// The text and the buttons of captions, as a user meets them.

#include "StyleDraft.h"
#include "drawing/ZyAlphaMask.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyPanel.h"
#include "gui/style/ZyTexturedStyle.h"
#include "support/Elastic.h"
#include "support/TestDesktop.h"

#include <stdexcept>

namespace
{
struct Styled
{
    ZyTexturedStyle style;
};

struct StyledDesktop : Styled, TestDesktop
{
    StyledDesktop()
    {
        window.SetStyle(&style);
        window.SetMinimalClientSize({300, 100});
        window.SetCaption("Title");
    }
};

/// From left to right.
std::string ListButtons(const ZyControl& control)
{
    std::map<int, std::string> byPlace;
    if (const ZyControl* panel = control.GetCaptionPanel())
        for (const auto& button : panel->GetChildren())
            byPlace[button->GetPosition().x] = button->GetName().ToUTF8();
    std::string names;
    for (const auto& [place, name] : byPlace)
        names += (names.empty() ? "" : " ") + name;
    return names;
}

ZyButton& GetButton(const ZyControl& control, const ZyString& name)
{
    for (const auto& button : control.GetCaptionPanel()->GetChildren())
        if (button->GetName() == name)
            return static_cast<ZyButton&>(*button);
    throw std::runtime_error("There is no button " + name.ToUTF8());
}

ZyCaptionButton& Describe(ZyControl& control, const char* text, bool isSwitchable = false, ZyValueRef<bool> state = {})
{
    return control.AddContent(std::make_unique<ZyCaptionButton>(text, text, isSwitchable, std::move(state)));
}

/// Around the pure red pixels.
ZyRect FindTitle(ZyWindow& window)
{
    const ZyBitmap picture = window.CaptureImage();
    ZyRect found;
    for (int y = 0; y < picture.GetHeight(); ++y)
        for (int x = 0; x < picture.GetWidth(); ++x)
            if (const ZyColor pixel = picture.GetRow(y)[x]; pixel.red > 150 && pixel.green < 50)
                found = ZyUnite(found, {x, y, x, y});
    return found;
}
} // namespace

GUI_TEST(Caption, TabReachesTheOwnButtonsFromLeftToRightAndThenWhatLiesBelow)
{
    StyledDesktop ui;
    Describe(ui.window, "one");
    Describe(ui.window, "two");
    ui.Show<ZyButton>("below");
    for (const char* expected : {"below", "Button0", "Button1", "below"})
    {
        EXPECT_EQ(ui.window.GetFocusControl()->GetName(), expected);
        ui.Key(ZyKeyTab);
    }
}

GUI_TEST(Caption, OfAWindowHasTheButtonsThatCanDoSomething)
{
    StyledDesktop ui;
    ui.Show<Elastic>();
    EXPECT_EQ(ListButtons(ui.window), "Minimize Maximize Close");

    ui.Click(GetButton(ui.window, "Maximize"));
    EXPECT_TRUE(ui.window.IsMaximized());
    EXPECT_TRUE(GetButton(ui.window, "Maximize").IsSwitched());
    ui.DoubleClick(ui.window, {100, 14});
    EXPECT_FALSE(ui.window.IsMaximized());
    EXPECT_FALSE(GetButton(ui.window, "Maximize").IsSwitched());

    const ZyPoint place = ui.window.GetPosition();
    ui.Drag(ui.window, {100, 14}, {120, 44});
    EXPECT_EQ(ui.window.GetPosition(), (place + ZyPoint{20, 30}));

    ui.window.SetHelp("Help");
    ui.window.SetResizable(false);
    ui.window.SetCaptionButtons(ZyControl::CloseButton | ZyControl::MaximizeButton | ZyControl::HelpButton);
    EXPECT_EQ(ListButtons(ui.window), "Help Close");
    const ZyControl* asking = nullptr;
    auto& clickHelpButton = ZyWindowSystem::Get().GetServices().clickHelpButton;
    clickHelpButton = [&asking](ZyControl& control, bool) { asking = &control; };
    ui.Click(GetButton(ui.window, "Help"));
    clickHelpButton = nullptr;
    EXPECT_EQ(asking, &ui.window);

    ui.Click(GetButton(ui.window, "Close"));
    EXPECT_FALSE(ui.window.IsOpen());
}

GUI_TEST(Caption, OfAPanelCollapsesIt)
{
    StyledDesktop ui;
    auto& panel = ui.Show<ZyPanel>();
    panel.SetCaption("Panel");
    EXPECT_EQ(panel.GetCaptionPanel(), nullptr) << "only windows close";

    panel.SetCollapsable(true);
    panel.EnableChildren(false);
    panel.Relayout();
    ui.Click(GetButton(panel, "Collapse"));
    EXPECT_TRUE(panel.IsCollapsed());
    ui.DoubleClick(panel, {50, 10});
    EXPECT_FALSE(panel.IsCollapsed());

    ZyControl& child = panel.AddChild<ZyControl>();
    EXPECT_EQ(panel.GetChildren().front().get(), &child) << "the own children keep their numbers";
    panel.SetCaptionType(ZyCaptionType::None);
    EXPECT_EQ(panel.GetChildren().size(), 1u);
}

GUI_TEST(Caption, OfASwitcherLeavesItsArrowsFree)
{
    StyledDesktop ui;
    auto& switcher = ui.Show<ZyPanel>();
    switcher.SetHelp("It has a button elsewhere.");
    switcher.SetControlType(ZyControlType::Switcher);
    switcher.SetCaption("Mode");
    switcher.Relayout();
    EXPECT_EQ(switcher.GetCaptionPanel(), nullptr);
}

GUI_TEST(Caption, ButtonsFollowTheirDescriptions)
{
    StyledDesktop ui;
    ui.window.SetCaptionButtons(ZyControl::CloseButton);
    ZyCaptionButton &first = Describe(ui.window, "First"), &second = Describe(ui.window, "Second");
    first.Show(false);
    ui.Open();
    EXPECT_EQ(ListButtons(ui.window), "Button1 Close");
    EXPECT_EQ(first.GetControl(), nullptr);
    first.Show(true);
    EXPECT_EQ(ListButtons(ui.window), "Button0 Button1 Close");

    const ZyRect before = second.GetControl()->GetRectInParent();
    second.SetSeparated(true);
    EXPECT_EQ(second.GetControl()->GetRectInParent(), ZyMove(before, {-8, 0}));
    second.SetContent("2");
    EXPECT_LT(second.GetControl()->GetSize().x, before.GetWidth());

    int clicks = 0;
    first.OnItem.Connect(ui.window, [&clicks] { ++clicks; });
    ui.Click(*first.GetControl());
    ui.Click(*first.GetControl(), ZyMouseButton::Right);
    first.Enable(false);
    ui.Click(*first.GetControl());
    EXPECT_EQ(clicks, 2);

    ui.window.DeleteChildren();
    ui.window.Relayout();
    EXPECT_EQ(ListButtons(ui.window), "Button0 Button1 Close") << "new content gets the same caption";
    ui.window.SetStyle(nullptr);
    EXPECT_EQ(ListButtons(ui.window), "") << "they are the style's";
}

GUI_TEST(Caption, ButtonSwitchesItsVariableAndMayRemoveItself)
{
    StyledDesktop ui;
    bool isOn = false;
    ZyCaptionButton& button = Describe(ui.window, "On", true, &isOn);
    ui.Open();
    for (const bool expected : {true, false, true})
    {
        ui.Click(*button.GetControl());
        EXPECT_EQ(isOn, expected);
    }
    button.SetCanSwitchOff(false);
    ui.Click(*button.GetControl());
    EXPECT_TRUE(isOn);

    button.OnItem.Connect(ui.window, [&ui] { ui.window.ClearCaptionButtons(); });
    ui.Click(*button.GetControl());
    EXPECT_EQ(ListButtons(ui.window), "Minimize Close");
}

GUI_TEST(Caption, TextIsCentredAsFarAsTheButtonsAllow)
{
    StyledDesktop ui;
    StyleDraft draft;
    auto& caption = draft.root.GetRequiredSubItem("window").GetRequiredSubItem("normalcaption");
    caption.SetAttributes({{"captionheight", "24"}, {"captiontextcolor", "FF0000"}, {"captionfont", "large2"}});
    ui.window.SetCaptionType(ZyCaptionType::Normal);
    ui.Open();
    ui.style.LoadResources(draft.Write());
    const auto getMiddle = [&ui] { return (FindTitle(ui.window).x1 + FindTitle(ui.window).x2) / 2; };
    EXPECT_NEAR(getMiddle(), ui.window.GetSize().x / 2, 2);

    const ZyCaptionButton& wide = Describe(ui.window, "A button that is very wide");
    const int room = wide.GetControl()->GetWindowPosition().x;
    EXPECT_NEAR(getMiddle(), room / 2, 4);

    ui.window.SetCaptionContent("A title that is far too long for the room");
    EXPECT_LT(FindTitle(ui.window).x1, 10);
    EXPECT_NEAR(FindTitle(ui.window).x2, room - 10, 10);
}

GUI_TEST(WindowFace, PictureTakesThePlaceOfBackgroundBordersAndMaximizing)
{
    StyledDesktop ui;
    ui.Show<Elastic>().SetControlType(ZyControlType::Empty);
    const ZySize size = ui.window.GetSize();
    const auto dragBorder = [&] { ui.Drag(ui.window, {size.x - 2, 60}, {size.x + 20, 60}); };
    ZyBitmap face(size);
    std::fill_n(face.GetRow(0), size.x * size.y, ZyColor::FromRGB(0xFF0000));
    ui.window.SetBackgroundPicture(face);
    EXPECT_EQ(FindTitle(ui.window), ui.window.GetBounds());
    EXPECT_EQ(ListButtons(ui.window), "Minimize Close");
    dragBorder();
    EXPECT_EQ(ui.window.GetSize(), size);

    ui.window.SetBackgroundPicture({});
    EXPECT_TRUE(FindTitle(ui.window).IsEmpty());
    dragBorder();
    EXPECT_GT(ui.window.GetSize().x, size.x);
}

GUI_TEST(WindowFace, ShapeIsWhatTheTexturesCover)
{
    Dummy window(ZyControlType::Window, {60, 60}), menu(ZyControlType::NoBackground, {60, 60});
    menu.SetOverlayControl(&menu.AddChild<Dummy>(ZyControlType::Menu));
    EXPECT_EQ(ZyTexturedStyle().CreateWindowShape(window).GetWidth(), 0);
    EXPECT_EQ(ZyTexturedStyle().CreateWindowShape(menu).GetWidth(), 0);

    const auto getShape = [](const char* frame, const char* normal, const ZyControl& control) {
        StyleDraft draft;
        draft.root.GetRequiredSubItem(frame).GetRequiredSubItem("image").GetRequiredSubItem("normal").CopyFrom(
            ParseQuoted(normal));
        return ZyTexturedStyle(draft.Write()).CreateWindowShape(control).CreateRegion();
    };
    const char* round = "<normal color='808080' cornersize='20'/>";
    for (const auto& shape : {getShape("window", round, window), getShape("menu", round, menu)})
    {
        EXPECT_EQ(shape.at(2 * 60 + 2), 0);
        EXPECT_EQ(shape.at(2 * 60 + 30), 1);
    }
    EXPECT_TRUE(getShape("window", "<normal color='80808040'/>", window).empty()) << "nothing would be left";
}

GUI_TEST(WindowFace, InsideAHostsWindowIsARectangle)
{
    StyleDraft draft;
    draft.root.GetRequiredSubItem("window").GetRequiredSubItem("image").GetRequiredSubItem("normal").CopyFrom(
        ParseQuoted("<normal color='808080' cornersize='20'/>"));
    ZyTexturedStyle style(draft.Write());
    const MemoryDesktop screen;
    ZyWindow own("own"), editor("editor", ZyWindow::Kind::Embedded);
    for (ZyWindow* window : {&own, &editor})
    {
        window->SetStyle(&style);
        window->SetSavesState(false);
        window->SetMinimalClientSize({100, 100});
    }
    own.ShowModeless(nullptr);
    editor.ShowEmbedded(1);
    EXPECT_GT(style.CreateWindowShape(own).GetWidth(), 0);
    EXPECT_EQ(style.CreateWindowShape(editor).GetWidth(), 0);
    const ZyBitmap picture = editor.CaptureImage();
    EXPECT_EQ(picture.GetRow(0)[0], picture.GetRow(50)[50]);
}

GUI_TEST(Caption, BoundButtonShowsAnotherContentWhileItIsOn)
{
    StyledDesktop ui;
    ZyCaptionButton& button = ui.window.AddContent(std::make_unique<ZyCaptionButton>("mute", "Mute", true));
    ui.Open();
    bool isOn = false;
    button.BindState(&isOn);
    button.SetSwitchedContent(ZyContentData("Muted for now"));
    const int width = button.GetControl()->GetSize().x;
    ui.Click(*button.GetControl());
    EXPECT_TRUE(isOn);
    EXPECT_GT(button.GetControl()->GetSize().x, width);
}

GUI_TEST(Caption, LosesItsHelpButtonWithThePageThatHasHelp)
{
    struct Tabs final : Elastic
    {
        void UpdatePlacement() override
        {
            Elastic::UpdatePlacement();
            page->Show(isPageShown);
        }
        ZyControl* page = nullptr;
        bool isPageShown = true;
    };
    StyledDesktop ui;
    auto& panel = ui.Show<ZyPanel>();
    panel.SetCaption("Pages");
    auto& tabs = ZyAddRow<Tabs>(panel);
    tabs.page = &ZyAddRow<Elastic>(panel);
    tabs.page->SetHelp("Help");
    for (const bool isShown : {true, false, true, false})
    {
        tabs.isPageShown = isShown;
        ui.window.Relayout();
        EXPECT_EQ(ListButtons(panel), isShown ? "Help" : "");
    }
}

GUI_TEST(WindowScrollBar, MovesWhatTheScreenIsTooLowForAndGoesWhenAllHasRoom)
{
    StyledDesktop ui;
    auto& content = ui.Show<Elastic>();
    content.least = {300, 3000};
    ui.window.MeasureAgain();
    ASSERT_FALSE(ui.window.GetContentView().IsEmpty());
    const ZyControl& bar = *ui.window.GetChildren()[1];
    EXPECT_EQ(bar.GetControlType(), ZyControlType::VScrollBar);
    EXPECT_EQ(bar.GetVisibleRect(), bar.GetBounds());
    EXPECT_GE(content.GetVisibleRect().GetWidth(), 300);
    ui.Drag(bar, {5, 50}, {5, 1050});
    EXPECT_EQ(content.GetWindowPosition().y + content.GetSize().y - 1, ui.window.GetContentView().y2);

    content.least = {300, 300};
    ui.window.MeasureAgain();
    EXPECT_EQ(ui.window.GetChildren().size(), 2u) << "the content and the caption's buttons";
    EXPECT_EQ(content.GetVisibleRect(), content.GetBounds());
}

GUI_TEST(WindowScrollBar, ComesAndGoesInSizesThatBreakRowsBelowCaptions)
{
    StyledDesktop ui;
    for (const char* name : {"first", "second", "third"})
    {
        auto& panel = ZyAddRow<ZyPanel>(ui.window, name);
        panel.SetCaption(name);
        Describe(panel, "button");
        auto& grid = panel.AddLayout<ZyLayoutGrid>(5);
        grid.SetRowBreak(1);
        for (const char* text : {"Add", "Rename", "Delete", "Export", "Import"})
            grid.AddControl(panel.AddChild<ZyButton>(text, text));
    }
    ui.Open();
    for (const int width : {900, 90, 700, 120, 900}) // A tiling desktop gives what it likes.
    {
        ui.window.GetNativeWindow()->SetBounds({0, 0, width, 400});
        const bool isScrolled = width < 700;
        EXPECT_EQ(ui.window.GetContentView().IsEmpty(), !isScrolled) << width;
        EXPECT_EQ(ui.window.GetChildren().size(), isScrolled ? 5u : 4u) << width;
    }
}
