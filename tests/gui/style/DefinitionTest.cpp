// What a style answers, given its definition, its files and the user's settings.

#include "StyleDraft.h"
#include "core/ZyException.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyStyleDefinition.h"
#include "gui/style/ZyTexturedStyle.h"
#include "support/GuiTest.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <fstream>

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;
using Type = ZyControlType;

namespace
{
constexpr ZyColor white = ZyColor::FromRGB(0xFFFFFF);

void Resize(ZyBaseStyle& style, double x, double y)
{
    ZyStyleSettings settings = style.GetSettings();
    settings.sizeFactors = {x, y};
    style.SetSettings(settings);
}

int GetSpace(const ZyStyle& style) { return style.GetMetric(ZyStyleMetric::DefLayoutSpace); }

/// A user with empty folders. Styles that are installed tell themselves apart by their layout space.
class User
{
public:
    User()
    {
        setenv("XDG_CONFIG_HOME", (m_home.GetPath() / "config").c_str(), 1);
        setenv("XDG_DATA_HOME", (m_home.GetPath() / "data").c_str(), 1);
        setenv("XDG_DATA_DIRS", ("/nowhere:" + (m_home.GetPath() / "shared").string()).c_str(), 1);
    }
    ~User() { ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyStyle>()); }

    std::filesystem::path Install(const std::string& folder, const std::string& name, int space) const
    {
        return Install(folder, name, StyleDraft().Change("deflayoutspace='" + std::to_string(space) + "'"));
    }

    std::filesystem::path Install(const std::string& folder, const std::string& name, StyleDraft& draft) const
    {
        const auto bytes = draft.Write().GetData();
        return Write(folder + "/Tarvelon/ZyTexturedStyles/" + name + ".zyrf",
                     {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    }

    std::filesystem::path Configure(std::string_view text) const
    {
        return Write("config/Tarvelon/Tarvelon ZyQuorlith/Style.cfg", text);
    }

    ZyTexturedStyle& Restart() const
    {
        ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyStyle>());
        return ZyStartStyle();
    }

private:
    std::filesystem::path Write(const std::string& name, std::string_view content) const
    {
        const auto path = m_home.GetPath() / name;
        create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << content;
        return path;
    }

    TemporaryFolder m_home;
};
} // namespace

GUI_TEST(StyleColors, FollowTheStateAndTheText)
{
    const ZyTexturedStyle style(
        StyleDraft()
            .Change("", R"(<colors text="FFFFFFC8" shape="808080" highlight="0" light="0" dark="0"
        red="F00000" green="0" blue="0" disabledalpha="0.25" focusedalpha="0.5" highlightedalpha="1.5" clickedalpha="0.5"/>
        <contentrendering><panel invert="1"/><edit invert="0" textshadowalpha="-5"/><button textshadowalpha="abc"/></contentrendering>)")
            .Write());
    Dummy panel(Type::Panel);
    const Dummy &button = panel.AddChild<Dummy>(Type::Button), &edit = panel.AddChild<Dummy>(Type::Edit);
    const auto getText = [&](const ZyControl* control, ZyDrawState state) {
        return style.GetStdColor(ZyStdColor::Text, control, state);
    };
    EXPECT_EQ(getText(nullptr, {.isEnabled = false}), ZyColor::FromRGB(0xFFFFFF, 200));
    EXPECT_EQ(getText(&edit, {.isEnabled = false}), ZyColor::FromRGB(0xFFFFFF, 50));
    EXPECT_EQ(getText(&edit, {true, true, true, true}).alpha, 75);
    EXPECT_EQ(getText(&edit, {.isHovered = true}).alpha, 255);

    EXPECT_EQ(getText(&button, {}), ZyColor::FromRGB(0, 200)) << "inverted, as its panel";
    EXPECT_EQ(getText(&button, {.isInverted = true}), ZyColor::FromRGB(0xFFFFFF, 200));
    EXPECT_EQ(style.GetStdColor(ZyStdColor::Red, &edit, {}).red, 160 + 85);
    EXPECT_EQ(style.GetStdColor(ZyStdColor::Red, &button, {}).red, 160);

    EXPECT_EQ(style.GetTextShadowAlpha(edit), 251);
    EXPECT_EQ(style.GetTextShadowAlpha(button), 0);
    EXPECT_EQ(style.GetTextShadowAlpha(panel), 100);
}

