#include "platform/ZyHeldKeys.h"

#include <gtest/gtest.h>

TEST(HeldKeys, AReleaseInADialogThatThePressHasOpenedBelongsToThatPressOnly)
{
    constexpr std::uint32_t enter = 13;
    ZyHeldKeys keys;
    const auto release = [&keys] { return keys.Tell(enter, false, [] { return false; }); };
    EXPECT_TRUE(keys.Tell(enter, true, [&release] { // Returns when the dialog closes.
        EXPECT_TRUE(release());
        return true;
    }));
    EXPECT_FALSE(release()) << "The host had the next press.";
}

TEST(HeldKeys, AKeyOfWhichTheHostHadAnyPressIsReleasedThere)
{
    constexpr std::uint32_t note = 'A';
    ZyHeldKeys keys;
    for (const bool isWanted : {false, true}) // While it repeats, the user clicks into a field.
        EXPECT_EQ(keys.Tell(note, true, [isWanted] { return isWanted; }), isWanted);
    EXPECT_FALSE(keys.Tell(note, false, [] { return true; }));
}
