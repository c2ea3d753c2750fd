#include "colors/ZyColorButton.h"
#include "core/ZyException.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZyZoomer.h"
#include "gui/edits/ZyComboEdit.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenuBar.h"
#include "gui/lists/ZyTabSet.h"
#include "gui/lists/ZyTreeControl.h"
#include "gui/values/ZyControlValue.h"
#include "gui/xml/ZyXmlLoader.h"
#include "io/ZyXMLItem.h"
#include "support/DoubledStyle.h"
#include "support/TestDesktop.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>

namespace
{
struct Described : TestDesktop
{
    explicit Described(const std::string& content)
    {
        ZyXmlLoader::Load(window, ParseQuoted("<window sizex='400' sizey='300'>" + content + "</window>"));
        Open();
    }

    template <typename T = ZyControl>
    T& Get(const char* name) const
    {
        return ZyFindControl<T>(window, name);
    }

    ZyRect GetPlace(const char* name) const { return Get(name).GetRectInParent(); }
};

std::string Box(const std::string& id, const std::string& attributes = {})
{
    return "<control id='" + id + "' minclientsizex='20' minclientsizey='10' " + attributes + "/>";
}
} // namespace

GUI_TEST(Description, GridFillsItsCellsAndLeavesSpannedOnesEmpty)
{
    const Described ui("<GRID Columns='3'>" + Box("a", "hspan='2'") + Box("b") + Box("c") + Box("d") + Box("e") +
                       "</GRID>");
    const ZyRect a = ui.GetPlace("a"), b = ui.GetPlace("b"), c = ui.GetPlace("c"), d = ui.GetPlace("d");
    EXPECT_EQ(b.y1, a.y1);
    EXPECT_EQ(b.x1, ui.GetPlace("e").x1);
    EXPECT_GT(c.y1, a.y2);
    EXPECT_EQ(std::pair(a.x1, a.x2), std::pair(c.x1, d.x2));
}

GUI_TEST(Description, GivesAnOpenWindowItsSize)
{
    TestDesktop ui;
    ui.Open();
    ZyXmlLoader::Load(
        ui.window,
        ParseQuoted("<window sizex='400' sizey='300'><top><splitter columns='2'><edit/><edit/></splitter></top>"
                    "<multilineedit clientlayout='1'/></window>"));
    ui.Settle();
    EXPECT_EQ(ui.window.GetSize(), (ZySize{400, 300}));
}

GUI_TEST(Description, AWindowOpensWithRoomForEachControl)
{
    for (const std::string content :
         {"<top><button id='a'/></top><bottom><button id='b'/></bottom>",
          "<left><tracker id='a'/></left><horizontal><button id='b' text='Beside'/></horizontal>",
          "<top><static id='a' text='A' layoutborderx='20'/><static id='b' text='B'/></top>",
          "<grid verticalfill='1'><panel id='a' minclientsizey='100'/><panel id='b'/></grid>",
          "<grid columns='3'><static id='a' text='A'/><static text='Hidden' visible='0'/>"
          "<button id='b' text='Beside'/></grid>"})
    {
        TestDesktop ui;
        ZyXmlLoader::Load(ui.window, ParseQuoted("<window>" + content + "</window>"));
        ui.Open();
        const ZyControl &a = ZyFindControl(ui.window, "a"), &b = ZyFindControl(ui.window, "b");
        const ZyRect first = a.GetRectInParent(), second = b.GetRectInParent();
        EXPECT_TRUE(second.x1 > first.x2 + 1 || second.y1 > first.y2 + 1) << content;
        for (const ZyControl* control : {&a, &b})
        {
            EXPECT_EQ(ZyMax(control->GetSize(), control->GetMinimalSize()), control->GetSize()) << content;
            EXPECT_EQ(control->GetVisibleRect(), control->GetBounds()) << content;
        }
    }
}

