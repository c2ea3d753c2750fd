/*
 * Adds a modulated tone to what the base effect puts out. InitProcessing wraps the base's
 * processor in a Tone, which lets it process each block first and then adds its own samples on
 * top. The Tone reads the parameters through a reference to the effect, so the effect has to
 * outlive its processors.
 */
#pragma once

#include "parameters/ZyParameterADSR.h"
#include "parameters/ZyParameterEnvelope.h"
#include "parameters/ZyParameterSignalGenerator.h"
#include "support/TestEffect.h"

#include <cmath>

/// The test effect with a tone added to its output, in which every source of modulation can be heard.
///
/// The generator gives the tone its waveform. Its level follows the envelope, once a second, and the ADSR, which starts
/// anew whenever it has ended. All of them begin with the song, so that each rendering of it is the same.
class ModulationEffect : public TestEffect
{
public:
    // Members are initialized before this body runs, so the tone parameter already exists here.
    ModulationEffect() { AddGroupPresets(tone, "ZyTestEffectTone"); }

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels, double sampleRate) override
    {
        return std::make_unique<Tone>(*this, TestEffect::InitProcessing(channels, sampleRate), channels.GetCount(),
                                      sampleRate);
    }

    /// Only hosts set it.
    ZyParameterInt& lateness = AddParameter<ZyParameterInt>(
        ZyParameterInfo{.name = "Latency", .isRandomizable = false, .look = {.panels = ZyParameterLook::Panels::None}},
        0, 8192, 0);

    // Parameters are added in the order of their declarations, so moving one of these lines
    // changes that order.
    ZyParameterBool& tone = AddParameter<ZyParameterBool>(ZyParameterInfo{.name = "Tone", .startsGroup = true});
    ZyParameterFloat& pitch = AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = "Pitch", .format = "{0.0} Hz"},
                                                             ZyFloatRange{20, 1000, 220});
    ZyParameterFloat& level =
        AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = "Level", .format = "{0.2}"}, ZyFloatRange{0, 1, 0.25});

    ZyParameterSignalGenerator& generator = AddSpecialParameter<ZyParameterSignalGenerator>(
        ZyParameterSpecialBase::Info{.name = "Generator"}, ZyParameterSignalGenerator::Harmonics::Exposed);
    ZyParameterEnvelope& envelope =
        AddSpecialParameter<ZyParameterEnvelope>(ZyParameterSpecialBase::Info{.name = "Envelope"}, MakeSwell());
    ZyParameterADSR& adsr = AddSpecialParameter<ZyParameterADSR>(ZyParameterSpecialBase::Info{.name = "ADSR"});

protected:
    void ParameterChanged(const ZyParameter& parameter) override
    {
        // Parameters are told apart by address. An unchanged latency is not set again.
        if (&parameter == &lateness && lateness.GetInteger() != latency)
            SetLatency(lateness.GetInteger());
    }

private:
    static ZyEnvelope MakeSwell()
    {
        ZyEnvelope swell;
        // The first and last points share the value 0.4, as AddTone starts over after one second.
        swell.points = {{0, 0.4}, {0.2, 1}, {0.45, 0.5}, {0.7, 0.8}, {0.95, 0.4}};
        return swell;
    }

    class Tone final : public ZyAudioEffectProcessor
    {
    public:
        Tone(ModulationEffect& effect, std::unique_ptr<ZyAudioEffectProcessor> passing, int channels, double rate)
            : m_effect(effect), m_passing(std::move(passing)), m_channels(channels), m_step(1 / rate)
        {}

        void Process(const ZyProcessInfo& info, const float* const* inputs, float* const* outputs, int samples) override
        {
            // Has to come first: AddTone adds to the samples that this call leaves in the outputs.
            m_passing->Process(info, inputs, outputs, samples);
            const bool isPlaying = info.numerator > 0;
            // The exchange stores the new state in every block and returns the old one, so the
            // positions go back to 0 only when playing starts, not while it lasts or when it
            // stops.
            if (!std::exchange(m_isPlaying, isPlaying) && isPlaying)
                m_phase = m_second = m_note = 0;
            if (m_effect.tone.GetProcessedValue())
                AddTone(outputs, samples);
        }

        // The tone adds no delay of its own.
        int GetLatency() const override { return m_passing->GetLatency(); }

    private:
        void AddTone(float* const* outputs, int samples)
        {
            const ZyWaveform& waveform = m_effect.generator.GetPlayed();
            const ZyEnvelopeComputer& swell = m_effect.envelope.GetPlayed();
            const ZyPlayedADSR& note = m_effect.adsr.GetPlayed();
            // Pitch and level are read once per block and hold for all its samples. At 220 Hz and
            // a rate of 44100, the step is about 0.005 of a cycle.
            const double phaseStep = m_effect.pitch.GetProcessedValue() * m_step;
            const double level = m_effect.level.GetProcessedValue();
            for (int i = 0; i < samples; ++i)
            {
                const double course = std::clamp(swell.GetValueAt(m_second) * note.curve.GetValueAt(m_note), 0.0, 1.0);
                const auto sample = static_cast<float>(level * course * waveform.GetValueAt(m_phase));
                for (int channel = 0; channel < m_channels; ++channel)
                    outputs[channel][i] += sample;
                // Keeps the remainder instead of going back to 0, which would put the tone out of
                // tune: 0.998 + 0.005 becomes 0.003.
                m_phase = std::fmod(m_phase + phaseStep, 1);
                m_second = std::fmod(m_second + m_step, 1);
                // Starts over on the sample after the end is reached. With an end of 0 it stays at
                // 0.
                m_note = m_note < note.end ? m_note + m_step : 0;
            }
        }

        ModulationEffect& m_effect;
        const std::unique_ptr<ZyAudioEffectProcessor> m_passing;
        const int m_channels;
        const double m_step; ///< Seconds per sample.
        bool m_isPlaying = false;
        double m_phase = 0;
        double m_second = 0;
        double m_note = 0;
    };
};
