#include "analyzer/editor/ZySpectrumGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyStyle.h"
#include "raster/ZyShapes.h"

#include <ranges>

void ZySpectrumGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    const ZyClipScope clip(drawer, editor.GetPlotRect());
    if (clip.IsEmpty())
        return;
    const ZyGraphScale scale = GetMapping(editor).y;
    const double floor = scale.ToPixel(0), rise = scale.ToPixel(1) - floor;
    const int thin = std::max(1, editor.GetStyle().ScaleY(1)), thick = std::max(1, editor.GetStyle().ScaleY(3));
    // Where a curve lies at the floor, it goes on out of sight, and so does its area: many silent tracks would else
    // make a strip there.
    const double belowPlot = floor + thick + 1;
    struct Curve
    {
        const Track& track;
        std::vector<double> rows;
    };
    std::vector<Curve> curves;
    for (const Track* track : GetShownTracks() | std::views::reverse)
    {
        Curve& curve = curves.emplace_back(*track);
        curve.rows.reserve(track->shape.columns.size());
        for (const float height : track->shape.columns)
            curve.rows.push_back(height > 0 ? floor + rise * height : belowPlot);
    }

    // An area above a line would change its colour, and the list of tracks has no such colour.
    constexpr int areaShare = 112;                // 0.44 at the curve's highest point,
    constexpr float shareAtFloor = 0.03f / 0.44f; // and 0.03 at the floor.
    const int firstColumn = editor.GetPlotRect().x1;
    std::vector<ZyCurveArea> areas;
    for (const auto& [track, rows] : curves)
        if (const ZyTrackLook& look = track.watched->look; look.showArea)
            areas.push_back({rows, look.color.Faded(areaShare),
                             ZyRowFade{floor + rise * track.shape.highest, floor, shareAtFloor}});
    drawer.FillCurves(firstColumn, areas, belowPlot, ZyColorOp::Alphablend);
    for (const auto& [track, rows] : curves)
        drawer.Curve(firstColumn, rows, track.watched->look.color, track.watched->look.thickLine ? thick : thin);
}
