/*
 * Stores an effect's settings and loads them again under names that clash, are empty or are
 * awkward in XML, and compares the values. AwkwardEffect numbers its parameters in order, so a
 * swap between namesakes shows as a wrong number. Its values pass through project state, slots,
 * presets and default settings, and through a bare effect's StoreSettings and LoadSettings. The
 * tests in the middle deal with presets of one parameter group. At the end, GreedyEffect gives its
 * own attributes and sub-items the names that the framework stores beside them.
 */
#include "core/files/ZyFile.h"
#include "parameters/ZyPanelParameters.h"
#include "parameters/ZyParameterADSR.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "presets/ZyPresetManager.h"
#include "support/Failure.h"
#include "support/TemporarySettings.h"
#include "support/TestEffect.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>

#include <map>
#include <random>

namespace
{
const ZyString longName = std::string(3000, 'x');

/// What makers of effects call their parameters, and what XML takes for equal or can't hold. Three of them are names
/// of TestEffect's, or written like one.
const std::vector<ZyString> awkwardNames = {"Low Gain",
                                            "Low gain",
                                            "Low_x0020_Gain",
                                            "Wet/Dry",
                                            "Mix %",
                                            "Gain (dB)",
                                            "Gain",
                                            "GAIN",
                                            "ModeEnum",
                                            "",
                                            "",
                                            "3 bands",
                                            "3",
                                            "Höhe",
                                            "Hohe",
                                            "Größe\t2",
                                            "What?! Ha",
                                            "\"Loud\" & <soft>",
                                            "it's",
                                            "a=b",
                                            "a!b",
                                            "\uFEFFGain",
                                            longName,
                                            longName + "y",
                                            longName + " y"};

// The tests work out expected values from places in numbers: the 25 awkward names are at 0 to 24,
// the group's four at 25 to 28 and the dynamic ones at 29 to 32. A parameter added in between
// shifts them.
class AwkwardEffect final : public TestEffect
{
public:
    AwkwardEffect()
    {
        for (const ZyString& name : awkwardNames)
            numbers.push_back(&AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{0, 1000}));
        AddParameter<ZyParameterGroup>(ZyParameterInfo{.name = "Detune"});
        for (const char* name : {"Detune 1", "Detune 2", "Fine detune 1", "Detune"})
            numbers.push_back(&AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{0, 1000}));
        for (const char* name : {"Höhe", "HOHE", "Höhe", "a/b", "\uFEFFHöhe"})
            notes.push_back(&AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = name}));
        const auto added = [](const char* name) {
            return std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{0, 1000});
        };
        const Parameters dynamic{added("Low Gain"), added("Gain"), added("Gain"), added("New")};
        // These are plain pointers, so the effect has to hold the parameters once dynamic is gone.
        for (const auto& parameter : dynamic)
            numbers.push_back(parameter.get());
        SetDynamicParameters(dynamic);
    }

    // Each value is one higher than the one before. Set(1) gives the numbers 1 to 33 and the
    // attacks 34 to 38, so no two agree.
    void Set(double first)
    {
        for (ZyParameter* const number : numbers)
            number->SetValue(first++);
        for (ZyParameterADSR* const note : notes)
        {
            ZyAutomatedADSR adsr;
            adsr.attack = first++;
            note->SetModel(adsr);
        }
    }

    std::vector<double> GetValues() const
    {
        std::vector<double> values;
        for (const ZyParameter* const number : numbers)
            values.push_back(number->GetValue());
        for (ZyParameterADSR* const note : notes)
            values.push_back(note->GetModel().attack);
        return values;
    }

    std::vector<ZyParameter*> numbers;
    std::vector<ZyParameterADSR*> notes;
};

struct AwkwardShell
{
    // This has to be initialized before plugin, which takes ownership of the object through its
    // address. The reference is valid only as long as plugin lives.
    AwkwardEffect& effect = *new AwkwardEffect;
    ZyTarvelonAudioEffectPlugin plugin{"Wet/Dry & more", std::unique_ptr<ZyAudioEffectPlugin>(&effect), {}};
};

// The values come out of a real effect, so whatever a parameter does to a value it is given
// affects both sides of a comparison.
std::vector<double> CountFrom(double first)
{
    AwkwardEffect effect;
    effect.Set(first);
    return effect.GetValues();
}
} // namespace

