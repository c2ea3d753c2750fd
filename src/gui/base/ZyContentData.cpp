#include "gui/base/ZyContentData.h"

#include "drawing/ZyBitmap.h"
#include "drawing/ZyFont.h"
#include "drawing/ZyTextLayouter.h"
#include "gui/base/ZyAxis.h"
#include "gui/base/ZyControlAttributes.h"
#include "io/ZyXMLItem.h"
#include "richtext/ZySTML.h"

namespace
{
template <typename Length>
void ReadLength(const ZyXMLItem& item, const ZyString& name, Length& length)
{
    if (const ZyString* text = item.FindAttribute(name))
        length = static_cast<std::int16_t>(text->ParseInteger());
}

/// The size at which a picture is drawn that must shrink to fit along an axis.
ZySize ShrinkToFit(ZySize image, ZyAxis axis, int room)
{
    const ZySize last = image - ZySize{1, 1}; // The drawer's ratios leave that pixel out.
    const int length = ZyAt(last, axis);
    if (room < 1 || length < room)
        return image;
    ZyAt(image, axis) = room;
    ZyAt(image, ZyOtherAxis(axis)) -= ZyAt(last, ZyOtherAxis(axis)) * (length - room + 1) / length;
    return image;
}

/// Narrows a rectangle to a length, unless it keeps its start.
void AlignAlong(ZyRect& rect, ZyAxis axis, int length, ZyAlignment alignment)
{
    if (ZyIsAtStart(alignment, axis))
        return;
    const int spare = std::max(ZyLength(rect, axis) - length, 0);
    const int before = ZyIsAtEnd(alignment, axis) ? spare : spare / 2;
    ZyStart(rect, axis) += before;
    ZyEnd(rect, axis) -= spare - before;
}
} // namespace

ZyContentData::ZyContentData(const ZyContentData&) = default;
ZyContentData::ZyContentData(ZyContentData&&) noexcept = default;
ZyContentData& ZyContentData::operator=(const ZyContentData&) = default;
ZyContentData& ZyContentData::operator=(ZyContentData&&) noexcept = default;
ZyContentData::~ZyContentData() = default;

ZyContentData::ZyContentData(ZyString text, std::uint8_t placement)
    : m_text(std::move(text)), m_textPlacement(placement)
{}

ZyContentData::ZyContentData(ZyImageSource image, std::uint8_t placement)
    : m_image(std::move(image)), m_imagePlacement(placement)
{}

ZyContentData ZyContentData::CreateFromSTML(const ZyString& markup, bool isSingleLine)
{
    return ZyContentData().SetSTML(ZySTML::CreateAsFarAsPossible(markup, isSingleLine));
}

ZyContentData& ZyContentData::SetText(ZyString text)
{
    m_textCallback = nullptr;
    return Set(m_text, std::move(text));
}

ZyContentData& ZyContentData::SetTextCallback(std::function<ZyString()> callback)
{
    return Set(m_textCallback, std::move(callback));
}

ZyString ZyContentData::GetText() const { return m_textCallback ? m_textCallback() : m_text.value_or(ZyString()); }

ZyContentData& ZyContentData::SetImage(ZyImageSource image)
{
    m_mask.reset();
    return Set(m_image, std::move(image));
}

ZyContentData& ZyContentData::SetAlphaMask(std::shared_ptr<const ZyAlphaMask> mask, ZyStdColor color)
{
    m_image = {};
    m_maskColor = color;
    return Set(m_mask, std::move(mask));
}

ZyContentData& ZyContentData::SetSTML(ZySTML document)
{
    Clear();
    return Set(m_document, std::make_shared<const ZySTML>(std::move(document)));
}

ZyContentData& ZyContentData::SetObject(std::shared_ptr<const ZyContentObject> object)
{
    return Set(m_object, std::move(object));
}

void ZyContentData::Clear() { *this = ZyContentData().SetAlignment(m_alignment); }

void ZyContentData::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyContentAttributes attributes;
    if (const ZyString* markup = item.FindAttribute(attributes.markup))
        SetSTML(ZySTML::CreateAsFarAsPossible(*markup, m_textPlacement & ZyTextSingleLine));
    else
    {
        if (const ZyString* text = item.FindAttribute(attributes.text))
            SetText(*text);
        if (const ZyString* icon = item.FindAttribute(attributes.icon))
            SetImage(attributes.icon.choices->Parse<ZyStdIcon>(*icon));
        else if (const ZyString* bitmap = item.FindAttribute(attributes.bitmap))
            SetImage(attributes.bitmap.choices->Parse<ZyStdBitmap>(*bitmap));
    }
    if (const ZyString* font = item.FindAttribute(attributes.font))
        m_font = attributes.font.choices->Parse<ZyStdFont>(*font);
    if (const ZyString* alignment = item.FindAttribute(attributes.alignment))
        m_alignment = ZyParseAlignment(*alignment);
    ReadLength(item, attributes.borderX, m_borderX);
    ReadLength(item, attributes.borderY, m_borderY);
    ReadLength(item, attributes.space, m_space);
}

