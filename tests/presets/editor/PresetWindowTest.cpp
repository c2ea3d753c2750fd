#include "core/ZyRandom.h"
#include "dialogs/ZyFileDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "gui/lists/ZyTreeControl.h"
#include "presets/PresetHome.h"
#include "presets/editor/ZyExchangePresetsOnline.h"
#include "presets/editor/ZyPresetBar.h"
#include "presets/editor/ZySendPreset.h"
#include "support/FindCaptionButton.h"
#include "support/TestDesktop.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace
{
constexpr const char* someFolders = R"(<preset name="A" value="1"/><preset name="" value="2"/>
    <Directory Name="F"><preset name="C" value="3"/><Directory/><preset name="D" value="4"/></Directory>)";

/// A window with a preset bar, and its user.
struct User : PresetHome, TestDesktop
{
    explicit User(ZyPresetPicture picture = {}) : bar(window, manager, std::move(picture))
    {
        ZyMessageDialogWindow::InstallServices();
        ZyWindowSystem::Get().SetStateFolder(ZyFile::FromNative(folder.GetPath() / "windows"));
        bar.AddRandomButton();
        bar.AddToCaption();
        bar.AddButtons(window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top));
        Open();
    }
    ~User() { ZyWindowSystem::Get().SetStateFolder({}); }

    void ClickCaption(const char* name)
    {
        ClickCaptionButton(window, name);
        Settle();
    }

    void OpenPresets()
    {
        ClickCaption("presetbutton");
        presets = FindPresetWindow();
    }

    static ZyWindow* FindPresetWindow()
    {
        for (ZyWindow* const each : ZyWindowSystem::GetWindows())
            if (each->GetName() == "Testpresets" && each->IsOpen())
                return each;
        return nullptr;
    }

    ZyTreeControl& GetTree() const { return ZyFindControl<ZyTreeControl>(*presets, "tree"); }
    ZyListBox& GetList() const { return ZyFindControl<ZyListBox>(*presets, "listbox"); }

    /// The selected folder and its rows, the current one marked: "F: C >D".
    std::string GetView() const
    {
        ZyString text = GetTree().GetSelectedItem()->GetKey() + ":";
        for (int row = 0; row < GetList().GetItemCount(); ++row)
            text += (row == GetList().GetCurrentIndex() ? " >" : " ") + GetList().GetItem(row).GetKey();
        return text.ToUTF8();
    }

    static ZyPoint GetMiddle(const ZyRect& rect) { return {(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2}; }
    void ClickFolder(int row) { Click(GetTree(), GetMiddle(GetTree().GetItemRect(*GetTree().GetItemAtIndex(row)))); }
    void ClickPreset(int row) { Click(GetList(), GetMiddle(GetList().GetItemRect(row))); }
    void ClickBelow(const ZyControl& view, const char* button) { Click(ZyFindControl(view, button)); }

    void WillType(const char* proposal, const char* text)
    {
        WhenModal([=, this](ZyWindow& prompt) {
            auto& edit = dynamic_cast<ZyEdit&>(*prompt.GetFocusControl());
            EXPECT_EQ(edit.GetText(), proposal);
            edit.SetText(text ? text : "");
            Key(text ? ZyKeyEnter : ZyKeyEscape);
        });
    }

    void WillRead(const char* message, ZyModalValue answer = ZyModalValue::Yes)
    {
        WhenModal([=](ZyWindow& box) {
            EXPECT_THAT(ZyFindControl<ZyStatic>(box, "Info").GetContent().GetText().ToUTF8(), HasSubstr(message));
            box.Close(answer);
        });
    }

    void WillChooseFile(const std::filesystem::path& path)
    {
        WhenModal([path](ZyWindow& each) {
            auto& dialog = dynamic_cast<ZyFileDialog&>(each);
            dialog.GoToFolder(ZyFile::FromNative(path.parent_path()));
            dialog.SetFileName(ZyFile::FromNative(path.filename()));
            dialog.Close(ZyModalValue::Ok);
        });
    }

    void WillPick(int row)
    {
        WhenModal([row, this](ZyWindow& menu) {
            ZyListBox& rows = dynamic_cast<ZyMenu&>(menu).GetList();
            Click(rows, GetMiddle(rows.GetItemRect(row)));
        });
    }

    /// The server holds its reply back until this has seen the editor paint.
    void WillPaintWhileWaiting(std::function<void()> beforeTheReply = [] {})
    {
        WhenModal([=, this](ZyWindow& progress) {
            ZyEventTarget listener;
            bool isPainted = false;
            window.GetOnPainted().Connect(listener, [&] { isPainted = true; });
            window.Invalidate();
            Advance(100ms);
            Settle();
            EXPECT_TRUE(isPainted && progress.IsOpen());
            beforeTheReply();
            std::ofstream(folder.GetPath() / "go");
            while (progress.IsOpen())
                Settle();
        });
    }
    std::string Delay(const std::string& answer) const
    {
        return "while not os.path.exists('" + (folder.GetPath() / "go").string() + "'): time.sleep(0.01)\n" + answer;
    }

    ZyPresetBar bar;
    ZyWindow* presets = nullptr;
};

