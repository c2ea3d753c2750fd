// Opens a page of controls on the user's desktop and prints what happens to them.

#include "core/ZyException.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gallery/Descriptions.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "help/ZyHelpWindow.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <atomic>
#include <filesystem>
#include <iostream>

namespace
{
// Doubles as the error text: ReadOption and ReadOptions throw it, and main passes it to Fail, so a
// wrong command line prints the usage and ends with exit code 1.
constexpr char usage[] = R"(usage: gallery [OPTION...] [FILE.xml]
    FILE.xml          a description of a window to show, in place of a page
    --page NAME       the page to show
    --style FILE      a style file, in place of the user's style
    --size PERCENT    the style's size, from 80 to 200
    --state FOLDER    keeps the window's state in a folder
    --picture FILE    paints the window into a PNG file instead, without a desktop)";

struct Options
{
    // The first page is the default, which needs GetGalleryPages to hold at least one.
    ZyString page = GetGalleryPages().front().name;
    ZyString description;
    ZyString styleFile;
    // Stays empty without --size, and StartStyle then leaves the style's own size alone.
    std::optional<double> sizeFactor;
    ZyString stateFolder;
    ZyString picture;
};

// Stores one value under its option. The last one wins when an option is repeated, and an unknown
// name throws the usage. The cast comes before the division, so "150" gives 1.5 and not 1.
void ReadOption(Options& options, std::string_view name, const ZyString& value)
{
    if (name == "--page")
        options.page = value;
    else if (name == "--style")
        options.styleFile = value;
    else if (name == "--size")
        options.sizeFactor = static_cast<double>(value.ParseInteger()) / 100;
    else if (name == "--state")
        options.stateFolder = value;
    else if (name == "--picture")
        options.picture = value;
    else
        throw ZyException(usage);
}

// Takes options in pairs and one bare argument as the description. With "--page Icons mixer.xml",
// "--page" moves the index on to "Icons", and the next round finds "mixer.xml". A second bare
// argument is handled as an option name, which ends in the usage, as does an option without a
// value.
Options ReadOptions(std::span<char*> arguments)
{
    Options options;
    for (std::size_t index = 0; index < arguments.size(); ++index)
    {
        const char* argument = arguments[index];
        if (argument[0] != '-' && options.description.IsEmpty())
            options.description = argument;
        else if (++index < arguments.size())
            ReadOption(options, argument, arguments[index]);
        else
            throw ZyException(usage);
    }
    return options;
}

void Print(const ZyString& line) { std::cout << line.ToUTF8() << std::endl; }

// Atomic, because Fail may be called from a thread other than the one that reads it in main.
std::atomic<bool> hasFailed = false;

void Fail(const char* message)
{
    std::cerr << message << '\n';
    hasFailed = true;
}

// Shows the window without a modal loop, so that control comes back at once and there is something
// to capture.
void SavePicture(ZyWindow& window, const ZyString& path)
{
    window.ShowModeless(nullptr);
    window.CaptureImage().SavePNG(path);
}

// The style file is loaded before the size is set, so --size changes the settings as they are
// after loading. Both size factors get the same value, and the other settings are put back as they
// were read.
void StartStyle(const Options& options)
{
    ZyTexturedStyle& style = ZyStartStyle();
    ZyMessageDialogWindow::InstallServices();
    ZyHelpWindow::InstallServices();
    if (!options.styleFile.IsEmpty())
    {
        ZyStdFileStream file(options.styleFile, ZyStdFileStream::Mode::Read);
        style.LoadResources(file);
    }
    if (const auto factor = options.sizeFactor)
    {
        ZyStyleSettings settings = style.GetSettings();
        settings.sizeFactors = {*factor, *factor};
        style.SetSettings(settings);
    }
}

// A description takes precedence over a page, even when --page is given too. The window is named
// after the file without folder and extension: "layouts/mixer.xml" gives "mixer".
void Fill(ZyWindow& window, const Options& options)
{
    if (options.description.IsEmpty())
    {
        window.SetSize({800, 450});
        return GetGalleryPage(options.page).fill(window, Print);
    }
    // The name says where the state is kept, unless the description has an id.
    window.SetName(std::filesystem::path(options.description.ToUTF8()).stem().string());
    FillFromDescription(window, options.description, Print);
}

// The desktop and the state folder are set before the style starts and the window is made. A
// picture needs the desktop in memory from the start, and it also decides the end: SavePicture
// returns by itself, while ShowModal waits for the user.
void Open(const Options& options)
{
    if (!options.picture.IsEmpty())
        ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
    ZyWindowSystem::Get().SetStateFolder(options.stateFolder);

    StartStyle(options);
    ZyWindow window("Gallery");
    window.SetCaption("Gallery");
    Fill(window, options);
    if (options.picture.IsEmpty())
        window.ShowModal(nullptr);
    else
        SavePicture(window, options.picture);
}
} // namespace

int main(int argumentCount, char** arguments)
{
    ZySetErrorSink(Fail);
    try
    {
        const Options options = ReadOptions({arguments + 1, arguments + argumentCount});
        // The lambda refers to options, which lives only in this block, so the call has to last
        // until Open has returned.
        ZyGuiThread::Call([&] { Open(options); });
    }
    catch (const std::exception& exception)
    {
        Fail(exception.what());
    }
    // Comes before hasFailed is read, so that a failure reported while the GUI thread winds down
    // still counts. It is outside the try block and so also runs after wrong arguments.
    ZyGuiThread::Join();
    return hasFailed ? 1 : 0;
}
