#include "io/ZyConfigurationFile.h"
#include "parameters/ZyParameterSignalGenerator.h"
#include "plugin/editor/Frame.h"
#include "support/ComesTrue.h"
#include "support/TestServer.h"

namespace
{
void AddPreset(ZyPresetManager& presets) { presets.GetList().AddPreset(ZyXMLItem(), presets.MakePreset("Mine")); }

/// One for each number of voices.
void AddPresets(const Frame& frame, std::initializer_list<int> voices)
{
    for (const int count : voices)
    {
        frame.effect->voices.SetValue(count);
        AddPreset(frame.plugin->GetPresets());
    }
}

class EffectWithParts final : public TestEffect
{
public:
    EffectWithParts() { AddGroupPresets(voices, "Voices"); }

    ZyParameterSignalGenerator& AddGenerator(const char* name, unsigned weight)
    {
        return AddSpecialParameter<ZyParameterSignalGenerator>(
            ZyParameterSpecialBase::Info{.name = name, .randomWeight = weight},
            ZyParameterSignalGenerator::Harmonics::Hidden);
    }

    ZyParameterSignalGenerator &always = AddGenerator("Always", 1), &never = AddGenerator("Never", 0);
};
} // namespace

GUI_TEST(Presets, TheHeaderStepsAndTheHostHearsOfIt)
{
    User user;
    Frame frame;
    AddPresets(frame, {1, 8, 3});
    user.ClickCaption(*frame.window, "presetnext");
    EXPECT_EQ(frame.effect->voices.GetValue(), 8);
    EXPECT_EQ(frame.automation.size(), 1u) << "only of what has changed";

    Frame reopened;
    reopened.plugin->LoadState(frame.plugin->StoreState());
    reopened.plugin->GetPresets().StepPreset(1);
    EXPECT_EQ(reopened.effect->voices.GetValue(), 3);
}

GUI_TEST(Presets, TriggersAndMIDIStepWithoutAnEditorOrTheGuiThread)
{
    User user;
    Frame frame, other;
    frame.window->CloseEditor();
    AddPresets(frame, {1, 2, 3});
    const auto awaitPreset = [&presets = frame.plugin->GetPresets()](int index) {
        EXPECT_TRUE(ComesTrue([&] { return presets.GetCurrent().index == index; }));
    };

    float samples[64]{};
    float* const buffers[8]{samples, samples};
    frame.plugin->SetParameter(frame.plugin->GetParameterCount() - 1, 1);
    frame.plugin->ProcessAudio(buffers, buffers, 64);
    awaitPreset(1);
    EXPECT_EQ(frame.effect->voices.GetValue(), 2);

    frame.plugin->GetPresetController().enabled = true;
    const std::uint8_t falls[]{0xB0, 0, 0};
    frame.plugin->ProcessMIDIEvent(0, falls);
    awaitPreset(0);
    EXPECT_EQ(frame.effect->voices.GetValue(), 1);
    EXPECT_EQ(other.effect->voices.GetValue(), 4);
}

GUI_TEST(Presets, MIDIPresetsHoldTheControllersAlone)
{
    User user;
    Frame frame;
    ZyMIDIControllers& controllers = frame.plugin->GetMIDIControllers();
    controllers.GetController(4).enabled.SetValue(1);
    AddPreset(frame.plugin->GetControllerPresets());
    EXPECT_TRUE(exists(user.GetPath("config/Tarvelon/TestControllerspresets.xml")));

    controllers.GetController(4).enabled.SetValue(0);
    controllers.controllersEnabled = true;
    frame.effect->voices.SetValue(7);
    user.ClickCaption(user.Choose(frame, MIDISettingsRow), "presetnext");
    EXPECT_TRUE(controllers.GetController(4).enabled.IsOn());
    EXPECT_TRUE(controllers.controllersEnabled);
    EXPECT_EQ(frame.effect->voices.GetValue(), 7);
}

GUI_TEST(Presets, MixingReachesGeneratorsAndGroups)
{
    User user;
    auto* const effect = new EffectWithParts;
    const auto plugin = std::make_shared<ZyTarvelonAudioEffectPlugin>("Test", std::unique_ptr<TestEffect>(effect),
                                                                      ZyTarvelonAudioEffectPlugin::Options{});
    EXPECT_FALSE(plugin->GenerateRandomSettingsSmart());
    for (const int number : {1, 2})
    {
        effect->gain.SetValue(number / 4.0);
        AddPreset(plugin->GetPresets());
    }
    effect->voices.SetValue(7);
    ZySignalGenerator generator;
    generator.shape = 0.25;
    ZyPresetManager generators({"ZySignalGenerator", [&](ZyXMLItem& item) { generator.StoreToXml(item); }, {}});
    for (ZyPresetManager* const presets :
         {&generators, &generators, effect->GetGroupPresets(effect->voices), effect->GetGroupPresets(effect->voices)})
        AddPreset(*presets);

    effect->gain.SetValue(2);
    EXPECT_TRUE(plugin->GenerateRandomSettingsSmart());
    EXPECT_LE(effect->gain.GetValue(), 0.5);
    EXPECT_EQ(effect->voices.GetValue(), 7);
    EXPECT_EQ(effect->always.GetModel().shape, 0.25);
    EXPECT_EQ(effect->never.GetModel().shape, ZySignalGenerator().shape);

    effect->voices.SetValue(1);
    ZyStartStyle();
    ZyEditorWindow window(plugin, ZySize{800, 450}, nullptr);
    window.OpenIn(1);
    user.ClickCaption(ZyFindControl(window, "Group1"), "Random");
    EXPECT_EQ(effect->voices.GetValue(), 7);
    window.CloseEditor();
}

GUI_TEST(Presets, ExchangeNowWorksWhileTheExchangeIsOff)
{
    User user;
    Frame frame;
    const TestServer server(
        R"(reply(__import__('zlib').compress(b'<r><preset name="N" ExchangeIndex="1"/></r>').hex()))");
    ZyConfigurationFile::ForAllPlugins().Change(
        [&](ZyXMLItem& item) { item.SetAttribute("WebServiceHost", server.GetHost()); });
    const ZyWindow& settings = user.Choose(frame, SettingsRow);
    for (const char* const result : {"1 presets have been added.", "There are no new presets available."})
    {
        user.WhenModal([&](ZyWindow& progress) {
            User::WaitUntil([&] { return !progress.IsOpen(); });
            user.ExpectMessage(result);
        });
        user.Click(ZyFindControl(settings, "onlinepresetexchangenow"));
    }

    const auto& exchangesOnline = frame.plugin->GetPresets().GetKind().exchangesOnline;
    EXPECT_FALSE(exchangesOnline());
    user.Click(ZyFindControl(settings, "enableonlinepresetexchange"));
    EXPECT_TRUE(exchangesOnline());
}
