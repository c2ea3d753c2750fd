#pragma once

#include "gui/controls/ZyPanel.h"
#include "gui/controls/ZySplitterParts.h"

/// A grid of cells with bars between them that the user drags. The sizes are stored with the window.
class ZySplitter final : public ZyPanel
{
public:
    /// Begins with one cell.
    explicit ZySplitter(ZyString name = {}, bool hasBackground = false);

    /// From 1 to 256 each. Cells that remain keep their controls.
    void SetGridSize(int columns, int rows);
    /// Puts one of the splitter's children into a cell, or empties it. The child's layout ratios become the proportions
    /// of its column and row. Throws for a cell outside the grid.
    void SetControl(int column, int row, ZyControl* child);

    /// The columns for X, the rows for Y. Relayout shows a change of their sizes.
    ZySplitterParts& GetParts(ZyAxis axis) { return ZyAt(m_parts, axis); }
    const ZySplitterParts& GetParts(ZyAxis axis) const { return ZyAt(m_parts, axis); }
    /// Of the bar behind a column (X) or a row (Y).
    ZyRect GetBarRect(ZyAxis axis, int bar) const;

    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override;
    void GetHelpText(ZyHelpDescription& help) const override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void Paint(ZyDrawer& drawer) override;
    void UpdatePlacement() override;
    bool PreviewEvent(ZyControl* child, ZySystemEvent& event) override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override { EndDrag(); }
    void OnMouseLeave() override { SetHotBars({}); }
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    /// A bar between columns and one between rows: both where they cross.
    using Bars = ZyVector2DT<std::optional<int>>;

    struct Cell
    {
        ZyPoint index;
        ZyWeakPointer<ZyControl> control;
    };

    void UpdateMinima();
    ZyPoint ToGrid(ZyPoint point) const { return point - ZyPoint{GetLayoutRect().x1, GetLayoutRect().y1}; }
    Bars FindBars(ZyPoint point) const;
    void SetHotBars(const Bars& bars);
    void InvalidateHotBars();
    void EndDrag();

    ZyVector2DT<ZySplitterParts> m_parts;
    std::vector<Cell> m_cells;     ///< Only those that were given a control.
    Bars m_hotBars;                ///< Under the mouse, or held by it.
    std::optional<ZyPoint> m_grab; ///< While they are held: where inside of them.
};
