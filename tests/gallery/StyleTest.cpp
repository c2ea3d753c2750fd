// The style together with the controls of all rooms.

#include "gallery/Pages.h"
#include "gallery/Scene.h"
#include "gui/lists/ZyListBox.h"
#include "gui/style/StyleDraft.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/xml/ZyXmlLoader.h"
#include "io/ZyStdFileStream.h"
#include "support/Snapshot.h"
#include "support/TemporarySettings.h"
#include "support/TestData.h"
#include "support/TestDesktop.h"

namespace
{
// Counts pixels whose three colour differences add up to less than 12; alpha plays no part. For
// FFFF00, a pixel of 252, 252, 3 is 9 away and counts, while 250, 250, 4 is 14 away and doesn't.
int CountPixels(const ZyBitmap& picture, std::uint32_t rgb)
{
    const auto isNear = [wanted = ZyColor::FromRGB(rgb)](ZyColor pixel) {
        return abs(pixel.red - wanted.red) + abs(pixel.green - wanted.green) + abs(pixel.blue - wanted.blue) < 12;
    };
    // Treats the rows as one unbroken block that begins at row 0, as GetPixels does too.
    const ZyColor* pixels = picture.GetRow(0);
    return static_cast<int>(std::count_if(pixels, pixels + picture.GetWidth() * picture.GetHeight(), isNear));
}

std::vector<ZyColor> GetPixels(ZyWindow& window)
{
    const ZyBitmap picture = window.CaptureImage();
    return {picture.GetRow(0), picture.GetRow(0) + picture.GetWidth() * picture.GetHeight()};
}

/// Of a window with the described controls at its top left.
std::vector<ZyColor> Paint(const std::string& controls, StyleDraft& draft)
{
    // Each picture gets its own style and desktop, so nothing carries over from the one before.
    // The style is declared first and therefore outlives the window that points to it.
    ZyTexturedStyle style(draft.Write());
    TestDesktop ui;
    ui.window.SetStyle(&style);
    ZyXmlLoader::Load(ui.window, ParseQuoted("<window caption='Title' minclientsizex='300' minclientsizey='200'>"
                                             "<top>" +
                                             controls + "</top></window>"));
    ui.Open();
    return GetPixels(ui.window);
}

/// Each "name=value" among the words.
std::vector<std::pair<ZyString, ZyString>> SplitAttributes(const ZyString& words)
{
    // "buttony=50 height=20" gives the pairs buttony, 50 and height, 20. A value can hold neither
    // a space nor an equals sign, since both separate. A name may come twice, as in "check=1
    // check=2", to try two values.
    std::vector<std::pair<ZyString, ZyString>> attributes;
    for (const ZyString& word : words.SplitByChar(u' '))
        attributes.emplace_back(word.SplitByChar(u'=').at(0), word.SplitByChar(u'=').at(1));
    return attributes;
}

// Each sample has the parts that its attributes act on. Two statics make the space between them
// visible, nested items give the tree a line to draw, and the switched button looks pressed
// without a mouse, which Paint doesn't use.
constexpr char
    button[] = "<button text='Text' icon='ok'/>",
    pressed[] = "<button text='Text' switchable='1' switched='1'/>",
    text[] = "<static text='Text'/><static text='More'/>", disabled[] = "<button text='Text' icon='ok' enabled='0'/>",
    panel[] = "<panel caption='Panel' collapsable='1'><top><button text='A wide button in a panel'/></top></panel>",
    tracker[] = "<tracker><value type='percents' value='0.3'/></tracker>",
    knob[] = "<knob><value type='percents' value='0.3'/></knob>",
    scrollBar[] = "<scrollbar vertical='0' mmax='9' pagesize='3'/>",
    list[] = "<listbox itemchecks='1'><item text='A' check='1'/><item text='B'/></listbox>",
    tree[] = "<treecontrol itemchecks='1'><item text='A'><item text='B'/></item></treecontrol>",
    tabs[] = "<tabset><items><item text='A'/><item text='B'/></items></tabset>",
    menuBar[] = "<menubar><item text='A'/><item text='B'/></menubar>",
    splitter[] = "<splitter columns='2' rows='2'><button text='A'/><button text='B'/><button text='C'/></splitter>";

// Derived by hand instead of with SCENES_OF_PAGE, which would also register the desktop in memory.
// These scenes run only with "Xvfb", where the display itself decides which window gets a click.
struct ShapeScene : Scene
{
    ShapeScene() : Scene("Windows") {}

