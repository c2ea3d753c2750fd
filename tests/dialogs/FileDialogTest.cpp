#include "core/files/ZyFile.h"
#include "dialogs/ZyDirectoryTreeControl.h"
#include "dialogs/ZyFileDialog.h"
#include "dialogs/ZyFileIcon.h"
#include "dialogs/ZyFileListBox.h"
#include "drawing/ZyFileIcons.h"
#include "gui/base/ZyControlContent.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/edits/ZyEdit.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXMLItem.h"
#include "support/DoubledStyle.h"
#include "support/OrdinaryUser.h"
#include "support/TemporaryFolder.h"
#include "support/TestDesktop.h"

#include <cstdlib>
#include <fstream>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
const ZyNamedStringList waves{"Waves", {"wav"}}, audio{"Audio", {"mp3", "wav"}}, everything{"All", {}};

/// A user at a file dialog, which is limited to a scratch folder with all that a disk can hold.
struct Browser : TestDesktop
{
    Browser()
    {
        for (const char* name : {"song.wav", "Song.wav", "Loud.WAV", "<b>&amp;.wav", "caf\xE9.wav", "notes.txt",
                                 "Mixes/old/a.wav", "Mixes/b.wav", "mixes/c.wav", "locked/d.wav", "../outside/e.wav"})
        {
            fs::create_directories((root / name).parent_path());
            std::ofstream(root / name) << name;
        }
        mkfifo((root / "pipe.wav").c_str(), 0600);
        fs::create_symlink("loop.wav", root / "loop.wav");
        fs::create_directory_symlink("../outside", root / "link");
        fs::create_directory_symlink("../../outside", root / "Mixes/link");
        fs::create_directory_symlink(".", root / "mixes/self");
        fs::permissions(root / "locked", fs::perms::none);
        ZyWindowSystem::Get().SetStateFolder(ZyFile::FromNative(folder.GetPath() / "state"));
        TestDesktop::Open();
    }

    ~Browser()
    {
        dialog = nullptr;
        ZyWindowSystem::Get().SetStateFolder({});
        fs::permissions(root / "locked", fs::perms::owner_all);
    }

    void Open(bool isSaving, ZyNamedStringListArray filters = {}, bool isLimited = true)
    {
        dialog = nullptr;
        dialog = std::make_unique<ZyFileDialog>(
            ZyFileRequest{"Files", isSaving, "Files", std::move(filters), isLimited ? GetPath("") : ZyString()});
        dialog->ShowModeless(&window);
        Settle();
    }

    ZyString GetPath(const char* name) const { return ZyFile::GetAbsolutePath(ZyFile::FromNative(root / name)); }
    ZyFileListBox& GetList() const { return dialog->GetSelector().GetList(); }
    ZyDirectoryTreeControl& GetTree() const { return dialog->GetSelector().GetTree(); }
    ZyEdit& GetEdit(const char* name) const { return ZyFindControl<ZyEdit>(*dialog, name); }

    std::string GetRows() const
    {
        std::string rows;
        for (int index = 0; index < GetList().GetItemCount(); ++index)
            rows += ZyFile::ToNative(GetList().GetItem(index).GetContent().GetText()).native() + " ";
        return rows;
    }

    ZyPoint FindFile(const char* name) const
    {
        const int index = GetList().FindItemByName(ZyFile::FromNative(name));
        EXPECT_GE(index, 0) << name;
        return {40, GetList().GetItemRect(index).y1 + 5};
    }
    void ClickFile(const char* name) const { Click(GetList(), FindFile(name)); }

    void Fill(const char* edit, const ZyString& text) const
    {
        Click(GetEdit(edit));
        GetEdit(edit).SetText(text);
    }
    void GoTo(const ZyString& path) const
    {
        Fill("path", path);
        Key(ZyKeyEnter);
    }
    void Push(const ZyControl& parent, const char* button) const { Click(ZyFindControl(parent, button)); }

    /// The next box must begin with that text. Of a question, it gets the answer.
    void ExpectBox(const std::string& start, bool answer = false)
    {
        WhenModal([=, this](ZyWindow& box) {
            const ZyString text = ZyFindControl<ZyControlContent>(box, "Info").GetContent().GetText();
            EXPECT_EQ(text.ToUTF8().substr(0, start.size()), start);
            answer ? Push(box, "Answer3") : void(Key(ZyKeyEnter));
        });
    }
    void ExpectPrompt(const ZyString& name)
    {
        WhenModal([=, this](ZyWindow& prompt) {
            ZyFindControl<ZyEdit>(prompt, "Editor").SetText(name);
            Key(ZyKeyEnter);
        });
    }

    bool Has(const char* name) const { return fs::exists(fs::symlink_status(root / name)); }
    std::string Read(const char* name) const
    {
        std::string text;
        std::ifstream(root / name) >> text;
        return text;
    }
    ZyString GetAnswer() const { return dialog->GetResult() == ZyModalValue::Ok ? dialog->GetSelectedPath() : "none"; }

