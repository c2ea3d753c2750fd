// What descriptions say about controls, and the state that windows come back with.

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindow.h"
#include "support/ErrorReports.h"
#include "support/MemoryDesktop.h"
#include "support/TemporaryFolder.h"

#include "PlainStyle.h"
#include "support/Elastic.h"
#include "support/XmlItems.h"

#include <fstream>
#include <stdexcept>

namespace
{
/// A window with one panel, which keeps its state in a folder of its own.
class StoredWindow
{
public:
    explicit StoredWindow(bool canCollapse = false) : isCollapsable(canCollapse)
    {
        ZyWindowSystem::Get().SetStateFolder(ZyFile::FromNative(m_folder.GetPath()));
        Build();
    }
    ~StoredWindow() { ZyWindowSystem::Get().SetStateFolder({}); }

    /// Ends the window and makes it anew, as a restart does.
    void Restart()
    {
        window->Close();
        Build();
        window->ShowModeless(nullptr);
    }

    ZyRect GetRect() const { return ZyMove(window->GetBounds(), window->GetPosition()); }
    std::filesystem::path GetFile() const { return m_folder.GetPath() / "stored.winstate"; }
    std::string ReadFile() const
    {
        std::ifstream file(GetFile());
        return {std::istreambuf_iterator<char>(file), {}};
    }

    MemoryDesktop screen;
    const bool isCollapsable;
    PlainStyle style;
    std::unique_ptr<ZyWindow> window;
    ZyControl* panel = nullptr;

private:
    void Build()
    {
        window = std::make_unique<ZyWindow>("stored");
        window->SetStyle(&style);
        window->SetSize({300, 200});
        window->SetCollapsable(isCollapsable);
        panel = &window->AddChild<Elastic>("My panel");
        panel->SetCaption("Panel");
        panel->LoadFromXml(MakeItem({{"collapsable", "1"}}));
        window->AddLayout<ZyLayoutClient>(ZyAxis::Y).AddControl(*panel);
    }

    TemporaryFolder m_folder;
};
} // namespace

GUI_TEST(Description, SetsWhatItNames)
{
    ZyControl parent, &control = parent.AddChild<ZyControl>("old");
    control.LoadFromXml(MakeItem({{"id", "new"},           {"visible", "0"},         {"controltype", "KNOB"},
                                  {"enabled", "0"},        {"font", "bold"},         {"posx", "-3"},
                                  {"posy", "4px"},         {"sizex", "50"},          {"sizey", "x"},
                                  {"minclientsizex", "7"}, {"minclientsizey", "8"},  {"plastic", "1"},
                                  {"collapsed", "1"},      {"layoutratiox", "0"},    {"layoutratioy", "2"},
                                  {"layoutborderx", "5"},  {"layoutbordery", "6"},   {"layoutplacement", "LEFT,TOP"},
                                  {"caption", "Text"},     {"captiontype", "small"}, {"help", "Turn it."},
                                  {"useparenthelp", "1"}}));
    EXPECT_EQ(control.GetName(), "new");
    EXPECT_FALSE(control.IsVisible());
    EXPECT_EQ(control.GetControlType(), ZyControlType::Knob);
    EXPECT_FALSE(control.IsEnabled());
    EXPECT_EQ(control.GetFont(), ZyStdFont::Bold);
    EXPECT_EQ(control.GetPosition(), ZyPoint(-3, 4));
    EXPECT_EQ(control.GetSize(), ZySize(50, 0));
    EXPECT_EQ(control.GetMinimalClientSize(), ZySize(7, 8));
    EXPECT_TRUE(control.IsPlastic());
    EXPECT_TRUE(control.IsCollapsed());
    EXPECT_EQ(control.GetPlacement().ratio, ZySize(0, 2));
    EXPECT_EQ(control.GetPlacement().border, ZySize(5, 6));
    EXPECT_EQ(control.GetPlacement().alignment, ZyAlignment::LeftTop);
    EXPECT_EQ(control.GetCaption(), "Text");
    EXPECT_EQ(control.GetCaptionType(), ZyCaptionType::Small);
    EXPECT_EQ(control.GetHelp(), "Turn it.");
    EXPECT_TRUE(control.UsesParentHelp());

    // What it doesn't name stays.
    control.LoadFromXml(MakeItem({}));
    EXPECT_EQ(control.GetName(), "new");
    EXPECT_FALSE(control.IsVisible());
    EXPECT_FALSE(control.IsEnabled());
    EXPECT_TRUE(control.IsCollapsed());
    EXPECT_EQ(control.GetPlacement().ratio, ZySize(0, 2));
    EXPECT_EQ(control.GetCaptionType(), ZyCaptionType::Small);
}

