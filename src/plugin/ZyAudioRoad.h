#pragma once

#include "dsp/ZyDelayLine.h"
#include "plugin/ZyAudioEffectProcessor.h"
#include "plugin/ZyChannelMode.h"
#include "plugin/ZyEffectChannels.h"

#include <array>
#include <memory>
#include <vector>

/// One block as the host hands it over. Channel c of group g is entry g * 8 + c of either table; null entries, and a
/// null input table, are channels that the host does not connect. A side-chain ends with its last entry that isn't
/// null.
struct ZyAudioBlock
{
    const float* const* inputs = nullptr;
    float* const* outputs = nullptr;
    int samples = 0;
    bool replacing = true;  ///< Otherwise the result is added to what the outputs hold.
    int inputChannels = -1; ///< Of the main input, that the host connects; -1 when it has not said.
    int outputChannels = -1;
};

struct ZyAudioLayout
{
    ZyChannelMode mode = ZyChannelMode::LeftRight;
    std::array<bool, 8> surroundChannels{};
    int channelsPerGroup = 2;
    int inputGroups = 1;
    int outputGroups = 1;
    int hostChannels = 2; ///< Channels per group that the host wants, at most channelsPerGroup.
    double sampleRate = 0;

    friend bool operator==(const ZyAudioLayout&, const ZyAudioLayout&) = default;
};

/// The way of the audio from the host through an effect and back, built elsewhere for one layout and one processor and
/// then handed to the audio thread.
///
/// It copies each run into buffers of its own, so that a host may give any pointers twice. All input also goes through
/// delay lines as long as the effect's latency: whatever passes the effect by, bypass included, leaves equally late.
class ZyAudioRoad
{
public:
    static constexpr int channelStride = 8;
    static constexpr int mostGroups = 16;
    static constexpr int longestRun = 512; ///< That the buffers hold.

    /// Room for the inputs or the outputs of any ZyAudioBlock.
    template <typename Sample>
    using ChannelTable = std::array<Sample*, mostGroups * channelStride>;

    /// Without a processor everything passes.
    ZyAudioRoad(const ZyAudioLayout& layout, std::unique_ptr<ZyAudioEffectProcessor> processor);

    /// What an effect treats of each group in this layout. It is never nothing.
    static ZyEffectChannels GetEffectChannels(const ZyAudioLayout& layout);

    int GetLatency() const { return m_latency; }
    int GetLongestRun() const { return m_longestRun; }

    /// Continues the audio that is on its way through the road in use until now.
    void TakeOver(const ZyAudioRoad& previous);
    /// What comes next doesn't go on where the last block ended.
    void Interrupt();
    /// The same, and nothing of what came before is heard any more.
    void Silence();

    /// Processes `samples` samples from `start` on, at most GetLongestRun(). The host has them only after Deliver.
    void Play(const ZyAudioBlock& block, int start, int samples, bool bypass, const ZyProcessInfo& info);
    /// Mixes what another road has played into the same samples: `share` is its part in the first one, and falls by
    /// `step` with each. What lies beyond 0 and 1 counts as these.
    void FadeIn(const ZyAudioRoad& former, int samples, float share, float step);
    void Deliver(const ZyAudioBlock& block, int start, int samples);

    /// Whether both are made for the same audio, however they treat it.
    bool HasShapeOf(const ZyAudioRoad& other) const;

private:
    struct Channel
    {
        std::array<float, longestRun> input{};
        std::array<float, longestRun> late{}; ///< The input, as late as the effect's output.
        std::array<float, longestRun> output{};
        ZyDelayLine delay;
    };
    using Group = std::vector<Channel>;

    /// What the effect gets in place of the first two channels. All others reach it as they are.
    enum class PairCoding
    {
        None,
        MidSide,
        RightInverted,
    };
    /// Which channels the effect gets, in its order.
    struct Routing
    {
        std::vector<int> channels;
        PairCoding pair = PairCoding::None;
        bool isMono = false; ///< The first channel stands for both of the pair, wherever they are alike.

        bool Treats(int channel) const;
        friend bool operator==(const Routing&, const Routing&) = default;
    };
    static Routing GetRouting(const ZyAudioLayout& layout);
    static Routing GetPlainRouting(int channels);

    void Fetch(const ZyAudioBlock& block, int start, int samples);
    void Delay(int samples);
    void MixWideSideChains(const ZyAudioBlock& block, int trackChannels, int samples);
    void RunEffect(const Routing& routing, int samples, const ZyProcessInfo& info);
    void PassBy(const Routing& routing, Group& group, int samples);
    static void PassSecond(const Channel& first, Channel& second, int samples);
    static void DecodeMidSide(const Routing& routing, Channel& left, Channel& right, int samples);
    void PassAll(int samples);

    int m_latency;
    int m_longestRun;
    int m_channelsPerGroup;
    int m_trackChannels;
    int m_inputGroups;
    int m_outputGroups;
    double m_sampleRate;
    Routing m_routing;
    Routing m_monoRouting; ///< For hosts that give one buffer for both channels.
    std::vector<Group> m_groups;
    Channel m_silence; ///< What an effect gets when no channel is left for it.
    std::unique_ptr<ZyAudioEffectProcessor> m_processor;
    int m_warmUp = 0; ///< After a break: samples until the effect's output is made of what it has heard since.
};
