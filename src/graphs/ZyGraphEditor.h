#pragma once

#include "graphs/ZyGraph.h"
#include "graphs/ZyGraphAxis.h"
#include "gui/base/ZyControl.h"

class ZyZoomer;

/// Shows graphs over a grid with labelled axes, and lets the user zoom into them and edit them.
///
/// The plot takes what the editor's layouts leave, less the margins for the labels.
class ZyGraphEditor : public ZyControl
{
public:
    using PointTextFunction = std::function<ZyString(const ZyGraphEditor& editor, ZyPointF value)>;

    explicit ZyGraphEditor(ZyString name = {});
    ~ZyGraphEditor() override;

    /// Earlier graphs lie above later ones, and are asked first. The first one may give the axes their ranges.
    void AddGraph(ZyGraph& graph, bool adoptsRanges = false);
    void RemoveGraph(ZyGraph& graph);
    void RemoveAllGraphs();

    // Axes.

    const ZyGraphAxis& GetAxis(ZyAxis axis) const { return ZyAt(m_axes, axis); }
    void SetAxis(ZyAxis axis, ZyGraphAxis settings);
    /// A second scale on the right. It follows the view of the y axis, and has no grid.
    void SetSecondaryAxis(std::optional<ZyGraphAxis> settings);
    void SetShowsAxisLines(bool shows);

    ZyString GetXText(double value) const { return m_axes.x.getText(value); }
    ZyString GetYText(double value) const { return m_axes.y.getText(value); }
    /// Without a function, the texts of both axes on a line each.
    ZyString GetPointText(ZyPointF value) const;
    void SetPointTextFunction(PointTextFunction function) { m_getPointText = std::move(function); }
    /// A box beside the mouse tells the values under it.
    void SetShowsReadout(bool shows);
    const ZyString& GetReadout() const { return m_readout.text; } ///< Empty while there is none.
    /// For a graph that is being drawn: this text takes the place of the read-out while the mouse is over the editor or
    /// drags. Transparent is the style's colour.
    void SetMessage(ZyString text, ZyColor color = {});

    // Geometry.

    const ZyRect& GetPlotRect() const { return m_plot; }
    ZyRect GetFrameRect() const { return ZyShrink(m_plot, -1); }
    /// All that graphs may draw on: handles at the edges reach beyond the plot.
    ZyRect GetOverlayRect() const;
    /// The visible parts of both axes as shares of their ranges; y counts from the bottom.
    const ZyGraphRanges& GetView() const { return m_view; }
    void SetView(const ZyGraphRanges& view);
    /// The pixels for a graph with these ranges.
    ZyGraphMapping Map(const ZyGraphRanges& ranges) const;
    /// The nearest line of the grid that a renderer's labels have made, or end of the axis; as shares of its range.
    /// Without such lines nothing snaps.
    double Snap(ZyAxis axis, double share) const;
    bool HasGridLines(ZyAxis axis) const { return !ZyAt(m_gridLines, axis).empty(); }

    ZySize ComputeMinimalSize() override;
    ZySize ComputeOptimalSize() override { return ComputeMinimalSize() + ZySize{96, 96}; }
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }
    void Refresh() override;
    void Paint(ZyDrawer& drawer) override;
    void GetHelpText(ZyHelpDescription& help) const override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void UpdatePlacement() override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDoublePress(const ZyMouseEvent& event) override;
    bool OnMouseMove(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override;
    void OnMouseLeave() override;
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    bool OnCharacter(const ZyCharacterEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    enum class Drag
    {
        None,
        Zoom,
        Pan,
    };

    /// A text in a box beside the mouse.
    struct Label
    {
        ZyString text;
        ZyColor color;
        ZyRect box;
    };

    ZyRect GetMargins() const;
    void PrepareGraphs();
    void FollowZoomers();

    template <typename Event>
    bool OfferToGraphs(bool (ZyGraph::*handler)(ZyGraphEditor&, const Event&), const Event& event);
    bool IsZoomGesture(const ZyMouseEvent& event) const;
    ZyPointF ToShares(ZyPoint point) const { return Map({}).ToValue(point); }
    ZyPoint ToPixel(ZyPointF shares) const;
    void ZoomAt(ZyPoint point, bool zoomsIn);
    void Pan(ZyPoint point);
    void ZoomToDragged();
    void PointAt(std::optional<ZyPoint> point);

    ZyGraphAxis AskForLabels(ZyGraphAxis axis, ZyGraph::Side side) const;
    void PaintAxes(ZyDrawer& drawer);
    void PaintGraphs(ZyDrawer& drawer);
    void PaintLabel(ZyDrawer& drawer, const Label& label) const;

    std::vector<ZyGraph*> m_graphs;
    ZyVector2DT<ZyGraphAxis> m_axes;
    std::optional<ZyGraphAxis> m_secondaryAxis;
    ZyVector2DT<std::vector<double>> m_gridLines; ///< As last painted.
    bool m_showsAxisLines = true;

    ZyVector2DT<ZyZoomer*> m_zoomers; ///< That of y counts from the top.
    ZyGraphRanges m_view;
    ZyRect m_plot;
    Drag m_drag = Drag::None;
    ZyPointF m_dragStart, m_dragEnd; ///< As shares of the ranges.

    PointTextFunction m_getPointText;
    bool m_showsReadout = false;
    std::optional<ZyPoint> m_mouse;
    Label m_readout, m_message;
};
