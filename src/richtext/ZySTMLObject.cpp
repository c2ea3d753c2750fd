#include "richtext/ZySTMLObject.h"

#include "core/text/ZyEnumNames.h"
#include "drawing/ZyBitmap.h"
#include "io/ZyXMLItem.h"

#include <cmath>

namespace
{
constexpr ZyColorOp blend = ZyColorOp::Alphablend;

template <typename Enum>
void Read(const ZyXMLItem& tag, const ZyString& name, const ZyEnumNames& names, Enum& value)
{
    if (const ZyString* text = tag.FindAttribute(name))
        value = names.Parse<Enum>(*text);
}

void Read(const ZyXMLItem& tag, const ZyString& name, ZyColor& color)
{
    if (const ZyString* text = tag.FindAttribute(name))
        color = ZyColor::ParseHex(*text);
}

void Read(const ZyXMLItem& tag, const ZyString& name, double& value)
{
    if (const ZyString* text = tag.FindAttribute(name))
        value = text->ToDouble();
}

/// The first four characters as a number, the first in the lowest byte.
std::uint32_t PackCharacters(const ZyString& text)
{
    std::uint32_t number = 0;
    for (std::size_t i = 0; i < std::min<std::size_t>(text.GetLength(), 4); ++i)
        number |= static_cast<std::uint32_t>(text[i] & 0xFF) << (8 * i);
    return number;
}

int GetStart(int first, int last, int length, ZySTMLPlace place)
{
    if (length > last - first || place == ZySTMLPlace::Start)
        return first;
    return place == ZySTMLPlace::End ? last - length + 1 : (first - length + last) / 2;
}
} // namespace

void ZySTMLObject::LoadAttributes(const ZyXMLItem& tag)
{
    m_width.Load(tag, "width");
    m_height.Load(tag, "height");
    Read(tag, "align", zyHorizontalObjectLayoutNames, m_horizontalPlace);
    Read(tag, "valign", zyVerticalObjectLayoutNames, m_verticalPlace);
}

ZySize ZySTMLObject::ComputeLeastSize(const ZySTMLContext& context)
{
    m_fixedSize = {m_width.GetFixedWidth(context.style), m_height.GetFixedHeight(context.style)};
    return GetObjectSize(context);
}

int ZySTMLObject::ComputeLayoutSize(ZySize) { return std::max(m_fixedSize.y, GetLeastSize().y); }

void ZySTMLObject::Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const
{
    const int width = std::max(m_width.GetShare(rect.GetWidth(), m_fixedSize.x), GetLeastSize().x);
    const int height = std::max(m_height.GetShare(rect.GetHeight(), m_fixedSize.y), GetLeastSize().y);
    const ZyRect place = ZyRect::FromSize(GetStart(rect.x1, rect.x2, width, m_horizontalPlace),
                                          GetStart(rect.y1, rect.y2, height, m_verticalPlace), width, height);
    if (const ZyRect shown = ZyIntersect(place, rect); !shown.IsEmpty())
        DrawObject(canvas, shown, isInverted);
}

void ZySTMLImage::LoadAttributes(const ZyXMLItem& tag)
{
    ZySTMLObject::LoadAttributes(tag);
    if (const ZyString* number = tag.FindAttribute("number"))
        m_number = static_cast<std::uint32_t>(number->ParseInteger());
    else if (const ZyString* id = tag.FindAttribute("id"))
        m_number = PackCharacters(*id);
    else if (const ZyString* icon = tag.FindAttribute("icon"))
        m_image = zyStdIconNames.Parse<ZyStdIcon>(*icon);
    else if (const ZyString* bitmap = tag.FindAttribute("bitmap"))
        m_image = zyStdBitmapNames.Parse<ZyStdBitmap>(*bitmap);
}

const ZyBitmap& ZySTMLImage::GetBitmap(const ZySTMLContext& context) const
{
    const auto numbered = m_number ? context.images.find(*m_number) : context.images.end();
    return (numbered != context.images.end() ? numbered->second : m_image).Get(context.style);
}

