#include "core/ZyException.h"
#include "samples/ZySampleFiles.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdlib>
#include <fstream>
#include <gmock/gmock.h>
#include <numbers>
#include <sys/stat.h>

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using Bytes = std::string;

Bytes Little(std::int64_t number, int size = 4)
{
    Bytes bytes;
    for (int i = 0; i < size; ++i)
        bytes += static_cast<char>(number >> 8 * i);
    return bytes;
}

Bytes Big(std::int64_t number, int size = 4)
{
    const Bytes little = Little(number, size);
    return {little.rbegin(), little.rend()};
}

Bytes Float(float number) { return Little(std::bit_cast<std::uint32_t>(number)); }
Bytes Pad(const Bytes& body) { return body + Bytes(body.size() % 2, '\0'); }
Bytes Chunk(const Bytes& name, const Bytes& body) { return name + Little(std::ssize(body)) + Pad(body); }
Bytes Riff(const Bytes& chunks) { return Chunk("RIFF", "WAVE" + chunks); }

Bytes FormatBody(int tag, int channels, int bits, int rate = 44100)
{
    const int frameSize = channels * bits / 8;
    return Little(tag, 2) + Little(channels, 2) + Little(rate) + Little(rate * frameSize) + Little(frameSize, 2) +
           Little(bits, 2);
}

Bytes Wave(int tag, int channels, int bits, const Bytes& data)
{
    return Riff(Chunk("fmt ", FormatBody(tag, channels, bits)) + Chunk("data", data));
}

/// Depths between whole bytes need this header.
Bytes ExtensibleWave(int channels, int bits, const Bytes& data)
{
    const Bytes integerType = Little(1) + Big(0x1000) + Big(0x800000AA) + Big(0x389B71);
    const Bytes extension = Little(22, 2) + Little(bits, 2) + Little(0) + integerType;
    return Riff(Chunk("fmt ", FormatBody(0xFFFE, channels, (bits + 7) / 8 * 8) + extension) + Chunk("data", data));
}

Bytes Aiff(const Bytes& chunks) { return "FORM" + Big(0) + "AIFF" + chunks; }
Bytes Sound(const Bytes& data, int offset = 0)
{
    return "SSND" + Big(8 + std::ssize(data)) + Big(offset) + Big(0) + data;
}

Bytes Common(int channels, int bits, const Bytes& rate = Big(0x400EAC44))
{
    return "COMM" + Big(18) + Big(channels, 2) + Big(0) + Big(bits, 2) + rate + Bytes(10 - rate.size(), '\0');
}

Bytes Kvt(int channels, int length, float scale, const Bytes& data)
{
    return "KVT1" + Bytes(32, '\0') + Little(44100) + Little(channels) + Little(length) + Float(scale) +
           Bytes(8, '\0') + data;
}

/// Packs with a packet of audio and one of video each, which holds what looks like the start of audio.
Bytes SystemStream(const Bytes& audio, const Bytes& packHeader, const Bytes& packetHeader)
{
    const auto packet = [](int code, const Bytes& body) { return Big(code) + Big(std::ssize(body), 2) + body; };
    Bytes stream;
    for (std::size_t start = 0; start < audio.size(); start += 1000)
        stream += Big(0x1BA) + packHeader + packet(0x1E0, packet(0x1C0, "\x0Fvideo")) +
                  packet(0x1C0, packetHeader + audio.substr(start, 1000));
    return stream + Big(0x1B9);
}

/// Another tone in each channel.
double GetSignal(int channel, std::size_t index)
{
    return 0.8 * std::sin(2 * std::numbers::pi * (300 + 170 * channel) * static_cast<double>(index) / 44100);
}

Bytes GetSignalBytes(int channel, std::size_t index, int bits = 32)
{
    const int size = (bits + 7) / 8;
    return Little(std::llround(std::ldexp(GetSignal(channel, index), bits - 1)) << (8 * size - bits), size);
}