    /// Opens a window whose top left corner lies on the button "Two".
    void Cover(ZyWindow& cover) const
    {
        // Both covers of the test have the same name, so a stored state of the first could
        // otherwise reach the second.
        cover.SetSavesState(false);
        cover.SetCaptionType(ZyCaptionType::None);
        cover.SetMinimalClientSize({200, 200});
        cover.MoveToFitScreen(Get("Two").ToScreen({5, 5}));
        cover.ShowModeless(nullptr);
    }
};
INSTANTIATE_TEST_SUITE_P(On, ShapeScene, testing::Values("Xvfb"), [](const auto& test) { return test.param; });
} // namespace

// The style is replaced while the window is open, and the window isn't given its style again.
// Finding no yellow beforehand shows that the yellow counted later comes from the loaded file.
GUI_TEST(Style, OfAnotherMakerChangesTheOpenGallery)
{
    const TemporaryFolder folder;
    const std::string path = folder.GetPath() / "Loud.zyrf";
    ASSERT_TRUE(MakeForeignStyle(path));

    ZyTexturedStyle style;
    TestDesktop ui;
    ui.window.SetStyle(&style);
    ui.window.SetCaption("Gallery");
    GetGalleryPage("Windows").fill(ui.window, [](const ZyString&) {});
    ui.Open();
    EXPECT_EQ(CountPixels(ui.window.CaptureImage(), 0xFFFF00), 0);

    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    style.LoadResources(file);
    const ZyBitmap picture = ui.window.CaptureImage();
    EXPECT_GT(CountPixels(picture, 0xFFFF00), 1000) << "the window";
    EXPECT_GT(CountPixels(picture, 0x0000FF), 1000) << "captions";
    EXPECT_GT(CountPixels(picture, 0xC80000), 1000) << "buttons";
}

// Two heights are checked: the one the style provides and one set on the list itself. The setter
// takes the height before scaling and the getter returns it scaled, so 15 becomes 30 at a factor
// of 2.
GUI_TEST(Style, AtTwiceTheSizeHasRowsTwiceAsHigh)
{
    ZyTexturedStyle style;
    TestDesktop ui;
    ui.window.SetStyle(&style);
    auto& list = ui.Show<ZyListBox>();
    const int usual = list.GetItemHeight();
    style.SetSettings({style.GetSettings().mainColors, {2, 2}});
    EXPECT_EQ(list.GetItemHeight(), 2 * usual);
    list.SetItemHeight(15);
    EXPECT_EQ(list.GetItemHeight(), 30);
}

// Goes to twice the size and back, then compares the picture with the one taken before. The main
// colours stay the same throughout, so only the size can leave a trace. Each page starts with a
// new style and desktop.
GUI_TEST(Style, LeavesNoTraceOfALargeSizeThatWasTried)
{
    const TemporarySettings settings;
    // Splitters keep what their parts needed, free controls their size, and one page shows a live level.
    const std::set<std::string> changed{"Scrolling", "Files", "Form", "States", "Windows"};
    for (const ZyGalleryPage& page : GetGalleryPages())
    {
        if (changed.contains(page.name))
            continue;
        ZyTexturedStyle style;
        TestDesktop ui;
        ui.window.SetStyle(&style);
        ui.window.SetSize({800, 450});
        page.fill(ui.window, [](const ZyString&) {});
        ui.Open();
        const Snapshot before(ui.window);
        // A copy, because the style's own settings change with the next line and are needed again
        // afterwards.
        const ZyStyleSettings usual = style.GetSettings();
        style.SetSettings({usual.mainColors, {2, 2}});
        style.SetSettings(usual);
        // The window may have grown to hold its larger contents, and going back to the usual
        // settings need not shrink it. Pictures of different sizes could not be equal.
        ui.window.SetSize(before.GetSize());
        EXPECT_TRUE(Snapshot(ui.window) == before) << page.name;
    }
}

