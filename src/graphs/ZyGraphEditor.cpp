#include "graphs/ZyGraphEditor.h"

#include "core/text/ZyFormatter.h"
#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphMarks.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutCorner.h"
#include "gui/controls/ZyZoomer.h"
#include "io/ZyXMLItem.h"

#include <ranges>
#include <utility>

namespace
{
constexpr double narrowestView = 1e-8;

ZyString GetStateName(std::size_t graph) { return ZyFormat("graph{0}", graph); }
} // namespace

/// Lies over the plot, and shows one graph on what the editor has painted.
class ZyGraph::ZyOverlayPainter final : public ZyControl
{
public:
    explicit ZyOverlayPainter(ZyGraph& graph) : m_graph(graph)
    {
        SetControlType(ZyControlType::NoBackground);
        SetFloating(true);
        SetReceivesMouse(false);
        SetTabStop(false);
    }

    void Paint(ZyDrawer& drawer) override
    {
        ZyGraphEditor& editor = *m_graph.GetEditor();
        ZyDrawer inEditor(drawer, editor.GetWindowPosition() - GetWindowPosition());
        if (m_graph.isVisible && !editor.GetPlotRect().IsEmpty())
            m_graph.Draw(editor, inEditor);
    }

private:
    ZyGraph& m_graph;
};

ZyGraphEditor::ZyGraphEditor(ZyString name) : ZyControl(std::move(name))
{
    GetMeasuring().countsFreeChildren = false;
    const auto addZoomer = [this](ZyString zoomerName, ZyAxis axis, ZyLayout& strip) {
        auto& zoomer = AddChild<ZyZoomer>(std::move(zoomerName), axis, 0, 1, ZyZoomer::AllButtons, narrowestView);
        zoomer.OnNotify.Connect(*this, [this] { FollowZoomers(); });
        strip.AddControl(zoomer);
        return &zoomer;
    };
    auto& frame = AddLayout<ZyLayoutCorner>();
    m_zoomers = {addZoomer("ZoomerX", ZyAxis::X, frame.GetBottom()), addZoomer("ZoomerY", ZyAxis::Y, frame.GetRight())};
}

ZyGraphEditor::~ZyGraphEditor()
{
    for (ZyGraph* graph : m_graphs)
    {
        graph->m_editor = nullptr;
        graph->m_layer = nullptr;
    }
}

void ZyGraphEditor::AddGraph(ZyGraph& graph, bool adoptsRanges)
{
    if (graph.m_editor)
        graph.m_editor->RemoveGraph(graph);
    if (adoptsRanges && m_graphs.empty())
    {
        m_axes.x.range = graph.GetRanges().x;
        m_axes.y.range = graph.GetRanges().y;
    }
    m_graphs.push_back(&graph);
    graph.m_editor = this;
    if (graph.hasOwnLayer)
    {
        graph.m_layer = &AddChild<ZyGraph::ZyOverlayPainter>(graph);
        Relayout();
    }
    graph.Prepare(*this);
    Invalidate();
}

void ZyGraphEditor::RemoveGraph(ZyGraph& graph)
{
    if (std::erase(m_graphs, &graph) == 0)
        return;
    graph.OnCaptureLost(*this); // Or it would go on with its drag where it is added next.
    if (graph.m_layer)
        RemoveChild(*std::exchange(graph.m_layer, nullptr));
    graph.m_editor = nullptr;
    Invalidate();
}

void ZyGraphEditor::RemoveAllGraphs()
{
    while (!m_graphs.empty())
        RemoveGraph(*m_graphs.back());
}

void ZyGraphEditor::SetAxis(ZyAxis axis, ZyGraphAxis settings)
{
    ZyAt(m_axes, axis) = std::move(settings);
    ZyAt(m_zoomers, axis)->Show(GetAxis(axis).isZoomable);
    Refresh();
}

void ZyGraphEditor::SetSecondaryAxis(std::optional<ZyGraphAxis> settings)
{
    m_secondaryAxis = std::move(settings);
    if (m_secondaryAxis)
        m_secondaryAxis->hasGrid = false;
    Refresh();
}

void ZyGraphEditor::SetShowsAxisLines(bool shows)
{
    m_showsAxisLines = shows;
    Invalidate();
}

ZyString ZyGraphEditor::GetPointText(ZyPointF value) const
{
    return m_getPointText ? m_getPointText(*this, value) : GetXText(value.x) + "\n" + GetYText(value.y);
}

void ZyGraphEditor::SetShowsReadout(bool shows)
{
    m_showsReadout = shows;
    PointAt(m_mouse);
}

