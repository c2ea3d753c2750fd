#include "core/ZyException.h"
#include "richtext/ZyFormatMarkup.h"
#include "richtext/ZySTML.h"
#include "support/RecordingDrawer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace
{
constexpr ZyColor black = ZyColor::FromRGB(0), textColor = ZyColor::FromRGB(0xF0F0F0);

ZySTML Parse(const ZyString& markup, bool isSingleLine = false)
{
    ZySTML document(isSingleLine);
    document.SetText(markup);
    return document;
}

ZyString Repeat(const ZyString& text, int count)
{
    ZyString all;
    while (count-- > 0)
        all += text;
    return all;
}

class Markup : public testing::Test
{
protected:
    void Draw(const ZySTML& document, int width = 300, int height = 200)
    {
        drawer.letters.clear();
        drawer.images.clear();
        drawer.FillRectangle(bitmap.GetBounds(), black, ZyColorOp::Copy);
        document.Draw(drawer, ZyRect::FromSize(0, 0, width, height));
    }
    void Draw(const ZyString& markup, int width = 300, int height = 200) { Draw(Parse(markup), width, height); }

    /// The letters that were drawn, with "|" where the baseline changes.
    std::string GetLines() const
    {
        std::string lines;
        for (std::size_t i = 0; i < drawer.letters.size(); ++i)
        {
            if (i > 0 && drawer.letters[i].pen.y != drawer.letters[i - 1].pen.y)
                lines += '|';
            lines += drawer.letters[i].character;
        }
        return lines;
    }

    const RecordingDrawer::Letter& Find(char character) const
    {
        const auto found = std::ranges::find(drawer.letters, character, &RecordingDrawer::Letter::character);
        return drawer.letters.at(static_cast<std::size_t>(found - drawer.letters.begin()));
    }
    /// The top left corner of a letter's cell, in a line of its own font.
    ZyPoint At(char character) const
    {
        return Find(character).pen - ZyPoint{0, drawer.GetStdFont(Find(character).font).GetAscent()};
    }

    /// The smallest rectangle around what is no longer black.
    ZyRect GetInk() const
    {
        ZyRect ink;
        for (int y = 0; y < bitmap.GetHeight(); ++y)
            for (int x = 0; x < bitmap.GetWidth(); ++x)
                if (const ZyColor pixel = bitmap.GetRow(y)[x]; pixel.red + pixel.green + pixel.blue > 0)
                    ink = ZyUnite(ink, {x, y, x, y});
        return ink;
    }

    ZySize Measure(const ZyString& markup, int width = 300) const { return Parse(markup).Measure(style, width); }

    ZyBitmap bitmap{ZySize{320, 220}};
    CountingStyle style;
    RecordingDrawer drawer{bitmap, style};
};
} // namespace

TEST_F(Markup, BreaksLines)
{
    const struct
    {
        const char* markup;
        int width;
        const char* lines;
    } cases[] = {
        {"", 70, ""},
        {"one two three", 56, "one two|three"},
        {"one two three", 49, "one two|three"},
        {"one two three", 48, "one|two|three"},
        {"abcdefgh", 21, "abc|def|gh"},
        {"one <b>t</b>wo", 42, "one|two"},
        {"ab&#32;&#32;c", 14, "ab| c"},
        {"<b>one</b> <i>two</i>", 300, "one two"},
        {"one&#10;two", 300, "one|two"},
        {"<p>   a<p><b>  b<p>c<b>   d", 300, "a|b|c d"},
        {"a<br>b<unknown x=1>c", 300, "abc"},
        {"a<![CDATA[<b>]]><!-- no -->&lt;&amp;", 300, "a<b><&"},
        {"<p singleline=1>one two three&#10;four", 14, "one two three"},
        {"<p singleline=1>one <b>", 300, "one"},
        {"a<hline>b", 300, "a|b"},
        {"a<rectangle>b", 300, "ab"},
        {"<tr>x<td>a</td>between<td>b</td>y</tr>c", 300, "ab|c"},
        {"</li></tr></td><td>a", 300, "a"},
        {"<tr><tr><li><td>a</td></tr>b", 300, "a|b"},
        // What is wider than its line hides nothing that follows.
        {"ab c", 3, "a|b|c"},
        {"<img bitmap=yes>ab cd", 20, "ab|cd"},
    };
    for (const auto& c : cases)
    {
        Draw(c.markup, c.width);
        EXPECT_EQ(GetLines(), c.lines) << c.markup << " at " << c.width;
    }
}

