#include "gui/lists/ZyMenuBar.h"

#include "gui/base/ZyStyle.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <utility>

ZyMenuBar::ZyMenuBar(ZyString name) : ZyControl(std::move(name))
{
    SetControlType(ZyControlType::MenuBar);
    SetShowsFocus(false); // The highlighted entry does.
    GetPlacement().ratio.y = 0;
}

ZyMenuBar::Item& ZyMenuBar::AddEntry(ZyContentData content, std::unique_ptr<ZyMenu> menu)
{
    if (menu)
    {
        menu->OnClose.Connect(*this, [this, closed = menu.get()] { HearOfClosing(*closed); });
        menu->OnSidewaysKey.Connect(*this, [this](const ZyOnItemParams<int>& key) { MoveHighlight(key.item); });
        menu->OnMouseBeside.Connect(*this, [this](const ZyOnItemParams<ZyPoint>& mouse) { FollowMouse(mouse.item); });
    }
    Item& entry = *m_entries.emplace_back(std::make_unique<Item>());
    entry.m_width = content.ComputeSize(GetDrawStyle()).x;
    entry.m_content = std::move(content);
    entry.m_menu = std::move(menu);
    Invalidate();
    return entry;
}

void ZyMenuBar::LoadFromXml(const ZyXMLItem& item)
{
    ZyControl::LoadFromXml(item);
    for (const ZyXMLItem& element : item.GetSubItems("item"))
    {
        auto menu = element.FindSubItem("item") ? std::make_unique<ZyMenu>() : nullptr;
        if (menu)
            menu->LoadFromXml(element);
        ZyContentData content;
        content.LoadFromXml(element);
        AddEntry(std::move(content), std::move(menu));
    }
}

// Geometry and painting.

/// Answers the largest height. Content that follows its room, such as a picture that is scaled, may widen in a high
/// bar.
int ZyMenuBar::MeasureEntries()
{
    const int room = GetClientRect().GetHeight();
    int height = 0;
    for (const auto& entry : m_entries)
    {
        const ZySize size = entry->m_content.ComputeSize(GetDrawStyle());
        const bool followsRoom = size.y < room && entry->m_content.CanWrap();
        entry->m_width = std::max(size.x, followsRoom ? entry->m_content.ComputeWidth(GetDrawStyle(), room) : 0);
        height = std::max(height, size.y);
    }
    return height;
}

void ZyMenuBar::UpdatePlacement()
{
    ZyControl::UpdatePlacement();
    MeasureEntries();
}

ZySize ZyMenuBar::ComputeMinimalSize()
{
    const int height = MeasureEntries();
    return {m_entries.empty() ? 0 : GetEntryRect(GetEntryCount() - 1).x2 + 1 - GetClientRect().x1, height};
}

ZyRect ZyMenuBar::GetEntryRect(int index) const
{
    const ZyStyle& style = GetStyle();
    const int ends = style.GetMetric(ZyStyleMetric::MenuBarLeftSize) + style.GetMetric(ZyStyleMetric::MenuBarRightSize);
    int x = GetClientRect().x1;
    for (int before = 0; before < index; ++before)
        x += GetEntry(before).m_width + ends - style.GetMetric(ZyStyleMetric::MenuBarOverlapSize);
    return {x, GetClientRect().y1, x + GetEntry(index).m_width + ends - 1, GetClientRect().y2};
}

int ZyMenuBar::EntryFromPoint(ZyPoint point) const
{
    for (int index = 0; index < GetEntryCount(); ++index)
        if (GetEntryRect(index).Contains(point))
            return index;
    return -1;
}

void ZyMenuBar::Paint(ZyDrawer& drawer)
{
    const ZyDrawState state = drawer.GetState();
    for (int index = 0; index < GetEntryCount(); ++index)
        if (index != m_highlighted)
            PaintEntry(drawer, index);
    if (m_highlighted >= 0)
        PaintEntry(drawer, m_highlighted);
    drawer.SetState(state);
}

