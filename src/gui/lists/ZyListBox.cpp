// A list's items, selection, rows and painting.

#include "gui/lists/ZyListBox.h"

#include "core/ZyException.h"
#include "core/text/ZyNameComparison.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>
#include <utility>

ZyListBox::ZyListBox(ZyString name)
    : ZyItemView(std::move(name), ZyControlType::ListBox, ZyStyleMetric::DefaultListBoxItemHeight,
                 ZyStyleMetric::ListBoxItemCheckBoxSize)
{
    SetShowsFocus(true);
}

// Items.

ZyListBoxItem& ZyListBox::AddItem(ZyContentData content, std::int64_t id)
{
    return AddItem(std::make_unique<ZyListBoxItem>(std::move(content), id));
}

void ZyListBox::InsertItem(int index, std::unique_ptr<ZyListBoxItem> item)
{
    m_items.insert(m_items.begin() + std::clamp(index, 0, GetItemCount()), std::move(item));
    Refresh();
}

void ZyListBox::RemoveItem(int index)
{
    if (!IsValidIndex(index))
        return;
    m_selection.erase(&GetItem(index));
    m_items.erase(m_items.begin() + index);
    Refresh();
}

void ZyListBox::RemoveAllItems()
{
    m_selection.clear();
    m_items.clear();
    Refresh();
}

void ZyListBox::MoveItem(int from, int to)
{
    if (m_items.empty())
        return;
    const auto source = m_items.begin() + std::clamp(from, 0, GetItemCount() - 1);
    const auto target = m_items.begin() + std::clamp(to, 0, GetItemCount() - 1);
    source < target ? std::rotate(source, source + 1, target + 1) : std::rotate(target, source, source + 1);
    Refresh();
}

void ZyListBox::SortItems(const std::function<bool(const ZyListBoxItem&, const ZyListBoxItem&)>& isBefore)
{
    const ZyListBoxItem* current = GetSelectedItem();
    std::ranges::stable_sort(m_items, [&](const auto& a, const auto& b) { return isBefore(*a, *b); });
    if (current)
        m_current = m_anchor = FindItem(*current);
    Refresh();
}

ZyListBoxItem& ZyListBox::GetItem(int index) const
{
    if (!IsValidIndex(index))
        throw ZyException("Index out of range.");
    return *m_items[static_cast<std::size_t>(index)];
}