    OrdinaryUser user;
    TemporaryFolder folder;
    const fs::path root = folder.GetPath() / "root";
    std::unique_ptr<ZyFileDialog> dialog;
};
} // namespace

GUI_TEST(FileDialog, ListsWhatTheFilterAdmits)
{
    Browser ui;
    ui.Open(false, {waves, everything});
    EXPECT_EQ(ui.GetRows(), "<b>&amp; caf\xE9 loop Loud pipe Song song ");
    ui.ClickFile("song.wav");
    ui.Push(*ui.dialog, "filter");
    ui.Key(ZyKeyEnd);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.GetRows(), "<b>&amp;.wav caf\xE9.wav loop.wav Loud.WAV notes.txt pipe.wav Song.wav song.wav ");
    EXPECT_EQ(ui.dialog->GetFileName(), "song.wav");

    ZyFileListBox list("list", true);
    list.SetDirectory(ui.GetPath("Mixes"));
    EXPECT_EQ(list.FindItemByName("B.WAV"), 2) << "behind both folders";
    EXPECT_EQ(list.GetSelectedPath(), "");
}

GUI_TEST(FileDialog, OpensJustTheChosenFileAndComesBackToIt)
{
    Browser ui;
    for (const char* name : {"song.wav", "Song.wav", "<b>&amp;.wav", "caf\xE9.wav"})
    {
        ui.Open(false, {audio});
        ui.DoubleClick(ui.GetList(), ui.FindFile(name));
        EXPECT_EQ(ZyFile::ToNative(ui.GetAnswer()), ui.root / name);
        ui.Open(false, {audio});
        ui.Key(ZyKeyEnter);
        EXPECT_EQ(ZyFile::ToNative(ui.GetAnswer()), ui.root / name);
    }
}

GUI_TEST(FileDialog, RefusesWhatIsNoFile)
{
    Browser ui;
    ui.Open(false);
    for (const char* name : {"pipe.wav", "loop.wav"})
    {
        ui.ExpectBox("You have to select a file.");
        ui.DoubleClick(ui.GetList(), ui.FindFile(name));
    }
    ui.DoubleClick(ui.GetList(), {40, ui.GetList().GetClientRect().y2 - 2});
    EXPECT_TRUE(ui.dialog->IsOpen()) << "after a double click below the last row";

    ui.Open(true);
    for (const char* name : {"", "Mixes", "..", "pipe.wav", "missing/new.wav"})
    {
        ui.Fill("filename", name);
        ui.ExpectBox(name[0] == 'm' ? "Sorry, this directory is not accessible." : "You have to select a file.");
        ui.Key(ZyKeyEnter);
        EXPECT_TRUE(ui.dialog->IsOpen()) << name;
    }
}

GUI_TEST(FileDialog, AddsTheOnlyExtensionWhereItIsMissing)
{
    Browser ui;
    ui.Open(true, {waves});
    for (const auto& [typed, meant] :
         {std::pair("new", "new.wav"), std::pair("new.wav", "new.wav"), std::pair("new.WAV", "new.WAV"),
          std::pair("v1.2", "v1.2.wav"), std::pair(" new\t", "new.wav"), std::pair(" ", ""), std::pair("", "")})
    {
        ui.Fill("filename", typed);
        EXPECT_EQ(ui.dialog->GetFileName(), meant);
    }
    ui.Open(true, {audio});
    ui.Type("new");
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.GetAnswer(), ui.GetPath("new"));
}

GUI_TEST(FileDialog, ChosenFileKeepsTheBlanksOfItsName)
{
    Browser ui;
    std::ofstream(ui.root / " take .wav") << "x";
    for (const auto& filter : {waves, everything})
    {
        ui.Open(true, {filter});
        ui.ClickFile(" take .wav");
        EXPECT_EQ(ui.dialog->GetFileName(), " take .wav");
    }
}

GUI_TEST(FileDialog, HiddenFoldersAndFilesComeLast)
{
    Browser ui;
    for (const char* name : {".config", ".Cache", "Zoo"})
        fs::create_directory(ui.root / "Mixes" / name);
    for (const char* name : {"Mixes/.a.wav", "Mixes/.b.wav"})
        std::ofstream(ui.root / name) << "x";
    ui.Open(false);
    ui.GoTo("Mixes");
    EXPECT_EQ(ui.GetRows(), "b.wav .a.wav .b.wav ");
    ui.ExpectPrompt("Young");
    ui.Push(ui.GetTree(), "create");
    std::string folders;
    for (const auto& folder : ui.GetTree().GetSelectedItem()->GetParent()->GetChildren())
        folders += folder->GetContent().GetText().ToUTF8() + " ";
    EXPECT_EQ(folders, "link old Young Zoo .Cache .config ");
}

