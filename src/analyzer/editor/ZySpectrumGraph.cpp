#include "analyzer/editor/ZySpectrumGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"

#include <ranges>

namespace
{
void DrawTrack(ZyDrawer& drawer, const ZyTrackLook& look, int firstColumn, std::span<double> rows, double baseline)
{
    constexpr int areaShare = 80;
    if (look.showArea)
        drawer.FillCurve(firstColumn, rows, baseline, look.color.Faded(areaShare), ZyColorOp::Alphablend);
    drawer.Curve(firstColumn, rows, look.color);
    if (!look.thickLine)
        return;
    for (double& row : rows)
        row += 1;
    for (const int shift : {0, -1, 1})
        drawer.Curve(firstColumn + shift, rows, look.color);
}
} // namespace

void ZySpectrumGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    const ZyClipScope clip(drawer, editor.GetPlotRect());
    if (clip.IsEmpty())
        return;
    const ZyGraphScale scale = GetMapping(editor).y;
    const double baseline = scale.ToPixel(0), rise = scale.ToPixel(1) - baseline;
    const std::vector<const Track*> tracks = GetShownTracks();
    std::vector<double> rows;
    for (const Track* track : tracks | std::views::reverse)
    {
        rows.resize(track->shape.columns.size());
        std::ranges::transform(track->shape.columns, rows.begin(),
                               [=](float height) { return baseline + rise * height; });
        DrawTrack(drawer, track->watched->look, editor.GetPlotRect().x1, rows, baseline);
    }
}
