#include "core/ZyException.h"
#include "modulation/ZyADSR.h"
#include "modulation/ZyEnvelopeComputer.h"
#include "support/XmlItems.h"

#include <algorithm>
#include <cmath>
#include <gmock/gmock.h>
#include <random>

using testing::DoubleNear;
using testing::ElementsAre;
using testing::Pointwise;

namespace
{
using Point = ZyEnvelope::Point;
using Type = ZyEnvelope::PointType;
using Numbers = std::vector<double>;

ZyEnvelope Make(std::vector<Point> points) { return {.points = std::move(points)}; }

ZyEnvelope Load(std::string_view xml)
{
    ZyEnvelope envelope;
    envelope.LoadFromXml(ParseXml(xml));
    return envelope;
}

Numbers Collect(const ZyEnvelope& envelope, double Point::*number)
{
    Numbers numbers;
    for (const Point& point : envelope.points)
        numbers.push_back(point.*number);
    return numbers;
}

auto AreNear(Numbers numbers) { return Pointwise(DoubleNear(1e-12), numbers); }

/// Its numbers have few digits, and many points share a position.
ZyEnvelope MakeRandom(std::mt19937& random)
{
    const auto draw = [&](int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); };
    ZyEnvelope envelope;
    for (int count = draw(0, 14); count > 0; --count)
    {
        Point point{draw(-2, 42) / 40.0, draw(-10, 110) / 100.0, static_cast<std::uint8_t>(draw(0, 255))};
        point.cx = draw(-10, 10) / 10.0;
        point.c = draw(-10, 10) / 10.0;
        point.smoothX1 = std::max(draw(-10, 10), 0) / 10.0;
        point.smoothX2 = point.Has(ZyEnvelope::LockSides) ? point.smoothX1 : draw(0, 10) / 10.0;
        point.type = Type(draw(0, ZyEnvelope::pointTypeCount - 1));
        point.smoothingType = static_cast<ZyEnvelope::SmoothingType>(draw(0, 1));
        envelope.points.push_back(point);
    }
    envelope.Normalize();
    return envelope;
}
} // namespace

TEST(EnvelopeCurve, SegmentsHaveTheirShapes)
{
    struct Case
    {
        Type type;
        double c, cx, share, rise;
    };
    const Case cases[] = {{Type::Mode1, 1, 0, 0.5, 0.25},         {Type::Mode1, -1, 0, 0.5, 0.75},
                          {Type::Mode2, 1, 0, 0.5, 0.0625},       {Type::Mode2, -1, 0, 0.5, 0.9375},
                          {Type::Mode3, 0, 0, 0.3, 0.3},          {Type::Mode3, std::log(2) / 3, 0, 0.6, 0.2},
                          {Type::Free1, 1, 0, 0.5, 0.75},         {Type::Free1, 1, -1, 0.25, 0.75},
                          {Type::Free1, 0, 1, 0.75, 0.5},         {Type::Double1, 1, 0, 0.25, 0.03125},
                          {Type::Double1, 1, 0, 0.75, 0.96875},   {Type::Smooth1, 0, 0, 0.25, 0.15625},
                          {Type::Smooth2, 0, 0, 0.25, 0.15625},   {Type::Stairs, 0.1, 0, 0.9, 0},
                          {Type::Stairs, 0.2, 0, 0.9, 2 / 3.0},   {Type::Pulses, 0, 0, 0.4, 0},
                          {Type::Pulses, 0, 0, 0.6, 1},           {Type::Pulses, 0.5, 0, 0.01, 1},
                          {Type::Pulses, 0.5, 0, 0.04, 0},        {Type::Saw, 0.25, 0, 0.3, 0.2},
                          {Type::Saw, -0.25, 0, 0.3, 0.8},        {Type::Triangles, 0.3, 0, 3 / 11.0, 1},
                          {Type::Triangles, 0.3, 0, 4 / 11.0, 0}, {Type::Sines, 0, 0, 1 / 3.0, 0.25},
                          {Type::Sines, -0.25, 0, 1 / 7.0, 0}};
    for (const double width : {0.5, 1e-6})
        for (const auto& [type, c, cx, share, rise] : cases)
        {
            const ZyEnvelope envelope =
                Make({{.x = 0.3, .y = 0.9, .cx = cx, .c = c, .type = type}, {0.3 + width, 0.1}});
            EXPECT_NEAR(envelope.GetValueAt(0.3 + share * width), 0.9 - 0.8 * rise, 1e-8)
                << static_cast<int>(type) << " " << c;
            EXPECT_EQ(envelope.GetValueAt(0), 0.9);
            EXPECT_EQ(envelope.GetValueAt(1), 0.1);
        }
}