void ExpectSignal(const ZySampleBuffer& buffer, int channels, std::size_t length, double tolerance,
                  std::size_t margin = 0)
{
    ASSERT_EQ(buffer.GetChannelCount(), channels);
    ASSERT_EQ(buffer.GetLength(), length);
    EXPECT_EQ(buffer.GetSampleRate(), 44100);
    for (int channel = 0; channel < channels; ++channel)
        for (std::size_t i = margin; i < length - margin; ++i)
            ASSERT_NEAR(buffer.GetChannel(channel)[i], GetSignal(channel, i), tolerance) << channel << ", " << i;
}

class SampleFiles : public testing::Test
{
protected:
    std::string GetPath(const std::string& name) const { return m_folder.GetPath() / name; }
    void Write(const std::string& name, const Bytes& bytes) const { std::ofstream(GetPath(name)) << bytes; }
    ZySampleBuffer Load(const std::string& name) const { return ZyLoadAudioFile(GetPath(name)); }

    Bytes Read(const std::string& name) const { return ReadFile(GetPath(name)); }

    ZySampleBuffer Load(const std::string& name, const Bytes& bytes) const
    {
        Write(name, bytes);
        return Load(name);
    }

    std::vector<float> LoadValues(const std::string& name, const Bytes& bytes) const
    {
        const ZySampleBuffer buffer = Load(name, bytes);
        return {buffer.GetChannel(0).begin(), buffer.GetChannel(0).end()};
    }

    std::string GetError(const std::string& name) const
    {
        return GetFailure([&] { Load(name); });
    }

    void Execute(const std::string& command) const
    {
        ASSERT_EQ(std::system(("cd " + m_folder.GetPath().string() + " && " + command).c_str()), 0) << command;
    }

    /// As "signal.wav".
    void WriteSignal(int channels, std::size_t length, int bits = 32) const
    {
        Bytes data;
        for (std::size_t i = 0; i < length; ++i)
            for (int channel = 0; channel < channels; ++channel)
                data += GetSignalBytes(channel, i, bits);
        Write("signal.wav", bits % 8 ? ExtensibleWave(channels, bits, data) : Wave(1, channels, bits, data));
    }

private:
    TemporaryFolder m_folder;
};

/// Rounding, the scale and the zero of 8-bit WAV files differ from the writers' by up to a step each.
double GetTolerance(int bits) { return std::max(std::ldexp(2.5, 1 - bits), 3e-7); }
} // namespace

TEST_F(SampleFiles, UncompressedSignalComesBackAtEveryDepthAndChannelCount)
{
    for (int channels = 1; channels <= 8; ++channels)
    {
        WriteSignal(channels, 501);
        for (const int bits : {8, 16, 24, 32})
        {
            SCOPED_TRACE(bits);
            const std::string sox = "sox -V1 -D signal.wav -b " + std::to_string(bits);
            Execute(sox + " -t wavpcm a.wav && " + sox + " a.aiff");
            ExpectSignal(Load("a.wav"), channels, 501, GetTolerance(bits));
            ExpectSignal(Load("a.aiff"), channels, 501, GetTolerance(bits));
        }
        Execute("sox -V1 signal.wav -e float -b 32 -t wavpcm a.wav");
        ExpectSignal(Load("a.wav"), channels, 501, GetTolerance(32));

        Bytes planar;
        for (int i = 0; i < channels * 501; ++i)
            planar += GetSignalBytes(i / 501, static_cast<std::size_t>(i % 501));
        ExpectSignal(Load("a.kvt", Kvt(channels, 501, 1, planar + "rest")), channels, 501, GetTolerance(32));
    }
}

