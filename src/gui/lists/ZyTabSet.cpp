#include "gui/lists/ZyTabSet.h"

#include "core/ZyGuardAndReport.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyRepeaterButton.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/lists/ZyMenu.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <utility>

ZyTabSet::ZyTabSet(ZyString name, bool fitsAllButtons)
    : ZyControl(std::move(name)),
      m_leftButton(AddScrollButton("Down", -1)),
      m_rightButton(AddScrollButton("Up", 1)),
      m_fitsAll(fitsAllButtons)
{
    SetControlType(ZyControlType::TabSet);
    GetPlacement().ratio.y = 0;
    ShowScrollButtons();
}

ZyTabSet::~ZyTabSet() = default;

ZyRepeaterButton& ZyTabSet::AddScrollButton(const char* name, int direction)
{
    auto& button = AddChild<ZyRepeaterButton>(name, direction < 0 ? ZyStdIcon::Left : ZyStdIcon::Right);
    button.SetTabStop(false);
    button.SetUsesParentHelp(true);
    button.OnClick.Connect(*this, [this, direction] { Scroll(direction); });
    AddLayout<ZyLayoutSide>(direction < 0 ? ZyLayoutSide::Side::Left : ZyLayoutSide::Side::Right).AddControl(button);
    return button;
}

// Tabs and pages.

int ZyTabSet::AddTab(ZyContentData content, ZyControl* page, int width)
{
    constexpr int widest = 10'000;
    Measure(m_tabs.emplace_back(Tab{std::move(content), page, std::clamp(width, 0, widest), {}, {}}), 0);
    Refresh();
    return GetTabCount() - 1;
}

void ZyTabSet::SetTabCheck(int index, ZyValueRef<bool> isOn)
{
    Tab& tab = m_tabs.at(static_cast<std::size_t>(index));
    tab.check = std::move(isOn);
    Measure(tab, 0);
    Refresh();
}

void ZyTabSet::SetSelection(int index, ZyNotify notify)
{
    if (!m_selection.Set(std::max(0, std::min(index, GetTabCount() - 1))))
        return;
    Refresh();
    if (notify == ZyNotify::Yes)
        PostNotify();
}

void ZyTabSet::BindSelection(ZyValueRef<int> selection)
{
    m_selection = std::move(selection);
    SetSelection(GetSelection());
    Refresh();
}

ZyControl* ZyTabSet::GetSelectedPage() const
{
    const int index = GetSelection();
    return index >= 0 && index < GetTabCount() ? GetTab(index).page.Get() : nullptr;
}

void ZyTabSet::ShowSelectedPage()
{
    for (int index = 0; index < GetTabCount(); ++index)
        if (ZyControl* page = GetTab(index).page.Get(); page && page != GetSelectedPage())
            page->Show(false);
    if (ZyControl* page = GetSelectedPage())
        page->Show(true);
}

void ZyTabSet::Refresh()
{
    if (std::exchange(m_isRefreshing, true))
        return;
    ZyGuardAndReport("ZyTabSet::Actualise", [this] {
        ShowSelectedPage();
        ShowScrollButtons();
        ScrollToTab(GetSelection());
    });
    m_isRefreshing = false;
    Invalidate();
}

void ZyTabSet::UpdatePlacement()
{
    ZyControl::UpdatePlacement();
    Refresh();
}

// Geometry.

void ZyTabSet::SetFitAllButtons(bool fits)
{
    m_fitsAll = fits;
    Refresh();
}

void ZyTabSet::SetEqualWidths(bool areEqual)
{
    m_hasEqualWidths = areEqual;
    Invalidate();
}

void ZyTabSet::Measure(Tab& tab, int rowHeight) const
{
    tab.size = tab.content.ComputeSize(GetDrawStyle());
    if (tab.size.y < rowHeight && tab.content.CanWrap())
        tab.size.x = std::min(tab.size.x, tab.content.ComputeWidth(GetDrawStyle(), rowHeight));
    if (tab.check)
        tab.size.x += GetCheckWidth() + 1; // What GetTabCheckRect takes.
    if (tab.givenWidth > 0)
        tab.size.x = GetStyle().ScaleX(tab.givenWidth);
}

