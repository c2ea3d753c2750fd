#pragma once

#include "gui/base/ZyControl.h"
#include "gui/base/ZyOnItemParams.h"
#include "gui/controls/ZyNotify.h"

class ZyScrollBar;
class ZyViewItem;

/// What lists and trees share: rows that may have check boxes, and a scroll bar while not all of them fit.
class ZyItemView : public ZyControl
{
public:
    /// Before the style scales it. Without one of its own a control has the style's.
    void SetItemHeight(int height);
    virtual int GetItemHeight() const; ///< In pixels.
    bool HasItemChecks() const { return m_hasItemChecks; }
    void SetItemChecks(bool hasChecks);
    int GetMinimalVisibleRows() const { return m_minimalVisibleRows; }
    void SetMinimalVisibleRows(int rows);
    ZyScrollBar& GetScrollBar() const { return m_scrollBar; }

    /// Shows what was changed in the items themselves.
    void Refresh() override;
    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }
    void LoadFromXml(const ZyXMLItem& item) override;

    // All events of lists and trees are posted.
    ZyEvent<ZyEventParams> OnSelectionChanged;
    ZyEvent<ZyEventParams> OnScroll; ///< Another item is the first in view.

protected:
    /// Counted in items.
    struct Scrolling
    {
        int total = 0, first = 0, page = 0, step = 1;
    };

    ZyItemView(ZyString name, ZyControlType type, ZyStyleMetric itemHeight, ZyStyleMetric checkBoxSize);

    /// Fits the rows into the client rectangle.
    virtual Scrolling ArrangeRows() = 0;
    virtual void ScrollToPosition(int first) = 0;
    virtual bool WantsScrollBar(const Scrolling& scrolling) const;
    void UpdateScrolling();
    /// False when there is nothing to scroll.
    bool ScrollByWheel(const ZyWheelEvent& event);

    bool ShowsCheckBox(const ZyViewItem& item) const;
    int GetCheckBoxSize() const;
    int GetCheckBoxGap() const; ///< Between a check box and what stands beside it.
    ZyRect PlaceCheckBox(const ZyRect& row, int x) const;
    ZyDrawState GetItemDrawState(const ZyViewItem& item) const;

    void UpdatePlacement() override;

private:
    ZyScrollBar& m_scrollBar;
    const ZyStyleMetric m_itemHeightMetric, m_checkBoxMetric;
    std::optional<int> m_itemHeight;
    int m_minimalVisibleRows = 2;
    bool m_hasItemChecks = false;
    bool m_isShowingScrollBar = false; ///< Just now, which places the control again.
};