TEST_F(SampleFiles, FlacComesBackAtEveryDepthAndChannelCount)
{
    for (int channels = 1; channels <= 8; ++channels)
        for (const int bits : {8, 12, 16, 20, 24, 32})
        {
            SCOPED_TRACE(bits);
            WriteSignal(channels, 5000, bits == 8 ? 16 : bits);
            Execute(bits == 8 ? "sox -V1 -D signal.wav -b 8 a.flac"
                              : "flac --totally-silent -f --lax --channel-map=none signal.wav -o a.flac");
            const ZySampleBuffer buffer = Load("a.flac");
            ExpectSignal(buffer, channels, 5000, GetTolerance(bits));
            EXPECT_EQ(buffer.source.bits, bits);
        }
}

TEST_F(SampleFiles, Mp3ComesBackFromEveryWrapping)
{
    for (const int channels : {1, 2})
    {
        WriteSignal(channels, 20000, 16);
        Execute(
            "lame --quiet -b 256 signal.wav a.mp3 && lame --quiet -b 256 --add-id3v2 --tt Title signal.wav tags.mp3");
        const ZySampleBuffer bare = Load("a.mp3");
        ExpectSignal(bare, channels, 20000, 0.02, 1000);

        const Bytes mp3 = Read("a.mp3");
        const std::pair<const char*, Bytes> wrapped[] = {
            {"tags", Read("tags.mp3")},
            {"a tag that looks like frames", "ID3\3\0\0\0\0\2\1"s + mp3.substr(0, 257) + mp3},
            {"two tags", "ID3\3\0\0\0\0\0\1x"s + "ID3\3\0\0\0\0\x10\0"s + Bytes(2048, 'x') + mp3},
            {"zeros before", Bytes(1024, '\0') + mp3},
            {"junk behind", mp3 + Bytes(5000, 'x')},
            {"INFO", "INFO" + Big(3) + "abc" + mp3},
            {"RIFF", Riff(Chunk("odd ", "abc") + Chunk("data", mp3) + Chunk("more", mp3))},
            {"RIFF without pad", Riff("odd " + Little(3) + "abc" + Chunk("data", mp3))},
            {"MPEG-1", SystemStream(mp3, "\x21\0\1\0\1\x80\1\1"s, "\xFF\xFF\x40\x20\x21\0\1\0\1"s)},
            {"MPEG-1 without time", SystemStream(mp3, "\x21\0\1\0\1\x80\1\1"s, "\x0F")},
            {"MPEG-2", SystemStream(mp3, "\x44\0\4\0\4\1\1\x89\xC3\xF8"s, "\x80\x80\5\x21\0\1\0\1"s)},
        };
        for (const auto& [name, bytes] : wrapped)
            EXPECT_TRUE(Load("b.mp3", bytes) == bare) << name;

        Write("late.mp3", Bytes(1025, '\0') + mp3);
        EXPECT_THAT(GetError("late.mp3"), HasSubstr("Error initializing MPEG decoder."));
    }
}

TEST_F(SampleFiles, TheOlderMpegLayersAreRead)
{
    WriteSignal(2, 20000, 16);
    Execute("twolame --quiet -b 384 signal.wav a.mp2");
    ZySampleBuffer second = Load("a.mp2");
    constexpr int codecDelay = 481;
    for (const int channel : {0, 1})
        std::shift_left(second.GetChannel(channel).begin(), second.GetChannel(channel).end(), codecDelay);
    second.SetLength(19000);
    ExpectSignal(second, 2, 19000, 0.02, 1000);

    // No encoder writes the first layer any more. These frames give no bits to any band.
    Bytes silence;
    for (int frame = 0; frame < 10; ++frame)
        silence += Big(0xFFFF14C0) + Bytes(28, '\0');
    EXPECT_TRUE(Load("a.mp1", silence) == ZySampleBuffer(1, 48000, 10 * 384));
}