TEST_F(Markup, MeasuresWhatItNeeds)
{
    const struct
    {
        const char* markup;
        int width;
        ZySize size;
    } cases[] = {
        {"", 300, {0, 0}},
        {"<p/>", 300, {0, 15}},
        {"one two three", 56, {49, 30}},
        {"a&#10;&#10;b", 300, {7, 45}},
        {"<p singleline=1>one <b>", 7, {28, 15}},
        {"a<img bitmap=no>", 300, {39, 32}},
        {"<img><img number=5>", 300, {0, 15}},
        {"<hline>", 300, {13, 13}},
        {"<hline size=3 hspace=1 vspace=2>", 300, {3, 7}},
        {"<tr><td>ab</td><td width=25%>c</td></tr>", 300, {44, 19}},
        {"<tr padding=1 border=2 cellspaces=5><td width=10>a</td><td autosize=1>bc</td></tr>", 300, {47, 25}},
        {"<tr height=50><td>ab cd</td></tr>", 300, {18, 50}},
        {"<tr><td width=100%>a</td><td width=10 width=20></td></tr>", 300, {25, 19}},
    };
    for (const auto& c : cases)
    {
        const ZySize size = Measure(c.markup, c.width);
        EXPECT_EQ(std::pair(size.x, size.y), std::pair(c.size.x, c.size.y)) << c.markup;
    }
}

TEST_F(Markup, FindsTheNarrowestWidthForAHeight)
{
    const ZySTML document = Parse("one two three four");
    EXPECT_EQ(document.ComputeLeastSize(style), (ZySize{35, 15}));
    EXPECT_EQ(document.ComputeMinimalWidth(style, 15), 126);
    EXPECT_EQ(document.ComputeMinimalWidth(style, 30), 70);
    EXPECT_EQ(document.ComputeMinimalWidth(style, 1), 126);
    EXPECT_TRUE(document.CanWrap());
    EXPECT_FALSE(Parse("<tr><td>a b</td></tr><hline>", true).CanWrap());
    EXPECT_TRUE(Parse("<tr><td><p singleline=0>a b</td></tr>", true).CanWrap());
}

TEST_F(Markup, EmptyLinesHaveTheControlsFontAndTextHasRoomForItsOwn)
{
    const int large = drawer.GetStdFont(ZyStdFont::Large4).GetLineHeight();
    EXPECT_EQ(Parse("a").ComputeLeastSize(style, ZyStdFont::Large4).y, large);
    style.ownFont = ZyStdFont::Large4;
    EXPECT_EQ(Measure("<justify><s/></justify>").y, large);
    EXPECT_EQ(Measure("a").y, 15);
}

TEST_F(Markup, StylesLieOnStacks)
{
    Draw("<B>a<i>b</b>c</i>d</i></b>e<s>f<l1>g<l2>h<l3>i<l4>j<p>k<normal>l");
    std::vector<int> fonts;
    for (const auto& letter : drawer.letters)
        fonts.push_back(static_cast<int>(letter.font));
    EXPECT_THAT(fonts, ElementsAre(1, 2, 1, 0, 0, 3, 4, 5, 6, 7, 7, 0));
    EXPECT_EQ(Find('a').pen.y, Find('j').pen.y);

    const ZyColor own = ZyColor::FromRGB(0x123456);
    drawer.letters.clear();
    Parse("a<cred>b<cgreen>c<cblue>d<clight>e<cdark>f<cd>g</cred><alpha value=128>h</alpha>i")
        .Draw(drawer, {0, 0, 299, 99}, ZyStdFont::Own, own);
    std::string colors;
    for (const auto& letter : drawer.letters)
        colors += letter.color.ToHexString().ToUTF8() + " ";
    EXPECT_EQ(colors, "123456FF FF0000FF 00FF00FF 0000FFFF FFFFFFFF 101010FF F0F0F0FF 10101080 101010FF ");
}

