#include "core/ZyException.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyControlContent.h"
#include "io/ZyXMLItem.h"
#include "support/GuiTest.h"
#include "support/RecordingDrawer.h"

namespace
{
/// Borders and spaces are 4 pixels.
class Content : public testing::Test
{
protected:
    void Draw(const ZyContentData& content, const ZyRect& rect = {0, 0, 99, 39})
    {
        drawer.texts.clear();
        drawer.images.clear();
        drawer.letters.clear();
        content.Draw(drawer, rect);
    }

    static ZyContentData Load(std::vector<ZyAttribute> attributes, ZyContentData content = "")
    {
        ZyXMLItem item("static");
        item.SetAttributes(std::move(attributes));
        content.LoadFromXml(item);
        return content;
    }

    static ZyContentData WithIcon(const char* text, ZyImagePosition position)
    {
        return ZyContentData(text, ZyContentData::wrapped).SetImage(ZyStdIcon::Ok).SetImagePosition(position);
    }

    ZyBitmap bitmap{ZySize{200, 100}};
    CountingStyle style;
    RecordingDrawer drawer{bitmap, style};
};

struct FailingObject final : ZyContentObject
{
    ZySize ComputeSize(const ZyDrawStyle&) const override { return {5, 3}; }
    void Draw(ZyDrawer&, const ZyRect&) const override { throw ZyException("No."); }
};

struct Dial final : ZyControl
{
    void GetHelpText(ZyHelpDescription& help) const override
    {
        ZyControl::GetHelpText(help);
        help.SetControl("Dial", "Turns.");
        help.AddItems({"Drag it."});
    }
};
} // namespace

TEST_F(Content, MeasuresEveryKind)
{
    const std::pair<ZyContentData, ZySize> cases[] = {
        {{}, {0, 8}},
        {"", {0, 23}},
        {"<b>", {29, 23}},
        {ZyContentData("ab\nc", ZyContentData::wrapped), {22, 38}},
        {ZyStdBitmap::Yes, {40, 40}},
        {WithIcon("A", ZyImagePosition::Left), {35, 24}},
        {WithIcon("A", ZyImagePosition::Right).SetSpace(10), {41, 24}},
        {WithIcon("A", ZyImagePosition::Below).SetSpace(2), {24, 43}},
        {ZyContentData("A").SetBorders({3, 7}), {13, 29}},
        {ZyContentData().SetTextCallback([] { return "abc"; }), {29, 23}},
        {ZyContentData::CreateFromSTML("<b>a b</b><p>c").SetText("hidden"), {29, 38}},
        {ZyContentData::CreateFromSTML("ab</b c>d"), {22, 23}},
        {ZyContentData("hidden").SetObject(std::make_shared<FailingObject>()), {13, 11}},
    };
    for (const auto& c : cases)
    {
        const ZySize size = c.first.ComputeSize(style);
        EXPECT_EQ(std::pair(size.x, size.y), std::pair(c.second.x, c.second.y)) << &c - cases;
    }
}

TEST_F(Content, RoomOfItsOwnGrowsWithTheStyle)
{
    const auto measure = [this](const ZyContentData& content) { return content.ComputeSize(style); };
    const ZyContentData tight = ZyContentData("A").SetBorders({0, 0}), roomy = ZyContentData("A").SetBorders({3, 7});
    const ZyContentData spaced = WithIcon("A", ZyImagePosition::Left).SetSpace(10);
    const ZySize usual = measure(spaced);
    style.scale = 2;
    EXPECT_EQ(measure(roomy), measure(tight) + (ZySize{12, 28}));
    EXPECT_EQ(measure(spaced), usual + (ZySize{10, 0}));
    EXPECT_EQ(measure(ZyContentData("A").SetBorderY(0)).x, measure("A").x) << "the style has scaled its own";
}