constexpr const char* offerOne = R"(
news = __import__('zlib').compress(b'<r><preset name="N" value="9" ExchangeIndex="1"/></r>').hex()
reply(news if ('cmd', 'receive') in form else 'OK'))";
} // namespace

GUI_TEST(PresetWindow, AddsLoadsReplacesAndDeletes)
{
    User user;
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default:");
    EXPECT_FALSE(ZyFindControl(user.GetList(), "load").IsEnabled());
    EXPECT_FALSE(ZyFindControl(user.GetTree(), "delete").IsEnabled());
    user.WillType("Preset 1", nullptr);
    user.ClickBelow(user.GetList(), "add");
    EXPECT_FALSE(exists(user.GetFile()));

    user.WillType("Preset 1", "");
    user.WillType("", "<b>A");
    user.ClickBelow(user.GetList(), "add");
    EXPECT_FALSE(user.presets->IsOpen());
    user.value = "1";
    user.OpenPresets();
    user.WillType("Preset 2", "B");
    user.ClickBelow(user.GetList(), "add");
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default: <b>A >B");
    EXPECT_EQ(user.GetList().GetItemRect(1).GetWidth(), user.GetList().GetClientRect().GetWidth());

    user.value = "own";
    user.DoubleClick(user.GetList(), {40, user.GetList().GetItemRect(1).y2 + 20});
    EXPECT_EQ(user.value, "own") << "There is no preset.";
    user.DoubleClick(user.GetList(), User::GetMiddle(user.GetList().GetItemRect(0)));
    EXPECT_EQ(user.value, "0");
    EXPECT_EQ(user.manager.GetCurrent().index, 0);
    user.ClickPreset(1);
    user.Key(ZyKeyEnter);
    EXPECT_EQ(user.value, "1");
    user.value = "2";
    user.WillRead("want to replace selected preset?");
    user.ClickBelow(user.GetList(), "replace");
    EXPECT_EQ(user.Describe(), "<b>A=0 B=2");

    user.OpenPresets();
    for (const ZyModalValue answer : {ZyModalValue::No, ZyModalValue::Yes})
    {
        user.WillRead("want to delete selected preset?", answer);
        user.ClickBelow(user.GetList(), "delete");
    }
    EXPECT_EQ(user.GetView(), "Default: ><b>A");
    EXPECT_EQ(user.Describe(), "<b>A=0");
}

GUI_TEST(PresetWindow, OrganizesFoldersAndComesBackToThem)
{
    User user;
    user.Write(someFolders);
    user.manager.SetCurrent({3});
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "F: C >D");
    user.WillType("New folder ", " ");
    user.WillType(" ", "G");
    user.ClickBelow(user.GetTree(), "add");
    user.WillType("G", "H");
    user.ClickBelow(user.GetTree(), "rename");
    EXPECT_EQ(user.GetView(), "H:");
    user.ClickFolder(2);
    user.ClickBelow(user.GetTree(), "delete");
    EXPECT_EQ(user.Describe(), "A=1 =2 F(C=3 D=4 H())");

    user.ClickFolder(1);
    user.ClickPreset(1);
    user.manager.SetCurrent({-1});
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "F: C >D");
    user.manager.SetCurrent({1});
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default: A >Unnamed preset");
}

