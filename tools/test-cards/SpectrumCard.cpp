/*
 * Paints two 800 by 450 pictures of a spectrum editor from fixed data. Both go through
 * PaintEditor, which has an Editor draw the window and the empty graph, then limits drawing to the
 * plot and hands the drawer to a callback that adds the curves. PaintCurve turns a track's stored
 * levels into one row per pixel column by way of GetLevel, then fills and strokes them. Curves and
 * grid take their positions from the same plot rectangle, so they stay aligned when it changes.
 */
#include "Cards.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "drawing/ZyTextLayouter.h"
#include "raster/ZyShapes.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{
constexpr auto op = ZyColorOp::Alphablend;
constexpr std::uint32_t textColor = 0xE9E6E1;
constexpr std::uint32_t shapeColor = 0xCAC6BF;
constexpr std::uint32_t gridColor = 0x353940;
// Both corners belong to the plot: columns 235 to 768 and rows 129 to 381 make 534 by 253 pixels.
// A full span is therefore the size minus one, which puts a value of 1 on the last pixel and not
// one past it.
constexpr ZyRect plot{235, 129, 768, 381};

/// Levels from the floor, 0, to the top, 255, at even steps from 20 Hz to 20 kHz.
using Levels = std::array<std::uint8_t, 49>;

// One curve and its entry in the track list. The two flags steer both PaintCurve and the
// brightness of the words "Thick" and "Fill" in that list.
struct Track
{
    const char* name;
    std::uint32_t color;
    bool isThick;
    bool isFilled;
    Levels levels;
};

// The order counts: PaintTracks lists the tracks from the first down, while PaintSpectrum paints
// them from the last to the first, so the first lies on top. PaintManyCurves takes its index
// modulo 8, which has to stay in step with the number of entries.
constexpr Track tracks[] = {
    {"Lead vocal", 0x20BCB2, true, false, {{0,   0,   0,   0,   5,   16,  29,  43,  58,  75,  92,  110, 134,
                                            169, 202, 230, 246, 252, 249, 248, 253, 255, 251, 245, 240, 237,
                                            232, 228, 226, 224, 224, 227, 236, 243, 245, 241, 235, 229, 224,
                                            219, 214, 212, 210, 206, 199, 188, 173, 148, 100}}},
    {"Drumset", 0xCF58A5, false, false, {{174, 173, 186, 207, 227, 243, 252, 255, 253, 246, 233, 219, 207,
                                          197, 192, 187, 184, 179, 172, 167, 162, 157, 152, 152, 152, 153,
                                          156, 160, 163, 167, 171, 175, 179, 184, 188, 192, 196, 199, 203,
                                          205, 207, 209, 209, 207, 202, 193, 182, 162, 123}}},
    {"Bass", 0x5B7DF0, false, true, {{178, 187, 201, 217, 231, 242, 250, 254, 254, 251, 249, 246, 238,
                                      231, 220, 208, 199, 189, 181, 175, 169, 166, 164, 164, 161, 157,
                                      150, 143, 133, 123, 113, 102, 91,  80,  69,  59,  48,  37,  25,
                                      12,  0,   0,   0,   0,   0,   0,   0,   0,   0}}},
    {"Guitar", 0xBE90F8, false, false, {{0,   0,   0,   0,   11,  35,  66,  102, 140, 173, 198, 213, 222,
                                         225, 227, 238, 247, 253, 255, 248, 241, 235, 232, 230, 229, 232,
                                         237, 244, 249, 252, 253, 252, 248, 242, 233, 223, 209, 193, 174,
                                         153, 131, 108, 86,  63,  38,  11,  0,   0,   0}}},
    {"Vocals", 0xF2BA2C, true, false, {{0,   0,   0,   0,   0,   0,   0,   0,   0,   1,   17,  48,  89,
                                        125, 162, 196, 221, 241, 248, 250, 254, 254, 252, 248, 241, 236,
                                        228, 222, 219, 217, 217, 220, 227, 232, 234, 231, 226, 222, 217,
                                        213, 211, 212, 214, 214, 209, 200, 186, 161, 111}}},
    {"Percussion", 0xFB8274, true, false, {{11,  9,   12,  20,  30,  38,  44,  49,  55,  61,  67,  74,  83,
                                            92,  101, 111, 126, 152, 163, 177, 180, 159, 148, 143, 140, 139,
                                            125, 128, 134, 142, 154, 163, 174, 186, 196, 206, 215, 225, 234,
                                            242, 249, 253, 255, 254, 250, 242, 230, 208, 171}}},
    {"Acoustic guitar", 0x8CF0A8, true, false, {{0,   0,   0,   0,   13,  38,  72,  113, 154, 189, 216, 236, 250,
                                                 255, 254, 253, 249, 243, 238, 231, 225, 220, 215, 212, 208, 206,
                                                 204, 204, 205, 208, 211, 215, 219, 223, 228, 232, 236, 238, 238,
                                                 237, 234, 231, 228, 223, 216, 208, 196, 174, 128}}},
    {"Keyboard", 0xF3C6F4, true, false, {{0,   0,   0,   0,   22,  49,  82,  117, 153, 183, 206, 218, 223,
                                          224, 228, 243, 251, 254, 254, 250, 247, 243, 237, 232, 223, 215,
                                          204, 195, 187, 177, 166, 155, 143, 131, 118, 106, 93,  79,  64,
                                          48,  31,  14,  0,   0,   0,   0,   0,   0,   0}}},
};

