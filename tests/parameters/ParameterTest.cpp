/*
 * Checks the float, int, enum and bool parameters: their construction, the conversion between
 * positions, values and texts, then storing, randomizing and gliding. Positions from 0 to 1 are
 * clamped and mapped to the range, and discrete types settle on a whole value, so the position
 * read back can differ from the one set. Gliding depends on the order of calls: SetValue gives the
 * goal, Follow begins a block toward it, and EndRun advances by the length of a run. Randomizing
 * draws from a shared generator, which is seeded anew for each case.
 */
#include "core/ZyRandom.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterBool.h"
#include "parameters/ZyParameterEnum.h"
#include "parameters/ZyParameterFloat.h"
#include "parameters/ZyParameterInt.h"
#include "support/Failure.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <memory>

TEST(Parameter, OneWhoseDefaultIsOutsideOfItsRangeIsRefused)
{
    const ZyParameterInfo info{.name = "Level"};
    // A range with swapped ends, 10 to 0, has room for no default at all. An enum without entries
    // counts as 0 to -1, so even index 0 is refused.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { ZyParameterFloat(info, {.minimum = 20, .maximum = 1000}); }, "0, is not from 20 to 1000."},
        {[&] {
             ZyParameterFloat(info, {10, 0, 5});
         },
         "5, is not from 10 to 0."},
        {[&] { ZyParameterInt(info, 1, 8, 9); }, "9, is not from 1 to 8."},
        {[&] {
             ZyParameterEnum(info, {"A", "B"}, 2);
         },
         "2, is not from 0 to 1."},
        {[&] { ZyParameterEnum(info, {}, 0); }, "0, is not from 0 to -1."},
    };
    for (const auto& [make, reason] : cases)
        EXPECT_EQ(GetFailure(make), std::string("The default of \"Level\", ") + reason);

    // A default that misses the range by mere rounding is accepted and lands on the edge: 0.3 at
    // position 0, and 0.1f, slightly above 0.1, at position 1.
    const double lowest = 0.1 * 3; // A little more than 0.3.
    EXPECT_EQ(ZyParameterFloat(info, {lowest, 1, 0.3}).GetDefaultNormalizedValue(0), 0);
    EXPECT_EQ(ZyParameterFloat(info, {0, 0.1, 0.1f}).GetDefaultNormalizedValue(0), 1);
}