TEST(SettingNames, ParametersComeBackWhateverTheyAreCalled)
{
    const TemporarySettings home;
    AwkwardShell first, second, third;
    // The slot active at first gets 1 and up, slot 3 gets 100 and up. The state has to carry both:
    // second shows slot 3 right after loading, and the other values once it switches to slot 0.
    first.effect.Set(1);
    first.plugin.SetSlot(3);
    first.effect.Set(100);
    ASSERT_TRUE(second.plugin.LoadState(first.plugin.StoreState()));
    EXPECT_EQ(second.effect.GetValues(), CountFrom(100)) << "project";
    second.plugin.SetSlot(0);
    EXPECT_EQ(second.effect.GetValues(), CountFrom(1)) << "slot";

    const ZyPresetList& list = first.plugin.GetPresets().GetList();
    // first is still in slot 3, so the preset holds 100 and up.
    list.AddPreset(*list.Open(), first.plugin.GetPresets().MakePreset("Mine"));
    third.plugin.GetPresets().StepPreset(1);
    EXPECT_EQ(third.effect.GetValues(), CountFrom(100)) << "preset";

    // second is in slot 0 by now, so 1 and up become the defaults. third still has 100 and up from
    // the preset, so each of its values has to change.
    second.plugin.SetDefaultSettingsToCurrent();
    ZyPluginSettings::SetDefaultSize("Wet/Dry & more", ZySize{700, 500});
    const std::optional<ZyXMLItem> defaults = ZyPluginSettings::GetDefaultSettings();
    ASSERT_TRUE(defaults);
    third.effect.LoadSettings(*defaults);
    EXPECT_EQ(third.effect.GetValues(), CountFrom(1)) << "default settings";
}

TEST(SettingNames, NumbersAndChoicesThatShareANameComeBack)
{
    struct Namesakes : TestEffect
    {
        // Each of eight rounds adds a number or a choice called Rate or Gain, and in about a third
        // of them a group goes before it. So namesakes of both kinds can meet within a group and
        // across groups. The seed alone decides the outcome, so the seed that a failure prints
        // brings back the same effect.
        explicit Namesakes(unsigned seed)
        {
            std::minstd_rand random(seed);
            for (int i = 0; i < 8; ++i)
            {
                if (random() % 3 == 0)
                    AddParameter<ZyParameterGroup>(ZyParameterInfo{.name = random() % 2 ? "Echo" : "Chorus"});
                const ZyParameterInfo info{.name = random() % 2 ? "Rate" : "Gain"};
                if (random() % 2)
                    AddParameter<ZyParameterFloat>(info, ZyFloatRange{});
                else
                    AddParameter<ZyParameterEnum>(info, std::vector<ZyString>{"1/4", "1/8", "1/16"}, 1);
            }
            for (const auto& parameter : GetParameters())
                parameter->SetNormalizedValue(static_cast<double>(random() % 9) / 8);
        }
        std::vector<double> GetValues() const
        {
            std::vector<double> values;
            for (const auto& parameter : GetParameters())
                values.push_back(parameter->GetValue());
            return values;
        }
    };
    for (unsigned seed = 1; seed <= 300; ++seed)
    {
        Namesakes effect(seed);
        const std::vector<double> before = effect.GetValues();
        ZyXMLItem settings;
        effect.StoreSettings(settings);
        // Otherwise the old values would still be there, and a load that did nothing would pass.
        for (const auto& parameter : effect.GetParameters())
            parameter->SetValue(parameter->GetDefault());
        effect.LoadSettings(settings);
        EXPECT_EQ(effect.GetValues(), before) << seed;
    }
}

TEST(SettingNames, AGroupsPresetKeepsParametersApartThatDifferInTheirNumbers)
{
    AwkwardEffect effect;
    effect.Set(1);
    // This finds the group and not its member of the same name, which was added later.
    const auto group = std::ranges::find(effect.GetParameters(), ZyString("Detune"),
                                         [](const auto& each) { return each->GetInfo().name; });
    const int first = static_cast<int>(group - effect.GetParameters().begin());
    ZyXMLItem preset("preset");
    effect.StoreParameterGroup(first, preset);
    // The group's four now hold 525 to 528, and the load has to bring back 26 to 29. Everything
    // else, the dynamic parameters right behind the group included, keeps its value from this
    // call.
    effect.Set(500);
    effect.LoadParameterGroup(first, preset);
    std::vector<double> expected = CountFrom(500);
    std::ranges::copy_n(CountFrom(1).begin() + std::ssize(awkwardNames), 4,
                        expected.begin() + std::ssize(awkwardNames));
    EXPECT_EQ(effect.GetValues(), expected);
}

TEST(SettingNames, AGroupsPresetLeavesDefaultsToWhatAnotherGroupHasMore)
{
    struct Groups : TestEffect
    {
        Groups()
        {
            // Makes Voice, Detune 1, Voice, Detune 1, Detune 2. The third round finds two detunes
            // and starts no group, so the second group has one parameter more than the first.
            for (const char* name : {"Detune 1", "Detune 1", "Detune 2"})
            {
                if (detunes.size() < 2)
                    AddParameter<ZyParameterGroup>(ZyParameterInfo{.name = "Voice"});
                detunes.push_back(&AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{0, 9}));
            }
        }
        std::vector<ZyParameter*> detunes;
    } effect;
    // Counted from the end, as TestEffect's own parameters come before these five. So first is the
    // first Voice, and first + 2 the second.
    const int first = static_cast<int>(effect.GetParameters().size()) - 5;
    effect.detunes[0]->SetValue(7);
    ZyXMLItem preset("preset");
    effect.StoreParameterGroup(first, preset);
    effect.LoadParameterGroup(first + 2, preset);
    EXPECT_EQ(effect.detunes[1]->GetValue(), 7);
    EXPECT_EQ(effect.detunes[2]->GetValue(), 0);
}

