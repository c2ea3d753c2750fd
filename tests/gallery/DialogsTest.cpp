/*
 * Works the file, folder, progress and form dialogs from one page of the gallery, as a user would.
 * Each test opens a dialog with a button, waits until its window is there, answers it, and checks
 * the line that the page writes. The waits matter because keys go to the window that is active, so
 * one typed too early would land in the wrong place.
 */
#include "dialogs/ZyDirectoryTreeControl.h"
#include "dialogs/ZyFileListBox.h"
#include "gallery/Scene.h"
#include "gui/controls/ZyProgressBar.h"

SCENES_OF_PAGE(Dialogs);

TEST_P(DialogsScene, AFileIsOpenedByADoubleClickAndFoundAgain)
{
    Click("Open");
    WaitForWindow("GalleryOpen");
    Click("path");
    Type({"shift+d", "r", "u", "m", "s", "Return"});
    // The folder is read once its first file is selected. Before that the list has no second row
    // to point at.
    WaitUntil([] { return Get<ZyFileListBox>("FileList").GetSelectedFileName() == "Kick.wav"; });
    ZyPoint snare;
    // The condition holds at once. It is used to read the list on the GUI thread, where controls
    // have to be asked.
    WaitUntil([&snare] {
        const auto& list = Get<ZyFileListBox>("FileList");
        snare = list.ToScreen({30, list.GetItemRect(1).y1 + 5});
        return true;
    });
    m_hands->Move(snare);
    m_hands->DoubleClick();
    Expect("Open Drums/Snare.flac");

    WaitForWindow("Gallery");
    Click("Open");
    WaitForWindow("GalleryOpen");
    // Enter alone is enough, since the dialog comes back with the file chosen last.
    Type({"Return"});
    Expect("Open Drums/Snare.flac");
}

TEST_P(DialogsScene, AFileIsSavedIntoANewFolder)
{
    Click("Save");
    WaitForWindow("GallerySave");
    Click("DirectoryTree/create");
    WaitForWindow("EditDialog");
    Type({"n", "e", "w", "Return"});
    WaitForWindow("GallerySave");
    // The new folder has to be selected before the name is typed, or the file would be saved
    // beside it.
    WaitUntil([] { return Get<ZyDirectoryTreeControl>("DirectoryTree").GetSelectedRelativePath() == "new"; });
    Click("filename");
    Type({"a", "Return"});
    // Only "a" was typed; the dialog adds the ending.
    Expect("Save new/a.wav");
}

TEST_P(DialogsScene, WorkGoesOnUntilItIsCancelled)
{
    Click("Work");
    WaitForWindow("Progress");
    // Waits until the work has really begun, so that the cancelling meets it halfway.
    WaitUntil([] { return Get<ZyProgressBar>("progress").GetValue() > 0; });
    Click("cancel");
    WaitForWindow("Message");
    Click("Answer3");
    Expect("Work cancelled");
}

TEST_P(DialogsScene, FormsAndViewerOpenAndClose)
{
    for (const auto& [button, window] : {std::pair("Contact", "GalleryNote"), std::pair("Submit", "GallerySubmission"),
                                         std::pair("View", "GalleryViewer")})
    {
        WaitForWindow("Gallery");
        Click(button);
        WaitForWindow(window);
        Type({"Escape"});
        Expect(std::string(button) + " cancelled");
    }
}