GUI_TEST(StyleSizes, ComeFromTablesAndTextures)
{
    ZyTexturedStyle style(StyleDraft()
                              .AddPicture("wide", {60, 20}, white)
                              .AddPicture("small", {10, 10}, white)
                              .Change(R"(checkboxiconsize="26")", R"(
        <defaultcontrolsizes x="20" y="1" buttonx="90" buttony="30" staticx="101"/>
        <minimalcontrolsizes x="30" y="1" buttonx="40" buttony="20" checkboxx="10" captionbuttonx="1" progressbarx="1"/>
        <button><image borderx="3" bordery="2"><normal/></image></button>
        <captionbutton><image><normal><image id="wide"/><image id="small"/></normal></image></captionbutton>
        <progressbar><selector><normal/></selector><image minimalsizebycorners="1"><normal>
            <image id="wide" minw="4" hcorner="3"/><image id="small" minh="9"/></normal></image></progressbar>
        <tabset><image><normal width="50" height="5"/></image><item height="17"><normal/></item>
            <selecteditem><normal/></selecteditem></tabset>)")
                              .Write());
    const struct
    {
        Type type;
        ZySize client, control;
    } cases[] = {{Type::Button, {34, 16}, {90, 30}},   {Type::Static, {20, 1}, {101, 1}},
                 {Type::CheckBox, {26, 1}, {30, 1}},   {Type::CaptionButton, {10, 10}, {30, 10}},
                 {Type::ProgressBar, {7, 9}, {30, 9}}, {Type::TabSet, {50, 17}, {50, 17}},
                 {Type::NoBackground, {0, 0}, {0, 0}}};
    for (const auto& [type, client, control] : cases)
    {
        EXPECT_EQ(style.GetDefaultClientSize(Dummy(type)), client) << static_cast<int>(type);
        EXPECT_EQ(style.GetDefaultControlSize(Dummy(type)), control) << static_cast<int>(type);
    }
    Resize(style, 1.5, 0.9);
    EXPECT_EQ(style.GetDefaultControlSize(Dummy(Type::Static)).x, 151);
    EXPECT_EQ(style.GetDefaultClientSize(Dummy(Type::Static)).x, 20);
    EXPECT_EQ(style.Scale({3, 3}), (ZySize{4, 2}));
}

GUI_TEST(StyleSizes, OfControlsFollowAStyleThatIsDrawnLarger)
{
    for (const auto& [attribute, length] : {std::pair{R"(scale="2")", 30}, {R"(scale="0")", 15}, {R"(scale="99")", 60}})
    {
        ZyTexturedStyle style(StyleDraft().Change(attribute).Write());
        Resize(style, 1.5, 1.5);
        EXPECT_EQ(style.ScaleX(10), length) << attribute;
        // The style's own lengths are as large as they should be.
        EXPECT_EQ(style.GetMetric(ZyStyleMetric::DefaultListBoxItemHeight), 30);
        EXPECT_EQ(style.GetClientRect(Dummy(Type::Rotator)).y1, 36);
    }
}

GUI_TEST(StyleSizes, GrowOnceHoweverOftenTheirNameIsListed)
{
    ZyTexturedStyle style(
        StyleDraft()
            .Change(R"(defaultlistboxitemheight="20" lengths="defaultlistboxitemheight DefaultListBoxItemHeight")")
            .Write());
    Resize(style, 2, 2);
    EXPECT_EQ(style.GetMetric(ZyStyleMetric::DefaultListBoxItemHeight), 40);
}