TEST_F(Content, TradesWidthForHeight)
{
    const char* text = "one two three four";
    for (const ZyContentData& content :
         {ZyContentData(text, ZyContentData::wrapped), ZyContentData::CreateFromSTML(text)})
    {
        EXPECT_TRUE(content.CanWrap());
        EXPECT_EQ(content.Measure(style, 90), (ZySize{78, 38}));
        EXPECT_EQ(content.ComputeWidth(style, 38), 78);
        EXPECT_EQ(content.ComputeWidth(style, 5), 134);
        EXPECT_EQ(content.ComputeMinimalWidth(style), 43);
        EXPECT_EQ(content.ComputeUnwrappedHeight(style), 23);
    }
    EXPECT_EQ(WithIcon(text, ZyImagePosition::Left).Measure(style, 98), (ZySize{98, 38}));
    EXPECT_EQ(WithIcon(text, ZyImagePosition::Above).ComputeWidth(style, 58), 78);

    const ZyContentData line(text);
    EXPECT_FALSE(line.CanWrap());
    EXPECT_EQ(line.ComputeHeight(style, 20), 23);
    EXPECT_EQ(line.ComputeWidth(style, 500), 134);
    EXPECT_EQ(ZyContentData(ZyStdBitmap::Yes).Measure(style, 24), (ZySize{24, 24})) << "it is drawn smaller";
}

TEST_F(Content, PutsThePictureBesideTheText)
{
    const struct
    {
        ZyImagePosition position;
        ZyRect text;
        ZyPoint image;
    } cases[] = {
        {ZyImagePosition::Left, {20, 0, 99, 39}, {0, 12}},
        {ZyImagePosition::Right, {0, 0, 79, 39}, {84, 12}},
        {ZyImagePosition::Above, {0, 20, 99, 39}, {42, 0}},
        {ZyImagePosition::Below, {0, 0, 99, 19}, {42, 24}},
    };
    for (const auto& c : cases)
    {
        Draw(WithIcon("A", c.position).SetBorders({0, 0}));
        EXPECT_EQ(drawer.texts.at(0).rect, c.text);
        EXPECT_EQ(drawer.images.at(0).rect, ZyRect::FromSize(c.image.x, c.image.y, 16, 16));
    }
}

TEST_F(Content, APictureThatMustShrinkTakesNoMoreRoomThanIsLeftOfIt)
{
    const auto large = std::make_shared<const ZyBitmap>(ZySize{200, 400});
    ZyContentData content = ZyContentData("A").SetImage(large).SetBorders({0, 0});
    Draw(content);
    EXPECT_EQ(drawer.images.at(0).rect, (ZyRect{0, 0, 19, 39}));
    EXPECT_EQ(drawer.texts.at(0).rect, (ZyRect{25, 0, 99, 39}));
    Draw(content.SetImagePosition(ZyImagePosition::Right));
    EXPECT_EQ(drawer.texts.at(0).rect, (ZyRect{0, 0, 74, 39}));
    // Both together stand in the middle.
    Draw(content.SetImagePosition(ZyImagePosition::Left).SetAlignment(ZyAlignment::Center));
    EXPECT_NEAR(drawer.images.at(0).rect.x1, 99 - drawer.texts.at(0).rect.x2, 1);
    EXPECT_GT(drawer.images.at(0).rect.x1, 30);
}

TEST_F(Content, IsAlignedAndClippedToItsRectangle)
{
    const std::pair<ZyAlignment, ZyRect> cases[] = {
        {ZyAlignment::LeftTop, {4, 4, 95, 35}},
        {ZyAlignment::Center, {43, 12, 56, 26}},
        {ZyAlignment::RightBottom, {82, 21, 95, 35}},
        {ZyAlignment::LeftCenter, {4, 12, 95, 26}},
    };
    for (const auto& [alignment, rect] : cases)
    {
        Draw(ZyContentData("ab").SetAlignment(alignment));
        EXPECT_EQ(drawer.texts.at(0).rect, rect);
        EXPECT_EQ(drawer.texts.at(0).clip, (ZyRect{0, 0, 99, 39}));
    }
    EXPECT_THROW(Draw(ZyContentData().SetObject(std::make_shared<FailingObject>())), ZyException);
    EXPECT_EQ(drawer.GetClipRect(), bitmap.GetBounds());
}

TEST_F(Content, GivesUpItsBordersBeforeItsText)
{
    const ZyContentData content = ZyContentData("abcd").SetAlignment(ZyAlignment::Center);
    for (const auto& [room, from, to] : {std::tuple(40, 6, 33), {32, 2, 29}, {28, 0, 27}, {20, 0, 19}})
    {
        Draw(content, ZyRect::FromSize(0, 0, room, 40));
        EXPECT_EQ(drawer.texts.at(0).rect, (ZyRect{from, 12, to, 26})) << room;
    }
    Draw(ZyContentData(ZyStdIcon::Enable).SetAlignment(ZyAlignment::Center), ZyRect::FromSize(0, 0, 16, 40));
    EXPECT_EQ(drawer.images.at(0).rect, ZyRect::FromSize(0, 12, 16, 16));
}