template <typename Predicate>
int ZyListBox::FindFirst(Predicate fits) const
{
    const auto found = std::ranges::find_if(m_items, [&](const auto& item) { return fits(*item); });
    return found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

int ZyListBox::FindItem(const ZyListBoxItem& item) const
{
    return FindFirst([&](const ZyListBoxItem& other) { return &other == &item; });
}

int ZyListBox::FindItemById(std::int64_t id) const
{
    return FindFirst([id](const ZyListBoxItem& item) { return item.GetId() == id; });
}

int ZyListBox::FindItemByText(const ZyString& key) const
{
    if (key.IsEmpty())
        return -1;
    const int exact = FindFirst([&](const ZyListBoxItem& item) { return item.GetKey() == key; });
    return exact >= 0 ? exact
                      : FindFirst([&](const ZyListBoxItem& item) { return ZyAreNamesEqual(item.GetKey(), key); });
}

// Selection.

void ZyListBox::SetCurrentIndex(int index, ZyNotify notify)
{
    if (!IsValidIndex(index) || index == m_current)
        return;
    InvalidateItem(m_current);
    m_current = m_anchor = index;
    InvalidateItem(index);
    EnsureVisible(index);
    if (notify == ZyNotify::Yes)
        OnSelectionChanged.Post({this});
}

ZyListBoxItem* ZyListBox::GetSelectedItem() const { return IsValidIndex(m_current) ? &GetItem(m_current) : nullptr; }

ZyString ZyListBox::GetSelectedText() const
{
    const ZyListBoxItem* item = GetSelectedItem();
    return item ? item->GetKey() : ZyString();
}

void ZyListBox::SetMultiSelect(bool isOn)
{
    if (std::exchange(m_isMultiSelect, isOn) == isOn)
        return;
    m_selection.clear();
    Refresh();
}

bool ZyListBox::IsItemSelected(int index) const
{
    return IsValidIndex(index) && (m_isMultiSelect ? m_selection.contains(&GetItem(index)) : index == m_current);
}

int ZyListBox::GetFirstSelectedIndex() const
{
    if (!m_isMultiSelect)
        return IsValidIndex(m_current) ? m_current : -1;
    return FindFirst([this](const ZyListBoxItem& item) { return m_selection.contains(&item); });
}

void ZyListBox::SetItemSelected(int index, bool isSelected, ZyNotify notify)
{
    if (!m_isMultiSelect || !IsValidIndex(index) || IsItemSelected(index) == isSelected)
        return;
    if (isSelected)
        m_selection.insert(&GetItem(index));
    else
        m_selection.erase(&GetItem(index));
    InvalidateItem(index);
    if (notify == ZyNotify::Yes)
        OnSelectionChanged.Post({this});
}

void ZyListBox::SelectAll(bool isSelected, ZyNotify notify)
{
    if (!m_isMultiSelect)
        return;
    m_selection.clear();
    if (isSelected)
        for (const auto& item : m_items)
            m_selection.insert(item.get());
    Invalidate();
    if (notify == ZyNotify::Yes)
        OnSelectionChanged.Post({this});
}

bool ZyListBox::CanBeCurrent(int index) const
{
    return IsValidIndex(index) && (!m_isEnabledOnly || GetItem(index).isEnabled);
}

void ZyListBox::KeepCurrentValid()
{
    while (IsValidIndex(m_current) && !CanBeCurrent(m_current))
        ++m_current;
    const int last = std::max(0, GetItemCount() - 1);
    m_current = std::min(m_current, last);
    m_anchor = std::min(m_anchor, last);
}

void ZyListBox::Refresh()
{
    KeepCurrentValid();
    if (m_selection.empty())
        SetItemSelected(m_current, true);
    SetShowsFocus(m_items.empty()); // Else the current item does.
    ZyItemView::Refresh();
}

// Check boxes.

void ZyListBox::SetItemCheck(int index, ZyCheckBoxState check, ZyNotify notify)
{
    if (!IsValidIndex(index) || std::exchange(GetItem(index).check, check) == check)
        return;
    InvalidateItem(index);
    if (notify == ZyNotify::Yes)
        OnItemChecked.Post({{this}, ZyWeakPointer<ZyListBoxItem>(&GetItem(index))});
}

void ZyListBox::SetCheckOfSelected(ZyCheckBoxState check, ZyNotify notify)
{
    for (int index = 0; m_isMultiSelect && index < GetItemCount(); ++index)
        if (IsItemSelected(index) && GetItem(index).isEnabled)
            SetItemCheck(index, check, notify);
}

void ZyListBox::ToggleCheck(int index, ZyNotify notify)
{
    if (!IsValidIndex(index))
        return;
    const ZyListBoxItem& item = GetItem(index);
    if (m_selection.size() > 1 && IsItemSelected(index))
        SetCheckOfSelected(item.GetToggledCheck(), notify);
    else if (item.isEnabled)
        SetItemCheck(index, item.GetToggledCheck(), notify);
}

bool ZyListBox::HasActiveCheckBox(int index) const { return IsValidIndex(index) && ShowsCheckBox(GetItem(index)); }

// Rows and columns.

void ZyListBox::SetColumnCount(int count)
{
    constexpr int mostColumns = 1000;
    m_columnCount = std::clamp(count, 1, mostColumns);
    Refresh();
}

void ZyListBox::SetColumnWidth(int width)
{
    m_columnWidth = std::max(1, width);
    Refresh();
}

void ZyListBox::SetComputeColumnCount(bool isOn)
{
    m_computesColumnCount = isOn;
    Refresh();
}

int ZyListBox::GetChosenColumnWidth() const { return std::max(1, GetStyle().ScaleX(m_columnWidth)); }

int ZyListBox::ComputeColumnCount(int clientWidth) const
{
    return m_computesColumnCount ? std::max(1, clientWidth / GetChosenColumnWidth()) : m_columnCount;
}

ZyItemView::Scrolling ZyListBox::ArrangeRows()
{
    const ZyRect& client = GetClientRect();
    const int columns = ComputeColumnCount(client.GetWidth()), room = std::max(1, client.GetWidth() / columns);
    m_rows.Arrange({client, GetItemCount(), columns,
                    m_computesColumnCount ? std::min(room, GetChosenColumnWidth()) : room, GetItemHeight(),
                    [this](int index) { return MeasureItem(index); }},
                   m_rows.GetFirst());
    return {m_rows.GetPlaceCount(), m_rows.GetFirst(), m_rows.GetPageCount(), m_rows.GetStepDown()};
}

/// For the very width that PaintItemContent has, or the last line of a wrapped text would be cut off.
int ZyListBox::MeasureItem(int index) const
{
    const ZyListBoxItem& item = GetItem(index);
    const int checkBox = ShowsCheckBox(item) ? GetCheckBoxColumnWidth() : 0;
    return item.GetHeight(GetDrawStyle(), m_rows.GetColumnWidth() - checkBox - 2 * contentInset);
}

void ZyListBox::OnStyleChanged()
{
    for (const auto& item : m_items)
        item->ForgetHeight();
}

void ZyListBox::SetFirstVisible(int index)
{
    const int previous = m_rows.GetFirst();
    m_rows.ScrollTo(index);
    ShowScrolling(previous);
}

void ZyListBox::EnsureVisible(int index)
{
    const int previous = m_rows.GetFirst();
    m_rows.BringIntoView(index);
    ShowScrolling(previous);
}

void ZyListBox::ShowScrolling(int previousFirst)
{
    if (m_rows.GetFirst() == previousFirst)
        return;
    ZyItemView::Refresh();
    OnScroll.Post({this});
}

bool ZyListBox::HitsCurrentItem(const ZyOnClickParams& click) const
{
    return GetItemRect(m_current).Contains(click.position - GetWindowPosition());
}

ZyRect ZyListBox::GetCheckBoxRect(int index) const
{
    const ZyRect row = GetItemRect(index);
    return row.IsEmpty() || !HasActiveCheckBox(index) ? ZyRect() : PlaceCheckBox(row, row.x1 + GetCheckBoxGap());
}

ZySize ZyListBox::ComputeMinimalSize()
{
    return {GetCheckBoxColumnWidth() * m_columnCount, ZyItemView::ComputeMinimalSize().y};
}

// Painting.

void ZyListBox::Paint(ZyDrawer& drawer)
{
    const ZyDrawState state = drawer.GetState();
    for (int place = 0; place < m_rows.GetShownCount(); ++place)
    {
        const int index = m_rows.GetFirst() + place;
        const ZyRect row = GetItemRect(index);
        if (const ZyClipScope clip(drawer, ZyIntersect(row, GetClientRect())); !clip.IsEmpty())
            PaintItem(drawer, row, index);
    }
    drawer.SetState(state);
}

void ZyListBox::PaintItem(ZyDrawer& drawer, const ZyRect& row, int index)
{
    const ZyListBoxItem& item = GetItem(index);
    drawer.SetState(GetItemDrawState(item));
    GetStyle().DrawItemBackground(*this, drawer, row, {item.isEnabled, IsItemSelected(index), index == m_current});
    ZyRect rest = row;
    if (const ZyRect checkBox = GetCheckBoxRect(index); !checkBox.IsEmpty())
    {
        GetStyle().DrawCheckIcon(drawer, item.check, checkBox);
        rest.x1 = checkBox.x2 + GetCheckBoxGap();
    }
    PaintItemContent(drawer, rest, index);
}

void ZyListBox::PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index)
{
    GetItem(index).GetContent().Draw(drawer, {rect.x1 + contentInset, rect.y1, rect.x2 - contentInset, rect.y2});
}