ZySize ZyContentData::GetBorders(const ZyDrawStyle& style) const
{
    return {m_borderX ? style.ScaleX(*m_borderX) : style.GetMetric(ZyStyleMetric::XBorderInContent),
            m_borderY ? style.ScaleY(*m_borderY) : style.GetMetric(ZyStyleMetric::YBorderInContent)};
}

ZySize ZyContentData::GetImageSize(const ZyDrawStyle& style) const
{
    if (!m_mask)
        return m_image.Get(style).GetSize();
    const ZySize size = m_mask->GetSize();
    return ZyMax(size, {style.ScaleX(size.x), style.ScaleY(size.y)});
}

/// What the picture and the space beside it take from the text, along the one axis where they do.
ZySize ZyContentData::GetImageRoom(const ZyDrawStyle& style) const
{
    if (!HasImage())
        return {0, 0};
    const ZySize image = GetImageSize(style);
    if (IsImageBeside())
        return {image.x + std::max(style.ScaleX(m_space), style.GetMetric(ZyStyleMetric::XSpaceInContent)), 0};
    return {0, image.y + std::max(style.ScaleY(m_space), style.GetMetric(ZyStyleMetric::YSpaceInContent))};
}

/// How much shorter a picture beside a text gets where it must shrink to fit across.
ZySize ZyContentData::GetImageLoss(const ZyDrawStyle& style, const ZyRect& inner) const
{
    const ZyAxis axis = IsImageBeside() ? ZyAxis::X : ZyAxis::Y, across = ZyOtherAxis(axis);
    const ZySize image = GetImageSize(style);
    ZySize loss{0, 0};
    if (HasText())
        ZyAt(loss, axis) = ZyAt(image - ShrinkToFit(image, across, ZyLength(inner, across)), axis);
    return loss;
}

ZySize ZyContentData::AddImage(const ZyDrawStyle& style, ZySize text) const
{
    return ZyMax(text + GetImageRoom(style), GetImageSize(style));
}

bool ZyContentData::CanWrap() const
{
    if (m_object)
        return m_object->CanWrap();
    return m_document ? m_document->CanWrap() : HasText() && !(m_textPlacement & ZyTextSingleLine);
}

ZySize ZyContentData::ComputeSize(const ZyDrawStyle& style) const
{
    const ZySize inner = ComputeInnerSize(style), borders = GetBorders(style);
    return {inner.x > 0 ? inner.x + 2 * borders.x : 0, inner.y + 2 * borders.y};
}

ZySize ZyContentData::ComputeInnerSize(const ZyDrawStyle& style) const
{
    if (m_object)
        return m_object->ComputeSize(style);
    if (m_document)
    {
        const int height = m_document->ComputeLeastSize(style, m_font).y;
        return {m_document->ComputeMinimalWidth(style, height, m_font), height};
    }
    if (!HasText())
        return GetImageSize(style);
    const ZyFont& font = style.GetStdFont(m_font);
    const ZySize text = ZyTextLayouter::MeasureText(font, GetText());
    return AddImage(style, {text.x, std::max(text.y, font.GetLineHeight())});
}

int ZyContentData::ComputeWidth(const ZyDrawStyle& style, int height) const
{
    const ZySize borders = GetBorders(style);
    return ComputeInnerWidth(style, height - 2 * borders.y) + 2 * borders.x;
}

int ZyContentData::ComputeInnerWidth(const ZyDrawStyle& style, int height) const
{
    if (m_object)
        return m_object->ComputeWidth(style, height);
    if (m_document)
        return m_document->ComputeMinimalWidth(style, height, m_font);
    const ZyString text = GetText();
    if (text.IsEmpty())
        return GetImageSize(style).x;
    const int width = ZyTextLayouter::ComputeFittedWidth(style.GetStdFont(m_font), text, height - GetImageRoom(style).y,
                                                         m_textPlacement);
    return AddImage(style, {width, 0}).x;
}

ZySize ZyContentData::Measure(const ZyDrawStyle& style, int width) const
{
    const ZySize borders = GetBorders(style);
    return MeasureInside(style, width - 2 * borders.x) + borders + borders;
}

ZySize ZyContentData::MeasureInside(const ZyDrawStyle& style, int width) const
{
    if (m_object)
        return m_object->Measure(style, width);
    if (m_document)
        return m_document->Measure(style, width, m_font);
    const ZyString text = GetText();
    if (text.IsEmpty())
        return ShrinkToFit(GetImageSize(style), ZyAxis::X, width);
    const ZyRect room = ZyRect::FromSize(0, 0, width - GetImageRoom(style).x, 1);
    const ZyTextLayouter lines(style.GetStdFont(m_font), room, text, m_textPlacement);
    return AddImage(style, {lines.GetWidth(), lines.GetHeight()});
}

int ZyContentData::ComputeMinimalWidth(const ZyDrawStyle& style) const
{
    return ComputeInnerMinimalWidth(style) + 2 * GetBorders(style).x;
}

