// Every tag of the markup, at three widths.

#include "drawing/ZyBitmap.h"
#include "gallery/Pages.h"
#include "gui/base/ZyControlContent.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "richtext/ZyFormatMarkup.h"
#include "richtext/ZySTML.h"

namespace
{
// The pieces join with nothing between them, so a space at a break has to stand inside the quotes.
// The tag sets come first because the text below uses their names as tags. The {0} is filled in by
// MakeContent, which also supplies the picture for number=0.
constexpr char markup[] =
    "<tagset name=name><b><cred></tagset><tagset name=control><cgreen></tagset>"
    "<tagset name=heading><left><l2></tagset>"
    "<heading>Rich text</heading>"
    "<justify><name>Resolution</name> defines the size of the transform. This paragraph is justified, and its "
    "<b>bold</b>, <i>italic</i> and <s>small</s> words share a baseline with <l1>one</l1>, <l2>two</l2>, "
    "<l3>three</l3> and <l4>four <normal>sizes</normal></l4>."
    "<left><cred>Red</cred>, <cgreen>green <cd>plain</cd></cgreen>, <cblue>blue</cblue>, <clight>light</clight>, "
    "<alpha value=110>faint</alpha>, <ci>inverse text</ci>.&#10;The track <b>{0}</b> keeps its name."
    "<center>Centred <img icon=ok> with <img number=0> pictures<right>On the right <img bitmap=notice valign=top>"
    "<left invert=1>An inverted paragraph<p fill=C8C2B6><cdark>Dark on a fill</cdark>"
    "<p singleline=1 fillalpha=20>A single line never wraps, however narrow its room may be."
    "<hline>"
    "<li size=1><control>Click</control> a graph to bring it to the front of all others.</li>"
    "<li>A list<li size=3>in a list</li></li>"
    "<tr border=1 borderalpha=60 padding=2 cellspaces=2>"
    "<td width=MaxStdIconSizeX valign=center fillalpha=30><img icon=play></td>"
    "<td>A table in a table:"
    "<tr cellspaces=2><td border=1 borderalpha=40>left</td><td invert=1><center>right</td></tr></td>"
    "<td autosize=1 valign=bottom fill=1A3848>end</td></tr>"
    "<tr height=20><td width=30% valign=center><rectangle width=100% height=14 color=20BCB2 bordercolor=E9E6E1></td>"
    "<td valign=center>"
    "<indicator width=100% height=14 min=-1 max=1 value=0.6 color=57BAF0 bordercolor=CAC6BF></td></tr>"
    "<hline size=2 color=highlight hspace=0 width=50% align=center>";

// Three upright stripes of 8 pixels each: x from 0 to 7 takes the first colour, 8 to 15 the second
// and 16 to 23 the third.
std::shared_ptr<const ZyBitmap> MakeSwatch()
{
    auto swatch = std::make_shared<ZyBitmap>(ZySize{24, 9});
    for (int y = 0; y < swatch->GetHeight(); ++y)
        for (int x = 0; x < swatch->GetWidth(); ++x)
            swatch->GetRow(y)[x] = ZyColor::FromRGB(x < 8 ? 0xCF58A5 : x < 16 ? 0x5B7DF0 : 0xF2BA2C);
    return swatch;
}

ZyContentData MakeContent()
{
    ZySTML document;
    // The name has angle brackets and an ampersand on purpose: they have to show up as text and
    // not be taken for markup.
    document.SetText(ZyFormatMarkup(markup, "<Bass & Drums>"));
    // The number matches img number=0 in the markup.
    document.SetImage(0, MakeSwatch());
    return ZyContentData().SetSTML(std::move(document));
}

/// Wraps at whatever width it gets, down to the one that it was given.
class ZyColumn final : public ZyControlContent
{
public:
    // Each column builds its own content. The width also becomes the horizontal ratio, so the
    // columns weigh 160 to 260 to 400 against each other when the row shares out its room.
    explicit ZyColumn(int width) : ZyControlContent({}, MakeContent()), m_width(width)
    {
        SetControlType(ZyControlType::Panel);
        GetPlacement().ratio.x = width;
    }
    ZySize ComputeMinimalSize() override
    {
        // The width is scaled first and the height computed from the result, because the height of
        // wrapped text depends on the width it really gets.
        const int width = GetDrawStyle().ScaleX(m_width);
        return {width, ComputePlasticSize(ZyAxis::X, width)};
    }

private:
    // Unscaled; ComputeMinimalSize scales it anew on each call, so a change of scale needs no
    // update here.
    int m_width;
};
} // namespace

void FillRichTextPage(ZyControl& page, const ZyGalleryLog&)
{
    auto& row = page.AddLayout<ZyLayoutClient>(ZyAxis::X);
    // The three widths make the same text break differently side by side, and the columns need 820
    // in all before scaling.
    for (const int width : {160, 260, 400})
        row.AddControl(page.AddChild<ZyColumn>(width));
}