/// A smooth curve through the levels, at a position from 0 to 1.
double GetLevel(const Levels& levels, double position)
{
    const double place = position * (levels.size() - 1);
    // The last segment starts at index 47. Position 1 gives place 48, which the limit turns into
    // index 47 with t = 1, and that yields exactly the last level.
    const int index = std::min(static_cast<int>(place), static_cast<int>(levels.size()) - 2);
    const double t = place - index;
    // Repeats the first or last level for neighbours beyond the ends: index - 1 is -1 in the first
    // segment, and index + 2 is 49 in the last.
    const auto at = [&](int i) {
        return levels[static_cast<std::size_t>(std::clamp(i, 0, static_cast<int>(levels.size()) - 1))] / 255.0;
    };
    const double a = at(index - 1), b = at(index), c = at(index + 1), d = at(index + 2);
    // A Catmull-Rom spline, which passes through b at t = 0 and through c at t = 1. It can swing
    // past the levels around it, hence the clamp: halfway between the middle two of 0, 0, 0, 5, as
    // in the lead vocal, it gives -5/16 of a level.
    return std::clamp(b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a))), 0.0, 1.0);
}

// Relies on the caller's clipping: a positive shift moves the curve down, possibly below the plot,
// and thick lines reach one column past either side.
void PaintCurve(ZyDrawerToZyBitmap& drawer, const Track& track, double shift = 0)
{
    std::vector<double> rows;
    // Rows grow downwards, so a level of 1 lands on 381 - 252 = 129, the top of the plot, and a
    // level of 0 on 381.
    for (int x = plot.x1; x <= plot.x2; ++x)
        rows.push_back(plot.y2 -
                       GetLevel(track.levels, static_cast<double>(x - plot.x1) / (plot.GetWidth() - 1)) *
                           (plot.GetHeight() - 1) +
                       shift);
    // The area comes before the line, so that the line is blended over it at full strength.
    if (track.isFilled)
    {
        // The fade is bounded by the curve's peak, which is the smallest row, and the floor of the
        // plot.
        const ZyCurveArea area{rows, ZyColor::FromRGB(track.color, 112),
                               ZyRowFade{std::ranges::min(rows), plot.y2, 0.07f}};
        drawer.FillCurves(plot.x1, {&area, 1}, plot.y2, op);
    }

    const ZyColor color = ZyColor::FromRGB(track.color);
    const auto paintLine = [&](double x1, double y1, double x2, double y2) {
        drawer.MoveToF({x1, y1});
        drawer.LineToF({x2, y2}, color, op);
    };
    // Each line joins a column to the one before it, so 534 rows make 533 lines.
    for (std::size_t i = 1; i < rows.size(); ++i)
    {
        const double x = plot.x1 + static_cast<double>(i);
        paintLine(x - 1, rows[i - 1], x, rows[i]);
        if (!track.isThick)
            continue;
        // Thickness comes from three more lines, all one row lower: straight below, one column to
        // the left and one to the right. A flat stretch becomes two rows high, a steep one about
        // three columns wide.
        paintLine(x - 1, rows[i - 1] + 1, x, rows[i] + 1);
        paintLine(x - 2, rows[i - 1] + 1, x - 1, rows[i] + 1);
        paintLine(x, rows[i - 1] + 1, x + 1, rows[i] + 1);
    }
}

