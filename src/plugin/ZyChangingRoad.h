#pragma once

#include "plugin/ZyAudioRoad.h"
#include "plugin/ZyWaitingEvents.h"

/// The road in use, and for a moment the one before it: that one is still heard while the new one's effect has nothing
/// to say, since its first samples are as far away as its latency. Then one fades into the other.
class ZyChangingRoad
{
public:
    explicit ZyChangingRoad(std::unique_ptr<ZyAudioRoad> road) : m_road(std::move(road)) {}

    /// Continues the audio that is on its way through the road in use until now.
    void TakeOver(ZyChangingRoad& previous);
    /// The next road has to wait, or this one will hardly have been heard.
    bool IsChanging() const { return m_formerLeft > 0; }

    /// What comes next doesn't go on where the last block ended.
    void Interrupt();
    /// The same, and nothing of what came before is heard any more.
    void Silence();
    int GetLongestRun() const;
    void Process(const ZyAudioBlock& block, int start, int samples, bool bypass, const ZyProcessInfo& info,
                 ZyWaitingEvents& events);

private:
    static constexpr int fadeLength = 256;

    std::unique_ptr<ZyAudioRoad> m_road;
    std::unique_ptr<ZyAudioRoad> m_former; ///< Stays when it has fallen silent: no audio thread deletes it.
    int m_formerLeft = 0;                  ///< Samples in which it is heard, the fade included.
};
