#pragma once

#include "core/threads/ZyEvent.h"
#include "graphs/ZyAxisRenderer.h"
#include "graphs/ZyGraph.h"
#include "modulation/ZyStepSequence.h"
#include "modulation/editor/ZyEnvelopeHandles.h"

#include <array>
#include <limits>
#include <map>

/// Shows an envelope in a graph editor, where the user drags its points and handles, draws it, and opens its menu.
///
/// It edits the envelope in place, so no other thread may use that; whoever plays it takes a copy on OnChange. Others
/// on the GUI thread may change it at any time, even during a drag, and then call Refresh.
class ZyEnvelopeGraph final : public ZyGraph
{
public:
    using Indices = std::vector<std::size_t>; ///< Of points, in ascending order.

    /// Without an envelope it has an empty one of its own.
    explicit ZyEnvelopeGraph(std::shared_ptr<ZyEnvelope> envelope = {}) { SetEnvelope(std::move(envelope)); }

    void SetEnvelope(std::shared_ptr<ZyEnvelope> envelope);
    ZyEnvelope& GetEnvelope() const { return *m_envelope; }

    // Refresh shows a change of these.
    bool isFilled = true;
    double fillReference = 0; ///< The fill runs from the curve to this value.
    /// Names a point while it is dragged. Without a function, the editor does.
    std::function<ZyString(ZyPointF value)> getPointText;

    std::size_t minPointCount = 0; ///< A double click deletes no point below it.
    std::size_t maxPointCount = std::numeric_limits<int>::max();

    /// Posted after each change of the curve or of how it is edited, which is stored with it; not for the selection.
    ZyEvent<ZyEventParams> OnChange;
    bool notifiesImmediately = true; ///< Otherwise all that is done while a mouse button is held counts as one change.
    void NotifyChanged();            ///< Refreshes, and posts that.
    void Refresh();

    // Editing, at pixels of the editor in which the graph lies.

    /// The new point's index; nothing where there is no room for it.
    ZyEnvelopeHandles::Index InsertPointAt(ZyPoint pixel);
    bool DeletePointAt(ZyPoint pixel);
    /// Both act on the columns of the plot that the mouse has swept. In each, a stroke leaves the last height that the
    /// pen had there.
    void DrawPoints(ZyPoint pixel, ZyPoint previous);
    void ErasePoints(ZyPoint pixel, int previousX);
    /// Keeps those that are fixed in any direction.
    void DeletePoints(const Indices& indices);
    /// Normalizes the envelope, and tells where the given points are afterwards; those that it removed are left out.
    Indices NormalizeAndFind(const Indices& indices);

    Indices GetSelection() const;
    /// What the menu's step sequencer showed last.
    const std::shared_ptr<ZyStepSequence>& GetSteps();

    ZyGraphRanges GetRanges() const override;
    const ZyAxisRenderer* GetLabels(Side side) override;
    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;
    bool OnPress(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    bool OnDoublePress(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    bool OnMouseMove(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    bool OnRelease(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    void OnCaptureLost(ZyGraphEditor& editor) override;
    bool OnWheel(ZyGraphEditor& editor, const ZyWheelEvent& event) override;
    bool OnKeyDown(ZyGraphEditor& editor, const ZyKeyEvent& event) override;
    std::optional<ZyStdCursor> GetCursor(const ZyGraphEditor& editor, ZyPoint point) const override;
    void GetHelpText(ZyHelpDescription& help) const override;
    bool StoreToXml(ZyXMLItem& item) const override;
    void LoadFromXml(const ZyXMLItem& item) override;

private:
    enum class Part
    {
        Space, ///< Dragged, it selects a rectangle.
        Point,
        Curvature,
        Line,
        SmoothingLeft,
        SmoothingRight,
    };

    struct Grip
    {
        Part part = Part::Space;
        std::size_t index = 0;             ///< Of a point, or of the first point of a segment.
        bool isAtStart = true;             ///< Until it first moves sideways.
        std::array<double, 2> lineStart{}; ///< The heights of a line's ends at first.
        double shift = 0;                  ///< Of the line since then.
        ZyPoint beside{0, 0};              ///< How far fine moves have taken the mouse from what it holds.
    };

    std::vector<ZyEnvelope::Point>& GetPoints() const { return m_envelope->points; }
    ZyEnvelopeHandles GetHandles() const;
    double Snap(ZyAxis axis, double pixel) const; ///< The value there, on the grid where the envelope asks for that.
    void PostWaitingChange();
    ZyEnvelopeHandles::Index InsertPoint(ZyPointF value);
    bool IsInPlot(int column) const;
    bool IsUnderPen(const ZyEnvelope::Point& point, double pen) const;
    void DrawPoint(ZyPointF place);
    void FitCurveAt(double x);

    Grip FindGrip(ZyPoint pixel) const;
    bool IsDragging() const; ///< Not what has vanished meanwhile.
    void BeginDrag(const ZyMouseEvent& event);
    void Drag(ZyMouseEvent event);
    ZyPointF GetFineShift(ZyPoint pixel) const;
    void KeepHeldAt(ZyPointF place, ZyPoint mouse);
    void PickFromPile(int direction);
    void DragPoints(const ZyMouseEvent& event);
    double LimitShift(const Indices& moving, double shift) const;
    void DragCurvature(const ZyMouseEvent& event);
    void DragLine(const ZyMouseEvent& event);
    void MoveLine(double shift);
    void DragSmoothing(const ZyMouseEvent& event);
    bool ResetHandleAt(ZyPoint pixel);
    bool IsInBand(const ZyEnvelope::Point& point) const;
    void SelectAll(bool isSelected);
    Indices GetSelectionWith(std::size_t index) const;
    Indices FindMenuTargets(ZyPoint pixel) const;
    void ShowMenu(ZyGraphEditor& editor, ZyPoint pixel);

    void DrawCurve(ZyDrawer& drawer, const ZyEnvelopeHandles& handles) const;
    void DrawPointMarks(ZyDrawer& drawer, const ZyEnvelopeHandles& handles) const;
    void DrawCurvatureCircles(ZyDrawer& drawer, const ZyEnvelopeHandles& handles) const;
    void DrawBand(ZyDrawer& drawer, const ZyGraphMapping& mapping) const;
    ZyString GetDragText(const ZyGraphEditor& editor) const;

    std::shared_ptr<ZyEnvelope> m_envelope;
    std::shared_ptr<ZyStepSequence> m_steps;
    ZyVector2DT<ZyAxisRendererIntegers> m_units;

    bool m_isChangeWaiting = false;
    int m_seenAssignments = 0;
    bool m_isBrokenOff = false;        ///< Another curve has come since the press, which edits nothing any more.
    bool m_isErasing = false;          ///< Or the right button opens the menu.
    std::map<double, double> m_stroke; ///< The last height at each place where the pen has been since the press.
    std::optional<Grip> m_drag;
    ZyPoint m_lastMouse;
    ZyPointF m_bandStart, m_bandEnd; ///< The corners of the selecting rectangle, as values.
};
