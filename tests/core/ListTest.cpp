#include "core/ZyArrayQueue.h"
#include "core/ZyList.h"
#include "core/text/ZyStringList.h"

#include <gtest/gtest.h>

#include <limits>

TEST(List, OwnsItsObjectsAndChecksPositions)
{
    ZyList<const std::string> list;
    const std::string& second =
        (list.Append(std::make_unique<std::string>("a")), list.Append(std::make_unique<std::string>("b")));
    EXPECT_EQ(*list.RemoveAt(0), "a");
    EXPECT_EQ(&list[0], &second);
    for (const std::string& item : list.GetItems())
        EXPECT_EQ(item, "b");
    for (const std::size_t index : {std::size_t{1}, std::size_t{0} - 1})
    {
        EXPECT_THROW(list.RemoveAt(index), ZyException);
        EXPECT_THROW(list[index], ZyException);
    }
    EXPECT_EQ(list.GetCount(), 1u);
}

TEST(StringList, JoinsAndNormalizesWords)
{
    EXPECT_EQ(ZyJoin({}, ", "), "");
    EXPECT_EQ(ZyJoin({"a", "", "a"}, ", "), "a, , a");
    ZyStringList words{"Eq 1", "2", "x-y", "é", "3"};
    ZyNormalizeWords(words);
    EXPECT_EQ(words, (ZyStringList{"Eq1 2", "xy 3"}));
    words = {" ", "7"};
    ZyNormalizeWords(words);
    EXPECT_EQ(words, ZyStringList{"7"});
}

TEST(StringList, ScoresHowAlikeNamesAre)
{
    constexpr int all = std::numeric_limits<int>::max();
    const struct
    {
        const char *a, *b;
        int score;
    } cases[] = {
        {"Band 1 Gain", "Band 1 Gain Q", all},
        {"Band 2 Gain", "Band 1 Gain", 2},
        {"Low Cut Freq", "Low Cut Frequency", 5},
        {"band  (1)", "Band 1", all},
        {"a b", "c d", 0},
        {"", "x", all},
    };
    for (const auto& [a, b, score] : cases)
        EXPECT_EQ(ZyGetWordMatchScore(a, b), score) << a;
}

TEST(ArrayQueue, ValuesLeaveInOrderAndAReadOfTooManyChangesNothing)
{
    ZyArrayQueue<float> queue;
    queue.Push(std::vector<float>{1, 2, 3});
    queue.Drop(1);
    std::vector<float> read(3, -1);
    EXPECT_THROW(queue.Read(read), ZyException);
    EXPECT_EQ(read, (std::vector<float>{-1, -1, -1}));
    queue.Push(std::vector<float>{4, 5});
    queue.Read(read);
    EXPECT_EQ(read, (std::vector<float>{2, 3, 4}));
    EXPECT_EQ(queue.GetCount(), 1u);
}
