#include "richtext/ZySTMLItem.h"

#include "drawing/ZyContrastColor.h"
#include "io/ZyXMLItem.h"
#include "raster/ZyHsv.h"

namespace
{
int ParseNumber(const ZyString& text)
{
    constexpr std::int64_t largest = 32767;
    return static_cast<int>(std::clamp(text.ParseInteger(), -largest, largest));
}

void ReadHexByte(const ZyXMLItem& tag, const ZyString& name, std::uint8_t& value)
{
    if (const ZyString* text = tag.FindAttribute(name))
        value = static_cast<std::uint8_t>(text->ParseInteger(16));
}

void DrawFrame(ZyDrawer& drawer, const ZyRect& rect, int thickness, ZyColor color)
{
    const ZyRect inside = ZyShrink(rect, thickness);
    if (inside.IsEmpty())
        return drawer.FillRectangle(rect, color, ZyColorOp::Alphablend);
    for (const ZyRect& side :
         {ZyRect{rect.x1, rect.y1, rect.x2, inside.y1 - 1}, ZyRect{rect.x1, inside.y2 + 1, rect.x2, rect.y2},
          ZyRect{rect.x1, inside.y1, inside.x1 - 1, inside.y2}, ZyRect{inside.x2 + 1, inside.y1, rect.x2, inside.y2}})
        drawer.FillRectangle(side, color, ZyColorOp::Alphablend);
}
} // namespace

int ZySTMLReadNumber(const ZyXMLItem& tag, const ZyString& name, int otherwise)
{
    const ZyString* text = tag.FindAttribute(name);
    return text ? ParseNumber(*text) : otherwise;
}

void ZySTMLFillRaised(ZyDrawer& drawer, const ZyRect& rect, ZyColor color) { ZyFillRaised(drawer, rect, color, 16); }

ZySTMLSizeSpec ZySTMLSizeSpec::Parse(const ZyString& text)
{
    if (!text.IsEmpty() && (text[0] < '0' || text[0] > '9'))
        return {Mode::Metric, 0, zyStyleMetricNames.Parse<ZyStyleMetric>(text)};
    return {text.Find(u"%") ? Mode::Percent : Mode::Pixels, ParseNumber(text)};
}

void ZySTMLSizeSpec::Load(const ZyXMLItem& tag, const ZyString& name)
{
    if (const ZyString* text = tag.FindAttribute(name))
        *this = Parse(*text);
}

int ZySTMLSizeSpec::GetFixedWidth(const ZyDrawStyle& style) const
{
    return IsPercent() ? 0 : mode == Mode::Metric ? style.GetMetric(metric) : style.ScaleX(value);
}

int ZySTMLSizeSpec::GetFixedHeight(const ZyDrawStyle& style) const
{
    return IsPercent() ? 0 : mode == Mode::Metric ? style.GetMetric(metric) : style.ScaleY(value);
}

int ZySTMLSizeSpec::GetShare(int room, int fixedLength) const
{
    return IsPercent() ? ZySTMLBounded(static_cast<std::int64_t>(value) * room / 100) : std::min(room, fixedLength);
}

void ZySTMLBackground::LoadFill(const ZyXMLItem& tag)
{
    isInverting = ZySTMLReadNumber(tag, "invert", 0) != 0;
    ReadHexByte(tag, "fillalpha", fillAlpha);
    if (const ZyString* text = tag.FindAttribute("fill"))
        fillColor = ZyColor::ParseHex(*text);
}

void ZySTMLBackground::LoadBorder(const ZyXMLItem& tag)
{
    border = ZySTMLReadNumber(tag, "border", 0);
    ReadHexByte(tag, "borderalpha", borderAlpha);
}

bool ZySTMLBackground::Draw(ZyDrawer& drawer, const ZyRect& rect, bool isInverted) const
{
    const auto getTextColor = [&](std::uint8_t opacity) {
        const ZyColor color = drawer.GetStdColor(ZyStdColor::Text).Faded(opacity);
        return isInverted ? color.Inverted() : color;
    };
    if (isInverting)
    {
        ZySTMLFillRaised(drawer, rect, getTextColor(255));
        return !isInverted;
    }
    if (border > 0)
        DrawFrame(drawer, rect, border, getTextColor(borderAlpha));
    const ZyRect inside = ZyShrink(rect, std::max(border, 0));
    if (fillAlpha != 0)
        ZySTMLFillRaised(drawer, inside, getTextColor(fillAlpha));
    else if (fillColor.alpha != 0)
    {
        ZySTMLFillRaised(drawer, inside, isInverted ? ZyInvertBrightness(fillColor) : fillColor);
        return false;
    }
    return isInverted;
}