GUI_TEST(StyleSizes, OfCaptionsAndClientAreas)
{
    const std::string frame = R"(<image borderx="2" bordery="3" contentoffsetx="1"><normal/></image>
        <smallcaption captionheight="10"><normal/></smallcaption><largecaption captionheight="30"><normal/></largecaption>
        <normalcaption captionheight="20" topborder="4"><normal/></normalcaption>)";
    ZyTexturedStyle style(StyleDraft()
                              .Change(R"(windowbordersizex="7")", "<window>" + frame + "</window><edit>" + frame +
                                                                      R"(</edit>
        <button contentmovex="1" contentmovey="2"><image><normal/></image></button>
        <rotator><image borderx="5" contentoffsety="9"><normal/></image></rotator>)")
                              .Write());
    ZyWindow window;
    Dummy edit(Type::Edit, {100, 50}), switcher(Type::Switcher), button(Type::Button);
    EXPECT_EQ(style.GetClientRect(edit), (ZyRect{3, 3, 98, 46}));
    EXPECT_EQ(style.GetHeaderSize(edit), (ZySize{0, 6}));
    for (ZyControl* control : std::initializer_list<ZyControl*>{&window, &edit, &switcher, &button})
        control->SetCaption("Title", ZyCaptionType::Normal);
    EXPECT_EQ(style.GetCaptionHeight(window), 20);
    EXPECT_EQ(style.GetBorders(window).x, 14);
    EXPECT_EQ(style.GetCaptionHeight(switcher), 0);
    EXPECT_EQ(style.GetCaptionHeight(button), 0);
    EXPECT_EQ(style.GetClientRect(edit), (ZyRect{3, 24, 98, 46}));
    EXPECT_EQ(style.ClientToControlSize(edit, {96, 23}), (ZySize{100, 50}));
    EXPECT_EQ(style.GetHeaderSize(edit), (ZySize{0, 23}));
    EXPECT_TRUE(style.IsInCaption(window, {0, 23}));
    EXPECT_FALSE(style.IsInCaption(window, {0, 24}));
    EXPECT_EQ(style.GetClientRect(Dummy(Type::Rotator)), (ZyRect{0, 9, 99, 28}));

    EXPECT_EQ(style.MoveContentWhenPressed(button, {0, 0, 5, 5}), (ZyRect{0, 0, 5, 5}));
    button.state.isPressed = true;
    EXPECT_EQ(style.MoveContentWhenPressed(button, {0, 0, 5, 5}), (ZyRect{1, 2, 6, 7}));

    Resize(style, 1, 2);
    EXPECT_EQ(style.GetCaptionHeight(window), 40) << "room for the larger font";
}

GUI_TEST(StyleSizes, OfATrackersValueButton)
{
    const ZyTexturedStyle style(
        StyleDraft()
            .Change("", R"(<tracker bordersize="2" enablevaluebutton="1"><image><normal/></image>
        <selector><normal/></selector><valuebutton><normal width="80"/></valuebutton></tracker>)")
            .Write());
    Dummy narrow(Type::Tracker, {100, 20}), wide(Type::Tracker, {200, 20});
    EXPECT_TRUE(style.GetValueButtonRect(wide).IsEmpty());
    narrow.span.wantsValueButton = wide.span.wantsValueButton = true;
    EXPECT_EQ(style.GetClientRect(narrow), narrow.GetBounds());
    EXPECT_DOUBLE_EQ(style.PositionToValue(narrow, 50), 0.5);
    EXPECT_EQ(style.GetClientRect(wide), (ZyRect{120, 0, 199, 19}));
    EXPECT_DOUBLE_EQ(style.PositionToValue(wide, 61), 59.0 / 115);
    EXPECT_DOUBLE_EQ(style.PositionToValue(Dummy(Type::Tracker, {4, 20}), 3), 1) << "a track without any length";
}

GUI_TEST(StyleItems, AreScaledInvertedOrStoodInFor)
{
    StyleDraft draft;
    draft.AddPicture("iconright", {10, 10}, ZyColor::FromRGB(0xFFFFFF, 77)).RemoveResource("iconleft");
    draft.Change(R"(inverticons="1" xspaceinzycontent="4" yspaceinzycontent="4" lengths="")");
    draft.FindResource("cursorpen")->SetAttribute("hotx", "900");
    ZyTexturedStyle style(draft.Write());
    EXPECT_EQ(style.GetStdIcon(ZyStdIcon::Left).GetSize(), (ZySize{1, 1}));
    EXPECT_EQ(style.GetStdIcon(ZyStdIcon::Left).GetRow(0)->alpha, 0);
    EXPECT_EQ(*style.GetStdIcon(ZyStdIcon::Right).GetRow(0), ZyColor::FromRGB(0, 77));
    const ZyCursor& pen = *style.GetStdCursor(ZyStdCursor::Pen);
    EXPECT_TRUE(pen.image.GetBounds().Contains(pen.hotSpot));

    for (const auto& [factor, width] : {std::pair{0.1, 8}, {1.4, 10}, {1.5, 15}, {9.0, 20}})
    {
        Resize(style, factor, factor);
        EXPECT_EQ(style.GetStdIcon(ZyStdIcon::Right).GetWidth(), width) << factor;
    }
    EXPECT_EQ(style.GetMetric(ZyStyleMetric::XSpaceInContent), 8);
    EXPECT_EQ(style.GetMetric(ZyStyleMetric::YSpaceInContent), 4);
}

