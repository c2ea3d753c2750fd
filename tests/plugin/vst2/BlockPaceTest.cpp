#include "plugin/vst2/ZyBlockPace.h"

#include <gtest/gtest.h>

namespace
{
/// Plays blocks of 20 ms.
class Player
{
public:
    bool IsFarAheadAfter(int blocks, std::chrono::milliseconds distance)
    {
        for (int block = 0; block < blocks; ++block)
            pace.AddBlock(std::chrono::milliseconds(20), m_now += distance);
        return IsFarAhead();
    }

    bool IsFarAhead(std::chrono::milliseconds pause = {}) const { return pace.IsFarAhead(m_now + pause); }

    ZyBlockPace pace;

private:
    ZyBlockPace::Time m_now{std::chrono::hours(1)};
};
} // namespace

TEST(BlockPace, ALiveHostIsNeverFarAhead)
{
    using namespace std::chrono_literals;
    Player player;
    EXPECT_FALSE(player.IsFarAheadAfter(1000, 20ms));
    EXPECT_FALSE(player.IsFarAheadAfter(1, 5s)) << "it had stopped";
    EXPECT_FALSE(player.IsFarAheadAfter(12, 0ms)) << "and fills its buffers";
    EXPECT_FALSE(player.IsFarAheadAfter(1000, 19ms)) << "its clock may be another";
}

TEST(BlockPace, ARenderingOneIsUntilItPlaysAgain)
{
    using namespace std::chrono_literals;
    Player player;
    EXPECT_TRUE(player.IsFarAheadAfter(100, 2ms)) << "the two seconds that Ardour renders before an export";
    EXPECT_TRUE(player.IsFarAheadAfter(1, 500ms)) << "while it looks for the start";
    EXPECT_TRUE(player.IsFarAheadAfter(1000, 5ms));
    EXPECT_FALSE(player.IsFarAheadAfter(350, 20ms));

    EXPECT_TRUE(player.IsFarAheadAfter(100, 2ms));
    EXPECT_TRUE(player.IsFarAhead(500ms));
    EXPECT_FALSE(player.IsFarAhead(1s)) << "it has come to an end without a word";
    player.pace.Restart();
    EXPECT_FALSE(player.IsFarAhead());
}
