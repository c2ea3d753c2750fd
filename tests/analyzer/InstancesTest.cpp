/*
 * Runs whole plug-in instances as a host would and checks what passes between them: audio that
 * must come out untouched, names, shared settings, hidden tracks and stored states. The instances
 * alive at one time see each other through a common track list, so making, loading or destroying
 * one changes what the others find. Many expectations therefore depend on the order in which
 * instances are made and on how long they live. The last test does all of this from many threads
 * at once.
 */
#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "core/ZyException.h"
#include "io/ZyXML.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/Noise.h"
#include "support/TemporarySettings.h"
#include "support/XmlItems.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <deque>
#include <numbers>
#include <thread>

using Samples = std::vector<float>;

namespace
{
// An effect together with the plug-in that owns it. The reference gives the tests access to what
// the plug-in's own interface does not show, and it is valid as long as the instance lives.
class Instance
{
public:
    explicit Instance(bool surround = false) : Instance(new ZyQuorlithAudioEffectPlugin, surround) {}

    ZyString GetName() const { return effect.GetTrack().GetLook().name; }
    // The bytes are those of the characters alone, without a closing zero, just as a host would
    // hand over a stored state.
    bool Load(std::string_view text) { return plugin.LoadState(std::as_bytes(std::span(text))); }

    ZyQuorlithAudioEffectPlugin& effect;
    ZyTarvelonAudioEffectPlugin plugin;

private:
    // The pointer is needed twice: for the reference, and for the unique_ptr through which the
    // plug-in takes ownership. That is why the public constructor delegates to this one and
    // doesn't create the effect in the initializer list.
    Instance(ZyQuorlithAudioEffectPlugin* newEffect, bool surround)
        : effect(*newEffect), plugin("Test", std::unique_ptr<ZyAudioEffectPlugin>(newEffect), {.surround = surround})
    {}
};
} // namespace