GUI_TEST(PresetWindow, ARenamedFolderStaysClosedWithThoseInIt)
{
    User user;
    user.Write(R"(<Directory Name="E"><Directory Name="G"/></Directory>
                  <Directory Name="F"><Directory Name="G"><Directory Name="H"/></Directory></Directory>)");
    user.OpenPresets();
    const ZyTreeControl& tree = user.GetTree();
    for (const int row : {4, 3}) // The inner one first.
    {
        user.ClickFolder(row);
        user.Key(ZyKeyEnter);
    }
    const std::string longName(300, 'x');
    user.WillType("F", longName.c_str());
    user.ClickBelow(tree, "rename");
    EXPECT_EQ(tree.GetRowCount(), 4);
    user.WillType(longName.c_str(), "E"); // Its neighbour of that name is open.
    user.ClickBelow(tree, "rename");
    EXPECT_EQ(tree.GetRowCount(), 4);
    ZyFindControl(*user.presets, "tree").SetFocus();
    user.Key(ZyKeyEnter);
    EXPECT_EQ(tree.GetRowCount(), 5);
}

GUI_TEST(PresetWindow, ALongListScrollsNoFurtherThanItMust)
{
    User user([](const ZyXMLItem& preset, const ZyControl&) {
        return preset.HasAttribute("value") ? std::nullopt : std::optional<ZyContentData>(preset.GetAttribute("name"));
    });
    std::string presets;
    for (int number = 0; number < 500; ++number)
        presets += "<preset name=\"A rather long name " + std::to_string(number) + "\"/>";
    user.Write(presets + "<preset value=\"Without a row\"/>");
    for (const int current : {3, 500})
    {
        user.manager.SetCurrent({current});
        user.OpenPresets();
        EXPECT_EQ(user.GetList().GetFirstVisible(), 0) << current;
    }

    user.GetList().SetFirstVisible(200);
    user.ClickPreset(202);
    user.WillRead("want to delete");
    user.ClickBelow(user.GetList(), "delete");
    EXPECT_EQ(user.GetList().GetFirstVisible(), 200);
    EXPECT_EQ(user.GetList().GetSelectedText(), "A rather long name 203");
}

GUI_TEST(PresetWindow, KeepsItsButtonsInViewOnALowScreen)
{
    User ui;
    ui.desktop->AddScreen({1920, 0, 1366, 340});
    ui.window.SetRect(ZyRect::FromSize(2000, 10, 300, 200));
    ui.OpenPresets();
    EXPECT_EQ(ui.presets->GetSize().y, 340);
    const ZyControl& button = ZyFindControl(ui.GetList(), "load");
    EXPECT_EQ(button.GetVisibleRect(), button.GetBounds());
}

GUI_TEST(PresetWindow, ShowsItsButtonsInFullOnANarrowScreen)
{
    User ui;
    ui.desktop->AddScreen({1920, 0, 500, 600});
    ui.window.SetRect(ZyRect::FromSize(2000, 10, 300, 200));
    ui.OpenPresets();
    EXPECT_EQ(ui.presets->GetSize().x, 500);
    for (const char* const name : {"add", "rename", "delete", "export", "import", "load", "replace"})
    {
        const ZyControl& button = ZyFindControl(*ui.presets, name);
        EXPECT_GE(button.GetSize().x, button.GetMinimalSize().x) << name;
        EXPECT_EQ(button.GetVisibleRect(), button.GetBounds()) << name;
    }
}

GUI_TEST(PresetWindow, ListsWhatHasNoName)
{
    User user;
    user.Write(R"(<preset value="1"/><Directory><preset name="" value="2"/></Directory>)");
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default: >Unnamed preset");
    user.ClickFolder(1);
    EXPECT_EQ(user.GetView(), "Unnamed folder: >Unnamed preset");
}

