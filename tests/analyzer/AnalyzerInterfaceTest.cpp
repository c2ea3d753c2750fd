#include "analyzer/ZyAnalyzerInterface.h"

#include "analyzer/ZyTrackList.h"
#include "io/ZyXMLItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace
{
/// Another module's side.
class Peer
{
public:
    Peer() : m_instance(reinterpret_cast<ZyAnalyzerInterface*>(ZyAnalyzerInterface::Call(nullptr, 7, nullptr))) {}
    ~Peer() { EXPECT_EQ(Ask(1), 0); }

    template <typename... Values>
    std::int64_t Ask(std::int64_t request, Values... values)
    {
        const ZyPluginArguments arguments{
            {ZyPluginArguments::Entry{ZyPluginArguments::Mode::Value, (std::int64_t)values}...}};
        return ZyAnalyzerInterface::Call(m_instance, request, &arguments);
    }
    ZyPluginDescriptor& GetDescriptor() { return *reinterpret_cast<ZyPluginDescriptor*>(Ask(2)); }

    static std::int64_t Hear(void* peer, std::int64_t request, ZyPluginArguments* arguments)
    {
        static_cast<Peer*>(peer)->heard.emplace_back(request, arguments->entries[0].value);
        return 0;
    }
    std::vector<std::pair<std::int64_t, std::int64_t>> heard;

private:
    ZyAnalyzerInterface* const m_instance;
};
} // namespace

TEST(AnalyzerInterface, AnswersRequestsByNumber)
{
    Peer peer;
    const std::int64_t self = peer.Ask(7);
    EXPECT_EQ(peer.Ask(0, &peer, &Peer::Hear), self);
    EXPECT_EQ(ZyTrackList::Get()->GetTracks().size(), 1u);
    EXPECT_EQ(peer.Ask(102), 1);
    for (const int request : {3, 103, 105})
        EXPECT_EQ(peer.Ask(request), 0) << request;
    for (const int request : {-1, 8, 14, 20, 99, 108})
        EXPECT_EQ(peer.Ask(request), -1) << request;
    EXPECT_EQ(ZyAnalyzerInterface::Call(reinterpret_cast<ZyAnalyzerInterface*>(self), 12, nullptr), 0);
}

TEST(AnalyzerInterface, SharesItsParameters)
{
    Peer peer;
    peer.Ask(0, &peer, &Peer::Hear);
    ZyPluginDescriptor& descriptor = peer.GetDescriptor();
    EXPECT_EQ(descriptor.flags, 0x66);
    ASSERT_EQ(descriptor.parameterCount, 7);
    std::vector<std::u16string> names; // Other modules know them by their numbers.
    for (const ZyPluginParameterRecord& record : std::span(descriptor.parameters, 7))
        names.emplace_back(record.name.characters);
    EXPECT_THAT(names,
                ElementsAre(u"Averaging", u"Smoothness", u"Resolution", u"Gain", u"Slope", u"Decay", u"Deharmonize"));
    ZyPluginParameterRecord& gain = descriptor.parameters[3];
    gain.value = 100;
    peer.Ask(4, 3);
    peer.Ask(4, 7);

    ZyXMLItem settings;
    peer.Ask(11, &settings);
    EXPECT_EQ(settings.GetAttribute("parameterGain"), "48");
    settings.SetAttribute("parameterGain", "-6");
    settings.SetAttribute("Mode", "3");
    peer.Ask(12, &settings);
    EXPECT_EQ(gain.value, -6);
    EXPECT_EQ(gain.editorFlags, 0x01) << "meters have no gain";
    EXPECT_THAT(peer.heard, ElementsAre(std::pair(2, 0)));
}

TEST(AnalyzerInterface, FollowsTheAveragingOfOthers)
{
    Peer peer, other;
    peer.Ask(0, &peer, &Peer::Hear);
    ZyPluginParameterRecord& averaging = other.GetDescriptor().parameters[0];
    averaging.value = 2;
    other.Ask(4, std::int64_t{7} << 32); // Only the lower half counts.
    peer.Ask(106);
    peer.Ask(106);
    EXPECT_EQ(peer.GetDescriptor().parameters[0].value, 2);
    EXPECT_THAT(peer.heard, ElementsAre(std::pair(3, 0)));
}

TEST(AnalyzerInterface, PassesTheAudio)
{
    Peer peer;
    const std::vector<float> left{1, 2}, right{3, 4};
    std::vector<float> results[] = {std::vector<float>(2), std::vector<float>(2)};
    const float* const inputs[] = {left.data(), right.data()};
    float* const outputs[] = {results[0].data(), results[1].data()};
    const double sampleRate = 48'000;
    EXPECT_EQ(peer.Ask(101, nullptr, inputs, outputs, 2), 0) << "nothing happens before it is initialised";
    EXPECT_EQ(peer.Ask(100, 2, &sampleRate), 0);
    EXPECT_EQ(peer.Ask(101, nullptr, inputs, outputs, 2), 0);
    EXPECT_EQ(results[0], left);
    EXPECT_EQ(results[1], right);
    EXPECT_EQ(peer.Ask(101, nullptr, inputs, outputs, -1), 0) << "no samples, not very many";
}
