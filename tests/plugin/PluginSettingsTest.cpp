#include "plugin/ZyPluginSettings.h"

#include "core/files/ZyFile.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyHexData.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/ReadFile.h"
#include "support/TemporarySettings.h"
#include "support/TestEffect.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>

#include <fstream>

using testing::HasSubstr;

namespace
{
struct PluginSettings : testing::Test, TemporarySettings
{};
} // namespace

TEST_F(PluginSettings, BeginWithTheirDefaults)
{
    EXPECT_FALSE(ZyPluginSettings::HasSurround());
    EXPECT_TRUE(ZyPluginSettings::IsConfirmationEnabled());
    EXPECT_FALSE(ZyPluginSettings::IsTabletMode());
    EXPECT_TRUE(ZyPluginSettings::OrdersParameters());
    EXPECT_EQ(ZyPluginSettings::GetEditorMode(), ZyEditorMode::Knobs);
    EXPECT_FALSE(ZyPluginSettings::GetDefaultSize("Test"));
    EXPECT_FALSE(ZyPluginSettings::GetDefaultSettings());
}

TEST_F(PluginSettings, AreKeptUnderTheirKnownNames)
{
    ZyPluginSettings::SetSurround(true);
    ZyPluginSettings::SetTabletMode(true);
    ZyPluginSettings::SetEditorMode(ZyEditorMode::Buttons);
    ZyPluginSettings::SetDefaultSize("Zy Test", ZySize{900, 500});
    ZyXMLItem settings("Settings");
    settings.SetAttribute("parameterGain", "1");
    ZyPluginSettings::SetDefaultSettings(settings);

    EXPECT_EQ(ZyConfigurationFile::ForAllPlugins().Load().GetAttribute("Surround"), "1");
    const ZyXMLItem configuration = ZyConfigurationFile::ForThisPlugin().Load();
    EXPECT_EQ(configuration.GetAttribute("EditorMode"), "Buttons");
    EXPECT_EQ(configuration.GetAttribute("DefaultSizeZyTest"), "900,500");
    EXPECT_TRUE(ZyPluginSettings::IsTabletMode());
    EXPECT_EQ(ZyPluginSettings::GetDefaultSize("Zy Test"), (ZySize{900, 500}));
    EXPECT_EQ(ZyPluginSettings::GetDefaultSettings()->GetAttribute("parameterGain"), "1");

    ZyPluginSettings::SetDefaultSize("Zy Test", std::nullopt);
    EXPECT_FALSE(ZyPluginSettings::GetDefaultSize("Zy Test"));
    ZyConfigurationFile::ForThisPlugin().Change(
        [](ZyXMLItem& item) { item.FindSubItem("DefaultSettings")->SetText("123"); });
    EXPECT_FALSE(ZyPluginSettings::GetDefaultSettings());
}

TEST_F(PluginSettings, DefaultsThatAreMadeToHarmCountAsNone)
{
    for (const std::string& settings : {"<Settings a='" + std::string(60'000'000, 'a') + "'/>",
                                        "<Settings>" + Repeat("<a/>", 4'000'000) + "</Settings>"})
    {
        ZyConfigurationFile::ForThisPlugin().Change([&](ZyXMLItem& item) {
            ZyEncodeCompressedHexBlock(item.GetOrAddSubItem("DefaultSettings"), Compress(settings), false);
        });
        EXPECT_TRUE(SucceedsWithin(100 << 20, [] { return !ZyPluginSettings::GetDefaultSettings(); }));
    }
}

TEST_F(PluginSettings, OnlyTheUsersChangeReplacesADamagedFile)
{
    const ZyConfigurationFile file = ZyConfigurationFile::ForAllPlugins();
    const std::filesystem::path native = ZyFile::ToNative(file.GetPath());
    create_directories(native.parent_path());
    const char* const slip = "<Configuration Surround=\"1\" TabletMode=\"1/>";
    std::ofstream(native) << slip;
    EXPECT_FALSE(ZyPluginSettings::ExchangesPresets());
    EXPECT_EQ(ReadFile(native), slip);
    EXPECT_THAT(GetFailure([] { ZyPluginSettings::SetTabletMode(true); }), HasSubstr(".damaged"));
    ZyPluginSettings::SetTabletMode(true);
    EXPECT_TRUE(ZyPluginSettings::IsTabletMode());
    EXPECT_EQ(ReadFile(native.string() + ".damaged"), slip);
}

TEST_F(PluginSettings, NewInstancesBeginWithTheUsersDefaultsForTheirProduct)
{
    const auto create = [](const ZyProductIdentity& product) {
        return ZyTarvelonAudioEffectPlugin::Create(product, std::make_unique<TestEffect>());
    };
    const auto getGain = [](const ZyTarvelonAudioEffectPlugin& plugin) {
        return static_cast<TestEffect&>(plugin.GetEffect()).gain.GetValue();
    };
    constexpr ZyProductIdentity product{"Other", "ZyOt"}, analyzer{"ZyQuorlith", "ZyQr"};
    const auto plugin = create(product);
    plugin->SetSlot(3);
    static_cast<TestEffect&>(plugin->GetEffect()).gain.SetValue(0.25);
    plugin->SetDefaultSettingsToCurrent();
    ZyPluginSettings::SetSurround(true);

    const auto next = create(product);
    EXPECT_EQ(getGain(*next), 0.25);
    EXPECT_EQ(next->GetSlot(), 0);
    next->SetSlot(7);
    EXPECT_EQ(getGain(*next), 0.25);
    EXPECT_EQ(next->GetChannelsPerGroup(), 8);
    EXPECT_EQ(getGain(*create(analyzer)), 1) << "another product's defaults are its own";
}