TEST(Parameter, PositionsValuesAndTextsAgree)
{
    const auto scaled = [](ZyParameterScale scale) {
        return std::make_unique<ZyParameterFloat>(ZyParameterInfo{}, ZyFloatRange{0, 5, 3, scale});
    };
    // The scale bends the position before it meets the range: 0.5 of 0 to 5 is 2.5 when linear,
    // 0.25 * 5 = 1.25 squared and 0.0625 * 5 = 0.3125 as fourth power.
    const struct
    {
        std::unique_ptr<ZyParameter> parameter;
        double position;
        double value;
        const char* text;
        // The position that the text parses to. Rounded text loses precision: 0.0125 is shown as
        // 13 ms, which reads back as 0.013 / 5 = 0.0026 instead of 0.0025.
        double readBack;
    } cases[] = {
        {scaled(ZyParameterScale::Linear), 0.5, 2.5, "2.500000", 0.5},
        {scaled(ZyParameterScale::Square), 0.5, 1.25, "1.250000", 0.5},
        {scaled(ZyParameterScale::FourthPower), 0.5, 0.3125, "0.312500", 0.5},
        {scaled(ZyParameterScale::Linear), 7, 5, "5.000000", 1},
        {std::make_unique<ZyParameterFloat>(ZyParameterInfo{.format = "{+0.2} dB"}, ZyFloatRange{-6, 6}), 0.75, 3,
         "+3.00 dB", 0.75},
        {std::make_unique<ZyParameterFloat>(ZyParameterInfo{.text = ZyParameterTextPercent}, ZyFloatRange{}), 0.005,
         0.005, "0.50%", 0.005},
        {std::make_unique<ZyParameterFloat>(ZyParameterInfo{.text = ZyParameterTextMilliseconds}, ZyFloatRange{0, 5}),
         0.0025, 0.0125, "13 ms", 0.0026},
        {std::make_unique<ZyParameterInt>(ZyParameterInfo{}, 0, 10, 0), 0.25, 3, "3", 0.3},
        {std::make_unique<ZyParameterInt>(ZyParameterInfo{.format = "{0} x"}, 0, 10, 0), 0.24, 2, "2 x", 0.2},
        {std::make_unique<ZyParameterEnum>(ZyParameterInfo{}, std::vector<ZyString>{"A", "B", "C", "D"}, 0), 0.25, 1,
         "B", 1 / 3.0},
        {std::make_unique<ZyParameterEnum>(ZyParameterInfo{}, std::vector<ZyString>{"A", "B", "C", "D"}, 0), 1, 3, "D",
         1},
        {std::make_unique<ZyParameterBool>(ZyParameterInfo{}), 0.3, 0, "Off", 0},
        {std::make_unique<ZyParameterBool>(ZyParameterInfo{}), 0.5, 1, "On", 1},
    };
    for (const auto& [parameter, position, value, text, readBack] : cases)
    {
        SCOPED_TRACE(text);
        EXPECT_EQ(parameter->GetValueTextFor(0, position), ZyString(text));
        parameter->SetNormalizedValue(position);
        EXPECT_DOUBLE_EQ(parameter->GetValue(), value);
        EXPECT_EQ(parameter->GetText(), ZyString(text));
        // A failed parse becomes -1, which is no position and so fails the comparison.
        EXPECT_NEAR(parameter->ParseNormalizedValue(0, text).value_or(-1), readBack, 1e-12);
        EXPECT_FALSE(parameter->ParseNormalizedValue(0, "nonsense"));
        parameter->SetNormalizedValue(parameter->GetNormalizedValue());
        EXPECT_DOUBLE_EQ(parameter->GetValue(), value) << "a reported position gives the same value";
        // Both setters ignore NaN and keep the value they had.
        parameter->SetNormalizedValue(std::nan(""));
        parameter->SetValue(std::nan(""));
        EXPECT_DOUBLE_EQ(parameter->GetValue(), value);
    }
    // The default 3 is 0.6 of the range, and the square scale is undone by the root.
    EXPECT_DOUBLE_EQ(scaled(ZyParameterScale::Square)->GetDefaultNormalizedValue(0), std::sqrt(0.6));
    EXPECT_EQ(ZyParameterInt({.format = "{0+} st"}, -10, 10, 0).ParseValue("+2,7 st"), 2);
}

TEST(Parameter, LoadsWhatItStoredAndMendsTheRest)
{
    const auto load = [](ZyParameter& parameter, const ZyString& key, const ZyString& text) {
        ZyXMLItem item;
        // An empty key leaves the item without the attribute, as if it had never been stored.
        if (!key.IsEmpty())
            item.SetAttribute(key, text);
        parameter.Load(item, "p");
        return parameter.GetValue();
    };
    ZyParameterFloat number({}, {0, 10, 2.5});
    EXPECT_EQ(load(number, "p", "12"), 10);
    // Loading turns NaN into the minimum, whereas the setters ignore it.
    EXPECT_EQ(load(number, "p", "nan"), 0);
    // Moved away from the default first, so that a missing attribute is seen to restore 2.5 and
    // not to leave 7.
    number.SetValue(7);
    EXPECT_EQ(load(number, "", ""), 2.5);

    ZyParameterEnum choice({}, {"Low", "High"}, 1);
    // Names are read regardless of case, and an unknown one gives the default. A plain number
    // under the bare key is taken as an index and clamped.
    EXPECT_EQ(load(choice, "pEnum", "low"), 0);
    EXPECT_EQ(load(choice, "pEnum", "Mid"), 1);
    EXPECT_EQ(load(choice, "p", "-3"), 0);
    EXPECT_EQ(load(choice, "p", "7"), 1);

    ZyParameterInt count({}, 0, 10, 5);
    EXPECT_EQ(load(count, "p", "3.7"), 3);
    EXPECT_EQ(load(count, "", ""), 5);
    ZyParameterBool toggle({});
    EXPECT_EQ(load(toggle, "p", "-1"), 1);
    EXPECT_EQ(load(toggle, "", ""), 0);

    number.SetValue(1 / 3.0);
    ZyXMLItem item;
    number.Store(item, "p");
    EXPECT_EQ(item.GetAttribute("p"), "0.333333333333");
    choice.Store(item, "q");
    EXPECT_EQ(item.GetAttribute("qEnum"), "High");

    // These pairs differ in case or in an accent alone, so an exact match has to win over a looser
    // one.
    ZyParameterEnum chord({}, {"m7", "M7", "Löschen", "Loschen"}, 0);
    for (const double index : {0, 1, 2, 3})
    {
        chord.SetValue(index);
        chord.Store(item, "c");
        chord.Load(item, "c");
        EXPECT_EQ(chord.GetValue(), index);
        EXPECT_EQ(chord.ParseValue(chord.GetText()), index);
    }
}

