#include "core/text/ZyEnumNames.h"

#include <gtest/gtest.h>

TEST(EnumNames, EveryNameIsFoundAsItsValueInAnyCase)
{
    const struct
    {
        const ZyEnumNames& names;
        int count;
    } tables[] = {
        {ZyEnumNames::alignment, 11},
        {ZyEnumNames::colorOp, 17},
        {ZyEnumNames::controlType, 22},
        {ZyEnumNames::styleMetric, 27},
        {ZyEnumNames::stdIcon, 53},
        {ZyEnumNames::language, 142},
        {ZyEnumNames::country, 241},
        {ZyEnumNames::rangeMode, 5},
        {ZyEnumNames::noteControllerMode, 6},
        {ZyEnumNames::envelopeSegment, 12},
        {ZyEnumNames::stdCursor, 14},
        {ZyEnumNames::channelMode, 8},
        {ZyEnumNames::signalGeneratorShape, 16},
    };
    for (const auto& [names, count] : tables)
    {
        EXPECT_EQ(names.GetCount(), count);
        for (int value = 0; value < count; ++value)
            EXPECT_EQ(names.Find(names.GetName(value).ToUpper()), value) << names.GetName(value).ToUTF8();
        EXPECT_EQ(names.GetName(count), "");
        EXPECT_EQ(names.GetName(-1), "");
        EXPECT_EQ(names.Find(u""), std::nullopt);
    }
}

TEST(EnumNames, UnknownNamesGiveTheFirstValue)
{
    enum class Mode
    {
        UpAndDown,
        FullRange,
        UpOnly
    };
    EXPECT_EQ(ZyEnumNames::rangeMode.Parse<Mode>(u"uP oNLY"), Mode::UpOnly);
    EXPECT_EQ(ZyEnumNames::rangeMode.Parse<Mode>(u"sideways"), Mode::UpAndDown);
    EXPECT_EQ(ZyEnumNames::rangeMode.GetName(Mode::FullRange), "Full range");
}
