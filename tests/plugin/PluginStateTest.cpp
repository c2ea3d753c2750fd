#include "core/ZyException.h"
#include "core/text/ZyEncoding.h"
#include "parameters/ZyPanelParameters.h"
#include "parameters/ZyParameterADSR.h"
#include "parameters/ZyParameterEnvelope.h"
#include "parameters/ZyParameterSignalGenerator.h"
#include "plugin/ZyHostNotices.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "presets/ZyPresetElements.h"
#include "support/ChildProcess.h"
#include "support/ComesTrue.h"
#include "support/DeafHost.h"
#include "support/LockCounter.h"
#include "support/TemporarySettings.h"
#include "support/TestEffect.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <barrier>
#include <clocale>
#include <random>
#include <thread>

using State = std::vector<std::byte>;

namespace
{
/// Has settings of its own that may be damaged.
class PickyEffect final : public TestEffect
{
    std::function<void()> PrepareLoad(const ZyXMLItem& item) override
    {
        if (item.HasAttribute("Damaged"))
            throw ZyException("Damaged.");
        return [] {};
    }
};

/// Tells when its settings are being loaded.
struct WatchedEffect final : TestEffect
{
    std::function<void()> PrepareLoad(const ZyXMLItem&) override
    {
        return [this] {
            if (onLoad)
                onLoad();
        };
    }
    std::function<void()> onLoad;
};

struct Shell
{
    explicit Shell(const ZyAudioEffectPluginToAudioPluginAdapter::Options& options = {})
        : Shell(new PickyEffect, options)
    {}
    explicit Shell(TestEffect* newEffect, const ZyAudioEffectPluginToAudioPluginAdapter::Options& options = {})
        : effect(*newEffect), plugin("Test", std::unique_ptr<ZyAudioEffectPlugin>(newEffect), options)
    {}

    TestEffect& effect;
    ZyTarvelonAudioEffectPlugin plugin;
};

using Edits = std::vector<std::pair<int, double>>;

struct ListeningHost final : DeafHost
{
    void SendAutomation(int index, double value) override { edits.emplace_back(index, value); }
    Edits edits;
};

/// Something of every kind is set.
State MakeState()
{
    Shell shell;
    shell.plugin.SetSlot(2);
    shell.effect.gain.SetValue(1 / 3.0);
    shell.effect.voices.SetValue(7);
    shell.effect.mode.SetValue(1);
    shell.effect.hidden.SetValue(1);
    shell.plugin.SetBypass(true);
    shell.plugin.SetChannelMode(ZyChannelMode::MidSide);
    ZyController& controller = shell.plugin.GetMIDIControllers().GetController(4);
    controller.enabled.SetValue(1);
    controller.value.SetValue(0.123456789);
    shell.plugin.GetPresetController().enabled = true;
    return shell.plugin.StoreState();
}

std::span<const std::byte> AsBytes(std::string_view text) { return std::as_bytes(std::span(text)); }

/// With a setting of many elements.
struct Drawing final : TestEffect
{
    void Store(ZyXMLItem& item) const override
    {
        for (std::size_t i = 0; i < dots; ++i)
            item.AddSubItem("d");
    }

    std::function<void()> PrepareLoad(const ZyXMLItem& item) override
    {
        return [this, count = std::ranges::distance(item.GetSubItems("d"))] { dots = static_cast<std::size_t>(count); };
    }

    std::size_t dots = 0;
};

/// With all slots as they were stored before large projects had them packed.
State Unpack(const State& state)
{
    ZyXMLItem settings = ReadXml(state);
    for (const auto& slot : settings.GetSubItems())
    {
        const ZyString name = slot->GetName();
        *slot = ZyGetPresetContent(*slot);
        slot->SetName(name);
    }
    ZyMemoryStream stream;
    ZyXML::Write(settings, stream, ZyXML::Layout::Compact);
    return stream.TakeData();
}
} // namespace

TEST(PluginState, ComesBackByteForByteInAnyLocale)
{
    const State state = MakeState();
    for (const char* locale : {"C", "de_DE.UTF-8"})
    {
        ASSERT_NE(std::setlocale(LC_ALL, locale), nullptr) << locale;
        Shell shell;
        const unsigned revision = shell.plugin.GetSettingsRevision();
        EXPECT_TRUE(shell.plugin.LoadState(state));
        EXPECT_NE(shell.plugin.GetSettingsRevision(), revision);
        EXPECT_EQ(shell.plugin.StoreState(), state) << locale;
        EXPECT_EQ(MakeState(), state) << locale;
        EXPECT_NEAR(shell.effect.gain.GetValue(), 1 / 3.0, 1e-12);
        EXPECT_EQ(shell.plugin.GetSlot(), 2);
        EXPECT_TRUE(shell.plugin.IsBypassed());
    }
    std::setlocale(LC_ALL, "C");
}