TEST_F(SampleFiles, LongCompressedFilesAreReadToTheirEndUnlessTheyPassTheLimit)
{
    Execute(
        "sox -n -r 16000 -b 16 a.wav synth 60 sine 300 vol 0.5 && lame --quiet -f -b 64 a.wav a.mp3 && flac -s a.wav");
    for (const char* name : {"a.mp3", "a.flac"})
    {
        const ZySampleBuffer buffer = ZyLoadAudioFile(GetPath(name), {}, 960000);
        EXPECT_EQ(buffer.GetLength(), 960000) << name;
        EXPECT_EQ(buffer.GetSampleRate(), 16000) << name;
        EXPECT_EQ(GetFailure([&] { ZyLoadAudioFile(GetPath(name), {}, 959999); }), "The audio file is too long.")
            << name;
    }
}

TEST_F(SampleFiles, ReadingEndsWhenItIsAskedTo)
{
    WriteSignal(1, 5000, 16);
    Execute("sox signal.wav a.aiff && flac -s signal.wav -o a.flac && lame --quiet signal.wav a.mp3");
    std::stop_source stop;
    stop.request_stop();
    const auto expectEnd = [&](const std::string& name, auto&& read) {
        const Bytes file = Read(name);
        EXPECT_EQ(GetFailure([&] { read(ZyByteReader(std::as_bytes(std::span(file)), stop.get_token())); }),
                  "Processing has been cancelled.")
            << name;
    };
    Write("a.kvt", Kvt(1, 1, 1, Bytes(4, 'x')));
    expectEnd("signal.wav", ZyLoadWAV);
    expectEnd("a.aiff", ZyLoadAIFF);
    expectEnd("a.kvt", ZyLoadKVT);
    // Whoever decodes any more finds the file too long.
    expectEnd("a.flac", [](const ZyByteReader& reader) { ZyLoadFLAC(reader, 1); });
    expectEnd("a.mp3", [](const ZyByteReader& reader) { ZyLoadMPEG(reader, 1); });

    Write("a.any", Read("signal.wav"));
    for (const char* name : {"signal.wav", "a.any"})
        EXPECT_EQ(GetFailure([&] { ZyLoadAudioFile(GetPath(name), stop.get_token()); }),
                  "Processing has been cancelled.");
    EXPECT_EQ(
        GetFailure([&] { ZySampleBuffer::LoadInterleaved(std::vector<std::byte>(2), {}, 44100, stop.get_token()); }),
        "Processing has been cancelled.");
}

TEST_F(SampleFiles, FullScaleIsExact)
{
    EXPECT_THAT(LoadValues("a.wav", Wave(1, 1, 8, "\0\x7F\xFE\xFF"s)), ElementsAre(-1, 0, 1, 1.0078740f));
    EXPECT_THAT(LoadValues("a.wav", Wave(1, 1, 16, Little(-32768, 2) + Little(32767, 2))), ElementsAre(-1.0000305f, 1));
    EXPECT_THAT(LoadValues("a.wav", Wave(1, 1, 24, "\xFF\xFF\x7F\0\0\x80"s)), ElementsAre(1, -1.0000001f));
    const Bytes top = Little(2147483647), bottom = Little(-2147483648), half = Little(1 << 30);
    EXPECT_THAT(LoadValues("a.wav", Wave(1, 1, 32, top + bottom + half)),
                ElementsAre(1.0000001f, -1.0000001f, 0.50000006f));
    EXPECT_THAT(LoadValues("a.wav", Wave(1, 2, 32, top + top + bottom + bottom + half)), ElementsAre(1, -1.0000001f));
    EXPECT_THAT(LoadValues("a.wav", Wave(3, 1, 32, half + Float(NAN) + Float(INFINITY))), ElementsAre(2, 0, 0));
    EXPECT_THAT(LoadValues("a.aif", Aiff(Common(1, 8) + Sound("\0\x7F\x81"s))), ElementsAre(0, 1, -1));
    EXPECT_THAT(LoadValues("a.kvt", Kvt(1, 1, -0.5, top)), ElementsAre(-0.5));
    EXPECT_THAT(LoadValues("a.kvt", Kvt(1, 1, NAN, top)), ElementsAre(0));
}