TEST(Parameter, EachTypeHasItsWayToBeRandomized)
{
    ZyParameterFloat square({}, {0, 100, 25, ZyParameterScale::Square}), whole({}, {.maximum = 100, .isWhole = true});
    ZyParameterInt count({}, 0, 100, 50);
    ZyParameterEnum choice({}, {"A", "B", "C", "D", "E"}, 1);
    ZyParameterBool toggle({}), controllers({.belongsToEffect = false});
    constexpr double share = 18467 / 32767.0; // The second draw after the seed 1; it is odd.
    const struct
    {
        ZyParameter& parameter;
        // The amount reaches that far to either side of the default's position: count starts at
        // 0.5, so 0.25 allows 0.25 to 0.75, and 0.25 + 0.5 * 0.5636 gives about 53.
        double amount, value;
    } cases[] = {
        {square, 1, 100 * share * share},
        {square, 0.5, 100 * share * share}, // From the middle, half of the way reaches everything.
        {whole, 1, 56},
        {count, 0.25, 53},
        {choice, 1, 2},
        {choice, 0.7, 1},
        {choice, 0.8, 2},
        {toggle, 0.49, 0},
        {toggle, 0.5, 1},
        {controllers, 0.5, 0},
    };
    for (const auto& [parameter, amount, value] : cases)
    {
        parameter.SetValue(parameter.GetDefault());
        ZyRandomSeed::GetGenerator().Seed(1);
        // Uses up the first draw, so that Randomize begins with the one that share is made of.
        ZyRandomSeed::Draw();
        parameter.Randomize(amount);
        EXPECT_NEAR(parameter.GetValue(), value, 1e-9) << "amount " << amount;
    }
}

TEST(Parameter, GlidesFromRunToRunAndLandsOnItsValue)
{
    ZyParameterFloat gain({.isInterpolated = true}, {0, 100});
    gain.SetValue(10);
    EXPECT_EQ(gain.GetProcessedValue(), 10) << "nobody lets it glide";
    gain.SetValue(20);
    gain.Follow({64}, false);
    EXPECT_EQ(gain.GetProcessedValue(), 20) << "short blocks jump";

    gain.SetValue(60);
    // From 20 to 60 in 1024 samples is 10 for each run of 256, so 20, 30, 40 and 50 are heard.
    gain.Follow({1024}, true);
    std::vector<double> heard;
    for (int run = 0; run < 4; ++run)
    {
        heard.push_back(gain.GetProcessedValue());
        gain.SetValue(99);
        gain.EndRun(256);
    }
    for (int run = 0; run < 4; ++run)
        EXPECT_NEAR(heard[run], 20 + run * 10, 1e-9);
    EXPECT_NEAR(gain.GetProcessedValue(), 60, 1e-9) << "what comes during a block waits for the next";

    // Half of the way to 99 is 79.5. The next block starts from there, not from 60, and half of
    // the rest gives 89.25.
    gain.Follow({1024}, true);
    gain.EndRun(512);
    gain.Follow({512}, true);
    gain.EndRun(256);
    EXPECT_NEAR(gain.GetProcessedValue(), 60 + 39 * 0.75, 1e-9) << "it was on its way";
    gain.SetValue(0);
    gain.Follow({256}, true);
    gain.EndRun(256);
    EXPECT_EQ(gain.GetProcessedValue(), 0);
    // A change this small against the range of 100 is not worth a glide.
    gain.SetValue(0.0005);
    gain.Follow({1024}, true);
    EXPECT_FALSE(gain.IsGliding());
    // The second number is a position to arrive at by the end of the block, here 60, and it
    // overrides the value set. Half of the way is about 30.
    gain.Follow({1024, 0.6}, true);
    gain.EndRun(512);
    EXPECT_NEAR(gain.GetProcessedValue(), 30, 1e-3) << "what is known to come";

    // A quarter of the way to 3 is 0.75, which an int parameter rounds to a whole value.
    ZyParameterInt voices({.isInterpolated = true}, 0, 3, 0);
    voices.SetValue(3);
    voices.Follow({1024}, true);
    voices.EndRun(256);
    EXPECT_EQ(voices.GetProcessedValue(), 1) << "not 0.75";
}
