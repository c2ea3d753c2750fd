#include "analyzer/ZySpectrumReader.h"

#include <algorithm>

namespace
{
constexpr std::size_t longestQueue = 64; // Half a megabyte for each track, and more than a second.

/// Levels that belong to the sample rate and the resolution of level 0.
ZySpectrumLevels SelectValid(ZySpectrumLevels levels)
{
    for (std::size_t i = 1; i < levels.size(); ++i)
        if (!levels[0] || levels[0]->isOnlyLevel || !levels[i] ||
            levels[i]->sampleRate * static_cast<double>(1 << i) != levels[0]->sampleRate)
            levels[i] = nullptr;
    return levels;
}
} // namespace

ZySpectrumLevels ZySpectrumReader::ReadLevels(ZySpectrumKind kind)
{
    ZySpectrumLevels levels{};
    for (std::size_t i = 0; i < levels.size(); ++i)
        if (auto* newest = m_spectra.Find(kind, i))
            levels[i] = &newest->Read();
    return SelectValid(levels);
}

const ZyCurve& ZySpectrumReader::Read(ZySpectrumKind kind, double deharmonize)
{
    const ZySpectrumLevels levels = ReadLevels(kind);
    std::array<std::uint64_t, ZySpectrum::levelCount> numbers{};
    std::transform(levels.begin(), levels.end(), numbers.begin(),
                   [](const ZySpectrum* spectrum) { return spectrum ? spectrum->number : 0; });
    if (kind == m_kind && deharmonize == m_deharmonize && numbers == m_numbers)
        return m_curve;

    m_kind = kind;
    m_deharmonize = deharmonize;
    m_numbers = numbers;
    if (levels[0])
        ZyComputeCurve(levels, deharmonize, m_curve);
    else
        m_curve.fill(0);
    return m_curve;
}

struct ZySpectrumReader::Follower
{
    Follower(ZySpectrumReader& owner, BlockHandler whatToDo) : reader(owner), handler(std::move(whatToDo)) {}
    ~Follower() { reader.StopRecording(); }
    Follower(const Follower&) = delete;
    Follower& operator=(const Follower&) = delete;

    ZySpectrumReader& reader;
    BlockHandler handler;
};

std::shared_ptr<const void> ZySpectrumReader::Follow(BlockHandler handler)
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
void ZySpectrumReader::StopRecording()
{
    std::erase_if(m_followers, [](const auto& follower) { return follower.expired(); });
    if (!m_followers.empty())
        return;
    m_spectra.Record(nullptr);
    m_queue.reset();
    m_replayed.clear();
}

void ZySpectrumReader::DeliverBlocks()
{
    while (const ZySpectrum* spectrum = m_queue ? m_queue->GetFirst() : nullptr)
    {
        const std::shared_ptr<ZyPublishedSpectra::Queue> queue = m_queue; // A follower may end everything.
        Replay(*spectrum);
        queue->Pop();
    }
}

void ZySpectrumReader::Replay(const ZySpectrum& spectrum)
{
    m_replayed[spectrum.level] = spectrum;
    if (spectrum.level != 0)
        return;
    ZySpectrumLevels levels;
    std::transform(m_replayed.begin(), m_replayed.end(), levels.begin(),
                   [](const ZySpectrum& replayed) { return &replayed; });
    levels = SelectValid(levels);
    const auto followers = m_followers; // They may come and go during the calls.
    for (const auto& each : followers)
        if (const auto follower = each.lock())
            follower->handler(levels);
}