TEST(EnvelopeCurve, BlocksOfStairsAndOfNoWidth)
{
    const ZyEnvelopeComputer stairs(Make({{.c = 0.25, .type = Type::Stairs}, {1, 1}}));
    std::array<float, 10> block;
    stairs.ComputeBlock(block, 0, 0.1);
    EXPECT_THAT(block, ElementsAre(0, 0, 0, 0.25, 0.25, 0.5, 0.5, 0.5, 0.75, 0.75));
    stairs.ComputeBlock(block, 0.6, 0);
    EXPECT_THAT(block, testing::Each(0.5));
}

TEST(EnvelopeCurve, FewPointsAreFlatAndWrongTypesThrow)
{
    EXPECT_EQ(Make({}).GetValueAt(0.2), 0.5);
    EXPECT_EQ(Make({{0.5, 0.7}}).GetValueAt(0.2), 0.7);
    EXPECT_THROW(Make({{.type = Type(12)}, {1, 1}}).GetValueAt(0), ZyException);
}

TEST(EnvelopeCurve, SplinesTakeTheirNeighboursSlopes)
{
    // Slopes of 2 and -2 at the ends of a level stretch.
    ZyEnvelope envelope = Make({{0, 0}, {.x = 0.25, .y = 0.5, .type = Type::Smooth1}, {0.75, 0.5}, {1, 0}});
    EXPECT_NEAR(envelope.GetValueAt(0.5), 0.75, 1e-9);
    envelope.points[0].type = Type::Saw; // Its jump at the end is no slope.
    EXPECT_NEAR(envelope.GetValueAt(0.5), 0.75, 1e-9);
    envelope.points[1].type = Type::Smooth2;
    EXPECT_NEAR(envelope.GetValueAt(0.5), 0.625, 1e-9);
}

TEST(EnvelopeCurve, ASplineIsLevelBesideAnUprightEdge)
{
    ZyEnvelope envelope = Make({{0, 0}, {.type = Type::Smooth2}, {1, 0.5}});
    envelope.points[1].y = 1;
    envelope.MovePointX(1, 0); // It stops at its neighbour.
    EXPECT_NEAR(envelope.GetValueAt(0.5), 0.75, 1e-6);
}

TEST(EnvelopeCurve, SmoothingRoundsACorner)
{
    ZyEnvelope envelope = Make({{0, 0}, {.x = 0.2, .y = 1, .smoothX1 = 1}, {1, 0}});
    EXPECT_NEAR(envelope.GetValueAt(0.1), 0.5, 1e-9);
    EXPECT_NEAR(envelope.GetValueAt(0.2), (0.5 + 2 + 0.875) / 4, 1e-9);
    EXPECT_NEAR(envelope.GetValueAt(0.4), 0.75, 1e-9);

    envelope.points[1].Set(ZyEnvelope::Proportional, false); // From 0.1 to 0.6.
    EXPECT_NEAR(envelope.GetValueAt(0.275), 0.75, 1e-9);
    envelope.points[1].smoothingType = ZyEnvelope::SmoothingType::Mode2;
    EXPECT_NEAR(envelope.GetValueAt(0.35), 0.5 + (5 + 1.25) * 0.5 / 8, 1e-9);
}

TEST(EnvelopeCurve, WhatFollowsAnUprightEndStaysNearItAndFollowsTheCurvature)
{
    const Point spline{.x = 0.5, .y = 1, .type = Type::Smooth1};
    const Point rounded{.x = 0.5, .y = 1, .flags = 0, .smoothX2 = 1};
    const auto compute = [](const Point& start, const Point& middle) {
        std::array<double, 50> after;
        ZyEnvelopeComputer(Make({start, middle, {1, 0}})).ComputeBlock(after, 0.5, 0.01);
        return after;
    };
    for (const Point& middle : {spline, rounded})
        for (const Point& first : {Point{.type = Type::Mode3}, Point{.cx = 1, .type = Type::Free1}})
        {
            auto before = compute(first, middle);
            for (Point start = first; start.c <= 1; start.c += 0.005) // A pixel of a drag.
            {
                const auto after = compute(start, middle);
                ASSERT_LT(std::ranges::max(after), 2.5) << start.c;
                ASSERT_THAT(after, Pointwise(DoubleNear(0.03), before)) << start.c;
                before = after;
            }
        }
}

TEST(EnvelopeCurve, WhatFollowsAnUprightEndDoesNotTrembleWhileItIsMoved)
{
    for (const Point& middle : {Point{.y = 1, .type = Type::Smooth1}, Point{.y = 1, .flags = 0, .smoothX2 = 0.5}})
    {
        const auto compute = [&](double x) {
            ZyEnvelope envelope = Make({{.x = 0.1, .c = 1, .type = Type::Mode3}, middle, {1, 0}});
            envelope.points[1].x = x;
            return envelope.GetValueAt(0.55);
        };
        for (double x = 0.4; x < 0.5; x += 0.001)
            ASSERT_NEAR(compute(x), compute(x + 0.001), 0.03) << x;
    }
}