/// The parts of the editor around the curves that consist of shapes and text.
class Editor
{
public:
    explicit Editor(ZyDrawerToZyBitmap& drawer) : m_drawer(drawer) {}

    void PaintFrame()
    {
        // Copy replaces what the new bitmap holds. What follows is blended with this ground, so it
        // has to be painted first.
        m_drawer.FillRectangle({0, 0, 799, 449}, ZyColor::FromRGB(0x15181A), ZyColorOp::Copy);
        m_drawer.FillRectangleGradient({1, 0, 798, 27}, ZyColor::FromRGB(0x282E32), ZyColor::FromRGB(0x212629), false,
                                       op);
        PaintText(m_title, {11, 0, 300, 27}, "ZyQuorlith", 0);
        PaintText(m_normal, {87, 0, 300, 27}, "(7.10)", 0);
        PaintKnobs();
        PaintTracks();
        PaintTabs();
    }

    void PaintGraph()
    {
        m_drawer.FillRoundRectangle({188, 94, 793, 417}, 4, ZyColor::FromRGB(0x25292C), op);
        // One pixel smaller on each side, which leaves the shape before it visible as a border.
        m_drawer.FillRoundRectangle({189, 95, 792, 416}, 3, ZyColor::FromRGB(0x0D0E0F), op);
        int x = 192;
        for (const char* text : {"Pause", "Normalize", "Super-resolution"})
        {
            // PaintButton starts the text 28 pixels in, so 36 leaves 8 to the right of it.
            const int width = ZyTextLayouter::MeasureText(m_normal, text).x + 36;
            PaintButton(ZyRect::FromSize(x, 98, width, 22), text);
            x += width + 4;
        }
        PaintFrequencies();
        PaintLevels();
    }

private:
    // Adds the middle and single-line flags itself, so callers pass just the horizontal placement,
    // or 0 for none.
    void PaintText(const ZyFont& font, const ZyRect& rect, const ZyString& text, int placement,
                   std::uint32_t color = textColor, std::uint8_t alpha = 230)
    {
        m_drawer.AlignedTextOut(font, rect, text,
                                static_cast<std::uint8_t>(placement | ZyTextMiddle | ZyTextSingleLine),
                                ZyColor::FromRGB(color, alpha), op);
    }

    void PaintButton(const ZyRect& rect, const char* text)
    {
        m_drawer.FillRoundRectangle(rect, 3, ZyColor::FromRGB(0x0A0C0D), op);
        m_drawer.FillRoundRectangle({rect.x1 + 1, rect.y1 + 1, rect.x2 - 1, rect.y2 - 1}, 2, ZyColor::FromRGB(0x2B3236),
                                    op);
        PaintText(m_normal, {rect.x1 + 28, rect.y1, rect.x2, rect.y2}, text, 0);
    }

