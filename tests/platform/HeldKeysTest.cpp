#include "platform/ZyHeldKeys.h"

#include <gtest/gtest.h>

using Change = ZyHeldKeys::Change;

TEST(HeldKeys, AReleaseInADialogThatThePressHasOpenedBelongsToThatPressOnly)
{
    constexpr std::uint32_t enter = 13;
    ZyHeldKeys keys;
    const auto release = [&keys] { return keys.Tell(enter, Change::Release, [] { return false; }); };
    EXPECT_TRUE(keys.Tell(enter, Change::Press, [&release] { // Returns when the dialog closes.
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
        EXPECT_EQ(keys.Tell(note, Change::Press, [isWanted] { return isWanted; }), isWanted);
    EXPECT_FALSE(keys.Tell(note, Change::Release, [] { return true; }));
}

// Delete has removed all points of a graph, and the host would go on with its own tracks.
TEST(HeldKeys, TheHostNeverHearsOnlyTheRepeatsOfAKey)
{
    constexpr std::uint32_t remove = 46;
    ZyHeldKeys keys;
    for (const bool isWanted : {true, false, false})
        EXPECT_TRUE(keys.Tell(remove, keys.GetChange(remove, true), [isWanted] { return isWanted; }));
    EXPECT_TRUE(keys.Tell(remove, Change::Release, [] { return false; }));
    EXPECT_FALSE(keys.Tell(remove, keys.GetChange(remove, true), [] { return false; }));
}
