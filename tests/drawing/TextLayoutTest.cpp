/*
 * Checks how text is broken into lines, measured, placed in a rectangle and shortened, with
 * expectations exact to the pixel. The fixture loads one fixed-width font, and its helpers run the
 * layouter and turn the resulting lines back into strings. The expected numbers rest on the
 * advance of 7 and the line height of 15 that the first test asserts. Googletest builds a new
 * fixture for each test, so a changed letter spacing does not reach the next one.
 */
#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"
#include "drawing/ZyTextLayouter.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
/// Every character is 7 pixels wide, every line 15 high.
class TextLayout : public testing::Test
{
protected:
    TextLayout()
    {
        m_font.LoadSystemFont("DejaVu Sans Mono", false, false, false);
        m_font.SetSize(12);
    }

    ZyTextLayouter LayOut(const ZyString& text, int width, std::uint8_t placement = 0, int height = 100) const
    {
        // The origin is 10, 20 rather than zero, so expected positions contain it and a forgotten
        // offset shows up.
        return {m_font, ZyRect::FromSize(10, 20, width, height), text, placement};
    }

    std::vector<std::string> GetLines(const ZyString& text, int width, std::uint8_t placement = 0) const
    {
        std::vector<std::string> lines;
        const ZyTextLayouter layout = LayOut(text, width, placement);
        for (const ZyTextLine& line : layout.GetLines())
            lines.push_back(text.Mid(line.start, line.length).ToUTF8());
        return lines;
    }

    ZyFont m_font;
};
} // namespace

TEST_F(TextLayout, BreaksAtBlanksAndLineFeeds)
{
    ASSERT_EQ(m_font.GetAdvance('a'), 7);
    ASSERT_EQ(m_font.GetLineHeight(), 15);
    EXPECT_THAT(GetLines("abc def", 7 * 6), ElementsAre("abc", "def"));
    EXPECT_THAT(GetLines("ab cd ef", 7 * 5), ElementsAre("ab cd", "ef"));
    EXPECT_THAT(GetLines("abcdef", 7 * 4), ElementsAre("abcd", "ef"));
    // A line feed ends a line and does not open another at the end of the text: two feeds in a row
    // give an empty line, a lone feed gives one empty line, and empty text gives none.
    EXPECT_THAT(GetLines("a\n\nb\n", 100), ElementsAre("a", "", "b"));
    EXPECT_THAT(GetLines("\n", 100), ElementsAre(""));
    EXPECT_THAT(GetLines("", 100), ElementsAre());
    // A width of 6 is less than one character and yields no line at all, whereas a single line
    // ignores the width but still stops at the line feed.
    EXPECT_THAT(GetLines("a", 6), ElementsAre());
    EXPECT_THAT(GetLines("abc def\nghi", 7, ZyTextSingleLine), ElementsAre("abc def"));
}

TEST_F(TextLayout, MeasuresWhatItLaysOut)
{
    const auto layout = LayOut("ab cd ef", 7 * 5);
    EXPECT_EQ(layout.GetWidth(), 7 * 5);
    EXPECT_EQ(layout.GetHeight(), 30);
    // Without a width only the line feed breaks: eight characters of 7 pixels make 56, and two
    // lines make 30.
    EXPECT_EQ(ZyTextLayouter::MeasureText(m_font, "ab cd ef\ngh"), (ZySize{7 * 8, 30}));
    EXPECT_EQ(ZyTextLayouter::MeasureText(m_font, ""), (ZySize{0, 0}));
}

TEST_F(TextLayout, LettersThatStepBackStayInOneLine)
{
    // Each letter now advances by 7 - 10 = -3 pixels, so the pen runs to the left. That must
    // neither break the line nor add to its height.
    m_font.SetSpaceBetweenChars(-10);
    EXPECT_THAT(GetLines("abc", 100, ZyTextSingleLine), ElementsAre("abc"));
    EXPECT_EQ(ZyTextLayouter::MeasureText(m_font, "abc").y, 15);
}

