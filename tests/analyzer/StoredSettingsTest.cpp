#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "core/files/ZyFile.h"
#include "modulation/ZyEnvelope.h"
#include "modulation/ZySignalGenerator.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "presets/ZyPresetElements.h"
#include "support/Failure.h"
#include "support/ReadFile.h"
#include "support/TemporarySettings.h"
#include "support/TestData.h"
#include "support/XmlItems.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace
{
std::string GetPath(const std::string& name) { return GetTestData("settings-7.10/" + name); }

std::vector<std::string> ListAttributes(const ZyXMLItem& item)
{
    std::vector<std::string> list;
    for (const auto& [name, value] : item.GetAttributes())
        list.push_back((name + "=" + value).ToUTF8());
    return list;
}

/// Today's versions tell the effect's settings from others, which the analyzer doesn't need, and that the controllers'
/// parameters are called as they say.
ZyXMLItem RemoveMarks(ZyXMLItem settings)
{
    EXPECT_EQ(settings.GetRequiredSubItem("EffectSettings").GetAttributes().size(), 0);
    settings.RemoveSubItems("EffectSettings");
    settings.RemoveAttribute("ZyPlugin");
    for (const char* const list : {"Controllers", "NoteControllers"})
        for (const auto& controller : settings.GetRequiredSubItem(list).GetSubItems())
        {
            EXPECT_EQ(controller->GetAttribute("ExactParameterName"), "1");
            controller->RemoveAttribute("ExactParameterName");
        }
    return settings;
}
} // namespace

/// Version 7.10 has written the files, with something of every kind set.
TEST(StoredSettings, ProjectsOfOlderVersionsComeBackWhole)
{
    for (const bool hasSurround : {false, true})
    {
        const std::string state = ReadFile(GetPath(hasSurround ? "surround.state" : "stereo.state"));
        const auto bytes = std::as_bytes(std::span(state));
        ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<ZyQuorlithAudioEffectPlugin>(),
                                           {.surround = hasSurround});
        ASSERT_TRUE(plugin.LoadState(bytes));
        const ZyXMLItem stored = RemoveMarks(ReadXml(plugin.StoreState()));
        ZyXMLItem older = ReadXml(bytes);
        older.SetAttribute("UsedPresets", "11111111"); // Today's versions say so.
        EXPECT_EQ(ListAttributes(stored), ListAttributes(older)) << hasSurround;
        EXPECT_TRUE(ZyHoldTheSame(stored, older)) << hasSurround;
    }
}

TEST(StoredSettings, PresetsOfOlderVersionsComeBackWhole)
{
    const TemporarySettings home;
    ZyTarvelonAudioEffectPlugin plugin("ZyQuorlith", std::make_unique<ZyQuorlithAudioEffectPlugin>(), {});
    ZyPresetManager& presets = plugin.GetPresets();
    const std::filesystem::path path = presets.GetList().GetPath().ToUTF8();
    std::filesystem::create_directories(path.parent_path());
    std::filesystem::copy_file(GetPath("presets.xml"), path);
    const ZyListedItem list = presets.GetList().Read();
    const ZyXMLItem& preset = list->GetRequiredSubItem("preset");
    presets.LoadPreset(preset);
    EXPECT_TRUE(ZyHoldTheSame(RemoveMarks(presets.MakePreset("Mine")), preset));
}

TEST(StoredSettings, OnlyPresetsOfTheSameKindAreImported)
{
    const TemporarySettings home;
    auto* const analyzer = new ZyQuorlithAudioEffectPlugin;
    ZyTarvelonAudioEffectPlugin plugin("ZyQuorlith", std::unique_ptr<ZyAudioEffectPlugin>(analyzer), {});
    const auto import = [&](const ZyXMLItem& preset) {
        ZyXMLItem folder("Directory"); // An exported subfolder doesn't name its kind.
        folder.SetAttribute("Name", "Mine");
        folder.AddSubItem({}).CopyFrom(preset);
        const ZyString path = ZyFile::FromNative(home.GetPath() / "mine.zypresets");
        ZyXML::WriteFile(folder, path);
        return GetFailure([&] { plugin.GetPresets().ReadArchive(path); });
    };

    std::vector<ZyXMLItem> foreign;
    foreign.push_back(analyzer->GetVisualPresets().MakePreset());
    foreign.push_back(plugin.GetControllerPresets().MakePreset("MIDI"));
    foreign.push_back(ParseXml("<preset name='Of another plug-in' parameterDrive='1'><EffectSettings/></preset>"));
    ZyEnvelope().StorePreset(foreign.emplace_back("preset"));
    ZySignalGenerator().StoreToXml(foreign.emplace_back("preset"));
    foreign.push_back(ParseXml("<preset value='FF0000FF'/>"));
    foreign.push_back(ParseXml("<preset name='Damaged' compressed='1'>7Z</preset>"));
    for (const ZyXMLItem& preset : foreign)
        EXPECT_THAT(import(preset), testing::EndsWith("mine.zypresets\" holds no presets of this kind."));

    EXPECT_EQ(import(plugin.GetPresets().MakePreset("Mine")), "no failure");
    EXPECT_EQ(import(ParseXml("<preset name='Next' parameterNew='1' parameterGain='2'><New/></preset>")), "no failure");
    EXPECT_EQ(import(ParseXml("<preset name='First' parameterOld='1' parameterOlder='1' parameterGain='2'>"
                              "<Controllers/><NoteControllers/></preset>")),
              "no failure");
    EXPECT_EQ(GetFailure([&] { plugin.GetPresets().ReadArchive(GetPath("presets.xml")); }), "no failure");

    ZyXMLItem begun = ZyXML::ReadFile(GetPath("presets.xml"));
    begun.SetName("presets"); // So the exchange calls a list that it begins.
    begun.SetAttribute("LastOnlineExchange", "2020-01-02 03:04:05");
    const ZyString exchanged = ZyFile::FromNative(home.GetPath() / "exchanged.zypresets");
    ZyXML::WriteFile(begun, exchanged);
    EXPECT_EQ(GetFailure([&] { plugin.GetPresets().ReadArchive(exchanged); }), "no failure");
    for (const ZyString& path : {ZyString(GetPath("presets.xml")), exchanged})
        EXPECT_THAT(GetFailure([&] { analyzer->GetVisualPresets().ReadArchive(path); }),
                    testing::EndsWith("\" holds no presets of this kind."));
}
