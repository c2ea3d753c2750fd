#include "analyzer/editor/ZySpectrumGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyStyle.h"
#include "raster/ZyShapes.h"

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
    constexpr int areaShare = 112;                // 0.44 at the curve's highest point,
    constexpr float shareAtFloor = 0.03f / 0.44f; // and 0.03 at the floor.

    const std::vector<const Track*> tracks = GetShownTracks();
    m_rows.resize(tracks.size());
    std::vector<ZyCurveArea> areas;
    for (std::size_t i = tracks.size(); i-- > 0;)
    {
        const Shape& shape = tracks[i]->shape;
        m_rows[i].resize(shape.columns.size());
        std::ranges::transform(shape.columns, m_rows[i].begin(),
                               [=](float height) { return height > 0 ? floor + rise * height : belowPlot; });
        if (const ZyTrackLook& look = tracks[i]->watched->look; look.showArea)
            areas.push_back(
                {m_rows[i], look.color.Faded(areaShare), ZyRowFade{floor + rise * shape.highest, floor, shareAtFloor}});
    }

    // An area above a line would change its colour, and the list of tracks has no such colour.
    const int firstColumn = editor.GetPlotRect().x1;
    drawer.FillCurves(firstColumn, areas, belowPlot, ZyColorOp::Alphablend);
    for (std::size_t i = tracks.size(); i-- > 0;)
        drawer.Curve(firstColumn, m_rows[i], tracks[i]->watched->look.color,
                     tracks[i]->watched->look.thickLine ? thick : thin);
}
