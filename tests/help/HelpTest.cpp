#include "core/ZyException.h"
#include "dialogs/ZyFileDialog.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyPanel.h"
#include "gui/edits/ZyEdit.h"
#include "help/ZyHelpPage.h"
#include "help/ZyHelpWindow.h"
#include "help/ZyManual.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyStdFileStream.h"
#include "support/ManualPage.h"
#include "support/Snapshot.h"
#include "support/TemporaryFolder.h"
#include "support/TestDesktop.h"

#include <gmock/gmock.h>

namespace fs = std::filesystem;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

namespace
{
constexpr int developerKeys = ZySystemEvent::Control | ZySystemEvent::Alt | ZySystemEvent::Shift;

/// Has an empty home folder, and no web browser.
struct Reader : TestDesktop
{
    Reader()
    {
        for (const char* variable : {"HOME", "XDG_CONFIG_HOME", "PATH"})
            setenv(variable, home.c_str(), 1);
        ZyHelpWindow::InstallServices();
    }
    ~Reader() { ZyWindowSystem::Get().GetServices() = {}; }

    template <typename T = ZyButton>
    T& Add(const ZyString& name, const ZyString& help, ZyControl* parent = nullptr)
    {
        ZyControl& holder = parent ? *parent : window;
        T& control = holder.AddChild<T>(name);
        control.SetHelp(help);
        control.SetMinimalClientSize({80, 20});
        holder.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(control);
        return control;
    }

    ManualPage Write(const char* name = "a.htm")
    {
        ZyGenerateDocumentation(window, (home / name).string());
        return ManualPage(home / name);
    }

    void ClickHelpButton(int keys, bool isRightClick = false)
    {
        Hold(keys);
        Move(window);
        ZyWindowSystem::Get().GetServices().clickHelpButton(window, isRightClick);
    }

    TemporaryFolder folder;
    const fs::path home = folder.GetPath();
};

std::string GetPage(ZyControl& control) { return ZyHelpPage::Compose(control).markup.ToUTF8(); }

std::string Read(const fs::path& path) { return ManualPage(path).html; }
} // namespace

GUI_TEST(HelpPage, TellsMeaningThenUsage)
{
    Reader ui;
    EXPECT_EQ(GetPage(ui.Add("mute", "")), "");
    EXPECT_THAT(GetPage(ui.Add("told", "Told.")), testing::EndsWith("<left><s/></left>Told."));
    EXPECT_THAT(GetPage(ui.Add<ZyEdit>("kind", "")), testing::AllOf(HasSubstr("usage"), Not(HasSubstr("meaning"))));
    EXPECT_THAT(GetPage(ui.Add<ZyEdit>("both", "Both.")),
                ContainsRegex("Control meaning.*Both.*General control usage.*Edit control.*<li><control>Shift"));
    EXPECT_THAT(GetPage(ui.window), ContainsRegex("Told.*Both.*press F1"));
}

GUI_TEST(HelpPage, ChildLendsItsUsageToTheParentWhoseHelpItUses)
{
    Reader ui;
    auto& panel = ui.Add<ZyPanel>("panel", "Outer.");
    auto& edit = ui.Add<ZyEdit>("edit", "", &panel);
    edit.SetUsesParentHelp(true);
    EXPECT_EQ(&ZyHelpPage::Compose(edit).control, &panel);
    EXPECT_THAT(GetPage(edit), ContainsRegex("Outer.*Ctrl.A"));
}

GUI_TEST(HelpWindow, KeepsItsLinesShortHoweverWideItGets)
{
    const Reader ui;
    ZyString text;
    for (int word = 0; word < 2000; ++word)
        text += "word ";
    ZyHelpWindow help(text);
    help.ShowModeless(nullptr);
    const ZyControl& lines = ZyFindControl(help, "static");
    EXPECT_EQ(lines.GetSize().x, 640);
    help.SetSize({1600, 600});
    ui.Settle();
    EXPECT_EQ(lines.GetSize().x, 640);
    help.Close();
}

