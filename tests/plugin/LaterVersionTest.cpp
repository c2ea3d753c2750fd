#include "parameters/ZyParameterADSR.h"
#include "parameters/ZyParameterSignalGenerator.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/TemporarySettings.h"
#include "support/VersionedEffect.h"
#include "support/XmlItems.h"

#include <gtest/gtest.h>

namespace
{
using Levels = std::map<std::string, double>;

struct Version
{
    explicit Version(int version) : effect(*new VersionedEffect(version)) {}

    VersionedEffect& effect;
    ZyTarvelonAudioEffectPlugin plugin{"Test", std::unique_ptr<ZyAudioEffectPlugin>(&effect), {}};
};
} // namespace

TEST(LaterVersion, WhatItAddsHasItsDefaultInOlderProjects)
{
    const TemporarySettings home;
    const Levels slotA{{"Low", 0.9}, {"High", 0.3}}, slotB{{"Low", 0.8}, {"High", 0.1}};
    const Levels laterA{{"Air", 0.5}, {"Low", 0.9}, {"High", 0.3}, {"Meter", 0.5}};
    const Levels laterB{{"Air", 0.5}, {"Low", 0.8}, {"High", 0.1}, {"Meter", 0.5}};
    Version first(1), second(2);
    const auto forget = [&second] { second.effect.SetLevels({{"Air", 0}, {"Low", 0}, {"High", 0}, {"Meter", 0}}); };
    first.effect.SetLevels(slotA);
    first.plugin.SetSlot(1);
    first.effect.SetLevels(slotB);

    ASSERT_TRUE(second.plugin.LoadState(first.plugin.StoreState()));
    EXPECT_EQ(second.effect.GetLevels(), laterB) << "project";
    second.plugin.SetSlot(0);
    EXPECT_EQ(second.effect.GetLevels(), laterA) << "slot";
    forget();
    second.plugin.GetPresets().LoadPreset(first.plugin.GetPresets().MakePreset("Mine"));
    EXPECT_EQ(second.effect.GetLevels(), laterB) << "preset";
    forget();
    first.plugin.SetDefaultSettingsToCurrent();
    second.effect.LoadSettings(ZyPluginSettings::GetDefaultSettings().value());
    EXPECT_EQ(second.effect.GetLevels(), laterB) << "defaults";

    const Levels changed{{"Air", 0.2}, {"Low", 0.7}, {"High", 0.6}, {"Meter", 0.4}};
    second.effect.SetLevels(changed);
    const auto state = second.plugin.StoreState();
    ASSERT_TRUE(first.plugin.LoadState(state));
    EXPECT_EQ(first.effect.GetLevels(), (Levels{{"Low", 0.7}, {"High", 0.6}})) << "in the older version";
    forget();
    ASSERT_TRUE(second.plugin.LoadState(state));
    EXPECT_EQ(second.effect.GetLevels(), changed);
}

TEST(LaterVersion, ReadsWhatWasStoredBeforeItsNamesakesKeptTheirPlaces)
{
    const std::pair<const char*, Levels> cases[] = {
        {R"(<slot parameterLevel="0.9" encodedParameterHigh_x0020_-_x0020_Level="0.3"/>)",
         {{"Air", 0.5}, {"Low", 0.9}, {"High", 0.3}, {"Meter", 0.5}}},
        {R"(<own parameterLevel="0.2" encodedParameterLow_x0020_-_x0020_Level="0.7"
                 encodedParameterHigh_x0020_-_x0020_Level="0.6" encodedParameterMeter_x0020_-_x0020_Level="0.4"/>)",
         {{"Air", 0.2}, {"Low", 0.7}, {"High", 0.6}, {"Meter", 0.4}}},
        {R"(<oldest parameterLevel="0.9"/>)", {{"Air", 0.5}, {"Low", 0.9}, {"High", 0.9}, {"Meter", 0.9}}},
    };
    for (const auto& [settings, levels] : cases)
    {
        VersionedEffect effect(2);
        effect.LoadSettings(ParseXml(settings));
        EXPECT_EQ(effect.GetLevels(), levels) << settings;
    }
}