GUI_TEST(FileDialog, AsksBeforeItOverwrites)
{
    Browser ui;
    ui.Open(true, {waves});
    ui.ClickFile("loop.wav");
    ui.Key(ZyKeyDown);
    EXPECT_EQ(ui.GetEdit("filename").GetText(), "Loud");
    for (const bool agrees : {false, true})
    {
        ui.ExpectBox("Are you sure you want to rewrite file \"" + (ui.root / "Loud.WAV").native() + "\"?", agrees);
        ui.Push(*ui.dialog, "ok");
        EXPECT_EQ(ui.GetAnswer(), agrees ? ui.GetPath("Loud.WAV") : "none");
    }
}

GUI_TEST(FileDialog, GoesToTypedFoldersInsideItsRoot)
{
    Browser ui;
    ui.Open(false);
    fs::create_directory(ui.root / "MIXES");
    for (const auto& [typed, rows] :
         {std::pair("Mixes", "b.wav "), std::pair("MIXES", ""), std::pair("link/", "e.wav "),
          std::pair("mixes/self/self", "c.wav "), std::pair("mixes/../Mixes/old", "a.wav ")})
    {
        ui.GoTo(typed);
        EXPECT_EQ(ui.GetRows(), rows) << typed;
    }
    for (const char* typed : {"missing", "locked", "../outside", "song.wav", "loop.wav"})
    {
        ui.ExpectBox("Sorry, this directory is not accessible.");
        ui.GoTo(typed);
        EXPECT_EQ(ui.dialog->GetFolder(), "Mixes/old") << typed;
    }
    ui.GetTree().SelectPath(ui.GetPath("locked"), ZyNotify::Yes);
    ui.Settle();
    EXPECT_EQ(ui.GetRows(), "");
    EXPECT_FALSE(ui.GetList().IsEnabled());
    ui.GoTo("");
    EXPECT_TRUE(ui.GetList().IsEnabled());
}

GUI_TEST(FileDialog, TypedFolderCountsWithoutEnter)
{
    Browser ui;
    ui.Open(true);
    for (const auto& [typed, error] : {std::pair("missing", true), std::pair("Mixes", false)})
    {
        ui.Fill("path", typed);
        ui.Fill("filename", "take");
        if (error)
            ui.ExpectBox("Sorry, this directory is not accessible.");
        ui.Push(*ui.dialog, "ok");
        EXPECT_EQ(ui.GetAnswer(), error ? "none" : ui.GetPath("Mixes/take"));
    }

    ui.Open(false);
    ui.GoTo("Mixes");
    ui.Fill("path", "mixes");
    ui.Push(*ui.dialog, "ok");
    EXPECT_EQ(ui.GetAnswer(), "none") << "Nobody has chosen a file there.";
    EXPECT_EQ(ui.GetRows(), "c.wav ");
    ui.Fill("path", "Mixes");
    ui.DoubleClick(ui.GetList(), ui.FindFile("c.wav"));
    EXPECT_EQ(ui.GetAnswer(), ui.GetPath("mixes/c.wav"));
}

GUI_TEST(FileDialog, AClickedFolderCountsInsteadOfATypedOneAndKeepsTheName)
{
    Browser ui;
    ui.Open(true);
    ui.GoTo("Mixes");
    const auto fill = [&ui] {
        ui.Fill("path", "missing");
        ui.Fill("filename", "take");
    };
    const auto click = [&ui](const char* folder, bool isExpander = false) {
        ZyTreeControlItem& item = *ui.GetTree().GetRoot()->FindChild(folder);
        const ZyRect expander = ui.GetTree().GetExpanderZone(item);
        ui.Click(ui.GetTree(), {isExpander ? expander.x1 + 3 : expander.x2 + 5, expander.y1 + 5});
    };
    fill();
    ui.ExpectBox("Sorry, this directory is not accessible.");
    ui.Push(*ui.dialog, "ok");
    click("mixes", true); // Who only looks into another folder may still correct what was typed.
    EXPECT_EQ(ui.GetEdit("path").GetText(), "missing");
    for (const char* folder : {"Mixes", "mixes"})
    {
        fill();
        click(folder);
        EXPECT_EQ(ui.dialog->GetSelectedPath(), ui.GetPath(folder) + "/take");
        EXPECT_EQ(ui.GetEdit("path").GetText(), folder);
    }
    ui.Push(*ui.dialog, "ok");
    EXPECT_EQ(ui.GetAnswer(), ui.GetPath("mixes/take"));
}