GUI_TEST(HelpWindow, F1IsSilentWhereTheButtonApologizes)
{
    Reader ui;
    auto& button = ui.Add("mute", "");
    ui.Open();
    ui.Move(button);
    ui.Key(ZyKeyF1); // A window would wait for ever.
    ui.ClickHelpButton(0, true);
    ui.WhenModal([](ZyWindow& notice) {
        EXPECT_THAT(ZyFindControl<ZyControlContent>(notice, "static").GetContent().GetText().ToUTF8(),
                    HasSubstr("Sorry"));
        EXPECT_ANY_THROW(ZyFindControl(notice, "Generate"));
        notice.Close();
    });
    ui.ClickHelpButton(ZySystemEvent::Control | ZySystemEvent::Shift);
}

GUI_TEST(HelpWindow, F1TellsOfTheFocusWhileTheMouseIsElsewhere)
{
    Reader ui;
    auto& focused = ui.Add("focused", "Has the keyboard.");
    auto& pointed = ui.Add("pointed", "Is pointed at.");
    ui.Open();
    focused.SetFocus();
    const ZyControl* explained = nullptr;
    ZyWindowSystem::Get().GetServices().showHelp = [&](ZyControl& control) { explained = &control; };
    ui.Move(pointed);
    ui.Key(ZyKeyF1);
    EXPECT_EQ(explained, &pointed);
    ui.Key(ZyKeyTab);
    ui.Key(ZyKeyTab);
    ui.Key(ZyKeyF1);
    EXPECT_EQ(explained, &focused) << "The mouse only rests while the keys are used.";
    ui.Move(ui.window, {-20, -20});
    ui.Key(ZyKeyF1);
    EXPECT_EQ(explained, &focused);
}

GUI_TEST(HelpWindow, KeysScrollALongTextBeforeTheyReachTheButtons)
{
    const Reader ui;
    for (const int words : {20, 5000})
    {
        ZyString text;
        for (int word = 0; word < words; ++word)
            text += "word ";
        ZyHelpWindow help(text);
        help.ShowModeless(nullptr);
        const ZyControl &viewer = ZyFindControl(help, "viewer"), &container = ZyFindControl(viewer, "container");
        ASSERT_EQ(viewer.HasFocus(), words == 5000);
        ui.Key(ZyKeyPageDown);
        ui.Settle();
        EXPECT_EQ(container.GetOffset().y < 0, words == 5000);
        if (viewer.HasFocus())
            ui.Key(ZyKeyTab);
        EXPECT_TRUE(ZyFindControl(help, "okbutton").HasFocus());
        EXPECT_TRUE(IsUpToDate(help)) << "Only the button is outlined.";
        help.Close();
    }
}

GUI_TEST(HelpWindow, HeldF1OpensOneWindowAndItsControlMayGo)
{
    Reader ui;
    auto& button = ui.Add("told", "Told.");
    ui.Open();
    ui.Move(button);
    ui.WhenModal([&](ZyWindow& help) {
        ui.MoveOnScreen({0, 0});
        ui.Key(ZyKeyF1);
        ui.window.DeleteChildren();
        help.Close(ZyHelpWindow::wantsManual);
    });
    ui.Key(ZyKeyF1);
    EXPECT_FALSE(fs::exists(ui.home / "Tarvelon/Documentations"));
}

GUI_TEST(HelpWindow, WithoutBrowserItSaysWhereTheManualIsWhateverTheControlIsCalled)
{
    Reader ui;
    auto& button = ui.Add("../Tarvelon a/b", "Told.");
    ui.Open();
    std::string error;
    ZyWindowSystem::Get().GetServices().showError = [&](ZyControl*, const ZyString& text) { error = text.ToUTF8(); };
    ui.WhenModal([&](ZyWindow& help) { ui.Click(ZyFindControl(help, "Generate")); });
    button.ShowHelp();
    const fs::path path = ui.home / "Tarvelon/Documentations/ab/ab_documentation.htm";
    EXPECT_THAT(Read(path), HasSubstr("Told."));
    EXPECT_THAT(error, HasSubstr(path.string()));
}

