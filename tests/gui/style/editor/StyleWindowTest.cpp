/*
 * Operates the style windows with mouse and keys and checks that the running style, the list and
 * the stored settings agree afterwards. Styling prepares a desktop, a style folder with a broken
 * file and the textured start style; KeptStyle adds the settings file and opens the window through
 * ZyEditStyle(). Handlers for dialogs have to be registered before the click that opens them,
 * because a modal window holds up its caller until it closes. Definitions are compared as saved
 * bytes, taken before and after an action. Two tests use the same desktop to check sliders and the
 * screen keyboard at several sizes.
 */
#include "core/files/ZyFile.h"
#include "dialogs/ZyFileDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/ZyFindControl.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyListBox.h"
#include "gui/style/StyleDraft.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/style/editor/ZyBaseStyleConfiguration.h"
#include "gui/style/editor/ZyEditStyle.h"
#include "gui/style/editor/ZyTexturedStyleConfiguration.h"
#include "gui/values/ZyTracker.h"
#include "io/ZyChangeXMLFile.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "io/values/ZyUnitValues.h"
#include "support/FindCaptionButton.h"
#include "support/TemporarySettings.h"
#include "support/TestData.h"
#include "support/TestDesktop.h"

#include <fstream>

namespace
{
struct Styling : TestDesktop
{
    Styling()
    {
        ZyMessageDialogWindow::InstallServices();
        std::filesystem::create_directories(folder);
        // The stream is a temporary and closes at the end of the statement, so the file is
        // complete before a window lists it.
        std::ofstream(folder / "Broken.zyrf") << "no style";
    }
    // Runs before the members and the desktop are destroyed, and leaves a plain style as the
    // default.
    ~Styling() { ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyStyle>()); }

    /// A style that differs from the embedded one in all that can be seen.
    void InstallLoudStyle() const { ASSERT_TRUE(MakeForeignStyle(folder / "Loud.zyrf")); }

    // Call it before the click that opens the dialog. Only the pointer to the name is kept until
    // then, so pass a literal. If another kind of window opens, the cast throws.
    void ChooseFile(const char* name)
    {
        WhenModal([this, name](ZyWindow& opened) {
            auto& dialog = dynamic_cast<ZyFileDialog&>(opened);
            dialog.GoToFolder(folder.string());
            dialog.SetFileName(name);
            Click(ZyFindControl(dialog, "ok"));
        });
    }

    void ExpectMessage()
    {
        WhenModal([](ZyWindow& opened) {
            EXPECT_TRUE(dynamic_cast<ZyMessageDialogWindow*>(&opened));
            // Closes the window also if it was of the wrong kind, since the code that opened it
            // would go on waiting.
            opened.Close();
        });
    }

    std::vector<std::byte> GetDefinition() const
    {
        ZyMemoryStream stream;
        style.SaveResources(stream);
        return stream.TakeData();
    }

    // Members are built in this order and before the constructor's body: the temporary settings
    // come before the search for the folder and the start of the style.
    TemporarySettings settings;
    const std::filesystem::path folder = ZyStyleFiles::GetFolders().front().ToUTF8();
    ZyTexturedStyle& style = ZyStartStyle();
};
} // namespace

GUI_TEST(StyleWindow, ListChangesTheStyleUnlessItsFileIsBroken)
{
    Styling ui;
    ui.InstallLoudStyle();
    const auto before = ui.GetDefinition();
    ZyTexturedStyleConfiguration window(ui.style);
    window.ShowModeless(nullptr);
    auto& list = ZyFindControl<ZyListBox>(window, "styles");
    const auto choose = [&](const char* name) {
        list.SetCurrentIndex(list.FindItemByText(name), ZyNotify::Yes);
        ui.Settle();
    };
    EXPECT_EQ(list.GetSelectedText(), "Default");

    choose("Loud");
    EXPECT_TRUE(ui.GetDefinition() != before);
    // The message opens within the choice that follows, so its handler has to be there first.
    ui.ExpectMessage();
    choose("Broken");
    EXPECT_EQ(list.GetSelectedText(), "Loud");
    // Cancel goes back to the style from before the window opened, not to Loud, the last choice
    // that could be loaded.
    ui.Click(ZyFindControl(window, "cancel"));
    EXPECT_EQ(ui.style.GetStyleName(), "Default");
    EXPECT_TRUE(ui.GetDefinition() == before);
}