int ZyTabSet::GetCheckWidth() const { return GetStyle().GetStdIcon(ZyStdIcon::Enable).GetWidth(); }

/// Answers the largest width and height. Content that wraps makes use of the height that earlier tabs ask for.
ZySize ZyTabSet::MeasureTabs()
{
    ZySize largest{0, 0};
    for (Tab& tab : m_tabs)
    {
        Measure(tab, largest.y);
        largest = ZyMax(largest, tab.size);
    }
    return largest;
}

int ZyTabSet::GetLeftEnd() const { return GetStyle().GetMetric(ZyStyleMetric::TabSetLeftSize); }

int ZyTabSet::GetRightEnd() const { return GetStyle().GetMetric(ZyStyleMetric::TabSetRightSize); }

int ZyTabSet::GetOverlap() const { return GetStyle().GetMetric(ZyStyleMetric::TabSetOverlapSize); }

/// Of the contents of the first tabs.
int ZyTabSet::SumWidths(int count) const
{
    int sum = 0;
    for (int index = 0; index < count; ++index)
        sum += GetTab(index).size.x;
    return sum;
}

/// What all tabs take when each has its own width.
int ZyTabSet::GetNaturalWidth() const
{
    return SumWidths(GetTabCount()) + GetTabCount() * (GetLeftEnd() + GetRightEnd() - GetOverlap()) + GetOverlap();
}

/// What the contents of the first tabs get of the control's width. Pixels that are left over go to the later ones.
int ZyTabSet::GetFittedWidths(int count) const
{
    const int spare = GetClientRect().GetWidth() - GetNaturalWidth();
    if (m_hasEqualWidths)
        return (SumWidths(GetTabCount()) + spare - 1) * count / GetTabCount();
    int free = spare + GetOverlap() - GetTabCount(), sum = SumWidths(count);
    for (int index = 0; index < count; ++index)
    {
        const int share = free / (GetTabCount() - index);
        sum += share;
        free -= share;
    }
    return sum;
}

ZyRect ZyTabSet::GetTabRect(int index) const
{
    const ZyRect& client = GetClientRect();
    if (index < 0 || index >= GetTabCount())
        return {};
    const int ends = GetLeftEnd() + GetRightEnd();
    const int origin = client.x1 + index * (ends - GetOverlap());
    if (m_fitsAll)
        return {origin + GetFittedWidths(index), client.y1, origin + GetFittedWidths(index + 1) + ends, client.y2};
    const int left = origin + SumWidths(index) - m_scrollOffset;
    return {left, client.y1, left + GetTab(index).size.x + ends - 1, client.y2};
}

ZyRect ZyTabSet::GetTabContentRect(int index) const
{
    const ZyRect rect = GetTabRect(index);
    return {rect.x1 + GetLeftEnd(), rect.y1, rect.x2 - GetRightEnd(), rect.y2};
}

ZyRect ZyTabSet::GetTabCheckRect(int index) const
{
    if (!GetTab(index).check)
        return {};
    const ZyRect rect = GetTabContentRect(index);
    return {std::max((rect.x1 + rect.x2) / 2, rect.x2 - GetCheckWidth()), rect.y1, rect.x2, rect.y2};
}

int ZyTabSet::TabFromPoint(ZyPoint point) const
{
    for (int index = 0; index < GetTabCount(); ++index)
        if (GetTabRect(index).Contains(point))
            return index;
    return -1;
}

ZySize ZyTabSet::ComputeMinimalSize()
{
    if (m_tabs.empty())
        return {0, 0};
    const ZySize largest = MeasureTabs();
    const int widestTab = largest.x + GetLeftEnd() + GetRightEnd();
    if (!m_fitsAll)
        return {widestTab, largest.y};
    return {m_hasEqualWidths ? (widestTab - GetOverlap()) * GetTabCount() + GetOverlap() : GetNaturalWidth(),
            largest.y};
}

ZyRect ZyTabSet::GetFocusRect() const
{
    const ZyRect tab = GetTabRect(GetSelection()), &client = GetClientRect();
    return ZyIntersect({tab.x1, 0, tab.x2, GetBounds().y2}, {client.x1, 0, client.x2, GetBounds().y2});
}