TEST_F(Markup, PlacesLinesAcross)
{
    Draw("<center>a</center>b<right>c<left>d", 100);
    EXPECT_THAT((std::vector{At('a').x, At('b').x, At('c').x, At('d').x}), ElementsAre(47, 47, 93, 0));

    // 18 spare pixels: 2 behind each of 7 elements, and the other 4 to the two blanks. The last line stays as it is.
    Draw("ab cd e fghij k", 67);
    EXPECT_THAT((std::vector{At('b').x, At('c').x, At('e').x, At('g').x, At('k').x}), ElementsAre(9, 29, 58, 7, 42));
    Draw("ab c&#10;d", 67);
    EXPECT_EQ(At('c').x, 21);
}

TEST_F(Markup, InvertsColours)
{
    const ZyColor dark = ZyColor::FromRGB(0x0F0F0F);
    Draw("a<ci>b c</ci>d</ci><ci>e");
    EXPECT_EQ(GetInk(), (ZyRect{7, 0, 27, 14}));
    EXPECT_EQ(Find('b').color, dark);
    EXPECT_EQ(Find('e').color, textColor);

    Draw("<tr><td invert=1>a<p invert=1>b<p fill=008000>c</td></tr>");
    EXPECT_THAT((std::vector{Find('a').color, Find('b').color, Find('c').color}),
                ElementsAre(dark, textColor, textColor));
}

TEST_F(Markup, FillsAndFrames)
{
    const auto getRed = [this](int x, int y) { return static_cast<int>(bitmap.GetRow(y)[x].red); };
    Draw("<tr height=41><td fillalpha=50></td><td fill=FF000080></td><td fill=#FF0000></td></tr>");
    EXPECT_NEAR(getRed(5, 0), 0xF0 * 80 / 255, 2);
    EXPECT_NEAR(getRed(5, 20), 0xE0 * 80 / 255, 2);
    EXPECT_NEAR(getRed(105, 40), 0x80, 2);
    EXPECT_NEAR(getRed(205, 20), 16, 2);

    Draw("<tr height=20 border=2 borderalpha=80><td></td></tr>", 50);
    EXPECT_EQ(GetInk(), (ZyRect{0, 0, 49, 19}));
    EXPECT_NEAR(getRed(0, 0), 0x78, 2);
    EXPECT_EQ(getRed(1, 10), getRed(0, 0));
    EXPECT_EQ(getRed(2, 2), 0);
}

TEST_F(Markup, SharesARowAmongItsCells)
{
    const struct
    {
        const char* row;
        const char* cells[3];
        int width;
        int second, third; ///< Where those cells begin.
    } cases[] = {
        {"", {"", "", ""}, 100, 33, 66},
        {"", {"", "width=30%", ""}, 200, 70, 130},
        {"", {"width=MaxStdIconSizeX", "", ""}, 120, 20, 70},
        {"", {"Width=10px", "autosize=1 width=50%", ""}, 100, 14, 29},
        {"cellspaces=4", {"", "", ""}, 108, 37, 74},
        {"padding=3 border=2", {"", "", ""}, 110, 38, 71},
    };
    for (const auto& c : cases)
    {
        Draw(ZyFormat("<tr {0}><td {1}>a</td><td {2}>b</td><td {3}>c</td></tr>", c.row, c.cells[0], c.cells[1],
                      c.cells[2]),
             c.width);
        EXPECT_EQ(std::pair(At('b').x - 2, At('c').x - 2), std::pair(c.second, c.third)) << &c - cases;
    }
}

TEST_F(Markup, PlacesCellsDown)
{
    Draw("<tr height=100%><td>a</td><td valign=center>b</td><td valign=Bottom>c</td></tr>", 300, 61);
    EXPECT_THAT((std::vector{At('a').y, At('b').y, At('c').y}), ElementsAre(2, 23, 44));

    Draw("<tr><td>a<tr><td>b</td><td>c</td></tr>d</td><td valign=bottom>e</td></tr>f", 200);
    EXPECT_THAT((std::vector{At('b').y, At('c').x, At('d').y, At('e').y, At('f').y}), ElementsAre(19, 52, 36, 36, 53));
}

TEST_F(Markup, TitlesLeadOverTheirDescriptions)
{
    Draw(ZyMakeTitledMarkup("a", "b") + "c");
    EXPECT_EQ(Find('a').font, ZyStdFont::Bold);
    EXPECT_EQ(Find('b').color, textColor.Faded(170));
    EXPECT_EQ(Find('c').color, textColor);
}