TEST_F(SampleFiles, TheBufferTellsHowTheFileHeldItsSamples)
{
    using Source = ZySampleBuffer::Source;
    EXPECT_EQ(Load("a.wav", Wave(1, 1, 24, "abc")).source, Source{24});
    EXPECT_EQ(Load("a.wav", Wave(3, 1, 32, Float(1))).source, (Source{32, true}));
    EXPECT_EQ(Load("a.aif", Aiff(Common(1, 8) + Sound("x"))).source, Source{8});
    EXPECT_EQ(Load("a.kvt", Kvt(1, 1, 0.5, "abcd")).source, (Source{32, false, 0.5}));
}

TEST_F(SampleFiles, PadsOffsetsAndFractionalRatesAreUnderstood)
{
    const Bytes oddFormat = Chunk("fmt ", FormatBody(1, 1, 16) + "x");
    EXPECT_THAT(LoadValues("a.wav", Riff(Chunk("odd ", "1234567") + oddFormat + Chunk("data", "\xFF\x7F"))),
                ElementsAre(1));
    EXPECT_THAT(LoadValues("a.aif", Aiff("odd " + Big(1) + "x\0"s + Common(1, 16) + Sound("skip\x7F\xFF", 4))),
                ElementsAre(1));
    EXPECT_EQ(Load("a.aif", Aiff(Common(1, 8, Big(0x400DAC44CC, 5)) + Sound("x"))).GetSampleRate(), 22050);
    EXPECT_EQ(Load("a.aif", Aiff(Common(1, 8, Big(0x400DAC45)) + Sound("x"))).GetSampleRate(), 22051);
}

TEST_F(SampleFiles, BadFileSaysWhy)
{
    const Bytes data = Chunk("data", "12345678"), format = Chunk("fmt ", FormatBody(1, 1, 16));
    const std::tuple<const char*, Bytes, const char*> cases[] = {
        {"a.wav", "RIFF", "Invalid file contents. No WAVe header found."},
        {"a.wav", "RIFX....WAVE", "The stream is not a RIFF standard file."},
        {"a.wav", "RIFF....AVI ", "Note a WAVe file."},
        {"a.wav", Riff("back" + Little(-8)), "No chunk identifier found."},
        {"a.wav", Riff("junk"), "No unknown chunk length found."},
        {"a.wav", Riff(Chunk("fmt ", "short") + data), "No format chunk found."},
        {"a.wav", Riff(data + format), "No format chunk found."},
        {"a.wav", ExtensibleWave(1, 16, "12"), "Invalid WAVe file format tag contents."},
        {"a.wav", Riff(format + "data"), "No data chunk length found."},
        {"a.wav", Wave(1, 1, 16, ""), "Invalid data chunk length."},
        {"a.wav", Riff(format + "data" + Little(0x7FFFFFF0) + "12"), "Could not load WAV samples."},
        {"a.wav", Wave(1, 0, 16, "12"), "1 to 8 channels"},
        {"a.wav", Wave(1, 9, 8, "123456789"), "1 to 8 channels"},
        {"a.wav", Wave(1, 1, 12, "12"), "Invalid source bitrate."},
        {"a.wav", Wave(3, 1, 64, "12345678"), "Invalid source bitrate."},
        {"a.wav", Riff(Chunk("fmt ", FormatBody(1, 1, 16, 0)) + data), "Invalid sample rate."},
        {"a.wav", Wave(1, 2, 16, "12"), "Empty audio file."},
        {"a.aif", "FORM....AIFC", "The stream is not an AIFF standard file."},
        {"a.aif", Aiff(Common(1, 16)), "Could not read required data from stream."},
        {"a.aif", Aiff("back" + Big(-8)), "Could not read required data from stream."},
        {"a.aif", Aiff(Sound("12") + Common(1, 16)), "No format chunk found."},
        {"a.aif", Aiff(Common(1, 16) + Sound("12", -4)), "Could not load AIFF samples."},
        {"a.aif", Aiff(Common(1, 16) + "SSND" + Big(-2) + Big(0, 8)), "Could not load AIFF samples."},
        {"a.aif", Aiff(Common(1, 16, Big(0x7FFF8000)) + Sound("12")), "Invalid sample rate."},
        {"a.kvt", "KVT1", "No KVT header found."},
        {"a.kvt", Kvt(9, 1, 1, Bytes(36, 'x')), "Invalid KVT header."},
        {"a.kvt", Kvt(1, -1, 1, "1234"), "Invalid KVT header."},
        {"a.kvt", Kvt(8, 0x7FFFFFFF, 1, "1234"), "Could not load samples."},
        {"a.flac", "fLaC", "Could not load flac file."},
        {"a.mp3", Wave(1, 1, 16, "12345678"), "Error initializing MPEG decoder."},
        {"a.mp3", Riff(format), "Invalid MPEG header in WAVe file."},
        {"a.mp3", "INFO" + Big(-1), "Invalid MPEG header in WAVe file."},
        {"a.mp3", Big(0x1BA) + "no packets", "MPEG stream header error."},
        {"a.txt", "Some notes", "Unknown audio format /"},
    };
    for (const auto& [name, bytes, message] : cases)
    {
        Write(name, bytes);
        EXPECT_THAT(GetError(name), HasSubstr(message)) << testing::PrintToString(bytes);
    }
    EXPECT_THAT(GetError("missing.wav"), HasSubstr("could not be open"));
    EXPECT_THAT(GetError("missing.snd"), HasSubstr("Unknown audio format"));
    ASSERT_EQ(mkfifo(GetPath("pipe.wav").c_str(), 0600), 0);
    EXPECT_THAT(GetError("pipe.wav"), HasSubstr("not a regular file"));

    Write("huge.wav", Wave(1, 1, 16, "12"));
    std::filesystem::resize_file(GetPath("huge.wav"), (1 << 30) + 1);
    EXPECT_EQ(GetError("huge.wav"), "The audio file is too long.");
    std::filesystem::create_symlink("/proc/self/pagemap", GetPath("endless.wav"));
    EXPECT_THAT(GetError("endless.wav"), HasSubstr("No WAVe header found."));
}