int ZyContentData::ComputeInnerMinimalWidth(const ZyDrawStyle& style) const
{
    if (m_object)
        return m_object->Measure(style, 0).x;
    if (m_document)
        return m_document->ComputeLeastSize(style, m_font).x;
    const int widestWord = ZyTextLayouter::ComputeMinimalWidth(style.GetStdFont(m_font), GetText(), m_textPlacement);
    return AddImage(style, {widestWord, 0}).x;
}

int ZyContentData::ComputeUnwrappedHeight(const ZyDrawStyle& style) const
{
    const int borders = 2 * GetBorders(style).y;
    if (m_object)
        return m_object->ComputeSize(style).y + borders;
    if (m_document)
        return m_document->ComputeLeastSize(style, m_font).y + borders;
    return (GetText().IsEmpty() ? GetImageSize(style) : ComputeInnerSize(style)).y + borders;
}

void ZyContentData::Draw(ZyDrawer& drawer, const ZyRect& rect) const
{
    const ZyClipScope clip(drawer, rect);
    if (clip.IsEmpty())
        return;
    const ZyRect inner = Align(drawer.GetStyle(), rect);
    if (m_object)
        m_object->Draw(drawer, inner);
    else if (m_document)
        m_document->Draw(drawer, inner, m_font,
                         std::get_if<ZyColor>(&m_color) ? GetTextColor(drawer.GetStyle()) : ZyColor());
    else if (HasText() && HasImage())
        DrawTextAndImage(drawer, inner);
    else if (HasText())
        DrawText(drawer, inner);
    else if (HasImage())
        DrawImage(drawer, inner);
}

/// The room inside the borders. An aligned content that is too wide for it takes that of its borders as well. One at
/// the left stays in line with those above and below it.
ZyRect ZyContentData::Align(const ZyDrawStyle& style, ZyRect rect) const
{
    const ZySize borders = GetBorders(style);
    if (m_alignment == ZyAlignment::LeftTop)
        return ZyShrink(rect, borders);
    // A lone picture takes the room of its borders before it gets smaller.
    const bool isPicture = !m_object && !m_document && !HasText();
    const int height = isPicture ? ComputeUnwrappedHeight(style) : ComputeHeight(style, rect.GetWidth());
    const ZySize size = ZySize{ComputeWidth(style, height), height} - GetImageLoss(style, ZyShrink(rect, borders));
    AlignAlong(rect, ZyAxis::X, size.x, m_alignment);
    AlignAlong(rect, ZyAxis::Y, size.y, m_alignment);
    const int lack = std::max(0, size.x - rect.GetWidth());
    ZyRect inner = ZyShrink(rect, borders);
    const bool isAtLeft = ZyIsAtStart(m_alignment, ZyAxis::X);
    inner.x1 -= isAtLeft ? 0 : std::min(borders.x, (lack + 1) / 2);
    inner.x2 += std::min(borders.x, isAtLeft ? lack : (lack + 1) / 2);
    return inner;
}

void ZyContentData::DrawTextAndImage(ZyDrawer& drawer, const ZyRect& rect) const
{
    const ZyAxis axis = IsImageBeside() ? ZyAxis::X : ZyAxis::Y;
    const ZySize loss = GetImageLoss(drawer.GetStyle(), rect);
    const int room = ZyAt(GetImageRoom(drawer.GetStyle()) - loss, axis),
              length = ZyAt(GetImageSize(drawer.GetStyle()) - loss, axis);
    ZyRect text = rect, image = rect;
    if (m_imagePosition == ZyImagePosition::Left || m_imagePosition == ZyImagePosition::Above)
    {
        ZyStart(text, axis) += room;
        ZyEnd(image, axis) = ZyStart(rect, axis) + length - 1;
    }
    else
    {
        ZyEnd(text, axis) -= room;
        ZyStart(image, axis) = ZyEnd(rect, axis) - length + 1;
    }
    DrawText(drawer, text);
    DrawImage(drawer, image);
}

ZyColor ZyContentData::GetTextColor(const ZyDrawStyle& style) const
{
    const auto* own = std::get_if<ZyColor>(&m_color);
    return (own ? *own : style.GetStdColor(std::get<ZyStdColor>(m_color))).Faded(m_textOpacity);
}

void ZyContentData::DrawText(ZyDrawer& drawer, const ZyRect& rect) const
{
    drawer.AlignedTextOut(drawer.GetStdFont(m_font), rect, GetText(), m_textPlacement, GetTextColor(drawer.GetStyle()),
                          ZyColorOp::Alphablend);
}

void ZyContentData::DrawImage(ZyDrawer& drawer, const ZyRect& rect) const
{
    const auto draw = [&](const ZyBitmap& bitmap, std::uint8_t opacity) {
        drawer.BltAligned(rect, bitmap, bitmap.GetBounds(), m_imagePlacement, opacity, ZyColorOp::Alphablend);
    };
    const std::uint8_t opacity = ZyFade(drawer.GetStateAlpha(), m_imageOpacity);
    if (!m_mask)
        return draw(m_image.Get(drawer.GetStyle()), opacity);
    ZyBitmap picture = m_mask->ToBitmap(drawer.GetStdColor(m_maskColor).Faded(opacity));
    picture.Resize(GetImageSize(drawer.GetStyle()));
    draw(picture, 255);
}