    void PaintKnobs()
    {
        constexpr const char* knobs[][2] = {
            {"Averaging", "100 ms"}, {"Smoothness", "4.0%"}, {"Resolution", "-60.00 dB"}, {"Gain", "0.00 dB"},
            {"Slope", "+3.00 dB"},   {"Decay", "0.00%"},     {"Deharmonize", "0.00%"}};
        for (int i = 0; i < 7; ++i)
        {
            // Rounds each edge from the whole width instead of adding up a rounded one, so that
            // errors don't pile up. Box 0 spans 6 to 114 and box 1 starts at 119, with four free
            // columns between neighbours. The last box ends at 793, in line with the graph.
            const int left = 6 + static_cast<int>(std::lround(i * 792 / 7.0));
            const int right = 2 + static_cast<int>(std::lround((i + 1) * 792 / 7.0)) - 1;
            m_drawer.FillRoundRectangle({left, 32, right, 61}, 4, ZyColor::FromRGB(0xFFFFFF, 10), op);
            m_drawer.FillCircle({left + 15, 47}, 6, ZyColor::FromRGB(0x3B444A), op);
            m_drawer.Circle({left + 15, 47}, 10, ZyColor::FromRGB(0x3B444A), op);
            PaintText(m_normal, {left + 28, 32, right, 46}, knobs[i][0], ZyTextCenter);
            PaintText(m_normal, {left + 28, 46, right, 60}, knobs[i][1], ZyTextCenter);
        }
    }

    void PaintTracks()
    {
        m_drawer.FillRoundRectangle({6, 218, 183, 417}, 4, ZyColor::FromRGB(0x1B1F22), op);
        PaintText(m_normal, {14, 218, 183, 241}, "Tracks", 0);
        // Eight entries of 32 rows need 256, but the list has 170. The sixth starts at 405 and is
        // cut off after 414, and the last two fall outside altogether.
        const ZyClipScope clip(m_drawer, {6, 245, 183, 414});
        int y = 245;
        for (const Track& track : tracks)
        {
            m_drawer.Rectangle({32, y + 5, 55, y + 25}, ZyColor::FromRGB(shapeColor), op);
            m_drawer.FillRectangle({33, y + 6, 54, y + 24}, ZyColor::FromRGB(track.color), op);
            PaintText(m_normal, {60, y + 1, 183, y + 15}, track.name, 0);
            PaintText(m_small, {60, y + 16, 183, y + 27}, "Thick", 0, textColor, track.isThick ? 230 : 72);
            PaintText(m_small, {122, y + 16, 183, y + 27}, "Fill", 0, textColor, track.isFilled ? 230 : 72);
            y += 32;
        }
    }

    void PaintTabs()
    {
        int x = 188;
        for (const char* text : {"Spectrum", "Sonogram", "Collisions", "Loudness"})
        {
            const int width = ZyTextLayouter::MeasureText(m_title, text).x + 28;
            // Widths are at least 28, so x has this value for the first tab alone, which is shown
            // as the selected one.
            if (x == 188)
            {
                m_drawer.FillRectangle({x, 66, x + width - 1, 89}, ZyColor::FromRGB(0x22272A), op);
                m_drawer.FillRectangle({x, 88, x + width - 1, 89}, ZyColor::FromRGB(0x57BAF0), op);
            }
            PaintText(m_title, ZyRect::FromSize(x, 66, width, 23), text, ZyTextCenter);
            x += width;
        }
    }

    void PaintFrequencies()
    {
        constexpr std::pair<int, const char*> labels[] = {{20, "20"},     {50, "50"},    {100, "100"}, {200, "200"},
                                                          {500, "500"},   {1000, "1k"},  {2000, "2k"}, {5000, "5k"},
                                                          {10000, "10k"}, {20000, "20k"}};
        // Three decades fill the width on a logarithmic scale, and fractions are cut off: 200 Hz
        // is one decade up, 533 / 3 = 177.67, so column 235 + 177 = 412.
        const auto getColumn = [](int frequency) {
            return plot.x1 + static_cast<int>(std::log10(frequency / 20.0) / 3 * (plot.GetWidth() - 1));
        };
        const auto paintLine = [&](int frequency, std::uint8_t alpha) {
            const int x = getColumn(frequency);
            m_drawer.FillRectangle({x, plot.y1, x, plot.y2}, ZyColor::FromRGB(gridColor, alpha), op);
        };

        m_drawer.FillRectangle({plot.x1, plot.y2, plot.x2, plot.y2}, ZyColor::FromRGB(shapeColor, 150), op);
        for (const auto& [frequency, text] : labels)
        {
            const int width = ZyTextLayouter::MeasureText(m_small, text).x;
            // Labels are centred on their columns, except that the first starts at the left edge
            // of the plot and the last ends at the right one.
            const int x = getColumn(frequency) - (frequency == 20 ? 0 : frequency == 20000 ? width - 1 : width / 2);
            PaintText(m_small, ZyRect::FromSize(x, plot.y2 + 2, width, 14), text, 0, shapeColor, 150);
            // The line at 20 Hz is left to PaintLevels, which paints the left axis there.
            if (frequency > 20 && frequency < 20000)
                paintLine(frequency, 120);
        }
        // Fainter lines from 30 Hz to 9 kHz. Steps 1, 2 and 5 are left out because the labelled
        // lines are already there, and blending a second one over them would make them stronger.
        for (const int decade : {10, 100, 1000})
            for (const int step : {3, 4, 6, 7, 8, 9})
                paintLine(decade * step, 51);
    }

