#include "graphs/ZyRenderWaveform.h"

#include "core/ZyException.h"
#include "drawing/ZyBitmap.h"
#include "raster/ZyShapes.h"

namespace
{
double ApplyScale(ZyWaveformScale scale, double sample)
{
    const auto toDecibels = [sample](double span) {
        return std::max(0.0, 20 * std::log10(std::abs(sample)) / span + 1);
    };
    switch (scale)
    {
    case ZyWaveformScale::Absolute:
        return std::abs(sample);
    case ZyWaveformScale::Square:
        return sample * sample;
    case ZyWaveformScale::Decibels90:
        return toDecibels(90);
    case ZyWaveformScale::Decibels120:
        return toDecibels(120);
    default:
        return sample;
    }
}

/// Draws in distances along the time and across it.
class Pen
{
public:
    Pen(ZyBitmap& picture, const ZyWaveformLook& look, ZyColor color) : m_picture(picture), m_look(look), m_color(color)
    {
        m_color.alpha = 240;
    }

    int GetLength() const { return m_look.isVertical ? m_picture.GetHeight() : m_picture.GetWidth(); }
    int GetBreadth() const { return m_look.isVertical ? m_picture.GetWidth() : m_picture.GetHeight(); }

    int GetAcross(double sample) const
    {
        const double value = ApplyScale(m_look.scale, sample);
        return ZyTruncatePixel((1 - m_look.values.GetShareOf(value)) * GetBreadth());
    }

    void Fill(int along, int from, int to) const
    {
        const ZyPoint a = ToPixel({along, from}), b = ToPixel({along, to});
        const ZyRect rect{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
        ZyRaster::FillRectangle(m_picture.GetView(), rect, m_color, ZyColorOp::Copy);
    }

    void Join(ZyPoint from, ZyPoint to) const
    {
        ZyRaster::Line(m_picture.GetView(), ToPixel(from), ToPixel(to), m_color, ZyColorOp::Copy);
    }

private:
    ZyPoint ToPixel(ZyPoint point) const
    {
        return m_look.isVertical ? ZyPoint{point.y, m_picture.GetHeight() - 1 - point.x} : point;
    }

    ZyBitmap& m_picture;
    const ZyWaveformLook& m_look;
    ZyColor m_color;
};

/// Each column shows the range of its samples, and touches the column before it.
void DrawColumns(const Pen& pen, std::span<const float> samples, bool showsSize)
{
    const auto length = static_cast<std::size_t>(pen.GetLength());
    float previousLow = 1, previousHigh = -1;
    for (std::size_t column = 0; column < length; ++column)
    {
        const std::size_t first = column * samples.size() / length, end = (column + 1) * samples.size() / length;
        const auto [lowest, highest] = std::ranges::minmax(samples.subspan(first, end - first));
        const float low = std::clamp(lowest, -1.0f, column > 0 ? previousHigh : 1);
        const float high = std::clamp(highest, column > 0 ? previousLow : -1, 1.0f);
        if (showsSize && low < 0 && high > 0)
            pen.Fill(static_cast<int>(column), pen.GetAcross(std::max(-low, high)), pen.GetBreadth() - 1);
        else
            pen.Fill(static_cast<int>(column), pen.GetAcross(high), pen.GetAcross(low));
        previousLow = low;
        previousHigh = high;
    }
}

void DrawLines(const Pen& pen, std::span<const float> samples)
{
    if (samples.size() == 1)
        return pen.Join({0, pen.GetAcross(samples[0])}, {pen.GetLength() - 1, pen.GetAcross(samples[0])});
    ZyPoint previous{0, pen.GetBreadth() / 2};
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        const std::size_t along = i * static_cast<std::size_t>(pen.GetLength()) / (samples.size() - 1);
        const ZyPoint point{static_cast<int>(along), pen.GetAcross(samples[i])};
        pen.Join(previous, point);
        previous = point;
    }
}
} // namespace

void ZyRenderWaveform(ZyBitmap& picture, std::span<const float> samples, const ZyWaveformLook& look, ZyColor color)
{
    if (picture.IsEmpty())
        throw ZyException("Bitmap is not initialized.");
    const Pen pen(picture, look, color);
    if (samples.size() > static_cast<std::size_t>(pen.GetLength()))
        DrawColumns(pen, samples, look.scale != ZyWaveformScale::Linear);
    else
        DrawLines(pen, samples);
}
