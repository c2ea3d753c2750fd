#include "soak/ZyPlayedTrack.h"

#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{
// A stricter order would tell the thread sanitizer that loading and playing take turns. The processor keeps this one.
constexpr auto unordered = std::memory_order_relaxed;

/// A rising tone in noise, then silence, with 24 bits.
std::vector<float> MakeSound()
{
    constexpr int length = 1 << 19, fullScale = 1 << 23;
    std::vector<float> sound(length + length / 8);
    ZyRandom random(0);
    for (int i = 0; i < length; ++i)
    {
        const double tone = std::sin(500 * std::exp(i * 6.0 / length)) * 0.9 * fullScale;
        sound[static_cast<std::size_t>(i)] =
            static_cast<float>(std::round(tone) + random.Between(-fullScale / 50, fullScale / 50)) / fullScale;
    }
    return sound;
}
const std::vector<float> sound = MakeSound();
} // namespace

ZyPlayedTrack::~ZyPlayedTrack() { SetPlugin(nullptr); }

void ZyPlayedTrack::Play(int samples, ZyRandom& random, Tally& tally)
{
    constexpr std::size_t rightLead = 3000;
    const std::lock_guard guard(m_playing);
    if (!m_plugin)
        return;
    if (m_position == 0 || m_position + rightLead + largestBlock > sound.size())
        m_position = static_cast<std::size_t>(random.Below(static_cast<int>(sound.size()) / 2));
    const float *const left = &sound[m_position], *const right = left + rightLead;
    m_position += static_cast<std::size_t>(samples);

    std::array<std::array<float, largestBlock>, 4> buffers;
    const std::array inputs{buffers[0].data(), buffers[1].data()};
    const std::array outputs = random.OneIn(2) ? inputs : std::array{buffers[2].data(), buffers[3].data()};
    for (float* const output : outputs)
        std::fill_n(output, samples, NAN);
    std::copy_n(left, samples, inputs[0]);
    std::copy_n(right, samples, inputs[1]);
    if (random.OneIn(20))
        m_plugin->MoveController(random.OneIn(2) ? random.Below(2) : random.Below(128), random.Below(128));

    const Expectation expected = m_expected.load(unordered);
    m_plugin->Process(inputs, outputs, samples);
    const Polarity polarity =
        m_expected.load(unordered).number == expected.number ? expected.polarity : Polarity::Changing;
    for (int i = 0; i < samples; ++i)
    {
        const bool isKept = outputs[1][i] == right[i] && polarity != Polarity::Inverted;
        const bool isInverted = outputs[1][i] == -right[i] && polarity != Polarity::Kept;
        ++(outputs[0][i] == left[i] && (isKept || isInverted) ? tally.right : tally.wrong);
    }
}

void ZyPlayedTrack::SetPlugin(std::unique_ptr<ZyHostedPlugin> plugin)
{
    if (plugin)
        plugin->Start(48000, largestBlock);
    Expect(Polarity::Changing);
    {
        const std::lock_guard guard(m_playing);
        m_plugin.swap(plugin);
    }
    if (plugin)
        plugin->Stop();
    plugin = nullptr;
    m_window = nullptr;
    Settle();
}

void ZyPlayedTrack::Restart(double sampleRate)
{
    const std::lock_guard guard(m_playing);
    m_plugin->Stop();
    m_plugin->Start(sampleRate, largestBlock);
}

void ZyPlayedTrack::LoadState(std::span<const std::uint8_t> state)
{
    Expect(Polarity::Changing);
    m_plugin->SetState(state);
}

void ZyPlayedTrack::OpenEditor(const std::string& title)
{
    Expect(Polarity::Changing);
    m_window = std::make_unique<ZyHostWindow>(title, m_plugin->GetEditorSize());
    m_plugin->OpenEditor(*m_window);
}

void ZyPlayedTrack::CloseEditor()
{
    if (m_window)
        m_plugin->CloseEditor();
    m_window = nullptr;
}

void ZyPlayedTrack::Idle()
{
    if (!m_window)
        return;
    m_window->Update();
    m_plugin->Idle();
    m_plugin->TakeEdits();
}

void ZyPlayedTrack::Settle()
{
    if (m_plugin && !m_window && m_expected.load(unordered).polarity == Polarity::Changing)
        Expect(ReadPolarity());
}

void ZyPlayedTrack::Expect(Polarity polarity)
{
    m_expected.store({polarity, m_expected.load(unordered).number + 1}, unordered);
}

ZyPlayedTrack::Polarity ZyPlayedTrack::ReadPolarity()
{
    const std::vector<std::uint8_t> state = m_plugin->GetState();
    ZyMemoryStream stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(state)));
    const ZyXMLItem settings = ZyXML::ReadCompressed(stream);
    const bool inverts = settings.GetAttribute("ChannelMode") == u"Left + Right (neg)";
    return inverts && !settings.HasAttribute("Bypass") ? Polarity::Inverted : Polarity::Kept;
}
