#include "core/files/ZyFile.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/Failure.h"
#include "support/TemporarySettings.h"
#include "support/TestEffect.h"

#include <gmock/gmock.h>

#include <thread>

namespace
{
/// Its user adds and removes bands, whose parameters are all called alike.
class Equalizer final : public TestEffect
{
public:
    static constexpr int all = 0b11111;

    struct Band
    {
        explicit Band(const ZyString& name)
            : parameters{std::make_shared<ZyParameterBool>(ZyParameterInfo{.name = name, .startsGroup = true}),
                         MakeNumber("Level"), MakeNumber("Frequency"), MakeNumber("Width"), MakeNumber("Slope")}
        {}
        static std::shared_ptr<ZyParameter> MakeNumber(const char* name)
        {
            return std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = name}, ZyFloatRange{});
        }
        Parameters parameters;
    };

    explicit Equalizer(int present)
    {
        for (const char* const name : {"Low", "Low mid", "Mid", "High mid", "High"})
            bands.emplace_back(name);
        chosen.SetValue(present);
    }

    ZyParameter& GetLevel(std::size_t band) { return *bands[band].parameters[1]; }

    std::vector<Band> bands;
    ZyParameterInt& chosen =
        AddParameter<ZyParameterInt>(ZyParameterInfo{.name = "Bands", .isExposed = false}, 0, all, 0);

private:
    void ParameterChanged(const ZyParameter& parameter) override
    {
        if (&parameter != &chosen)
            return;
        Parameters present;
        for (std::size_t i = 0; i < bands.size(); ++i)
            if (static_cast<int>(chosen.GetValue()) >> i & 1)
                std::ranges::copy(bands[i].parameters, std::back_inserter(present));
        SetDynamicParameters(present);
    }
};

struct Shell
{
    explicit Shell(int present, const char* name = "Equalizer")
        : effect(*new Equalizer(present)), plugin(name, std::unique_ptr<ZyAudioEffectPlugin>(&effect), {})
    {}

    Equalizer& effect;
    ZyTarvelonAudioEffectPlugin plugin;
};
} // namespace

TEST(DynamicParameters, ControllerStaysWithItsBandWhileOthersGoAndComesBackWithIt)
{
    const auto move = [](Shell& shell) {
        for (std::size_t i = 0; i < shell.effect.bands.size(); ++i)
            shell.effect.GetLevel(i).SetValue(0);
        shell.plugin.GetMIDIControllers().ApplyController(1, 1, 1);
        std::string moved;
        for (std::size_t i = 0; i < shell.effect.bands.size(); ++i)
            moved += shell.effect.GetLevel(i).GetValue() == 1 ? '1' : '0';
        return moved;
    };
    Shell shell(0b00111);
    ZyMIDIControllers& controllers = shell.plugin.GetMIDIControllers();
    controllers.controllersEnabled = true;
    controllers.GetController(0).enabled.SetValue(1);
    const int secondLevel = shell.plugin.GetParameterCount() + 6;
    controllers.GetController(0).parameter.Bind(shell.plugin.GetParameterList(), secondLevel);
    EXPECT_EQ(move(shell), "01000");
    const auto whole = shell.plugin.StoreState();
    const ZyXMLItem preset = shell.plugin.GetPresets().MakePreset("Mine");

    for (const auto& [present, moved] : {std::pair(0b00110, "01000"), {0b11101, "00000"}, {0b00010, "01000"}})
    {
        SCOPED_TRACE(present);
        shell.effect.chosen.SetValue(present);
        EXPECT_EQ(move(shell), moved);
        Shell again(Equalizer::all);
        ASSERT_TRUE(again.plugin.LoadState(shell.plugin.StoreState()));
        EXPECT_EQ(move(again), moved);
        again.effect.chosen.SetValue(Equalizer::all);
        EXPECT_EQ(move(again), "01000");
    }
    shell.effect.chosen.SetValue(0);
    shell.plugin.GetPresets().LoadPreset(preset);
    EXPECT_EQ(move(shell), "01000");
    shell.effect.chosen.SetValue(0);
    ASSERT_TRUE(shell.plugin.LoadState(whole));
    EXPECT_EQ(move(shell), "01000");
}

TEST(DynamicParameters, AreInTheLastGroupUntilTheyBeginOne)
{
    struct Adding : TestEffect
    {
        using TestEffect::SetDynamicParameters;
    } effect;
    const auto add = [](ZyParameterInfo info) { return std::make_shared<ZyParameterBool>(std::move(info)); };
    const ZyAudioEffectPlugin::Parameters added{add({.name = "A"}), add({.name = "Band", .startsGroup = true}),
                                                add({.name = "B"}), add({.name = "C", .endsGroup = true}),
                                                add({.name = "D"})};
    for (int round = 0; round < 2; ++round)
    {
        effect.SetDynamicParameters(added);
        std::string groups;
        for (const auto& parameter : added)
            groups += parameter->GetGroupText(0).ToUTF8() + ',';
        EXPECT_EQ(groups, "Voices,Band,Band,,,");
    }
}

TEST(DynamicParameters, ChangeTheirGroupWhileOthersReadIt)
{
    struct Moving : TestEffect
    {
        using TestEffect::SetDynamicParameters;
    } effect;
    const ZyString names[] = {"A group with a rather long name", "Another group, whose name is longer still"};
    const auto makeGroup = [](const ZyString& name) {
        return std::make_shared<ZyParameterBool>(ZyParameterInfo{.name = name, .startsGroup = true});
    };
    const auto first = makeGroup(names[0]), second = makeGroup(names[1]);
    const auto level = std::make_shared<ZyParameterBool>(ZyParameterInfo{.name = "Level"});
    effect.SetDynamicParameters({first, level});
    std::atomic<bool> isReading = true;
    const std::jthread reader([&] {
        for (int i = 0; i < 10'000; ++i)
            EXPECT_THAT(level->GetGroupText(0), testing::AnyOf(names[0], names[1]));
        isReading = false;
    });
    for (int round = 0; isReading; ++round)
        effect.SetDynamicParameters({round % 2 == 0 ? second : first, level});
}

TEST(DynamicParameters, FoldersOfPresetsAreImportedHoweverManyTheyHave)
{
    const TemporarySettings home;
    const ZyString path = ZyFile::FromNative(home.GetPath() / "mine.zypresets");
    const auto exportFrom = [&path](Shell& shell) {
        const ZyPresetManager& presets = shell.plugin.GetPresets();
        const ZyPresetList& list = presets.GetList();
        const ZyListedItem folder = list.AddFolder(*list.Open(), "Mine"); // Unlike a whole list, it names no kind.
        list.ExportFolder(*list.AddPreset(*folder, presets.MakePreset("Flat"))->GetParent(), path);
    };
    const auto importInto = [&path](Shell& shell) {
        return GetFailure([&] { shell.plugin.GetPresets().ReadArchive(path); });
    };
    Shell none(0), one(1), all(Equalizer::all), ofAnotherPlugin(Equalizer::all, "Delays");
    for (Shell* const from : {&none, &one, &all})
    {
        exportFrom(*from);
        for (Shell* const to : {&none, &one, &all})
            EXPECT_EQ(importInto(*to), "no failure")
                << from->effect.chosen.GetValue() << " into " << to->effect.chosen.GetValue();
    }
    exportFrom(ofAnotherPlugin);
    EXPECT_THAT(importInto(none), testing::EndsWith("holds no presets of this kind."));
    EXPECT_TRUE(none.plugin.GetPresets().MakePreset().HasAttribute("ZyPlugin"))
        << "An effect may store only what is in use.";
}
