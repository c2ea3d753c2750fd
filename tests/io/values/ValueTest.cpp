#include "core/ZyException.h"
#include "io/ZyXMLEntities.h"
#include "io/ZyXMLItem.h"
#include "io/values/ZyCreateValue.h"
#include "io/values/ZyUnitValues.h"
#include "io/values/ZyValueEnum.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <climits>
#include <clocale>
#include <cmath>
#include <random>

namespace
{
constexpr ZyEnumNames sizeNames(u"small|normal|large");

ZyXMLItem MakeElement(std::vector<ZyAttribute> attributes)
{
    ZyXMLItem element("value");
    element.SetAttributes(std::move(attributes));
    return element;
}

struct Kind
{
    std::unique_ptr<ZyValue> value;
    double shownPrecision; ///< Half of the last digit that it shows, as a part of the whole range.
};

std::vector<Kind> MakeOneOfEachKind()
{
    std::vector<Kind> kinds;
    const struct
    {
        const char* type;
        double shownPrecision;
    } described[] = {{"int16", 0},
                     {"int32", 0},
                     {"int64", 0},
                     {"float", 6e-7},
                     {"double", 5e-7},
                     {"stepdouble", 0},
                     {"percents", 5e-4},
                     {"signalgeneratorshape", 3.4e-4},
                     {"frequency", 7.3e-4},
                     {"frequencylog", 7.3e-4},
                     {"frequencylinear", 2.6e-3},
                     {"volume", 1.9e-3},
                     {"panorama", 5e-3},
                     {"pitch", 1.4e-3},
                     {"timems", 5.1e-4}};
    for (const auto& [type, precision] : described)
        kinds.push_back({ZyCreateValue(MakeElement({{"type", type}, {"id", type}})), precision});
    kinds.push_back({std::make_unique<ZyValueStepPercents>(1.0, 0.8, 2, 0.1), 0});
    kinds.push_back({std::make_unique<ZyValueDegreesFrom01>(), 1.4e-3});
    kinds.push_back({std::make_unique<ZyValueMIDINote>(), 0});
    kinds.push_back({std::make_unique<ZyValueList>(0, ZyStringList{"Linear", "Log", "Off "}), 0});
    kinds.push_back({std::make_unique<ZyValueEnum>(0, sizeNames), 0});
    return kinds;
}

double Draw(std::mt19937& random) { return random() / 4294967295.0; }
} // namespace

TEST(Value, ReadsEveryTextThatItShowsInAnyLocale)
{
    ZyStringList shown[2];
    for (const int locale : {0, 1})
    {
        ASSERT_NE(std::setlocale(LC_ALL, locale ? "de_DE.UTF-8" : "C"), nullptr) << "install locales-all";
        std::mt19937 random(1);
        for (const auto& [value, precision] : MakeOneOfEachKind())
            for (int i = 0; i < 1000; ++i)
            {
                value->SetNormalized(Draw(random));
                const double position = value->GetNormalized();
                const ZyString text = shown[locale].emplace_back(value->GetText());
                value->SetNormalized(position < 0.5 ? 1 : 0);
                value->SetText(text);
                ASSERT_NEAR(value->GetNormalized(), position, precision + 1e-12)
                    << value->GetName().ToUTF8() << " " << text.ToUTF8();
            }
    }
    std::setlocale(LC_ALL, "C");
    EXPECT_TRUE(shown[0] == shown[1]);
}

TEST(Value, ReadsTheSignsThatItsFormatShows)
{
    ZyValueNumber<int> semitones(7, -24, 24);
    semitones.SetFormat("{0+} st");
    const ZyString text = semitones.GetText();
    EXPECT_EQ(text, "+7 st");
    semitones.SetValue(-3);
    EXPECT_TRUE(semitones.SetText(text));
    EXPECT_EQ(semitones.GetValue(), 7);
    EXPECT_TRUE(semitones.SetText("-5"));
    EXPECT_FALSE(semitones.SetText("+-3"));
    EXPECT_EQ(semitones.GetValue(), -5);
}