GUI_TEST(FileDialog, ListFollowsABranchThatClosesAroundItsFolder)
{
    Browser ui;
    ui.Open(false);
    ui.GoTo("Mixes/old");
    const ZyRect expander = ui.GetTree().GetExpanderZone(*ui.GetTree().GetSelectedItem()->GetParent());
    ui.Click(ui.GetTree(), {expander.x1 + 3, expander.y1 + 5});
    EXPECT_EQ(ui.GetEdit("path").GetText(), "Mixes");
    EXPECT_EQ(ui.dialog->GetSelectedPath(), ui.GetPath("Mixes/b.wav"));
}

GUI_TEST(FileDialog, RenamesAndDeletesJustTheChosenFile)
{
    Browser ui;
    ui.Open(false, {waves});
    const auto rename = [&ui](const char* name, const char* typed, const char* error = nullptr) {
        ui.ClickFile(name);
        ui.ExpectPrompt(typed);
        if (error)
            ui.ExpectBox(error);
        ui.Push(ui.GetList(), "rename");
    };
    rename("song.wav", "Song", "Could not rename file");
    rename("song.wav", " ", "Could not rename file");
    EXPECT_EQ(ui.Read("Song.wav"), "Song.wav");
    rename("song.wav", "  tune\t");
    EXPECT_EQ(ui.Read("tune.wav"), "song.wav");
    rename("caf\xE9.wav", "SONG.wav");
    EXPECT_EQ(ui.Read("SONG.wav"), "caf\xE9.wav");

    ui.ClickFile("Song.wav");
    for (const bool agrees : {false, true})
    {
        ui.ExpectBox("Are you sure you want to delete file \"Song\"?", agrees);
        ui.Push(ui.GetList(), "delete");
        EXPECT_EQ(ui.Has("Song.wav"), !agrees);
    }
    EXPECT_EQ(ui.GetRows(), "<b>&amp; loop Loud pipe SONG tune ");

    fs::permissions(ui.root, fs::perms::owner_write, fs::perm_options::remove);
    ui.ExpectBox("Are you sure", true);
    ui.ExpectBox("Could not delete file");
    ui.Push(ui.GetList(), "delete");
    EXPECT_EQ(ui.GetRows(), "<b>&amp; loop Loud pipe SONG tune ");
    fs::permissions(ui.root, fs::perms::owner_all);
}

GUI_TEST(FileDialog, RenamedFileStaysCurrentWhateverTheFilterAdmits)
{
    Browser ui;
    ui.Open(false, {audio});
    ui.GoTo("Mixes");
    ui.GetList().SetItemCheck(0, ZyCheckBoxState::On);
    for (const char* name : {"tune", "tune.mp3"})
    {
        ui.ExpectPrompt(name);
        ui.Push(ui.GetList(), "rename");
        EXPECT_EQ(ui.GetList().GetSelectedFileName(), name);
        EXPECT_EQ(ui.GetList().GetSelectedItem()->check, ZyCheckBoxState::On);
    }
    ui.ExpectPrompt("old/tune.mp3");
    ui.Push(ui.GetList(), "rename");
    EXPECT_EQ(ui.GetRows(), "");
    EXPECT_EQ(ui.Read("Mixes/old/tune.mp3"), "Mixes/b.wav");
}

GUI_TEST(FileDialog, NameWithALineBreakDoesNotPassForAnother)
{
    Browser ui;
    std::ofstream(ui.root / "Mixes/b\nc.wav") << "other";
    fs::create_directory(ui.root / "Mixes/old\ner");
    ui.Open(false, {waves});
    ui.GoTo("Mixes");
    EXPECT_EQ(ui.GetRows(), "b b\uFFFDc ");
    EXPECT_EQ(ui.GetTree().GetSelectedItem()->FindChild("old\ner")->GetContent().GetText(), "old\uFFFDer");
    ui.ClickFile("b\nc.wav");
    ui.Push(*ui.dialog, "cancel");

    ui.Open(false, {waves});
    ui.ExpectBox("Are you sure you want to delete file \"b\uFFFDc\"?", true);
    ui.Push(ui.GetList(), "delete");
    EXPECT_FALSE(ui.Has("Mixes/b\nc.wav"));
    EXPECT_TRUE(ui.Has("Mixes/b.wav"));
}

GUI_TEST(FileDialog, FieldsBeginInLine)
{
    Browser ui;
    ui.Open(true);
    const ZyWindow& dialog = *ZyWindowSystem::GetActiveWindow();
    EXPECT_EQ(ZyFindControl(dialog, "path").GetWindowPosition().x,
              ZyFindControl(dialog, "filename").GetWindowPosition().x);
}

GUI_TEST(FileDialog, SavesUnderATypedPathUnlessItLeavesTheRoot)
{
    Browser ui;
    ui.Open(true);
    for (const char* name : {"../outside/e.wav", "../new.wav"})
    {
        ui.Fill("filename", name);
        ui.ExpectBox("Sorry, this directory is not accessible.");
        ui.Key(ZyKeyEnter);
    }
    ui.Open(true, {waves}, false);
    ui.GoTo(ui.GetPath("Mixes"));
    ui.Fill("filename", ui.GetPath("mixes/new"));
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.GetAnswer(), ui.GetPath("mixes/new.wav"));
}