GUI_TEST(StyleWindow, KeepsAStyleWhoseFileIsGone)
{
    Styling ui;
    ui.InstallLoudStyle();
    ui.style.SelectStyle("Loud");
    // From here on the style exists in memory only, so Cancel cannot get it back by reading its
    // file.
    remove(ui.folder / "Loud.zyrf");
    const auto before = ui.GetDefinition();
    // Choosing the current style again would need the missing file; choosing another one replaces
    // the style that Cancel has to restore.
    for (const char* choice : {"Loud", "Default"})
    {
        ZyTexturedStyleConfiguration window(ui.style);
        window.ShowModeless(nullptr);
        auto& list = ZyFindControl<ZyListBox>(window, "styles");
        EXPECT_EQ(list.GetSelectedText(), "Loud");
        list.SetCurrentIndex(list.FindItemByText(choice), ZyNotify::Yes);
        ui.Settle();
        EXPECT_EQ(ui.style.GetStyleName(), choice);
        ui.Click(ZyFindControl(window, "resizex"), {2, 8});
        ui.Click(ZyFindControl(window, "cancel"));
        EXPECT_EQ(ui.style.GetStyleName(), "Loud");
        EXPECT_TRUE(ui.GetDefinition() == before);
    }
}

GUI_TEST(StyleWindow, SizeFollowsTheMouseThoughTheSliderGrows)
{
    Styling ui;
    ZyTexturedStyleConfiguration window(ui.style);
    window.ShowModeless(nullptr);
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        ZyControl& slider = ZyFindControl(window, axis == ZyAxis::X ? "resizex" : "resizey");
        // Taken once in screen coordinates. The slider changes its size while it is dragged, so
        // points relative to it would move along and hide a factor that jumps back.
        const ZyPoint start = slider.ToScreen({2, 8});
        const int width = slider.GetSize().x;
        ui.MoveOnScreen(start);
        ui.Press();
        double factor = 0.8;
        for (int x = 0; x < width; x += 10)
        {
            ui.MoveOnScreen(start + ZyPoint{x, 0});
            // Keeps the new factor and returns the one of the step before, so each step is
            // compared with its predecessor and the first one with 0.8.
            const double before = std::exchange(factor, ZyAt(ui.style.GetSettings().sizeFactors, axis));
            EXPECT_GE(factor, before) << x;
        }
        ui.Release();
        EXPECT_DOUBLE_EQ(factor, 2);
    }
    // Both factors are 2 by now, and the button must still be within reach.
    EXPECT_TRUE(window.GetWorkArea().Contains(ZyFindControl(window, "ok").ToScreen({0, 0})));
}

GUI_TEST(Slider, HasAValueBoxWhereverTheStyleFindsRoomForIt)
{
    Styling ui;
    double value = 1;
    auto& slider = ui.Show<ZyTracker>("slider", std::make_unique<ZyValueStepPercents>(value, 0, 2, 0.1));
    for (const double factor : {1.0, 1.2, 1.5, 2.0})
    {
        ZyStyleSettings settings = ui.style.GetSettings();
        settings.sizeFactors = {factor, factor};
        ui.style.SetSettings(settings);
        // Asked for after the settings are applied, as the box belongs to the new size. A slider
        // of one and a half boxes must be enough: 60 pixels for a box of 40.
        const int box = ui.style.GetTrackerMeasures().valueButtonWidth;
        slider.SetSize({box * 3 / 2, 20});
        EXPECT_EQ(ui.style.GetValueButtonRect(slider).GetWidth(), box) << factor;
    }
}

GUI_TEST(Keyboard, FitsOnASmallScreenAtEachSizeWithEachFont)
{
    Styling ui;
    // A second, smaller screen to the right of the first. The window is moved onto it, so the
    // keyboard has to fit there and not on the larger one.
    ui.desktop->AddScreen({1920, 0, 1366, 768});
    auto& edit = ui.Show<ZyMultiLineEdit>();
    ui.window.SetRect(ZyRect::FromSize(2000, 100, 300, 200));
    for (const char* face : {"Inter", "DejaVu Sans", "DejaVu Sans Mono"}) // Each is wider than the one before.
    {
        SCOPED_TRACE(face);
        StyleDraft style;
        style.root.GetRequiredSubItem("fonts").GetRequiredSubItem("normal").AddSubItem("face").SetAttribute("name",
                                                                                                            face);
        ui.style.LoadResources(style.Write());
        for (const double factor : {1.0, 1.25, 1.5, 1.75, 2.0})
        {
            ZyStyleSettings settings = ui.style.GetSettings();
            settings.sizeFactors = {factor, factor};
            ui.style.SetSettings(settings);
            edit.ShowKeyboard();
            ZyWindow& keyboard = *ZyWindowSystem::GetActiveWindow();
            EXPECT_GE(keyboard.GetPosition().x, 1920) << factor;
            EXPECT_LE(keyboard.GetSize().x, 1366) << factor;
            // The next round looks for the keyboard as the active window, so this one has to be
            // gone by then.
            keyboard.Close();
            ui.Settle();
        }
    }
}

