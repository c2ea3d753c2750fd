#include "core/ZyException.h"
#include "drawing/ZyFont.h"
#include "support/Failure.h"
#include "support/TemporaryFolder.h"
#include "support/TestData.h"

#include <fstream>
#include <gmock/gmock.h>
#include <iterator>
#include <limits>

namespace
{
std::string GetError(const ZyString& faceName, bool isBold, bool isItalic, bool isAnyStyle)
{
    return GetFailure([&] { ZyFont().LoadSystemFont(faceName, isBold, isItalic, isAnyStyle); });
}

int GetMaskWidth(const ZyFont& font, char16_t character) { return font.FindGlyph(character).mask.GetWidth(); }
} // namespace

TEST(Font, StyleNamesThatAreMoreThanStylesBelongToTheFaceName)
{
    const struct
    {
        const char* style;
        const char* faceName;
    } cases[] = {{"", "Foo"},        {"BOLD", "Foo"},  {"italic", "Foo"},      {"Book", "Foo"},
                 {"Oblique", "Foo"}, {"Roman", "Foo"}, {"Light", "Foo Light"}, {"Bold Italic", "Foo Bold Italic"}};
    for (const auto& [style, faceName] : cases)
    {
        ZyFontDescriptor descriptor;
        descriptor.SetFaceName("Foo", style);
        EXPECT_EQ(descriptor.faceName, faceName);
    }
}

TEST(Font, SystemFontsAreFoundByFaceNameAndStyle)
{
    ZyFont font;
    font.LoadSystemFont("dejavu sans", false, false, false);
    EXPECT_EQ(font.GetFaceName(), "DejaVu Sans");
    EXPECT_FALSE(font.IsBold());
    font.LoadSystemFont("DejaVu Sans", true, false, false);
    EXPECT_TRUE(font.IsBold());
    font.LoadSystemFont("Inter Medium", false, false, false);
    EXPECT_EQ(font.GetFaceName(), "Inter Medium");

    EXPECT_EQ(GetError("DejaVu San", false, false, true), "Font DejaVu San was not found in the system.");
    EXPECT_EQ(GetError("Inter Medium", true, false, false),
              "Font Inter Medium was not found in the system with correct styles.");
    EXPECT_EQ(GetError("Inter Medium", true, false, true), "no failure");
    EXPECT_FALSE(ZySystemFonts::FindSubstitute("No such font", true, false).file.empty());
}

TEST(Font, HeavyFacesAreFoundByTheirNamesOfAnyVersion)
{
    for (const char* faceName : {"Inter Black", "Inter Extra Bold", "Inter ExtraBold"})
        EXPECT_EQ(GetError(faceName, false, false, false), "no failure");
}

// The font is Light by default, and has Regular and Bold too. Its letter I is 20, 30 and 60 pixels wide.
TEST(Font, StylesOfAVariableFontAreFacesOfTheirOwn)
{
    const TemporaryFolder folder;
    const std::filesystem::path configuration = folder.GetPath() / "fonts.conf";
    std::filesystem::copy(GetTestData("varied.ttf"), folder.GetPath());
    std::ofstream(configuration) << "<fontconfig><dir>" << folder.GetPath().string() << "</dir></fontconfig>";
    setenv("FONTCONFIG_FILE", configuration.c_str(), 1);
    ZySystemFonts::Rescan();

    const auto getWidth = [](const ZyString& faceName, bool isBold) {
        ZyFont font;
        font.LoadSystemFont(faceName, isBold, false, false);
        font.SetSize(100);
        return GetMaskWidth(font, 'I');
    };
    EXPECT_EQ(getWidth("Varied Light", false), 20);
    EXPECT_EQ(getWidth("Varied", false), 30);
    EXPECT_EQ(getWidth("Varied", true), 60) << "it is bold, not to be widened";
    EXPECT_EQ(ZySystemFonts::FindSubstitute("Varied", true, false).faceIndex >> 16, 3);
    EXPECT_EQ(ZySystemFonts::FindSubstitute("Varied", false, false).faceIndex >> 16, 2);

    unsetenv("FONTCONFIG_FILE");
    ZySystemFonts::Rescan();
}

