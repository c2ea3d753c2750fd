#include "richtext/ZySTML.h"

#include "drawing/ZyDrawer.h"
#include "drawing/ZyTextLayouter.h"

// Shows the markup as plain text until the parser lands.
struct ZySTML::Insides
{
    ZyString text;
};

ZySTML::ZySTML(bool) : m_insides(std::make_unique<Insides>()) {}
ZySTML::ZySTML(ZySTML&&) noexcept = default;
ZySTML& ZySTML::operator=(ZySTML&&) noexcept = default;
ZySTML::~ZySTML() = default;
void ZySTML::SetText(const ZyString& markup) { m_insides->text = markup; }
void ZySTML::SetImage(std::uint32_t, ZyImageSource) {}
bool ZySTML::CanWrap() const { return false; }
ZySize ZySTML::ComputeLeastSize(const ZyDrawStyle& style, ZyStdFont font) const
{
    return ZyTextLayouter::MeasureText(style.GetStdFont(font), m_insides->text);
}
ZySize ZySTML::Measure(const ZyDrawStyle& style, int, ZyStdFont font) const { return ComputeLeastSize(style, font); }
int ZySTML::ComputeMinimalWidth(const ZyDrawStyle& style, int, ZyStdFont font) const
{
    return ComputeLeastSize(style, font).x;
}
void ZySTML::Draw(ZyDrawer& drawer, const ZyRect& rect, ZyStdFont font, ZyColor, bool) const
{
    drawer.AlignedTextOut(drawer.GetStdFont(font), rect, m_insides->text, 0, drawer.GetStdColor(ZyStdColor::Text),
                          ZyColorOp::Alphablend);
}
