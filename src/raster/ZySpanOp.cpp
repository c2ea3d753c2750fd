#include "raster/ZySpanOp.h"

#include "raster/ZyBlend.h"
#include "raster/ZyFastSpans.h"
#include "raster/ZyHsv.h"

#include <algorithm>
#include <array>

namespace
{
constexpr int Fade(int level, int weight)
{
    return ZyFade(static_cast<std::uint8_t>(level), static_cast<std::uint8_t>(weight));
}

constexpr std::uint8_t Clamp(int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, 255)); }

/// An operation that treats blue, green and red alike and keeps the pixel's alpha.
template <int (*combine)(int below, int color, int weight)>
struct EachChannel
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        return {Clamp(combine(below.blue, color.blue, weight)), Clamp(combine(below.green, color.green, weight)),
                Clamp(combine(below.red, color.red, weight)), below.alpha};
    }
};

constexpr int Modulate(int below, int color, int weight) { return ZyBlend(below, Fade(below, color), weight); }
constexpr int Invert(int below, int, int weight) { return ZyBlend(below, 255 - below, weight); }
constexpr int Add(int below, int color, int weight) { return below + Fade(color, weight); }
constexpr int Subtract(int below, int color, int weight) { return below - Fade(color, weight); }
constexpr int Difference(int below, int color, int weight)
{
    return ZyBlend(below, std::max(color - below, 0), weight);
}

constexpr int IncContrast(int below, int color, int weight)
{
    return ZyBlend(below, std::clamp(127 + (17 * 255 - 16 * color) * (below - 127) / 255, 0, 255), weight);
}

constexpr int DecContrast(int below, int color, int weight)
{
    return ZyBlend(below, 127 + color * (below - 127) / 255, weight);
}

constexpr int LightenByContrast(int below, int color, int weight)
{
    const int cut = Fade(color, weight);
    return cut == 255 ? 255 : below * 255 / (255 - cut);
}

constexpr int DarkenByContrast(int below, int color, int weight)
{
    const int cut = Fade(255 - color, weight);
    return cut == 255 ? 0 : (below - cut) * 255 / (255 - cut);
}

struct Alphablend
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        const ZyColor blended = ZyBlend(below, color, weight);
        return {blended.blue, blended.green, blended.red, below.alpha};
    }
};

struct Copy
{
    static constexpr bool actsWithoutWeight = true;

    static ZyColor Apply(ZyColor, ZyColor color, int weight)
    {
        return {color.blue, color.green, color.red, static_cast<std::uint8_t>(weight)};
    }
};

struct Overlay
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        if (below.alpha == 0)
            return Copy::Apply(below, color, weight);
        below = Alphablend::Apply(below, color, weight);
        below.alpha = Clamp(below.alpha + weight);
        return below;
    }
};

struct Color
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        ZyHsv hsv = ZyRgbToHsv(below);
        hsv.hue = ZyRgbToHsv(color).hue;
        ZyHsvToRgb(color, hsv);
        return Alphablend::Apply(below, color, weight);
    }
};

struct Lighten
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        return ZySetBrightness(below, std::min(ZyGetBrightness(below) + Fade(ZyGetBrightness(color), weight), 255));
    }
};

struct Darken
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        return ZySetBrightness(below, std::max(ZyGetBrightness(below) - Fade(255 - ZyGetBrightness(color), weight), 0));
    }
};

struct AddAndOverflow
{
    static constexpr bool actsWithoutWeight = true;

    static ZyColor Apply(ZyColor below, ZyColor color, int)
    {
        const auto add = [](int a, int b) { return static_cast<std::uint8_t>(a + b); };
        return {add(below.blue, color.blue), add(below.green, color.green), add(below.red, color.red), below.alpha};
    }
};

struct SourceOver
{
    static constexpr bool actsWithoutWeight = false;

    static ZyColor Apply(ZyColor below, ZyColor color, int weight)
    {
        if (below.alpha == 255)
            return ApplyToOpaque(below, color, weight);
        const int remaining = Divide(below.alpha * (255 - weight), 255);
        const int alpha = weight + remaining;
        const auto mix = [=](int a, int b) { return Clamp(Divide(a * weight + b * remaining, alpha)); };
        return {mix(color.blue, below.blue), mix(color.green, below.green), mix(color.red, below.red), Clamp(alpha)};
    }

private:
    static constexpr int Divide(int value, int by) { return (value + by / 2) / by; }

    /// As ZyFastSpans computes it.
    static ZyColor ApplyToOpaque(ZyColor below, ZyColor color, int weight)
    {
        const int share = (weight << 7) + (weight >> 1);
        const auto mix = [=](int a, int b) { return static_cast<std::uint8_t>(a + (((b - a) * share + 16384) >> 15)); };
        return {mix(below.blue, color.blue), mix(below.green, color.green), mix(below.red, color.red), 255};
    }
};

