/*
 * Checks that tracks with the same sound are measured alike, whenever they were added and however
 * the song moves, and that strange song positions do not hold up the measurement. Host cuts a drum
 * pattern into blocks and hands each block with its position to its tracks, which run it through a
 * whole plug-in. The results are then compared with those of the first track. The later tests
 * leave the plug-in out and feed ZyMeasuredTrack directly. Measurements build up over time, so
 * what a case plays before the comparison matters as much as the comparison.
 */
#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/Noise.h"

#include <gtest/gtest.h>

#include <cmath>
#include <deque>
#include <functional>
#include <numbers>
#include <utility>

namespace
{
using Samples = std::vector<float>;

/// Hi-hats in eighths, a kick on each beat and a snare on every other, at 120 beats a minute.
Samples MakeDrums(double sampleRate, double seconds)
{
    Samples drums = MakeNoise(static_cast<std::size_t>(sampleRate * seconds));
    for (std::size_t i = 0; i < drums.size(); ++i)
    {
        const double time = static_cast<double>(i) / sampleRate;
        // Each value is the time since the last stroke. The half second added for the snare puts
        // its first stroke at 0.5 s, on the second beat.
        const double hat = std::fmod(time, 0.25), kick = std::fmod(time, 0.5), snare = std::fmod(time + 0.5, 1);
        drums[i] *= static_cast<float>(0.3 * std::exp(-hat * 150) + 0.4 * std::exp(-snare * 30));
        // The kick is added after the noise has been shaped, so it stays a clean 55 Hz tone. Its
        // phase starts at zero on each beat, and so all beats are equal.
        drums[i] += static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * 55 * kick) * std::exp(-kick * 20));
    }
    return drums;
}

/// A track with an instance of the plug-in.
class Track
{
public:
    explicit Track(double sampleRate) : Track(new ZyQuorlithAudioEffectPlugin, sampleRate) {}

    // Without a position the transport stands, but the block is processed all the same, as hosts
    // do when they keep audio running.
    void Play(const Samples& block, std::optional<std::int64_t> position)
    {
        ZyTransport& transport = m_plugin.GetTransport();
        transport.samplePosition = position;
        transport.SetPlaying(position.has_value());
        Samples ignored[] = {block, block};
        const float* const inputs[] = {block.data(), block.data()};
        float* const outputs[] = {ignored[0].data(), ignored[1].data()};
        m_plugin.ProcessAudio(inputs, outputs, static_cast<int>(block.size()));
    }

    ZyTrackList& GetTracks() const { return m_effect.GetTracks(); }
    ZyMeasuredTrack& GetMeasured() const { return m_effect.GetTrack().measured; }
    const ZyCurve& GetCurve() const { return GetMeasured().GetSpectrum().GetCurve(0); }
    // Momentary, short-term and integrated loudness in LUFS, in this order.
    std::array<double, 3> GetLoudness() const
    {
        const ZyMovingPower moving = GetMeasured().GetLoudness().moving.GetPower();
        return {ZyLoudness::ToLUFS(moving.momentary), ZyLoudness::ToLUFS(moving.shortTerm),
                ZyLoudness::ToLUFS(GetMeasured().GetIntegratedLoudness().GetPower())};
    }

private:
    Track(ZyQuorlithAudioEffectPlugin* effect, double sampleRate)
        : m_effect(*effect), m_plugin("Test", std::unique_ptr<ZyAudioEffectPlugin>(effect), {})
    {
        m_plugin.SetHostSampleRate(sampleRate);
        m_plugin.InitProcessing();
    }

    ZyQuorlithAudioEffectPlugin& m_effect;
    ZyTarvelonAudioEffectPlugin m_plugin;
};

/// Plays a song all of whose tracks are the same.
class Host
{
public:
    // The pattern repeats every second, so four seconds of it can be played round and round
    // without a break in the rhythm. The first track is added here, so tracks[0] is there for
    // every case.
    explicit Host(double sampleRate) : m_sampleRate(sampleRate), m_drums(MakeDrums(sampleRate, 4)) { AddTrack(); }