GUI_TEST(StyleItems, AreEnlargedWithAllDetailAndAllGaps)
{
    StyleDraft draft;
    draft.AddPicture("iconright", {10, 10}, white);
    draft.AddPicture("iconright@2", {20, 20}, ZyColor::FromRGB(0xFF0000));
    draft.Change(R"(checkboxiconsize="10" deflayoutspace="10" alphaenabled="10")",
                 R"(<edit><image borderx="10" bordery="10"><normal/></image></edit>)");
    for (const char* caption : {"smallcaption", "normalcaption", "largecaption"})
        draft.root.GetRequiredSubItem("edit").AddSubItem(caption).CopyFrom(
            draft.root.GetRequiredSubItem("panel").GetRequiredSubItem(caption));
    ZyTexturedStyle style(draft.Write());
    for (const auto& [factor, size, hasDetail] :
         {std::tuple{1.0, 10, false}, {1.4, 10, false}, {1.5, 15, true}, {2.0, 20, true}})
    {
        Resize(style, factor, factor);
        const ZyBitmap& icon = style.GetStdIcon(ZyStdIcon::Right);
        EXPECT_EQ(icon.GetSize(), (ZySize{size, size}));
        EXPECT_EQ(icon.GetRow(size / 2)[size / 2].green, hasDetail ? 0 : 255) << factor;
        EXPECT_EQ(style.GetMetric(ZyStyleMetric::CheckBoxIconSize), size);
        EXPECT_EQ(GetSpace(style), size);
        EXPECT_EQ(style.GetBorders(Dummy(Type::Edit)), (ZySize{2 * size, 2 * size}));
        EXPECT_EQ(style.GetMetric(ZyStyleMetric::AlphaEnabled), 10) << "no length";
    }
}

GUI_TEST(StyleCursors, HaveTheirOwnPictureHotSpotAndThreshold)
{
    StyleDraft draft;
    draft.AddPicture("cursorlink", {9, 7}, white).AddPicture("cursoribeam", {3, 5}, white);
    for (const auto& [name, value] : {std::pair{"hotx", 8}, {"hoty", 2}, {"minalpha", 200}})
        draft.FindResource("cursorlink")->SetAttributeInt(name, value);
    const ZyTexturedStyle style(draft.Write());
    const auto describe = [&](ZyStdCursor which) {
        const ZyCursor& cursor = *style.GetStdCursor(which);
        return std::vector{cursor.image.GetWidth(), cursor.hotSpot.x, cursor.hotSpot.y, int{cursor.alphaThreshold}};
    };
    EXPECT_THAT(describe(ZyStdCursor::Link), ElementsAre(9, 8, 2, 200));
    EXPECT_THAT(describe(ZyStdCursor::IBeam), ElementsAre(3, 0, 0, 50));
}

GUI_TEST(StyleFonts, TakeTheFirstFaceThatLoadsAndTheNearestSize)
{
    const ZyTexturedStyle style(StyleDraft()
                                    .Change("", R"(<fonts>
        <normal id="Inter-Regular.otf" height="30" spacebetweenchars="2"/>
        <bold height="8"><face name="No Such Face"/><face/><face name="Inter" height="30"/></bold>
        <italic id="Inter-Regular.otf" italic="1"><face name="No Such Face"/></italic>
        <small id="Inter-Regular.otf" height="1e30"/>
        <large1 id="Inter-Regular.otf" width="1e30"/>
        <large2 id="Inter-Regular.otf"/>
        <large3 id="Inter-Regular.otf" height="10"/></fonts>)")
                                    .Write());
    const auto getHeight = [&](ZyStdFont font) { return style.GetStdFont(font).GetLineHeight(); };
    EXPECT_GT(getHeight(ZyStdFont::Normal), 30);
    EXPECT_EQ(style.GetStdFont(ZyStdFont::Normal).GetSpaceBetweenChars(), 2);
    EXPECT_EQ(getHeight(ZyStdFont::Bold), getHeight(ZyStdFont::Normal));
    EXPECT_EQ(getHeight(ZyStdFont::Large4), getHeight(ZyStdFont::Normal)) << "three times the third";
    EXPECT_TRUE(style.GetStdFont(ZyStdFont::Italic).IsItalic());
    EXPECT_GT(getHeight(ZyStdFont::Small), 900);
}