    void PaintLevels()
    {
        m_drawer.FillRectangle({plot.x1, plot.y1, plot.x1, plot.y2}, ZyColor::FromRGB(shapeColor, 150), op);
        for (int level = 0; level >= -60; level -= 10)
        {
            // 60 dB cover 252 rows, so 10 dB are 42: 0 dB lies on row 129, -10 dB on 171 and -60
            // dB on 381.
            const int y = static_cast<int>(std::lround(plot.y2 - (level + 60) / 60.0 * (plot.GetHeight() - 1)));
            if (level < 0 && level > -60)
                m_drawer.FillRectangle({plot.x1, y, plot.x2, y}, ZyColor::FromRGB(gridColor, 120), op);
            // Labels are 14 rows high and centred on their lines, but the outer two are moved
            // inwards. The one for -60 dB ends on row 382, just above the frequencies, which start
            // on 383.
            const int top = y - (level == 0 ? 2 : level == -60 ? 12 : 7);
            PaintText(m_small, {191, top, 230, top + 13}, std::to_string(level) + " dB", ZyTextRight, shapeColor, 150);
        }
    }

    // Not owned: the drawer has to outlive the editor, which PaintEditor ensures by declaring it
    // first.
    ZyDrawerToZyBitmap& m_drawer;
    ZyFont m_normal = LoadFont("DejaVu Sans", 12);
    ZyFont m_title = LoadFont("DejaVu Sans", 13);
    ZyFont m_small = LoadFont("DejaVu Sans", 10);
};

/// The editor with curves that paint(drawer) adds.
template <typename PaintCurves>
ZyBitmap PaintEditor(PaintCurves paint)
{
    ZyBitmap card(ZySize{800, 450});
    ZyDrawerToZyBitmap drawer(card);
    Editor editor(drawer);
    editor.PaintFrame();
    editor.PaintGraph();
    // Set after the graph is painted, because its buttons and labels lie outside the plot and
    // would be cut off.
    const ZyClipScope clip(drawer, plot);
    paint(drawer);
    return card;
}
} // namespace

ZyBitmap PaintSpectrum()
{
    return PaintEditor([](ZyDrawerToZyBitmap& drawer) {
        std::for_each(std::rbegin(tracks), std::rend(tracks), [&](const Track& track) { PaintCurve(drawer, track); });
    });
}

ZyBitmap PaintManyCurves()
{
    return PaintEditor([](ZyDrawerToZyBitmap& drawer) {
        for (int i = 0; i < 40; ++i)
        {
            // A copy, as the tracks are constant and the fill is chosen anew here.
            Track track = tracks[i % 8];
            // 5 and 8 have no common factor, so the eight filled curves, at 0, 5, 10 and so on to
            // 35, use each track once.
            track.isFilled = i % 5 == 0;
            // The last curve is shifted by 4.3 * 39 = 167.7 rows. The fraction makes the curves
            // fall differently between pixel rows.
            PaintCurve(drawer, track, 4.3 * i);
        }
    });
}
