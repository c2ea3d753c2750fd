// Measures audio files as the tracks of one mix and prints a row for each: mix [FILE...]

#include "mix/ZyMixTable.h"

#include <cstdio>
#include <exception>

namespace
{
std::vector<std::unique_ptr<ZyTrackSource>> OpenTracks(int count, char** files)
{
    if (count == 0)
        return MakeExampleTracks();
    std::vector<std::unique_ptr<ZyTrackSource>> tracks;
    for (int i = 0; i < count; ++i)
        tracks.push_back(OpenAudioFile(files[i]));
    return tracks;
}
} // namespace

int main(int count, char** arguments)
{
    try
    {
        PrintMixTable(OpenTracks(count - 1, arguments + 1));
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
