// What textures put on the screen.

#include "StyleDraft.h"
#include "gui/controls/ZyButton.h"
#include "gui/style/ZyStyleDefinition.h"
#include "gui/style/ZyTexture.h"
#include "gui/style/ZyTexturedStyle.h"
#include "raster/ZyBlend.h"
#include "raster/ZyHsv.h"
#include "support/GuiTest.h"
#include "support/RecordingDrawer.h"
#include "support/TestDesktop.h"

#include <cmath>

using Type = ZyControlType;

namespace
{
constexpr ZyColor red = ZyColor::FromRGB(0xFF0000), green = ZyColor::FromRGB(0x00FF00),
                  blue = ZyColor::FromRGB(0x0000FF);

// A base and not a member of Canvas, because bases are built in order and before members: the
// bitmap and the style have to exist when the ZyDrawer constructor receives them.
struct Paper
{
    ZyBitmap bitmap;
    CountingStyle style;
};

/// Black at first.
class Canvas final : public Paper, public ZyDrawer
{
public:
    explicit Canvas(ZySize size) : Paper{ZyBitmap(size), {}}, ZyDrawer(bitmap, style) {}

    /// Around all pixels that are nearly of one colour.
    ZyRect Find(ZyColor color) const
    {
        // Corners are inclusive, so one pixel is {x, y, x, y} and {2, 0, 51, 4} is 50 pixels wide.
        // Without a match the result stays the default ZyRect, which callers compare with or test
        // by IsEmpty().
        ZyRect found;
        // The distances of the three channels are added up and alpha is ignored: 0xFE0000 is 1
        // away from red and counts, 0xF00000 is 15 away and does not. As the result is a bounding
        // box, holes inside it go unnoticed.
        for (int y = 0; y < bitmap.GetHeight(); ++y)
            for (int x = 0; x < bitmap.GetWidth(); ++x)
                if (const ZyColor pixel = bitmap.GetRow(y)[x];
                    abs(pixel.red - color.red) + abs(pixel.green - color.green) + abs(pixel.blue - color.blue) < 12)
                    found = ZyUnite(found, {x, y, x, y});
        return found;
    }
};

// The tests calculate with these sizes, so a change here moves their expected rectangles. "grey"
// is one pixel with the channels 200, 100 and 50; as they differ, a change of contrast, saturation
// or hue shows in it.
StyleDraft MakeDraft()
{
    StyleDraft draft;
    draft.AddPicture("red", {30, 30}, red).AddPicture("green", {6, 6}, green).AddPicture("card", {40, 30}, {});
    draft.AddPicture("grey", {1, 1}, ZyColor::FromRGB(0xC86432));
    return draft;
}

// The draft only supplies the pictures that an image id refers to; the set itself comes from the
// XML given. Definition and source end with this function, so callers rely on a set that needs
// neither of them once it is built.
ZyStateTextures Read(std::string_view xml, const ZyStyleSettings& settings = {})
{
    const ZyStyleDefinition definition(MakeDraft().Write());
    ZyStyleSource source(definition, settings);
    return {ParseQuoted(xml), source};
}

/// An element whose one state is flat colour.
std::string Flat(const std::string& name, const std::string& color, const std::string& attributes = {})
{
    // The gradient has to be switched off on the state itself, since it is not inherited and would
    // otherwise shade the colour by up to 16. The extra attributes go to the outer element. States
    // other than normal fall back to normal.
    return "<" + name + " " + attributes + R"(><normal Gradient="0" color=")" + color + R"("/></)" + name + ">";
}

// The canvas is as large as the control, so positions found in it are positions in the control. It
// lives on the heap, so that the bitmap and the style its ZyDrawer base was built with stay where
// they are when it is handed over.
std::unique_ptr<Canvas> Paint(const ZyStyle& style, const ZyControl& control)
{
    auto canvas = std::make_unique<Canvas>(control.GetSize());
    style.DrawControlBackground(control, *canvas);
    return canvas;
}

/// From 1 to 21, as guidelines for readable text count it.
double GetContrast(ZyColor a, ZyColor b)
{
    // Channels are turned into linear light before they are weighted. The weights add up to 1, so
    // white gets exactly 1.
    const auto getLuminance = [](ZyColor color) {
        const auto toLight = [](int channel) { return std::pow((channel / 255.0 + 0.055) / 1.055, 2.4); };
        return 0.2126 * toLight(color.red) + 0.7152 * toLight(color.green) + 0.0722 * toLight(color.blue);
    };
    // The braces matter: std::minmax of an initializer list returns values, while the form with
    // two arguments would return references to temporaries that are gone on the next line. Sorting
    // makes the order of the two colours irrelevant.
    const auto [darker, lighter] = std::minmax({getLuminance(a), getLuminance(b)});
    return (lighter + 0.05) / (darker + 0.05);
}
} // namespace