TEST(Font, OnlyAMissingStyleIsSynthesized)
{
    ZyFont font;
    font.LoadSystemFont("Inter Medium", false, false, false);
    font.SetSize(40);
    const int width = GetMaskWidth(font, 'H');
    const int advance = font.FindGlyph('H').advance.x;

    font.SetSynthesizedStyle(true, false);
    EXPECT_NEAR(GetMaskWidth(font, 'H'), width * 1.25, 1.5);
    EXPECT_NEAR(font.FindGlyph('H').advance.x, advance * 1.25, 1);
    font.SetSynthesizedStyle(true, true); // Slants what is wide already.
    const int slanted = font.FindGlyph('H').mask.GetHeight() / 4;
    EXPECT_NEAR(GetMaskWidth(font, 'H'), width * 1.25 + slanted, 2);
    EXPECT_TRUE(font.IsBold() && font.IsItalic());

    font.LoadSystemFont("Inter", true, false, false);
    font.SetSize(40);
    const int boldWidth = GetMaskWidth(font, 'H');
    font.SetSynthesizedStyle(true, false);
    EXPECT_EQ(GetMaskWidth(font, 'H'), boldWidth);
}

TEST(Font, RefusedSizeKeepsTheOldOne)
{
    ZyFont font;
    EXPECT_THROW(font.SetSize(12), ZyException);
    font.LoadSystemFont("DejaVu Sans", false, false, false);
    EXPECT_EQ(font.GetLineHeight(), 0);
    font.SetSize(12);
    EXPECT_THROW(font.SetSize(1e9), ZyException);
    EXPECT_THROW(font.SetSize(std::numeric_limits<double>::quiet_NaN()), ZyException);
    EXPECT_EQ(font.GetAscent(), 12);
    EXPECT_EQ(font.GetDescent(), 3);
    EXPECT_EQ(font.GetLineHeight(), 15);
    EXPECT_EQ(font.FindGlyph('H').position, (ZyPoint{0, -9}));
}

TEST(Font, HugeLettersLeaveRoomInTheMemoryAndInTheText)
{
    ZyFont font;
    font.LoadSystemFont("Inter", false, false, false);
    font.SetSize(1000);
    std::size_t bytes = 0;
    for (char16_t character = u'!'; character < u'\u0180'; ++character)
        bytes += font.FindGlyph(character).mask.GetByteCount();
    EXPECT_GT(GetMaskWidth(font, 'A'), 500);
    EXPECT_LT(bytes, 20u << 20);
    EXPECT_GT(font.GetAdvance(u'\u017D'), 500);
}

TEST(Font, ANegativeSizeCountsWholePixels)
{
    ZyFont font;
    font.LoadSystemFont("Inter", false, false, false);
    const auto measure = [&](double size) {
        font.SetSize(size, size);
        return ZySize{font.MeasureText(u"Wide Words"), font.GetLineHeight()};
    };
    EXPECT_EQ(measure(-16.9), measure(16));
    EXPECT_NE(measure(16.9), measure(16));
}

TEST(Font, CharactersWithoutPixelsStillMoveThePen)
{
    ZyFont font;
    font.LoadSystemFont("Inter", false, false, false);
    font.SetSize(12);
    EXPECT_EQ(GetMaskWidth(font, ' '), 0);
    EXPECT_GT(font.GetAdvance(' '), 0);
    EXPECT_EQ(font.GetAdvance('\t'), font.GetAdvance(' '));
    EXPECT_EQ(font.GetAdvance(0xDD1E), 0) << "the second half of a character";
    font.SetSpaceBetweenChars(2);
    EXPECT_EQ(font.GetAdvance('H'), font.FindGlyph('H').advance.x + 2);
}

TEST(Font, LoadsFromMemoryOrSaysWhyNot)
{
    std::ifstream file(ZySystemFonts::Find("Inter", false, false, false).file, std::ios::binary);
    const std::string data((std::istreambuf_iterator<char>(file)), {});
    ZyFont font;
    font.LoadFromMemory(std::as_bytes(std::span(data)));
    font.SetSize(12);
    EXPECT_GT(GetMaskWidth(font, 'H'), 0);

    const auto getError = [&](std::string_view contents) -> std::string {
        try
        {
            font.LoadFromMemory(std::as_bytes(std::span(contents)));
        }
        catch (const ZyException& exception)
        {
            return exception.what();
        }
        return "";
    };
    EXPECT_THAT(getError(std::string(1000, 'x')),
                testing::MatchesRegex("Invalid file contents\\. (Unknown|Invalid) font file format\\."));
    EXPECT_GT(GetMaskWidth(font, 'H'), 0) << "the loaded font stays";
}

TEST(Font, UnloadedFontHasNoGlyphsAndTakesNoSize)
{
    ZyFont font;
    font.LoadSystemFont("DejaVu Sans Mono", false, false, false);
    font.SetSize(12);
    ASSERT_GT(GetMaskWidth(font, 'A'), 0);
    font.Unload();
    EXPECT_EQ(GetMaskWidth(font, 'A'), 0);
    EXPECT_THROW(font.SetSize(12), ZyException);
}
