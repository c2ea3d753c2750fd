#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "analyzer/editor/ZyCreateAnalyzerEditor.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <chrono>
#include <functional>

/// A stereo channel of a host with the plug-in on it.
class Channel
{
public:
    explicit Channel(int sampleRate = 48'000) : Channel(new ZyQuorlithAudioEffectPlugin, sampleRate) {}

    /// Plays the signal in the small blocks that hosts use.
    void Play(std::chrono::milliseconds time)
    {
        constexpr int blockSize = 480;
        for (auto left = static_cast<int>(m_sampleRate * time.count() / 1000); left > 0 && signal; left -= blockSize)
        {
            const int count = std::min(left, blockSize);
            float samples[blockSize], ignored[blockSize];
            std::generate_n(samples, count,
                            [this] { return signal(static_cast<double>(m_position++) / m_sampleRate); });
            const float* inputs[] = {samples, samples};
            float* outputs[] = {ignored, ignored};
            m_processor->Process({.numerator = songPosition ? 4 : -1, .samplePosition = songPosition}, inputs, outputs,
                                 count);
            if (songPosition)
                *songPosition += count;
        }
    }

    /// On the GUI thread.
    ZyWindow& OpenEditor(ZySize size = {800, 450})
    {
        if (!editor)
            editor = plugin->CreateEditor();
        editor->SetSize({size.x, size.y});
        editor->Open(1);
        return *ZyWindowSystem::Get().GetWindows().back();
    }

    ZyQuorlithAudioEffectPlugin& analyzer;
    std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin;
    std::unique_ptr<ZyEditor> editor;
    /// The sample at a time in seconds. Without a signal the host doesn't call the plug-in.
    std::function<float(double)> signal;
    std::optional<std::int64_t> songPosition; ///< In samples, while the song plays.

private:
    Channel(ZyQuorlithAudioEffectPlugin* effect, int sampleRate)
        : analyzer(*effect),
          plugin(std::make_shared<ZyTarvelonAudioEffectPlugin>(
              "ZyQuorlith", std::unique_ptr<ZyAudioEffectPlugin>(effect), ZyTarvelonAudioEffectPlugin::Options{},
              ZyCreateAnalyzerEditor)),
          m_processor(analyzer.InitProcessing(2, sampleRate)),
          m_sampleRate(sampleRate)
    {}

    std::unique_ptr<ZyAudioEffectProcessor> m_processor;
    int m_sampleRate;
    std::int64_t m_position = 0;
};
