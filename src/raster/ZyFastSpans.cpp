#include "raster/ZyFastSpans.h"

#include <bit>
#include <immintrin.h>

// Functions that use AVX2 say so one by one: the rest of the program must run without.
#define ZY_AVX2 [[gnu::target("avx2")]]

namespace
{
/// The same weight for blue, green and red; none for alpha, so that it stays.
long long SpreadWeight(int weight) { return weight * 0x1'0001'0001LL; }

/// Blends 16-bit channels. What has no weight stays as it is.
__m128i Blend(__m128i below, __m128i color, __m128i weight)
{
    const __m128i hasNone = _mm_cmpeq_epi16(weight, _mm_setzero_si128());
    const __m128i rest = _mm_sub_epi16(_mm_sub_epi16(_mm_set1_epi16(255), weight), hasNone);
    return _mm_srli_epi16(_mm_add_epi16(_mm_mullo_epi16(color, weight), _mm_mullo_epi16(below, rest)), 8);
}

/// Blends eight pixels with a colour's share of the result, which is given for 16-bit channels.
ZY_AVX2 __m256i Blend(__m256i below, __m256i share, __m256i rest)
{
    const __m256i zero = _mm256_setzero_si256();
    const __m256i lower = _mm256_mulhi_epu16(_mm256_unpacklo_epi8(zero, below), rest);
    const __m256i upper = _mm256_mulhi_epu16(_mm256_unpackhi_epi8(zero, below), rest);
    return _mm256_packus_epi16(_mm256_srli_epi16(_mm256_add_epi16(lower, share), 8),
                               _mm256_srli_epi16(_mm256_add_epi16(upper, share), 8));
}

/// Moves 16-bit channels from below towards a colour, by shares of 32768, and rounds.
ZY_AVX2 __m256i Mix(__m256i below, __m256i color, __m256i share)
{
    return _mm256_add_epi16(below, _mm256_mulhrs_epi16(_mm256_sub_epi16(color, below), share));
}

/// Eight pixels onto opaque ones.
ZY_AVX2 __m256i Composite(__m256i below, __m256i source, __m256i opacity)
{
    const __m256i zero = _mm256_setzero_si256();
    const __m256i alpha = _mm256_srli_epi32(source, 24);
    const __m256i weight =
        _mm256_srli_epi32(_mm256_mullo_epi16(_mm256_add_epi32(alpha, _mm256_set1_epi32(1)), opacity), 8);
    const __m256i share = _mm256_add_epi32(_mm256_slli_epi32(weight, 7), _mm256_srli_epi32(weight, 1));
    const __m256i color = _mm256_or_si256(source, _mm256_set1_epi32(static_cast<int>(0xff000000)));
    // One share for each of a pixel's four channels.
    const __m256i lower = _mm256_shuffle_epi8(
        share, _mm256_set_epi64x(0x0504050405040504, 0x0100010001000100, 0x0504050405040504, 0x0100010001000100));
    const __m256i upper = _mm256_shuffle_epi8(
        share, _mm256_set_epi64x(0x0d0c0d0c0d0c0d0c, 0x0908090809080908, 0x0d0c0d0c0d0c0d0c, 0x0908090809080908));
    return _mm256_packus_epi16(Mix(_mm256_unpacklo_epi8(below, zero), _mm256_unpacklo_epi8(color, zero), lower),
                               Mix(_mm256_unpackhi_epi8(below, zero), _mm256_unpackhi_epi8(color, zero), upper));
}

ZY_AVX2 bool AreOpaque(__m256i pixels)
{
    return _mm256_testc_si256(pixels, _mm256_set1_epi32(static_cast<int>(0xff000000)));
}

/// Of 65536 parts, blue, green and red get so many of the colour and keep so many of their own. The rounding is added
/// in parts of 256.
ZY_AVX2 void FillAVX2(ZyColor* pixels, std::size_t count, ZyColor color, int weight, int kept, int rounding)
{
    constexpr long long keptAlpha = 65535LL << 48, roundedAlpha = 128LL << 48; // Together they keep all of it.
    color.alpha = 0;
    const __m256i channels = _mm256_unpacklo_epi8(_mm256_setzero_si256(), _mm256_set1_epi32(std::bit_cast<int>(color)));
    const __m256i share = _mm256_add_epi16(_mm256_mulhi_epu16(channels, _mm256_set1_epi16(static_cast<short>(weight))),
                                           _mm256_set1_epi64x(roundedAlpha + SpreadWeight(rounding)));
    const __m256i rest = _mm256_set1_epi64x(keptAlpha + SpreadWeight(kept));
    for (; count >= 8; pixels += 8, count -= 8)
    {
        __m256i* place = reinterpret_cast<__m256i*>(pixels);
        _mm256_storeu_si256(place, Blend(_mm256_loadu_si256(place), share, rest));
    }
    const __m256i remaining =
        _mm256_cmpgt_epi32(_mm256_set1_epi32(static_cast<int>(count)), _mm256_setr_epi32(0, 1, 2, 3, 4, 5, 6, 7));
    int* place = reinterpret_cast<int*>(pixels);
    _mm256_maskstore_epi32(place, remaining, Blend(_mm256_maskload_epi32(place, remaining), share, rest));
}

/// Blends 16-bit channels. What has no weight stays as it is.
ZY_AVX2 __m256i BlendByWeight(__m256i below, __m256i color, __m256i weight)
{
    const __m256i hasNone = _mm256_cmpeq_epi16(weight, _mm256_setzero_si256());
    const __m256i rest = _mm256_sub_epi16(_mm256_sub_epi16(_mm256_set1_epi16(255), weight), hasNone);
    return _mm256_srli_epi16(_mm256_add_epi16(_mm256_mullo_epi16(color, weight), _mm256_mullo_epi16(below, rest)), 8);
}

ZY_AVX2 void CoverTileAVX2(ZyColor* pixels, std::size_t width, ZyColor color,
                           std::span<const ZyFastSpans::TileRow> rows)
{
    const __m256i zero = _mm256_setzero_si256();
    const __m256i channels = _mm256_unpacklo_epi8(_mm256_set1_epi32(std::bit_cast<int>(color)), zero);
    // These pick the high byte of each pixel's product for its blue, green and red, and nothing for the other bytes.
    constexpr auto nothing = static_cast<long long>(0x8080'8000'8000'8000);
    const long long first = nothing + SpreadWeight(1), second = nothing + SpreadWeight(5);
    const __m256i lower = _mm256_set_epi64x(second, first, second, first);
    const __m256i upper = _mm256_add_epi64(lower, _mm256_set1_epi64x(SpreadWeight(8)));
    for (std::size_t i = 0; i < rows.size(); ++i)
    {
        const __m256i weight = _mm256_mullo_epi16(_mm256_loadu_si256(reinterpret_cast<const __m256i*>(rows[i].data())),
                                                  _mm256_set1_epi32(color.alpha + 1));
        __m256i* place = reinterpret_cast<__m256i*>(pixels + i * width);
        const __m256i below = _mm256_loadu_si256(place);
        _mm256_storeu_si256(
            place, _mm256_packus_epi16(
                       BlendByWeight(_mm256_unpacklo_epi8(below, zero), channels, _mm256_shuffle_epi8(weight, lower)),
                       BlendByWeight(_mm256_unpackhi_epi8(below, zero), channels, _mm256_shuffle_epi8(weight, upper))));
    }
}

ZY_AVX2 std::size_t CompositeEights(ZyColor* pixels, std::size_t count, const ZyColor* source, int opacity)
{
    for (std::size_t i = 0; i < count; i += 8)
    {
        __m256i* place = reinterpret_cast<__m256i*>(pixels + i);
        const __m256i below = _mm256_loadu_si256(place);
        if (!AreOpaque(below))
            return i;
        const __m256i colors = _mm256_loadu_si256(reinterpret_cast<const __m256i*>(source + i));
        _mm256_storeu_si256(place, Composite(below, colors, _mm256_set1_epi32(opacity)));
    }
    return count;
}

bool HasAVX2() { return __builtin_cpu_supports("avx2"); }
} // namespace

void ZyFastSpans::PaintSamples(ZyColor* pixels, std::ptrdiff_t width, ZyColor color, const ZyLineSamples& samples)
{
    // Two neighbouring pixels at a time, with 16 bits for each channel and no weight for alpha.
    const __m128i zero = _mm_setzero_si128();
    const __m128i channels = _mm_unpacklo_epi8(_mm_set1_epi32(std::bit_cast<int>(color)), zero);
    const __m128i alpha = _mm_set1_epi64x(SpreadWeight(color.alpha + 1));
    const auto paint = [=](ZyColor* pixel, __m128i across, __m128i down) {
        const __m128i coverage = _mm_srli_epi16(_mm_mullo_epi16(across, down), 8);
        const __m128i weight = _mm_srli_epi16(_mm_mullo_epi16(coverage, alpha), 8);
        // One by one: the line has just written them in other pairs.
        const __m128i below = _mm_unpacklo_epi32(_mm_loadu_si32(pixel), _mm_loadu_si32(pixel + 1));
        const __m128i blended = Blend(_mm_unpacklo_epi8(below, zero), channels, weight);
        _mm_storeu_si64(pixel, _mm_packus_epi16(blended, zero));
    };
    const __m128i left = _mm_set_epi64x(0, -1), ends = _mm_set_epi64x(SpreadWeight(1), SpreadWeight(257));
    samples.ForEach([&](int column, int row, int right, int down) {
        const __m128i across = _mm_add_epi16(_mm_xor_si128(_mm_set1_epi16(static_cast<short>(right)), left), ends);
        const __m128i lower = _mm_set1_epi16(static_cast<short>(down));
        ZyColor* pixel = pixels + row * width + column;
        paint(pixel, across, _mm_xor_si128(lower, _mm_set1_epi16(255)));
        paint(pixel + width, across, lower);
    });
}

bool ZyFastSpans::Fill(ZyColor* pixels, std::size_t count, ZyColor color)
{
    const int weight = color.alpha;
    if (HasAVX2() && weight != 0)
        FillAVX2(pixels, count, color, weight * 256, (255 - weight) * 256, 0);
    return HasAVX2();
}

void ZyFastSpans::FillFinely(ZyColor* pixels, std::size_t count, ZyColor color, float share)
{
    constexpr int perLevel = 257, half = 128; // 255 levels fill 16 bits.
    const int weight = static_cast<int>(share * static_cast<float>(color.alpha * perLevel)), kept = 65536 - weight;
    if (weight == 0)
        return;
    if (HasAVX2())
        return FillAVX2(pixels, count, color, weight, kept, half);
    const auto blend = [=](int below, int level) {
        return static_cast<std::uint8_t>(((level * weight >> 8) + (below * kept >> 8) + half) >> 8);
    };
    for (ZyColor& pixel : std::span(pixels, count))
        pixel = {blend(pixel.blue, color.blue), blend(pixel.green, color.green), blend(pixel.red, color.red),
                 pixel.alpha};
}

bool ZyFastSpans::CoverTile(ZyColor* pixels, std::size_t width, ZyColor color, std::span<const TileRow> rows)
{
    if (HasAVX2())
        CoverTileAVX2(pixels, width, color, rows);
    return HasAVX2();
}

std::size_t ZyFastSpans::Composite(ZyColor* pixels, std::size_t count, const ZyColor* source, std::uint8_t opacity)
{
    return HasAVX2() ? CompositeEights(pixels, count / 8 * 8, source, opacity) : 0;
}