TEST(PluginState, AFreshInstanceWritesTheKnownForm)
{
    const ZyXMLItem item = ReadXml(Shell().plugin.StoreState());
    EXPECT_EQ(item.GetName(), "settings");
    EXPECT_EQ(item.GetAttribute("Version"), "461312");
    EXPECT_EQ(item.GetAttribute("ChannelMode"), "Left + Right");
    EXPECT_EQ(item.GetAttribute("MaxLFOBlockSize"), "32");
    EXPECT_EQ(item.GetAttribute("PresetIndex"), "0");
    EXPECT_EQ(item.GetAttribute("CurrentPresetIndex"), "0");
    EXPECT_EQ(item.GetAttribute("parameterGain"), "1");
    EXPECT_EQ(item.GetAttribute("parameterModeEnum"), "Low");
    for (const char* name : {"Bypass", "ControllersEnabled", "NoteControllersEnabled", "CurrentPresetMark"})
        EXPECT_FALSE(item.HasAttribute(name)) << name;
    EXPECT_TRUE(item.FindSubItem("PreviousNextPresetController"));
    EXPECT_FALSE(item.FindSubItem("Preset0"));
    EXPECT_EQ(item.GetRequiredSubItem("Preset7").GetAttribute("parameterGain"), "1");
}

TEST(PluginState, DamagedStateIsRefusedWhole)
{
    const State good = MakeState();
    Shell shell;
    shell.effect.gain.SetValue(0.25);
    const State before = shell.plugin.StoreState();
    const auto expectRefusal = [&](std::span<const std::byte> state, const auto& what) {
        EXPECT_FALSE(shell.plugin.LoadState(state)) << what;
        ASSERT_EQ(shell.plugin.StoreState(), before) << what;
    };
    for (std::size_t length = 0; length < good.size(); length += 7)
        expectRefusal(std::span(good).first(length), length);
    expectRefusal(std::span(good).first(good.size() - 1), "all but the last byte");
    std::minstd_rand random(1);
    for (int round = 0; round < 200; ++round)
    {
        State noise(random() % 300);
        for (std::byte& byte : noise)
            byte = std::byte(random());
        expectRefusal(noise, round);
        State flipped = good;
        flipped[random() % flipped.size()] ^= std::byte(1 << random() % 8);
        if (shell.plugin.LoadState(flipped)) // Some bits mean nothing.
        {
            ASSERT_EQ(shell.plugin.StoreState(), good) << round;
            ASSERT_TRUE(shell.plugin.LoadState(before));
        }
        ASSERT_EQ(shell.plugin.StoreState(), before) << round;
    }
    expectRefusal(AsBytes("<settings Version=\"1\""), "cut text");
    expectRefusal(AsBytes(R"(<settings parameterGain="2" Damaged="1"/>)"), "what the effect refuses");
    const std::string wide = ZyEncoding::GetCodec("utf-16").Encode(u"<settings><Preset1 \uFEFF='1'/></settings>");
    expectRefusal(AsBytes("\xFF\xFE" + wide), "a name that can't be saved again");
}

TEST(PluginState, DamagedDefaultsGiveTheBuiltInSettings)
{
    ZyXMLItem defaults;
    defaults.SetAttributes({{"parameterGain", "2"}, {"Damaged", "1"}});
    EXPECT_EQ(Shell({.defaultSettings = &defaults}).plugin.StoreState(), Shell().plugin.StoreState());
}

TEST(PluginShell, DamagedSlotIsNotChosen)
{
    Shell shell;
    ASSERT_TRUE(shell.plugin.LoadState(AsBytes(R"(<settings parameterGain="2"><Preset1 Damaged="1"/></settings>)")));
    const State before = shell.plugin.StoreState();
    EXPECT_THROW(shell.plugin.SetSlot(1), ZyException);
    EXPECT_EQ(shell.plugin.StoreState(), before);
}

TEST(PluginState, WhatIsMadeToHarmIsRefusedAndChangesNothing)
{
    constexpr auto bytes = static_cast<std::size_t>(ZyXML::settingsLimits.bytes);
    constexpr std::size_t parts = ZyXML::settingsLimits.parts;
    const auto compress = [](const std::string& document) {
        const std::vector<std::byte> packed = Compress(document);
        return std::string(reinterpret_cast<const char*>(packed.data()), packed.size());
    };
    const std::pair<const char*, std::string> states[] = {
        {"letters", compress("<settings a=\"" + std::string(bytes, 'a') + "\"/>")},
        {"elements", compress("<settings>" + Repeat("<a/>", parts) + "</settings>")},
        {"a slot's elements", compress("<settings><Preset1>" + Repeat("<a/>", parts) + "</Preset1></settings>")},
        {"what is long when a slot is saved",
         compress("<settings><Preset1 a='" + Repeat("\"", bytes / 2) + "'/></settings>")},
        {"elements without compression", "<settings><Preset1>" + Repeat("<a/>", 4'000'000) + "</Preset1></settings>"},
    };
    Shell shell;
    const State before = shell.plugin.StoreState();
    for (const auto& [what, state] : states)
        EXPECT_TRUE(SucceedsWithin(100 << 20, [&] {
            return !shell.plugin.LoadState(AsBytes(state)) && shell.plugin.StoreState() == before;
        })) << what;
}