TEST_F(TextLayout, PlacesLinesInTheRectangle)
{
    // The letter is 7 by 15. A width of 12 leaves 5 pixels, of which centring takes 3, while a
    // height of 20 also leaves 5 and the middle takes 2. Middle wins over bottom, text that is too
    // high stays at the top, and a single line that is too wide may begin left of the rectangle,
    // here at 9.
    const struct
    {
        int placement;
        int width, height;
        ZyPoint position;
    } cases[] = {
        {0, 12, 21, {10, 20}},
        {ZyTextCenter, 12, 21, {13, 20}},
        {ZyTextRight, 12, 21, {15, 20}},
        {ZyTextBottom, 12, 21, {10, 26}},
        {ZyTextMiddle, 12, 20, {10, 22}},
        {ZyTextMiddle | ZyTextBottom, 12, 21, {10, 23}},
        {ZyTextMiddle, 12, 10, {10, 20}},
        {ZyTextCenter | ZyTextSingleLine, 4, 21, {9, 20}},
    };
    for (const auto& [placement, width, height, position] : cases)
        EXPECT_EQ(LayOut("a", width, static_cast<std::uint8_t>(placement), height).GetLines()[0].position, position)
            << placement;
}

TEST_F(TextLayout, OnlyWrappedLinesAreJustified)
{
    const auto lines = LayOut("ab cd ef", 7 * 5 + 23, ZyTextJustify).GetLines();
    ASSERT_EQ(lines.size(), 1u);
    // "ab cd" takes 35 of the 58 pixels. The 23 that remain are split into gaps of 4 for five
    // characters and 3 more at the blank: 5 * 4 + 3. The last line gets nothing.
    const auto wrapped = LayOut("ab cd efghijk", 7 * 5 + 23, ZyTextJustify).GetLines();
    ASSERT_EQ(wrapped.size(), 2u);
    ZyLineSpread first = wrapped[0].spread, last = wrapped[1].spread;
    EXPECT_EQ(first.GetGap(), 4);
    EXPECT_EQ(first.TakeBlank(), 3);
    EXPECT_EQ(last.GetGap() + last.TakeBlank(), 0);
}

TEST_F(TextLayout, FitsALineIntoAWidth)
{
    // The first two numbers differ where a break swallows a character: "ab cd" in 28 pixels shows
    // 2 characters at words, but the next line starts at 3. A line feed is swallowed in the same
    // way by FitLineAtWords and left in place by FitLine.
    const struct
    {
        const char16_t* text;
        int width;
        ZyTextFit anywhere, atWords;
    } cases[] = {
        {u"ab cd", 28, {4, 4, 28, 1, true}, {3, 2, 14, 0, true}},
        {u"ab cd", 35, {5, 5, 35, 1}, {5, 5, 35, 1}},
        {u"ab cd", 14, {2, 2, 14, 0, true}, {3, 2, 14, 0, true}},
        {u"abcde", 20, {2, 2, 14, 0, true}, {2, 2, 14, 0, true}},
        {u"ab\ncd", 99, {2, 2, 14}, {3, 2, 14}},
        {u"a\r\tb", 99, {4, 4, 21, 1}, {4, 4, 21, 1}},
        {u"a", 0, {0, 0, 0, 0, true}, {0, 0, 0, 0, true}},
        {u"", 9, {}, {}},
    };
    for (const auto& c : cases)
    {
        EXPECT_EQ(m_font.FitLine(c.text, c.width), c.anywhere) << &c - cases;
        EXPECT_EQ(m_font.FitLineAtWords(c.text, c.width), c.atWords) << &c - cases;
    }
    m_font.SetSpaceBetweenChars(1);
    // The extra pixel follows the last character too: 3 * (7 + 1) = 24.
    EXPECT_EQ(m_font.MeasureText(u"a b"), 24);
}

TEST_F(TextLayout, LinesWithoutRoomKeepTheirBeginningAndTheirEnd)
{
    // A width of 11 shows only ten characters, because the blank before the ellipsis is dropped.
    // The ellipsis remains even when there is no room for it.
    const std::pair<int, const char*> cases[] = {
        {13, "Lead vocal L2"}, {12, "Lead v…al L2"}, {11, "Lead…al L2"}, {7, "Lea… L2"}, {2, "L…"}, {1, "…"}, {0, "…"}};
    for (const auto& [width, shown] : cases)
        EXPECT_EQ(m_font.Shorten("Lead vocal L2", 7 * width).ToUTF8(), shown) << width;
    EXPECT_EQ(m_font.Shorten("Lead\nvocal", 700).ToUTF8(), "Lead…vocal");
    // A cut through the middle of one of these characters would show up as the replacement
    // character in the UTF-8 text.
    for (int width = 0; width < 99; ++width)
        EXPECT_EQ(m_font.Shorten("🎹🎹🎹🎹🎹🎹🎹🎹🎹", width).ToUTF8().find("\uFFFD"), std::string::npos) << width;
}