void ZyGraphEditor::SetMessage(ZyString text, ZyColor color)
{
    if (!m_mouse)
        return;
    const ZyRect box = ZyPlaceValueLabel(m_plot, *m_mouse, GetOwnFont(), text);
    m_message = {std::move(text), color, box};
}

ZyRect ZyGraphEditor::GetOverlayRect() const
{
    const ZySize handle = GetStyle().Scale({2, 2});
    return {m_plot.x1 - handle.x, GetLayoutRect().y1, GetLayoutRect().x2, m_plot.y2 + handle.y};
}

void ZyGraphEditor::SetView(const ZyGraphRanges& view)
{
    m_zoomers.x->SetRange(0, 1, view.x.from, view.x.GetSpan(), ZyNotify::No);
    m_zoomers.y->SetRange(0, 1, 1 - view.y.to, view.y.GetSpan(), ZyNotify::No);
    FollowZoomers();
}

ZyGraphMapping ZyGraphEditor::Map(const ZyGraphRanges& ranges) const
{
    const auto between = [](double from, double to) { return ZyGraphRange{from, to}; };
    return {{ranges.x.GetPart(m_view.x), between(m_plot.x1, m_plot.x2)},
            {ranges.y.GetPart(m_view.y), between(m_plot.y2, m_plot.y1)}};
}

ZyPoint ZyGraphEditor::ToPixel(ZyPointF shares) const
{
    const ZyPointF pixel = Map({}).ToPixel(shares);
    return {ZyRoundPixel(pixel.x), ZyRoundPixel(pixel.y)};
}

double ZyGraphEditor::Snap(ZyAxis axis, double share) const
{
    std::vector<double> lines = ZyAt(m_gridLines, axis);
    if (lines.empty())
        return share;
    lines.insert(lines.end(), {0, 1});
    // Of two that are as near, the upper one wins.
    return std::ranges::min(lines, {}, [share](double line) { return std::pair(std::abs(line - share), -line); });
}

/// What the labels need on each side of the plot.
ZyRect ZyGraphEditor::GetMargins() const
{
    constexpr int labelWidth = 41; // Texts get wider with the style's height, too.
    const ZySize plain = GetStyle().Scale({5, 5});
    const ZySize labels = ZyMax(GetStyle().Scale({labelWidth, 17}), {GetStyle().ScaleY(labelWidth), 0});
    return {m_axes.y.hasLabels ? labels.x : plain.x, plain.y, m_secondaryAxis ? labels.x : plain.x,
            m_axes.x.hasLabels ? labels.y : plain.y};
}

ZySize ZyGraphEditor::ComputeMinimalSize()
{
    const ZyRect margins = GetMargins();
    return GetStyle().Scale(ZyGraphAxisPainter::leastCell) + ZySize{margins.x1 + margins.x2, margins.y1 + margins.y2};
}

void ZyGraphEditor::Refresh()
{
    UpdatePlacementTree();
    Invalidate();
}

void ZyGraphEditor::UpdatePlacement()
{
    ZyControl::UpdatePlacement();
    const ZyRect area = GetLayoutRect(), margins = GetMargins();
    m_plot = {area.x1 + margins.x1, area.y1 + margins.y1, area.x2 - margins.x2, area.y2 - margins.y2};
    const ZyRect overlay = GetOverlayRect();
    for (ZyGraph* graph : m_graphs)
    {
        if (!graph->m_layer)
            continue;
        graph->m_layer->SetPosition({overlay.x1, overlay.y1});
        graph->m_layer->SetSize({overlay.GetWidth(), overlay.GetHeight()});
    }
    PrepareGraphs();
    PointAt(m_mouse);
}

void ZyGraphEditor::PrepareGraphs()
{
    for (ZyGraph* graph : m_graphs)
        graph->Prepare(*this);
}

void ZyGraphEditor::FollowZoomers()
{
    const ZyZoomer &x = *m_zoomers.x, &y = *m_zoomers.y;
    const double top = 1 - y.GetViewStart();
    const ZyGraphRanges view{{x.GetViewStart(), x.GetViewStart() + x.GetViewSpan()}, {top - y.GetViewSpan(), top}};
    if (std::exchange(m_view, view) == view)
        return;
    PrepareGraphs();
    PointAt(m_mouse);
    Invalidate();
}

void ZyGraphEditor::Paint(ZyDrawer& drawer)
{
    if (m_plot.IsEmpty())
        return;
    PaintAxes(drawer);
    m_message = {};
    PaintGraphs(drawer);
    PaintLabel(drawer, m_message.text.IsEmpty() ? m_readout : m_message);
    if (m_drag != Drag::Zoom)
        return;
    const ZyClipScope clip(drawer, m_plot); // The view may have moved on below the frame.
    ZyDrawSelectionRectangle(drawer, ToPixel(m_dragStart), ToPixel(m_dragEnd), drawer.GetStdColor(ZyStdColor::Blue));
}

