#pragma once

#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"

/// The rows of a menu: all as large as the largest needs but for separators, with an arrow where a sub-menu opens.
class ZyMenu::List final : public ZyListBox
{
public:
    explicit List(ZyMenu& menu);

    /// Measures the items, and finds the columns in which they fit on a screen of that size.
    void FitInto(ZySize screen);
    bool MoveCurrentItem(const ZyKeyEvent& event) { return ZyListBox::OnKeyDown(event); }
    /// To the left (-1) or the right (1). False where no item lies that way.
    bool MoveToColumnBeside(const ZyKeyEvent& event, int direction);
    using ZyListBox::LoadAttributes;

    int GetItemHeight() const override { return m_hasSeparators ? 0 : m_rowHeight; }
    ZySize ComputeMinimalSize() override { return m_neededSize; }
    ZyVector2DT<bool> GetAdaptSize() const override { return {false, false}; }

private:
    int GetArrowColumnWidth() const;
    int FindItemBeside(int direction) const;
    int CountColumns(int height) const;
    int ComputeColumnHeight() const;

    int MeasureItem(int index) const override;

    int ComputeColumnCount(int /*clientWidth*/) const override { return m_fittedColumnCount; }
    bool WantsScrollBar(const Scrolling& /*scrolling*/) const override { return m_isTooLong; }
    void PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index) override;
    void OnItemEvent(const ZyInputEvent& event, int index) override;
    void OnItemReleased() override { m_menu.ChooseCurrent(); }
    bool OnKeyDown(const ZyKeyEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

    ZyMenu& m_menu;
    ZySize m_neededSize{0, 0};
    int m_rowHeight = 1, m_fittedColumnCount = 1;
    bool m_hasSubmenus = false, m_hasSeparators = false;
    bool m_isTooLong = false; ///< Even with as many columns as the screen holds.
};