ZySize ZySTMLImage::GetObjectSize(const ZySTMLContext& context) const { return GetBitmap(context).GetSize(); }

void ZySTMLImage::DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool) const
{
    if (const ZyBitmap& bitmap = GetBitmap(canvas); !bitmap.IsEmpty())
        canvas.drawer.StretchBlt(rect, bitmap, bitmap.GetBounds(), canvas.drawer.GetStateAlpha(), blend);
}

void ZySTMLLine::LoadAttributes(const ZyXMLItem& tag)
{
    ZySTMLObject::LoadAttributes(tag);
    m_thickness = ZySTMLReadNumber(tag, "size", m_thickness);
    Read(tag, "color", zyStdColorNames, m_color);
    m_alpha = static_cast<std::uint8_t>(ZySTMLReadNumber(tag, "alpha", m_alpha));
    m_margin = {ZySTMLReadNumber(tag, "hspace", m_margin.x), ZySTMLReadNumber(tag, "vspace", m_margin.y)};
}

ZySize ZySTMLLine::GetObjectSize(const ZySTMLContext&) const
{
    return {2 * m_margin.x + 1, m_thickness + 2 * m_margin.y};
}

void ZySTMLLine::DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const
{
    const ZyColor color = canvas.drawer.GetStdColor(m_color).Faded(m_alpha);
    const int top = (rect.y1 + rect.y2 - m_thickness) / 2;
    canvas.drawer.FillRectangle({rect.x1 + m_margin.x, top, rect.x2 - m_margin.x, top + m_thickness - 1},
                                isInverted ? color.Inverted() : color, blend);
}

void ZySTMLRectangle::LoadAttributes(const ZyXMLItem& tag)
{
    ZySTMLObject::LoadAttributes(tag);
    Read(tag, "color", m_color);
    Read(tag, "bordercolor", m_borderColor);
}

void ZySTMLRectangle::DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool) const
{
    const bool hasBorder = m_borderColor.alpha != 0;
    if (hasBorder)
        canvas.drawer.Rectangle(rect, m_borderColor, blend);
    canvas.drawer.FillRectangle(ZyShrink(rect, hasBorder ? 1 : 0), m_color, blend);
}

void ZySTMLIndicator::LoadAttributes(const ZyXMLItem& tag)
{
    ZySTMLObject::LoadAttributes(tag);
    Read(tag, "color", m_color);
    Read(tag, "bordercolor", m_borderColor);
    Read(tag, "value", m_value);
    Read(tag, "min", m_minimum);
    Read(tag, "max", m_maximum);
    Read(tag, "middle", m_middle);
}

std::optional<int> ZySTMLIndicator::GetPosition(double value, const ZyRect& rect) const
{
    const double span = rect.x2 - rect.x1;
    const double offset = (value - m_minimum) * span / (m_maximum - m_minimum);
    if (m_maximum == m_minimum || std::isnan(offset))
        return std::nullopt;
    return rect.x1 + static_cast<int>(std::clamp(offset, 0.0, span));
}

void ZySTMLIndicator::DrawObject(const ZySTMLCanvas& canvas, const ZyRect& rect, bool) const
{
    const std::optional<int> middle = GetPosition(m_middle, rect), end = GetPosition(m_value, rect);
    const ZyRect inside = ZyShrink(rect, 1);
    if (middle && end && m_color.alpha != 0)
        ZySTMLFillRaised(canvas.drawer, {std::min(*middle, *end), inside.y1, std::max(*middle, *end), inside.y2},
                         m_color);
    if (inside.IsEmpty())
        return;
    canvas.drawer.Rectangle(inside, m_borderColor, blend);
    if (middle)
        canvas.drawer.FillRectangle({*middle - 1, inside.y1 + 1, *middle + 1, inside.y2 - 1}, m_borderColor, blend);
}