// Attributes of the set reach its states and their images unless something further inside gives
// its own. The numbers are chosen so that each expected value can come from one level only.
TEST(Texture, InheritsAttributesFromOutside)
{
    const ZyStateTextures set =
        Read(R"(<set hcorner="3" minw="4" fill="pattern" op="Add" Gradient="0" width="7" alpha="9">
        <normal op="" vcorner="1"><image id="red"/><image id="green" hcorner="0"/><image id="unknown"/></normal>
        <hl alpha="300"/></set>)");
    const ZyTexture& normal = set.GetNormal();
    // Corners stand on both sides of at least one pixel: 2 * 3 + 1 = 7, which beats the minw of 4,
    // and 2 * 1 + 1 = 3.
    EXPECT_EQ(normal.images[0].minimalSize, (ZySize{7, 3}));
    // Its own hcorner of 0 leaves a width of 1, so the inherited minw of 4 decides.
    EXPECT_EQ(normal.images[1].minimalSize, (ZySize{4, 3}));
    EXPECT_EQ(normal.images[1].frame.center, ZyBitmapFill::Pattern);
    // An id without a picture does not stop the loading; the image stays in the list with a bitmap
    // of one pixel.
    EXPECT_EQ(normal.images[2].bitmap.GetSize(), (ZySize{1, 1}));
    // The first image gives the size, although a width of 7 is inherited.
    EXPECT_EQ(normal.size, (ZySize{30, 30}));
    EXPECT_EQ(normal.op, ZyColorOp::Add);
    // Gradient is the exception that is not inherited: the set says 0, the state keeps the default
    // of 16.
    EXPECT_EQ(normal.gradient, 16);
    const ZyTexture& hovered = set.GetTexture({.isHovered = true});
    // Without images the inherited width counts, and the height that nobody gave is 0.
    EXPECT_EQ(hovered.size, (ZySize{7, 0}));
    // The opacity is kept in eight bits, so 300 wraps around to 44.
    EXPECT_EQ(hovered.imageOpacity, 300 - 256);
}

TEST(Texture, OfAMissingStateIsAPlainerOneAtTheStatesOpacity)
{
    // Of seven states this set has two. The alphas on the set belong to states it lacks and apply
    // to the texture that stands in for them.
    const ZyStateTextures few = Read(R"(<set ClickedHLalpha="10" Disabledalpha="20" FocusedHLalpha="30" HLalpha="40">
        <normal width="1"/><focused width="2"/></set>)");
    const ZyStateTextures all = Read(R"(<set><normal width="1"/><focused width="2"/><hl width="3"/>
        <focusedhl width="4"/><clicked width="5"/><clickedhl width="6"/><disabled width="7"/></set>)");
    const struct
    {
        // In order: enabled, focused, hovered, pressed. Empty braces mean enabled and nothing
        // else.
        ZyDrawState state;
        // Each texture has a width of its own, which tells the one that was picked. The last
        // number is different in each case and so also names the case in a failure.
        int ofFew, opacity, ofAll;
    } cases[] = {{{}, 1, 255, 1},
                 {{true, true, false, false}, 2, 255, 2},
                 {{true, false, true, false}, 1, 40, 3},
                 {{true, true, true, false}, 2, 30, 4},
                 {{true, true, false, true}, 2, 255, 5},
                 {{true, false, true, true}, 1, 10, 6},
                 {{false, true, true, true}, 1, 20, 7}};
    for (const auto& [state, ofFew, opacity, ofAll] : cases)
    {
        EXPECT_EQ(few.GetTexture(state).size.x, ofFew) << ofAll;
        // A state that is missing and has no alpha of its own gets 255, as with focused and
        // pressed. Disabled goes before the rest: with all other flags set, the normal texture is
        // taken at 20.
        EXPECT_EQ(few.GetOpacity(state), opacity) << ofAll;
        EXPECT_EQ(all.GetTexture(state).size.x, ofAll);
    }
}