GUI_TEST(Description, FreeControlsHaveTheStylesSizeUnlessTheyNameOne)
{
    const Described ui("<edit id='a'/><edit id='b' posy='40' sizex='200'/><scrollbar id='c' posy='80' vertical='0'/>");
    const auto getUsual = [&](const char* name) { return ui.window.GetStyle().GetDefaultControlSize(ui.Get(name)); };
    EXPECT_EQ(ui.Get("a").GetSize().x, getUsual("a").x);
    EXPECT_EQ(ui.Get("b").GetSize(), (ZySize{200, ui.Get("a").GetSize().y}));
    EXPECT_EQ(ui.Get("c").GetSize(), getUsual("c"));
}

GUI_TEST(Description, ContentNeverHidesAValue)
{
    const std::string value = "type='int' max='9' value='3'/>";
    const Described ui("<knob id='one' icon='ok'><value " + value + "</knob><tracker id='two' stml='Hi'><value " +
                       value + "<maxvalue " + value + "</tracker>");
    const ZyContentData &one = ui.Get<ZyControlValue>("one").GetContent(),
                        &two = ui.Get<ZyControlValue>("two").GetContent();
    EXPECT_FALSE(one.HasImage() || two.HasSTML());
    EXPECT_EQ(one.GetText() + ", " + two.GetText(), "3, 3 .. 3");
}

GUI_TEST(Description, LayoutsTakeTheirRoomInOrderAndTheLastOneGetsEachControl)
{
    const Described ui("<top deflayoutborderx='5'>" + Box("a", "space='30' layoutborderx='9'") + Box("b") +
                       Box("rest", "clientlayout='1'") + Box("floats", "overlaycontrol='1' posx='50' posy='60'") +
                       "<right/>" + Box("c") + "</top>" + Box("free", "posx='7'") +
                       "<occupyborder x1='11' y1='12' x2='13'/>");
    const ZyRect a = ui.GetPlace("a"), b = ui.GetPlace("b"), c = ui.GetPlace("c"), rest = ui.GetPlace("rest");
    EXPECT_EQ(ui.Get("a").GetPlacement().border.x, 5);
    EXPECT_GT(b.x1, a.x2 + 30);
    EXPECT_GT(c.y1, a.y2);
    EXPECT_EQ(c.x2, b.x2 + 5);
    EXPECT_EQ(rest.x1, a.x1 - 5 + 11);
    EXPECT_EQ(std::pair(rest.y1, rest.y2), std::pair(c.y1 + 12, c.y2 - 12));
    EXPECT_LT(rest.x2, c.x1 - 13);
    EXPECT_EQ(ui.Get("floats").GetPosition(), (ZyPoint{50, 60}));
    EXPECT_EQ(ui.Get("free").GetPosition().x, 7);
}

GUI_TEST(Description, LengthsGrowWithTheStyle)
{
    const auto measure = [] {
        const Described ui("<grid columns='2' layoutspace='10'>" + Box("a") + Box("b") +
                           "</grid><top layoutspace='-4'>" + Box("c") + Box("d") +
                           "</top><tabset id='tabs'><items><item text='A' size='70'/></items>" +
                           "</tabset><listbox id='list' sizex='300' columnwidth='50' computecolumncount='1'/>");
        const int wide = ui.GetPlace("b").x1 - ui.GetPlace("a").x2, none = ui.GetPlace("d").x1 - ui.GetPlace("c").x2;
        const auto& list = ui.Get<ZyListBox>("list");
        return std::vector{wide, none, ui.Get<ZyTabSet>("tabs").GetTabRect(0).GetWidth(), list.GetColumnCount()};
    };
    const std::vector<int> usual = measure();
    const DoubledStyleScope doubled;
    EXPECT_THAT(measure(), testing::ElementsAre(usual[0] + 10, usual[1], usual[2] + 70, usual[3] / 2));
}

