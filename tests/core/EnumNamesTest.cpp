#include "core/text/ZyEnumNames.h"

#include <gtest/gtest.h>

namespace
{
constexpr ZyEnumNames names(u"Up and down|Full range|Up only");
}

TEST(EnumNames, EveryNameIsFoundAsItsValueInAnyCase)
{
    EXPECT_EQ(names.GetCount(), 3);
    for (int value = 0; value < 3; ++value)
        EXPECT_EQ(names.Find(names.GetName(value).ToUpper()), value) << names.GetName(value).ToUTF8();
    EXPECT_EQ(names.GetName(3), "");
    EXPECT_EQ(names.GetName(-1), "");
    EXPECT_EQ(names.Find(u""), std::nullopt);
}

TEST(EnumNames, UnknownNamesGiveTheFirstValue)
{
    enum class Mode
    {
        UpAndDown,
        FullRange,
        UpOnly
    };
    EXPECT_EQ(names.Parse<Mode>(u"uP oNLY"), Mode::UpOnly);
    EXPECT_EQ(names.Parse<Mode>(u"sideways"), Mode::UpAndDown);
    EXPECT_EQ(names.GetName(Mode::FullRange), "Full range");
}