GUI_TEST(StyleFonts, NeverShrinkUntilTheirLettersMerge)
{
    ZyTexturedStyle style(StyleDraft()
                              .Change("", R"(<fonts><small id="Inter-Regular.otf" height="10"/>
        <bold id="Inter-Regular.otf" height="9"/><normal id="Inter-Regular.otf" height="7"/>
        <italic id="Inter-Regular.otf"/><large1 id="Inter-Regular.otf"/><large2 id="Inter-Regular.otf"/>
        <large3 id="Inter-Regular.otf"/></fonts>)")
                              .Write());
    const auto getHeight = [&](ZyStdFont font) { return style.GetStdFont(font).GetLineHeight(); };
    const int readable = getHeight(ZyStdFont::Bold), own = getHeight(ZyStdFont::Normal);
    Resize(style, 0.8, 0.8);
    EXPECT_EQ(getHeight(ZyStdFont::Small), readable);
    EXPECT_EQ(getHeight(ZyStdFont::Bold), readable);
    EXPECT_EQ(getHeight(ZyStdFont::Normal), own) << "as small as the style wants it";
}

GUI_TEST(StyleLoading, SaysWhatIsWrongAndLeavesTheOldStyle)
{
    const std::pair<const char*, std::function<void(StyleDraft&)>> faults[] = {
        {"style: Could not find required attribute (iconcolor)",
         [](auto& draft) { draft.root.RemoveAttribute("iconcolor"); }},
        {"style: Could not find required subitem (colors)", [](auto& draft) { draft.root.RemoveSubItems("colors"); }},
        {"subitem (splitter)", [](auto& draft) { draft.root.RemoveSubItems("splitter"); }},
        {"style/button/image: Could not find required subitem (normal)",
         [](auto& draft) { draft.Change("", "<button><image/></button>"); }},
        {"resource (cursorwait)", [](auto& draft) { draft.RemoveResource("cursorwait"); }},
        {"resource (cursorno)",
         [](auto& draft) { draft.FindResource("cursorno")->SetAttribute("offset", "99999999"); }},
        {"compressed resource",
         [](auto& draft) { draft.FindResource("Inter-Medium.otf")->SetAttribute("compressed", "1"); }},
        {"style/button/image: Invalid ZyBitmapFill identifier to parse (Tile).",
         [](auto& draft) { draft.Change("", R"(<button><image fill="Tile"><normal/></image></button>)"); }},
        {"too large",
         [](auto& draft) {
             draft.AddPicture("huge", {255, 255}, white);
             auto& normal = draft.root.GetOrAddSubItem("button").GetOrAddSubItem("image").GetOrAddSubItem("normal");
             for (int i = 0; i < 300; ++i)
                 normal.AddSubItem("image").SetAttribute("id", "huge");
         }},
        {"too much data", [](auto& draft) {
             std::vector<std::byte> file(20 << 20); // One pixel, and nothing.
             file[2] = std::byte{2};
             file[12] = file[14] = std::byte{1};
             file[16] = std::byte{32};
             ZyMemoryStream compressed;
             ZyZLibStream compressor(compressed, ZyZLibStream::Mode::Compress);
             compressor.Write(file);
             compressor.FinishCompression();
             auto& normal = draft.root.GetOrAddSubItem("button").GetOrAddSubItem("image").GetOrAddSubItem("normal");
             for (const char* const name : {"pixel", "another", "third"})
             {
                 draft.AddResource(name, compressed.GetData()).SetAttribute("compressed", "1");
                 normal.AddSubItem("image").SetAttribute("id", name);
             }
         }}};
    ZyTexturedStyle style(StyleDraft().Change(R"(deflayoutspace="11")").Write());
    for (const auto& [message, spoil] : faults)
    {
        StyleDraft draft;
        spoil(draft);
        EXPECT_THAT([&] { style.LoadResources(draft.Write()); }, ThrowsMessage<ZyException>(HasSubstr(message)));
    }
    const auto whole = ZyGetEmbeddedStyle();
    for (const std::size_t length : {std::size_t{0}, std::size_t{11}, std::size_t{100}, whole.size() - 1})
    {
        ZyMemoryStream cut = ZyMemoryStream::ReadFrom(whole.first(length));
        EXPECT_THROW(style.LoadResources(cut), ZyException) << length;
    }
    EXPECT_EQ(GetSpace(style), 11);
    EXPECT_GT(style.GetStdFont(ZyStdFont::Bold).FindGlyph(u'W').mask.GetWidth(), 5);
}

