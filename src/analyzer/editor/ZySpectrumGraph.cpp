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
    const double baseline = scale.ToPixel(0), rise = scale.ToPixel(1) - baseline;
    struct Curve
    {
        const ZyTrackLook& look;
        std::vector<double> rows;
    };
    std::vector<Curve> curves;
    for (const Track* track : GetShownTracks() | std::views::reverse)
    {
        Curve& curve = curves.emplace_back(track->watched->look);
        curve.rows.reserve(track->shape.columns.size());
        for (const float height : track->shape.columns)
            curve.rows.push_back(baseline + rise * height);
    }

    // An area above a line would change its colour, and the list of tracks has no such colour.
    constexpr int areaShare = 80;
    const int firstColumn = editor.GetPlotRect().x1;
    std::vector<ZyCurveArea> areas;
    for (const Curve& curve : curves)
        if (curve.look.showArea)
            areas.push_back({curve.rows, curve.look.color.Faded(areaShare)});
    drawer.FillCurves(firstColumn, areas, baseline, ZyColorOp::Alphablend);
    for (const Curve& curve : curves)
        drawer.Curve(firstColumn, curve.rows, curve.look.color,
                     std::max(1, editor.GetStyle().ScaleY(curve.look.thickLine ? 3 : 1)));
}