TEST_F(Content, AtTheLeftStaysInLineWhereItIsTooWide)
{
    const ZyContentData content = ZyContentData("abcd").SetAlignment(ZyAlignment::LeftCenter);
    for (const auto& [room, to] : {std::pair(40, 35), {34, 31}, {20, 19}})
    {
        Draw(content, ZyRect::FromSize(0, 0, room, 40));
        EXPECT_EQ(drawer.texts.at(0).rect, (ZyRect{4, 12, to, 26})) << room;
    }
}

TEST_F(Content, FadesTextsAndPictures)
{
    const ZyColor own = ZyColor::FromRGB(0x336699);
    style.stateAlpha = 127;
    Draw(WithIcon("A", ZyImagePosition::Left).SetColor(own).SetTextOpacity(128));
    EXPECT_EQ(drawer.texts.at(0).color, ZyColor::FromRGB(0x336699, 128));
    EXPECT_EQ(drawer.images.at(0).opacity, 127);

    Draw(ZyContentData::CreateFromSTML("a").SetColor(own).SetTextOpacity(128));
    EXPECT_EQ(drawer.letters.at(0).color, ZyColor::FromRGB(0x336699, 128));
    Draw(ZyContentData::CreateFromSTML("a").SetColor(ZyStdColor::Red));
    EXPECT_EQ(drawer.letters.at(0).color, drawer.GetStdColor(ZyStdColor::Text));

    auto mask = std::make_shared<ZyAlphaMask>(ZySize{2, 2});
    mask->GetRow(0)[0] = 255;
    drawer.FillRectangle(bitmap.GetBounds(), ZyColor::FromRGB(0), ZyColorOp::Copy);
    Draw(ZyContentData().SetAlphaMask(mask, ZyStdColor::Green).SetImagePlacement(ZyBitmapLeft | ZyBitmapTop));
    EXPECT_NEAR(bitmap.GetRow(4)[4].green, 127, 2);
    EXPECT_EQ(bitmap.GetRow(4)[5].green, 0);
}

TEST_F(Content, MasksGrowWithTheStyle)
{
    auto mask = std::make_shared<ZyAlphaMask>(ZySize{4, 2});
    std::fill_n(mask->GetRow(0), 8, static_cast<std::uint8_t>(255));
    const auto content = ZyContentData().SetAlphaMask(mask, ZyStdColor::Green).SetBorders({0, 0});
    EXPECT_EQ(content.ComputeSize(style), (ZySize{4, 2}));
    style.scale = 2;
    EXPECT_EQ(content.ComputeSize(style), (ZySize{8, 4}));
    Draw(content, {0, 0, 7, 3});
    EXPECT_GT(bitmap.GetRow(0)[0].green, 250);
    EXPECT_GT(bitmap.GetRow(3)[7].green, 250);
}

TEST_F(Content, IsReadFromADescription)
{
    EXPECT_EQ(Load({{"text", "ab"}, {"icon", "ok"}, {"bitmap", "yes"}, {"spacebetweentextandbitmap", "9"}})
                  .ComputeSize(style),
              (ZySize{47, 24}));
    EXPECT_EQ(Load({{"text", "ab"}, {"borderx", "1"}}).ComputeSize(style), (ZySize{16, 23}));
    EXPECT_EQ(Load({{"stml", "<b>a"}, {"text", "long"}, {"bordery", "0"}}).ComputeSize(style), (ZySize{15, 15}));
    EXPECT_FALSE(Load({{"stml", "a b"}}).CanWrap());
    EXPECT_TRUE(Load({{"stml", "a b"}}, {}).CanWrap());
    EXPECT_LT(Load({{"text", "ab"}, {"font", "small"}}).ComputeSize(style).x, 22);
    EXPECT_EQ(Load({{"alignment", "right,bottom"}}).GetAlignment(), ZyAlignment::RightBottom);
    EXPECT_THROW(Load({{"alignment", "middle"}}), ZyException);
}