GUI_TEST(FileDialog, WithoutItsTreeIsAListOfOneFolder)
{
    Browser ui;
    ui.dialog = std::make_unique<ZyFileDialog>(
        ZyFileRequest{"Files", false, "Files", {}, ui.GetPath("Mixes"), {.hasCaptions = true, .showsTree = false}});
    ui.dialog->ShowModeless(&ui.window);
    for (const char* hidden : {"DirectoryTree", "path", "pathLabel"})
        EXPECT_FALSE(ZyFindControl(*ui.dialog, hidden).IsShowing()) << hidden;
    EXPECT_EQ(ui.GetList().GetCaption(), "Available files");
    ui.DoubleClick(ui.GetList(), {40, ui.GetList().GetItemRect(0).y1 + 5});
    EXPECT_EQ(ui.GetAnswer(), ui.GetPath("Mixes/b.wav"));
}

GUI_TEST(FileList, StoredSelectionTellsNamesOfAnotherCaseApart)
{
    Browser ui;
    ZyXMLItem description, state;
    description.SetAttribute("multiselect", "1");
    ZyFileListBox list, later;
    for (ZyFileListBox* each : {&list, &later})
    {
        each->LoadFromXml(description);
        each->SetDirectory(ui.GetPath(""));
    }
    list.SelectEntry("song.wav");
    list.StoreState(state);
    later.LoadState(state);
    EXPECT_EQ(later.GetItem(later.GetFirstSelectedIndex()).GetKey(), "song.wav");
}

GUI_TEST(FileDialog, CreatesAndRenamesFolders)
{
    Browser ui;
    ui.Open(false);
    ui.ExpectPrompt(" new/inner\t");
    ui.Push(ui.GetTree(), "create");
    EXPECT_TRUE(fs::is_directory(ui.root / "new/inner"));
    EXPECT_EQ(ui.GetEdit("path").GetText(), "new/inner");
    EXPECT_FALSE(ZyFindControl(ui.GetList(), "delete").IsEnabled());

    ui.GoTo("mixes");
    ui.ExpectPrompt("c.wav");
    ui.ExpectBox("Could not create path");
    ui.Push(ui.GetTree(), "create");
    ui.ExpectPrompt("new/inner");
    ui.ExpectBox("Could not rename file");
    ui.Push(ui.GetTree(), "rename");
    for (const char* name : {"stems", "new/moved"})
    {
        ui.ExpectPrompt(name);
        ui.Push(ui.GetTree(), "rename");
        EXPECT_EQ(ui.GetEdit("path").GetText(), name);
        EXPECT_EQ(ui.GetList().GetSelectedPath(), ui.GetPath(name) + "/c.wav");
    }
    EXPECT_EQ(ui.GetTree().GetRoot()->FindChild("stems"), nullptr);
    EXPECT_TRUE(ui.Has("Mixes/b.wav"));
}

GUI_TEST(FileDialog, DeletesFoldersButNeitherItsRootNorWhatLinksLeadTo)
{
    Browser ui;
    ui.Open(false);
    ui.ExpectBox("The root directory cannot be deleted.");
    ui.Push(ui.GetTree(), "delete");
    ui.ExpectBox("The root directory cannot be renamed.");
    ui.Push(ui.GetTree(), "rename");
    for (const std::string name : {"Mixes", "link"})
    {
        ui.GoTo(name);
        ui.ExpectBox("Are you sure you want to delete directory \"" + name + "\" and all subdirectories?", true);
        ui.Push(ui.GetTree(), "delete");
        EXPECT_FALSE(ui.Has(name.c_str()));
        EXPECT_EQ(ui.GetEdit("path").GetText(), name == "Mixes" ? "locked" : "");
    }
    EXPECT_TRUE(ui.Has("mixes/c.wav"));
    EXPECT_TRUE(ui.Has("../outside/e.wav"));

    ui.GetTree().SelectPath(ui.GetPath("locked"));
    ui.ExpectBox("Are you sure", true);
    ui.ExpectBox("Could not remove directory");
    ui.Push(ui.GetTree(), "delete");
    EXPECT_EQ(ui.dialog->GetFolder(), "locked");
}

GUI_TEST(FileDialog, DeletingOneFolderAfterTheOtherComesToTheOneAroundThemLast)
{
    Browser ui;
    fs::create_directory(ui.root / "Mixes/older");
    fs::remove(ui.root / "Mixes/link");
    std::ofstream(ui.root / "Mixes/hidden by the filter.txt") << "x";
    ui.Open(false, {waves});
    ui.GoTo("Mixes/old");
    for (const auto& [question, next] : {std::pair("\"old\" and all subdirectories?\n\nFiles in it: 1.", "Mixes/older"),
                                         std::pair("\"older\" and all subdirectories?", "Mixes"),
                                         std::pair("\"Mixes\" and all subdirectories?\n\nFiles in it: 2.", "locked")})
    {
        ui.ExpectBox("Are you sure you want to delete directory " + std::string(question), true);
        ui.Push(ui.GetTree(), "delete");
        EXPECT_EQ(ui.GetEdit("path").GetText(), next);
    }
}