// Scrolling.

void ZyTabSet::ShowScrollButtons()
{
    const bool scrolls =
        !m_fitsAll && !m_tabs.empty() && GetNaturalWidth() > GetStyle().GetClientRect(*this).GetWidth();
    m_leftButton.Show(scrolls);
    m_rightButton.Show(scrolls);
}

void ZyTabSet::EnableScrollButtons()
{
    m_leftButton.Enable(m_scrollOffset > 0);
    m_rightButton.Enable(GetNaturalWidth() - m_scrollOffset > GetClientRect().GetWidth());
}

void ZyTabSet::ScrollToTab(int index)
{
    const ZyRect &client = GetClientRect(), tab = GetTabRect(index);
    int offset = m_scrollOffset;
    if (!tab.IsEmpty())
        offset += std::min(tab.x1 - client.x1, std::max(0, tab.x2 - client.x2));
    const bool canScroll = !m_fitsAll && GetTabCount() > 1 && !client.IsEmpty();
    offset = canScroll ? std::max(0, std::min(offset, GetNaturalWidth() - client.GetWidth())) : 0;
    if (std::exchange(m_scrollOffset, offset) != offset)
        Invalidate();
    EnableScrollButtons();
}

/// To the tab beyond the one at that edge.
void ZyTabSet::Scroll(int direction)
{
    const ZyRect& client = GetClientRect();
    const int atEdge = TabFromPoint({direction < 0 ? client.x1 : client.x2, client.y1});
    if (atEdge >= 0)
        ScrollToTab(std::clamp(atEdge + direction, 0, GetTabCount() - 1));
}

// Painting.

void ZyTabSet::Paint(ZyDrawer& drawer)
{
    if (m_tabs.empty())
        return;
    constexpr std::uint8_t plainGroundOpacity = 30;
    if (GetControlType() != ZyControlType::TabSet)
        drawer.FillRectangle(drawer.GetClipRect(), drawer.GetStdColor(ZyStdColor::Shape).Faded(plainGroundOpacity),
                             ZyColorOp::Alphablend);
    const ZyDrawState state = drawer.GetState();
    for (int index = 0; index < GetTabCount(); ++index)
        if (index != GetSelection())
            PaintWholeTab(drawer, index);
    PaintWholeTab(drawer, GetSelection()); // Over its neighbours.
    drawer.SetState(state);
}

void ZyTabSet::PaintWholeTab(ZyDrawer& drawer, int index)
{
    const ZyRect rect = GetTabRect(index), area{rect.x1, 0, rect.x2, GetBounds().y2};
    const ZyClipScope clip(drawer, ZyIntersect(area, {GetClientRect().x1, area.y1, GetClientRect().x2, area.y2}));
    if (clip.IsEmpty())
        return;
    ZyDrawState state = GetDrawState();
    state.isHovered = index == m_hovered;
    state.isPressed = false;
    drawer.SetState(state);
    const bool isSelected = index == GetSelection(), isPlain = GetControlType() != ZyControlType::TabSet;
    if (!isPlain)
        GetStyle().DrawTab(drawer, area, isSelected);
    else if (isSelected)
        drawer.FillRectangle(area, drawer.GetStdColor(ZyStdColor::Shape), ZyColorOp::Alphablend);
    state.isInverted = isPlain && isSelected;
    drawer.SetState(state);
    PaintTab(drawer, index, GetTabContentRect(index));
}

void ZyTabSet::PaintTab(ZyDrawer& drawer, int index, const ZyRect& rect)
{
    const Tab& tab = GetTab(index);
    const int end = tab.check ? GetTabCheckRect(index).x1 - 1 : rect.x2;
    tab.content.Draw(drawer, {rect.x1, rect.y1, end, rect.y2});
    if (tab.check)
        ZyContentData(ZyStdIcon::Enable, ZyBitmapRight)
            .SetBorders({0, 0})
            .SetImageOpacity(tab.check->Get() ? 255 : 60)
            .Draw(drawer, GetTabCheckRect(index));
}

// Mouse and keys.