TEST_F(Markup, ListsHaveBullets)
{
    Draw("<li size=1>a</li><li>b</li><li size=7>c</li>");
    ASSERT_EQ(drawer.images.size(), 3u);
    EXPECT_EQ(drawer.images[0].bitmap, &style.icons[ZyStdIcon::Bullet1]);
    EXPECT_EQ(drawer.images[1].bitmap, &style.icons[ZyStdIcon::Bullet2]);
    EXPECT_EQ(drawer.images[2].bitmap, &style.icons[ZyStdIcon::Bullet3]);
    EXPECT_EQ(drawer.images[1].rect, ZyRect::FromSize(2, 22, 16, 16));
    EXPECT_EQ(At('b'), (ZyPoint{26, 22}));

    Draw("<li>one line</li>");
    const ZyRect besideOneLine = drawer.images[0].rect;
    Draw("<li>several lines of text</li>", 60);
    EXPECT_EQ(drawer.images[0].rect, besideOneLine);
}

TEST_F(Markup, ShowsPicturesInItsLines)
{
    const auto own = std::make_shared<const ZyBitmap>(ZySize{10, 6});
    ZySTML document = Parse("a<img number=7 icon=ok valign=bottom><img id=ABCDE>b<img icon=ok bitmap=no valign=top>");
    Draw(document);
    EXPECT_EQ(At('b').x, 7);

    const ZyBitmap* loaded = nullptr;
    document.SetImage(7, ZyImageSource([&] { return loaded; }));
    document.SetImage(0x44434241, ZyStdBitmap::Yes);
    Draw(document);
    loaded = own.get();
    style.stateAlpha = 99;
    Draw(document);
    ASSERT_EQ(drawer.images.size(), 3u);
    EXPECT_EQ(drawer.images[0].bitmap, own.get());
    EXPECT_EQ(drawer.images[0].rect, ZyRect::FromSize(7, 26, 10, 6));
    EXPECT_EQ(drawer.images[0].opacity, 99);
    EXPECT_EQ(drawer.images[2].rect, ZyRect::FromSize(56, 0, 16, 16));
}

TEST_F(Markup, DrawsLinesRectanglesAndIndicators)
{
    const struct
    {
        const char* markup;
        ZyRect ink;
    } cases[] = {
        {"<hline>", {6, 5, 293, 5}},
        {"<hline size=3 vspace=4 hspace=0 width=50% align=right>", {150, 3, 299, 5}},
        {"<hline vspace=0 size=10 alpha=0><hline size=3 vspace=4>", {6, 13, 293, 15}},
        {"<hline alpha=0>", {}},
        {"<rectangle>", {0, 0, 0, 0}},
        {"<rectangle width=20 height=10 align=center>", {139, 0, 158, 9}},
        {"<rectangle width=500 height=MaxStdIconSizeX>", {0, 0, 299, 15}},
        {"<indicator width=101 height=10 value=0.75>", {0, 1, 75, 8}},
        {"<indicator width=101 height=10 value=-9 min=-1 bordercolor=00000000>", {0, 1, 50, 8}},
        {"<indicator width=101 height=10 value=7 min=5 max=9 bordercolor=00000000>", {0, 1, 50, 8}},
        {"<indicator width=101 height=10 value=1 min=1 max=1>", {}},
        {"<indicator width=101 height=10 value=1 min=1 max=1 bordercolor=FFFFFF>", {1, 1, 99, 8}},
    };
    for (const auto& c : cases)
    {
        Draw(c.markup);
        EXPECT_EQ(GetInk(), c.ink) << c.markup;
    }
    Draw("<rectangle width=9 height=9 color=00000000 bordercolor=00FF00>");
    EXPECT_GT(bitmap.GetRow(0)[4].green, 250);
    EXPECT_EQ(bitmap.GetRow(4)[4], black);
}