GUI_TEST(FileDialog, ReopensWhereItWasLeftEvenBelowAnotherRoot)
{
    Browser ui;
    ui.Open(true, {audio, waves}, false);
    ui.Push(*ui.dialog, "filter");
    ui.Key(ZyKeyEnd);
    ui.Key(ZyKeyEnter);
    ui.GetTree().SetRootPath(ui.GetPath("mixes"), ZyNotify::Yes);
    ui.GoTo(ui.GetPath("Mixes"));
    EXPECT_EQ(ui.GetEdit("path").GetText(), ui.GetPath("Mixes"));
    ui.GetTree().SetRootPath(ui.GetPath("Mixes"), ZyNotify::Yes);
    ui.GoTo("old");
    ui.Fill("filename", "take");
    ZyXMLItem state;
    ui.dialog->StoreState(state);
    EXPECT_EQ(state.GetAttribute("Path"), ui.GetPath("Mixes/old"));
    ui.Push(*ui.dialog, "cancel");

    ui.Open(true, {audio, waves}, false);
    EXPECT_EQ(ui.dialog->GetSelectedPath(), ui.GetPath("Mixes/old/take.wav"));
    EXPECT_EQ(ui.GetRows(), "a ");
    EXPECT_FALSE(ui.GetTree().GetItemRect(*ui.GetTree().GetSelectedItem()).IsEmpty());

    fs::remove_all(ui.root / "Mixes/old");
    ui.Open(true, {audio, waves}, false);
    EXPECT_EQ(ui.dialog->GetSelectedPath(), ui.GetPath("Mixes/take.wav"));
}

GUI_TEST(FileDialog, ShownAgainListsNewFilesAndKeepsTheChosenOne)
{
    Browser ui;
    ui.dialog = std::make_unique<ZyFileDialog>(ZyFileRequest{"Files", false, "Files", {}, ui.GetPath("Mixes")});
    for (const char* rows : {"b.wav ", "a.wav b.wav "})
    {
        ui.WhenModal([&](ZyWindow& dialog) {
            EXPECT_EQ(ui.GetRows(), rows);
            dialog.Close();
        });
        ui.dialog->ShowModal(&ui.window);
        std::ofstream(ui.root / "Mixes/a.wav") << "new";
    }
    EXPECT_EQ(ui.dialog->GetFileName(), "b.wav");
}

GUI_TEST(FileDialog, StoredStateYieldsToWhatIsKeptAndMayBeDamaged)
{
    Browser ui;
    for (const char* filterIndex : {"2", "-1"})
        for (const bool keep : {false, true})
        {
            ZyXMLItem state("state");
            state.SetAttributes({{"Path", "../mixes"}, {"FileName", "c.wav"}, {"filterindex", filterIndex}});
            ZyFileDialog dialog({"Files", false, "Files", {waves, audio}, ui.GetPath("")});
            dialog.GoToFolder(ui.GetPath("Mixes"), keep);
            dialog.SetFileName("b.wav", keep);
            dialog.LoadState(state);
            EXPECT_EQ(dialog.GetSelectedPath(), ui.GetPath(keep ? "Mixes/b.wav" : "mixes/c.wav"));
            dialog.StoreState(state);
            EXPECT_EQ(state.GetAttribute("Path"), keep ? "Mixes" : "mixes");
        }
}

GUI_TEST(FileDialog, PlacesAndDrivesBecomeTheRoot)
{
    Browser ui;
    ui.Open(false, {}, false);
    const std::string home = std::getenv("HOME");
    setenv("HOME", (ui.root / "Mixes").c_str(), 1);
    ui.Push(ui.GetTree(), "2");
    setenv("HOME", home.c_str(), 1);
    EXPECT_EQ(ui.dialog->GetSelectedPath(), ui.GetPath("Mixes/b.wav"));
    ui.Push(ui.GetTree(), "Drives");
    ui.Key(ZyKeyHome);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.GetEdit("path").GetText(), "/");
}