void ZyMenuBar::PaintEntry(ZyDrawer& drawer, int index)
{
    const ZyStyle& style = GetStyle();
    const Item& entry = GetEntry(index);
    const ZyRect rect = GetEntryRect(index), area{rect.x1, 0, rect.x2, GetBounds().y2};
    const ZyClipScope clip(drawer, area);
    drawer.SetState({IsEnabled() && entry.isEnabled, false, index == m_highlighted, false});
    style.DrawMenuBarItem(drawer, area, index == m_highlighted, entry.isEnabled);
    PaintItem(drawer, index,
              {rect.x1 + style.GetMetric(ZyStyleMetric::MenuBarLeftSize), rect.y1,
               rect.x2 - style.GetMetric(ZyStyleMetric::MenuBarRightSize), rect.y2});
}

void ZyMenuBar::PaintItem(ZyDrawer& drawer, int index, const ZyRect& rect)
{
    GetEntry(index).m_content.Draw(drawer, rect);
}

ZyStdCursor ZyMenuBar::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    return IsEntryEnabled(EntryFromPoint(point)) ? ZyStdCursor::Link : ZyControl::GetCursor(point, own);
}

// The highlight and its menu.

void ZyMenuBar::SetHighlight(int index)
{
    if (std::exchange(m_highlighted, index) != index)
    {
        Invalidate();
        PostNotify();
    }
    ShowHighlightedMenu();
}

void ZyMenuBar::MoveHighlight(int step)
{
    if (!m_entries.empty())
        SetHighlight(std::clamp(m_highlighted + step, 0, GetEntryCount() - 1));
}

/// An open menu has the mouse wherever it is.
void ZyMenuBar::FollowMouse(ZyPoint onScreen)
{
    if (const int index = EntryFromPoint(onScreen - ToScreen({0, 0})); index >= 0)
        SetHighlight(index);
}

void ZyMenuBar::ShowHighlightedMenu()
{
    ZyMenu* menu = m_isInMenuMode && IsEntryEnabled(m_highlighted) ? GetEntry(m_highlighted).GetMenu() : nullptr;
    ZyMenu* previous = std::exchange(m_openMenu, menu);
    if (previous == menu)
        return;
    if (previous)
        previous->Close();
    if (menu)
        menu->OpenAt(ToScreen({GetEntryRect(m_highlighted).x1, GetSize().y}), this);
}

void ZyMenuBar::HearOfClosing(const ZyMenu& menu)
{
    if (&menu != m_openMenu)
        return; // The bar has moved on.
    m_openMenu = nullptr;
    m_isInMenuMode = false;
    if (!menu.GetChosenItem())
        return;
    OnMenu.Post({{this}, m_highlighted, menu.GetChosenItem()});
    SetHighlight(-1);
}

// Mouse and keys.

bool ZyMenuBar::OnPress(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    const int index = EntryFromPoint({event.position.x, (GetClientRect().y1 + GetClientRect().y2) / 2});
    const bool acts = IsEntryEnabled(index) && !GetEntry(index).GetMenu();
    if (acts)
    {
        GetEntry(index).OnNotify.Post({this});
        OnMenu.Post({{this}, index, nullptr});
    }
    m_isInMenuMode = IsEntryEnabled(index) && !acts;
    SetHighlight(acts ? -1 : index);
    return true;
}

bool ZyMenuBar::OnMouseMove(const ZyMouseEvent& event)
{
    SetHighlight(EntryFromPoint(event.position));
    return true;
}

void ZyMenuBar::OnMouseLeave()
{
    if (!HasFocus() && !m_isInMenuMode)
        SetHighlight(-1);
}

bool ZyMenuBar::OnKeyDown(const ZyKeyEvent& event)
{
    const bool isArrow = event.key == ZyKeyLeft || event.key == ZyKeyRight;
    m_isInMenuMode = m_isInMenuMode || event.key == ZyKeyEnter;
    MoveHighlight(!isArrow ? 0 : event.key == ZyKeyLeft ? -1 : 1);
    return isArrow || event.key == ZyKeyEnter;
}

void ZyMenuBar::OnFocusGained() { MoveHighlight(0); }

void ZyMenuBar::OnFocusLost()
{
    m_isInMenuMode = false;
    SetHighlight(-1);
}