GUI_TEST(PresetWindow, CarriesAFolderToAnotherHome)
{
    const TemporaryFolder stick;
    User user;
    user.Write(someFolders);
    user.OpenPresets();
    user.ClickFolder(1);
    user.WillChooseFile(stick.GetPath() / "trip");
    user.ClickBelow(user.GetTree(), "export");

    const TemporarySettings otherHome;
    user.Write(R"(<preset name="Own" value="7"/><Directory Name="Guest"><preset name="X"/></Directory>)");
    user.OpenPresets();
    user.ClickFolder(1);
    user.WillChooseFile(stick.GetPath() / "trip.zypresets");
    user.WillRead("will remove all presets in selected directory and replace them with presets loaded from the file. "
                  "Are you sure you want to continue?\n\nPresets in \"Guest\": 1");
    user.ClickBelow(user.GetTree(), "import");
    EXPECT_EQ(user.Describe(), "Own=7 Guest(C=3 () D=4)");
}

GUI_TEST(PresetWindow, ImportingTwiceReplacesOnlyWhatWasImported)
{
    const TemporaryFolder stick;
    std::ofstream(stick.GetPath() / "one.zypresets") << R"(<list><preset name="One" value="1"/></list>)";
    std::ofstream(stick.GetPath() / "two.zypresets") << R"(<list><preset name="Two" value="2"/></list>)";
    User user;
    user.Write(R"(<preset name="Own" value="7"/>)");
    user.OpenPresets();
    user.WillType("New folder ", "Guest");
    user.ClickBelow(user.GetTree(), "add");
    user.WillChooseFile(stick.GetPath() / "one.zypresets"); // And no question: there is nothing to lose.
    user.ClickBelow(user.GetTree(), "import");
    EXPECT_EQ(user.GetView(), "Guest: >One");
    user.WillChooseFile(stick.GetPath() / "two.zypresets");
    user.WillRead("Presets in \"Guest\": 1");
    user.ClickBelow(user.GetTree(), "import");
    EXPECT_EQ(user.Describe(), "Own=7 Guest(Two=2)");
}

GUI_TEST(PresetWindow, DeletingFoldersInARowSparesTheirParentAsLongAsItCan)
{
    User user;
    user.Write(R"(<Directory Name="F"><preset name="A" value="1"/><Directory Name="G"><preset name="B" value="2"/>
        </Directory><Directory Name="H"><preset name="C" value="3"/></Directory><Directory Name="I"/></Directory>)");
    user.OpenPresets();
    user.ClickFolder(3);
    EXPECT_EQ(user.GetView(), "H: >C");
    user.WillRead("including all presets and subfolders?\n\nPresets in \"H\": 1");
    user.ClickBelow(user.GetTree(), "delete");
    EXPECT_EQ(user.GetView(), "I:");
    user.ClickBelow(user.GetTree(), "delete"); // It was empty.
    EXPECT_EQ(user.GetView(), "G: >B");
    user.WillRead("Presets in \"G\": 1");
    user.ClickBelow(user.GetTree(), "delete");
    EXPECT_EQ(user.Describe(), "F(A=1)");
    user.WillRead("Presets in \"F\": 1", ZyModalValue::No);
    user.ClickBelow(user.GetTree(), "delete");
    EXPECT_EQ(user.GetView(), "F: >A");
}

GUI_TEST(PresetWindow, NoKeyForAQuestionLoadsAPreset)
{
    User user;
    user.Write(R"(<preset name="A" value="1"/><preset name="B" value="2"/><preset name="C" value="3"/>)");
    user.OpenPresets();
    user.value = "improved";
    for (const char* const button : {"replace", "delete"})
    {
        user.WhenModal([&](ZyWindow&) { user.Key(ZyKeyEnter); });
        user.ClickBelow(user.GetList(), button);
        user.WhenModal([&](ZyWindow&) { user.Key(ZyKeyEnter); });
        user.Key(ZyKeyEnter);
    }
    user.WillRead("want to delete selected preset?\n\n\"A\"");
    user.ClickBelow(user.GetList(), "delete");
    user.WillRead("want to delete selected preset?\n\n\"B\"", ZyModalValue::No);
    user.Key(ZyKeyEnter);
    EXPECT_EQ(user.value, "improved");
    EXPECT_EQ(user.Describe(), "B=2 C=3");
}

