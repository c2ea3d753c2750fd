// Forty filled curves on an opaque buffer of 800 x 450 pixels, twelve of them thick: ours with the labels of the axes,
// cairo's with the same areas and lines only. Ours may take a tenth of cairo's time. And the tracks of the editor,
// whose areas fade: they may take 1.1 times what they would with even ones.

#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "drawing/ZyFont.h"
#include "raster/ZyShapes.h"

#include <benchmark/benchmark.h>
#include <cairo.h>
#include <cmath>

namespace
{
constexpr int width = 800;
constexpr int height = 450;
constexpr int curveCount = 40;
constexpr int thickCount = 12;
constexpr std::uint8_t areaAlpha = 80;

using Curve = std::vector<double>;

// The index alone shapes a curve: i % 7 picks one of seven frequencies and i shifts the phase, so
// each benchmark gets the same curves. The rows stay within 225 - 170 = 55 and 225 + 170 = 395,
// inside the bitmap.
std::vector<Curve> MakeCurves()
{
    std::vector<Curve> curves;
    for (int i = 0; i < curveCount; ++i)
    {
        Curve& curve = curves.emplace_back();
        for (int x = 0; x < width; ++x)
            curve.push_back(height / 2.0 - 150 * std::sin(x * 0.004 * (1 + i % 7) + i) + 20 * std::sin(x * 0.05 + i));
    }
    return curves;
}

// The casts keep the lowest eight bits, which spreads the colours: index 39 gives 37 * 39 = 1443,
// stored as 163. The second channel does not wrap for forty curves, as it only falls from 255 to
// 60.
ZyColor GetColor(int index)
{
    return {static_cast<std::uint8_t>(37 * index), static_cast<std::uint8_t>(255 - 5 * index),
            static_cast<std::uint8_t>(90 * index), 255};
}

void PaintCurve(ZyDrawerToZyBitmap& drawer, const Curve& curve, ZyColor color, bool isThick)
{
    constexpr auto op = ZyColorOp::Alphablend;
    // The area goes first, down to the last row, so that the curve's own opaque line lies on top
    // of it.
    drawer.FillCurve(0, curve, height - 1, {color.blue, color.green, color.red, areaAlpha}, op);
    const auto paintLine = [&](double x1, double y1, double x2, double y2) {
        drawer.MoveToF({x1, y1});
        drawer.LineToF({x2, y2}, color, op);
    };
    // Each step draws from the point before, so a curve of 800 points has 799 segments.
    for (std::size_t i = 1; i < curve.size(); ++i)
    {
        const double x = static_cast<double>(i);
        paintLine(x - 1, curve[i - 1], x, curve[i]);
        if (!isThick)
            continue;
        // A thick line is the thin one and three copies a row lower: one straight below, one a
        // column to the left and one to the right. At the ends these reach columns -1 and 800,
        // just outside the bitmap.
        paintLine(x - 1, curve[i - 1] + 1, x, curve[i] + 1);
        paintLine(x - 2, curve[i - 1] + 1, x - 1, curve[i] + 1);
        paintLine(x, curve[i - 1] + 1, x + 1, curve[i] + 1);
    }
}

void PaintLabels(ZyDrawerToZyBitmap& drawer, const ZyFont& font)
{
    for (int i = 0; i < 10; ++i)
    {
        // Ten levels from 0 to -90 dB, 44 rows apart. The last ends at row 396 + 14 = 410, above
        // the other labels, which start at 436.
        const ZyString level = std::to_string(-10 * i) + " dB";
        drawer.AlignedTextOut(font, ZyRect::FromSize(2, 44 * i, 50, 14), level, 0, {255, 255, 255, 150},
                              ZyColorOp::Alphablend);
        drawer.AlignedTextOut(font, ZyRect::FromSize(80 * i, 436, 70, 14), std::to_string(2000 * i), 0,
                              {255, 255, 255, 150}, ZyColorOp::Alphablend);
    }
}

void Ours(benchmark::State& state)
{
    const auto curves = MakeCurves();
    // The font is loaded before the loop, so that only drawing with it is timed.
    ZyFont font;
    font.LoadSystemFont("Inter", false, false, false);
    font.SetSize(10);
    ZyBitmap bitmap(ZySize{width, height}, true);
    ZyDrawerToZyBitmap drawer(bitmap);
    for (auto _ : state)
    {
        // Copy overwrites the last round's picture. Without it the translucent areas would pile up
        // from round to round.
        drawer.FillRectangle(bitmap.GetBounds(), ZyColor::FromRGB(0x0D0E0F), ZyColorOp::Copy);
        for (int i = 0; i < curveCount; ++i)
            PaintCurve(drawer, curves[static_cast<std::size_t>(i)], GetColor(i), i < thickCount);
        PaintLabels(drawer, font);
        benchmark::DoNotOptimize(*bitmap.GetRow(0));
    }
}

void Tracks(benchmark::State& state)
{
    // The argument at the registration chooses: 0 for even areas, 1 for fading ones. All else is
    // the same, so the two times can be compared.
    const bool fades = state.range(0) != 0;
    const auto curves = MakeCurves();
    std::vector<ZyCurveArea> areas;
    for (int i = 0; i < curveCount; ++i)
    {
        const Curve& curve = curves[static_cast<std::size_t>(i)];
        ZyCurveArea& area = areas.emplace_back(curve, GetColor(i).Faded(areaAlpha));
        // Rows count downwards, so the smallest is the curve's highest point. The fade spans from
        // there to the last row.
        if (fades)
            area.fade = {std::ranges::min(curve), height - 1, 0.07f};
    }
    ZyBitmap bitmap(ZySize{width, height}, true);
    ZyDrawerToZyBitmap drawer(bitmap);
    for (auto _ : state)
    {
        drawer.FillRectangle(bitmap.GetBounds(), ZyColor::FromRGB(0x0D0E0F), ZyColorOp::Copy);
        // All areas go in one call and the lines follow, so no area covers a line, whereas
        // PaintCurve finishes one curve after the other.
        drawer.FillCurves(0, areas, height - 1, ZyColorOp::Alphablend);
        for (int i = 0; i < curveCount; ++i)
            drawer.Curve(0, curves[static_cast<std::size_t>(i)], GetColor(i), i < thickCount ? 3 : 1);
        benchmark::DoNotOptimize(*bitmap.GetRow(0));
    }
}

void TracePath(cairo_t* context, const Curve& curve)
{
    cairo_new_path(context);
    // After cairo_new_path there is no current point, and the first cairo_line_to then acts as a
    // move. So the first point needs no case of its own.
    for (std::size_t x = 0; x < curve.size(); ++x)
        cairo_line_to(context, static_cast<double>(x) + 0.5, curve[x] + 0.5);
}

void Cairo(benchmark::State& state)
{
    const auto curves = MakeCurves();
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height);
    cairo_t* context = cairo_create(surface);
    for (auto _ : state)
    {
        // Nearly the background of the other benchmarks: 0x0D is 13, and 13 / 255 = 0.051.
        cairo_set_source_rgb(context, 0.05, 0.05, 0.06);
        cairo_paint(context);
        for (int i = 0; i < curveCount; ++i)
        {
            const ZyColor color = GetColor(i);
            const auto setAlpha = [&](double alpha) {
                cairo_set_source_rgba(context, color.red / 255.0, color.green / 255.0, color.blue / 255.0, alpha);
            };
            TracePath(context, curves[static_cast<std::size_t>(i)]);
            // Two corners at the bottom turn the curve into an area; cairo_fill closes the left
            // side itself.
            cairo_line_to(context, width, height);
            cairo_line_to(context, 0, height);
            setAlpha(areaAlpha / 255.0);
            cairo_fill(context);
            // Filling has cleared the path, and the line must not run along the bottom, so the
            // curve is traced again.
            TracePath(context, curves[static_cast<std::size_t>(i)]);
            setAlpha(1);
            cairo_set_line_width(context, i < thickCount ? 2 : 1);
            cairo_stroke(context);
        }
    }
    cairo_destroy(context);
    cairo_surface_destroy(surface);
}
} // namespace

BENCHMARK(Ours)->Unit(benchmark::kMicrosecond);
BENCHMARK(Cairo)->Unit(benchmark::kMicrosecond);
BENCHMARK(Tracks)->ArgName("fading")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