TEST_F(Content, AttachmentEndsWithTheLastCopy)
{
    auto object = std::make_shared<FailingObject>();
    const std::weak_ptr<ZyObject> watched = object;
    ZyContentData first = ZyContentData("First").SetAttachment(std::move(object)), second = first;
    first.Clear();
    EXPECT_EQ(first.GetAttachment(), nullptr);
    ASSERT_FALSE(watched.expired());
    EXPECT_EQ(second.SetText("Second").GetAttachment(), watched.lock().get());
    second.Clear();
    EXPECT_TRUE(watched.expired());
}

GUI_TEST(ContentControl, IsAsSmallAsItsContentAllows)
{
    ZyControlContent control("text", ZyContentData("one two three", ZyContentData::wrapped));
    const ZySize line = control.ComputeMinimalSize();
    control.SetPlastic(true);
    const ZySize plastic = control.ComputeMinimalSize();
    EXPECT_EQ(plastic.y, line.y);
    EXPECT_LT(plastic.x, line.x / 2);
    EXPECT_GT(control.ComputePlasticSize(ZyAxis::X, plastic.x), line.y);
    EXPECT_EQ(control.ComputePlasticSize(ZyAxis::Y, line.y), line.x);

    control.SetFont(ZyStdFont::Large3);
    EXPECT_GT(control.ComputeMinimalSize().y, line.y);
}

GUI_TEST(Caption, ItsContentStandsUntilTheNextText)
{
    ZyControl panel;
    panel.SetCaption("Title");
    panel.SetCaptionContent(ZyContentData::CreateFromSTML("<b>Title"));
    EXPECT_TRUE(panel.GetCaptionContent().HasSTML());
    panel.SetCaption("Title");
    EXPECT_EQ(panel.GetCaptionContent().GetText(), "Title");
}

GUI_TEST(Caption, AButtonTellsOfClicksAndChanges)
{
    bool isBypassed = false;
    ZyCaptionButton button("Bypass", "Bypass", true, &isBypassed);
    std::string heard;
    button.OnChanged.Connect(button, [&] { heard += "changed "; });
    button.OnItem.Connect(button, [&](const auto& params) { heard += params.item->IsOn() ? "on " : "off "; });
    button.Click(true);
    EXPECT_TRUE(isBypassed);
    button.SetOn(true);
    button.Enable(true);
    button.Show(false);
    EXPECT_EQ(heard, "changed on changed ");
}

GUI_TEST(Help, SeveralControlsFillOneDescription)
{
    ZyControl plain;
    Dial dial;
    plain.SetHelp("Own.");
    EXPECT_FALSE(plain.HasBuiltInHelp());
    EXPECT_TRUE(dial.HasBuiltInHelp());

    ZyHelpDescription help;
    for (const ZyControl* control : std::initializer_list<const ZyControl*>{&dial, &plain, &dial})
        control->GetHelpText(help);
    EXPECT_EQ(help.info, "Own.");
    EXPECT_EQ(help.controlName, "Dial");
    EXPECT_EQ(help.items.size(), 2u);
}

GUI_TEST(Help, IsCollectedFromAllThatIsVisible)
{
    const auto add = [](ZyControl& parent, const char* help) -> ZyControl& {
        ZyControl& child = parent.AddChild<Dial>();
        child.SetHelp(help);
        return child;
    };
    ZyControl root;
    root.SetHelp("root");
    add(add(root, "a"), "inside of a plain child");
    add(root, "");
    add(root, "hidden").Show(false);
    ZyControl& container = add(root, "container");
    container.SetHelpContainer(true);
    add(container, "b");
    root.AddContent(std::make_unique<ZyCaptionButton>("shown", "")).SetHelp("button");
    ZyCaptionButton& hidden = root.AddContent(std::make_unique<ZyCaptionButton>("hidden", ""));
    hidden.SetHelp("hidden");
    hidden.Show(false);

    const std::string gap = "<left><s/></left>";
    EXPECT_EQ(root.CollectHelpTexts().ToUTF8(), gap + "button" + gap + "a" + gap + "b");
    container.SetCollectsHelp(false);
    EXPECT_EQ(root.CollectHelpTexts().ToUTF8(), gap + "button" + gap + "a");
}
