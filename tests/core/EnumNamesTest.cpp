#include "core/text/ZyEnumNames.h"

#include <gtest/gtest.h>

namespace
{
enum class Mode
{
    UpAndDown,
    FullRange,
    UpOnly
};
constexpr auto names = ZyEnumNames::UpTo<Mode::UpOnly>(u"Up and down|Full range|Up only");

enum class Place : unsigned char
{
    Left1 = 1,
    Right2 = 2
};

constexpr std::u16string_view two = u"a|b", three = u"a|b|c";
template <auto last, const std::u16string_view& list>
constexpr bool compiles = requires
{
    typename std::bool_constant<(ZyEnumNames::UpTo<last>(list).GetCount() > 0)>;
};
} // namespace

TEST(EnumNames, EachValueNeedsAName)
{
    EXPECT_TRUE((compiles<Mode::UpOnly, three>));
    EXPECT_TRUE((compiles<Place::Right2, three>)) << "gaps have names, too";
    EXPECT_FALSE((compiles<Mode::UpOnly, two>));
    EXPECT_FALSE((compiles<Mode::FullRange, two>)) << "there is a later value";
    EXPECT_FALSE((compiles<Mode::FullRange, three>));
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
    EXPECT_EQ(names.Parse<Mode>(u"uP oNLY"), Mode::UpOnly);
    EXPECT_EQ(names.Parse<Mode>(u"sideways"), Mode::UpAndDown);
    EXPECT_EQ(names.GetName(Mode::FullRange), "Full range");
}
