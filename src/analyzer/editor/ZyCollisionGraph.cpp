#include "analyzer/editor/ZyCollisionGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"

namespace
{
/// The band counts in shares of the plot's height, from its top.
void DrawStrip(ZyDrawer& drawer, const ZyRect& plot, ZyGraphRange band, std::span<const float> levels, ZyColor color)
{
    ZyBitmap row({static_cast<int>(levels.size()), 1});
    std::ranges::transform(levels, row.GetRow(0),
                           [color](float level) { return color.Faded(static_cast<std::uint8_t>(level * 255)); });
    const auto getRow = [&](double share) { return plot.y1 + static_cast<int>((plot.y2 - plot.y1) * share); };
    for (int y = getRow(band.from); y <= getRow(band.to); ++y)
        drawer.BitBlt({plot.x1, y, plot.x2, y}, row, {0, 0}, 255, ZyColorOp::Alphablend);
}
} // namespace

void ZyCollisionGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    constexpr double overlap = 0.2; // Of a step.
    const ZyRect& plot = editor.GetPlotRect();
    const std::vector<const Track*> tracks = GetShownTracks();
    const double step = std::min(0.2, 1 / static_cast<double>(tracks.size() + 2));
    DrawStrip(drawer, plot, {1 - step, 1}, m_collisions.columns, GetColor(drawer));
    for (std::size_t i = tracks.size(); i-- > 0;)
    {
        const double top = static_cast<double>(i) * step;
        DrawStrip(drawer, plot, {top, top + (1 + overlap) * step}, tracks[i]->shape.columns,
                  tracks[i]->watched->look.color);
    }
}

/// The loudest pair of tracks meets at the level of the second loudest track.
void ZyCollisionGraph::OnCurvesChanged()
{
    ZyCurve highest{}, second{};
    for (const Track* track : GetShownTracks())
    {
        if (track->curve.IsSilent()) // Slope and Gain may have raised its noise by far.
            continue;
        const ZyCurve& magnitudes = track->curve.GetMagnitudes();
        for (std::size_t i = 0; i < magnitudes.size(); ++i)
        {
            const float lower = std::min(highest[i], magnitudes[i]);
            second[i] = std::max(second[i], lower);
            highest[i] = std::max(highest[i], magnitudes[i]);
        }
    }
    constexpr float harmless = 0.003f;
    for (float& magnitude : second)
        magnitude = std::max(magnitude - harmless, 0.0f);
    SetShape(m_collisions, second);
}

void ZyCollisionGraph::OnColumnsChanged()
{
    ZyCurvesGraph::OnColumnsChanged();
    GetColumns().Read(m_collisions.heights, m_collisions.columns);
}
