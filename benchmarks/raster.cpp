// Pictures and curves beside pixman and cairo, on an opaque picture of the editor's size. Compositing must take
// at most pixman's time, a curve a twentieth of cairo's.

#include "raster/ZyBlits.h"
#include "raster/ZyShapes.h"

#include <benchmark/benchmark.h>
#include <cairo.h>
#include <pixman.h>

#include <cmath>
#include <random>
#include <vector>

namespace
{
constexpr int width = 800;
constexpr int height = 450;

// The view keeps the address that pixels.data() gives, so pixels has to stay declared before view,
// and a copied Canvas would still have a view onto the first one's pixels.
struct Canvas
{
    std::vector<ZyColor> pixels =
        std::vector<ZyColor>(static_cast<std::size_t>(width) * height, ZyColor{40, 30, 20, 255});
    // The clip names its last column and row, 799 and 449, not the size.
    ZyPixelView view{pixels.data(), width, height, {0, 0, width - 1, height - 1}, true};
};

/// Every alpha beside every other.
std::vector<ZyColor> MakeTranslucentPicture()
{
    // The fixed seed gives the same picture at each call, so both compositing benchmarks blend the
    // same pixels.
    std::mt19937 random(1);
    std::vector<ZyColor> pixels(static_cast<std::size_t>(width) * height);
    for (ZyColor& pixel : pixels)
    {
        // One draw serves for colour and alpha. The top byte becomes the alpha: 0x80112233 gives
        // 0x80, that is 128.
        const std::uint32_t bits = static_cast<std::uint32_t>(random());
        pixel = ZyColor::FromRGB(bits, static_cast<std::uint8_t>(bits >> 24));
    }
    return pixels;
}

void CompositePicture(benchmark::State& state)
{
    Canvas canvas;
    const std::vector<ZyColor> picture = MakeTranslucentPicture();
    for (auto _ : state)
    {
        // The canvas is not reset between rounds: each blends over the result of the one before.
        ZyRaster::BitBlt(canvas.view, canvas.view.clip, {picture.data(), width, height}, {0, 0}, 255,
                         ZyColorOp::Alphablend);
        // Makes the compiler take the pixels as read, so that it cannot drop the drawing.
        benchmark::ClobberMemory();
    }
}

void CompositePictureWithPixman(benchmark::State& state)
{
    Canvas canvas;
    std::vector<ZyColor> picture = MakeTranslucentPicture();
    for (ZyColor& pixel : picture)
    {
        // Pixman's OVER wants colours already multiplied by their alpha. A channel of 200 at alpha
        // 128 becomes 200 * 128 / 255 = 100.
        const auto multiply = [&](int channel) { return static_cast<std::uint8_t>(channel * pixel.alpha / 255); };
        pixel = {multiply(pixel.blue), multiply(pixel.green), multiply(pixel.red), pixel.alpha};
    }
    const auto make_image = [](std::vector<ZyColor>& pixels) {
        // The image borrows the pixels and does not copy them, so the vectors must outlive it. The
        // last argument is the length of a row in bytes, at four per pixel.
        return pixman_image_create_bits(PIXMAN_a8r8g8b8, width, height, reinterpret_cast<std::uint32_t*>(pixels.data()),
                                        width * 4);
    };
    pixman_image_t* source = make_image(picture);
    pixman_image_t* target = make_image(canvas.pixels);
    for (auto _ : state)
    {
        pixman_image_composite32(PIXMAN_OP_OVER, source, nullptr, target, 0, 0, 0, 0, 0, 0, width, height);
        benchmark::ClobberMemory();
    }
    pixman_image_unref(source);
    pixman_image_unref(target);
}

/// A spectrum that falls towards the right, with hills and with the ripple of a live signal.
std::vector<double> MakeSpectrum()
{
    // One row per column, counted from the top, so a larger value lies lower. The terms keep the
    // rows between about 35 and 431, inside the 450 of the canvas.
    std::vector<double> rows;
    for (int x = 0; x < width; ++x)
    {
        const double position = static_cast<double>(x) / width;
        const double hills = 60 * std::sin(position * 9) + 25 * std::sin(position * 41);
        // The factor position lets the ripple grow from nothing at the left to almost 6 rows
        // either way at the right.
        const double ripple = 6 * std::sin(position * 400) * position;
        rows.push_back(120 + 220 * position + hills + ripple);
    }
    return rows;
}

void DrawCurve(const ZyPixelView& view, const std::vector<double>& rows, ZyColor color)
{
    // Each step joins a column to the one before it, hence the start at 1: 800 points make 799
    // separate lines.
    for (int x = 1; x < width; ++x)
        ZyRaster::LineF(view, {static_cast<double>(x - 1), rows[static_cast<std::size_t>(x - 1)]},
                        {static_cast<double>(x), rows[static_cast<std::size_t>(x)]}, color, ZyColorOp::Alphablend);
}

void Curve(benchmark::State& state)
{
    Canvas canvas;
    const std::vector<double> rows = MakeSpectrum();
    for (auto _ : state)
    {
        DrawCurve(canvas.view, rows, {200, 180, 90, 255});
        benchmark::ClobberMemory();
    }
}

void CurveWithCairo(benchmark::State& state)
{
    Canvas canvas;
    // The surface draws straight into the canvas's pixels, so it has to be destroyed before they
    // are.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(canvas.pixels.data()), CAIRO_FORMAT_RGB24, width, height, width * 4);
    cairo_t* cairo = cairo_create(surface);
    cairo_set_line_width(cairo, 1);
    cairo_set_source_rgb(cairo, 0.3, 0.7, 0.8);
    const std::vector<double> rows = MakeSpectrum();
    for (auto _ : state)
    {
        // Cairo has the centres of pixels at halves: column 3 lies at 3.5.
        cairo_move_to(cairo, 0.5, rows[0] + 0.5);
        for (int x = 1; x < width; ++x)
            cairo_line_to(cairo, x + 0.5, rows[static_cast<std::size_t>(x)] + 0.5);
        // Stroking also clears the path, so the next round starts with an empty one.
        cairo_stroke(cairo);
        benchmark::ClobberMemory();
    }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
}
} // namespace

BENCHMARK(CompositePicture);
BENCHMARK(CompositePictureWithPixman);
BENCHMARK(Curve);
BENCHMARK(CurveWithCairo);