// Sets one attribute at a time in an otherwise unchanged style and expects the picture to differ
// from the usual one. This shows that the attribute has an effect, not that the effect looks
// right. A new case needs a value other than the default and a control on which it can be seen.
GUI_TEST(Style, ShowsEachAttributeOfItsDefinition)
{
    const struct
    {
        // The element is a path from the root of the style definition, with an empty path for the
        // root itself. The attributes are tried one after another, never together.
        const char *controls, *element, *attributes;
    } cases[] = {
        {button, "",
         "maincolor0=FF0000 maincolor1=FF0000 maincolor3=FF0000 ResizeX=2 ResizeY=2 inverticons=1 "
         "xspaceinzycontent=20 yborderinzycontent=20 alphaenabled=50 "
         "windowbordersizex=20 windowbordersizey=20"},
        {"<static bitmap='yes'/>", "", "invertbitmaps=1"},
        {disabled, "", "alphadisabled=250"},
        {text, "", "deflayoutspace=20 xborderinzycontent=20"},
        {list, "", "maincolor2=FF0000 defaultlistboxitemheight=40 listboxitemcheckboxsize=8"},
        {tree, "", "defaulttreeitemheight=40 treeitemcheckboxsize=8"},
        {tabs, "", "tabsetleftsize=30 tabsetrightsize=30 tabsetoverlapsize=5"},
        {menuBar, "", "menubarleftsize=30 menubarrightsize=30 menubaroverlapsize=5"},
        {"<checkbox text='Text'/>", "", "checkboxiconsize=40"},
        {splitter, "", "hsplittersize=20 vsplittersize=20"},
        {button, "defaultcontrolsizes", "buttony=50"},
        {button, "minimalcontrolsizes", "buttony=50"},
        {text, "fonts/normal", "height=20 width=20 bold=1 italic=1 spacebetweenchars=3 id=Inter-Italic.otf"},
        {text, "colors", "text=FF0000"},
        {"<vector2deditor/>", "colors", "shape=FF0000"},
        {disabled, "colors", "disabledalpha=1"},
        {button, "colors", "focusedalpha=0.2"},
        {pressed, "colors", "clickedalpha=0.2"},
        {text, "contentrendering/static", "invert=1 textshadowalpha=255"},
        {panel, "panel/normalcaption",
         "captiontextcolor=FF0000 captiontextop=Invert captionfont=large2 captionheight=40 topborder=20 "
         "captionimageheight=15 contenttopborder=9 contentbottomborder=9 contentleftborder=20 contentrightborder=20 "
         "captiontextoffset=3 backgroundundercaption=1 centertext=1 normalalpha=50"},
        {panel, "panel/image", "borderx=20 bordery=20 contentoffsetx=5 contentoffsety=5"},
        {text, "window/image/normal",
         "color=FF0000 rectanglecolor=FF0000 cornersize=20 op=Invert Gradient=60 "
         "rectangleborderx=9 rectanglebordery=9 changecolortomain1=255 "
         "changecolortomain2=255 changecolortomain3=255 colorizewithsaturation=0"},
        {panel, "panel/normalcaption/normal", "alpha=50 minw=999 minh=999 hcorner=1"},
        {"<button minclientsizey='60'/>", "button/image", "vcorner=0"},
        {panel, "panel/normalcaption/normal/image",
         "id=iconok changecontrast=2 changebrightness=0.5 changesaturation=200"},
        {pressed, "button", "contentmovex=3 contentmovey=3"},
        {pressed, "button/image", "Clickedalpha=50"},
        {button, "button/image", "Focusedalpha=50"},
        {disabled, "button/image", "Disabledalpha=255"},
        {tracker, "tracker", "selectoroverlay=0 bordersize=20 enablevaluebutton=0"},
        {tracker, "tracker/valuebutton", "minimalsizebycorners=0"},
        {knob, "knob", "baseangle=2 selectorratio=0.1"},
        {scrollBar, "hscrollbar", "arrowsize=40"},
        {list, "controlcheckbox", "iconon=iconok iconoff=iconok alpha=50"},
        {tree, "treecontrol", "linecolor=FF0000 fillcolor=FF0000 parentcrossoffset=0"},
    };
    StyleDraft usual;
    for (const auto& [controls, path, attributes] : cases)
    {
        const auto before = Paint(controls, usual);
        for (const auto& [name, value] : SplitAttributes(attributes))
        {
            // A new draft for each attribute, or the earlier changes would stay in it and an
            // attribute without effect would still seem to have one.
            StyleDraft draft;
            ZyXMLItem* element = &draft.root;
            // "fonts/normal" leads from the root to fonts and on to normal. An empty step stays
            // where it is, so the empty path ends at the root.
            for (const ZyString& step : ZyString(path).SplitByChar(u'/'))
                element = step.IsEmpty() ? element : &element->GetRequiredSubItem(step);
            element->SetAttribute(name, value);
            EXPECT_TRUE(Paint(controls, draft) != before) << path << ' ' << name.ToUTF8();
        }
    }
}