GUI_TEST(DirectoryTree, ShowsFoldersAsTheyAskAndSurvivesTheirFiles)
{
    Browser ui;
    std::ofstream(ui.root / "Mixes/.dirsettings") << "<a font=\"Bold\"/>";
    std::ofstream(ui.root / "link/.dirsettings") << "<a font=\"bold\"/>" << std::string(100'000, ' ');
    mkfifo((ui.root / "mixes/.dirsettings").c_str(), 0600);
    mkfifo((ui.root / "mixes/.directoryicon").c_str(), 0600);
    ui.Open(false);
    ui.dialog->PaintNow();
    for (const auto& folder : ui.GetTree().GetRoot()->GetChildren())
    {
        const std::string name = folder->GetKey().ToUTF8();
        EXPECT_EQ(folder->GetContent().GetFont(), name == "Mixes" ? ZyStdFont::Bold : ZyStdFont::Own) << name;
        EXPECT_TRUE(folder->GetContent().HasImage()) << name;
        EXPECT_EQ(folder->HasChildren(), name != "link") << name;
        EXPECT_TRUE(folder->GetLoadedChildren().empty()) << name;
    }
}

GUI_TEST(DirectoryTree, ListsFilesBehindFoldersWhenAsked)
{
    Browser ui;
    ZyDirectoryTreeControl tree("tree", ui.GetPath("Mixes"), {.includesFiles = true});
    std::string rows;
    for (const auto& item : tree.GetRoot()->GetChildren())
        rows += item->GetKey().ToUTF8() + (item->HasChildren() ? "+ " : " ");
    EXPECT_EQ(rows, "link+ old+ b.wav ");
    tree.SelectPath(ui.GetPath("Mixes/b.wav"));
    EXPECT_EQ(tree.GetSelectedDirectoryPath(), ui.GetPath("Mixes/b.wav"));
    ui.ExpectBox("Are you sure you want to delete file", true);
    tree.DeleteSelectedDirectory();
    EXPECT_FALSE(ui.Has("Mixes/b.wav"));
}

GUI_TEST(DirectoryTree, DeletingTheFirstFolderNeverSelectsAHiddenRoot)
{
    Browser ui;
    auto& tree = ui.Show<ZyDirectoryTreeControl>("tree", ui.GetPath("Mixes"));
    tree.SetShowRoot(false);
    tree.SelectPath(ui.GetPath("Mixes/link"));
    ui.ExpectBox("Are you sure", true);
    tree.DeleteSelectedDirectory();
    EXPECT_EQ(tree.GetSelectedDirectoryPath(), ui.GetPath("Mixes/old"));
}

GUI_TEST(DirectoryTree, AFolderPictureTooLargeForAnIconCountsAsAbsent)
{
    const TemporaryFolder folder;
    const ZyString outer = ZyFile::FromNative(folder.GetPath()), inner = outer + "/inner";
    ZyFile::CreatePath(inner);
    for (const auto& [place, width] : {std::pair(outer, 20), std::pair(inner, 5000)})
    {
        ZyStdFileStream file(place + "/.directoryicon", ZyStdFileStream::Mode::Create);
        ZyBitmap(ZySize{width, 20}).SavePNG(file);
        file.Close();
    }
    ZyBitmap icon;
    ZyFileIcons::Load(inner, icon, 16);
    EXPECT_EQ(icon.GetWidth(), 20);
}

GUI_TEST(DirectoryTree, ALargeFolderPictureIsAnIconInMenus)
{
    const TemporaryFolder folder;
    const ZyString path = ZyFile::FromNative(folder.GetPath());
    ZyBitmap(ZySize{256, 128}).SavePNG(path + "/.directoryicon");
    const ZyWindow window;
    const ZyDrawStyle& style = window.GetDrawStyle();
    EXPECT_EQ(ZyLoadFileIcon(path).Get(style).GetSize(), (ZySize{256, 128}));
    EXPECT_EQ(ZyLoadFileIconForMenu(path, style).Get(style).GetSize(), (ZySize{16, 8}));
}

GUI_TEST(DirectoryTree, FoldersThatLookAlikeShareOnePicture)
{
    const TemporaryFolder folder;
    const ZyString path = ZyFile::FromNative(folder.GetPath());
    ZyFile::CreatePath(path + "/a");
    ZyFile::CreatePath(path + "/b");
    ZyBitmap(ZySize{256, 256}).SavePNG(path + "/.directoryicon");
    const ZyWindow window;
    const ZyImageSource a = ZyLoadFileIcon(path + "/a"), b = ZyLoadFileIcon(path + "/b");
    EXPECT_EQ(&a.Get(window.GetDrawStyle()), &b.Get(window.GetDrawStyle()));
}

GUI_TEST(FileListBox, IconsAreLoadedAgainForAStyleOfAnotherSize)
{
    const TemporaryFolder folder;
    const ZyString inner = ZyFile::FromNative(folder.GetPath()) + "/inner";
    ZyFile::CreatePath(inner);
    const auto draw = [&](int width) {
        ZyStdFileStream file(inner + "/.directoryicon", ZyStdFileStream::Mode::Create);
        ZyBitmap(ZySize{width, 16}).SavePNG(file);
        file.Close();
    };
    TestDesktop ui;
    auto& list = ui.Show<ZyFileListBox>("files", true);
    const auto getWidth = [&] {
        ui.window.PaintNow();
        return list.GetItem(0).GetContent().ComputeSize(list.GetDrawStyle()).x;
    };
    draw(16);
    list.SetDirectory(ZyFile::FromNative(folder.GetPath()));
    const int before = getWidth();
    draw(32);
    EXPECT_EQ(getWidth(), before);
    const DoubledStyleScope doubled;
    EXPECT_EQ(getWidth(), before + 16);
}

GUI_TEST(FileDialog, OwnerMayGoWhileItAsksToDelete)
{
    Browser ui;
    auto editor = std::make_unique<ZyWindow>("editor");
    editor->ShowModeless(nullptr);
    ui.WhenModal([&](ZyWindow& dialog) {
        static_cast<ZyFileDialog&>(dialog).GoToFolder(ui.GetPath("Mixes"));
        ui.WhenModal([&](ZyWindow&) { editor = nullptr; });
        ui.Push(ZyFindControl(dialog, "DirectoryTree"), "delete");
    });
    EXPECT_EQ(ZyFileDialog::AskForPath({"Files", false, "Files", {}, ui.GetPath("")}, editor.get()), std::nullopt);
    EXPECT_TRUE(ui.Has("Mixes/b.wav"));
}

GUI_TEST(FileSelector, CaptionsOfItsHalvesAreSmall)
{
    TestDesktop ui;
    const auto& selector =
        ui.Show<ZyFileSelector>("files", "", ZyNamedStringListArray(), ZyFileSelectorOptions{.hasCaptions = true});
    EXPECT_EQ(selector.GetTree().GetCaptionType(), ZyCaptionType::Small);
    EXPECT_EQ(selector.GetList().GetCaptionType(), ZyCaptionType::Small);
}

GUI_TEST(FileList, OneThatStandsAloneMayHaveTheButtonsInARowOfItsOwn)
{
    TestDesktop ui;
    const TemporaryFolder folder;
    std::ofstream(folder.GetPath() / "take.wav") << "sound";
    auto& list = ui.Show<ZyFileListBox>("files");
    list.SetDirectory(folder.GetPath().string());
    ZyFileSelector::CreateFileButtons(list, &list.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top), true);
    list.InvalidateMinimalSize();
    ui.window.PaintNow();
    auto& button = ZyFindControl(list, "delete");
    EXPECT_LT(button.GetWindowPosition().y, list.GetWindowPosition().y + 10);
    ui.WhenModal([](ZyWindow& question) { question.Close(ZyModalValue::Yes); });
    ui.Click(button);
    EXPECT_TRUE(std::filesystem::is_empty(folder.GetPath()));
    EXPECT_FALSE(button.IsEnabled());
}