TEST(Texture, IsAdjustedAndTintedWhileLoading)
{
    // Contrast 2 doubles the distance from the middle, so 200 and 50 end at 255 and 0 and 100 at
    // about 73. A contrast that is no number acts like 0 and leaves only the middle. Without
    // saturation the largest channel, 200, remains in all three. A tint keeps that brightness and
    // may lose 1 to rounding.
    const std::pair<const char*, std::uint32_t> cases[] = {
        {"", 0xC86432},
        {R"(changecontrast="2")", 0xFF4900},
        {R"(changebrightness="0.1")", 0xE17D4B},
        {R"(changecontrast="none")", 0x7F7F7F},
        {R"(multiplysaturation="0")", 0xC8C8C8},
        {R"(changecolortomain1="255")", 0xC70000},
        {R"(changecolortomain2="255")", 0xC76331}, // Towards a transparent colour.
    };
    // Main colours count from zero: 1 is red and 2 the transparent one. Their neighbours differ,
    // so an index that is off by one shows.
    const ZyStyleSettings settings{{green, red, {}, blue}};
    for (const auto& [attributes, expected] : cases)
    {
        const auto set =
            Read(R"(<set><normal><image id="grey" )" + std::string(attributes) + "/></normal></set>", settings);
        EXPECT_EQ(*set.GetNormal().images[0].bitmap.GetRow(0), ZyColor::FromRGB(expected)) << attributes;
    }
    const auto set = Read(
        R"(<set changecolortomain1="255" color="FFFFFF40"><normal/><hl colorizewithsaturation="0"/></set>)", settings);
    // White has no saturation. Normally the tint brings its own, which gives red; with
    // colorizewithsaturation="0" the white keeps its 0 and stays white. Alpha is the last pair of
    // digits and is not touched by the tint.
    EXPECT_EQ(set.GetNormal().fill, ZyColor::FromRGB(0xFE0000, 0x40));
    EXPECT_EQ(set.GetTexture({.isHovered = true}).fill, ZyColor::FromRGB(0xFEFEFE, 0x40));
}

TEST(Texture, PaintsTheFirstImageThatFitsAndThenItsColors)
{
    const ZyStateTextures set = Read(R"(<set><normal rectanglecolor="0000FF" rectangleborderx="2" rectanglebordery="1">
        <image id="red" minw="20"/><image id="green" minw="10"/></normal></set>)");
    // One width for each outcome: 20 is enough for red, 19 only for green and 9 for neither.
    for (const int width : {20, 19, 9})
    {
        Canvas canvas({20, 10});
        const ZyRect rect = ZyRect::FromSize(0, 0, width, 10);
        set.Draw(canvas, rect, {});
        // The blue keeps 2 and 1 pixels away from the edges, so the image still shows there and
        // its bounding box is the whole rectangle.
        EXPECT_EQ(canvas.Find(red), width == 20 ? rect : ZyRect());
        EXPECT_EQ(canvas.Find(green), width == 19 ? rect : ZyRect());
        // Painted also when no image fits. Two columns stay free on either side: with a width of
        // 20 that leaves columns 2 to 17.
        EXPECT_EQ(canvas.Find(blue), (ZyRect{2, 1, width - 3, 8}));
    }
}

TEST(Texture, OutlineGrowsInwards)
{
    const ZyStateTextures set = Read(R"(<set><normal rectanglecolor="FF0000" rectanglesize="2"/></set>)");
    Canvas canvas({10, 10});
    set.Draw(canvas, canvas.bitmap.GetBounds(), {});
    // Row 5 is far from the top and bottom lines, so these columns show the left line alone: its
    // two pixels are columns 0 and 1, and column 2 is still black.
    EXPECT_GT(canvas.bitmap.GetRow(5)[1].red, 250);
    EXPECT_EQ(canvas.bitmap.GetRow(5)[2].red, 0);
}

