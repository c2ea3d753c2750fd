#pragma once

#include "core/threads/ZyEvent.h"
#include "graphs/ZyGraph.h"

/// A vertical line that marks a value from 0 to 1 on the x axis, and that the mouse can drag.
class ZyLineGraphVertical : public ZyGraph
{
public:
    /// The value must outlive the graph, or the next call. Null shows nothing.
    void SetValue(double* value) { m_value = value; }

    bool isEmphasized = false;       ///< Three pixels wide.
    ZyEvent<ZyEventParams> OnChange; ///< Posted when the mouse has moved the line.

    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;
    bool OnPress(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    bool OnMouseMove(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    bool OnRelease(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    void OnCaptureLost(ZyGraphEditor&) override { m_isDragged = false; }
    std::optional<ZyStdCursor> GetCursor(const ZyGraphEditor& editor, ZyPoint point) const override;

protected:
    /// For values that are not their own place on the axis.
    virtual double ValueToPosition(double value) const { return value; }
    virtual double PositionToValue(double position) const { return position; }

private:
    double GetPixel(const ZyGraphEditor& editor) const;
    bool IsNear(const ZyGraphEditor& editor, ZyPoint point) const;

    double* m_value = nullptr;
    bool m_isDragged = false;
};