GUI_TEST(PresetWindow, DeletingFromTheEndGoesUpTheList)
{
    User user;
    user.Write(R"(<preset name="A" value="1"/><preset name="B" value="2"/><preset name="C" value="3"/>)");
    user.OpenPresets();
    user.ClickPreset(2);
    for (const char* const view : {"Default: A >B", "Default: >A", "Default:"})
    {
        user.WillRead("want to delete");
        user.ClickBelow(user.GetList(), "delete");
        EXPECT_EQ(user.GetView(), view);
    }
}

GUI_TEST(PresetWindow, OffersToReplaceThePresetThatIsLoaded)
{
    User user;
    user.Write(R"(<preset name="A" value="1"/><preset name="B" value="2"/><preset name="C" value="3"/>
        <Directory Name="F"><preset name="D" value="4"/><preset name="E" value="5"/></Directory>)");
    user.OpenPresets();
    user.ClickFolder(1);
    user.ClickBelow(user.GetList(), "load");

    user.ClickFolder(0);
    user.WillRead("want to delete");
    user.ClickBelow(user.GetList(), "delete");
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "F: >D E") << "after one before it was deleted";
    user.list.Change([](ZyXMLItem& top) -> const ZyXMLItem& {
        ZyXMLItem first("preset");
        first.SetAttribute("name", "X");
        std::swap(first, *top.GetSubItems().front());
        top.AddSubItem({}) = std::move(first);
        return top;
    });
    user.list.RenameFolder(*user.list.Read()->FindSubItem("Directory"), "G");
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "G: >D E") << "after another instance has changed the list";

    user.ClickCaption("presetnext");
    EXPECT_EQ(user.value, "5");
    EXPECT_EQ(user.GetView(), "G: D >E");
    user.manager.SetCurrent({1});
    user.Settle();
    EXPECT_EQ(user.GetView(), "Default: X >C B") << "after another slot was chosen";
}

GUI_TEST(PresetWindow, EnterDestroysNothing)
{
    const TemporaryFolder stick;
    std::ofstream(stick.GetPath() / "trip.zypresets") << "<list/>";
    User user;
    user.Write(someFolders);
    for (const auto& [view, button] :
         {std::pair("listbox", "replace"), {"listbox", "delete"}, {"tree", "delete"}, {"tree", "import"}})
    {
        user.manager.SetCurrent({2});
        user.OpenPresets();
        if (button == std::string("import"))
            user.WillChooseFile(stick.GetPath() / "trip");
        user.WhenModal([&](ZyWindow& question) {
            EXPECT_EQ(question.GetCaption(), "Question");
            user.Key(ZyKeyEnter);
        });
        user.ClickBelow(ZyFindControl(*user.presets, view), button);
        EXPECT_EQ(user.Describe(), "A=1 =2 F(C=3 () D=4)") << view << " " << button;
    }
}

GUI_TEST(PresetWindow, NoFolderIsEmptiedForWhatIsOfNoUseInIt)
{
    const TemporaryFolder stick;
    User user;
    user.Write(someFolders);
    user.OpenPresets();
    for (const auto& [content, complaint] :
         {std::pair("<html><body>Please log in.</body></html>", "page.zypresets\" holds no presets."),
          {R"(<Directory Name="Curves"><preset minx="0"><Point x="1"/></preset></Directory>)",
           "page.zypresets\" holds no presets of this kind."}})
    {
        std::ofstream(stick.GetPath() / "page.zypresets") << content;
        user.WillChooseFile(stick.GetPath() / "page");
        user.WillRead(complaint);
        user.ClickBelow(user.GetTree(), "import");
        EXPECT_EQ(user.Describe(), "A=1 =2 F(C=3 () D=4)");
    }
}

GUI_TEST(PresetWindow, TellsOfPresetsThatAreTooLargeToBeImported)
{
    const TemporaryFolder stick;
    std::ofstream(stick.GetPath() / "trip.zypresets")
        << "<list><preset name=\"Small\" value=\"1\"/><preset name=\"Large\" value=\"" + std::string(5'000'000, 'a') +
               "\"/></list>";
    User user;
    user.OpenPresets();
    user.WillChooseFile(stick.GetPath() / "trip");
    user.WillRead("Presets in the file that are too large and will be left out: 1.");
    user.ClickBelow(user.GetTree(), "import");
    EXPECT_EQ(user.Describe(), "Small=1");
}