GUI_TEST(StyleWindow, ReturnsToItsPlaceAfterALargeSizeWasTried)
{
    Styling ui;
    const TemporaryFolder states;
    ZyWindowSystem::Get().SetStateFolder(ZyFile::FromNative(states.GetPath()));
    constexpr ZyPoint low{900, 560};
    // The first round puts the window in its place; the second expects it there from the stored
    // state alone.
    for (const bool isFirst : {true, false})
    {
        ZyTexturedStyleConfiguration window(ui.style);
        window.ShowModeless(nullptr);
        if (isFirst)
            window.SetRect(ZyMove(window.GetBounds(), low));
        EXPECT_EQ(window.GetPosition(), low);
        ZyControl& height = ZyFindControl(window, "resizey");
        const ZyPoint middle{height.GetSize().x / 2, 8}, right{height.GetSize().x - 2, 8};
        ui.Drag(height, middle, right);
        // The larger window has to move up to stay on the screen. That is a makeshift place and
        // must not replace the one that was chosen.
        EXPECT_LT(window.GetPosition().y, low.y);
        ui.Drag(height, middle, {2, 8});
        EXPECT_EQ(window.GetPosition(), low);
        // Leaves while the window is pushed up, so the second round would notice if that position
        // had been stored.
        ui.Drag(height, middle, right);
        ui.Key(ZyKeyEscape);
    }
    // Must come before the temporary folder is deleted at the end of the test.
    ZyWindowSystem::Get().SetStateFolder({});
}

namespace
{
struct KeptStyle : Styling
{
    static ZyString GetPath() { return ZyGetOwnDataPath() + "/Style.cfg"; }
    static std::string Read(const char* name) { return ZyXML::ReadFile(GetPath()).GetAttribute(name).ToUTF8(); }

    /// Clicks a button of the window, after a change in it or in another host.
    void Edit(const std::function<void(ZyWindow& window)>& change, const char* button)
    {
        WhenModal([this, change, button](ZyWindow& opened) {
            change(opened);
            Click(ZyFindControl(opened, button));
        });
        ZyEditStyle(window);
    }
    // The target lies far beyond the end of the slider, so the factor stops at its maximum, which
    // is stored as "2".
    void Widen(ZyWindow& opened) const { Drag(ZyFindControl(opened, "resizex"), {2, 8}, {2000, 8}); }
};
} // namespace

GUI_TEST(StyleWindow, KeepsOnlyWhatItsOkHasChanged)
{
    KeptStyle ui;
    // Cancel after a change and OK without one both store no size. In each round another host
    // writes a colour while the window is open, and that has to survive, also when OK writes the
    // size.
    for (const auto& [widens, button, color, width] :
         {std::tuple{true, "cancel", "11111111", ""}, {false, "ok", "22222222", ""}, {true, "ok", "33333333", "2"}})
    {
        const auto change = [&](ZyWindow& opened) {
            ZyChangeXMLFile(KeptStyle::GetPath(), [&](ZyXMLItem& ofAnotherHost) {
                ofAnotherHost.SetName("StyleConfiguration");
                ofAnotherHost.SetAttribute("maincolor0", color);
            });
            if (widens)
                ui.Widen(opened);
        };
        ui.Edit(change, button);
        EXPECT_EQ(KeptStyle::Read("maincolor0"), color);
        EXPECT_EQ(KeptStyle::Read("ResizeX"), width);
    }
}

GUI_TEST(StyleWindow, KeepsTheStyleThoughADialogOfAnotherEditorGoesOn)
{
    KeptStyle ui;
    const auto change = [&](ZyWindow& opened) {
        ui.Widen(opened);
        ui.WhenModal([&](ZyWindow& other) {
            ui.Click(ZyFindControl(opened, "ok"));
            // Checked while the other dialog is still open: OK has to store at once and not wait
            // until that dialog returns.
            EXPECT_EQ(KeptStyle::Read("ResizeX"), "2");
            other.Close();
        });
        ZyMessageDialogWindow::ShowInformation("Of another editor", nullptr);
    };
    ui.WhenModal(change);
    ZyEditStyle(ui.window);
}