TEST(Texture, RepeatsOrStretchesEachPieceAsItsFillSays)
{
    // Along a line through a piece the colour changes once where it is stretched, and often where it is repeated.
    const auto repeats = [](const Canvas& canvas, ZyPoint from, ZyPoint step) {
        // Compares neighbours from pixel 1 to pixel 16, which leaves out the corners at 0 and 17.
        int changes = 0;
        for (int i = 1; i < 16; ++i, from = from + step)
            changes += (canvas.GetPixel(from).red > 127) != (canvas.GetPixel(from + step).red > 127);
        return changes > 2;
    };
    // hfill rules the top and bottom edges, vfill the left and right ones and fill the centre.
    // HPattern repeats along x and VPattern along y, so an edge given the pattern of the other
    // direction is stretched along its length.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"hfill='HPattern'", "top bottom "},
        {"vfill='VPattern'", "left right "},
        {"hfill='VPattern' vfill='HPattern'", ""},
        {"fill='HPattern'", "across "},
        {"fill='VPattern'", "down "},
        {"fill='Pattern' hfill='Pattern' vfill='Stretch'", "top bottom across down "},
    };
    for (const auto& [attributes, expected] : cases)
    {
        StyleDraft draft;
        // Squares of two pixels, shifted by one, so that inside the corners pixels 1 and 2 have
        // one colour and 3 and 4 the other. Stretched from 4 to 16 pixels this changes once;
        // repeated four times it changes 7 times.
        draft.AddPicture("board", {6, 6}, [](int x, int y) { return ((x + 1) / 2 + (y + 1) / 2) % 2 ? red : blue; });
        const ZyStyleDefinition definition(draft.Write());
        const ZyStyleSettings settings;
        ZyStyleSource source(definition, settings);
        const std::string xml =
            "<set hcorner='1' vcorner='1' " + std::string(attributes) + "><normal><image id='board'/></normal></set>";
        Canvas canvas({18, 18});
        ZyStateTextures(ParseQuoted(xml), source).Draw(canvas, {0, 0, 17, 17}, {});

        // The expected strings list the names in this order, each with its trailing space.
        const std::tuple<const char*, ZyPoint, ZyPoint> lines[] = {
            {"top ", {1, 0}, {1, 0}},    {"bottom ", {1, 17}, {1, 0}}, {"left ", {0, 1}, {0, 1}},
            {"right ", {17, 1}, {0, 1}}, {"across ", {1, 1}, {1, 0}},  {"down ", {1, 1}, {0, 1}}};
        std::string repeated;
        for (const auto& [name, from, step] : lines)
            repeated += repeats(canvas, from, step) ? name : "";
        EXPECT_EQ(repeated, expected) << attributes;
    }
}

// Each state has its own red value from 1 to 6, and op="Copy" puts it on the screen unblended, so
// a single pixel tells which texture was used.
GUI_TEST(Background, OfAButtonFollowsTheMouseAndTheFocus)
{
    ZyTexturedStyle style(StyleDraft()
                              .Change("", R"(<button><image op="Copy">
        <normal Gradient="0" color="010000"/><focused Gradient="0" color="020000"/><hl Gradient="0" color="030000"/>
        <focusedhl Gradient="0" color="040000"/><clicked Gradient="0" color="050000"/>
        <clickedhl Gradient="0" color="060000"/></image></button>)")
                              .Write());
    TestDesktop ui;
    ui.window.SetStyle(&style);
    ui.window.SetMinimalClientSize({200, 100});
    auto &other = ui.window.AddChild<ZyButton>("other"), &button = ui.window.AddChild<ZyButton>("button");
    other.SetPosition({10, 40});
    button.SetPosition({100, 40});
    ui.Open();
    // Takes the focus away from the button, which has to start without it.
    other.SetFocus();
    // Of what has reached the desktop, so that a change without a painting fails.
    const auto getShown = [&] {
        const auto& native = *static_cast<const ZyMemoryDesktop::Window*>(ui.window.GetNativeWindow());
        const ZyPoint point = button.GetWindowPosition() + ui.GetCentre(button);
        // Rows follow each other without gaps, and red sits in bits 16 to 23. The shift binds more
        // tightly than the mask.
        return native.GetPixels()[static_cast<std::size_t>(point.y * native.GetBounds().width + point.x)] >> 16 & 255;
    };
    ui.Move(other);
    EXPECT_EQ(getShown(), 1u);
    ui.Move(button);
    EXPECT_EQ(getShown(), 3u);
    ui.Press();
    EXPECT_EQ(getShown(), 6u);
    ui.Release();
    EXPECT_EQ(getShown(), 3u) << "who clicks knows where";
    ui.Move(other);
    EXPECT_EQ(getShown(), 1u);
    // The button has held the focus since the click, so the key reaches it: 5 is pressed without
    // the mouse over it. From then on the focus is also shown, as 2 and, under the mouse, as 4.
    ui.desktop->PressKey(ZyKeyEnter);
    ui.Settle();
    EXPECT_EQ(getShown(), 5u);
    ui.desktop->ReleaseKey(ZyKeyEnter);
    ui.Settle();
    EXPECT_EQ(getShown(), 2u);
    ui.Move(button);
    EXPECT_EQ(getShown(), 4u);
}