    void AddTrack() { tracks.emplace_back(m_sampleRate); }
    void Locate(double seconds) { m_position = ToSamples(seconds); }
    /// A block may hold the end of the loop and its start.
    void SetLoop(double start, double end)
    {
        m_loopStart = ToSamples(start);
        m_loopEnd = ToSamples(end);
    }

    /// `betweenTracks` happens once, after the first track has its block and before the others have theirs.
    void Play(
        double seconds, std::function<void()> betweenTracks = [] {})
    {
        Samples block(701); // Longer than what effects get at once.
        // Plays whole blocks until the time is reached, so even the shortest time plays one block
        // of 701 samples.
        for (std::int64_t played = 0; played < ToSamples(seconds); played += std::ssize(block))
        {
            // Only what the tracks are told is rounded. The sound still comes from the exact
            // position, so after one block a track hears sample 701 but is told 700.
            const std::int64_t start = rounds ? m_position / 2 * 2 : m_position;
            for (float& sample : block)
            {
                sample = m_drums[static_cast<std::size_t>(m_position) % m_drums.size()];
                // The jump can come in the middle of a block, and the tracks are told only where
                // the block started.
                if (++m_position == m_loopEnd)
                    m_position = m_loopStart;
            }
            for (std::size_t i = 0; i < tracks.size(); ++i)
            {
                tracks[playsNewestFirst ? tracks.size() - 1 - i : i].Play(block, start);
                // The callback is swapped for an empty one before it runs, so it is called after
                // the very first track of the first block and not again.
                std::exchange(betweenTracks, [] {})();
            }
        }
    }
    /// The next block is the first behind the loop's end.
    void PlayUntilJump()
    {
        // Stops when a block has ended at an earlier position than it began, which means that it
        // held the jump. It needs a loop longer than a block: without one the position only grows
        // and this would not end.
        for (std::int64_t before = -1; m_position > before;)
        {
            before = m_position;
            Play(0.001); // One block.
        }
    }
    /// The song stands, but audio flows.
    void Stand(double seconds)
    {
        const Samples silence(701);
        // Leaves the song's position alone, so playing goes on later from where the song stood.
        for (std::int64_t played = 0; played < ToSamples(seconds); played += std::ssize(silence))
            for (Track& track : tracks)
                track.Play(silence, std::nullopt);
    }

    std::deque<Track> tracks;
    bool rounds = false; ///< The positions that it tells, to even ones.
    bool playsNewestFirst = false;

private:
    std::int64_t ToSamples(double seconds) const { return static_cast<std::int64_t>(seconds * m_sampleRate); }

    double m_sampleRate;
    Samples m_drums;
    std::int64_t m_position = 0;
    std::int64_t m_loopStart = 0;
    // Positions start at 0 and are counted up before they are compared, so -1 is never met and
    // there is no loop until one is set.
    std::int64_t m_loopEnd = -1;
};

/// In dB, of points above -80 dB.
double GetDifference(const ZyCurve& curve, const ZyCurve& other)
{
    double difference = 0;
    // Points that are quiet in both curves are left out, as their ratio says little and could be 0
    // / 0. If just one of the two is 0, the difference is infinite and the comparison fails, as it
    // should.
    for (std::size_t i = 0; i < curve.size(); ++i)
        if (std::max(curve[i], other[i]) > 1e-4f)
            difference = std::max(difference, std::abs(20 * std::log10(static_cast<double>(curve[i] / other[i]))));
    return difference;
}
} // namespace