TEST(LaterVersion, AnEnvelopeThatItAddsDoesNotTakeThatOfANamesake)
{
    struct Fading : TestEffect
    {
        explicit Fading(std::vector<int> orders)
        {
            for (const int order : orders)
                fades.push_back(
                    &AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Fade", .order = order}));
        }
        std::vector<ZyParameterADSR*> fades;
    } first({0}), second({zyLaterOrder, 0, 0}), again({zyLaterOrder, 0, 0});
    using Attacks = std::vector<double>;
    const auto reload = [](const Fading& from, Fading& to) {
        ZyXMLItem settings;
        from.StoreSettings(settings);
        to.LoadSettings(settings);
        Attacks attacks;
        for (ZyParameterADSR* const fade : to.fades)
            attacks.push_back(fade->GetModel().attack);
        return attacks;
    };
    const auto setAttack = [](ZyParameterADSR& fade, double attack) {
        ZyAutomatedADSR slow;
        slow.attack = attack;
        fade.SetModel(slow);
    };
    const double usual = ZyAutomatedADSR().attack;
    setAttack(*first.fades[0], 3);
    EXPECT_EQ(reload(first, second), (Attacks{usual, 3, usual}));
    setAttack(*second.fades[0], 2);
    EXPECT_EQ(reload(second, again), (Attacks{2, 3, usual}));
    EXPECT_EQ(reload(second, first), Attacks{3});
}

TEST(LaterVersion, AStepSequencerThatItAddsPlaysItsFirstStepsInOlderProjects)
{
    ZySignalGenerator steps;
    steps.stepDepth = 1;
    steps.steps.values = {1, -1, 0.5};
    struct Stepping : TestEffect
    {
        explicit Stepping(const ZySignalGenerator& first)
            : steps(AddSpecialParameter<ZyParameterSignalGenerator>(
                  ZyParameterSpecialBase::Info{.name = "Steps"}, ZyParameterSignalGenerator::Harmonics::Hidden, first))
        {}
        ZyParameterSignalGenerator& steps;
    } effect(steps);
    steps.ComputeWaveform();
    EXPECT_EQ(effect.steps.GetPlayed().samples, steps.GetWaveform().samples);
    effect.steps.SetModel({});
    effect.LoadSettings(ZyXMLItem());
    EXPECT_EQ(effect.steps.GetPlayed().samples, steps.GetWaveform().samples);
}

TEST(LaterVersion, ItsParametersKeepTheirMIDIControllersInTheOlderOne)
{
    Version first(1), second(2);
    const auto bind = [&second](int controller, const char* name) {
        const ZyParameterList& list = second.plugin.GetParameterList();
        ZyController& bound = second.plugin.GetMIDIControllers().GetController(controller);
        bound.enabled.SetValue(1);
        bound.parameter.Bind(list, list.FindID(name).value());
    };
    const auto getIndex = [](Version& version, int controller) {
        return version.plugin.GetMIDIControllers().GetController(controller).parameter.GetIndex();
    };
    bind(0, "Air - Level");
    bind(1, "High - Level");
    ASSERT_TRUE(first.plugin.LoadState(second.plugin.StoreState()));
    EXPECT_EQ(getIndex(first, 0), ZyParameterBinding::unassigned);
    EXPECT_EQ(first.plugin.GetParameterID(getIndex(first, 1)), "High - Level");
    Version again(2);
    ASSERT_TRUE(again.plugin.LoadState(first.plugin.StoreState()));
    EXPECT_EQ(again.plugin.GetParameterID(getIndex(again, 0)), "Air - Level");
}

TEST(LaterVersion, AListOfItemsTakesTheValueOfTheNumberInItsPlaceButNotThatOfANamesake)
{
    struct Counting : TestEffect
    {
        ZyParameterInt& number = AddParameter<ZyParameterInt>(ZyParameterInfo{.name = "Order"}, 0, 4, 0);
    } first;
    struct Choosing : TestEffect
    {
        explicit Choosing(int order = 0)
            : items(AddParameter<ZyParameterEnum>(ZyParameterInfo{.name = "Order", .order = order},
                                                  std::vector<ZyString>{"First", "Second", "Third"}, 1))
        {}
        ZyParameterEnum& items;
    } second;
    struct Both : Choosing
    {
        Both() : Choosing(zyLaterOrder) {}
        ZyParameterInt& number = AddParameter<ZyParameterInt>(ZyParameterInfo{.name = "Order"}, 0, 4, 0);
    } third;
    first.number.SetValue(2);
    ZyXMLItem settings;
    first.StoreSettings(settings);
    second.LoadSettings(settings);
    third.LoadSettings(settings);
    EXPECT_EQ(second.items.GetValue(), 2);
    EXPECT_EQ(third.items.GetValue(), 1);
    EXPECT_EQ(third.number.GetValue(), 2);
}

TEST(LaterVersion, WhatItAddsDoesNotTakeTheValueOfAParameterThatComesAndGoes)
{
    struct Bands : TestEffect
    {
        explicit Bands(int version)
        {
            if (version == 2)
                master = &AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = "Level", .order = zyLaterOrder},
                                                         ZyFloatRange{});
            SetDynamicParameters({band});
        }
        std::shared_ptr<ZyParameter> band =
            std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = "Level"}, ZyFloatRange{});
        ZyParameter* master = nullptr;
    } first(1), second(2), again(2);
    const auto reload = [](const Bands& from, Bands& to) {
        ZyXMLItem settings;
        from.StoreSettings(settings);
        to.LoadSettings(settings);
    };
    first.band->SetValue(0.9);
    reload(first, second);
    EXPECT_EQ(second.band->GetValue(), 0.9);
    EXPECT_EQ(second.master->GetValue(), 0);
    second.master->SetValue(0.2);
    reload(second, again);
    EXPECT_EQ(again.band->GetValue(), 0.9);
    EXPECT_EQ(again.master->GetValue(), 0.2);
    first.band->SetValue(0);
    reload(second, first);
    EXPECT_EQ(first.band->GetValue(), 0.9);
}