TEST(Texture, GradientsLeanTowardsMiddleGrey)
{
    // The default gradient of 16 is added to dark colours and taken from light ones, fully in the
    // middle and not at the edges: 64 becomes 80 and 192 becomes 176. Of ten rows, 4 and 5 are the
    // middle.
    for (const auto& [color, edge, middle] : {std::tuple{"404040", 64, 80}, {"C0C0C0", 192, 176}, {"000000", 0, 16}})
    {
        Canvas canvas({1, 10});
        Read(R"(<set><normal op="Copy" color=")" + std::string(color) + R"("/></set>)").Draw(canvas, {0, 0, 0, 9}, {});
        for (const auto& [row, grey] : {std::pair{0, edge}, {4, middle}, {5, middle}, {9, edge}})
            EXPECT_NEAR(canvas.GetPixel({0, row}).green, grey, 1) << color << " in row " << row;
    }
}

GUI_TEST(Background, OfAButtonThatIsOnStandsOutInEveryMainColor)
{
    ZyTexturedStyle style;
    ZyStyleSettings settings = style.GetSettings();
    for (const std::uint32_t highlight :
         {0x12A3F1, 0xF2A63B, 0x9E8CFF, 0xFFFF00, 0x00FF00, 0xFF0000, 0x0000FF, 0xFFFFFF})
    {
        settings.mainColors[3] = ZyColor::FromRGB(highlight);
        style.SetSettings(settings);
        for (const Type type : {Type::Button, Type::CaptionButton})
        {
            Dummy button(type, {60, 22});
            const auto getFace = [&](ZyDrawState state) {
                // The state stays in the control after the call, and the text colour below is
                // asked for with it. The face that is on must therefore be painted last.
                button.state = state;
                return Paint(style, button)->GetPixel({30, 11});
            };
            for (const bool isHovered : {false, true})
            {
                const ZyColor off = getFace({.isHovered = isHovered});
                const ZyColor on = getFace({.isHovered = isHovered, .isPressed = true});
                const ZyColor text = style.GetStdColor(ZyStdColor::Text, &button, button.state);
                // The text may be translucent, so it is blended onto the face before the contrast
                // is measured. 4.5 is the usual minimum for text of normal size.
                EXPECT_GE(GetContrast(ZyBlend(on, text, text.alpha), on), 4.5) << std::hex << highlight;
                EXPECT_GT(ZyGetBrightness(on), ZyGetBrightness(off) + 10) << std::hex << highlight;
                EXPECT_NEAR(ZyRgbToHsv(on).hue, ZyRgbToHsv(settings.mainColors[3]).hue, 2) << std::hex << highlight;
            }
            EXPECT_GT(ZyGetBrightness(getFace({.isEnabled = false, .isPressed = true})),
                      ZyGetBrightness(getFace({.isEnabled = false})))
                << "also while it is disabled";
        }
    }
}