GUI_TEST(PresetWindow, SaysThatTheSettingsAreDamagedAndKeepsThem)
{
    User user;
    user.Write(someFolders);
    const std::filesystem::path settings = ZyFile::ToNative(ZyConfigurationFile::ForAllPlugins().GetPath());
    const char* const slip = "<Configuration Surround=\"1\" WebServiceHost=\"www.example.org/>";
    std::ofstream(settings) << slip;
    user.WillRead("ZyPluginConfiguration.xml\" cannot be read");
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default: >A Unnamed preset");
    EXPECT_EQ(ReadFile(settings), slip);
    user.Key(ZyKeyEnter);
    EXPECT_EQ(user.value, "0") << "An Enter too many after the message loads nothing.";
}

GUI_TEST(PresetWindow, SaysWhatHasHappenedToTheList)
{
    User user;
    user.Write("<broken>");
    user.WillRead("Testpresets.xml.damaged");
    user.OpenPresets();

    user.Write(someFolders);
    user.OpenPresets();
    user.Write(R"(<preset name="A" value="changed"/>)");
    user.WillRead("want to delete");
    user.WillRead("The preset has been changed or deleted");
    user.ClickBelow(user.GetList(), "delete");
    EXPECT_EQ(user.Describe(), "A=changed");
    EXPECT_EQ(user.GetView(), "Default: >A");
    EXPECT_EQ(user.GetTree().GetRowCount(), 1);
}

GUI_TEST(PresetWindow, LoadsNothingThatAnotherWindowHasReplaced)
{
    User user;
    user.Write(R"(<preset name="A" value="1"/>)");
    user.OpenPresets();
    user.Write(R"(<preset name="A" value="2"/>)");
    user.WillRead("The preset has been changed or deleted");
    user.ClickBelow(user.GetList(), "load");
    EXPECT_EQ(user.value, "0");
    user.ClickBelow(user.GetList(), "load");
    EXPECT_EQ(user.value, "2");
}

GUI_TEST(PresetWindow, PicturesAreMadeOfDecodedPresetsAndMayHideSome)
{
    User user([](const ZyXMLItem& preset, const ZyControl&) -> std::optional<ZyContentData> {
        const ZyString value = preset.GetAttribute("value");
        return value == "1" ? std::nullopt : std::optional<ZyContentData>(value);
    });
    user.Write(R"(<preset name="A" value="1"/><preset name="B" value="2"/><preset name="C" compressed="1">X</preset>)");
    user.manager.SetCurrent({1});
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default: >2 Damaged preset");
    user.ClickPreset(1);
    user.WillRead("want to delete");
    user.ClickBelow(user.GetList(), "delete");
    EXPECT_EQ(user.Describe(), "A=1 B=2");
}

GUI_TEST(PresetWindow, AQuestionShowsThePictureOfWhatHasNoText)
{
    const auto mark = std::make_shared<ZyObject>();
    User user([&](const ZyXMLItem&, const ZyControl&) { return ZyContentData(ZyStdIcon::Add).SetAttachment(mark); });
    user.Write(R"(<preset value="1"/>)");
    user.OpenPresets();
    user.WhenModal([&](ZyWindow& question) {
        EXPECT_EQ(ZyFindControl<ZyStatic>(question, "Image").GetContent().GetAttachment(), mark.get());
        question.Close();
    });
    user.ClickBelow(user.GetList(), "delete");
}

GUI_TEST(PresetWindow, PicturesFollowTheStyle)
{
    std::vector<const ZyStyle*> madeFor;
    ZyStyle other;
    User user([&](const ZyXMLItem& preset, const ZyControl& view) {
        madeFor.push_back(&view.GetStyle());
        return ZyContentData(preset.GetAttribute("value"));
    });
    user.Write(someFolders);
    user.manager.SetCurrent({1});
    user.window.SetStyle(&other);
    user.OpenPresets();
    EXPECT_EQ(madeFor.back(), &other);
    user.presets->SetStyle(nullptr);
    EXPECT_EQ(madeFor.back(), &ZyStyle::GetDefault());
    EXPECT_EQ(user.GetView(), "Default: 1 >2");
}