TEST(PluginState, LargeSettingsComeBackInEachSlot)
{
    struct Synthesizer : TestEffect
    {
        Synthesizer()
        {
            for (int number = 1; number <= 8; ++number)
            {
                const ZyParameterSpecialBase::Info info{.name = "Wave " + ZyString::FromInteger(number)};
                generators.push_back(&AddSpecialParameter<ZyParameterSignalGenerator>(
                    info, ZyParameterSignalGenerator::Harmonics::Hidden));
                envelopes.push_back(&AddSpecialParameter<ZyParameterEnvelope>(
                    ZyParameterSpecialBase::Info{.name = "Envelope " + ZyString::FromInteger(number)}, ZyEnvelope()));
            }
        }

        /// Samples, curves that are drawn pixel by pixel, and a text of some pages.
        void Fill(std::minstd_rand& random, int width)
        {
            const auto draw = [&random] { return static_cast<double>(random()) / std::minstd_rand::max(); };
            for (ZyParameterSignalGenerator* const generator : generators)
            {
                ZySignalGenerator model;
                model.isCustomSampleEnabled = true;
                std::ranges::generate(model.customSample, [&] { return static_cast<float>(draw()); });
                generator->SetModel(std::move(model));
            }
            for (ZyParameterEnvelope* const envelope : envelopes)
            {
                ZyEnvelope model;
                for (int pixel = 0; pixel < width; ++pixel)
                    model.points.push_back({.x = pixel / static_cast<double>(width), .y = draw()});
                envelope->SetModel(std::move(model));
            }
            notes.SetText(Repeat("\"Warm\" & <wide>\n", 10'000) + std::to_string(random()));
        }

        std::vector<ZyParameterSignalGenerator*> generators;
        std::vector<ZyParameterEnvelope*> envelopes;
        ZyParameterString& notes = AddParameter<ZyParameterString>(ZyParameterInfo{.name = "Notes"});
    };
    const auto makeShell = [](auto*& effect) {
        effect = new Synthesizer;
        return std::make_unique<ZyTarvelonAudioEffectPlugin>("Test", std::unique_ptr<ZyAudioEffectPlugin>(effect),
                                                             ZyTarvelonAudioEffectPlugin::Options{});
    };
    for (const int width : {200, 1900}) // With the second, the slots are packed.
    {
        Synthesizer *played, *loaded;
        const auto shell = makeShell(played);
        std::minstd_rand random(1);
        for (int slot = 0; slot < ZyTarvelonAudioEffectPlugin::slotCount; ++slot)
        {
            shell->SetSlot(slot);
            played->Fill(random, width);
        }
        const State state = shell->StoreState();
        const std::string_view document(reinterpret_cast<const char*>(state.data()), state.size());
        ASSERT_EQ(document[0], '<') << "It is too long to be compressed.";
        const State unpacked = Unpack(state);
        const std::string_view older(reinterpret_cast<const char*>(unpacked.data()), unpacked.size());
        const State versions[] = {state, Compress(document), unpacked,
                                  Compress(older)}; // The first is the present one.
        for (const State& written : versions)
        {
            const auto other = makeShell(loaded);
            ASSERT_TRUE(other->LoadState(written));
            EXPECT_TRUE(other->StoreState() == state);
            for (const int slot : {0, 3})
            {
                shell->SetSlot(slot);
                other->SetSlot(slot);
                for (std::size_t i = 0; i < played->generators.size(); ++i)
                {
                    EXPECT_EQ(loaded->generators[i]->GetModel().customSample,
                              played->generators[i]->GetModel().customSample);
                    EXPECT_EQ(loaded->envelopes[i]->GetModel(), played->envelopes[i]->GetModel());
                }
                EXPECT_EQ(loaded->notes.GetText(), played->notes.GetText());
            }
            EXPECT_TRUE(other->LoadState(other->StoreState()));
            shell->SetSlot(ZyTarvelonAudioEffectPlugin::slotCount - 1);
        }
    }
}

TEST(PluginState, OneSlotMayHoldMoreThanCanBeCompressed)
{
    constexpr std::size_t many = ZyXML::settingsLimits.parts + 1;
    auto *const drawn = new Drawing, *const loaded = new Drawing;
    Shell shell(drawn), other(loaded);
    for (const int slot : {0, 1}) // The first is stored as another one than the present, too.
    {
        shell.plugin.SetSlot(slot);
        drawn->dots = many + static_cast<std::size_t>(slot);
        const State state = shell.plugin.StoreState();
        EXPECT_LT(state.size(), (slot + 1) * (many + 1000) * ZyXML::bytesPerPart) << "Digits would take twice as much.";
        ASSERT_TRUE(other.plugin.LoadState(state));
        EXPECT_EQ(loaded->dots, drawn->dots);
    }
    other.plugin.SetSlot(0);
    EXPECT_EQ(loaded->dots, many);
}

TEST(PluginState, OlderVersionsOpenALargeProjectWithItsPresentSlot)
{
    constexpr std::size_t mostForThem = 100'000, dots = 20'000;
    auto* const drawing = new Drawing;
    Shell shell(drawing);
    for (int slot = 0; slot < ZyTarvelonAudioEffectPlugin::slotCount; ++slot)
    {
        shell.plugin.SetSlot(slot);
        drawing->dots = dots;
    }
    ZyXMLItem settings = ReadXml(shell.plugin.StoreState());
    EXPECT_LT(ListElements(settings).size(), mostForThem);
    EXPECT_EQ(std::ranges::distance(settings.GetSubItems("d")), dots);
}

TEST(PluginState, OlderAndOddSettingsLoad)
{
    Shell shell({.surround = true});
    const auto load = [&](std::string_view text) { return shell.plugin.LoadState(AsBytes(text)); };
    EXPECT_TRUE(load(R"(<settings EnableSurroundProcessing="1"/>)"));
    EXPECT_EQ(shell.plugin.GetChannelMode(), ZyChannelMode::Surround);
    EXPECT_EQ(ReadXml(shell.plugin.StoreState()).GetAttribute("Version"), "328448");
    EXPECT_TRUE(load(R"(<settings ChannelMode="surround" SurroundChannelsEnable="101"/>)"));
    EXPECT_EQ(ReadXml(shell.plugin.StoreState()).GetAttribute("SurroundChannelsEnable"), "10111111");
    EXPECT_TRUE(load(R"(<settings ChannelMode="Quad" PresetIndex="99" MaxLFOBlockSize="-5"/>)"));
    EXPECT_EQ(shell.plugin.GetChannelMode(), ZyChannelMode::LeftRight);
    EXPECT_EQ(shell.plugin.GetSlot(), 0);
    EXPECT_TRUE(load(R"(<settings><PreviousNextPresetController Channel="99" Controller="999"/></settings>)"));
    EXPECT_EQ(shell.plugin.GetPresetController().channel, 16);
    EXPECT_EQ(shell.plugin.GetPresetController().controller, ZyController::noteOnVelocity);
    Shell stereo;
    EXPECT_TRUE(stereo.plugin.LoadState(AsBytes(R"(<settings ChannelMode="Surround"/>)")));
    EXPECT_EQ(stereo.plugin.GetChannelMode(), ZyChannelMode::LeftRight);
}

TEST(PluginShell, SlotsKeepWhatWasSetInThem)
{
    Shell shell;
    shell.effect.gain.SetValue(0.5);
    shell.plugin.SetSlot(2);
    EXPECT_EQ(shell.effect.gain.GetValue(), 1);
    shell.effect.gain.SetValue(0.75);
    shell.plugin.SetPreviousSlot();
    EXPECT_EQ(shell.effect.gain.GetValue(), 0.5);
    shell.plugin.SetPreviousSlot();
    EXPECT_EQ(shell.effect.gain.GetValue(), 0.75);
    shell.plugin.SetSlot(8);
    EXPECT_EQ(shell.plugin.GetSlot(), 2);
    Shell fresh;
    fresh.plugin.SetPreviousSlot();
    EXPECT_EQ(fresh.plugin.GetSlot(), 1);
}

TEST(PluginShell, WhatTheHostPlaysWhileAPresetIsLoadedIsNoPartOfIt)
{
    ListeningHost host;
    Shell shell;
    shell.plugin.SetHostAdapter(&host);
    const int trigger = shell.plugin.GetParameterCount() - 1;
    shell.effect.loadGroupPreset([&] {
        shell.effect.gain.SetValue(0.5);
        shell.plugin.SetParameterFromHost(trigger, 1);
        shell.plugin.SetParameterFromHost(1, 1);
    });
    EXPECT_EQ(host.edits, (Edits{{0, 0.25}}));
    EXPECT_EQ(shell.effect.voices.GetValue(), 8);
    shell.plugin.SetHostAdapter(nullptr);
}

TEST(PluginShell, WhatTheHostPlaysWhileTheSongStepsToAPresetIsNoPartOfItEither)
{
    ListeningHost host;
    auto* const effect = new WatchedEffect;
    Shell shell(effect);
    shell.plugin.SetHostAdapter(&host);
    ZyXMLItem preset;
    shell.plugin.CopySettingsTo(preset);
    effect->gain.SetValue(2);
    effect->onLoad = [&] { shell.plugin.SetParameterFromHost(1, 1); };
    shell.plugin.ApplySettings(preset, ZyAudioPlugin::By::Song);
    EXPECT_EQ(host.edits, (Edits{{0, 0.5}}));
    EXPECT_EQ(effect->voices.GetValue(), 8);
    shell.plugin.SetHostAdapter(nullptr);
}

/// In Latch mode, an edit would end the curve that the host plays.
TEST(PluginShell, WhatTheSongDoesWhileAButtonsDialogIsOpenIsNoEditOfTheUser)
{
    ListeningHost host;
    Shell shell;
    shell.plugin.SetHostAdapter(&host);
    shell.effect.mode.SetValue(1);
    ZyXMLItem preset;
    shell.plugin.CopySettingsTo(preset);
    shell.effect.mode.SetValue(0);
    const auto isFollowed = [&](int index, double value) {
        const double before = shell.plugin.GetParameter(index);
        return ComesTrue([&] {
            shell.plugin.SetParameterFromHost(index, value);
            return shell.plugin.GetParameter(index) != before;
        });
    };
    shell.plugin.SendChanges([&] {
        shell.plugin.ApplySettings(preset, ZyAudioPlugin::By::Song);
        EXPECT_EQ(host.edits, (Edits{{2, 1}}));
        EXPECT_TRUE(isFollowed(0, 0.3));
        EXPECT_TRUE(isFollowed(1, 0.9)); // It has only eight values.
        shell.effect.gain.SetValue(2);
    });
    EXPECT_EQ(host.edits, (Edits{{2, 1}, {0, 1}}));
    shell.plugin.SetHostAdapter(nullptr);
}

TEST(PluginShell, AStateThatTheHostLoadsWhileTheUserChoosesItsSlotStays)
{
    for (const int moment : {1, 2})
    {
        Shell shell;
        lockCount = 0;
        const std::function<void(int)> load = [&](int number) {
            if (number == moment)
                shell.plugin.LoadState(AsBytes(R"(<settings PresetIndex="3" parameterGain="0.25"/>)"));
        };
        beforeLock = &load;
        shell.plugin.SetSlot(3);
        beforeLock = nullptr;
        EXPECT_EQ(shell.effect.gain.GetValue(), 0.25) << moment;
    }
}

TEST(PluginShell, ProgramChangesChooseSlotsWhileTheEditorIsOpen)
{
    Shell shell;
    const std::uint8_t program10[] = {0xC0, 10};
    shell.plugin.ProcessMIDIEvent(0, program10);
    shell.plugin.ProcessUpdate();
    EXPECT_EQ(shell.plugin.GetSlot(), 0);
    shell.plugin.SetEditorOpen(true);
    shell.plugin.ProcessMIDIEvent(0, program10);
    EXPECT_EQ(shell.plugin.GetSlot(), 0) << "not on the audio thread";
    shell.plugin.ProcessUpdate();
    EXPECT_EQ(shell.plugin.GetSlot(), 2);
}

/// In Latch mode it ends only when the host hears of the choice. Blocks come while a preset is loaded, too.
TEST(PluginShell, ACurveWaitsForWhatTheUserChoosesButNotForWhereTheSongSteps)
{
    using Plugin = ZyTarvelonAudioEffectPlugin;
    static constexpr std::uint8_t pedal[] = {0xB0, 0, 127}, program[] = {0xC0, 1};
    const struct
    {
        const char* name;
        void (*choose)(Plugin& plugin);
        bool isUsers;
    } cases[] = {
        {"a preset", [](Plugin& plugin) { plugin.GetPresets().StepPreset(1); }, true},
        {"a slot", [](Plugin& plugin) { plugin.SetSlot(1); }, true},
        {"a MIDI controller",
         [](Plugin& plugin) {
             plugin.GetPresetController().enabled = true;
             plugin.ProcessMIDIEvent(0, pedal);
         },
         false},
        {"a program change",
         [](Plugin& plugin) {
             plugin.SetEditorOpen(true);
             plugin.ProcessMIDIEvent(0, program);
             plugin.ProcessUpdate();
         },
         false},
    };
    for (const auto& each : cases)
    {
        const TemporarySettings home;
        DeafHost host;
        auto* const effect = new WatchedEffect;
        Shell shell(effect);
        shell.plugin.SetHostAdapter(&host);
        ZyPresetManager& presets = shell.plugin.GetPresets();
        presets.GetList().AddPreset(ZyXMLItem(), presets.MakePreset("Usual"));
        const double usual = shell.plugin.GetParameter(0);
        const auto playBlock = [&] { shell.plugin.SetParameterFromHost(0, 0.25); };
        playBlock();
        std::atomic<bool> isLoaded = false;
        effect->onLoad = [&] {
            playBlock();
            isLoaded = true;
        };
        each.choose(shell.plugin);
        EXPECT_TRUE(ComesTrue([&] { return isLoaded.load(); }));
        playBlock();
        EXPECT_EQ(shell.plugin.GetParameter(0), each.isUsers ? usual : 0.25) << each.name;
        shell.plugin.SetHostAdapter(nullptr);
    }
}

TEST(PluginShell, TheSameSettingsMakeTheSamePresetWhicheverIsCurrent)
{
    const TemporarySettings home;
    Shell shell;
    ZySignalGenerator generator;
    ZyPresetManager ofGenerator({.type = "ZySignalGenerator",
                                 .store = [&](ZyXMLItem& preset) { generator.StoreToXml(preset); },
                                 .load = [&](const ZyXMLItem& preset) { generator.LoadFromXml(preset); },
                                 .current = &generator.currentPreset});
    for (ZyPresetManager* const presets : {&shell.plugin.GetPresets(), &ofGenerator})
    {
        const ZyPresetList& list = presets->GetList();
        list.AddPreset(ZyXMLItem(), presets->MakePreset("Bass"));
        const ZyListedItem made = list.AddPreset(ZyXMLItem(), presets->MakePreset("Lead"));
        presets->FinishStoring(*made);
        const ZyListedItem replaced = list.ReplacePreset(*made, presets->MakeReplacement(*made));
        EXPECT_EQ(ZyGetCompressedText(*replaced), ZyGetCompressedText(*made))
            << "or the online exchange takes it as new";
        EXPECT_TRUE(presets->IsCurrent(*replaced));
    }
}

TEST(PluginShell, APresetFromBeforeAMIDIControllerWasSetUpOnlySwitchesItOff)
{
    Shell shell;
    const auto load = [&shell](ZyPresetManager& presets, const ZyXMLItem& preset) {
        ZyController& fader = shell.plugin.GetMIDIControllers().GetController(3);
        ZyNoteController& key = shell.plugin.GetMIDIControllers().GetNoteController(0);
        fader.enabled.SetValue(true);
        fader.controller = 74;
        fader.parameter.Bind(shell.plugin.GetParameterList(), 0);
        key.enabled.SetValue(true);
        key.note = 60;
        presets.LoadPreset(preset);
        EXPECT_FALSE(fader.enabled.IsOn());
        EXPECT_EQ(fader.controller, 74);
        EXPECT_EQ(fader.parameter.GetIndex(), 0);
        EXPECT_FALSE(key.enabled.IsOn());
        EXPECT_EQ(key.note, 60);
    };
    const ZyXMLItem ofAll = shell.plugin.GetPresets().MakePreset("Before"),
                    ofControllers = shell.plugin.GetControllerPresets().MakePreset("Before");
    load(shell.plugin.GetPresets(), ofAll);
    load(shell.plugin.GetControllerPresets(), ofControllers);
}

TEST(PluginShell, AMIDIControllerThatIsOffInAPresetReplacesNoneThatIsSetUp)
{
    Shell shell, another;
    ZyController& fader = shell.plugin.GetMIDIControllers().GetController(3);
    fader.controller = 74;
    const ZyXMLItem preset = shell.plugin.GetPresets().MakePreset("Off");
    fader.controller = 20;
    fader.enabled.SetValue(true);
    shell.plugin.GetPresets().LoadPreset(preset);
    EXPECT_FALSE(fader.enabled.IsOn());
    EXPECT_EQ(fader.controller, 20);
    another.plugin.GetPresets().LoadPreset(preset);
    EXPECT_EQ(another.plugin.GetMIDIControllers().GetController(3).controller, 74);
}

TEST(PluginShell, WhatStepsThroughThePresetsGoesOnWhateverTheyHold)
{
    const TemporarySettings home;
    Shell shell;
    ZyTarvelonAudioEffectPlugin& plugin = shell.plugin;
    const auto addPreset = [&presets = plugin.GetPresets()](const char* name) {
        presets.GetList().AddPreset(ZyXMLItem(), presets.MakePreset(name));
    };
    addPreset("Without controllers");
    ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
    controllers.controllersEnabled = controllers.noteControllersEnabled = true;
    ZyController& pedal = controllers.GetController(0);
    pedal.enabled.SetValue(true);
    addPreset("With another one in its place");

    const int next = plugin.GetParameterCount() - 1;
    pedal.controller = 64;
    pedal.parameter.Bind(plugin.GetParameterList(), next);
    ZyNoteController& key = controllers.GetNoteController(0);
    key.enabled.SetValue(true);
    key.mode = ZyNoteControllerMode::OnOff;
    key.parameter.Bind(plugin.GetParameterList(), next - 1);

    std::vector<float> silence(64);
    float* const buffers[] = {silence.data(), silence.data()};
    const auto takeSteps = [&] {
        plugin.ProcessAudio(buffers, buffers, 64);
        return plugin.TakePresetSteps();
    };
    using Bytes = std::array<std::uint8_t, 3>;
    const std::tuple<Bytes, Bytes, int> switches[] = {{{0xB0, 64, 127}, {0xB0, 64, 0}, 1},
                                                      {{0x90, 48, 100}, {0x80, 48, 0}, -1}};
    for (const auto& [press, release, step] : switches)
        for (int round = 0; round < 3; ++round)
        {
            plugin.ProcessMIDIEvent(0, press);
            EXPECT_EQ(takeSteps(), step) << round;
            plugin.GetPresets().StepPreset(step);
            plugin.ProcessMIDIEvent(0, release);
            EXPECT_EQ(takeSteps(), 0);
        }

    plugin.SetParameterFromHost(next, 1);
    EXPECT_EQ(takeSteps(), 1);
    plugin.SetSlot(1); // It has no controllers.
    EXPECT_EQ(takeSteps(), 0);
    EXPECT_EQ(takeSteps(), 0);
    plugin.SetParameterFromHost(next, 1); // Some hosts repeat a curve's value now and then.
    EXPECT_EQ(takeSteps(), 0) << "a preset would replace the slot's settings";
}

TEST(PluginShell, CopiedSettingsReplaceAllControllersWhereTheyArePasted)
{
    Shell shell;
    ZyXMLItem copied, pasted;
    shell.plugin.CopySettingsTo(copied);
    ZyController& fader = shell.plugin.GetMIDIControllers().GetController(3);
    fader.enabled.SetValue(true);
    fader.controller = 74;
    shell.plugin.ApplySettings(copied);
    shell.plugin.CopySettingsTo(pasted);
    EXPECT_EQ(pasted, copied);
}

TEST(PluginShell, PortsAreNamedByChannel)
{
    using testing::ElementsAre;
    EXPECT_THAT(Shell().plugin.GetInputPortNames(), ElementsAre("In L", "In R"));
    Shell surround({.surround = true});
    EXPECT_EQ(surround.plugin.GetInputPortNames().at(7), "In 7");
    EXPECT_EQ(surround.plugin.GetChannelsPerGroup(), 8);

    surround.plugin.SetChannelMode(ZyChannelMode::Surround);
    surround.plugin.ReducePortsToStereo();
    EXPECT_THAT(surround.plugin.GetInputPortNames(), ElementsAre("In 0", "In 1"));
    EXPECT_EQ(surround.plugin.GetChannelMode(), ZyChannelMode::LeftRight);
}

TEST(PluginShell, MIDIStepsPresetsAndTeachesControllers)
{
    Shell shell;
    ZyPresetController& controller = shell.plugin.GetPresetController();
    controller.enabled = true;
    controller.controller = 1;
    const auto move = [&](std::uint8_t value) {
        const std::uint8_t bytes[] = {0xB2, 1, value};
        shell.plugin.ProcessMIDIEvent(0, bytes);
        return shell.plugin.TakePresetSteps();
    };
    EXPECT_EQ(move(60), 0);
    EXPECT_EQ(move(127), 1);
    EXPECT_EQ(move(126), 0);
    EXPECT_EQ(move(0), -1);
    EXPECT_EQ(shell.plugin.TakeMovedController().channel, 3);
    EXPECT_EQ(shell.plugin.TakeMovedController().channel, 0);

    const int next = shell.plugin.GetParameterCount() - 1;
    ASSERT_EQ(shell.plugin.GetParameterID(next), "Preset trigger - next");
    std::vector<float> silence(64);
    float* const buffers[] = {silence.data(), silence.data()};
    int steps = 0;
    for (const double value : {0.5, 0.7, 0.9, 0.1, 0.8})
    {
        shell.plugin.SetParameter(next, value);
        shell.plugin.ProcessAudio(buffers, buffers, 64);
        steps += shell.plugin.TakePresetSteps();
    }
    EXPECT_EQ(steps, 2);

    const State state = shell.plugin.StoreState();
    shell.plugin.SetParameter(next, 0);
    shell.plugin.ProcessAudio(buffers, buffers, 64);
    EXPECT_TRUE(shell.plugin.LoadState(state));
    shell.plugin.ProcessAudio(buffers, buffers, 64);
    EXPECT_EQ(shell.plugin.GetParameter(next), 0.8);
    EXPECT_EQ(shell.plugin.TakePresetSteps(), 0) << "the settings would not be the loaded ones";
}

TEST(PluginShell, EffectBringsAdaptersOfItsOwnAndSpecialOnesThatComeAndGo)
{
    struct Effect : ZyAudioEffectPlugin
    {
        Effect()
        {
            AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Amp"});
            AddAutomationAdapter(own);
        }
        std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels, double rate) override
        {
            return inner.InitProcessing(channels, rate);
        }
        using ZyAudioEffectPlugin::SetDynamicParameters;

        TestEffect inner;
        ZyParameterFloat own{{.name = "Own"}, {}};
    };
    auto* const effect = new Effect;
    ZyTarvelonAudioEffectPlugin plugin("Test", std::unique_ptr<Effect>(effect), {.ordersParameters = false});
    EXPECT_EQ(plugin.GetParameterID(11), "Own");

    const auto filter = std::make_shared<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Filter"});
    const auto last = std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = "Last"}, ZyFloatRange{});
    effect->SetDynamicParameters({}, {{filter, filter->GetAdapters().front().get()}, last});
    const ZyParameterList& list = plugin.GetParameterList();
    EXPECT_EQ(list.GetCountWithTemporary(), list.GetCount() + 12);
    EXPECT_EQ(list.Match("Last"), list.GetCount() + 11);

    ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
    controllers.controllersEnabled = true;
    controllers.GetController(0).enabled.SetValue(1);
    controllers.GetController(0).parameter.Bind(list, list.Match("Filter - Sustain").value());
    controllers.ApplyController(1, 1, 0.25);
    EXPECT_EQ(filter->GetModel().sustain, 0.25);

    plugin.SetOffline(true);
    effect->SetDynamicParameters({});
    plugin.SetOffline(false);
    effect->SetDynamicParameters({}, {{filter, filter->GetAdapters().front().get()}});
    const ZyPlayedADSR* const before = &filter->GetPlayed();
    controllers.ApplyController(1, 1, 0.5);
    EXPECT_TRUE(ComesTrue([&] { return &filter->GetPlayed() != before; }));
}