GUI_TEST(Background, OfASliderShowsItsSpan)
{
    const auto parts =
        Flat("image", "FF0000") + Flat("selector", "00FF0080") + Flat("valuebutton", "0000FF", R"(width="20")");
    const ZyTexturedStyle style(MakeDraft()
                                    .Change("", R"(<tracker bordersize="2" enablevaluebutton="1">)" + parts +
                                                    R"(</tracker><progressbar bordersize="2" selectoroverlay="1">)" +
                                                    parts + "</progressbar>")
                                    .Write());
    // The selector is half transparent green. Where it replaces the image it lies on the black
    // canvas; with selectoroverlay it lies on the red and mixes with it.
    constexpr ZyColor alone = ZyColor::FromRGB(0x008000), overRed = ZyColor::FromRGB(0x7F8000);
    Dummy tracker(Type::Tracker, {104, 5});
    tracker.span = {0, 0.5};
    // The border leaves columns 2 to 101. Half way between them is column 51, which ends this span
    // and also starts the one from 0.5.
    EXPECT_EQ(Paint(style, tracker)->Find(alone), (ZyRect{2, 0, 51, 4}));
    EXPECT_EQ(Paint(style, tracker)->Find(red), tracker.GetBounds());
    // An end beyond 1 is cut off at the border.
    tracker.span = {0.5, 7};
    EXPECT_EQ(Paint(style, tracker)->Find(alone), (ZyRect{51, 0, 101, 4}));
    // A span that nobody has set still shows one column.
    EXPECT_EQ(Paint(style, Dummy(Type::ProgressBar))->Find(overRed), (ZyRect{2, 0, 2, 19}));

    tracker.span.wantsValueButton = true;
    // One pixel decides: at 25 there is no room for the value button, at 26 it takes the right
    // end.
    tracker.SetSize({25, 5});
    EXPECT_TRUE(Paint(style, tracker)->Find(blue).IsEmpty());
    tracker.SetSize({26, 5});
    EXPECT_EQ(Paint(style, tracker)->Find(blue), (ZyRect{5, 0, 25, 4}));
}

GUI_TEST(Background, OfAKnobStaysRoundAndPointsAtItsValue)
{
    const std::string dial = R"(<image><normal><image id="red"/></normal></image>
        <selector><normal><image id="green"/></normal></selector>)";
    ZyTexturedStyle style(
        MakeDraft()
            .Change("", R"(<rotator baseangle="0">)" + dial + R"(</rotator><knob>)" + dial +
                            R"(<valuebutton><normal><image id="card"/></normal></valuebutton></knob>)")
            .Write());
    Dummy rotator(Type::Rotator, {101, 41}), knob(Type::Knob, {40, 30});
    // The dial is a square as high as the control and centred: (101 - 41) / 2 = 30.
    EXPECT_EQ(Paint(style, rotator)->Find(red), (ZyRect{30, 0, 70, 40}));
    // With baseangle="0" the range is a full turn, so both ends point the same way. The 6 by 6
    // picture is centred at {50, 30}, ten pixels below the middle of the dial.
    for (const double value : {0, 1})
    {
        rotator.span.to = value;
        EXPECT_EQ(Paint(style, rotator)->Find(green), ZyRect::FromSize(47, 27, 6, 6)) << "straight down";
    }
    knob.span.to = 0.5;
    EXPECT_EQ(style.GetDefaultControlSize(knob), knob.GetSize());
    // The dial fills the left 30 by 30 pixels with its middle at {15, 15}. Half way the mark is 7
    // above that; at 0 it is at the lower left, 5 to each side, as 7 times the sine of 45 degrees
    // is about 5.
    EXPECT_EQ(Paint(style, knob)->Find(green), ZyRect::FromSize(12, 15 - 7 - 3, 6, 6));
    knob.span.to = 0;
    EXPECT_EQ(Paint(style, knob)->Find(green), ZyRect::FromSize(12 - 5, 12 + 5, 6, 6));

    // Unequal factors must not bend the circle: width and height both double, and the dial becomes
    // 60 by 60.
    style.SetSettings({.sizeFactors = {1, 2}});
    knob.SetSize(style.GetDefaultControlSize(knob));
    EXPECT_EQ(knob.GetSize(), (ZySize{80, 60}));
    EXPECT_EQ(Paint(style, knob)->Find(red), (ZyRect{0, 0, 59, 59}));
}