GUI_TEST(HelpWindow, DevelopersGetManualsAndSnapshotsThatOverwriteNothing)
{
    Reader ui;
    ui.Add("told", "Told.");
    ui.Open();
    for (int number = 0; number < 100; ++number)
        std::ofstream(ui.home / ((number < 10 ? "test0" : "test") + std::to_string(number) + ".png")) << "old";
    ui.ClickHelpButton(developerKeys, true);
    EXPECT_EQ(Read(ui.home / "test99.png"), "old");
    EXPECT_THAT(Read(ui.home / "test100.png"), HasSubstr("PNG"));

    ui.WhenModal([&](ZyWindow& dialog) {
        ui.Hold(0);
        dynamic_cast<ZyFileDialog&>(dialog).SetFileName("mine");
        ui.Click(ZyFindControl(dialog, "ok"));
    });
    ui.ClickHelpButton(developerKeys);
    EXPECT_THAT(Read(ui.home / "mine.htm"), HasSubstr("Told."));
}

GUI_TEST(HelpWindow, WaitCursorOfASnapshotEndsWithItsFailure)
{
    struct Witness final : ZyControl
    {
        void Paint(ZyDrawer&) override { cursor = ZyWindowSystem::Get().GetGlobalCursor(); }
        std::optional<ZyStdCursor> cursor;
    };
    Reader ui;
    ui.window.SetMinimalClientSize({80, 20});
    auto& witness = ui.Show<Witness>();
    std::ofstream(ui.home / "file") << "no folder";
    setenv("HOME", (ui.home / "file").c_str(), 1);
    witness.Invalidate();
    EXPECT_THROW(ZySaveWindowSnapshot(ui.window), ZyException);
    EXPECT_EQ(witness.cursor, ZyStdCursor::Wait);
    EXPECT_EQ(ZyWindowSystem::Get().GetGlobalCursor(), std::nullopt);
}

GUI_TEST(Manual, HasASectionForEachVisibleControlAndExplainsEachKindOnce)
{
    Reader ui;
    ui.Add("a #%\"ü", "<name><img icon=right> button</name> loads Größe.");
    ui.Add<ZyEdit>("same", "<name>First</name>");
    ui.Add<ZyEdit>("same", "<name>Second</name>");
    ui.Add("hidden", "Hidden.").Show(false);
    auto& empty = ui.window.AddChild<ZyControl>("empty");
    empty.SetControlType(ZyControlType::Empty);
    empty.SetHelp("<name>Empty</name>");
    ui.Open();
    ASSERT_TRUE(empty.GetVisibleRect().IsEmpty());

    const ManualPage page = ui.Write();
    EXPECT_THAT(page.html,
                ContainsRegex("charset=utf-8.*<h1>test</h1>.*png\" /> button</h3>.*the button</span> loads "
                              "Größe.*same.png.*First.*same0.png.*Second.*Empty.*<h2>Edit</h2>.*</body>\n$"));
    EXPECT_THAT(page.html, Not(ContainsRegex("Hidden|<h2>Edit</h2>.*<h2>Edit</h2>|iso-8859")));
    EXPECT_EQ(page.GetPictures().size(), 5u);
    for (const fs::path& picture : page.GetPictures())
        EXPECT_THAT(Read(picture), HasSubstr("PNG")) << picture;

    ZyWindow dialog("dialog");
    ui.Add<ZyEdit>("edit", "", &dialog);
    dialog.ShowModeless(&ui.window);
    EXPECT_THAT(Read(ZyWriteManualInto(dialog, ui.home.string()).ToUTF8()), Not(HasSubstr("Edit control")));
}

GUI_TEST(Manual, RemovesOnlyItsOwnEarlierPictures)
{
    Reader ui;
    auto& button = ui.Add("gone", "Soon gone.");
    ui.Open();
    fs::create_directory(ui.home / "images");
    for (const char* foreign : {"images/holiday.png", "images/test.png", "outside.png"})
        std::ofstream(ui.home / foreign) << "mine";
    const auto first = ui.Write().GetPictures(), other = ui.Write("b.htm").GetPictures();
    EXPECT_EQ(ui.Write().GetPictures(), first);

    std::ofstream(ui.home / "images/.a.htm.list", std::ios::app) << "../outside.png\ncontrols/../../outside.png\n";
    button.Show(false);
    ui.Write();
    EXPECT_FALSE(fs::exists(first.at(1)));
    EXPECT_TRUE(fs::exists(other.at(1)));
    for (const char* foreign : {"images/holiday.png", "images/test.png", "outside.png"})
        EXPECT_EQ(Read(ui.home / foreign), "mine") << foreign;
}