GUI_TEST(Style, ShowsEachVisibleAttributeOfADescription)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<button text='Text' @/><button text='Next'/>",
         "visible=0 enabled=0 tabstop=0 controltype=edit font=large2 minclientsizex=250 minclientsizey=60 icon=ok "
         "bitmap=yes stml=Other bordery=20 showbackground=0 layoutborderx=9 layoutbordery=9 layoutratiox=10 space=20 "
         "clientlayout=1 overlaycontrol=1"},
        {"<multilinestatic text='Text' icon='ok' @/>",
         "alignment=right,bottom borderx=20 spacebetweentextandbitmap=20"},
        {"<control><button text='Text' @/></control>", "posx=9 posy=3 sizex=99 sizey=40"},
        {"<panel caption='Title' @/>", "captiontype=large collapsable=1 help=Help"},
        {"<panel caption='Title' collapsable='1' minclientsizey='50' @/>", "collapsed=1"},
        {"<button switchable='1' @/>", "switched=1"},
        {"<checkbox threestate='1' @/>", "check=1 check=2"},
        {"<edit text='Text' @/>", "centertext=1 showchar=*"},
        {"<progressbar value='0.5' @/>", "mmin=0.4 mmax=7"},
        {"<scrollbar vertical='0' mmax='99' @/>", "mmin=-99 pagesize=50 position=30"},
        {"<splitter minclientsizey='90' @/>", "columns=2 rows=2"},
        {"<tabset @><items><item text='A'/></items></tabset>", "fitallbuttons=1"},
        {"<tabset><items><item text='A' @/></items></tabset>", "size=99"},
        {"<listbox @><item text='A'/><item text='B'/></listbox>",
         "itemchecks=1 itemheight=40 columncount=2 computecolumncount=1 minvisiblerows=6 selected=1"},
        {"<listbox itemchecks='1'><item text='A' @/></listbox>", "check=1 hascheckbox=0 enabled=0"},
        {"<treecontrol @><item text='A'><item text='B'/></item></treecontrol>",
         "showroot=0 itemchecks=1 itemheight=40"},
        {"<treecontrol><item text='A' @><item text='B'/></item></treecontrol>", "open=0 icon=ok"},
        {"<tracker><value type='int' max='9' value='3' @/></tracker>", "min=2 format={0}x"},
        {"<colorselectbutton @/>", "color=FF0000"},
        {"<vector2deditor minclientsizey='90' @/>", "value=0.3,0.7"},
        {"<panel><grid @><button text='A'/><button text='B'/></grid></panel>",
         "columns=2 layoutspace=9 deflayoutborderx=9 deflayoutbordery=9"},
        {"<panel><occupyborder @/><top><button text='A'/></top></panel>", "x1=9 y1=9 x2=9 y2=9"},
    };
    // One draft serves all cases, since only the descriptions change here.
    StyleDraft style;
    for (const auto& [controls, attributes] : cases)
    {
        const auto paintWith = [&, text = std::string(controls)](const ZyString& attribute) {
            // Works on a copy, so the @ is still there for the next attribute. Only the first @ is
            // replaced, and a description without one makes replace throw std::out_of_range.
            return Paint(std::string(text).replace(text.find('@'), 1, attribute.ToUTF8()), style);
        };
        const auto before = paintWith("");
        for (const auto& [name, value] : SplitAttributes(attributes))
            EXPECT_TRUE(paintWith(name + "='" + value + "'") != before) << controls << ' ' << name.ToUTF8();
    }
}

// Lays a cover over the button "Two", takes away the cover's top left corner in two ways, and
// clicks there. Only the button's line in the log proves that the click went through; if the cover
// caught it, Expect would fail after its timeout.
TEST_P(ShapeScene, ClicksPassWhereStyleOrPictureLeaveNoWindow)
{
    // The cover keeps a plain pointer to this style, so the style has to live longer. Each cover
    // is destroyed at the end of its round, and the style only after both, in all cases on the GUI
    // thread.
    std::unique_ptr<ZyTexturedStyle> round;
    std::unique_ptr<ZyWindow> cover;
    const auto clickThroughCover = [&](const std::function<void()>& shape) {
        ZyGuiThread::Call([&] {
            cover = std::make_unique<ZyWindow>("Cover");
            Cover(*cover);
        });
        WaitForWindow("Cover");
        // The shape changes only once the cover is open and active, so this also tests that a
        // window already showing takes on a new shape. The display must know that shape before the
        // click.
        ZyGuiThread::Call(shape);
        m_hands->Settle();
        const ZyRect place = GetPlace("Cover");
        // The cover begins 5 inside the button in both directions, so a point 3 further in lies at
        // 8, 8 of the button, provided that fitting the cover to the screen didn't move it.
        Click({place.x1 + 3, place.y1 + 3});
        Expect("Two clicked");
        ZyGuiThread::Call([&] { cover.reset(); });
    };
    clickThroughCover([&] {
        StyleDraft draft;
        // With corners of 60, a point 3 away from both edges lies well outside the rounded
        // outline.
        draft.root.GetRequiredSubItem("window").GetRequiredSubItem("image").SetAttribute("cornersize", "60");
        round = std::make_unique<ZyTexturedStyle>(draft.Write());
        cover->SetStyle(round.get());
    });
    clickThroughCover([&] {
        ZyBitmap face({200, 200});
        // Fills rows 20 to 199, which are 180 rows of 200 pixels, and leaves the top 20 as the
        // bitmap was created. The click at a height of 3 falls into that unfilled strip.
        std::fill_n(face.GetRow(20), 200 * 180, ZyColor::FromRGB(0xFF0000));
        cover->SetBackgroundPicture(face);
    });
    ZyGuiThread::Call([&] { round.reset(); });
}