TEST(Value, ReadsTheDigitsAndTheFillThatItsFormatShows)
{
    for (const auto& [format, number] : {std::pair("{0x;02}", 16),
                                         {"{0x;02}", -26},
                                         {"#{0x}", 171},
                                         {"{0 5}", 42},
                                         {"{0 5}", -26},
                                         {"Band {0 3} of 4", -2},
                                         {"{0x; 4}", -26},
                                         {"{0+ 3} st", 5},
                                         {" {0} ms", -7}})
    {
        ZyValueNumber<int> value(number, -255, 255);
        value.SetFormat(format);
        const ZyString text = value.GetText();
        value.SetValue(0);
        value.SetText(text);
        EXPECT_EQ(value.GetValue(), number) << format;
    }
}

TEST(Value, LoadsWhatItStored)
{
    std::mt19937 random(2);
    for (const auto& [value, precision] : MakeOneOfEachKind())
    {
        for (int i = 0; i < 1000; ++i)
        {
            value->SetNormalized(Draw(random));
            const double position = value->GetNormalized();
            ZyXMLItem item;
            value->Store(item);
            value->SetNormalized(Draw(random));
            value->Load(item);
            ASSERT_NEAR(value->GetNormalized(), position, 1e-11) << item.GetAttribute(value->GetName()).ToUTF8();
        }
    }
}

TEST(Value, MayHaveAnyName)
{
    ZyValueNumber<int> value(7, 0, 9);
    value.SetName("Max. level <dB>");
    ZyXMLItem item;
    value.Store(item);
    EXPECT_TRUE(ZyIsXMLName(item.GetAttributes().front().name));
    value.SetValue(0);
    value.Load(item);
    EXPECT_EQ(value.GetValue(), 7);
}

TEST(Value, IsStoredAsShortTextThatOlderReadersKnow)
{
    const auto store = [](const ZyValue& value) {
        ZyXMLItem item;
        value.Store(item);
        return item.GetAttribute("value").ToUTF8();
    };
    EXPECT_EQ(store(ZyValueNumber<double>(1.0 / 3, 0, 1)), "0.333333333333");
    EXPECT_EQ(store(ZyValueNumber<float>(0.1f, 0, 1)), "0.1");
    EXPECT_EQ(store(ZyValueNumber<float>(1.5e-9f, 0, 1)), "1.5e-09");
    EXPECT_EQ(store(ZyValueNumber<std::int64_t>(INT64_MIN + 1, INT64_MIN, INT64_MAX)), "-9223372036854775807");
    EXPECT_EQ(store(ZyValueEnum(2, sizeNames)), "large");
}

TEST(Value, IsMendedWhenLoadedAndKeptWhenUnreadable)
{
    const auto load = [](ZyValue& value, const char* text) {
        value.Load(MakeElement({{"value", text}}));
        return value.GetText().ToUTF8();
    };
    const struct
    {
        const char* type;
        const char* text;
        const char* loaded;
    } cases[] = {
        {"double", "12.500000", "12.5000"}, {"double", "1e3", "100.0000"}, {"double", "-1e999", "0.0000"},
        {"double", "nan", "7.0000"},        {"double", "", "7.0000"},      {"float", "1e300", "100.0000"},
        {"float", "abc", "7.0000"},         {"int16", "70000", "100"},     {"int16", "-70000", "0"},
        {"int64", "12abc", "12"},           {"int64", "abc", "7"},         {"int64", "99999999999999999999", "100"},
    };
    for (const auto& [type, text, loaded] : cases)
    {
        const auto value = ZyCreateValue(MakeElement({{"type", type}}));
        value->SetText("7");
        EXPECT_EQ(load(*value, text), loaded) << type << " " << text;
        EXPECT_FALSE(value->SetText(value->GetText()));
    }
    ZyValueEnum size(1, sizeNames);
    EXPECT_EQ(load(size, "LARGE"), "large");
    EXPECT_EQ(load(size, "huge"), "small");
    ZyValueList list(1, {"Linear", "Log", "Off"});
    EXPECT_EQ(load(list, "Lin"), "Log");
    EXPECT_EQ(load(list, "off"), "Off");
    list.Load(ZyXMLItem());
    EXPECT_EQ(list.GetIndex(), 1) << "the default";
}