GUI_TEST(Description, UnknownNamesGiveTheFirstValueOrFail)
{
    ZyControl control;
    control.LoadFromXml(MakeItem({{"controltype", "valuedial"}, {"font", "huge"}}));
    EXPECT_EQ(control.GetControlType(), ZyControlType::Empty);
    EXPECT_EQ(control.GetFont(), ZyStdFont::Normal);
    try
    {
        control.LoadFromXml(MakeItem({{"layoutplacement", "top,left"}}));
        FAIL();
    }
    catch (const ZyException& exception)
    {
        EXPECT_EQ(exception.GetMessage(), "Invalid ZyAlignment identifier to parse (top,left).");
    }
}

GUI_TEST(Description, HelpButtonComesBackUnlessItIsRefused)
{
    ZyControl control;
    control.SetCaptionButtons(ZyControl::CloseButton);
    control.LoadFromXml(MakeItem({{"showhelp", "0"}}));
    EXPECT_EQ(control.GetCaptionButtons(), ZyControl::CloseButton);
    control.LoadFromXml(MakeItem({}));
    EXPECT_EQ(control.GetCaptionButtons(), ZyControl::CloseButton | ZyControl::HelpButton);
}

GUI_TEST(Description, FlagsCountByTheirLowestBit)
{
    MemoryDesktop screen;
    ZyWindow window("window");
    window.SetSavesState(false);
    ZyControl& control = window.AddChild<ZyControl>();
    control.SetSize({10, 10});
    window.ShowModeless(nullptr);
    for (const auto& [value, isStop] : {std::pair{"2", false}, {"3", true}, {"0", false}, {"1", true}})
    {
        control.LoadFromXml(MakeItem({{"tabstop", value}}));
        EXPECT_EQ(control.AcceptsFocus(), isStop) << value;
    }
    window.LoadFromXml(MakeItem({{"closeonescape", "0"}}));
    EXPECT_FALSE(window.ClosesOnEscape());
}

GUI_TEST(Description, ClientControlFillsWhatIsLeftAndOverlaysLieFree)
{
    MemoryDesktop screen;
    PlainStyle style;
    ZyWindow window({}, ZyWindow::Kind::Popup);
    window.SetStyle(&style);
    ZyControl &client = window.AddChild<Elastic>(), &overlay = window.AddChild<ZyControl>();
    client.LoadFromXml(MakeItem({{"clientlayout", "1"}}));
    overlay.LoadFromXml(MakeItem({{"overlaycontrol", "1"}, {"posx", "90"}, {"sizex", "30"}, {"sizey", "10"}}));
    window.SetSize({100, 50});
    window.UpdateWindowLayout();
    EXPECT_EQ(client.GetVisibleRect(), ZyRect(0, 0, 99, 49));
    EXPECT_EQ(overlay.GetWindowPosition(), ZyPoint(90, 0));
    EXPECT_EQ(overlay.GetVisibleRect(), ZyRect(0, 0, 9, 9));

    // A client control without a ratio is centred.
    client.LoadFromXml(MakeItem({{"layoutratiox", "0"}, {"layoutplacement", "center,center"}, {"sizex", "11"}}));
    window.Relayout();
    EXPECT_EQ(client.GetWindowPosition().x, 44);
}

