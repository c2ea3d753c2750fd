#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "audio/ZySong.h"
#include "core/ZyVector2D.h"
#include "platform/ZyClock.h"

class ZyAudioPlugin;
class ZyEditor;
class ZyWindow;

/// An instance for each track, and the first one's editor on a desktop in memory. Time passes as fast as it can.
///
/// Belongs to the GUI thread, on which no window may have been shown. The tracks must outlive it.
class ZyOffscreenMix
{
public:
    ZyOffscreenMix(std::span<const std::unique_ptr<ZyTrackSource>> tracks, ZySize editorSize);
    ~ZyOffscreenMix();

    /// Moves on in the song without the instances hearing it.
    void Skip(std::chrono::milliseconds time);
    void Play(std::chrono::milliseconds time);

    void ShowTab(ZyAnalyzerMode mode);
    ZyWindow& GetWindow() const { return *m_window; }

private:
    ZyStoppedClock m_clock;
    ZySong m_song;
    std::vector<std::shared_ptr<ZyAudioPlugin>> m_instances;
    std::unique_ptr<ZyEditor> m_editor;
    ZyWindow* m_window = nullptr;
};