GUI_TEST(Background, ShowsMarksThumbsAndCaptions)
{
    StyleDraft draft = MakeDraft();
    draft.Change(R"(checkboxiconsize="15")",
                 "<checkbox>" + Flat("image", "0") + Flat("on", "FF0000") + Flat("off", "0000FF") +
                     R"(<grayed><normal><image id="green"/></normal></grayed></checkbox><vscrollbar arrowsize="3">)" +
                     Flat("image", "0000FF") + Flat("locator", "FF0000", R"(height="30")") + "</vscrollbar><panel>" +
                     Flat("image", "FF0000") + Flat("smallcaption", "0000FF", R"(captionheight="12" height="20")") +
                     Flat("normalcaption", "0000FF", R"(captionheight="12" height="5" backgroundundercaption="1")") +
                     Flat("largecaption", "0", R"(captionheight="1")") + "</panel>");
    draft.root.RemoveSubItems("radiobutton");
    const ZyTexturedStyle style(draft.Write());

    Dummy box(Type::CheckBox), bar(Type::VScrollBar, {10, 120}), panel(Type::Panel);
    EXPECT_EQ(Paint(style, box)->Find(blue), (ZyRect{0, 0, 15, 19}));
    box.mark = {ZyCheckBoxState::Grayed, true};
    // The picture keeps its size and is centred in the 16 by 20 pixels that the blue mark filled:
    // (16 - 6) / 2 = 5 and (20 - 6) / 2 = 7.
    EXPECT_EQ(Paint(style, box)->Find(green), ZyRect::FromSize(5, 7, 6, 6));

    EXPECT_EQ(style.GetScrollBarMeasures(bar).arrowLength, 3);
    EXPECT_EQ(style.GetScrollBarMeasures(bar).minimalThumbLength, 30);
    bar.thumb = {10, 39};
    EXPECT_EQ(Paint(style, bar)->Find(red), (ZyRect{0, 10, 9, 39}));

    panel.SetCaptionType(ZyCaptionType::Small);
    // The texture asks for 20 rows, but the caption is 12 high and cuts it off.
    EXPECT_EQ(Paint(style, panel)->Find(blue), (ZyRect{0, 0, 99, 11}));
    panel.SetCaptionType(ZyCaptionType::Normal);
    EXPECT_EQ(Paint(style, panel)->Find(blue), (ZyRect{0, 0, 99, 4}));
    // The background starts below the caption's 12 rows even though its texture covers 5, so rows
    // 5 to 11 show neither colour.
    EXPECT_EQ(Paint(style, panel)->Find(red), (ZyRect{0, 12, 99, 19}));
}

GUI_TEST(Parts, OfRowsAndTreesFollowTheirState)
{
    const ZyTexturedStyle style(
        MakeDraft()
            .Change("", R"(<treecontrol linecolor="FFFFFFA0" fillcolor="00000000"/><listcontrol>)" +
                            Flat("selecteditem", "FF0000", R"(Disabledalpha="128")") +
                            Flat("selector", "00FF00", R"(rectangleborderx="2")") + "</listcontrol>")
            .Write());
    const auto paintRow = [&](ZyItemState item) {
        Canvas canvas({9, 1});
        style.DrawItemBackground(Dummy(Type::ListBox), canvas, {0, 0, 8, 0}, item);
        // Rounds to steps of 16 so that small blending errors do not matter: 255 gives 16 and 128
        // gives 8. Column 0 lies in the selector's border and shows the selection, column 4 shows
        // the selector.
        return std::pair{(canvas.GetPixel({0, 0}).red + 8) / 16, (canvas.GetPixel({4, 0}).green + 8) / 16};
    };
    EXPECT_EQ(paintRow({}), std::pair(0, 0));
    EXPECT_EQ(paintRow({.isSelected = true, .isCurrent = true}), std::pair(16, 16));
    EXPECT_EQ(paintRow({.isEnabled = false, .isSelected = true}), std::pair(8, 0));

    Canvas line({1, 6});
    // Row 0 belongs to the line but lies outside the clip, so it has to stay black.
    line.SetClipRect({0, 1, 0, 5});
    style.DrawTreeLine(line, {0, 0}, {0, 5});
    // White at alpha 0xA0 on black gives 160, and the rows beside that dot get half of it.
    for (const auto& [row, grey] : {std::pair{0, 0}, {1, 80}, {2, 160}, {3, 80}, {5, 0}})
        EXPECT_NEAR(line.bitmap.GetRow(row)->red, grey, 2) << row;

    // A minus while open and a plus while closed: the pixels left and right of the centre are
    // bright in both, the one above it only in the plus.
    for (const bool isOpen : {false, true})
    {
        Canvas expander({16, 16});
        style.DrawTreeExpander(expander, {0, 0, 15, 15}, {7, 7}, isOpen);
        EXPECT_GT(expander.GetPixel({3, 7}).red, 150);
        EXPECT_GT(expander.GetPixel({11, 7}).red, 150);
        EXPECT_EQ(expander.GetPixel({7, 4}).red > 150, !isOpen);
    }
}
