#include "plugin/ZyMIDIProcessor.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace
{
/// Writes down what reaches it.
class Recorder : public ZyMIDIProcessor
{
public:
    void ProcessNote(const ZyMIDINoteEvent& event) override
    {
        notes.push_back(event);
        ZyMIDIProcessor::ProcessNote(event);
    }
    void ProcessVolume(ZyMIDITime, int, double value) override { volumes.push_back(value); }
    void ProcessPitchBend(ZyMIDITime, int, double value) override { bends.push_back(value); }
    void ProcessAftertouch(ZyMIDITime, int channel, int note, double value) override
    {
        aftertouch = {static_cast<double>(channel), static_cast<double>(note), value};
    }
    bool Send(std::initializer_list<std::uint8_t> bytes, int offset = 0)
    {
        return ProcessMIDIEvent(offset, std::vector<std::uint8_t>(bytes));
    }

    std::vector<ZyMIDINoteEvent> notes;
    std::vector<double> volumes;
    std::vector<double> bends;
    std::vector<double> aftertouch;
};
} // namespace

TEST(MIDIProcessor, DecodesMessages)
{
    Recorder midi;
    EXPECT_TRUE(midi.Send({0x93, 60, 127}));
    ASSERT_EQ(midi.notes.size(), 1u);
    EXPECT_EQ(midi.notes[0].channel, 3);
    EXPECT_DOUBLE_EQ(midi.notes[0].velocity, 126 / 127.0);
    EXPECT_TRUE(midi.Send({0x93, 60, 0}));
    EXPECT_FALSE(midi.notes[1].on);
    midi.Send({0xE0, 0, 0});
    midi.Send({0xE0, 127, 127});
    EXPECT_THAT(midi.bends, ElementsAre(-1, 1));
    EXPECT_TRUE(midi.Send({0xD2, 100}));
    EXPECT_THAT(midi.aftertouch, ElementsAre(2, 255, 100 / 127.0));
}

TEST(MIDIProcessor, RefusesCutAndUnknownMessages)
{
    Recorder midi;
    for (const auto& bytes :
         std::vector<std::vector<std::uint8_t>>{{}, {0x3C, 1, 2}, {0xF8}, {0x90, 60}, {0xB0}, {0xD0}})
        EXPECT_FALSE(midi.ProcessMIDIEvent(0, bytes));
    EXPECT_TRUE(midi.notes.empty());
}

TEST(MIDIProcessor, TimeFollowsTheTransport)
{
    class Rate : public Recorder
    {
        double GetSampleRate() const override { return 48000; }
    } midi;
    midi.GetTransport().songPosition = 8;
    midi.Send({0x90, 60, 100}, 24001);
    EXPECT_EQ(midi.notes.at(0).time.offset, 24000);
    EXPECT_DOUBLE_EQ(midi.notes[0].time.position, 9);
}

TEST(MIDIProcessor, PedalHoldsTheNotesOfItsChannelOnly)
{
    Recorder midi;
    midi.Send({0xB0, 64, 127});
    midi.Send({0x90, 60, 100});
    midi.Send({0x91, 60, 100});
    midi.Send({0x80, 60, 0});
    midi.Send({0x80, 60, 0});
    midi.Send({0x81, 60, 0});
    ASSERT_EQ(midi.notes.size(), 4u) << "a second release of one note is dropped";
    EXPECT_TRUE(midi.notes[2].sustain);
    EXPECT_EQ(midi.notes[2].noteCount, 1);
    EXPECT_FALSE(midi.notes[3].sustain);

    midi.Send({0xB1, 64, 0});
    EXPECT_EQ(midi.notes.size(), 4u);
    midi.Send({0xB0, 64, 0});
    ASSERT_EQ(midi.notes.size(), 5u);
    EXPECT_EQ(midi.notes[4].noteCount, 0);
    EXPECT_EQ(midi.notes[4].channelCount, 0);
}

TEST(MIDIProcessor, AllNotesOffReleasesEveryHeldNote)
{
    Recorder midi;
    for (int i = 0; i < 3; ++i)
        midi.Send({0x95, 60, 100});
    midi.Send({0xB0, 123, 0});
    ASSERT_EQ(midi.notes.size(), 6u);
    EXPECT_EQ(midi.notes[5].channelCount, 0);
    midi.Send({0x85, 60, 0});
    EXPECT_EQ(midi.notes.size(), 6u);
}

TEST(MIDIProcessor, ListenersHearTheirChannels)
{
    Recorder midi;
    Recorder listener;
    midi.AddListener(listener, 1);
    midi.Send({0x90, 60, 100});
    midi.Send({0x91, 61, 100});
    midi.Send({0xB0, 7, 127});
    midi.Send({0xB1, 7, 0});
    EXPECT_EQ(listener.notes.size(), 1u);
    EXPECT_THAT(listener.volumes, ElementsAre(1));

    listener.SetListening(false);
    midi.Send({0xB0, 7, 0});
    EXPECT_THAT(listener.volumes, ElementsAre(1));
}

TEST(MIDIProcessor, RemembersVolumePanAndBend)
{
    ZyMIDIProcessor midi;
    EXPECT_EQ(midi.GetVolume(), 0.5);
    for (const std::array<std::uint8_t, 3> bytes :
         {std::array<std::uint8_t, 3>{0xB3, 7, 127}, {0xB0, 10, 0}, {0xE5, 127, 127}})
        midi.ProcessMIDIEvent(0, bytes);
    EXPECT_EQ(midi.GetVolume(), 1);
    EXPECT_EQ(midi.GetPan(), -1);
    EXPECT_EQ(midi.GetPitchBend(), 1);
}

TEST(Transport, BarsJumpsAndCycles)
{
    ZyTransport transport;
    for (const auto& [told, start] : {std::pair{3.5, 3.5},
                                      {1.2499, 1.25},
                                      {13.50004, 13.5},
                                      {5 / 32.0, 5 / 32.0},
                                      {1.33333, 4 / 3.0},
                                      {-4.0001, -4.0},
                                      {3.9999, 4.0}})
    {
        transport.SetBarStart(told); // In 4/4, after bars of any kind.
        EXPECT_EQ(transport.barStart, start);
    }
    for (const auto& [position, start] : {std::pair{3.9, 4}, {7.9, 4}, {8.0, 8}, {17.0, 16}})
        EXPECT_EQ(transport.GetBarStartAt(position), start) << position;

    transport.songPosition = 13;
    transport.SetPlaying(true);
    EXPECT_TRUE(transport.HasJumped());
    EXPECT_TRUE(transport.IsPlaying()) << "the first block has its place in the song like any other";
    EXPECT_TRUE(transport.HasPlayingChanged());
    transport.songPosition = 13.1;
    transport.SetPlaying(true);
    EXPECT_FALSE(transport.HasJumped());
    EXPECT_FALSE(transport.HasPlayingChanged());

    transport.SetCycle(4, 8);
    EXPECT_EQ(transport.cycleEnd, 8);
    transport.SetCycle(8, 8);
    EXPECT_EQ(transport.cycleStart, -1);
}