GUI_TEST(PresetWindow, ANewOneEndsTheDialogOfTheOld)
{
    User user;
    user.Write(someFolders);
    user.OpenPresets();
    user.WhenModal([&](ZyWindow&) { user.OpenPresets(); });
    user.ClickBelow(user.GetList(), "delete");
    EXPECT_EQ(user.GetView(), "Default: >A Unnamed preset");
    EXPECT_EQ(user.Describe(), "A=1 =2 F(C=3 () D=4)");
}

GUI_TEST(PresetBar, StepsDrawsAndMixes)
{
    User user;
    user.Write(someFolders);
    int loads = 0;
    user.manager.OnNotify.Connect(user.window, [&] { ++loads; });
    user.ClickCaption("presetprevious");
    EXPECT_EQ(user.value, "4");
    user.ClickBelow(user.window, "presetnext");
    EXPECT_EQ(user.value, "1");
    user.Key(ZyKeyEnter);
    EXPECT_EQ(user.value, "1") << "An Enter too many after a message loads nothing.";

    ZyRandomSeed::GetGenerator().Seed(0); // Draws 38.
    user.Hold(ZySystemEvent::Control);
    user.Move(user.window);
    user.OpenPresets();
    EXPECT_EQ(user.presets, nullptr);
    EXPECT_EQ(user.value, "3");
    user.ClickCaption("Random");
    EXPECT_NE(user.loaded.FindSubItem("ActivePreset"), nullptr);
    EXPECT_EQ(loads, 4);
}

GUI_TEST(PresetBar, TellsADamagedListFromAnEmptyOne)
{
    User user;
    for (const char* const button : {"presetnext", "Random"})
    {
        user.Write("<broken>");
        user.WillRead("Testpresets.xml.damaged");
        user.ClickCaption(button);
        user.WillRead("here are "); // None, or less than two.
        user.ClickCaption(button);
    }
}

GUI_TEST(PresetBar, TheMenuLoadsAddsAndLeadsToTheWindow)
{
    User user;
    user.ClickBelow(user.window, "presetbutton");
    ASSERT_NE(User::FindPresetWindow(), nullptr) << "there is no list yet";
    User::FindPresetWindow()->Close();

    user.Write(someFolders);
    user.WillPick(1);
    user.ClickBelow(user.window, "presetbutton");
    EXPECT_EQ(user.value, "2");
    EXPECT_EQ(user.manager.GetCurrent().index, 1);
    user.WillPick(3); // Behind the line below the presets.
    user.WillType("Preset 1", "E");
    user.ClickBelow(user.window, "presetbutton");
    EXPECT_EQ(user.Describe(), "A=1 =2 F(C=3 () D=4) E=2");
    EXPECT_EQ(user.manager.GetCurrent().index, 2);
    EXPECT_EQ(User::FindPresetWindow(), nullptr);
    user.WillPick(5);
    user.ClickBelow(user.window, "presetbutton");
    EXPECT_NE(User::FindPresetWindow(), nullptr);
}

GUI_TEST(PresetBar, ACaptionButtonMayOpenTheMenu)
{
    User user;
    user.Write(someFolders);
    user.WillPick(1);
    user.bar.AddIconToCaption(ZyPresetBar::Opens::Menu).Click(false);
    user.Settle();
    EXPECT_EQ(user.value, "2");
    EXPECT_EQ(User::FindPresetWindow(), nullptr);
}

GUI_TEST(PresetBar, AButtonInALayoutMayOpenTheWindow)
{
    User user;
    user.Write(someFolders);
    user.bar.AddButtons(*user.window.GetLastLayout(), ZyPresetBar::Opens::Window).OnClick.Fire({});
    user.Settle();
    EXPECT_NE(User::FindPresetWindow(), nullptr);
}

GUI_TEST(PresetExchange, RunsOnOpeningOnlyWhenSwitchedOnAndDue)
{
    User user;
    const TestServer server(user.Delay(offerOne));
    User::UseService(server.GetHost());
    user.Write(R"(<preset name="A" value="1"/>)");
    user.OpenPresets();
    EXPECT_EQ(server.GetRequest(), "");

    user.exchanges = true;
    user.WillPaintWhileWaiting();
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default: >A N");
    EXPECT_THAT(server.GetForm(), HasSubstr("cmd=send"));
    user.OpenPresets();
    EXPECT_THAT(server.GetForm(), HasSubstr("cmd=send"));
}