GUI_TEST(State, EverythingReturnsAfterARestart)
{
    StoredWindow stored;
    stored.window->ShowModeless(nullptr);
    const ZyRect fresh = stored.GetRect(), wanted = ZyRect::FromSize(100, 120, 640, 480);
    EXPECT_EQ(fresh, ZyRect::FromSize(809, 439, 300, 200));
    stored.window->SetRect(wanted);
    stored.panel->SetCollapsed(true);
    stored.window->Close();
    EXPECT_EQ(stored.ReadFile(),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
              "<ControlState stylescalex=\"100\" stylescaley=\"100\" windowposx=\"100\" windowposy=\"120\" "
              "windowsizex=\"640\" windowsizey=\"480\"><My_panel collapsed=\"1\"/>\n</ControlState>\n");
    stored.Restart();
    EXPECT_EQ(stored.GetRect(), wanted);
    EXPECT_TRUE(stored.panel->IsCollapsed());
}

GUI_TEST(State, SizeIsFittedToTheStylesSize)
{
    StoredWindow stored;
    stored.style.percent = 200;
    stored.Restart();
    stored.window->SetRect(ZyRect::FromSize(100, 120, 800, 600));
    stored.style.percent = 100;
    stored.Restart();
    EXPECT_EQ(stored.GetRect(), ZyRect::FromSize(100, 120, 400, 300));
}

GUI_TEST(State, MovesAWindowThatIsOpenAlready)
{
    StoredWindow stored;
    stored.window->ShowModeless(nullptr);
    stored.window->LoadState(
        MakeItem({{"windowposx", "100"}, {"windowposy", "120"}, {"windowsizex", "640"}, {"windowsizey", "480"}}));
    const ZyNativeRect bounds = stored.window->GetNativeWindow()->GetBounds();
    EXPECT_EQ(std::pair(bounds.x, bounds.width), std::pair(100, 640));
    EXPECT_GT(stored.panel->GetSize().x, 600);
}

GUI_TEST(State, MaximizedWindowReturnsMaximized)
{
    StoredWindow stored;
    stored.window->ShowModeless(nullptr);
    const ZyRect fresh = stored.GetRect(), screen{0, 0, 1919, 1079};
    stored.window->SetRect(ZyRect::FromSize(100, 120, 640, 480));
    stored.window->Maximize();
    stored.Restart();
    EXPECT_TRUE(stored.window->IsMaximized());
    EXPECT_EQ(stored.GetRect(), screen);
    stored.window->Restore();
    EXPECT_EQ(stored.GetRect(), fresh);
}

GUI_TEST(State, CollapsedWindowReturnsCollapsed)
{
    StoredWindow stored(true);
    stored.window->ShowModeless(nullptr);
    stored.window->SetRect(ZyRect::FromSize(100, 120, 640, 480));
    stored.window->SetCollapsed(true);
    stored.Restart();
    EXPECT_EQ(stored.GetRect(), ZyRect::FromSize(100, 120, 640, 20));
    EXPECT_EQ(stored.window->GetNativeWindow()->GetBounds().height, 20);
    stored.window->SetCollapsed(false);
    EXPECT_EQ(stored.GetRect(), ZyRect::FromSize(100, 120, 640, 480));
}

GUI_TEST(State, UnnamedControlsAreKnownByTheirPlaces)
{
    struct Panels
    {
        Panels()
        {
            first.SetCollapsable(true);
            second.SetCollapsable(true);
        }
        ZyControl parent;
        ZyControl &first = parent.AddChild<ZyControl>(), &second = parent.AddChild<ZyControl>();
    };
    Panels before, after;
    before.second.SetCollapsed(true);
    ZyXMLItem state;
    before.parent.StoreState(state);
    after.parent.LoadState(state);
    EXPECT_TRUE(!after.first.IsCollapsed() && after.second.IsCollapsed());
}

GUI_TEST(State, OnlyNamedWindowsLeaveOne)
{
    const StoredWindow stored;
    ZyWindow window;
    window.ShowModeless(nullptr);
    window.Close();
    EXPECT_TRUE(is_empty(stored.GetFile().parent_path()));
    window.SetName("named at last");
    window.ShowModeless(nullptr);
    window.Close();
    EXPECT_FALSE(is_empty(stored.GetFile().parent_path()));
}