GUI_TEST(Description, CornerLayoutPlacesByTarget)
{
    std::string boxes;
    for (const std::string target : {"corner0", "top", "CORNER1", "left", "right", "corner2", "bottom", "corner3"})
        boxes += Box(target, "target='" + target + "'");
    const Described ui("<corner>" + boxes + "</corner>");
    const auto expectInLine = [&ui](ZyAxis axis, const char* first, const char* middle, const char* last) {
        EXPECT_LT(ZyEnd(ui.GetPlace(first), axis), ZyStart(ui.GetPlace(middle), axis)) << middle;
        EXPECT_LT(ZyEnd(ui.GetPlace(middle), axis), ZyStart(ui.GetPlace(last), axis)) << middle;
    };
    expectInLine(ZyAxis::X, "corner0", "top", "CORNER1");
    expectInLine(ZyAxis::X, "corner2", "bottom", "corner3");
    expectInLine(ZyAxis::X, "left", "top", "right");
    expectInLine(ZyAxis::Y, "corner0", "left", "corner2");
    expectInLine(ZyAxis::Y, "CORNER1", "right", "corner3");
    expectInLine(ZyAxis::Y, "top", "left", "bottom");
}

GUI_TEST(Description, ControlsReadTheirAttributesAndValues)
{
    const Described ui(R"(<vertical>
        <checkbox id='box' text='Solo' threestate='1' check='2' enabled='0'/>
        <comboedit id='combo' text='Lead'/>
        <scrollbar id='bar' vertical='0' mmin='-10' mmax='10' pagesize='2' position='-4'/>
        <zoomer id='zoom' vertical='0' mmax='8' position='2' pagesize='3'/>
        <colorselectbutton id='color' color='11223344'/>
        <tracker id='range'><value type='INT16' max='9' value='2'/><maxvalue type='int' max='9' value='7'/></tracker>
        <switcher id='font'><value type='StdFont' default='bold' value='LARGE1'/></switcher>
        <button id='no' modalvalue='no'/>
    </vertical>)");
    EXPECT_EQ(ui.Get<ZyCheckBox>("box").GetState(), ZyCheckBoxState::Grayed);
    EXPECT_FALSE(ui.Get("box").IsEnabled());
    EXPECT_EQ(ui.Get<ZyComboEdit>("combo").GetText(), "Lead");
    EXPECT_EQ(ui.Get<ZyScrollBar>("bar").GetScrollPosition(), -4);
    EXPECT_EQ(ui.Get<ZyZoomer>("zoom").GetViewStart(), 2);
    EXPECT_EQ(ui.Get<ZyZoomer>("zoom").GetViewSpan(), 3);
    EXPECT_EQ(ui.Get<ZyColorButton>("color").GetColor().ToHexString(), "11223344");
    EXPECT_EQ(ui.Get<ZyControlValue>("range").GetContent().GetText(), "2 .. 7");
    auto& font = ui.Get<ZyControlValue>("font");
    EXPECT_EQ(font.GetContent().GetText(), "large1");
    font.ResetToDefault();
    EXPECT_EQ(font.GetContent().GetText(), "bold");
    ui.Click(ui.Get("no"));
    EXPECT_EQ(ui.window.GetResult(), ZyModalValue::No);
}

GUI_TEST(Description, ListsTreesAndMenusGetTheirItems)
{
    const Described ui(R"(<vertical>
        <menubar id='bar'><item text='File'><item id='7'><ITEM id='-8'/></item></item><item text='Help'/></menubar>
        <tabset id='tabs'><items><item text='A'/><item text='B'/></items></tabset>
        <listbox id='list' selected='1'><item text='a'/><item text='b'/><item text='c'/></listbox>
        <treecontrol id='tree'><item><item text='a' selected='1'><item text='b' selected='1'/></item></item></treecontrol>
    </vertical>)");
    const auto& bar = ui.Get<ZyMenuBar>("bar");
    ASSERT_EQ(bar.GetEntryCount(), 2);
    EXPECT_EQ(bar.GetEntry(0).GetMenu()->GetItem(0).GetSubmenu()->GetItem(0).GetId(), -8);
    EXPECT_EQ(bar.GetEntry(1).GetMenu(), nullptr);
    EXPECT_EQ(ui.Get<ZyTabSet>("tabs").GetTabCount(), 2);
    EXPECT_EQ(ui.Get<ZyListBox>("list").GetCurrentIndex(), 1);
    EXPECT_EQ(ui.Get<ZyTreeControl>("tree").GetSelectedItem()->GetKey(), "b");
}