GUI_TEST(Manual, FailureKeepsTheOldPage)
{
    Reader ui;
    ui.Open();
    std::ofstream(ui.home / "a.htm") << "old";
    std::ofstream(ui.home / "images") << "no folder";
    EXPECT_THROW(ui.Write(), ZyException);
    EXPECT_EQ(Read(ui.home / "a.htm"), "old");
}

GUI_TEST(Manual, InsertsComeOnlyFromTheConfiguredFolder)
{
    Reader ui;
    ui.Open();
    for (const std::string name : {"OUTRO", "3", "MIDI", "INTRO"})
        std::ofstream(ui.home / ("GENDOC_" + name + ".txt")) << "[" << name << "]";
    EXPECT_THAT(ui.Write().html, Not(HasSubstr("[INTRO]")));
    ZyConfigurationFile::ForAllPlugins().Change(
        [&](ZyXMLItem& item) { item.SetAttribute("DocumentationInserts", ui.home.string()); });
    EXPECT_THAT(ui.Write().html, ContainsRegex("<body>\n.INTRO.*<h1>test.*MIDI..3.*Here we will.*OUTRO.</body>"));
}

GUI_TEST(Manual, ShowsTheContentOfACaptionButtonThatTheStyleLeavesOut)
{
    Reader ui;
    auto& panel = ui.Add<ZyPanel>("panel", "");
    panel.SetCaption("Panel");
    auto& button = panel.AddContent(std::make_unique<ZyCaptionButton>("Load", ZyString("Load")));
    button.SetHelp("<name>Load button</name> loads.");
    ui.Open();
    ASSERT_EQ(button.GetControl(), nullptr);
    EXPECT_THAT(ui.Write().html, HasSubstr("<h3><img src=\"images/test_panel_Load.png\" />\nLoad button</h3>"));

    ZyStdFileStream file((ui.home / "images/test_panel_Load.png").string(), ZyStdFileStream::Mode::Read);
    ZyBitmap picture;
    picture.LoadPNG(file);
    const std::span middle(picture.GetRow(picture.GetHeight() / 2), static_cast<std::size_t>(picture.GetWidth()));
    EXPECT_EQ(std::ranges::min(middle, {}, &ZyColor::alpha).alpha, 255);
    EXPECT_THAT(middle, Not(testing::Each(middle.front())));
}

GUI_TEST(Manual, HeadsAnEditorWithTheNameOfItsProduct)
{
    Reader ui;
    ZyWindow editor("Product", ZyWindow::Kind::Embedded);
    editor.SetHelp("Click <name>Start</name>.");
    ui.Add("start", "", &editor);
    editor.ShowEmbedded(1);
    EXPECT_THAT(Read(ZyWriteManualInto(editor, ui.home.string()).ToUTF8()), HasSubstr(">Product</h"));
}

GUI_TEST(Manual, HeadsADialogWithoutHelpWithItsCaption)
{
    const Reader ui;
    ZyWindow dialog("InternalName");
    dialog.SetCaption("Size & colours");
    dialog.ShowModeless(nullptr);
    EXPECT_THAT(Read(ZyWriteManualInto(dialog, ui.home.string()).ToUTF8()), HasSubstr("<h1>Size &amp; colours</h1>"));
}

GUI_TEST(Manual, WhateverHoldsTheHelpOfOthersHasALargeHeading)
{
    Reader ui;
    ui.Add("holder", "<name>Holder</name>").SetHelpContainer(true);
    ui.Open();
    EXPECT_THAT(ui.Write().html, HasSubstr("<h2>Holder</h2>"));
}