TEST(LikeTracks, MeasureAlikeHoweverTheyCameToPlayTogether)
{
    const std::pair<const char*, void (*)(Host&)> cases[] = {
        {"made together",
         [](Host& host) {
             host.AddTrack();
             host.AddTrack();
             host.Locate(1.2345);
         }},
        {"added while the song plays",
         [](Host& host) {
             host.Play(0.6321);
             host.AddTrack();
             host.Play(0.0321);
             host.AddTrack();
         }},
        {"added while it stands",
         [](Host& host) {
             host.Stand(0.1);
             host.AddTrack();
             host.Stand(0.0321);
             host.AddTrack();
             host.Locate(0.7654);
         }},
        {"added in a loop",
         [](Host& host) {
             host.Locate(1.1111);
             host.SetLoop(1.1111, 1.9876);
             host.Play(1.4);
             host.AddTrack();
             host.Play(1.7);
             host.AddTrack();
         }},
        {"added just when the song jumps",
         [](Host& host) {
             host.Locate(1.1111);
             host.SetLoop(1.1111, 1.4562);
             host.Play(0.4);
             // One track joins right behind each jump, once with the older tracks served first and
             // once with the newest first, so that neither order may matter.
             for (const bool playsNewestFirst : {false, true})
             {
                 host.playsNewestFirst = playsNewestFirst;
                 host.PlayUntilJump();
                 host.AddTrack();
             }
         }},
        {"added while a host plays that rounds",
         [](Host& host) {
             host.rounds = true;
             for (int i = 0; i < 3; ++i)
             {
                 // The tracks join after 701 and 1402 samples but are told 700 and 1402. Some thus
                 // start with a rounding error and some without.
                 host.Play(0.001); // One block.
                 host.AddTrack();
             }
         }},
        {"after a pause that ended between them",
         [](Host& host) {
             host.AddTrack();
             host.AddTrack();
             host.Play(0.4321);
             host.tracks[0].GetTracks().SetPaused(true);
             host.Play(0.1);
             // The pause ends when the first track has already had its block, so that one misses a
             // block which the others measure.
             host.Play(0.1, [&] { host.tracks[0].GetTracks().SetPaused(false); });
         }},
    };
    for (const auto& [name, begin] : cases)
        for (const double sampleRate : {44'100.0, 192'000.0})
            for (const bool superResolution : {false, true})
            {
                SCOPED_TRACE(testing::Message() << name << ' ' << sampleRate << ' ' << superResolution);
                Host host(sampleRate);
                // Set before the case begins, so that the tracks added in it are measured with
                // this resolution from their start.
                host.tracks[0].GetTracks().SetSuperResolution(superResolution);
                begin(host);
                host.Play(3.1); // Longer than the short-term loudness looks back.
                // Integrated loudness forgets nothing by itself. Without a common new start, the
                // tracks that were added late would differ for good.
                for (const Track& track : host.tracks)
                    track.GetMeasured().ResetLoudness(false);
                host.Play(0.6);
                for (int picture = 0; picture < 30; ++picture)
                {
                    // A fraction of a step more each time, so that the pictures are taken at
                    // changing points between two spectra.
                    host.Play(0.0432);
                    for (const Track& track : host.tracks)
                    {
                        ASSERT_LT(GetDifference(track.GetCurve(), host.tracks[0].GetCurve()), 0.01) << picture;
                        for (std::size_t i = 0; i < 3; ++i)
                            ASSERT_NEAR(track.GetLoudness()[i], host.tracks[0].GetLoudness()[i], 0.01) << picture;
                    }
                }
            }
}