TEST(SettingNames, PresetsAreForAParameterThatBeginsAGroup)
{
    struct NoGroup : TestEffect
    {
        NoGroup() { AddGroupPresets(gain, "Gains"); }
    };
    EXPECT_EQ(GetFailure([] { NoGroup(); }), "\"Gain\" begins no group that could have presets.");
    struct Dynamic : TestEffect
    {
        Dynamic()
        {
            // This one does start a group, but as a dynamic parameter it is turned down with the
            // same message.
            const auto band = std::make_shared<ZyParameterBool>(ZyParameterInfo{.name = "Band", .startsGroup = true});
            SetDynamicParameters({band});
            AddGroupPresets(*band, "Bands");
        }
    };
    EXPECT_EQ(GetFailure([] { Dynamic(); }), "\"Band\" begins no group that could have presets.")
        << "They would store nothing.";
}

TEST(SettingNames, AGroupImportsNoPresetsOfAnotherKindOfGroup)
{
    struct Groups : TestEffect
    {
        Groups() { AddGroupPresets(voices, "Voices"); }
    } effect;
    const TemporaryFolder folder;
    const ZyString path = ZyFile::FromNative(folder.GetPath() / "group.zypresets");
    // Wraps the preset in a list, writes that to the file and lets the group read it. The result
    // is the failure's text, or "no failure" where the reading went well.
    const auto import = [&](const ZyXMLItem& preset) {
        ZyXMLItem list("list");
        list.AddSubItem({}).CopyFrom(preset);
        ZyXML::WriteFile(list, path);
        return GetFailure([&] { effect.GetGroupPresets(effect.voices)->ReadArchive(path); });
    };
    EXPECT_EQ(import(effect.GetGroupPresets(effect.voices)->MakePreset("Mine")), "no failure");
    EXPECT_THAT(import(ParseXml("<preset name='Filter' parameterCutoff='1'><EffectSettings/></preset>")),
                testing::EndsWith("holds no presets of this kind."));
}

TEST(SettingNames, WhatOlderVersionsCouldReadKeepsItsPlace)
{
    AwkwardEffect effect;
    effect.Set(1);
    ZyXMLItem item("settings");
    effect.StoreSettings(item);
    for (const char* name : {"Low_x0020_Gain", "", "3", "Höhe", "it's"})
    {
        // find gives the first of several namesakes, and Set(1) gave that its place plus one. So
        // of the two empty names, the one at place 9 must be in the plain attribute, with 10 and
        // not 11.
        const auto place = std::ranges::find(awkwardNames, ZyString(name)) - awkwardNames.begin();
        EXPECT_EQ(item.GetAttribute("parameter" + ZyString(name)).ToDouble(), place + 1) << name;
    }

    // One entry serves several namesakes here. The attribute reaches both TestEffect's gain and
    // numbers[6], and the item called hohe reaches notes[2], which is written Höhe.
    effect.LoadSettings(
        ParseXml(R"(<settings parameterGain="0.5"><SpecialParameter name="hohe" Attack="3"/></settings>)"));
    EXPECT_EQ(effect.gain.GetValue(), 0.5);
    EXPECT_EQ(effect.numbers[6]->GetValue(), 0.5) << "older versions kept one value for all of a name";
    EXPECT_EQ(effect.notes[2]->GetModel().attack, 3);
}

namespace
{
/// Its own settings have the names of whatever the framework stores.
class GreedyEffect final : public TestEffect
{
public:
    explicit GreedyEffect(std::map<ZyString, ZyString> own = {}) : attributes(own), subItems(own) {}

    // Loading goes through the names that are already in these maps, so a name must be put in
    // before a load can bring its value.
    std::map<ZyString, ZyString> attributes, subItems;

private:
    void Store(ZyXMLItem& item) const override
    {
        for (const auto& [name, value] : attributes)
            if (!value.IsEmpty()) // Its usual value.
                item.SetAttribute(name, value);
        for (const auto& [name, value] : subItems)
            if (!value.IsEmpty())
                item.GetOrAddSubItem(name).SetAttribute("Own", value);
    }