GUI_TEST(PresetExchange, EndsWithItsWindow)
{
    User user;
    EXPECT_THROW(ZyExchangePresetsOnline(user.list, user.window), ZyException) << "no host is set";
    const TestServer server(user.Delay(offerOne));
    User::UseService(server.GetHost());
    user.WhenModal([&](ZyWindow&) { user.window.Close(); });
    EXPECT_EQ(ZyExchangePresetsOnline(user.list, user.window), std::nullopt);
    EXPECT_EQ(user.Describe(), "");
}

GUI_TEST(PresetExchange, ACancelledOneIsNotDueAgainAtOnce)
{
    User user;
    const TestServer server("time.sleep(600)");
    User::UseService(server.GetHost());
    user.exchanges = true;
    user.WhenModal([&](ZyWindow& progress) {
        user.WillRead("want to cancel the operation?");
        user.Click(ZyFindControl(progress, "cancel"));
        while (progress.IsOpen())
            User::Settle();
    });
    user.OpenPresets();
    EXPECT_EQ(user.GetView(), "Default:");
    user.OpenPresets();
}

GUI_TEST(PresetSubmission, IsSentWhileTheEditorPaints)
{
    User user;
    const TestServer server(user.Delay("reply('')"));
    User::UseService(server.GetHost());
    user.WhenModal([&](ZyWindow& form) {
        user.Type("Ann");
        user.WillPaintWhileWaiting();
        user.Click(ZyFindControl(form, "okbutton"));
        user.WillRead("Your preset has successfully been submitted.");
    });
    ZySendPreset(user.manager, user.window);
    EXPECT_THAT(server.GetForm(), HasSubstr("Name: Ann\n\nsubject=TEST (PRESET)"));
}

GUI_TEST(PresetSubmission, ABadReplyIsNoSuccessAndLeavesTheFormOpen)
{
    for (const auto& [answer, complaint] : {std::pair("reply('No such author.')", "No such author."),
                                            {"reply('', '500 Broken')", "status 500"},
                                            {"pass", ""},
                                            {R"(send('HTTP/1.0 200 OK\r\nContent-Le'))", ""},
                                            {R"(send('HTTP/1.0 200 OK\r\nContent-Length: 9\r\n\r\n'))", ""},
                                            {R"(send('HTTP/1.0 200 OK\r\n\r\n' + 'x' * 70_000_000))", ""},
                                            {"reply('word ' * 100_000)", "word ..."},
                                            {R"(reply('line\n' * 100))", "line\n..."}})
    {
        SCOPED_TRACE(answer);
        User user;
        const TestServer server(user.Delay(answer));
        User::UseService(server.GetHost());
        user.WhenModal([&](ZyWindow& form) {
            user.WillPaintWhileWaiting();
            user.WhenModal([&](ZyWindow& box) {
                EXPECT_EQ(box.GetCaption(), "Error");
                EXPECT_THAT(ZyFindControl<ZyStatic>(box, "Info").GetContent().GetText().ToUTF8(), HasSubstr(complaint));
                EXPECT_LT(box.GetSize().y, 600);
                box.Close();
            });
            user.Click(ZyFindControl(form, "okbutton"));
            EXPECT_TRUE(form.IsOpen());
            form.Close();
        });
        ZySendPreset(user.manager, user.window);
    }
}

GUI_TEST(PresetSubmission, TheUserNeedNotWaitForASlowReply)
{
    User user;
    const TestServer server(user.Delay("reply('')"));
    User::UseService(server.GetHost());
    user.WhenModal([&](ZyWindow& form) {
        user.WhenModal([&](ZyWindow& progress) {
            user.WillRead("want to cancel the operation?");
            user.Click(ZyFindControl(progress, "cancel"));
            while (progress.IsOpen())
                user.Settle();
        });
        user.Click(ZyFindControl(form, "okbutton"));
        EXPECT_TRUE(form.IsOpen());
        form.Close();
    });
    ZySendPreset(user.manager, user.window);
}
