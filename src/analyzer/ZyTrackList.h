#pragma once

#include "analyzer/ZyTrack.h"
#include "parameters/ZyParameterFloat.h"

#include <memory>
#include <vector>

/// The tracks of all instances in this process, and the settings that they have in common.
///
/// Any thread but the audio thread may use it; audio threads read IsDisabled only. It lasts as long as any instance.
class ZyTrackList final : private ZyParameterListener
{
public:
    using Tracks = std::vector<std::shared_ptr<ZyTrack>>;

    static std::shared_ptr<ZyTrackList> Get();

    ZyTrackList();

    /// Adds a track with the first default name that no other has; when all are taken, they begin again.
    std::shared_ptr<ZyTrack> Add();
    void Remove(const ZyTrack& track);
    /// In the order in which they were added.
    Tracks GetTracks() const;
    std::size_t GetCount() const;

    /// Another number than before tells an editor that tracks came, went, look different, or were shown or hidden.
    unsigned GetRevision() const { return m_revision; }
    void NoteChange() { ++m_revision; }
    /// Counts only what the user has changed, in whichever editor, of what other instances store too.
    unsigned GetEditCount() const { return m_editCount; }
    void NoteEdit()
    {
        ++m_editCount;
        NoteChange();
    }

    /// The time that spectra are averaged over. All instances have this one parameter.
    const std::shared_ptr<ZyParameterFloat>& GetAveraging() const { return m_averaging; }
    /// Has the tracks average as the parameter now says. That takes time, so editors do it once for all its moves since
    /// they looked last.
    void FollowAveraging();
    bool HasSuperResolution() const { return m_superResolution; }
    void SetSuperResolution(bool superResolution);
    /// The spectra of all tracks stand still.
    bool IsPaused() const { return m_paused; }
    void SetPaused(bool paused);
    /// Nothing is measured at all.
    bool IsDisabled() const { return m_disabled.load(std::memory_order_relaxed); }
    void SetDisabled(bool disabled) { m_disabled = disabled; }

private:
    void ParameterChanged(const ZyParameter&) override { m_hasAveragingMoved = true; }
    void ConfigureAll() const;
    void Configure(ZyTrack& track) const;
    int GetRarestNameIndex() const; ///< The first of those that the fewest tracks have.

    const std::shared_ptr<ZySongClock> m_song = std::make_shared<ZySongClock>();
    mutable std::mutex m_lock;
    Tracks m_tracks;
    int m_addedCount = 0;
    std::atomic<unsigned> m_revision = 0;
    std::atomic<unsigned> m_editCount = 0;
    std::shared_ptr<ZyParameterFloat> m_averaging;
    std::atomic<bool> m_hasAveragingMoved = false;
    std::atomic<bool> m_superResolution = false;
    std::atomic<bool> m_paused = false;
    std::atomic<bool> m_disabled = false;
};
