#include "analyzer/ZyTrackClock.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <random>
#include <set>
#include <tuple>
#include <vector>

namespace
{
constexpr std::int64_t endless = 1'000'000'000;

struct Track
{
    ZyTrackClock clock;
    std::int64_t lead = 0;  ///< Ardour plays some tracks earlier than others.
    std::int64_t shift = 0; ///< Of its count, against the samples that the song has played.
    int leaps = 0;
    bool isLeftOut = false;  ///< By its host, without a word.
    bool isBypassed = false; ///< The plug-in knows.
};

/// Plays a loop, in blocks that go to the tracks in any order.
class Host
{
public:
    explicit Host(std::int64_t blockSize, std::int64_t loopLength = endless, double speed = 1,
                  double sampleRate = 48'000)
        : m_blockSize(blockSize), m_loopLength(loopLength), m_speed(speed), m_sampleRate(sampleRate)
    {}

    void AddTrack(std::int64_t lead = 0) { tracks.push_back({ZyTrackClock(m_song), lead}); }
    /// The song goes on there, and loops from there on.
    void Locate(std::int64_t position, std::int64_t loopLength = endless)
    {
        m_loopStart = position;
        m_loopLength = loopLength;
        m_locatedAt = m_played;
    }
    std::int64_t GetPosition() const { return GetPositionAt(m_played); }
    void Play(std::int64_t samples)
    {
        std::vector<Track*> order;
        for (Track& track : tracks)
            if (!track.isLeftOut)
                order.push_back(&track);
        for (const std::int64_t end = m_played + samples; m_played < end; m_played += m_blockSize)
        {
            std::ranges::shuffle(order, m_random);
            for (Track* const track : order)
                PlayBlock(*track);
        }
    }
    std::set<std::int64_t> GetShifts() const
    {
        std::set<std::int64_t> shifts;
        for (const Track& track : tracks)
            shifts.insert(track.shift);
        return shifts;
    }

    std::vector<Track> tracks;
    bool isPlaying = true;

private:
    std::int64_t GetPositionAt(std::int64_t played) const
    {
        return m_loopStart +
               static_cast<std::int64_t>(static_cast<double>(played - m_locatedAt) * m_speed) % m_loopLength;
    }
    void PlayBlock(Track& track)
    {
        if (track.isBypassed)
            return track.clock.Interrupt();
        const std::int64_t played = m_played + track.lead;
        const auto position = isPlaying ? std::optional(GetPositionAt(played)) : std::nullopt;
        const std::int64_t count =
            track.clock.Pass({position, isPlaying}, static_cast<std::size_t>(m_blockSize), m_sampleRate);
        const std::int64_t shift = count - played;
        track.leaps += std::abs(shift - std::exchange(track.shift, shift)) > 4; // Else it corrects a rounding.
    }

    std::shared_ptr<ZySongClock> m_song = std::make_shared<ZySongClock>();
    std::minstd_rand m_random;
    std::int64_t m_blockSize;
    std::int64_t m_loopStart = 7'777;
    std::int64_t m_loopLength;
    double m_speed;
    double m_sampleRate;
    std::int64_t m_played = 0;
    std::int64_t m_locatedAt = 0;
};

/// A song to which its user does anything, in any order.
class RandomSong
{
public:
    explicit RandomSong(unsigned seed) : m_random(seed), m_host(64 << Pick(6))
    {
        m_host.Locate(Pick(10'000'000));
        for (int i = 0; i < 3; ++i)
            m_host.AddTrack();
        m_host.Play(24'000);
        for (int steps = 1 + Pick(4); steps > 0; --steps)
        {
            DoAnything();
            m_host.Play(Pick(96'000));
        }
    }

    bool AgreesAfter(std::int64_t samples)
    {
        m_host.Play(samples);
        return m_host.GetShifts().size() == 1;
    }

private:
    int Pick(int count) { return static_cast<int>(m_random() % static_cast<unsigned>(count)); }

    void DoAnything()
    {
        Track& track = m_host.tracks[static_cast<std::size_t>(Pick(static_cast<int>(m_host.tracks.size())))];
        switch (Pick(9))
        {
        case 0:
            return m_host.Locate(Pick(10'000'000));
        case 1:
            return m_host.Locate(m_host.GetPosition(), 14'400 + Pick(144'000));
        case 2:
            return m_host.Locate(m_host.GetPosition());
        case 3:
            return m_host.AddTrack();
        case 4:
            m_host.isPlaying = false;
            m_host.Play(Pick(24'000));
            m_host.isPlaying = true;
            return;
        case 5:
            track.isBypassed = true;
            m_host.Play(Pick(48'000));
            track.isBypassed = false;
            return;
        case 6:
            track.isLeftOut = true;
            m_host.Play(Pick(2) ? 1 : Pick(144'000));
            if (Pick(2))
                m_host.Locate(Pick(10'000'000));
            m_host.Play(1);
            track.isLeftOut = false;
            return;
        case 7: // Another plug-in before it gets latency, or loses it.
            track.lead = track.lead ? 0 : 64 << Pick(7);
            return;
        case 8: // Ardour tells another position meanwhile.
            track.lead += 64 << Pick(7);
            m_host.Play(1);
            track.lead = 0;
            return;
        }
    }

    std::mt19937 m_random;
    Host m_host;
};
} // namespace

TEST(TrackClock, TracksAgreeWhereverInALoopTheyAreAdded)
{
    // A beat at 174 a minute, where other plug-ins have latency, and one at 133 where hosts play ahead.
    for (const std::int64_t scale : {1, 4}) // 48 and 192 kHz
        for (const auto& [loopLength, lead] : {std::pair{16'552, 0}, {16'552, 2048}, {21'654, 9216}})
            for (const std::int64_t blockSize : {256, 1024})
                for (std::int64_t place = 0; place < loopLength; place += blockSize)
                    for (const bool isNewestAhead : {false, true})
                    {
                        Host host(scale * blockSize, scale * loopLength, 1, 48'000.0 * static_cast<double>(scale));
                        host.AddTrack(isNewestAhead ? 0 : scale * lead);
                        host.AddTrack();
                        host.Play(scale * (3 * loopLength + place));
                        host.AddTrack(isNewestAhead ? scale * lead : 0);
                        host.Play(scale * blockSize);
                        host.AddTrack();
                        host.Play(scale * 4 * loopLength);
                        EXPECT_EQ(host.GetShifts().size(), 1u)
                            << scale << ' ' << loopLength << ' ' << blockSize << ' ' << place;
                        for (const std::size_t other : {0, 1})
                            EXPECT_EQ(host.tracks[other].leaps, 1) << "it began to play, and went on";
                    }
}

TEST(TrackClock, ATrackThatWasLeftOutMeetsTheOthersAgain)
{
    for (const std::int64_t loopLength : {endless, std::int64_t{90'000}})
    {
        Host host(512, loopLength);
        host.AddTrack();
        host.AddTrack();
        host.Play(100'000);
        host.tracks[1].isLeftOut = true;
        host.Play(200'000);
        host.tracks[1].isLeftOut = false;
        host.Play(50'000);
        host.AddTrack();
        host.Play(200'000);
        EXPECT_EQ(host.GetShifts().size(), 1u) << loopLength;
        EXPECT_EQ(host.tracks[0].leaps, 1) << "it began to play, and went on";
    }
}

TEST(TrackClock, TracksAgreeTwoSecondsAfterAnythingThatHasPartedThem)
{
    int apart = 0;
    for (unsigned seed = 0; seed < 20'000; ++seed)
        apart += !RandomSong(seed).AgreesAfter(96'000);
    EXPECT_LE(apart, 2);
}

TEST(TrackClock, OnlyTheTrackLeapsWhoseLatencyChanges)
{
    for (const std::int64_t latency : {64, 1024})
    {
        Host host(512);
        for (int i = 0; i < 4; ++i)
            host.AddTrack();
        host.Play(100'000);
        for (const std::int64_t lead : {-latency, latency}) // As Ardour tells it.
        {
            host.tracks[1].lead = lead;
            host.Play(1'000);
        }
        EXPECT_EQ(host.GetShifts().size(), 1u) << latency;
        for (const std::size_t other : {0, 2, 3})
            EXPECT_EQ(host.tracks[other].leaps, 1) << "it began to play, and went on";
    }
}

TEST(TrackClock, PositionsThatRunUnlikeTheAudioStopNoCount)
{
    for (const double speed : {0.5, 0.9, 0.9999, 1.0001, 1.1})
    {
        Host host(512, 40'000, speed);
        host.AddTrack();
        host.AddTrack();
        host.Play(100'000);
        host.AddTrack(2048);
        host.Play(100'000);
        for (Track& track : host.tracks)
            track.leaps = 0;
        host.Play(1'000'000);
        for (const Track& track : host.tracks)
            EXPECT_EQ(track.leaps, 0) << speed;
    }
}

TEST(TrackClock, ATrackAddedWhilePositionsDriftMovesNoOther)
{
    Host host(512, endless, 1.001);
    host.AddTrack(4096);
    host.Play(150'000);
    host.AddTrack();
    host.Play(100'000);
    EXPECT_EQ(host.tracks[0].leaps, 1) << "it began to play, and went on";
}

/// As where a host has two projects open.
TEST(TrackClock, ASongThatLoopsMoreSlowlyHardlyDisturbsAnother)
{
    for (const auto& [speed, loopLength, loopStart] : {std::tuple{0.8, 112'000, 150'000}, {0.9, 90'000, 100'000}})
    {
        const auto song = std::make_shared<ZySongClock>();
        ZyTrackClock steady(song), slow(song);
        int leaps = 0;
        for (std::int64_t played = 0, expected = 0; played < 960'000; played += 512)
        {
            const std::int64_t count = steady.Pass({played, true}, 512, 48'000);
            leaps += std::abs(count - expected) > 8; // Else it corrects a rounding.
            expected = count + 512;
            const auto slowly = static_cast<std::int64_t>(speed * static_cast<double>(played));
            slow.Pass({loopStart + slowly % loopLength, true}, 512, 48'000);
        }
        EXPECT_LE(leaps, 5) << speed;
    }
}

/// As where a host counts beats, and another plug-in has latency.
TEST(TrackClock, RoundedPositionsDisturbNoShortLoop)
{
    const auto song = std::make_shared<ZySongClock>();
    ZyTrackClock late(song), early(song);
    for (std::int64_t played = 0; played < 960'000; played += 256)
    {
        const auto pass = [&](ZyTrackClock& clock, std::int64_t lead) {
            const std::int64_t place = (played + lead) % 18'000; // A beat at 160 a minute.
            return clock.Pass({100'000 + place - (place / 256 % 3 == 0), true}, 256, 48'000) - lead;
        };
        const std::int64_t count = pass(late, 0);
        EXPECT_NEAR(static_cast<double>(pass(early, 8192) - count), 0, 8) << played;
    }
}

TEST(TrackClock, EachPlaybackCountsTheSame)
{
    const auto song = std::make_shared<ZySongClock>();
    ZyTrackClock first(song), second(song);
    for (int playback = 0; playback < 2; ++playback)
    {
        for (std::int64_t played = 0; played < 100'000; played += 1000)
            for (ZyTrackClock* const clock : {&first, &second})
                EXPECT_EQ(clock->Pass({5'000 + played % 30'000, true}, 1000, 48'000), 5'000 + played) << playback;
        for (ZyTrackClock* const clock : {&first, &second})
            clock->Pass({}, 1000, 48'000);
    }
}