TEST(LikeTracks, MeasureAlikeFromTheFirstBeatOn)
{
    Host host(48'000);
    // The tracks start at odd times while the song stands, so their measurements are out of step
    // with each other until the song gives them a common time.
    host.Stand(0.1234);
    host.AddTrack();
    host.Stand(0.0321);
    host.AddTrack();
    for (const double start : {0.0, 0.7654})
    {
        host.Stand(0.5);
        for (const Track& track : host.tracks)
            track.GetMeasured().ResetLoudness(false);
        host.Locate(start);
        // Far shorter than the short-term loudness looks back, so a difference from the time
        // before the start would still be in it. That makes this stricter than the cases above,
        // which play for seconds before they compare.
        host.Play(0.7);
        for (const Track& track : host.tracks)
        {
            EXPECT_LT(GetDifference(track.GetCurve(), host.tracks[0].GetCurve()), 0.01) << start;
            for (std::size_t i = 0; i < 3; ++i)
                EXPECT_NEAR(track.GetLoudness()[i], host.tracks[0].GetLoudness()[i], 0.01) << start << ' ' << i;
        }
    }
}

/// As in Ardour, where another plug-in has latency.
TEST(LikeTracks, MeasureAlikeWhereOneHearsEarlierThatTheSongPlays)
{
    constexpr std::size_t blockSize = 512;
    const Samples silence(blockSize), drums = MakeDrums(48'000, 4);
    Track early(48'000), other(48'000);
    // Four silent blocks, from -2048 to -512, which one track gets as playing and the other as
    // standing. The cast is needed because blockSize is unsigned, and a negative start could not
    // be formed from it.
    for (std::int64_t position = -4 * std::int64_t{blockSize}; position < 0; position += blockSize)
    {
        early.Play(silence, position);
        other.Play(silence, std::nullopt);
    }
    for (std::size_t position = 0; position + blockSize <= drums.size(); position += blockSize)
    {
        const Samples block(&drums[position], &drums[position] + blockSize);
        early.Play(block, position);
        other.Play(block, position);
        // Compared after every block from the very first, so the tracks have no time to grow
        // alike.
        for (std::size_t i = 0; i < 3; ++i)
            ASSERT_NEAR(early.GetLoudness()[i], other.GetLoudness()[i], 0.01) << position << ' ' << i;
    }
}

TEST(LikeTracks, AreShownAlikeWhileTheHostIsBetweenThem)
{
    for (const bool superResolution : {false, true})
    {
        Host host(48'000);
        host.tracks[0].GetTracks().SetSuperResolution(superResolution);
        host.AddTrack();
        host.AddTrack();
        host.Play(1.5);
        int timesApart = 0;
        const auto compare = [&] {
            std::vector<ZyNewestSpectrum*> spectra;
            for (const Track& track : host.tracks)
                spectra.push_back(&track.GetMeasured().GetSpectrum());
            // Counts how often the tracks really differ by more than 1 dB before they are matched.
            // The check at the end needs this, since Match would prove nothing on spectra that
            // were equal anyway.
            timesApart += GetDifference(spectra[0]->GetCurve(0), spectra[1]->GetCurve(0)) > 1;
            // The first track is one block ahead here. Match has to bring all spectra to the same
            // moment, after which the curves may differ by no more than rounding.
            ZyNewestSpectrum::Match(spectra);
            const ZyCurve first = spectra[0]->GetCurve(0);
            for (ZyNewestSpectrum* const other : spectra)
                EXPECT_LT(GetDifference(first, other->GetCurve(0)), 0.01) << superResolution;
        };
        for (int picture = 0; picture < 50; ++picture)
            host.Play(0.0432, compare);
        EXPECT_GT(timesApart, 10) << "most blocks hold the end of a step";
    }
}

TEST(LikeTracks, NoSongTimeStopsTheMeasurement)
{
    constexpr std::size_t blockSize = 64;
    const Samples drums = MakeDrums(48'000, 4);
    ZyMeasuredTrack steady;
    steady.Initialize(48'000, 1);
    // The measure for all hosts below: the same drums in a single call and without any song
    // position.
    steady.Process(std::array{drums.data()}, drums.size());
    const double loudness = ZyLoudness::ToLUFS(steady.GetIntegratedLoudness().GetPower());
    // Each function turns the time that has really passed into the position the host tells.
    // Counting in starts at -100'000 and passes zero after about two seconds. Rounding adds 0, 1
    // or 2 samples in turn, block by block. The short loop comes round every ten blocks, and the
    // last host claims to play but stays at 77.
    const std::pair<const char*, std::int64_t (*)(std::int64_t)> hosts[] = {
        {"counts in", [](std::int64_t time) { return time - 100'000; }},
        {"runs backwards", [](std::int64_t time) { return -time; }},
        {"rounds", [](std::int64_t time) { return time + time / 64 % 3; }},
        {"has another sample rate", [](std::int64_t time) { return time * 441 / 480; }},
        {"loops over less than a step", [](std::int64_t time) { return 100 + time % 640; }},
        {"jumps about", [](std::int64_t time) { return time * 7919 % 1'000'003; }},
        {"stands", [](std::int64_t) { return std::int64_t{77}; }},
    };
    for (const auto& [name, getPosition] : hosts)
        for (const bool superResolution : {false, true})
        {
            ZyMeasuredTrack track;
            track.Configure({.superResolution = superResolution});
            track.Initialize(48'000, 1);
            std::uint64_t newest = 0;
            int pictures = 0;
            for (std::size_t time = 0; time < drums.size(); time += blockSize)
            {
                track.Process(std::array{&drums[time]}, blockSize,
                              {getPosition(static_cast<std::int64_t>(time)), true});
                pictures += std::exchange(newest, track.GetSpectrum().GetNumber()) != newest;
            }
            EXPECT_GT(pictures, 4 * 20) << name << superResolution << ": no editor shall wait for any";
            // A steady song gives 40 hops in these four seconds. Positions that make no sense may
            // cost some of them, but not much more than half.
            EXPECT_GE(track.GetLoudness().hops.GetCount(), 19u) << name;
            EXPECT_NEAR(ZyLoudness::ToLUFS(track.GetIntegratedLoudness().GetPower()), loudness, 1) << name;
        }
}

TEST(LikeTracks, SongTimeThatRunsALittleFastTakesNoHop)
{
    const Samples drums = MakeDrums(48'000, 4);
    constexpr std::size_t blockSize = 64;
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    // One sample too many in 10'000, which adds up to 19 by the end. So small a drift must not be
    // taken for a jump that breaks off a hop, and all 40 have to come.
    for (std::size_t time = 0; time < drums.size(); time += blockSize)
        track.Process(std::array{&drums[time]}, blockSize, {static_cast<std::int64_t>(time + time / 10'000), true});
    EXPECT_EQ(track.GetLoudness().hops.GetCount(), 40u);
}

TEST(LikeTracks, VarispeedTakesNoHops)
{
    const Samples drums = MakeDrums(48'000, 4);
    for (const std::size_t blockSize : {32u, 64u, 1024u})
        for (const double speed : {0.5, 0.95, 1.05, 1.1, 2.0})
        {
            ZyMeasuredTrack track;
            track.Initialize(48'000, 1);
            for (std::size_t time = 0; time + blockSize <= drums.size(); time += blockSize)
                track.Process(std::array{&drums[time]}, blockSize,
                              {static_cast<std::int64_t>(speed * static_cast<double>(time)), true});
            // Hops follow the sound and not the song: at half speed the song gets only two seconds
            // further, yet there are as many hops as at full speed. With blocks of 1024 the last
            // half block is left out, which makes 39 full hops, and one more or less is allowed.
            EXPECT_NEAR(static_cast<double>(track.GetLoudness().hops.GetCount()), 39, 1) << blockSize << ' ' << speed;
        }
}

/// As where a host follows timecode.
TEST(LikeTracks, VarispeedTakesFewHopsWhereAHostPlaysSomeTracksAheadInBursts)
{
    constexpr std::int64_t end = 480'000;
    for (const std::int64_t blockSize : {64, 256, 512})
        for (const double speed : {0.982, 0.991, 0.9995, 1.005, 1.02})
        {
            const std::vector<float> samples(static_cast<std::size_t>(blockSize), 0.1f);
            // Both tracks share one clock, so the track that runs ahead can disturb the one that
            // plays live, and the other way round.
            const auto song = std::make_shared<ZySongClock>();
            ZyMeasuredTrack live(0, song), ahead(1, song);
            std::int64_t livePlayed = 0, aheadPlayed = 0;
            const auto play = [&](ZyMeasuredTrack& track, std::int64_t& played) {
                // The position depends only on how much this track has played. Both are told the
                // same for the same sound, just at different times.
                const auto position = static_cast<std::int64_t>(speed * static_cast<double>(played));
                track.Process(std::array{samples.data()}, samples.size(), {position, true});
                played += blockSize;
            };
            for (ZyMeasuredTrack* const track : {&live, &ahead})
                track->Initialize(48'000, 1);
            while (livePlayed < end)
            {
                play(live, livePlayed);
                // When the lead falls below 4'800 samples, the track ahead plays at once until it
                // leads by 9'600. Between the bursts it gets nothing, while the live track goes on
                // block by block.
                if (aheadPlayed < livePlayed + 4'800)
                    while (aheadPlayed < livePlayed + 9'600)
                        play(ahead, aheadPlayed);
            }
            for (const ZyMeasuredTrack* const track : {&live, &ahead})
                EXPECT_GE(track->GetLoudness().hops.GetCount(), 85u) << "of 100, at " << speed << " in " << blockSize;
        }
}
