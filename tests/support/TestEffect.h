/*
 * An effect that multiplies its input by the gain and then delays it by the latency. Each
 * processor works on the effect's own members: it counts notes there and, on request, records its
 * input, block sizes, offsets and gains. Only the newest processor records. A test must set
 * remembers before that processor is made, because its constructor creates the lists of heard
 * samples, one for each channel.
 */
#pragma once

#include "dsp/ZyDelayLine.h"
#include "parameters/ZyParameterBool.h"
#include "parameters/ZyParameterEnum.h"
#include "parameters/ZyParameterFloat.h"
#include "parameters/ZyParameterInt.h"
#include "plugin/ZyAudioEffectPlugin.h"
#include "plugin/ZyMIDIProcessor.h"

#include <algorithm>
#include <utility>

/// Everything that the analyzer does not use: latency, a limit to its blocks, gliding and other host parameters. It
/// plays what it hears, louder or softer, and remembers both.
class TestEffect : public ZyAudioEffectPlugin
{
public:
    explicit TestEffect(int latencySamples = 0, int blockSize = 0x7FFFFFFF)
        : latency(latencySamples), maximumBlockSize(blockSize)
    {}

    /// For the next processor.
    void SetLatency(int samples)
    {
        // Stored before the request, since a new processor reads it in its constructor. The
        // running one keeps the delay that it was built with.
        latency = samples;
        RequestProcessor();
    }

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels, double) override
    {
        return std::make_unique<Processor>(*this, channels.GetCount());
    }

    bool WantsTransport() const override { return true; }
    ZyMIDIProcessor* GetMIDIListener() override { return &notes; }

    /// They wait for the processor, which forgets them where it is interrupted.
    struct Notes final : ZyMIDIProcessor
    {
        void ProcessNote(const ZyMIDINoteEvent&) override { ++waiting; }
        int waiting = 0, played = 0;
    };
    Notes notes; ///< The audio thread's.

    std::atomic<int> latency;
    const int maximumBlockSize;

    // Members are initialised in the order of their declaration, so moving one of these four
    // changes the order in which the parameters are added.
    ZyParameterFloat& gain = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Gain", .format = "{+0.2} dB", .isInterpolated = true}, ZyFloatRange{0, 2, 1});
    ZyParameterInt& voices =
        AddParameter<ZyParameterInt>(ZyParameterInfo{.name = "Voices", .startsGroup = true}, 1, 8, 4);
    ZyParameterEnum& mode =
        AddParameter<ZyParameterEnum>(ZyParameterInfo{.name = "Mode"}, std::vector<ZyString>{"Low", "High"}, 0);
    ZyParameterBool& hidden = AddParameter<ZyParameterBool>(ZyParameterInfo{.name = "Hidden", .isExposed = false});

    // The audio thread's, of the newest processor; only where a test asks for them.
    bool remembers = false;
    std::atomic<const void*> newest = nullptr;
    // One list of input samples for each channel, started afresh by a new processor that records.
    // The lists below get one entry for each recorded block and keep growing from one processor to
    // the next.
    std::vector<std::vector<float>> heard;
    std::vector<int> blocks, offsets;
    std::vector<double> gains;

private:
    class Processor final : public ZyAudioEffectProcessor
    {
    public:
        Processor(TestEffect& effect, int channelCount)
            : m_effect(effect), m_delays(static_cast<std::size_t>(channelCount), ZyDelayLine(effect.latency))
        {
            // An older processor that begins a block after this finds itself replaced and records
            // nothing more.
            effect.newest = this;
            if (effect.remembers)
                effect.heard.assign(m_delays.size(), {});
        }

        void Process(const ZyProcessInfo& info, const float* const* inputs, float* const* outputs, int samples) override
        {
            // With 3 waiting and 5 played, this leaves 0 and 8.
            m_effect.notes.played += std::exchange(m_effect.notes.waiting, 0);
            // Read once, so that one value holds for the whole block and is the one recorded.
            const double gain = m_effect.gain.GetProcessedValue();
            const bool remembers = m_effect.remembers && m_effect.newest == this;
            for (std::size_t channel = 0; channel < m_delays.size(); ++channel)
            {
                // Copied before the output is written: a host may pass the same buffer for both,
                // and the gain would then be in what was heard.
                if (remembers)
                    m_effect.heard[channel].insert(m_effect.heard[channel].end(), inputs[channel],
                                                   inputs[channel] + samples);
                std::transform(inputs[channel], inputs[channel] + samples, outputs[channel],
                               [&](float sample) { return static_cast<float>(sample * gain); });
                m_delays[channel].Process({outputs[channel], static_cast<std::size_t>(samples)});
            }
            if (remembers)
            {
                m_effect.blocks.push_back(samples);
                m_effect.offsets.push_back(info.offset);
                m_effect.gains.push_back(gain);
            }
        }

        // Notes that came since the last block are dropped and never count as played.
        void Interrupt() override { m_effect.notes.waiting = 0; }
        // The delay that this processor really has; the effect's latency may already be meant for
        // the next one. It takes at least one channel.
        int GetLatency() const override { return m_delays[0].GetDelay(); }
        int GetMaximumBlockSize() const override { return m_effect.maximumBlockSize; }

    private:
        TestEffect& m_effect;
        std::vector<ZyDelayLine> m_delays;
    };
};