TEST(PluginShell, RandomSettingsStayInReach)
{
    Shell shell;
    shell.effect.gain.SetNormalizedValue(0.5);
    const int lastTrigger = shell.plugin.GetParameterCount() - 1;
    for (int round = 0; round < 50; ++round)
    {
        shell.effect.gain.SetNormalizedValue(0.5);
        shell.plugin.GenerateRandomSettings(0.1);
        EXPECT_NEAR(shell.effect.gain.GetNormalizedValue(), 0.5, 0.1);
        EXPECT_EQ(shell.plugin.GetParameter(lastTrigger), 0);
    }
    shell.plugin.GenerateRandomSettings(0);
    const State state = shell.plugin.StoreState();
    shell.plugin.GenerateRandomSettings(0);
    EXPECT_EQ(shell.plugin.StoreState(), state);
    shell.plugin.GenerateRandomSettings(1);
    EXPECT_NE(shell.plugin.StoreState(), state);
}

TEST(PluginShell, GainParameterMakesUpForAFactor)
{
    struct Amplifier : TestEffect
    {
        ZyParameter& output = AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = "Output", .isGain = true},
                                                             ZyFloatRange{-24, 24, -6});
    };
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<Amplifier>(), {});
    const ZyParameter& output = static_cast<Amplifier&>(plugin.GetEffect()).output;
    EXPECT_TRUE(plugin.ChangeGain(10));
    EXPECT_EQ(output.GetValue(), 14);
    EXPECT_TRUE(plugin.ChangeGain(0));
    EXPECT_EQ(output.GetValue(), -24);
    EXPECT_FALSE(Shell().plugin.ChangeGain(10));
}