GUI_TEST(Description, AttributesDecideWhatKeysAndMouseDo)
{
    using Action = std::function<void(Described & ui, ZyControl & control)>;
    const Action type = [](Described& ui, ZyControl&) { ui.Type("x"); };
    const Action enter = [](Described& ui, ZyControl&) { ui.Key(ZyKeyEnter, 0, U'\r'); };
    const Action enterElsewhere = [&](Described& ui, ZyControl& control) {
        ui.Get("other").SetFocus();
        enter(ui, control);
    };
    const Action wheel = [](Described& ui, ZyControl& bar) { ui.Wheel(bar, -1); };
    const ZyPoint firstRow{10, 10}, secondRow{10, 40};
    const Action hover = [&](Described& ui, ZyControl& list) { ui.Move(list, secondRow); };
    const Action dragAndGoHome = [&](Described& ui, ZyControl& list) {
        ui.Drag(list, firstRow, secondRow);
        ui.Key(ZyKeyHome);
    };
    const Action zoomIn = [](Described&, ZyControl& zoomer) { dynamic_cast<ZyZoomer&>(zoomer).SetSpan(1); };
    const std::string rows = " itemheight='25' minvisiblerows='3'><item text='a'/><item text='b'/></listbox>";
    const struct
    {
        std::string element, attribute, rest;
        Action action;
        const char *stored, *without, *with;
    } cases[] = {
        {"edit text='ab' cursorpos='2'", "readonly='1'", "/>", type, "text", "abx", "ab"},
        {"edit text='ab' cursorpos='2'", "maxlength='2'", "/>", type, "text", "abx", "ab"},
        {"edit text='12' cursorpos='2'", "filter='int'", "/>", type, "text", "12x", "12"},
        {"edit text='ab'", "cursorpos='1'", "/>", type, "text", "xab", "axb"},
        {"edit", "multiline='1'", "/>", enter, "text", "", "\n"},
        {"checkbox check='1'", "threestate='1'", "/>", enter, "check", "0", "2"},
        {"button", "switchable='1'", "/>", enter, "switched", "", "1"},
        {"button switchable='1'", "default='1'", "/>", enterElsewhere, "switched", "0", "1"},
        {"scrollbar mmax='99'", "increase='7'", "/>", wheel, "pos", "1", "7"},
        {"zoomer mmax='9'", "minpagesize='4'", "/>", zoomIn, "pagesize", "1", "4"},
        {"listbox", "selectonmove='1'", rows, hover, "selected", "a", "b"},
        {"listbox", "itemmovable='1'", rows, dragAndGoHome, "selected", "a", "b"},
    };
    for (const auto& [element, attribute, rest, action, stored, without, with] : cases)
        for (const bool isSet : {false, true})
        {
            Described ui("<" + element + " id='it' clientlayout='1' " + (isSet ? attribute : "") + rest +
                         "<bottom><static id='other' tabstop='1'/></bottom>");
            ui.Get("it").SetFocus();
            action(ui, ui.Get("it"));
            ZyXMLItem state;
            ui.Get("it").StoreState(state);
            EXPECT_EQ(state.GetAttribute(stored).ToUTF8(), isSet ? with : without) << element << ' ' << attribute;
        }
}

GUI_TEST(Description, WindowIsCentredAndClosedByEscapeUnlessItSaysNo)
{
    for (const bool isUsual : {true, false})
    {
        TestDesktop ui;
        const std::string attributes = isUsual ? "" : "closeonescape='0' movetoscreencenter='0'";
        ZyXmlLoader::Load(ui.window, ParseQuoted("<window posx='31' posy='17' " + attributes + "><edit/></window>"));
        ui.Open();
        EXPECT_EQ(ui.window.GetPosition() != ZyPoint(31, 17), isUsual);
        ui.Key(ZyKeyEscape);
        EXPECT_EQ(ui.window.IsOpen(), !isUsual);
    }
}