bool ZyTabSet::OnPress(const ZyMouseEvent& event)
{
    const int index = GetClientRect().Contains(event.position) ? TabFromPoint(event.position) : -1;
    if (!event.IsLeft() || index < 0)
        return event.IsRight();
    if (GetTabCheckRect(index).Contains(event.position))
    {
        ZyValueRef<bool>& check = *m_tabs[static_cast<std::size_t>(index)].check;
        check.Set(!check.Get());
        Invalidate();
        OnItem.Post({{this}, index});
    }
    else
        SetSelection(index, ZyNotify::Yes);
    return OnMouseMove(event);
}

bool ZyTabSet::OnRelease(const ZyMouseEvent& event)
{
    if (event.IsRight() && !m_fitsAll && !m_tabs.empty())
        ShowContextMenu();
    return event.IsRight();
}

void ZyTabSet::ShowContextMenu()
{
    m_contextMenu = std::make_unique<ZyMenu>("ZyTabSetContextMenu");
    for (int index = 0; index < GetTabCount(); ++index)
        m_contextMenu->AddItem(GetTab(index).content, index).OnNotify.Connect(*this, [this, index] {
            SetSelection(index);
            PostNotify();
        });
    m_contextMenu->ShowModeless(this);
}

bool ZyTabSet::OnMouseMove(const ZyMouseEvent& event)
{
    SetHoveredTab(TabFromPoint(event.position));
    return true;
}

void ZyTabSet::SetHoveredTab(int index)
{
    if (std::exchange(m_hovered, index) != index)
        Invalidate();
}

ZyStdCursor ZyTabSet::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    return TabFromPoint(point) >= 0 ? ZyStdCursor::Link : ZyControl::GetCursor(point, own);
}

bool ZyTabSet::OnKeyDown(const ZyKeyEvent& event)
{
    if (event.key != ZyKeyLeft && event.key != ZyKeyRight)
        return false;
    SetSelection(GetSelection() + (event.key == ZyKeyLeft ? -1 : 1), ZyNotify::Yes);
    return true;
}

/// The page's shortcuts work while the tabs have the keyboard.
bool ZyTabSet::PreviewEvent(ZyControl*, ZySystemEvent& event)
{
    ZyControl* page = GetSelectedPage();
    if (!page)
        return false;
    const ZyKeyboardShortcut pressed{event.key, event.modifiers};
    return event.type == ZySystemEvent::KeyDown && page->OnKeyboardShortcut.Post({{this}, pressed, event.position});
}

// Description, state and help.

void ZyTabSet::LoadFromXml(const ZyXMLItem& item)
{
    ZyControl::LoadFromXml(item);
    SetFitAllButtons(item.GetAttributeBool(ZyTabSetAttributes().fitsAll, m_fitsAll));
    if (const ZyXMLItem* items = item.FindSubItem("items"))
        for (const ZyXMLItem& element : items->GetSubItems("item"))
        {
            ZyContentData content;
            content.LoadFromXml(element);
            AddTab(std::move(content), nullptr, element.GetAttributeInt(ZyTabAttributes().size));
        }
}

void ZyTabSet::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    SetSelection(state.GetAttributeInt("selected", GetSelection()));
}

bool ZyTabSet::StoreState(ZyXMLItem& state) const
{
    ZyControl::StoreState(state);
    state.SetAttributeInt("selected", GetSelection());
    return true;
}

void ZyTabSet::GetHelpText(ZyHelpDescription& help) const
{
    ZyControl::GetHelpText(help);
    help.SetControl("Tab-set", "Tab-set is typically used wherever there is too much to edit, but not enough space to "
                               "fit. It can be also used to switch between possible alternatives.");
    help.AddItems({"<control>Left mouse button</control> selects a tab."});
    if (!m_fitsAll)
        help.AddItems({"<control>Right mouse button</control> shows a menu containing all of the tabs. This can be "
                       "useful when there are too many of them and cannot fit in the control."});
    help.AddItems({"<control>Left and right arrows</control> select neighboring tab."});
    if (!m_fitsAll)
        help.AddItems({"Click on one of the buttons on the border to scroll in the control and show currently "
                       "invisible tabs."});
}
