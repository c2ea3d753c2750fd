#include "modulation/editor/ZyCurvePictures.h"

#include "core/ZyRoundHalfUp.h"
#include "graphs/ZyGraphMapping.h"
#include "modulation/ZyEnvelopeComputer.h"
#include "modulation/ZySignalShapes.h"

namespace
{
using PointType = ZyEnvelope::PointType;
using Painter = std::function<void(ZyDrawer& drawer, const ZyRect& rect)>;

/// A drawing of a fixed size, perhaps with a text below it or on its right.
class Picture final : public ZyContentObject
{
public:
    Picture(ZySize size, Painter paint, ZyContentData label, ZyImagePosition position)
        : m_size(size),
          m_paint(std::move(paint)),
          m_label(std::move(label)),
          m_isAbove(position == ZyImagePosition::Above)
    {}

    ZySize ComputeSize(const ZyDrawStyle& style) const override
    {
        const ZySize picture = GetPictureSize(style), label = GetLabelSize(style), larger = ZyMax(picture, label);
        return m_isAbove ? ZySize{larger.x, picture.y + label.y} : ZySize{picture.x + label.x, larger.y};
    }

    void Draw(ZyDrawer& drawer, const ZyRect& rect) const override
    {
        const ZySize size = GetPictureSize(drawer.GetStyle()), whole = ComputeSize(drawer.GetStyle());
        const int left = m_isAbove ? rect.x1 + (rect.GetWidth() - size.x) / 2 : rect.x1;
        const int top = rect.y1 + (rect.GetHeight() - (m_isAbove ? whole.y : size.y)) / 2;
        const ZyRect picture = ZyRect::FromSize(left, top, size.x, size.y);
        m_paint(drawer, picture);
        m_label.Draw(drawer, m_isAbove ? ZyRect{rect.x1, picture.y2 + 1, rect.x2, rect.y2}
                                       : ZyRect{picture.x2 + 1, rect.y1, rect.x2, rect.y2});
    }

private:
    ZySize GetPictureSize(const ZyDrawStyle& style) const { return {style.ScaleX(m_size.x), style.ScaleY(m_size.y)}; }
    ZySize GetLabelSize(const ZyDrawStyle& style) const
    {
        return m_label.IsEmpty() ? ZySize{} : m_label.ComputeSize(style);
    }

    ZySize m_size;
    Painter m_paint;
    ZyContentData m_label;
    bool m_isAbove;
};

ZyContentData MakePicture(ZySize size, Painter paint, ZyContentData label = {},
                          ZyImagePosition position = ZyImagePosition::Above)
{
    ZyContentData content;
    content.SetObject(std::make_shared<Picture>(size, std::move(paint), std::move(label), position));
    return content.SetBorders({2, 2});
}

ZyColor GetShapeColor(const ZyDrawer& drawer) { return drawer.GetStdColor(ZyStdColor::Shape); }

ZyGraphScale MapToRows(ZyGraphRange values, const ZyRect& rect)
{
    return {values, {static_cast<double>(rect.y2), static_cast<double>(rect.y1)}};
}

void DrawTable(ZyDrawer& drawer, const ZyRect& rect, std::span<const float> table, ZyGraphRange values)
{
    const ZyGraphScale scale = MapToRows(values, rect);
    std::vector<double> rows(static_cast<std::size_t>(std::max(rect.GetWidth(), 0)));
    for (std::size_t x = 0; x < rows.size(); ++x)
        rows[x] = scale.ToPixel(table[x * table.size() / rows.size()]);
    ZyDrawFilledCurve(drawer, rect.x1, rows, scale.ToPixel(0), GetShapeColor(drawer));
}

void DrawEnvelopeCurve(ZyDrawer& drawer, const ZyRect& rect, const ZyEnvelope& envelope)
{
    if (rect.IsEmpty())
        return;
    std::vector<double> rows(static_cast<std::size_t>(rect.GetWidth()));
    ZyEnvelopeComputer(envelope).ComputeBlock(rows, envelope.minX, (envelope.maxX - envelope.minX) / rect.GetWidth());
    const ZyGraphScale scale = MapToRows({envelope.minY, envelope.maxY}, rect);
    for (double& row : rows)
        row = scale.ToPixel(scale.values.Clamp(row));
    drawer.Curve(rect.x1, rows, GetShapeColor(drawer), 1);
}

/// What a type looks like, from (0, 0) to (1, 1).
ZyEnvelopeSegment MakeExample(PointType type)
{
    if (type == PointType::Smooth1 || type == PointType::Smooth2)
        return ZyEnvelopeSegment::MakeCubic({0, 0}, 2, {1, 1}, 3);
    // Four stairs, two pulses, and three of whatever else is repeated.
    constexpr double curvatures[ZyEnvelope::pointTypeCount] = {1, 1, 0.9, 0.2, 0.9, 0, 0, 0.25, 0.18, 0.22, 0.22, 0.2};
    const double top = type == PointType::Stairs ? 4 / 3.0 : 1; // So that the last stair is at 1.
    return ZyEnvelopeSegment::Between({.cx = 1, .c = curvatures[static_cast<int>(type)], .type = type},
                                      {.x = 1, .y = top});
}

void DrawPointType(ZyDrawer& drawer, const ZyRect& rect, PointType type)
{
    constexpr int margin = 3;
    const ZyRect inner = ZyShrink(rect, margin);
    const ZyGraphMapping mapping{{{0, 1}, {static_cast<double>(inner.x1), static_cast<double>(inner.x2)}},
                                 MapToRows({0, 1}, inner)};
    const ZyEnvelopeSegment segment = MakeExample(type);
    const ZyColor color = GetShapeColor(drawer);

    drawer.MoveToF(mapping.ToPixel({0, 0}));
    for (int column = inner.x1; column < inner.x2; ++column)
    {
        const double x = mapping.x.ToValue(column);
        drawer.LineToF(mapping.ToPixel({x, segment.GetValueAt(x)}), color, ZyColorOp::Alphablend);
    }
    drawer.LineToF(mapping.ToPixel({1, 1}), color, ZyColorOp::Alphablend);

    if (const ZyEnvelope::PointTypeInfo& info = ZyEnvelope::GetInfo(type); info.isRepeated || !info.isCurvatureEditable)
        return;
    const ZyPointF handle =
        mapping.ToPixel(type == PointType::Free1 ? ZyPointF{1, 0.2} : ZyPointF{0.5, segment.GetValueAt(0.5)});
    drawer.FillCircle({ZyRoundHalfUp(handle.x), ZyRoundHalfUp(handle.y)}, 2, color, ZyColorOp::Alphablend);
}

Painter PaintShape(int shape)
{
    return [shape](ZyDrawer& drawer, const ZyRect& rect) {
        DrawTable(drawer, rect, ZySignalShapes::GetShape(shape), {-1, 1});
    };
}

constexpr ZySize iconSize{28, 22};
} // namespace