GUI_TEST(State, RectangleReturnsOntoTheScreen)
{
    const auto load = [](ZyRect rect) {
        StoredWindow stored;
        std::ofstream(stored.GetFile()) << "<ControlState windowposx=\"" << rect.x1 << "\" windowposy=\"" << rect.y1
                                        << "\" windowsizex=\"" << rect.GetWidth() << "\" windowsizey=\""
                                        << rect.GetHeight() << "\"/>";
        stored.window->ShowModeless(nullptr);
        return stored.GetRect();
    };
    const ZyRect fresh = ZyRect::FromSize(809, 439, 300, 200);
    const struct
    {
        ZyRect stored, shown;
    } cases[] = {{{-20, 10, 379, 309}, {0, 10, 399, 309}},
                 {{1800, 1000, 2199, 1299}, {1520, 780, 1919, 1079}},
                 {{50, 10, 2069, 309}, {0, 10, 1919, 309}},
                 {{-5000, 100, -4601, 399}, fresh},
                 {{1000, 100, 4000, 399}, fresh}};
    for (const auto& [stored, shown] : cases)
        EXPECT_EQ(load(stored), shown) << stored.x1;
}

GUI_TEST(State, OnALaptopAWindowWaitsForItsLargeScreen)
{
    StoredWindow stored;
    const auto plug = [&stored](bool hasLargeScreen) {
        stored.window->Close();
        stored.screen.Install();
        if (hasLargeScreen)
            stored.screen.desktop->AddScreen({1920, 0, 2560, 1440});
        stored.Restart();
    };
    for (const ZyRect& large : {ZyRect::FromSize(1930, 20, 1800, 1400), ZyRect::FromSize(2000, 100, 2200, 1200),
                                ZyRect::FromSize(4000, 300, 250, 190)})
    {
        plug(true);
        stored.window->SetRect(large);
        for (const int percent : {100, 100, 200})
        {
            stored.style.percent = percent;
            plug(false);
            EXPECT_EQ(ZyIntersect(stored.GetRect(), {0, 0, 1919, 1079}), stored.GetRect());
            stored.style.percent = 100;
            plug(true);
            EXPECT_EQ(stored.GetRect(), large) << percent;
        }
        plug(false);
        const ZyRect moved = ZyMove(stored.GetRect(), {-10, 0});
        for (const ZyRect& left : {moved, ZyRect::FromSize(100, 100, 700, 500)})
        {
            stored.window->GetNativeWindow()->SetBounds(ZyToNative(left));
            plug(false);
            EXPECT_EQ(stored.GetRect(), left);
        }
        plug(true);
        EXPECT_EQ(stored.GetRect(), ZyRect::FromSize(100, 100, 700, 500)) << "as its user left it last";
    }
}

GUI_TEST(State, ALargerStyleLeavesAWindowOnItsScreen)
{
    for (const bool hasSecondScreen : {false, true})
        for (const int percent : {150, 200, 300})
        {
            StoredWindow stored;
            if (hasSecondScreen)
                stored.screen.desktop->AddScreen({1920, 0, 1920, 1080});
            stored.Restart();
            stored.window->SetRect(ZyRect::FromSize(400, 100, 1500, 900));
            stored.style.percent = percent;
            stored.window->SetStyle(&stored.style);
            const ZyRect shown = stored.GetRect();
            EXPECT_EQ(ZyIntersect(shown, {0, 0, 1919, 1079}), shown);
            stored.Restart();
            EXPECT_EQ(stored.GetRect(), shown) << percent;
            stored.style.percent = 100;
            stored.Restart();
            EXPECT_EQ(stored.GetRect(), ZyRect::FromSize(400, 100, 1500, 900)) << percent;
        }
}

