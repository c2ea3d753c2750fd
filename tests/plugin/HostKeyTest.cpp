#include "plugin/ZyHostKey.h"

#include <gtest/gtest.h>

namespace
{
/// "A+65" is a typed character and a pressed key, "-65" a released one.
std::string Describe(const ZyHostKey& key, std::uint8_t modifiers)
{
    std::string text;
    for (const ZyNativeEvent& event : ZyTranslateHostKey(key, {.type = {}, .x = 7, .y = 8, .modifiers = modifiers}))
    {
        EXPECT_EQ(event.x, 7);
        EXPECT_EQ(event.modifiers, modifiers);
        if (event.type == ZyNativeEvent::Type::Character)
            text += static_cast<char>(event.character);
        else
            text += (event.type == ZyNativeEvent::Type::KeyDown ? "+" : "-") + std::to_string(event.key);
    }
    return text;
}
} // namespace

TEST(HostKey, BecomesWhatAWindowWouldHear)
{
    constexpr int enter = 4, space = 7, f1 = 40, numPad8 = 32;
    constexpr std::uint8_t shift = ZyNativeEvent::Shift;
    EXPECT_EQ(Describe({U'a', 0, true}, 0), "a+65");
    EXPECT_EQ(Describe({U'a', 0, true}, shift), "A+65");
    EXPECT_EQ(Describe({U'a', 0, false}, shift), "-65");
    EXPECT_EQ(Describe({U'2', 0, true}, shift), "@");
    EXPECT_EQ(Describe({U'8', numPad8, true}, 0), "8+56");
    EXPECT_EQ(Describe({0, space, true}, 0), " ");
    EXPECT_EQ(Describe({U' ', space, true}, 0), " ");
    EXPECT_EQ(Describe({0, enter, true}, 0), "+13");
    EXPECT_EQ(Describe({0, enter, false}, 0), "-13");
    for (const int code : {f1, 0, -1, 1000})
        EXPECT_EQ(Describe({0, code, true}, 0), "");
}

TEST(HostKey, IsTheSameWhenShiftIsLetGoFirst)
{
    const auto identify = [](char32_t character, int code) { return ZyIdentifyHostKey({character, code}); };
    constexpr int enter = 4;
    EXPECT_EQ(identify(U'A', 0), identify(U'a', 0));
    EXPECT_NE(identify(U'A', 0), identify(U'b', 0));
    EXPECT_NE(identify(U'.', 0), identify(U',', 0));
    EXPECT_NE(identify(0, enter), identify(enter, 0));
}