TEST(EnvelopeCurve, AFlatStretchStaysFlatWhereverTheCornerBesideItIs)
{
    for (const double height : {0.7, 7000.0})
        for (int step = 1; step < 100; ++step)
        {
            const double x = step / 100.0;
            const ZyEnvelope envelope =
                Make({{0, height / 7}, {.x = x, .y = height, .flags = 0, .smoothX2 = 0.5}, {1, height}});
            EXPECT_NEAR(envelope.GetValueAt(std::lerp(x, 1, 0.1)), height, height * 1e-6) << x;
        }
}

TEST(EnvelopeCurve, RandomOnesStayNearTheirRange)
{
    std::mt19937 random(1);
    for (int round = 0; round < 4000; ++round)
    {
        ZyEnvelope envelope = MakeRandom(random);
        for (double x = 0; Point & point : envelope.points)
        {
            point.x = x++ / static_cast<double>(envelope.points.size());
            point.c *= 0.8; // More waves than this gives are steeper than all else.
        }
        std::array<double, 500> block;
        ZyEnvelopeComputer(envelope).ComputeBlock(block, 0, 1 / 500.0);
        const auto [lowest, highest] = std::ranges::minmax(block);
        ASSERT_TRUE(lowest > -20 && highest < 20) << round << ": " << lowest << " to " << highest;
    }
}

TEST(Envelope, RandomOnesStaySortedAgreeAndSurviveStoring)
{
    std::mt19937 random(1);
    for (int round = 0; round < 1000; ++round)
    {
        SCOPED_TRACE(round);
        const ZyEnvelope envelope = MakeRandom(random);
        ASSERT_TRUE(std::ranges::is_sorted(envelope.points, {}, &Point::x));

        const ZyEnvelopeComputer computer(envelope);
        const double start = -0.05, step = round % 2 ? 0.0025 : 0.00237;
        std::array<double, 480> block;
        computer.ComputeBlock(block, start, step);
        for (std::size_t i = 0; i < block.size(); ++i)
        {
            // Where the curve jumps or stands upright, the last digits of the position count.
            const double x = start + static_cast<double>(i) * step;
            const auto [low, high] =
                std::minmax({computer.GetValueAt(x - 1e-13), computer.GetValueAt(x), computer.GetValueAt(x + 1e-13)});
            ASSERT_NEAR(block[i], std::clamp(block[i], low, high), 1e-6 * (1 + std::abs(low))) << x;
        }

        ZyXMLItem item("envelope");
        envelope.StoreToXml(item);
        envelope.StoreToXml(item);
        ZyEnvelope loaded;
        loaded.LoadFromXml(item);
        ASSERT_THAT(Collect(loaded, &Point::x), AreNear(Collect(envelope, &Point::x)));
        for (std::size_t i = 0; i < loaded.points.size(); ++i)
            loaded.points[i].x = envelope.points[i].x;
        ASSERT_EQ(loaded, envelope);
    }
}

TEST(Envelope, NormalizingSortsBeforeItSeparates)
{
    const auto normalized = [](std::vector<Point> points) {
        ZyEnvelope envelope = Make(std::move(points));
        envelope.Normalize();
        return Collect(envelope, &Point::x);
    };
    const Point pinned{.x = 0.5, .flags = ZyEnvelope::FixedX};
    EXPECT_THAT(normalized({{0.7}, {0.2}, {-1}}), AreNear({0, 0.2, 0.7}));
    EXPECT_THAT(normalized({{0.5}, {0.5}}), AreNear({0.5, 0.5 + 1e-10}));
    EXPECT_THAT(normalized({{1}, {2}}), AreNear({1}));
    EXPECT_THAT(normalized({{0.5}, pinned}), AreNear({0.5 - 1e-10, 0.5}));
    EXPECT_THAT(normalized({pinned, {0.5}, pinned}), AreNear({0.5, 0.5}));

    ZyEnvelope envelope = Make({{0.7}, pinned, {0.5}, pinned, {0.2}});
    EXPECT_THAT(envelope.Normalize(), ElementsAre(4, 1, 3, 0)) << "each with its former index";
}

TEST(Envelope, PointsStopAtTheirNeighbours)
{
    ZyEnvelope envelope = Make({{0.2}, {0.5}, {0.8}});
    envelope.MovePointX(1, 0);
    envelope.MovePointX(2, 7);
    EXPECT_THAT(Collect(envelope, &Point::x), AreNear({0.2, 0.2 + 1e-10, 1}));
}

