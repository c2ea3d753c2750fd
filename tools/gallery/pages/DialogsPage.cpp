// A button for each of the larger dialogs, which tells the answer. The file dialogs keep to a scratch folder.

#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "dialogs/ZyFileDialog.h"
#include "dialogs/ZyNoteWindow.h"
#include "dialogs/ZyProgressWindow.h"
#include "dialogs/ZyViewerWindow.h"
#include "gallery/PageParts.h"
#include "support/TemporaryFolder.h"

#include <fstream>
#include <thread>

namespace
{
/// A few folders and empty files, which go with the page.
struct ScratchFolder : TemporaryFolder
{
    // The base class and path are ready before this body runs, so the files can be placed below
    // path. For "Drums/Room/Left.wav" the folder "Drums/Room" is created first, since opening a
    // stream creates a file but no folders.
    ScratchFolder()
    {
        for (const char* name : {"Bass.wav", "Drums/Kick.wav", "Drums/Snare.flac", "Drums/Room/Left.wav", "Mix.wav",
                                 "Notes.txt", "Vocals/Lead.mp3"})
        {
            const ZyString file = ZyFile::CombinePath(path, name);
            ZyFile::CreatePath(ZyFile::GetDirectory(file));
            // The temporary stream is closed at the end of the statement and leaves an empty file.
            std::ofstream{ZyFile::ToNative(file)};
        }
    }

    const ZyString path = ZyFile::FromNative(GetPath());
};

// Saving offers only wave files, opening three audio formats, and both offer all files. The two
// uses have different dialog names. A chosen "Drums/Kick.wav" is returned relative to the scratch
// folder, which keeps the temporary path out of the log, and no choice gives "cancelled".
ZyString AskForFile(ZyControl& page, const ScratchFolder& folder, bool isSaving)
{
    const ZyNamedStringList audio{"Audio files", {"flac", "mp3", "wav"}}, waves{"Wave files", {"wav"}};
    const auto path = ZyFileDialog::AskForPath({.name = isSaving ? "GallerySave" : "GalleryOpen",
                                                .isSaving = isSaving,
                                                .title = isSaving ? "Save the mix" : "Open a recording",
                                                .filters = {isSaving ? waves : audio, {"All files", {}}},
                                                .rootPath = folder.path},
                                               &page);
    return path ? ZyFile::GetRelativePath(*path, folder.path) : "cancelled";
}

// Feeds both levels of the progress window: level 1 takes the hundred steps within a track, and
// the call without a level counts the finished tracks. With 100 tracks of 100 steps at 10 ms each
// it takes at least 100 seconds, which leaves plenty of time to cancel.
void PretendToAnalyse(ZyProgress& progress)
{
    for (int track = 1; track <= 100; ++track)
    {
        progress.SetStatus(ZyFormat("Track {0}", track), 1);
        for (int percent = 0; percent < 100; ++percent)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            progress.AddValue(1, 1);
        }
        progress.AddValue(1);
    }
}

// Sixty paragraphs, to give the viewer a long text.
ZyContentData MakeLongText()
{
    ZyString markup;
    for (int number = 1; number <= 60; ++number)
        markup += ZyFormat("<p><b>Track {0}</b> passes untouched, and shows its spectrum in every editor.</p>", number);
    return ZyContentData::CreateFromSTML(markup);
}
} // namespace

void FillDialogsPage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({400, 0});
    // Takes a temporary window, which lives until the calling statement ends and so outlasts
    // ShowModal. Each result other than Ok counts as cancelled.
    const auto show = [&page](ZyWindow&& window) {
        return window.ShowModal(&page) == ZyModalValue::Ok ? "confirmed" : "cancelled";
    };

    // Shared by the handlers of Open and Save, each of which holds a copy of the pointer. The
    // files therefore stay until the last of these handlers is gone, and a file saved with one
    // button can be found with the other.
    const auto folder = std::make_shared<const ScratchFolder>();
    AddAskingButton(page, log, "Open", [&page, folder] { return AskForFile(page, *folder, false); });
    AddAskingButton(page, log, "Save", [&page, folder] { return AskForFile(page, *folder, true); });
    AddAskingButton(page, log, "Work", [&page] {
        // Two levels, matching the ones that PretendToAnalyse reports to. Run returns true when
        // the work was finished.
        ZyProgressWindow window({.info = "Analysing the mix", .levelCount = 2});
        return window.Run(&page, PretendToAnalyse) ? "done" : "cancelled";
    });
    AddAskingButton(page, log, "Contact", [show] {
        const ZyContentData info = ZyContentData("Tell us what you miss.").SetImage(ZyStdBitmap::Notice);
        return show(ZyNoteWindow("GalleryNote", "Gallery", info));
    });
    AddAskingButton(page, log, "Submit", [show] {
        // Builds the note from the author whom the window passes in, so the name and the address
        // are not known here beforehand.
        const auto makeNote = [](const ZyPresetAuthor& author) { return ZyNote{"Gallery", author.email, author.name}; };
        return show(ZyNoteWindowWithAttachement("GallerySubmission", makeNote));
    });
    AddAskingButton(page, log, "View", [show] { return show(ZyViewerWindow("GalleryViewer", MakeLongText())); });
}
