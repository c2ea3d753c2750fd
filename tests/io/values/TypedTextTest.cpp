// What people type for a value, in the unit that it shows or without one.

#include "core/text/ZyCharFilter.h"
#include "io/values/ZyUnitValues.h"
#include "io/values/ZyValueEnum.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{
constexpr ZyEnumNames sizeNames(u"small|normal|large");

template <typename T>
std::unique_ptr<ZyValue> MakeNumber(const char* format = "{0}")
{
    auto value = std::make_unique<ZyValueNumber<T>>(T(0), T(-200), T(200));
    value->SetFormat(format);
    return value;
}

struct Kind
{
    std::unique_ptr<ZyValue> value;
    ZyString shown;                                        ///< One of its texts.
    ZyString bare;                                         ///< The same without a unit.
    std::vector<std::pair<const char*, const char*>> more; ///< Other texts, and what it shows for them.
};

/// Of every value in the product and the toolkit that takes a typed text.
std::vector<Kind> MakeOneOfEachKind()
{
    std::vector<Kind> kinds;
    const auto add = [&kinds](std::unique_ptr<ZyValue> value, const char* shown, const char* bare,
                              std::vector<std::pair<const char*, const char*>> more = {}) {
        kinds.push_back({std::move(value), shown, bare, std::move(more)});
    };
    add(std::make_unique<ZyValueFrequency>(), "27.5 Hz", "27.5",
        {{"1.5k", "1500 Hz"}, {"12,3 kHz", "12.3 kHz"}, {"12.3KHZ", "12.3 kHz"}, {"1e3", "1000 Hz"}});
    add(std::make_unique<ZyValueFrequencyLinear>(), "12.3 kHz", "12300");
    add(std::make_unique<ZyValueFrequencyLog>(), "50.5 Hz", "50.5", {{"1 kHz", "1000 Hz"}});
    add(std::make_unique<ZyValueVolume>(), "-6.50 dB", "-6.5",
        {{"SILENCE", "silence"}, {"-20", "-20.0 dB"}, {"−20,0\u00A0dB", "-20.0 dB"}});
    add(std::make_unique<ZyValuePan>(), "30% left", "-30",
        {{"center", "center"}, {"12 right", "12% right"}, {"7 %", "7% right"}, {"50%LEFT", "50% left"}});
    add(std::make_unique<ZyValuePitch>(), "+1.50", "1.5");
    add(std::make_unique<ZyValueTimeMS>(), "2.5 ms", "2.5", {{"1 s", "1000 ms"}, {"0,25 s", "250 ms"}});
    add(std::make_unique<ZyValuePercents>(), "7.5%", "7.5", {{"7,5 %", "7.5%"}});
    add(std::make_unique<ZyValueStepPercents>(1.0, 0.8, 2, 0.1), "110.0%", "110");
    add(std::make_unique<ZyValueDegreesFrom01>(), "90° (25.0%)", "90",
        {{"45,0 °", "45° (12.5%)"}, {"50%", "180° (50.0%)"}});
    add(std::make_unique<ZyValueSignalGeneratorShape>(), "75% Sine, 25% Harmonics", "5.25",
        {{"75% sine", "75% Sine, 25% Harmonics"}});
    add(std::make_unique<ZyValueMIDINote>(), "C#5", "61", {{"c5", "C5"}});
    add(std::make_unique<ZyValueStepDouble>(0.0, 0, 100, 0.25), "1.2500", "1.25");
    add(MakeNumber<double>("{+0.2} dB"), "+1.50 dB", "1.5", {{"-6,5dB", "-6.50 dB"}, {"4.5 dB/oct", "+4.50 dB"}});
    add(MakeNumber<double>("{0.0} Hz"), "120 Hz", "120", {{"0.15 kHz", "150 Hz"}, {"0.15k", "150 Hz"}});
    add(MakeNumber<double>("{0.0} ms"), "120 ms", "120",
        {{"0.15 s", "150 ms"}, {"0.1 seconds", "100 ms"}, {"5000 µs", "5 ms"}});
    add(MakeNumber<double>("{0.1} kHz"), "12.0 kHz", "12", {{"500 Hz", "0.5 kHz"}, {"0.02MHz", "20.0 kHz"}});
    add(MakeNumber<float>(), "1.5000", "1.5");
    add(MakeNumber<std::int16_t>("Band {0} of 9"), "Band 7 of 9", "7", {{"band 8", "Band 8 of 9"}});
    add(MakeNumber<std::int32_t>("{0+} st"), "+7 st", "7", {{"- 3 ST", "-3 st"}, {"\u202F−3\u202Fst\u00A0", "-3 st"}});
    add(MakeNumber<std::int32_t>("#{0x;02}"), "#1F", "1f");
    add(MakeNumber<std::int64_t>(), "-42", "-42");
    add(std::make_unique<ZyValueList>(0, ZyStringList{"Linear", "Log"}), "Log", "log");
    add(std::make_unique<ZyValueEnum>(0, sizeNames), "large", "LARGE");
    return kinds;
}

ZyString WithComma(ZyString text)
{
    text.ReplaceCharacter(u'.', u",");
    return text;
}
} // namespace

TEST(TypedText, LosesNeitherItsDecimalPointNorItsUnitOnItsWay)
{
    for (const auto& kind : MakeOneOfEachKind())
    {
        ZyString signs = ".," + kind.shown;
        for (const auto& [text, expected] : kind.more)
            signs += text;
        for (const char16_t sign : std::u16string_view(signs))
            EXPECT_TRUE(ZyAccepts(kind.value->GetCharFilter(), sign)) << kind.shown.ToUTF8();
    }
}

TEST(TypedText, IsReadInEveryUnitThatTheValueShows)
{
    for (auto& [value, shown, bare, more] : MakeOneOfEachKind())
    {
        const std::string first = value->GetText().ToUTF8();
        const auto type = [&value = *value, &first](const ZyString& text) {
            value.SetText(first);
            value.SetText(text);
            return value.GetText().ToUTF8();
        };
        for (const ZyString& text : {shown, bare, WithComma(shown), WithComma(bare), " " + shown + " "})
            EXPECT_EQ(type(text), shown.ToUTF8()) << text.ToUTF8();
        for (const auto& [text, expected] : more)
            EXPECT_EQ(type(text), expected) << text;
        for (const ZyString& text :
             {ZyString(), ZyString(" "), ZyString("-"), ZyString(","), ZyString("nonsense"), ZyString("1.2.3"),
              ZyString("1,234.5"), ZyString("1 000"), ZyString("1'000"), ZyString("--1"), ZyString("inf"),
              ZyString("nan"), bare + "+1", bare + " / 2", "x" + bare})
            EXPECT_EQ(type(text), first) << text.ToUTF8() << " for " << shown.ToUTF8();
        const bool isNumber = std::u16string_view(bare).find_first_of(u"0123456789") != ZyString::toEnd;
        EXPECT_EQ(type(bare + " parsecs"), isNumber ? shown.ToUTF8() : first) << "for " << shown.ToUTF8();
    }
}