ZyGraphAxis ZyGraphEditor::AskForLabels(ZyGraphAxis axis, ZyGraph::Side side) const
{
    for (ZyGraph* graph : m_graphs)
        if (const ZyAxisRenderer* const labels = graph->isVisible ? graph->GetLabels(side) : nullptr)
        {
            axis.renderer = labels;
            if (labels->GetTextAt(0))
                axis.getLabel = [labels, range = axis.range](double value, int moreDecimals, bool) {
                    return *labels->GetTextAt(range.GetShareOf(value), moreDecimals);
                };
            break;
        }
    return axis;
}

void ZyGraphEditor::PaintAxes(ZyDrawer& drawer)
{
    const int gap = GetStyle().ScaleX(4);
    const ZyRect& area = GetLayoutRect();
    const ZyGraphAxisPainter below(drawer, m_plot, ZyAxis::X, {m_plot.x1, m_plot.y2 + 1, m_plot.x2, area.y2});
    const ZyGraphAxisPainter left(drawer, m_plot, ZyAxis::Y, {area.x1, m_plot.y1, m_plot.x1 - gap, m_plot.y2});
    const ZyGraphAxisPainter right(drawer, m_plot, ZyAxis::Y, {m_plot.x2 + gap, m_plot.y1, area.x2, m_plot.y2});
    if (m_showsAxisLines && m_axes.x.hasLabels)
        below.PaintAxisLine();
    if (m_showsAxisLines && (m_axes.y.hasLabels || m_secondaryAxis))
        left.PaintAxisLine();
    m_gridLines = {below.Paint(AskForLabels(m_axes.x, ZyGraph::Side::Below), m_view.x),
                   left.Paint(AskForLabels(m_axes.y, ZyGraph::Side::Left), m_view.y)};
    if (m_secondaryAxis)
        right.Paint(AskForLabels(*m_secondaryAxis, ZyGraph::Side::Right), m_view.y);
}

void ZyGraphEditor::PaintGraphs(ZyDrawer& drawer)
{
    for (const bool isOnTop : {false, true})
        for (ZyGraph* graph : m_graphs | std::views::reverse)
            if (graph->isVisible && graph->isOnTop == isOnTop && !graph->m_layer)
                graph->Draw(*this, drawer);
}

void ZyGraphEditor::PaintLabel(ZyDrawer& drawer, const Label& label) const
{
    const ZyColor color = label.color.alpha != 0 ? label.color : drawer.GetStdColor(ZyStdColor::Shape);
    if (!label.text.IsEmpty())
        ZyDrawValueLabel(drawer, label.box, GetOwnFont(), label.text, color);
}

void ZyGraphEditor::GetHelpText(ZyHelpDescription& help) const
{
    ZyControl::GetHelpText(help);
    help.SetControl("Graph editor", "Graph editor will show and edit one or more graphs.");
    if (m_axes.x.isZoomable != m_axes.y.isZoomable)
        help.AddItems(
            {"The <control>zoomer</control> beside the graph controls zoom and position of the view.",
             "<control>Mouse wheel</control> zooms in or out. You can also use keyboard <control>numbers 0 to "
             "9</control> to quickly set zoom level."});
    else if (m_axes.x.isZoomable)
        help.AddItems(
            {"<control>Zoomers</control> below and on the right control zoom and position of the view.",
             "<control>Mouse wheel</control> zooms in or out. Alternatively you can zoom in using <control>Alt + "
             "right button double click</control> and out using <control>Alt + left button double "
             "click</control>. You can also use keyboard <control>numbers 0 to 9</control> to quickly set zoom "
             "level.",
             "<control>Drag a rectangle using the left mouse button while holding Alt</control> zooms into the "
             "selected rectangle if possible.",
             "<control>Drag using the left mouse button while holding Alt and Ctrl</control> to scroll the view. "
             "This is not possible when zoomed all the way out."});
    for (const ZyGraph* graph : m_graphs)
        graph->GetHelpText(help);
}

void ZyGraphEditor::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    for (std::size_t i = 0; i < m_graphs.size(); ++i)
        if (const ZyXMLItem* const item = state.FindSubItem(GetStateName(i)))
            m_graphs[i]->LoadFromXml(*item);
    FollowZoomers();
    Refresh();
}

bool ZyGraphEditor::StoreState(ZyXMLItem& state) const
{
    bool isStored = ZyControl::StoreState(state);
    for (std::size_t i = 0; i < m_graphs.size(); ++i)
        isStored |= m_graphs[i]->StoreToXml(state.GetOrAddSubItem(GetStateName(i)));
    return isStored;
}