TEST(Analyzer, PassesTheAudioUntouched)
{
    const Samples left = MakeNoise(200'000, 1), right = MakeNoise(200'000, 2);
    Instance instance;
    for (const double rate : {44'100.0, 192'000.0})
    {
        instance.plugin.SetHostSampleRate(rate);
        instance.plugin.InitProcessing();
        int length = 1;
        // The lengths run 1, 3, 9 and so on to 59'049, then wrap to 77'144 and 31'426. The next
        // would be 94'278, but only 2'857 samples are left by then. No length is ever 0, as 3 does
        // not divide 100'003, so the loop moves on each time.
        for (int start = 0; start < 200'000; start += length, length = length * 3 % 100'003)
        {
            const int samples = std::min(length, 200'000 - start);
            // Filled with 9 so that a sample which the plug-in leaves unwritten differs from the
            // noise.
            Samples outputs[2] = {Samples(static_cast<std::size_t>(samples), 9),
                                  Samples(static_cast<std::size_t>(samples), 9)};
            const float* inputPointers[] = {left.data() + start, right.data() + start};
            float* outputPointers[] = {outputs[0].data(), outputs[1].data()};
            instance.plugin.ProcessAudio(inputPointers, outputPointers, samples);
            ASSERT_TRUE(std::equal(outputs[0].begin(), outputs[0].end(), left.begin() + start)) << samples;
            ASSERT_TRUE(std::equal(outputs[1].begin(), outputs[1].end(), right.begin() + start)) << samples;
        }
    }
    EXPECT_EQ(instance.plugin.GetTotalLatency(), 0);
    EXPECT_EQ(instance.plugin.GetParameterCount(), 258);
    // The rate set last counts, and it has to reach the measurement inside the effect, not just
    // the plug-in around it.
    EXPECT_EQ(instance.effect.GetTrack().measured.GetSampleRate(), 192'000);
}

TEST(Analyzer, ChannelModesChangeNoMoreThanTheyMust)
{
    constexpr int samples = 5000;
    const Samples inputs[] = {MakeNoise(samples, 1), MakeNoise(samples, 2)};
    for (int mode = 0; mode < 7; ++mode)
    {
        Instance instance;
        instance.plugin.SetChannelMode(static_cast<ZyChannelMode>(mode));
        Samples outputs[] = {Samples(samples), Samples(samples)};
        const float* const inputPointers[] = {inputs[0].data(), inputs[1].data()};
        float* const outputPointers[] = {outputs[0].data(), outputs[1].data()};
        instance.plugin.ProcessAudio(inputPointers, outputPointers, samples);
        // Of the seven modes only the last may alter the sound, by turning the right channel
        // upside down. Whatever the others select for the measurement, both channels pass as they
        // came.
        const float right = mode == 6 ? -1 : 1;
        for (std::size_t i = 0; i < samples; ++i)
        {
            ASSERT_EQ(outputs[0][i], inputs[0][i]) << mode;
            ASSERT_EQ(outputs[1][i], inputs[1][i] * right) << mode;
        }
    }
}

TEST(Analyzer, LoudnessWeighsEachChannelByItsPlaceAtTheHost)
{
    constexpr int samples = 24'000; // Longer than what the momentary loudness covers.
    constexpr std::array weights{1.0, 1.0, 1.0, 0.0, 1.41, 1.41, 1.41, 1.41};
    const Samples noise = MakeNoise(samples), silence(samples);
    for (std::size_t left = 0; left < weights.size(); ++left)
    {
        Instance instance(true);
        instance.plugin.SetChannelMode(ZyChannelMode::Surround);
        // Switches one channel off, a different one in each round, so that every channel is
        // checked both with its weight and left out.
        instance.plugin.SetSurroundChannel(left, false);
        // Plays noise in one channel and silence in the seven others, then returns the momentary
        // power. Calls may follow each other on the same instance because each one plays long
        // enough to push the sound of the one before out of the momentary loudness.
        const auto measure = [&](std::size_t place) {
            std::array<const float*, 8> inputs;
            inputs.fill(silence.data());
            inputs[place] = noise.data();
            std::array<Samples, 8> outputs;
            std::array<float*, 8> outputPointers;
            for (std::size_t channel = 0; channel < outputs.size(); ++channel)
                outputPointers[channel] = (outputs[channel] = silence).data();
            instance.plugin.ProcessAudio(inputs.data(), outputPointers.data(), samples);
            return instance.effect.GetTrack().measured.GetLoudness().moving.GetPower().momentary;
        };
        // The reference needs a channel of weight 1 that is switched on, or the division below
        // would be by zero. That is channel 0, or channel 1 in the round without channel 0.
        const double front = measure(left == 0 ? 1 : 0);
        for (std::size_t place = 0; place < weights.size(); ++place)
            EXPECT_NEAR(measure(place) / front, place == left ? 0 : weights[place], 0.01)
                << "channel " << place << " without " << left;
    }
}

TEST(Analyzer, TracksTakeTheFirstFreeName)
{
    auto first = std::make_unique<Instance>();
    auto second = std::make_unique<Instance>();
    Instance third;
    EXPECT_EQ(third.GetName(), "Bass");
    second.reset();
    // A destroyed instance leaves the common list at once, so the second and third names stay with
    // two tracks, and the next line can take the freed one.
    EXPECT_EQ(third.effect.GetTracks().GetTracks().size(), 2u);
    // The temporary gets the second name, the lowest that is free, and gives it back at the end of
    // the statement.
    EXPECT_EQ(Instance().GetName(), "Drumset");
    first.reset();
    std::vector<std::unique_ptr<ZyQuorlithAudioEffectPlugin>> many;
    // Now only the third name is taken. The first two effects get names 0 and 1, and from the
    // third on each gets its own index plus one. So many[40] has index 41, the last name, and the
    // two after it find none free and start over.
    for (int i = 0; i < 43; ++i)
        many.push_back(std::make_unique<ZyQuorlithAudioEffectPlugin>());
    EXPECT_EQ(many[40]->GetTrack().GetLook().name, "Z");
    EXPECT_EQ(many[41]->GetTrack().GetLook().name, "Lead vocal") << "the names begin again";
    EXPECT_EQ(many[42]->GetTrack().GetLook().name, "Drumset");
    // The 43 made here and the one instance that is left.
    EXPECT_EQ(many[42]->GetTracks().GetTracks().size(), 44u);
}

TEST(Analyzer, SharesWhatAllTracksHaveInCommon)
{
    Instance a, b;
    a.effect.averaging.SetValue(2);
    a.effect.GetTracks().SetSuperResolution(true);
    a.effect.GetTracks().SetPaused(true);
    // Made after the changes, so it has to take over the shared value instead of bringing its own
    // default.
    Instance late;
    for (Instance* instance : {&b, &late})
        EXPECT_EQ(instance->effect.averaging.GetValue(), 2);
    // Loading a state into one instance sets the shared values for all, which is why the checks
    // below ask the other one.
    EXPECT_TRUE(b.Load(R"(<settings parameterAveraging="3" SuperResolution="0" GlobalDisable="1"/>)"));
    EXPECT_EQ(a.effect.averaging.GetValue(), 3);
    EXPECT_FALSE(a.effect.GetTracks().HasSuperResolution());
    EXPECT_FALSE(a.effect.GetTracks().IsPaused());
    EXPECT_TRUE(a.effect.GetTracks().IsDisabled());
}

TEST(Analyzer, KeepsItsLookAndItsHiddenTracksWithoutAnEditor)
{
    Instance a, b, c;
    const unsigned revision = c.effect.GetTracks().GetRevision();
    // The name has an umlaut and characters that XML must escape, so that the round trip below
    // also covers the encoding.
    ZyTrackLook look{.nameIndex = 5, .name = u"Grün & <laut>", .color = ZyColor::FromRGB(0xFF8000), .thickLine = true};
    b.effect.SetLook(look);
    EXPECT_NE(c.effect.GetTracks().GetRevision(), revision);
    b.effect.SetShown(a.effect.GetTrack(), false);
    b.effect.SetShown(c.effect.GetTrack(), false);
    // Hidden and shown again, this track must leave no trace in the stored state.
    b.effect.SetShown(c.effect.GetTrack(), true);
    a.effect.SetLook(ZyTrackLook::GetDefault(30)); // It is still hidden, whatever it is called.
    b.effect.mode = ZyAnalyzerMode::Meters;
    const std::vector<std::byte> state = b.plugin.StoreState();

    // The three others still live, so the hidden track is found among them although it got another
    // look after it was hidden.
    Instance fresh;
    ASSERT_TRUE(fresh.plugin.LoadState(state));
    EXPECT_EQ(fresh.effect.GetTrack().GetLook(), look);
    EXPECT_FALSE(fresh.effect.IsShown(a.effect.GetTrack()));
    EXPECT_TRUE(fresh.effect.IsShown(c.effect.GetTrack()));
    EXPECT_EQ(fresh.effect.mode, ZyAnalyzerMode::Meters);
    // Storing what was just loaded gives the same bytes. Loading the state once more over itself
    // must not change them either, for instance by adding the hidden track twice.
    EXPECT_EQ(fresh.plugin.StoreState(), state);
    ASSERT_TRUE(fresh.plugin.LoadState(state));
    EXPECT_EQ(fresh.plugin.StoreState(), state);
}

TEST(Analyzer, HidesOneOfTwoTracksWithTheSameName)
{
    Instance viewer, original, copy;
    ASSERT_TRUE(copy.plugin.LoadState(original.plugin.StoreState())); // As hosts copy tracks.
    // Both tracks have the same name and look by now, so the viewer has to tell them apart by the
    // track itself.
    viewer.effect.SetShown(copy.effect.GetTrack(), false);
    EXPECT_TRUE(viewer.effect.IsShown(original.effect.GetTrack()));

    // This form has one digit per name, and the second is 0. That is the name which original and
    // copy share, so it hides by name, not by track.
    ASSERT_TRUE(viewer.Load(R"(<settings NameOverride="" EnableDefaults="10"/>)"));
    EXPECT_FALSE(viewer.effect.IsShown(original.effect.GetTrack()));
    // Showing one of them again must not bring back the other, though one digit had hidden both.
    viewer.effect.SetShown(copy.effect.GetTrack(), true);
    EXPECT_TRUE(viewer.effect.IsShown(copy.effect.GetTrack()));
    EXPECT_FALSE(viewer.effect.IsShown(original.effect.GetTrack()));
}

TEST(Analyzer, CopiesComeBackHiddenOnlyWhenAllOfThemWere)
{
    Instance viewer, original, copy;
    ASSERT_TRUE(copy.plugin.LoadState(original.plugin.StoreState()));
    for (const bool isOriginalShown : {false, true})
        for (const bool isCopyShown : {false, true})
        {
            viewer.effect.SetShown(original.effect.GetTrack(), isOriginalShown);
            viewer.effect.SetShown(copy.effect.GetTrack(), isCopyShown);
            // Made anew in each round, so that nothing hidden in the round before is left over.
            Instance loaded;
            ASSERT_TRUE(loaded.plugin.LoadState(viewer.plugin.StoreState()));
            // A stored state can't say which of two equal tracks it means. If just one was hidden,
            // both come back shown, since a track too many does less harm than one that is
            // missing. Only the round with both hidden brings them back hidden.
            for (const Instance* track : {&original, &copy})
                EXPECT_EQ(loaded.effect.IsShown(track->effect.GetTrack()), isOriginalShown || isCopyShown)
                    << isOriginalShown << isCopyShown;
        }
}

TEST(Analyzer, ShowsATrackThatComesInPlaceOfAHiddenOne)
{
    Instance viewer;
    auto bass = std::make_unique<Instance>();
    const ZyString name = bass->GetName();
    viewer.effect.SetShown(bass->effect.GetTrack(), false);
    bass = nullptr;
    // Stored while the hidden track is gone. What was hidden must not pass on to a newcomer,
    // neither in the running viewer nor after this state is loaded again.
    const std::vector<std::byte> state = viewer.plugin.StoreState();
    bass = std::make_unique<Instance>();
    // The newcomer takes the freed name, so nothing but its being another track sets it apart from
    // the hidden one.
    EXPECT_EQ(bass->GetName(), name);
    EXPECT_TRUE(viewer.effect.IsShown(bass->effect.GetTrack()));
    ASSERT_TRUE(viewer.plugin.LoadState(state));
    EXPECT_TRUE(viewer.effect.IsShown(bass->effect.GetTrack()))
        << "the one that was hidden is no longer in the project";
}

TEST(Analyzer, StoredTicksReachTheTracksOfTheirProjectWhoeverIsLoadedFirst)
{
    std::vector<std::vector<std::byte>> project;
    {
        std::deque<Instance> tracks(3);
        tracks[0].effect.SetShown(tracks[2].effect.GetTrack(), false);
        for (const Instance& track : tracks)
            project.push_back(track.plugin.StoreState());
    }
    std::vector<int> order{0, 1, 2};
    do
        for (const bool areMadeFirst : {false, true})
        {
            // A host may make all instances before it loads the first state, or make and load them
            // one by one. In the second case track 0 can be loaded when track 2 does not exist
            // yet. A deque fits both, as growing at the end leaves the pointers in byPlace valid.
            std::deque<Instance> tracks(areMadeFirst ? 3 : 0);
            std::array<Instance*, 3> byPlace{};
            for (std::size_t i = 0; i < order.size(); ++i)
            {
                Instance& track = areMadeFirst ? tracks[i] : tracks.emplace_back();
                // Entry i of the order says which track of the project is loaded as the i-th, and
                // byPlace finds it again by its place in the project.
                byPlace[static_cast<std::size_t>(order[i])] = &track;
                ASSERT_TRUE(track.plugin.LoadState(project[static_cast<std::size_t>(order[i])]));
                // The next round loads what is stored here. A hidden track that had not been found
                // yet must therefore be stored again, or it would be lost after the first round
                // that loads track 0 before track 2.
                project[static_cast<std::size_t>(order[i])] =
                    track.plugin.StoreState(); // Hosts may save before all are there.
            }
            EXPECT_TRUE(byPlace[0]->effect.IsShown(byPlace[1]->effect.GetTrack())) << areMadeFirst;
            EXPECT_FALSE(byPlace[0]->effect.IsShown(byPlace[2]->effect.GetTrack())) << areMadeFirst;
        }
    while (std::ranges::next_permutation(order).found);
}

TEST(Analyzer, StoredTicksWaitForTracksThatTheHostLoadsAfterTheUserHasChosenOthers)
{
    Instance viewer, drums;
    // The third digit is 0, but no track with the third name is there yet, so the viewer has to
    // remember it.
    ASSERT_TRUE(viewer.Load(R"(<settings NameOverride="Kick" EnableDefaults="110"/>)"));
    viewer.effect.SetShown(drums.effect.GetTrack(), false);
    // The user's own choice for the drums must not replace what still waits for the bass, neither
    // in the viewer nor in this state.
    const std::vector<std::byte> state = viewer.plugin.StoreState();
    Instance bass;
    // Loading a state makes this a track of the project, and so the waiting 0 applies to it. A
    // track that is merely made is treated otherwise, as the next test shows.
    ASSERT_TRUE(bass.Load(R"(<settings NameIndex="2" NameOverride="Bass"/>)"));
    EXPECT_FALSE(viewer.effect.IsShown(bass.effect.GetTrack()));
    ASSERT_TRUE(viewer.plugin.LoadState(state));
    EXPECT_FALSE(viewer.effect.IsShown(bass.effect.GetTrack()));
}

TEST(Analyzer, ANewTrackIsShownWhereAHiddenOneWasDeletedInAnEarlierSitting)
{
    Instance viewer;
    ASSERT_TRUE(viewer.Load(R"(<settings NameOverride="Kick" EnableDefaults="101"/>)")); // As older versions kept it.
    Instance added;
    EXPECT_EQ(added.GetName(), "Drumset");
    EXPECT_TRUE(viewer.effect.IsShown(added.effect.GetTrack()));
    // Changing the slot also changes settings, but it must not count as loading the track from a
    // project.
    added.plugin.SetSlot(1);
    EXPECT_TRUE(viewer.effect.IsShown(added.effect.GetTrack()));

    Instance reopened;
    // The new track was there when this state was stored, so the old 0 for its name must not
    // return with it.
    ASSERT_TRUE(reopened.plugin.LoadState(viewer.plugin.StoreState()));
    EXPECT_TRUE(reopened.effect.IsShown(added.effect.GetTrack()));
}

TEST(Analyzer, NewTracksKeepTheirLookWhateverTheUsersDefaultsAre)
{
    const TemporarySettings home;
    Instance first;
    first.effect.mode = ZyAnalyzerMode::Collisions;
    first.effect.GetTracks().GetAveraging()->SetValue(2);
    first.effect.GetTracks().SetDisabled(true);
    first.plugin.SetDefaultSettingsToCurrent();
    // The shared values now differ from the stored defaults, so it shows if making the second
    // instance puts the defaults in their place.
    first.effect.GetTracks().GetAveraging()->SetValue(3);
    first.effect.GetTracks().SetDisabled(false);

    const auto second =
        ZyTarvelonAudioEffectPlugin::Create({"ZyQuorlith", "ZyQr"}, std::make_unique<ZyQuorlithAudioEffectPlugin>());
    const ZyTrackList::Tracks tracks = first.effect.GetTracks().GetTracks();
    ASSERT_EQ(tracks.size(), 2u);
    // The defaults were stored from the first track, but its look must not come with them, or
    // every new track would have the same name.
    EXPECT_EQ(tracks[1]->GetLook(), ZyTrackLook::GetDefault(1));
    EXPECT_EQ(first.effect.GetTracks().GetAveraging()->GetValue(), 3) << "it is the others' too";
    EXPECT_FALSE(first.effect.GetTracks().IsDisabled());
    // The mode belongs to each instance alone, so here the user's default does apply.
    EXPECT_EQ(ReadXml(second->StoreState()).GetAttribute("Mode"), "2");
}

TEST(Analyzer, ATrackKeepsItsLookInSlotsThatWereNeverUsed)
{
    Instance instance, other;
    const auto rename = [&](const char* name) {
        instance.effect.SetLook({.name = name, .color = ZyColor::FromRGB(0xFF8000), .showArea = false});
    };
    // Leaves the instance in the slot it asks for. The expectations below therefore depend on
    // their order: an unused slot takes the look of the slot that was left just before.
    const auto getNameIn = [&](int slot) {
        instance.plugin.SetSlot(slot);
        return instance.GetName();
    };
    rename("Alto sax");
    const ZyTrackLook look = instance.effect.GetTrack().GetLook();
    EXPECT_EQ(getNameIn(1), "Alto sax");
    EXPECT_EQ(instance.effect.GetTrack().GetLook(), look);
    rename("Solo");
    EXPECT_EQ(getNameIn(0), "Alto sax");
    EXPECT_EQ(getNameIn(1), "Solo");
    // Slot 2 is entered from slot 1 and so becomes "Solo". Coming from slot 0 it would have become
    // "Alto sax".
    EXPECT_EQ(getNameIn(2), "Solo");

    ASSERT_TRUE(other.plugin.LoadState(instance.plugin.StoreState()));
    other.effect.SetLook({.name = "Duet", .color = {}});
    // The state was stored in slot 2, so "Duet" goes there. Slot 7 has to come first: it is still
    // unused after loading and takes over what slot 2 has. Slots 1 and 0 keep the names they were
    // stored with.
    for (const auto& [slot, name] : {std::pair(7, "Duet"), {1, "Solo"}, {0, "Alto sax"}, {2, "Duet"}})
    {
        other.plugin.SetSlot(slot);
        EXPECT_EQ(other.GetName(), name) << slot;
    }
}

TEST(Analyzer, APresetWithAnEndlessNameLeavesTheProjectStorable)
{
    ZyXMLItem list("presets");
    ZyXMLItem& preset = list.AddSubItem("preset");
    preset.SetAttributes({{"name", "Trap"}, {"NameOverride", std::u16string(9'000'000, u'n')}});
    Instance instance;
    // Uncut, the name would take 18 MB as UTF-16 in every slot, and the stored state would hold
    // all of them.
    for (int slot = 0; slot < ZyTarvelonAudioEffectPlugin::slotCount; ++slot)
    {
        instance.plugin.SetSlot(slot);
        instance.plugin.GetPresets().LoadPreset(preset);
    }
    EXPECT_EQ(instance.GetName().GetLength(), ZyTrackLook::longestName);
    EXPECT_TRUE(Instance().plugin.LoadState(instance.plugin.StoreState()));

    ZyXMLItem compressed("preset");
    compressed.SetAttributes({{"name", "Trap"}, {"compressed", "1"}});
    // A single letter repeated nine million times packs into very little text, so a limit on the
    // packed size would not catch it. Unlike the plain preset, whose name is just cut, this one is
    // refused.
    ZyXML::StoreAsHexText(compressed, preset);
    EXPECT_THROW(instance.plugin.GetPresets().LoadPreset(compressed), ZyException) << "it only looks small";
}

TEST(Analyzer, OddSettingsStayInRange)
{
    Instance instance;
    // Values out of range are moved into it and do not make the load fail. The name index 4711
    // becomes 41, that of the last name.
    EXPECT_TRUE(
        instance.Load(R"(<settings Mode="9" ViewType="-7" LoudnessMode="77" NameIndex="4711" NameOverride="X"/>)"));
    EXPECT_EQ(instance.effect.mode, ZyAnalyzerMode::Meters);
    EXPECT_EQ(instance.effect.viewType, ZyCurveBands::None);
    EXPECT_EQ(instance.effect.GetTrack().GetLook().nameIndex, 41);
    // Without a NameIndex, the number in Name serves as the index and its text as the name.
    EXPECT_TRUE(instance.Load(R"(<settings Name="3" EnableDefaults="0101"/>)"));
    EXPECT_EQ(instance.effect.GetTrack().GetLook().nameIndex, 3);
    EXPECT_EQ(instance.GetName(), "3");
    EXPECT_TRUE(instance.effect.IsShown(instance.effect.GetTrack()));
}

TEST(Analyzer, BreaksLeaveNoClickInTheSpectrum)
{
    const std::pair<const char*, void (*)(Instance&, bool)> switches[] = {
        {"Pause", [](Instance& instance, bool isOn) { instance.effect.GetTracks().SetPaused(isOn); }},
        {"Global disable", [](Instance& instance, bool isOn) { instance.effect.GetTracks().SetDisabled(isOn); }},
        {"Bypass", [](Instance& instance, bool isOn) { instance.plugin.SetBypass(isOn); }},
    };
    for (const auto& [name, turn] : switches)
        for (const double rate : {48'000.0, 192'000.0})
            for (const bool superResolution : {false, true})
            {
                Instance instance;
                instance.effect.GetTracks().SetSuperResolution(superResolution);
                instance.plugin.SetHostSampleRate(rate);
                instance.plugin.InitProcessing();
                double time = 0, highest = 0;
                // Time runs on from call to call, so the tone keeps its phase, and only the switch
                // itself can break it. It plays whole blocks and may go past the end by less than
                // one.
                const auto play = [&](double seconds) {
                    constexpr int length = 100;
                    for (const double end = time + seconds; time < end;)
                    {
                        Samples samples(length), ignored[2] = {samples, samples};
                        for (float& sample : samples)
                            sample = static_cast<float>(std::sin(2 * std::numbers::pi * 64 * (time += 1 / rate)));
                        const float* inputs[] = {samples.data(), samples.data()};
                        float* outputs[] = {ignored[0].data(), ignored[1].data()};
                        instance.plugin.ProcessAudio(inputs, outputs, length);
                        const ZyCurve& curve = instance.effect.GetTrack().measured.GetSpectrum().GetCurve(0);
                        // A click spreads over all frequencies and would lift these points, which
                        // a steady low tone hardly reaches. The maximum is kept over all blocks,
                        // so a click that shows in just one spectrum is still caught.
                        highest = std::max<double>(highest, *std::max_element(curve.begin() + 400, curve.end()));
                    }
                };
                play(3);
                const double before = highest;
                turn(instance, true);
                // The break lasts about 3.4 periods of the 64 Hz tone. The tone returns at another
                // phase, and joining the two ends would make a jump in the signal.
                play(0.0533);
                turn(instance, false);
                play(3);
                EXPECT_LT(highest, before * 1.1) << name << ' ' << rate << ' ' << superResolution;
            }
}

TEST(Analyzer, SpectraGoOnWhenSettingsChange)
{
    Instance instance;
    Samples samples(1100), ignored[2] = {samples, samples};
    const float* inputs[] = {samples.data(), samples.data()};
    float* outputs[] = {ignored[0].data(), ignored[1].data()};
    const auto play = [&] {
        instance.plugin.ProcessAudio(inputs, outputs, static_cast<int>(samples.size()));
        return instance.effect.GetTrack().measured.GetSpectrum().GetNumber();
    };
    for (int i = 0; i < 10; ++i)
        play();
    const std::uint64_t before = play();
    instance.plugin.SetSlot(1);
    // The number must go on from where it was: if it began again with the new slot, whoever waits
    // for a number above the last one seen would get no picture for a while.
    EXPECT_GT(play(), before);
}

/// What hosts do at once: every track plays on a thread of its own while projects are saved, loaded and automated,
/// tracks come and go, and an editor shows them all. Above all for the thread sanitizer.
TEST(Analyzer, ManyThreadsUseManyInstances)
{
    std::vector<std::unique_ptr<Instance>> instances;
    for (int i = 0; i < 16; ++i)
        instances.push_back(std::make_unique<Instance>());
    std::atomic<int> playing = 16;
    // Declared after all that the threads use. The jthreads join when they are destroyed, and that
    // happens first, so no thread outlives the instances or the counter.
    std::vector<std::jthread> threads;
    for (auto& instance : instances)
    {
        threads.emplace_back([&plugin = instance->plugin, &playing] {
            const Samples noise = MakeNoise(700, 3);
            for (int block = 0; block < 300; ++block)
            {
                // From 1 to 700 samples, which is all that the noise and the outputs hold.
                const int samples = 1 + block * 37 % 700;
                const std::uint8_t controller[] = {0xB0, 7, static_cast<std::uint8_t>(block & 127)};
                plugin.ProcessMIDIEvent(0, controller);
                Samples outputs[2] = {Samples(700), Samples(700)};
                const float* inputPointers[] = {noise.data(), noise.data()};
                float* outputPointers[] = {outputs[0].data(), outputs[1].data()};
                plugin.ProcessAudio(inputPointers, outputPointers, samples);
                // Must hold whatever the other threads do meanwhile, be it bypass, pause, another
                // sample rate or a newly loaded state.
                EXPECT_TRUE(std::equal(noise.begin(), noise.begin() + samples, outputs[0].begin()));
                std::this_thread::sleep_for(std::chrono::microseconds(200));
            }
            --playing;
        });
    }
    threads.emplace_back([&] {
        for (std::size_t i = 0; playing > 0; ++i)
        {
            const std::vector<std::byte> state = instances[i % 16]->plugin.StoreState();
            // Mostly the state goes to another instance, as with 1 to 7 or 2 to 14. When i is a
            // multiple of 8 both indices are the same, and an instance loads its own.
            EXPECT_TRUE(instances[i * 7 % 16]->plugin.LoadState(state));
            instances[i % 16]->plugin.SetHostSampleRate(i % 2 ? 48'000 : 96'000);
            instances[i % 16]->plugin.InitProcessing();
            // Joins the common list and leaves it again in every round, while the editor's thread
            // walks through it.
            const Instance passing;
        }
    });
    threads.emplace_back([&] {
        for (int i = 0; playing > 0; ++i)
        {
            ZyAudioPlugin& plugin = instances[static_cast<std::size_t>(i) % 16]->plugin;
            // Goes through all 258 parameters with values from 0 to 1, both ends included.
            plugin.SetParameter(i % 258, i % 100 / 99.0);
            plugin.SetBypass(i % 3 == 0);
            plugin.GetParameterValueName(i % 258);
            instances[0]->effect.GetTracks().SetPaused(i % 5 == 0);
        }
    });
    threads.emplace_back([&] {
        ZyQuorlithAudioEffectPlugin& effect = instances[3]->effect;
        while (playing > 0)
        {
            for (const auto& track : effect.GetTracks().GetTracks())
            {
                track->measured.GetSpectrum().GetCurve(0.1);
                ZyIntegratedLoudness().Update(track->measured.GetLoudness());
                effect.SetShown(*track, !effect.IsShown(*track));
                // Sets the look that is already there: a write that competes with the readers on
                // other threads.
                track->SetLook(track->GetLook());
            }
        }
    });
}