TEST(EnvelopeStorage, ReadsOlderAndFaultyPoints)
{
    const ZyEnvelope envelope = Load(R"(<e MinX="0.5" SnapToGridY="1">
        <point x="0.7" c="3" cx="-7" fixed="1"/> <Point/> <Other/>
        <Point x="0.2" y="1e999" Type="what" Flags="4" SmoothX1="0.3" SmoothX2="0.8"/></e>)");
    EXPECT_THAT(envelope.points,
                ElementsAre(Point{.flags = 12, .type = Type::Mode2},
                            Point{.x = 0.2, .y = 1, .flags = 4, .smoothX1 = 0.3, .smoothX2 = 0.3, .type = Type::Mode1},
                            Point{.x = 0.7, .flags = 13, .cx = -1, .c = 1, .type = Type::Mode3}));
    EXPECT_TRUE(envelope.snapsToGridY);
}

TEST(EnvelopeStorage, PresetsFitTheRangesTheyWereMadeFor)
{
    ZyEnvelope envelope = Make({{0.25, -1}});
    envelope.minY = -1;
    envelope.maxX = 1 / 3.0;
    ZyXMLItem preset("preset");
    envelope.StorePreset(preset);
    EXPECT_EQ(preset.GetAttribute("maxx"), "0.333333333333");
    EXPECT_TRUE(envelope.FitsPreset(preset));
    EXPECT_FALSE(ZyEnvelope().FitsPreset(preset));
    EXPECT_TRUE(envelope.FitsPreset(ZyXMLItem("preset"))) << "it names no ranges";
    ZyEnvelope usual;
    usual.storesRanges = true;
    usual.StorePreset(preset);
    EXPECT_FALSE(envelope.FitsPreset(preset));
}

TEST(ADSR, HasPointsOnlyForStagesThatExist)
{
    ZyADSR adsr{.attack = 0.01, .decay = 0.1, .release = 0.2, .sustain = 0.5, .customAttack{}, .customRelease{}};
    EXPECT_THAT(Collect(adsr.BuildEnvelope(), &Point::x), AreNear({0, 0.01, 0.11, 0.16, 0.36}));
    EXPECT_THAT(Collect(adsr.BuildEnvelope(), &Point::y), AreNear({0, 1, 0.5, 0.5, 0}));

    adsr.delay = 1;
    adsr.hold = 2;
    adsr.sustain = 1;
    adsr.timeScale = 10;
    adsr.attackShape = 0.5;
    adsr.releaseShape = 0.25;
    EXPECT_THAT(Collect(adsr.BuildEnvelope(), &Point::x), AreNear({0, 10, 10.1, 30.1, 31.6, 33.6}));
    EXPECT_THAT(Collect(adsr.BuildEnvelope(), &Point::c), AreNear({-0.5, -0.5, 0, 0, 0.25, 0}));
}

TEST(ADSR, ComesBackWhole)
{
    const ZyADSR adsr{.delay = 1,
                      .attack = 2,
                      .hold = 3,
                      .decay = 4,
                      .release = 5,
                      .sustain = 0.25,
                      .smoothing = 0.5,
                      .attackShape = -0.5,
                      .decayShape = 0.25,
                      .releaseShape = 0.75,
                      .timeScale = 0.001,
                      .hasCustomShape = true,
                      .customAttack = Make({{0, 0}, {1, 1}}),
                      .customRelease = {}};
    ZyXMLItem item("adsr");
    adsr.StoreToXml(item);
    ZyADSR loaded{.customAttack{}, .customRelease = Make({{0, 0}, {1, 1}})};
    loaded.LoadFromXml(item);
    EXPECT_EQ(loaded, adsr);

    loaded.LoadFromXml(ParseXml(R"(<adsr Attack="-1" Release="1e300" TimeScale="0" AttackShape="nan"/>)"));
    EXPECT_TRUE(std::isfinite(loaded.BuildEnvelope().maxX));
}

TEST(ADSR, DrawnReleaseStartsWhereTheAttackEnds)
{
    const ZyADSR adsr{.attack = 2,
                      .release = 4,
                      .hasCustomShape = true,
                      .customAttack = Make({{0, 0}, {1, 1}}),
                      .customRelease = Make({{0, 0.5}, {0.5, 0.3}, {1, 0.1}})};
    EXPECT_THAT(Collect(adsr.BuildEnvelope(), &Point::x), AreNear({0, 2, 2.05, 4.05, 6.05}));
    EXPECT_THAT(Collect(adsr.BuildEnvelope(), &Point::y), AreNear({0, 1, 1, 0.5, 0}));
}