GUI_TEST(Description, ControlsStoreTheirStateUnderFixedNames)
{
    const std::pair<std::string, const char*> cases[] = {
        {"button/>", ""},
        {"repeaterbutton switchable='1' switched='1'/>", "switched=1 "},
        {"checkbox threestate='1' check='2'/>", "check=2 "},
        {"comboedit text='a b'/>", "text=a b "},
        {"scrollbar mmin='-10' mmax='9' position='-4' pagesize='2'/>", "mmax=9 mmin=-10 pagesize=2 pos=-4 "},
        {"zoomer mmax='8.5' position='0.1234567890123' pagesize='3'/>",
         "mmax=8.5 mmin=0 pagesize=3 pos=0.123456789012 "},
        {"tabset><items><item text='A'/></items></tabset>", "selected=0 "},
        {"knob/>", ""},
        {"knob><value type='int16' id='n' min='-9' value='-3'/></knob>", "n=-3 "},
        {"colorselectbutton color='11223344'/>", "color=11223344 "},
        {"coloreditor color='A0B0C0D0'/>", "color=A0B0C0D0 "},
        {"vector2deditor value='0.6,0.8'/>", "x=0.6 y=0.8 "},
    };
    for (const auto& [element, expected] : cases)
    {
        const Described ui("<" + std::string(element).insert(element.find_first_of(" />"), " id='it'"));
        ZyXMLItem state;
        ui.Get("it").StoreState(state);
        EXPECT_EQ(ui.Get("it").StoreState(state), *expected != 0) << element;
        std::string written;
        for (const ZyAttribute& attribute : state.GetAttributes())
            written += attribute.name.ToUTF8() + "=" + attribute.value.ToUTF8() + " ";
        EXPECT_EQ(written, expected) << element;
    }
}

GUI_TEST(Description, StateFindsControlsWithoutAnId)
{
    const ZyXMLItem description = ParseQuoted("<window><panel><edit/><top><edit text='old'/></top></panel></window>");
    const TestDesktop ui;
    ZyWindow first, second;
    ZyXMLItem state;
    ZyXmlLoader::Load(first, description);
    ZyFindControl<ZyEdit>(first, "edit2").SetText("new");
    first.StoreState(state);
    ZyXmlLoader::Load(second, description);
    second.LoadState(state);
    EXPECT_EQ(ZyFindControl<ZyEdit>(second, "edit1").GetText(), "");
    EXPECT_EQ(ZyFindControl<ZyEdit>(second, "edit2").GetText(), "new");
}

GUI_TEST(Description, ControlThatReadsItsElementBuildsWhatStandsInside)
{
    ZyControl panel;
    panel.LoadFromXml(ParseQuoted("<panel><top><knob id='it'><value type='int' value='3'/></knob></top></panel>"));
    EXPECT_EQ(ZyFindControl<ZyControlValue>(panel, "it").GetContent().GetText(), "3");
}