template <typename Op>
void Apply(ZyColor& pixel, ZyColor color, int weight)
{
    if (Op::actsWithoutWeight || weight != 0)
        pixel = Op::Apply(pixel, color, weight);
}

template <typename Op>
void PaintPixel(ZyColor& pixel, ZyColor color, std::uint8_t coverage)
{
    Apply<Op>(pixel, color, ZyFade(color.alpha, coverage));
}

template <typename Op>
void PaintSamples(ZyColor* pixels, std::ptrdiff_t width, ZyColor color, const ZyLineSamples& samples)
{
    samples.Spread([=](int column, int row, int left, int right) {
        ZyColor* pixel = pixels + row * width + column;
        if (left != 0)
            PaintPixel<Op>(pixel[0], color, static_cast<std::uint8_t>(left));
        if (right != 0)
            PaintPixel<Op>(pixel[1], color, static_cast<std::uint8_t>(right));
    });
}

template <typename Op>
void FillSpan(ZyColor* pixels, std::size_t count, ZyColor color, float share)
{
    const int weight = ZyFade(color.alpha, static_cast<std::uint8_t>(share * 255 + 0.5f));
    for (std::size_t i = 0; i < count; ++i)
        Apply<Op>(pixels[i], color, weight);
}

template <typename Op>
void CoverSpan(ZyColor* pixels, std::size_t count, ZyColor color, const std::uint8_t* coverage)
{
    for (std::size_t i = 0; i < count; ++i)
        Apply<Op>(pixels[i], color, ZyFade(color.alpha, coverage[i]));
}

template <typename Op>
void BlendSpan(ZyColor* pixels, std::size_t count, const ZyColor* source, std::uint8_t opacity)
{
    for (std::size_t i = 0; i < count; ++i)
        Apply<Op>(pixels[i], source[i], ZyFade(source[i].alpha, opacity));
}

template <typename Op>
constexpr ZySpanOp spanOp{PaintPixel<Op>, PaintSamples<Op>, FillSpan<Op>, CoverSpan<Op>, BlendSpan<Op>};

void FillAlphablend(ZyColor* pixels, std::size_t count, ZyColor color, float share)
{
    if (share < 1)
        ZyFastSpans::FillFinely(pixels, count, color, share);
    else if (!ZyFastSpans::Fill(pixels, count, color))
        FillSpan<Alphablend>(pixels, count, color, share);
}

void BlendSourceOver(ZyColor* pixels, std::size_t count, const ZyColor* source, std::uint8_t opacity)
{
    while (count > 0)
    {
        const std::size_t fast = ZyFastSpans::Composite(pixels, count, source, opacity);
        const std::size_t plain = std::min<std::size_t>(count - fast, 8);
        BlendSpan<SourceOver>(pixels + fast, plain, source + fast, opacity);
        pixels += fast + plain;
        source += fast + plain;
        count -= fast + plain;
    }
}

constexpr ZySpanOp alphablend{PaintPixel<Alphablend>, ZyFastSpans::PaintSamples, FillAlphablend, CoverSpan<Alphablend>,
                              BlendSpan<Alphablend>};

constexpr ZySpanOp sourceOver{PaintPixel<SourceOver>, PaintSamples<SourceOver>, FillSpan<SourceOver>,
                              CoverSpan<SourceOver>, BlendSourceOver};

/// In the order of ZyColorOp, from Alphablend on.
constexpr std::array spanOps{
    alphablend,
    spanOp<EachChannel<Modulate>>,
    spanOp<Copy>,
    spanOp<Overlay>,
    spanOp<Color>,
    spanOp<EachChannel<Invert>>,
    spanOp<EachChannel<Add>>,
    spanOp<EachChannel<Subtract>>,
    spanOp<Lighten>,
    spanOp<Darken>,
    spanOp<EachChannel<Difference>>,
    spanOp<EachChannel<IncContrast>>,
    spanOp<EachChannel<DecContrast>>,
    spanOp<EachChannel<LightenByContrast>>,
    spanOp<EachChannel<DarkenByContrast>>,
    spanOp<AddAndOverflow>,
};
} // namespace

const ZySpanOp* ZySpanOp::Find(ZyColorOp op)
{
    const std::size_t index = static_cast<std::uint32_t>(op) - 1u;
    return index < spanOps.size() ? &spanOps[index] : nullptr;
}

const ZySpanOp& ZySpanOp::GetSourceOver() { return sourceOver; }