TEST(PluginShell, RandomSettingsReachDynamicParameters)
{
    struct Growing : TestEffect
    {
        Growing() { SetDynamicParameters({added}); }
        std::shared_ptr<ZyParameter> added =
            std::make_shared<ZyParameterFloat>(ZyParameterInfo{}, ZyFloatRange{0, 1, 0.5});
    };
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<Growing>(), {});
    plugin.GenerateRandomSettings(1);
    EXPECT_NE(static_cast<Growing&>(plugin.GetEffect()).added->GetValue(), 0.5);
}

TEST(HostNotices, GestureThatTheHostHeardBeginEndsAlsoAfterItLoadedAState)
{
    ZyHostNotices notices;
    notices.AddEdit(1, 0.1);
    notices.SetHeld(0, true);
    notices.AddEdit(0, 0.5);
    const auto first = notices.TakeEdit().value();
    EXPECT_TRUE(first.parameter == 0 && first.begins && first.value == 0.5 && !first.ends);

    notices.AddEdit(0, 0.6);
    notices.SetHeld(0, false);
    notices.DropEdits();
    const auto last = notices.TakeEdit().value();
    EXPECT_TRUE(last.parameter == 0 && !last.begins && !last.value && last.ends);
    EXPECT_FALSE(notices.TakeEdit());
}