TEST(Value, EditsTheVariableOfItsOwner)
{
    double gain = 150;
    ZyValueNumber<double> value(&gain, 0, 100);
    EXPECT_EQ(gain, 100);
    EXPECT_FALSE(value.SetValue(std::nan("")));
    EXPECT_TRUE(value.SetText("12.5"));
    EXPECT_EQ(gain, 12.5);
    gain = 1.0 / 3;
    EXPECT_FALSE(value.SetText(value.GetText())) << "confirming a rounded text is no change";
    EXPECT_TRUE(value.SetDefault());
    EXPECT_EQ(gain, 100);
    gain = std::nan("");
    ZyValueNumber<double> mended(&gain, 5, 100);
    EXPECT_EQ(gain, 5);

    enum class Mode : std::uint8_t
    {
        Off,
        On
    } mode = Mode::Off;
    EXPECT_TRUE(ZyValueEnum(&mode, ZyEnumNames(u"off|on|grayed")).SetText("on"));
    EXPECT_EQ(mode, Mode::On);

    std::atomic<int> channel = 99;
    ZyValueList channels({[&] { return channel.load(); }, [&](int index) { channel = index; }}, {"All", "1", "2"});
    EXPECT_EQ(channel, 2);
}

TEST(ValueNumber, StepsByIncrements)
{
    const struct
    {
        double maximum;
        int steps, speed;
        double distance;
    } increments[] = {{100, 1, 3, 0.8}, {100, 1, 4, 1}, {100, -1, -1, -0.05}, {0, 1, 0, 0}, {1e-3, 2, 0, 2e-6}};
    for (const auto& [maximum, steps, speed, distance] : increments)
    {
        ZyValueNumber<double> value(maximum / 2, 0, maximum);
        EXPECT_EQ(value.StepBy(steps, speed), distance != 0);
        EXPECT_NEAR(value.GetValue() - maximum / 2, distance, 1e-12);
    }
    const struct
    {
        int maximum, steps, distance;
    } mouseSteps[] = {{100, 3, 1}, {100, 8, 2}, {100, -9, -2}, {100, 0, 0}, {20'000, 1, 20}, {100, INT_MAX, 50}};
    for (const auto& [maximum, steps, distance] : mouseSteps)
    {
        ZyValueNumber<int> value(maximum / 2, 0, maximum);
        value.Step(steps);
        EXPECT_EQ(value.GetValue() - maximum / 2, distance) << steps;
    }
    ZyValueNumber<int> value(0, 0, 100);
    value.StepBy(2, 1);
    EXPECT_EQ(value.GetValue(), 4);
}

TEST(ValueNumber, ADragLeadsAsFarInOneGoAsStepByStepAndBack)
{
    ZyValueNumber<int> small(50, 0, 100), large(10'000, 0, 20'000);
    ZyValueStepPercents coarse(1.2, 0, 3, 0.1); // Its increment is a hundredth of the range.
    ZyValueStepDouble coarser(1000.0, 0, 2000, 50);
    coarser.SetIncrements(0.1, 1); // Those of a description that tells only range and step.
    ZyValueNumber<int> curved(25, 0, 100);
    curved.SetScale(ZyValueScale::Square);
    for (ZyValue* const value : std::initializer_list<ZyValue*>{&small, &large, &coarse, &coarser, &curved})
    {
        const ZyString start = value->GetText();
        for (const int end : {1, 2, 3, 7, 50, -1, -2, -3, -7, -30})
        {
            const int step = end > 0 ? 1 : -1;
            value->Drag(0, end);
            const ZyString reached = value->GetText();
            value->Drag(end, 0);
            EXPECT_EQ(value->GetText(), start) << end;
            for (int way = 0; way != end; way += step)
                value->Drag(way, way + step);
            EXPECT_EQ(value->GetText(), reached) << end;
            value->Drag(end, 0);
        }
        value->Drag(0, 10);
        EXPECT_NE(value->GetText(), start);
        value->Drag(10, 0);
    }
    for (const int direction : {1, -1})
    {
        small.Drag(0, direction);
        EXPECT_EQ(small.GetValue(), 50);
        small.Drag(direction, 2 * direction);
        EXPECT_EQ(small.GetValue(), 50 + direction);
        small.Drag(2 * direction, 0);
    }
}

TEST(ValueNumber, StepsOfPanAreWholePercents)
{
    ZyValuePan pan;
    const auto step = [&pan](int steps) {
        for (int i = 0; i < std::abs(steps); ++i)
            pan.StepBy(steps < 0 ? -1 : 1);
        return pan.GetText().ToUTF8();
    };
    EXPECT_EQ(step(20), "20% right");
    EXPECT_EQ(step(100), "100% right");
    EXPECT_EQ(step(-100), "center");
    EXPECT_EQ(step(-57), "57% left");

    float single = -1;
    ZyValuePan onSingle(&single);
    for (int i = 0; i < 171; ++i)
        onSingle.StepBy(1);
    EXPECT_EQ(onSingle.GetText(), "71% right");
}

TEST(ValueNumber, PositionsFollowTheScale)
{
    const struct
    {
        ZyValueScale scale;
        double minimum, position, value;
    } cases[] = {
        {ZyValueScale::Linear, 0, 0.25, 25},       {ZyValueScale::Square, 0, 0.5, 25},
        {ZyValueScale::FourthPower, 0, 0.5, 6.25}, {ZyValueScale::Logarithmic, 1, 0.5, 10},
        {ZyValueScale::Logarithmic, 0, 0.5, 50},   {ZyValueScale::Logarithmic, 1, 0, 1},
        {ZyValueScale::Logarithmic, 1, 1, 100},    {ZyValueScale::Logarithmic, 100, 0, 100},
        {ZyValueScale::FourthPower, 0, 7, 100},
    };
    for (const auto& [scale, minimum, position, expected] : cases)
    {
        ZyValueNumber<double> value(minimum, minimum, 100);
        value.SetScale(scale);
        value.SetNormalized(position);
        EXPECT_DOUBLE_EQ(value.GetValue(), expected);
        EXPECT_DOUBLE_EQ(value.GetNormalized(), minimum == 100 ? 1 : std::min(position, 1.0));
        EXPECT_FALSE(value.SetNormalized(std::nan("")));
    }
    ZyValueFrequency frequency;
    frequency.Step(1);
    EXPECT_NEAR(frequency.GetValue(), 1000 * std::pow(10, 0.003), 1e-9);

    ZyValueNumber<int> integer(0, 0, 3);
    integer.SetNormalized(0.5);
    EXPECT_EQ(integer.GetValue(), 2);
    EXPECT_EQ(integer.GetItemCount(), 4);
    EXPECT_TRUE(integer.SetItem(1));
    EXPECT_EQ(integer.GetItemText(3), "3");
}

TEST(ValueNumber, EveryIntegerIsAnItemWhateverTheScale)
{
    ZyValueNumber<int> value(1, 1, 20);
    value.SetScale(ZyValueScale::FourthPower);
    for (int index = 0; index < value.GetItemCount(); ++index)
    {
        value.SetItem(index);
        EXPECT_EQ(value.GetValue(), 1 + index);
        EXPECT_EQ(value.GetItem(), index);
        EXPECT_EQ(value.GetItemText(index), value.GetText());
        value.Step(-1);
        EXPECT_EQ(value.GetItem(), std::max(index - 1, 0));
    }
}

TEST(ValueNumber, KeepsToItsGrid)
{
    double number = 0;
    ZyValueStepDouble value(&number, 0, 100, 0.25);
    const double cases[][2] = {{0.3, 0.25}, {0.375, 0.5}, {99.99, 100}};
    for (const auto& [given, snapped] : cases)
    {
        value.SetValue(given);
        EXPECT_EQ(number, snapped);
    }
    value.ReadDefinition(MakeElement({{"step", "0.5"}, {"value", "0.8"}}));
    EXPECT_EQ(number, 1);
    ZyValueStepPercents coarse(&number, 0.8, 2, 0.1); // Its increment is a hundredth of the range.
    for (const auto& [steps, reached] : {std::pair(1, 1.1), {-4, 1.0}, {20, 1.2}, {0, 1.2}})
    {
        coarse.Step(steps);
        EXPECT_DOUBLE_EQ(number, reached) << steps;
    }
    for (const char* const step : {"1e-320", "0"})
    {
        value.ReadDefinition(MakeElement({{"step", step}, {"value", "0.3"}}));
        value.SetValue(0.4);
        EXPECT_EQ(number, 0.4) << step;
    }
}

TEST(ValueList, ChoosesOnlyItsItems)
{
    int index = 7;
    ZyValueList list(&index, {"Linear", "Log", "Off"});
    EXPECT_EQ(index, 2);
    EXPECT_TRUE(list.SetText("LOG"));
    EXPECT_FALSE(list.SetText("log"));
    EXPECT_TRUE(list.SetNormalized(0.75));
    EXPECT_EQ(index, 2);
    EXPECT_TRUE(list.SetItem(-7));
    EXPECT_TRUE(list.Step(INT_MAX));
    EXPECT_FALSE(list.SetItem(7));
    index = 99;
    EXPECT_EQ(list.GetText(), "Off");
    EXPECT_EQ(list.GetItemText(1), "Log");

    ZyValueList empty(3, {});
    EXPECT_EQ(empty.GetText(), "");
    EXPECT_FALSE(empty.Step(1));
    EXPECT_FALSE(empty.SetNormalized(1));
    EXPECT_EQ(empty.GetNormalized(), 0);
}

TEST(CreateValue, ReadsTheDefinition)
{
    const struct
    {
        std::vector<ZyAttribute> definition;
        const char* text;
        const char* defaultText;
    } cases[] = {
        {{{"type", "int"}, {"value", "3"}}, "3", "3"},
        {{{"type", "INT32"}, {"default", "2"}, {"value", "3"}}, "3", "2"},
        {{{"type", "int64"}, {"min", "-12abc"}, {"value", "-99"}}, "-12", "-12"},
        {{{"type", "double"}, {"max", "5"}, {"default", "9"}, {"format", "{+0.2} dB"}}, "+5.00 dB", "+5.00 dB"},
        {{{"type", "frequency"}}, "1000 Hz", "1000 Hz"},
        {{{"type", "frequency"}, {"max", "500"}}, "500 Hz", "500 Hz"},
        {{{"type", "pitch"}}, "+1.00", "+1.00"},
    };
    for (const auto& [definition, text, defaultText] : cases)
    {
        const auto value = ZyCreateValue(MakeElement(definition));
        EXPECT_EQ(value->GetText(), text);
        value->SetDefault();
        EXPECT_EQ(value->GetText(), defaultText);
    }
    ZyValueEnum size(0, sizeNames);
    size.ReadDefinition(MakeElement({{"default", "normal"}, {"value", "LARGE"}}));
    EXPECT_EQ(size.GetText(), "large");
    size.SetDefault();
    EXPECT_EQ(size.GetText(), "normal");

    const auto named = ZyCreateValue(MakeElement({{"type", "int"}, {"id", "Count"}, {"inc", "15"}}));
    EXPECT_EQ(named->GetName(), "Count");
    named->StepBy(1);
    EXPECT_EQ(named->GetText(), "15");

    EXPECT_EQ(ZyCreateValue(MakeElement({{"type", "window"}})), nullptr);
    EXPECT_THROW(ZyCreateValue(ZyXMLItem()), ZyException);
    EXPECT_THROW(ZyCreateValue(MakeElement({{"type", "int"}, {"format", "{0"}})), ZyException);
}
