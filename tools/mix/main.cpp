// Shows audio files as the tracks of one mix, or an example song: mix [--pictures FOLDER | --manual FOLDER] [FILE...]

#include "analyzer/ZySpectralAnalyzer.h"
#include "core/ZyException.h"
#include "core/ZyLibrary.h"
#include "core/files/ZyFile.h"
#include "gui/base/windows/ZyWindow.h"
#include "help/ZyManual.h"
#include "host/ZyHostWindow.h"
#include "mix/ZyMixTable.h"
#include "mix/ZyOffscreenMix.h"
#include "mix/ZyShowMix.h"
#include "mix/ZyStatusLine.h"
#include "platform/ZyGuiThread.h"

#include <cstdio>
#include <cstdlib>

using namespace std::chrono_literals;

namespace
{
using Tracks = std::vector<std::unique_ptr<ZyTrackSource>>;

Tracks OpenTracks(std::span<char*> files)
{
    if (files.empty())
        return MakeExampleTracks();
    Tracks tracks;
    for (const char* file : files)
    {
        const ZyStatusLine line("Reading " + std::filesystem::path(file).filename().string());
        tracks.push_back(OpenAudioFile(file));
    }
    return tracks;
}

void NoteUnheardChannels(const Tracks& tracks)
{
    for (const auto& track : tracks)
        if (track->GetChannelCount() > 2)
            std::fprintf(stderr, "The editor shows only the first two channels of %s.\n", track->GetName().c_str());
}

std::chrono::milliseconds GetMiddle(const Tracks& tracks)
{
    std::chrono::milliseconds length = 0ms;
    for (const auto& track : tracks)
        length = std::max(length,
                          1000ms * static_cast<std::int64_t>(track->GetLength().value_or(0)) / track->GetSampleRate());
    return length / 2;
}

/// For which the first track must play, whose editor it is: each of its spectra is a row.
std::chrono::milliseconds GetTimeToFillSonogram(const Tracks& tracks, int rowCount)
{
    const std::chrono::duration<double> time(rowCount /
                                             ZySpectralAnalyzer::GetSpectraPerSecond(tracks.front()->GetSampleRate()));
    return std::chrono::ceil<std::chrono::milliseconds>(time);
}

/// From the middle of the song on: few songs begin with all tracks.
void WritePictures(const Tracks& tracks, const std::filesystem::path& folder)
{
    constexpr std::pair<ZyAnalyzerMode, const char*> tabs[] = {{ZyAnalyzerMode::Spectrum, "spectrum.png"},
                                                               {ZyAnalyzerMode::Sonogram, "sonogram.png"},
                                                               {ZyAnalyzerMode::Collisions, "collisions.png"},
                                                               {ZyAnalyzerMode::Meters, "loudness.png"}};
    std::filesystem::create_directories(folder);
    const ZyInstanceHold hold;
    ZyGuiThread::Call([&] {
        constexpr ZySize size{1280, 720};
        ZyOffscreenMix mix(tracks, size);
        mix.Skip(GetMiddle(tracks) + 650ms);
        for (const auto& [mode, name] : tabs)
        {
            mix.ShowTab(mode);
            mix.Play(mode == ZyAnalyzerMode::Sonogram ? GetTimeToFillSonogram(tracks, size.y) : 12s);
            mix.GetWindow().CaptureImage().SavePNG(ZyFile::FromNative(folder / name));
        }
    });
    std::printf("\nA picture of each tab is in %s\n", std::filesystem::absolute(folder).c_str());
}

void WriteManual(const Tracks& tracks, const std::filesystem::path& folder)
{
    const ZyInstanceHold hold;
    ZyGuiThread::Call([&] {
        ZyOffscreenMix mix(tracks, {960, 540});
        mix.Skip(GetMiddle(tracks) + 650ms);
        mix.Play(4s);
        const ZyString path = ZyWriteManualInto(mix.GetWindow(), ZyFile::FromNative(std::filesystem::absolute(folder)));
        std::printf("The manual is %s\n", ZyFile::ToNative(path).c_str());
    });
}

/// The editor has all styles of the build, as if they were installed.
void OfferStyles()
{
    const char* const folders = std::getenv("XDG_DATA_DIRS");
    const std::string others = folders && *folders ? folders : "/usr/local/share:/usr/share";
    setenv("XDG_DATA_DIRS", (others + ":" ZY_DATA).c_str(), 1);
}

void Run(std::span<char*> arguments)
{
    OfferStyles();
    const std::string option = arguments.empty() ? "" : arguments[0];
    const bool wantsPictures = option == "--pictures", wantsManual = option == "--manual";
    const bool hasFolder = wantsPictures || wantsManual;
    if (hasFolder && arguments.size() < 2)
        throw ZyException("Into which folder? " + option + " FOLDER [FILE...]");
    const Tracks tracks = OpenTracks(arguments.subspan(hasFolder ? 2 : 0));
    if (wantsManual)
        return WriteManual(tracks, arguments[1]);
    NoteUnheardChannels(tracks);
    if (!wantsPictures && ZyHostWindow::HasDisplay())
        return ShowMix(tracks, ZY_BUNDLE);
    PrintMixTable(tracks);
    WritePictures(tracks, wantsPictures ? arguments[1] : ZY_PICTURES);
}
} // namespace

int main(int count, char** arguments)
{
    try
    {
        Run({arguments + 1, arguments + count});
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