void ZyFillBelowCurve(ZyDrawer& drawer, int firstColumn, std::span<const double> rows, double baseline, ZyColor color)
{
    drawer.FillCurve(firstColumn, rows, baseline, color.Faded(56), ZyColorOp::Alphablend);
}

void ZyDrawFilledCurve(ZyDrawer& drawer, int firstColumn, std::span<const double> rows, double baseline, ZyColor color)
{
    ZyFillBelowCurve(drawer, firstColumn, rows, baseline, color);
    drawer.Curve(firstColumn, rows, ZyGetLineColor(color), 1);
}

ZyContentData ZyMakeEnvelopePicture(ZyEnvelope envelope)
{
    return MakePicture({48, 48}, [envelope = std::move(envelope)](ZyDrawer& drawer, const ZyRect& rect) {
        drawer.Rectangle(rect, drawer.GetStdColor(ZyStdColor::Blue).Faded(32), ZyColorOp::Alphablend);
        DrawEnvelopeCurve(drawer, ZyShrink(rect, 1), envelope);
    });
}

ZyContentData ZyMakePointTypePicture(PointType type)
{
    ZyContentData name(ZyEnvelope::GetName(type), ZyTextCenter | ZyContentData::singleLine);
    name.SetFont(ZyStdFont::Small).SetBorders({0, 0});
    const auto paint = [type](ZyDrawer& drawer, const ZyRect& rect) { DrawPointType(drawer, rect, type); };
    return MakePicture({48, 48}, paint, name);
}

ZyContentData ZyMakeShapePicture(int shape)
{
    return MakePicture({54, 25}, PaintShape(shape), zySignalGeneratorShapeNames.GetName(shape), ZyImagePosition::Left);
}

ZyContentData ZyMakeStepShapePicture(int shape)
{
    return MakePicture({32, 32}, [shape](ZyDrawer& drawer, const ZyRect& rect) {
        DrawTable(drawer, rect, ZySignalShapes::GetStepShape(shape), {0, 1});
    });
}

ZyContentData ZyMakeWaveIcon() { return MakePicture(iconSize, PaintShape(ZySignalShapes::sine)); }

ZyContentData ZyMakeHarmonicsIcon()
{
    return MakePicture(iconSize, [](ZyDrawer& drawer, const ZyRect& rect) {
        const int pitch = rect.GetWidth() / 5;
        for (int left = rect.x1 + pitch / 2; const double level : {1.0, 0.55, 0.75, 0.35, 0.2})
        {
            const int top = ZyRoundHalfUp(MapToRows({0, 1}, rect).ToPixel(level));
            drawer.FillRectangle({left, top, left + pitch / 2, rect.y2}, ZyGetLineColor(GetShapeColor(drawer)),
                                 ZyColorOp::Alphablend);
            left += pitch;
        }
    });
}