    std::function<void()> PrepareLoad(const ZyXMLItem& item) override
    {
        // The function refers to item without copying it, so it has to run while item still
        // exists.
        return [this, &item] {
            for (auto& [name, value] : attributes)
                value = item.GetAttribute(name);
            // A sub-item without Own is the framework's. "not own" equals neither "own" nor the
            // empty value, so a mix-up fails the comparison.
            for (auto& [name, value] : subItems)
                value = item.FindSubItem(name) ? item.GetRequiredSubItem(name).GetAttribute("Own", "not own") : "";
        };
    }
};

struct GreedyShell
{
    // The framework's settings are changed so that their names turn up in the stored state.
    // CollectFrameworksNames finds its names there, and one that the state lacks isn't tried.
    explicit GreedyShell(const std::map<ZyString, ZyString>& own) : effect(*new GreedyEffect(own))
    {
        plugin.SetSlot(2);
        plugin.SetBypass(true);
        plugin.SetChannelMode(ZyChannelMode::Surround);
        plugin.SetGlideStep(8);
        plugin.SetParameter(plugin.GetParameterCount() - 1, 0.5);
        plugin.SetParameter(plugin.GetParameterCount() - 2, 0.5);
        plugin.GetMIDIControllers().controllersEnabled = plugin.GetMIDIControllers().noteControllersEnabled = true;
        plugin.GetMIDIControllers().GetController(0).enabled.SetValue(1);
    }

    GreedyEffect& effect;
    ZyTarvelonAudioEffectPlugin plugin{"Test", std::unique_ptr<ZyAudioEffectPlugin>(&effect), {.surround = true}};
};

// The effect gets no settings of its own here, so that the names found aren't its own. "name" is
// added by hand because presets carry it, as the test below checks.
std::map<ZyString, ZyString> CollectFrameworksNames()
{
    std::map<ZyString, ZyString> names{{"name", "own"}};
    const ZyXMLItem item = ReadXml(GreedyShell({}).plugin.StoreState());
    // Names with "parameter" in them are left out, since the values of parameters are stored that
    // way, as in parameterGain.
    for (const ZyAttribute& each : item.GetAttributes())
        if (!each.name.Find(u"parameter"))
            names[each.name] = "own";
    for (const auto& each : item.GetSubItems())
        names[each->GetName()] = "own";
    return names;
}
} // namespace

TEST(SettingNames, AnEffectsOwnSettingsMayBeCalledLikeTheFrameworks)
{
    const std::map<ZyString, ZyString> own = CollectFrameworksNames();
    ASSERT_TRUE(own.contains("Bypass") && own.contains("PresetIndex") && own.contains("Preset7"));
    GreedyShell shell(own);
    const std::vector<std::byte> state = shell.plugin.StoreState();
    ZyTarvelonAudioEffectPlugin loaded("Test", std::make_unique<GreedyEffect>(), {.surround = true});
    auto& effect = static_cast<GreedyEffect&>(loaded.GetEffect());
    // Creates the names, without which GreedyEffect would load nothing, with a value that differs
    // from the expected "own".
    for (const auto& [name, value] : own)
        effect.attributes[name] = effect.subItems[name] = "before";
    ASSERT_TRUE(loaded.LoadState(state));
    EXPECT_EQ(effect.attributes, own);
    EXPECT_EQ(effect.subItems, own);
    // The clash must not harm the framework's values either, and storing again has to give the
    // same bytes.
    EXPECT_EQ(loaded.GetSlot(), 2);
    EXPECT_TRUE(loaded.IsBypassed());
    EXPECT_EQ(loaded.StoreState(), state);
    EXPECT_EQ(shell.plugin.GetPresets().MakePreset("Mine").GetAttribute("name"), "Mine");

    // With empty values the effect stores nothing under these names, while the framework still
    // does. Loading must give the effect its empty values back, and not the framework's Bypass,
    // for example.
    std::map<ZyString, ZyString> usual = own;
    for (auto& [name, value] : usual)
        value.Clear();
    GreedyShell leaving(usual);
    const auto expectUsual = [&](const char* when) {
        EXPECT_EQ(leaving.effect.attributes, usual) << when;
        EXPECT_EQ(leaving.effect.subItems, usual) << when;
    };
    ASSERT_TRUE(leaving.plugin.LoadState(leaving.plugin.StoreState()));
    expectUsual("project");
    leaving.plugin.GetPresets().LoadPreset(leaving.plugin.GetPresets().MakePreset("Mine"));
    expectUsual("preset");
    leaving.plugin.SetPreviousSlot();
    leaving.plugin.SetPreviousSlot();
    expectUsual("slot");

    // Nothing in these settings tells whose Bypass it is, so the effect takes the 1. The name has
    // to be in the map before the load.
    GreedyEffect older;
    older.attributes["Bypass"] = "own";
    older.LoadSettings(ParseXml(R"(<settings Bypass="1"/>)"));
    EXPECT_EQ(older.attributes["Bypass"], "1") << "older versions mixed them";
}