TEST_F(Markup, TagSetsStandForTheirTags)
{
    Draw("<tagset name=\"name\"><b><cred></tagset><tagset name=name><alpha value=64></tagset>"
         "<tagset name=key><p><NAME><s/></tagset><name>a</name>b<key>c</key>d");
    EXPECT_EQ(GetLines(), "ab|c|d");
    for (const char marked : {'a', 'c'})
    {
        EXPECT_EQ(Find(marked).font, ZyStdFont::Bold);
        EXPECT_EQ(Find(marked).color, ZyColor::FromRGB(0xFF0000, 64));
    }
    EXPECT_EQ(Find('b').font, ZyStdFont::Normal);
    EXPECT_EQ(Find('d').color, textColor);
}

TEST_F(Markup, NoMarkupGrowsWithoutBound)
{
    Draw("<tagset name=x><y><p></tagset><tagset name=y><x><x></tagset><x>a");
    EXPECT_EQ(At('a'), (ZyPoint{0, 0}));

    ZyString bomb = "<tagset name=t0><p></tagset>";
    for (int level = 1; level < 12; ++level)
        bomb += ZyFormat("<tagset name=t{0}>{1}</tagset>", level, Repeat(ZyFormat("<t{0}>", level - 1), 10));
    EXPECT_LT(Measure(bomb + "<t11>").y, 15 * 10'000);

    ZyString chain;
    for (int level = 0; level < 50'000; ++level)
        chain += ZyFormat("<tagset name=t{0}><t{1}></tagset>", level, level + 1);
    EXPECT_EQ(Measure(chain + "<t0>a").y, 15);

    Draw(Repeat("<tr><td autosize=1 padding=0>", 50'000) + "a");
    EXPECT_EQ(GetLines(), "a");
    EXPECT_GT(Measure(Repeat("<tr><td width=1%>", 30) + "a").x, 0);
}

TEST_F(Markup, KeepsWhatStandsBeforeAFault)
{
    ZySTML document;
    EXPECT_THROW(document.SetText("a<b>b</b c>d"), ZyException);
    Draw(document);
    EXPECT_EQ(GetLines(), "ab");
}

TEST_F(Markup, NamesFromOutsideAreShownAsTheyStand)
{
    const ZyString name = "</b><img icon=ok> &lt; \"{1}\"";
    Draw(ZyFormatMarkup("<b>{0}</b> {1} {2}{3}", name, 3, "<", u'&'));
    EXPECT_EQ(GetLines(), name.ToUTF8() + " 3 <&");
    EXPECT_EQ(Find('k').font, ZyStdFont::Bold);
}

TEST_F(Markup, FollowsTheWidthAndTheStyle)
{
    const ZySTML document = Parse("<tr><td width=10></td><td>one two</td></tr>");
    Draw(document, 70);
    EXPECT_EQ(document.Measure(style, 60).y, 34);
    Draw(document, 70);
    EXPECT_EQ(GetLines(), "one two");
    style.scale = 2;
    Draw(document, 70);
    EXPECT_EQ(GetLines(), "one|two");
    style.fonts[0].SetSize(8);
    Draw(document, 70);
    EXPECT_EQ(GetLines(), "one two");
}

TEST_F(Markup, DrawsOnlyLinesThatCanBeSeen)
{
    Parse(Repeat("<p>a", 500) + Repeat("&#10;a", 500)).Draw(drawer, {0, -9000, 99, 9000});
    EXPECT_GE(drawer.letters.size(), 220u / 15);
    EXPECT_LE(drawer.letters.size(), 220u / 15 + 4);
}

TEST(MarkupToHTML, ReplacesTheTagsOfHelpTexts)
{
    for (const ZyString tag : {"name", "shortcut", "shortcutnop", "control", "value", "range", "reference", "symbol",
                               "example", "cred", "cblue", "cgreen"})
        EXPECT_EQ(ZySTML::ConvertToHTML(ZyFormat("<{0}>a</{0}> b", tag)).ToUTF8(),
                  "<span class=\"" + tag.ToUTF8() + "\">a</span> b");
    EXPECT_EQ(ZySTML::ConvertToHTML("<P>a</p><l1>b</l1><L2>c</l2><l3>d</L3>").ToUTF8(),
              "<br />a<h2>b</h2><h1>c</h1><h1>d</h1>");
    const ZyString kept = "<p/><p singleline=1><b><l4><s><cd><img icon=ok>&lt;name&gt;";
    EXPECT_EQ(ZySTML::ConvertToHTML(kept), kept);
}