GUI_TEST(FileDialog, KeepsTheStateOfTheCallersOwnControls)
{
    Browser ui;
    for (const char* expected : {"", "stereo"})
    {
        ZyFileDialog dialog({.name = "Export", .title = "Export", .rootPath = ui.GetPath("")});
        auto& channels = dialog.GetCustomPanel().AddChild<ZyEdit>("channels");
        dialog.ShowModeless(&ui.window);
        EXPECT_EQ(channels.GetText().ToUTF8(), expected);
        channels.SetText("stereo");
        dialog.Close();
    }
}

GUI_TEST(FileDialog, ListGivesWayWhereTheScreenIsTooLow)
{
    Browser ui;
    ui.Open(true, {waves});
    const int usual = ui.GetList().GetSize().y;
    ui.dialog->GetCustomPanel().SetMinimalClientSize({100, 1000 - usual});
    ui.dialog->MeasureAgain();
    EXPECT_LT(ui.GetList().GetSize().y, usual);
    for (const char* name : {"path", "filename", "filter", "ok"})
    {
        const ZyControl& control = ZyFindControl(*ui.dialog, name);
        EXPECT_EQ(control.GetVisibleRect(), control.GetBounds()) << name;
    }
    EXPECT_TRUE(ui.dialog->GetContentView().IsEmpty());
}

GUI_TEST(FileDialog, StartsInTheDocumentsUntilItRemembersAnotherFolder)
{
    Browser ui;
    setenv("XDG_CONFIG_HOME", ui.root.c_str(), 1);
    std::ofstream(ui.root / "user-dirs.dirs") << "XDG_DOCUMENTS_DIR=" << ui.root / "Mixes";
    ui.Open(true, {}, false);
    EXPECT_EQ(ui.GetEdit("path").GetText(), ui.GetPath("Mixes"));
    ui.dialog->GoToFolder("/");
    ui.Open(true, {}, false);
    EXPECT_EQ(ui.GetEdit("path").GetText(), "/");
    unsetenv("XDG_CONFIG_HOME");
}