GUI_TEST(Description, FaultIsNamedWithItsPlaceAndBuildsNothing)
{
    const std::pair<std::string, std::string> cases[] = {
        {"<top><buton/></top>", "window/top[2]/buton[1]: The element \"buton\" is unknown here."},
        {"<panel id='P'><edit/><edit sizex='12x'/></panel>",
         "window/panel[id=P]/edit[2]: sizex=\"12x\" is not a whole number from 0 to 10000."},
        {"<button default='yes'/>", "default=\"yes\" is not 0 or 1."},
        {"<panel captiontype='huge'/>", "is not one of \"none\" \"small\" \"normal\" \"large\"."},
        {"<panel plastic='1'/>", "plastic=\"1\" is not possible"},
        {"<panel captoin='P'/>", "window/panel[1]: The attribute \"captoin\" is unknown here."},
        {"<top><button>Done</button></top>", "window/top[2]/button[1]: \"Done\" belongs into an attribute."},
        {"<listbox><item>A</item></listbox>", "item[1]: \"A\" belongs"},
        {"<grid><edit space='3'/></grid>", "\"space\" is unknown here"},
        {"<top column='2'/>", "\"column\" is unknown here"},
        {"<listbox><item test='A'/></listbox>", "\"test\" is unknown here"},
        {"<knob><value type='int' mni='3'/></knob>", "\"mni\" is unknown here"},
        {"<panel><item/></panel>", "\"item\" is unknown here"},
        {"<listbox><top><item/></top></listbox>", "\"item\" is unknown here"},
        {"<listbox><item><button/></item></listbox>", "\"button\" is unknown here"},
        {"<menubar><item><item icon='cat'/></item></menubar>", "menubar[1]/item[1]/item[1]: icon=\"cat\""},
        {"<treecontrol><item/><item/></treecontrol>", "item[2]: Only one element \"item\" may stand here."},
        {"<comboedit><items><item/></items></comboedit>", "Could not find required attribute (text)."},
        {"<progressbar value='nan'/>", "value=\"nan\" is not a number."},
        {"<coloreditor color='12345'/>", "color=\"12345\""},
        {"<vector2deditor value='1'/>", "value=\"1\""},
        {"<signalgeneratoreditor type='Star'/>", "type=\"Star\" is not one of"},
        {"<grid rows='-1'/>", "rows=\"-1\""},
        {"<grid><edit hspan='2000000000'/></grid>", "hspan="},
        {"<corner><edit/></corner>", "Could not find required attribute (target)."},
        {"<top><corner/><edit target='middle'/></top>", "Invalid target for corner layout."},
        {"<occupyborder><edit/></occupyborder>", "add control to occupy-space layout"},
        {"<knob><value/></knob>", "knob[1]/value[1]: Could not find required attribute (type)."},
        {"<knob><value type='window'/></knob>", "type=\"window\" is not a type of value."},
        {"<knob><value type='int16' max='70000'/></knob>", "from -32768 to 32767."},
        {"<knob><value type='double' min='2' max='1'/></knob>", "max=\"1\" is not at least 2."},
        {"<knob><value type='int' format='{0'/></knob>", "knob[1]/value[1]: "},
        {"<knob><value type='int' id='a b'/></knob>", "id=\"a b\""},
        {"<knob><maxvalue type='stdfont' value='huge'/></knob>", "value=\"huge\""},
        {Repeat("<panel>", 64) + Repeat("</panel>", 64), "nested too deeply"},
        {Repeat("<top/>", 5000), "too many controls and layouts"},
        {"<grid columns='100' rows='400'/><splitter columns='256' rows='256'/>",
         "splitter[1]: The grids and splitters"},
    };
    const TestDesktop ui;
    for (const auto& [content, message] : cases)
    {
        ZyWindow window("old");
        const ZyXMLItem description = ParseQuoted("<window id='new'><top><button/></top>" + content + "</window>");
        EXPECT_THAT([&] { ZyXmlLoader::Load(window, description); },
                    testing::ThrowsMessage<ZyException>(testing::HasSubstr(message)));
        EXPECT_EQ(window.GetName(), "old");
        EXPECT_TRUE(window.GetChildren().empty()) << message;
        EXPECT_EQ(window.GetLastLayout(), nullptr) << message;
    }
    ZyWindow window;
    EXPECT_THROW(ZyXmlLoader::Load(window, ParseQuoted("<button/>")), ZyException);
}

GUI_TEST(Description, DeepestNestingIsMeasured)
{
    const Described ui(Repeat("<grid><panel>", 30) + "<top><static id='text' text='a b c'/></top>" +
                       Repeat("</panel></grid>", 30));
    EXPECT_TRUE(ui.Get("text").IsShowing());
}

GUI_TEST(Description, TreeWithoutWidthIsPainted)
{
    Described ui("<treecontrol id='tree' overlaycontrol='1' sizex='1' sizey='50'><item text='a'/></treecontrol>");
    ASSERT_TRUE(ui.Get("tree").GetClientRect().IsEmpty());
    ASSERT_TRUE(ui.Get("tree").IsShowing());
    ui.window.CaptureImage();
}