GUI_TEST(State, DamagedFileChangesNothing)
{
    for (const char* damaged : {"<ControlState windowposx=\"1", "", "<ControlState/>", "<A></B>",
                                "<ControlState windowposx=\"99999999999\" windowposy=\"0\"/>",
                                "<ControlState windowposx=\"0\" windowposy=\"0\" windowsizex=\"99999999999\"/>"})
    {
        StoredWindow stored;
        std::ofstream(stored.GetFile()) << damaged;
        stored.window->ShowModeless(nullptr);
        EXPECT_EQ(stored.GetRect(), ZyRect::FromSize(809, 439, 300, 200)) << damaged;
    }
}

GUI_TEST(State, WindowOpensAndClosesWhateverItsControlsThrow)
{
    struct Wrong final : ZyControl
    {
        using ZyControl::ZyControl;
        void LoadState(const ZyXMLItem&) override { throw std::out_of_range("load"); }
        bool StoreState(ZyXMLItem&) const override { throw std::out_of_range("store"); }
    };
    const ExpectedError load("ZyWindow::LoadStateFile"), store("ZyWindow::StoreStateFile");
    StoredWindow stored;
    std::ofstream(stored.GetFile()) << "<ControlState><Wrong/></ControlState>";
    stored.window->AddChild<Wrong>("Wrong");
    stored.window->ShowModeless(nullptr);
    EXPECT_TRUE(stored.window->IsOnScreen());
    stored.window->Close();
    EXPECT_FALSE(stored.window->IsOnScreen());
}

GUI_TEST(State, OnlyWhatIsWantedIsStored)
{
    const auto store = [](const std::vector<ZyAttribute>& window, const std::vector<ZyAttribute>& panel = {}) {
        StoredWindow stored;
        stored.window->LoadFromXml(MakeItem(window));
        stored.panel->LoadFromXml(MakeItem(panel));
        stored.window->ShowModeless(nullptr);
        stored.window->Close();
        const std::string content = stored.ReadFile();
        return content.substr(std::min(content.find('\n') + 1, content.size()));
    };
    EXPECT_EQ(store({{"autosavestate", "0"}}), "");
    EXPECT_EQ(store({{"savewindowpos", "0"}, {"savewindowsize", "0"}}, {{"collapsable", "0"}}), "<ControlState/>\n");
    EXPECT_EQ(store({{"savewindowpos", "0"}, {"savewindowsize", "0"}, {"savesubcontrolstate", "0"}}),
              "<ControlState/>\n");
    EXPECT_EQ(store({{"savewindowpos", "0"}}, {{"enablesavestate", "0"}}),
              "<ControlState stylescalex=\"100\" stylescaley=\"100\" windowsizex=\"300\" windowsizey=\"200\"/>\n");
    EXPECT_EQ(store({{"id", "../stored"}}), "");

    StoredWindow named;
    named.window->LoadFromXml(MakeItem({{"id", "Wet/Dry"}}));
    named.window->ShowModeless(nullptr);
    named.window->Close();
    EXPECT_TRUE(std::filesystem::exists(named.GetFile().parent_path() / "Wet_Dry.winstate"));
}

GUI_TEST(State, CaptionItemsKeepTheirState)
{
    ZyXMLItem state("ControlState");
    for (const bool isOn : {true, false})
    {
        ZyControl root;
        ZyControl& panel = root.AddChild<ZyControl>("panel");
        bool isBypassed = isOn;
        panel.AddContent(std::make_unique<ZyCaptionButton>("Bypass", "Bypass", true, &isBypassed));
        if (isOn)
            EXPECT_TRUE(root.StoreState(state));
        else
            root.LoadState(state);
        EXPECT_TRUE(isBypassed);
    }
}

GUI_TEST(State, WindowMayKeepLessOrOnlyWhenItIsAnswered)
{
    StoredWindow stored;
    stored.window->SetSavesOnlyAnswered(true);
    stored.window->SetSavesPosition(false);
    stored.window->SetSavesSize(false);
    stored.window->ShowModeless(nullptr);
    stored.window->Close(ZyModalValue::Cancel);
    EXPECT_EQ(stored.ReadFile(), "");
    stored.window->ShowModeless(nullptr);
    stored.window->Close(ZyModalValue::Ok);
    EXPECT_NE(stored.ReadFile().find("<ControlState><My_panel"), std::string::npos) << stored.ReadFile();
}