TEST_F(SampleFiles, FlacWithAWrongHeaderIsRefused)
{
    WriteSignal(1, 500, 16);
    Execute("flac -s signal.wav -o a.flac && sox signal.wav -r 8000 slow.flac");
    constexpr std::size_t channelByte = 20, lengthBytes = 22;
    Bytes stereo = Read("a.flac");
    stereo[channelByte] |= 2;
    Write("stereo.flac", stereo);
    Write("endless.flac", Read("a.flac").replace(lengthBytes, 4, Big(0)));
    for (const char* name : {"slow.flac", "stereo.flac", "endless.flac"})
        EXPECT_EQ(GetError(name), "Could not load flac file.") << name;

    Write("boasting.flac", Read("a.flac").replace(lengthBytes, 4, Big(-1)));
    EXPECT_TRUE(SucceedsWithin(64 << 20, [&] {
        return ZyLoadAudioFile(GetPath("boasting.flac"), {}, std::size_t{1} << 40).GetLength() == 500;
    }));
}

TEST_F(SampleFiles, KnownExtensionChoosesTheReaderAndAnUnknownOneTriesAll)
{
    WriteSignal(1, 5000, 16);
    Execute("sox signal.wav a.aiff && flac -s signal.wav -o a.flac && lame --quiet signal.wav a.mp3");
    Write("a.kvt", Kvt(1, 1, 1, "1234"));
    for (const char* name : {"signal.wav", "a.aiff", "a.kvt", "a.flac", "a.mp3"})
        EXPECT_TRUE(Load("take.snd", Read(name)) == Load(name)) << name;

    Write("loop.AIFC", Read("signal.wav"));
    EXPECT_THAT(GetError("loop.AIFC"), HasSubstr("not an AIFF"));
}
