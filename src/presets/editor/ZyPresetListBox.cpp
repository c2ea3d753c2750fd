/*
 * Lists the presets of one folder, with the element behind each row at the same index in
 * m_presets. MakeRows fills both together and restores the current and the first visible row.
 * FitColumns measures the widest entry, and ComputeColumnCount divides the client width by it.
 */
#include "presets/editor/ZyPresetListBox.h"

#include "presets/ZyPresetElements.h"

#include <algorithm>

ZyPresetListBox::ZyPresetListBox(ZyString name, ZyPresetPicture picture)
    : ZyListBox(std::move(name)), m_picture(std::move(picture))
{
    if (m_picture)
        SetItemHeight(0); // Pictures are higher than names.
}

void ZyPresetListBox::ShowPresets(ZyListedItem folder)
{
    // Compares pointers, so the same folder from a newer reading still gets new rows.
    if (folder == m_folder)
        return;
    m_folder = std::move(folder);
    MakeRows();
}

void ZyPresetListBox::MakeRows()
{
    const int current = GetCurrentIndex(), first = GetFirstVisible();
    RemoveAllItems();
    m_presets.clear();
    // A preset that the picture function leaves out gets neither a row nor a pointer, which keeps
    // the indices in step.
    for (const ZyXMLItem& preset : ZyGetPresets(*m_folder))
        if (std::optional<ZyContentData> entry = ZyGetPresetEntry(preset, m_picture, *this))
        {
            m_presets.push_back(&preset);
            AddItem(std::move(*entry));
        }
    FitColumns();
    SetCurrentIndex(current);
    Refresh();
    ScrollToCurrentFrom(first);
}

void ZyPresetListBox::ScrollToCurrentFrom(int first)
{
    SetFirstVisible(first);
    EnsureVisible(GetCurrentIndex());
}

void ZyPresetListBox::FitColumns()
{
    constexpr int gap = 10;
    const ZyControlDrawStyle style = GetDrawStyle();
    int widest = 0;
    for (int row = 0; row < GetItemCount(); ++row)
        widest = std::max(widest, GetItem(row).GetContent().ComputeSize(style).x);
    m_columnWidth = widest + gap;
    Refresh();
}

/// Few names lie below each other, and the chosen one is marked from side to side.
int ZyPresetListBox::ComputeColumnCount(int clientWidth) const
{
    const bool fitsIntoOne = GetItemCount() * GetItemHeight() <= GetClientRect().GetHeight();
    // With columns of 110 pixels, a width of 350 gives 3, and one of 90 gives 0, which is raised
    // to 1.
    return fitsIntoOne && !m_picture ? 1 : std::max(1, clientWidth / m_columnWidth);
}

void ZyPresetListBox::OnStyleChanged()
{
    ZyListBox::OnStyleChanged();
    if (m_picture && m_folder)
        MakeRows(); // Pictures are made in the style's size.
    else
        FitColumns();
}

void ZyPresetListBox::SelectPreset(const ZyXMLItem& preset)
{
    // Without a match this is the row count, one past the last index.
    SetCurrentIndex(static_cast<int>(std::ranges::find(m_presets, &preset) - m_presets.begin()));
}

ZyListedItem ZyPresetListBox::GetSelectedPreset() const
{
    return m_presets.empty() ? nullptr
                             : ZyListedItem(m_folder, m_presets.at(static_cast<std::size_t>(GetCurrentIndex())));
}
