#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/VersionedEffect.h"

#include <gtest/gtest.h>

namespace
{
struct Version
{
    explicit Version(int version) : effect(*new VersionedEffect(version)) {}

    VersionedEffect& effect;
    ZyTarvelonAudioEffectPlugin plugin{"Test", std::unique_ptr<ZyAudioEffectPlugin>(&effect), {}};
};
} // namespace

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
