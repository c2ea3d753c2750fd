#include "mix/ZyShowMix.h"

#include "audio/ZySong.h"
#include "host/ZyShowEditors.h"
#include "mix/ZyNameInstance.h"

#include <thread>

namespace
{
using Instances = std::vector<std::unique_ptr<ZyHostedPlugin>>;

std::unique_ptr<ZyHostedPlugin> MakeInstance(const ZyPluginLibrary& library, const ZyTrackSource& track)
{
    auto instance = MakeVst3Plugin(library);
    const std::vector<std::uint8_t> state = instance->GetState();
    const std::vector<std::byte> named = ZyNameInstance(std::as_bytes(std::span(state)), track);
    instance->SetState({reinterpret_cast<const std::uint8_t*>(named.data()), named.size()});
    if (track.GetChannelCount() == 1)
        instance->SetChannelCounts(1, 1);
    instance->Start(track.GetSampleRate(), ZySong::GetLargestBlock(track));
    return instance;
}
} // namespace

void ShowMix(std::span<const std::unique_ptr<ZyTrackSource>> tracks, const std::filesystem::path& bundle)
{
    const ZyPluginLibrary library(bundle);
    library.PrintErrors();
    Instances instances;
    for (const auto& track : tracks)
        instances.push_back(MakeInstance(library, *track));
    ZySong song(tracks);
    {
        const std::jthread player([&](const std::stop_token& stop) {
            song.PlayInRealTime(stop, [&](std::size_t track, const ZySong::Stereo& channels, int samples) {
                instances[track]->Process(channels, {}, samples);
            });
        });
        ShowEditors(std::span(instances).first(1));
    }
    for (const auto& instance : instances)
        instance->Stop();
}