GUI_TEST(StyleLoading, RefusesPicturesThatWouldFillTheMemoryBeforeTheyAreMade)
{
    const auto showOnButtons = [](StyleDraft& draft, const ZyString& name, int count) {
        auto& normal = draft.root.GetOrAddSubItem("button").GetOrAddSubItem("image").GetOrAddSubItem("normal");
        for (int i = 0; i < count; ++i)
            normal.AddSubItem("image").SetAttribute("id", name);
    };
    const std::pair<const char*, std::function<void(StyleDraft&)>> faults[] = {
        {"enlarged from a tiny one with more detail",
         [&](StyleDraft& draft) {
             draft.AddPicture("huge", {255, 255}, white).AddPicture("huge@2", {1, 1}, white);
             showOnButtons(draft, "huge", 80);
         }},
        {"an icon that only scaling makes too large",
         [](StyleDraft& draft) {
             draft.Change(R"(lengths="")").AddPicture("iconok", {2000, 2000}, white);
         }},
        {"a header that promises more than there is", [&](StyleDraft& draft) {
             std::array<std::byte, 18> header{};
             header[2] = std::byte{2};
             header[13] = header[15] = std::byte{0x1F}; // Just below what any picture may have.
             header[16] = std::byte{32};
             draft.AddResource("giant", header);
             showOnButtons(draft, "giant", 1);
         }}};
    for (const auto& [what, spoil] : faults)
    {
        StyleDraft draft;
        spoil(draft.Change(R"(ResizeX="2" ResizeY="2")"));
        EXPECT_THAT([&] { ZyTexturedStyle style(draft.Write()); }, ThrowsMessage<ZyException>(HasSubstr("too large")))
            << what;
    }
}

GUI_TEST(StyleLoading, DoesWithoutWhatIsOptional)
{
    StyleDraft draft;
    for (const char* name : {"knob", "rotator", "radiobutton", "contentrendering"})
        draft.root.RemoveSubItems(name);
    draft.Change(R"(maincolor1="FF0000" maincolor3="FF000080")").root.RemoveAttribute("maincolor2");
    ZyXMLItem stored;
    ZyTexturedStyle(draft.Write()).StoreSettings(stored);
    EXPECT_EQ(stored.GetAttribute("maincolor1"), "FF0000FF");
    EXPECT_EQ(stored.GetAttribute("maincolor2"), "FFFFFFFF");
    EXPECT_EQ(stored.GetAttribute("maincolor3"), "FF000080");
}

GUI_TEST(StyleLoading, ReadsBackWhatWasSavedWithItsSettings)
{
    ZyTexturedStyle style(StyleDraft().Change(R"(deflayoutspace="11")").Write());
    style.LoadSettings(ParseQuoted(R"(<s maincolor0="11223344" ResizeX="1.25" ResizeY="nan"/>)"));
    ZyMemoryStream file;
    style.SaveResources(file);
    file.Seek(0);
    const ZyTexturedStyle copy(file);
    EXPECT_EQ(GetSpace(copy), 11);
    EXPECT_EQ(copy.GetSettings().mainColors[0], ZyColor::FromRGB(0x112233, 0x44));
    EXPECT_EQ(copy.GetSettings().mainColors[3], ZyColor::FromRGB(0x12A3F1)) << "the definition's own";
    EXPECT_EQ(copy.GetSettings().sizeFactors.x, 1.25);
    EXPECT_EQ(copy.GetSettings(), style.GetSettings());
}

