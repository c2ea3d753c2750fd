#include "gui/lists/ZyItemView.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/lists/ZyViewItem.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <utility>

namespace
{
/// More than any screen shows, and little enough to multiply.
constexpr int largestMeasure = 10'000;
} // namespace

ZyItemView::ZyItemView(ZyString name, ZyControlType type, ZyStyleMetric itemHeight, ZyStyleMetric checkBoxSize)
    : ZyControl(std::move(name)),
      m_scrollBar(AddChild<ZyScrollBar>("VScrollBar", ZyAxis::Y)),
      m_itemHeightMetric(itemHeight),
      m_checkBoxMetric(checkBoxSize)
{
    SetControlType(type);
    SetShowsFocus(false);
    m_scrollBar.OnNotify.Connect(*this, [this] { ScrollToPosition(m_scrollBar.GetScrollPosition()); });
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right).AddControl(m_scrollBar);
}

void ZyItemView::SetItemHeight(int height)
{
    m_itemHeight = std::clamp(height, 0, largestMeasure);
    Refresh();
}

int ZyItemView::GetItemHeight() const
{
    const ZyStyle& style = GetStyle();
    // The style has scaled its own height already.
    const int height = m_itemHeight ? style.ScaleY(*m_itemHeight) : style.GetMetric(m_itemHeightMetric);
    return m_itemHeight == 0 ? 0 : std::max(1, height);
}

void ZyItemView::SetItemChecks(bool hasChecks)
{
    m_hasItemChecks = hasChecks;
    Refresh();
}

void ZyItemView::SetMinimalVisibleRows(int rows) { m_minimalVisibleRows = std::clamp(rows, 0, largestMeasure); }

void ZyItemView::Refresh()
{
    UpdateScrolling();
    Invalidate();
}

ZySize ZyItemView::ComputeMinimalSize()
{
    // Where each row has its own height, the usual one stands for them.
    const int height = m_itemHeight == 0 ? GetStyle().GetMetric(m_itemHeightMetric) : GetItemHeight();
    return {0, m_minimalVisibleRows * height};
}

void ZyItemView::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyItemViewAttributes attributes;
    ZyControl::LoadFromXml(item);
    SetItemChecks(item.GetAttributeBool(attributes.hasItemChecks, m_hasItemChecks));
    SetMinimalVisibleRows(item.GetAttributeInt(attributes.minimalVisibleRows, m_minimalVisibleRows));
    if (item.HasAttribute(attributes.itemHeight))
        SetItemHeight(item.GetAttributeInt(attributes.itemHeight));
}

void ZyItemView::UpdatePlacement()
{
    ZyControl::UpdatePlacement();
    UpdateScrolling();
}

bool ZyItemView::WantsScrollBar(const Scrolling& scrolling) const
{
    return scrolling.page > 0 && scrolling.total > scrolling.page;
}

void ZyItemView::UpdateScrolling()
{
    const Scrolling scrolling = ArrangeRows();
    m_scrollBar.SetRange(0, std::max(0, scrolling.total - 1), scrolling.first, std::max(1, scrolling.page));
    m_scrollBar.SetIncrease(scrolling.step);
    if (GetClientRect().IsEmpty() || std::exchange(m_isShowingScrollBar, true))
        return;
    m_scrollBar.Show(WantsScrollBar(scrolling));
    m_isShowingScrollBar = false;
}

bool ZyItemView::ScrollByWheel(const ZyWheelEvent& event)
{
    if (m_scrollBar.IsShowing())
        m_scrollBar.TurnWheel(event.delta);
    return m_scrollBar.IsShowing();
}

bool ZyItemView::ShowsCheckBox(const ZyViewItem& item) const { return m_hasItemChecks && item.hasCheckBox; }

int ZyItemView::GetCheckBoxSize() const { return GetStyle().GetMetric(m_checkBoxMetric); }

int ZyItemView::GetCheckBoxGap() const { return GetStyle().ScaleX(4); }

ZyRect ZyItemView::PlaceCheckBox(const ZyRect& row, int x) const
{
    const int size = GetCheckBoxSize();
    return ZyRect::FromSize(x, row.y1 + row.GetHeight() / 2 - size / 2, size, size);
}

ZyDrawState ZyItemView::GetItemDrawState(const ZyViewItem& item) const
{
    ZyDrawState state = GetDrawState();
    state.isEnabled = state.isEnabled && item.isEnabled;
    state.isPressed = false;
    state.isFocused = IsFocusMarked();
    return state;
}
