/*
 * Checks what a VST3 class factory tells a host about its one class and its maker, and that a
 * failed creation hands out no object. Both tests use the same constant product; describing it
 * works without a creator function.
 */
#include "core/ZyException.h"
#include "plugin/vst3/ZyVst3Factory.h"

#include <gtest/gtest.h>

#include <pluginterfaces/vst/ivstcomponent.h>

using namespace Steinberg;

namespace
{
constexpr ZyProductIdentity identity{"Name", "ZyQr", "Fx|Dynamics", "1.5", "Maker"};
constexpr ZyVst3Factory::Product product{identity, "https://maker.example", "mailto:us@maker.example"};
} // namespace

TEST(Vst3Factory, DescribesItsOneClass)
{
    ZyVst3Factory factory(product, nullptr);
    EXPECT_EQ(factory.countClasses(), 1);
    PClassInfo2 info;
    ASSERT_EQ(factory.getClassInfo2(0, &info), kResultOk);
    // The ID fills its 16 bytes with no terminator, so the length is given: 8 letters, then the
    // product's "ZyQr" twice.
    EXPECT_EQ(std::string_view(info.cid, sizeof info.cid), "TarvelonZyQrZyQr");
    EXPECT_STREQ(info.category, "Audio Module Class");
    EXPECT_STREQ(info.subCategories, "Fx|Dynamics");
    EXPECT_STREQ(info.version, "1.5");
    EXPECT_STREQ(info.vendor, "");
    EXPECT_EQ(factory.getClassInfo2(1, &info), kInvalidArgument);
    PFactoryInfo maker;
    ASSERT_EQ(factory.getFactoryInfo(&maker), kResultOk);
    EXPECT_STREQ(maker.vendor, "Maker");
    PClassInfoW wide;
    ASSERT_EQ(factory.getClassInfoUnicode(0, &wide), kResultOk);
    EXPECT_EQ(std::u16string_view(wide.name), u"Name");
}

TEST(Vst3Factory, APluginThatCannotBeMadeIsNoInstance)
{
    const auto makeNothing = []() -> std::shared_ptr<ZyAudioPlugin> { return nullptr; };
    const auto fail = []() -> std::shared_ptr<ZyAudioPlugin> { throw ZyException("No."); };
    // The plus turns each lambda into a plain function pointer, giving the list one type.
    for (const ZyVst3Factory::CreatePlugin create : {+makeNothing, +fail})
    {
        ZyVst3Factory factory(product, create);
        PClassInfo info;
        factory.getClassInfo(0, &info);
        // Starts as non-null, so the check below proves that createInstance cleared it.
        void* instance = &factory;
        EXPECT_NE(factory.createInstance(info.cid, Vst::IComponent::iid, &instance), kResultOk);
        EXPECT_EQ(instance, nullptr);
        EXPECT_NE(factory.createInstance("not this class..", Vst::IComponent::iid, &instance), kResultOk);
    }
}