GUI_TEST(StyleFiles, AreListedOnceAndTheUsersOwnWins)
{
    const User user;
    EXPECT_THAT(ZyStyleFiles::GetNames(), ElementsAre("Default"));
    user.Install("shared", "zebra", 1);
    user.Install("shared", "Both", 2);
    user.Install("config", "Both", 3);
    user.Install("data", "amber", 5);
    user.Install("config", "", 6);
    const auto shouted = user.Install("config", "Blue", 7);
    rename(shouted, std::filesystem::path(shouted).replace_extension("ZYRF"));
    EXPECT_THAT(ZyStyleFiles::GetNames(), ElementsAre("amber", "Blue", "Both", "Default", "zebra"));

    ZyTexturedStyle style;
    Resize(style, 2, 1);
    style.SelectStyle("Blue");
    EXPECT_EQ(GetSpace(style), 7);
    style.SelectStyle("Both");
    EXPECT_EQ(GetSpace(style), 3);
    EXPECT_EQ(style.GetSettings().sizeFactors.x, 2);
    EXPECT_THAT([&] { style.SelectStyle("Gone"); }, ThrowsMessage<ZyException>(HasSubstr("Gone")));
    EXPECT_THROW(style.SelectStyle("../ZyTexturedStyles/amber"), ZyException);
    resize_file(user.Install("config", "Broken", 9), 5000);
    EXPECT_THAT([&] { style.SelectStyle("Broken"); }, ThrowsMessage<ZyException>(HasSubstr("/Broken.zyrf\"")));
    user.Install("config", "Faulty", StyleDraft().Change("", "<button><image/></button>"));
    EXPECT_THAT([&] { style.SelectStyle("Faulty"); },
                ThrowsMessage<ZyException>(AllOf(HasSubstr("/Faulty.zyrf\""), HasSubstr("style/button/image: "))));
    EXPECT_EQ(style.GetStyleName(), "Both");
}

GUI_TEST(StyleStart, FallsBackFromTheNamedFileToTheDefaultFileToTheEmbeddedStyle)
{
    const User user;
    const int embedded = GetSpace(ZyTexturedStyle());
    EXPECT_EQ(user.Restart().GetSettings(), ZyTexturedStyle().GetSettings()) << "the first start";
    user.Configure("no XML");
    EXPECT_EQ(user.Restart().GetStyleName(), "Default");

    user.Configure(R"(<StyleConfiguration Style="Mine" ResizeY="7"/>)");
    const auto mine = user.Install("config", "Mine", 21), fallback = user.Install("shared", "Default", 22);
    EXPECT_EQ(GetSpace(user.Restart()), 21);
    resize_file(mine, 5000);
    EXPECT_EQ(GetSpace(user.Restart()), 22);
    resize_file(fallback, 0);
    const ZyTexturedStyle& style = user.Restart();
    EXPECT_EQ(GetSpace(style), embedded);
    EXPECT_EQ(style.GetStyleName(), "Default");
    EXPECT_EQ(style.GetSettings().sizeFactors.y, 2);
    EXPECT_EQ(&ZyStartStyle(), &style) << "one for all editors";
}

GUI_TEST(StyleStart, BringsBackWhatTheUserChose)
{
    const User user;
    user.Install("config", "Mine", 21);
    ZyTexturedStyle& style = user.Restart();
    ZyXMLItem before;
    style.StoreSettings(before);
    const ZyStyleSettings first = style.GetSettings(), chosen{{white, {1, 2, 3, 4}, white, white}, {1.1, 0.9}};
    style.SelectStyle("Mine");
    style.SetSettings(chosen);
    ZyStoreStyleConfiguration(style);

    style.LoadSettings(before);
    EXPECT_EQ(style.GetSettings(), first);
    EXPECT_NE(GetSpace(style), 21);

    const ZyTexturedStyle& next = user.Restart();
    EXPECT_EQ(next.GetSettings(), chosen);
    EXPECT_EQ(GetSpace(next), 21);
}

GUI_TEST(StyleFiles, OfTheLibraryAreInItsResourcesOrBesideIt)
{
    const User user;
    const std::filesystem::path file = user.Install("library", "zystyle", 7);
    const ZyString library = (file.parent_path() / "Library.so").string();
    const auto getSpace = [&library](const ZyResourcePack& resources) {
        const auto definition = ZyReadLibraryStyle(resources, library);
        return definition ? definition->GetRoot().GetAttributeInt("deflayoutspace") : -1;
    };
    ZyResourcePack sound, broken;
    sound.Add("zystyle", StyleDraft().Change("deflayoutspace='9'").Write().GetData());
    broken.Add("zystyle", std::as_bytes(std::span("no pack")));
    EXPECT_EQ(getSpace(sound), 9);
    EXPECT_EQ(getSpace(broken), 7);
    remove(file);
    EXPECT_EQ(getSpace({}), -1);
}
