#include "mix/ZyOffscreenMix.h"

#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "mix/ZyNameInstance.h"
#include "module/ZyCreatePluginShell.h"
#include "platform/ZyMemoryDesktop.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <algorithm>

namespace
{
std::shared_ptr<ZyAudioPlugin> MakeInstance(const ZyTrackSource& track)
{
    std::shared_ptr<ZyAudioPlugin> instance = ZyCreatePluginShell();
    instance->LoadState(ZyNameInstance(instance->StoreState(), track));
    const int channelCount = std::min(track.GetChannelCount(), 2);
    instance->SetHostChannelCounts(channelCount, channelCount);
    instance->SetHostSampleRate(track.GetSampleRate());
    instance->InitProcessing();
    return instance;
}
} // namespace

ZyOffscreenMix::ZyOffscreenMix(std::span<const std::unique_ptr<ZyTrackSource>> tracks, ZySize editorSize)
    : m_song(tracks)
{
    ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
    for (const auto& track : tracks)
        m_instances.push_back(MakeInstance(*track));
    m_editor = m_instances.front()->CreateEditor();
    m_editor->SetSize({editorSize.x, editorSize.y});
    m_editor->Open(/* any window of a host */ 1);
    m_window = ZyWindowSystem::Get().GetWindows().back();
}

ZyOffscreenMix::~ZyOffscreenMix() = default;

void ZyOffscreenMix::Skip(std::chrono::milliseconds time)
{
    for (; time >= ZySong::step; time -= ZySong::step)
        m_song.PlayStep([](std::size_t, const ZySong::Stereo&, int) {});
}

void ZyOffscreenMix::Play(std::chrono::milliseconds time)
{
    for (; time >= ZySong::step; time -= ZySong::step)
    {
        m_song.PlayStep([this](std::size_t track, const ZySong::Stereo& channels, int samples) {
            const std::array<float*, ZyAudioRoad::channelStride> buffers{channels[0], channels[1]};
            m_instances[track]->ProcessAudio(buffers.data(), buffers.data(), samples);
        });
        m_clock.Advance(ZySong::step);
    }
}

void ZyOffscreenMix::ShowTab(ZyAnalyzerMode mode)
{
    auto& shell = static_cast<ZyTarvelonAudioEffectPlugin&>(*m_instances.front());
    static_cast<ZyQuorlithAudioEffectPlugin&>(shell.GetEffect()).mode = mode;
}