GUI_TEST(StyleWindow, TheNextOkKeepsWhatCouldNotBeWritten)
{
    KeptStyle ui;
    const std::filesystem::path folder = ZyFile::ToNative(ZyGetOwnDataPath());
    // The folder cannot be created while a file has its name, so storing the style fails and a
    // message appears.
    std::ofstream(folder) << "A file where the folder should be.";
    const auto widen = [&](ZyWindow& opened) {
        ui.Widen(opened);
        ui.ExpectMessage();
    };
    ui.Edit(widen, "ok");
    remove(folder);
    // Nothing is changed this time; the width comes from the earlier OK that could not be written.
    ui.Edit([](ZyWindow&) {}, "ok");
    EXPECT_EQ(KeptStyle::Read("ResizeX"), "2");
}

GUI_TEST(StyleWindow, ChangesTheOriginalStyleAfterAResetButNotForADamagedFile)
{
    KeptStyle ui;
    for (const bool isDamaged : {false, true})
    {
        ZyStyleSettings settings;
        settings.sizeFactors = {1, isDamaged ? 1.5 : 1.2};
        ui.style.SetSettings(settings);
        ZyStoreStyleConfiguration(ui.style);
        // Both branches have to be void for the conditional operator. A lone "<" is no valid XML,
        // so that file exists but cannot be read.
        isDamaged ? void(std::ofstream(KeptStyle::GetPath().ToUTF8()) << "<") : ZyDeleteStyleConfiguration();
        ui.Edit([&](ZyWindow& opened) { ui.Widen(opened); }, "ok");
        EXPECT_EQ(KeptStyle::Read("ResizeX"), "2");
        // After a deletion the change is based on the original style, and the 1.2 that was still
        // running is dropped. With an unreadable file the running settings are the base, hence 1.5
        // and their white.
        EXPECT_EQ(KeptStyle::Read("ResizeY"), isDamaged ? "1.5" : "1");
        EXPECT_EQ(KeptStyle::Read("maincolor0"), isDamaged ? "FFFFFFFF" : "5072877C");
    }
}

GUI_TEST(StyleWindow, PresetBringsBackAllFourColors)
{
    Styling ui;
    const ZyStyleSettings before = ui.style.GetSettings();
    ZyTexturedStyleConfiguration window(ui.style);
    window.ShowModeless(nullptr);
    const auto openList = [&]() -> ZyListBox& {
        ui.Click(FindCaptionButton(ZyFindControl(window, "colors"), "presetbutton"));
        // The list that has just opened is the last window. It is fetched anew for each use, as
        // the reference belongs to that one window.
        return ZyFindControl<ZyListBox>(*ZyWindowSystem::Get().GetWindows().back(), "listbox");
    };
    ui.Click(ZyFindControl(openList(), "add"));
    ui.style.SetSettings({});
    ui.Click(ZyFindControl(openList(), "load"));
    EXPECT_EQ(ui.style.GetSettings(), before);
    EXPECT_TRUE(window.IsChanged());
}

GUI_TEST(StyleWindow, CancelTakesBackALoadedDefinition)
{
    Styling ui;
    ui.InstallLoudStyle();
    const auto before = ui.GetDefinition();
    ZyBaseStyleConfiguration window(ui.style);
    window.ShowModeless(nullptr);

    // Both handlers are registered before the click, in the order in which their windows open.
    ui.ChooseFile("Broken.zyrf");
    ui.ExpectMessage();
    ui.Click(ZyFindControl(window, "loaddef"));
    // A file that fails to load leaves the window as if nothing had been chosen.
    EXPECT_FALSE(window.IsChanged());

    ui.ChooseFile("Loud.zyrf");
    ui.Click(ZyFindControl(window, "loaddef"));
    EXPECT_TRUE(window.IsChanged());
    EXPECT_TRUE(ui.GetDefinition() != before);
    ui.Click(ZyFindControl(window, "cancel"));
    EXPECT_TRUE(ui.GetDefinition() == before);
}

GUI_TEST(StyleWindow, SavedDefinitionHasTheChosenColors)
{
    Styling ui;
    ZyBaseStyleConfiguration window(ui.style);
    window.ShowModeless(nullptr);
    ui.WhenModal([&](ZyWindow& dialog) {
        ui.Type("11223344");
        ui.Click(ZyFindControl(dialog, "buttonok"));
    });
    ui.Click(ZyFindControl(window, "maincoloreditor2"));
    // Given without an extension; the file is found below as Mine.zyrf.
    ui.ChooseFile("Mine");
    ui.Click(ZyFindControl(window, "savedef"));

    ZyStdFileStream file((ui.folder / "Mine.zyrf").string(), ZyStdFileStream::Mode::Read);
    // A new style is read from the file alone, so the colour must be part of the saved definition.
    // Editor 2 belongs to index 2.
    EXPECT_EQ(ZyTexturedStyle(file).GetSettings().mainColors[2].ToHexString(), "11223344");
}
