#include "analyzer/ZySpectrumRecorder.h"

#include <algorithm>

namespace
{
constexpr std::size_t longestQueue = 192; // One and a half megabytes for each track.
} // namespace

struct ZySpectrumRecorder::Follower
{
    Follower(ZySpectrumRecorder& owner, BlockHandler whatToDo) : recorder(owner), handler(std::move(whatToDo)) {}
    ~Follower() { recorder.StopRecording(); }
    Follower(const Follower&) = delete;
    Follower& operator=(const Follower&) = delete;

    ZySpectrumRecorder& recorder;
    BlockHandler handler;
};

std::shared_ptr<const void> ZySpectrumRecorder::Follow(BlockHandler handler)
{
    if (!m_queue)
    {
        m_queue = std::make_shared<ZyPublishedSpectra::Queue>(longestQueue);
        m_replayed.resize(ZySpectrum::levelCount);
        m_spectra.Record(m_queue);
    }
    const auto follower = std::make_shared<const Follower>(*this, std::move(handler));
    m_followers.push_back(follower);
    return follower;
}

/// Ends the recording when the last follower is gone.
void ZySpectrumRecorder::StopRecording()
{
    std::erase_if(m_followers, [](const auto& follower) { return follower.expired(); });
    if (!m_followers.empty())
        return;
    m_spectra.Record(nullptr);
    m_queue.reset();
    m_replayed.clear();
}

void ZySpectrumRecorder::Deliver()
{
    while (const ZySpectrum* spectrum = m_queue ? m_queue->GetFirst() : nullptr)
    {
        if (!m_spectra.IsReleased(*spectrum))
            break;
        const std::shared_ptr<ZyPublishedSpectra::Queue> queue = m_queue; // A follower may end everything.
        Replay(*spectrum);
        queue->Pop();
    }
}

void ZySpectrumRecorder::Replay(const ZySpectrum& spectrum)
{
    m_replayed[spectrum.level] = spectrum;
    if (spectrum.level != 0)
        return;
    ZySpectrumLevels levels;
    std::transform(m_replayed.begin(), m_replayed.end(), levels.begin(),
                   [](const ZySpectrum& replayed) { return &replayed; });
    levels = ZyMatchLevels(levels);
    const auto followers = m_followers; // They may come and go during the calls.
    for (const auto& each : followers)
        if (const auto follower = each.lock())
            follower->handler(levels);
}