TEST(HostNotices, WhatComesWhileAnotherThreadHasJustFoundNothingIsDelivered)
{
    ZyHostNotices notices;
    bool hasCome = false;
    const auto tellNext = [&] {
        const bool isNew = notices.TakeLatencyChange();
        if (!std::exchange(hasCome, true))
            std::thread([&] {
                notices.AddLatencyChange();
                notices.Deliver([&] { return notices.TakeLatencyChange(); });
            }).join();
        return isNew;
    };
    notices.Deliver(tellNext);
    EXPECT_FALSE(notices.TakeLatencyChange());
}

/// A worker tells a host its new latency, which then activates the plug-in there, while its own thread loads a preset.
TEST(HostNotices, CallsOnTwoThreadsMayEndInAnyOrder)
{
    ZyHostNotices notices;
    std::barrier<> step(2);
    std::thread other([&] {
        {
            const ZyHostNotices::HostCall call(notices);
            step.arrive_and_wait();
            step.arrive_and_wait(); // Both have begun.
        }
        step.arrive_and_wait();
        step.arrive_and_wait(); // Both have ended.
        EXPECT_FALSE(notices.IsInHostCall());
    });
    step.arrive_and_wait();
    {
        const ZyHostNotices::HostCall call(notices);
        step.arrive_and_wait();
        step.arrive_and_wait();
        EXPECT_TRUE(notices.IsInHostCall());
    }
    step.arrive_and_wait();
    other.join();
}
