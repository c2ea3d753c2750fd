#include "gui/controls/ZySelector.h"

#include "core/ZyRoundHalfUp.h"
#include "drawing/ZyContrastColor.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"
#include "io/ZyXMLItem.h"
#include "io/values/ZyValue.h"

#include <utility>

namespace
{
constexpr std::uint8_t groundOpacity = 15, hoveredOpacity = 30;

/// The content lies on the band in inverted colours.
void PaintOnBand(ZyDrawer& drawer, const ZyContentData& content, const ZyRect& rect, ZyColor color)
{
    ZyFillRaised(drawer, rect, color, 40);
    const ZyDrawState usual = drawer.GetState();
    ZyDrawState inverted = usual;
    inverted.isInverted = true;
    drawer.SetState(inverted);
    content.Draw(drawer, rect);
    drawer.SetState(usual);
}
} // namespace

ZySelector::ZySelector(ZyString name, std::shared_ptr<ZyValue> value) : ZyControl(std::move(name))
{
    SetControlType(ZyControlType::NoBackground);
    SetHoverFeedback(true);
    SetValue(std::move(value));
}

// Items and selection.

void ZySelector::SetValue(std::shared_ptr<ZyValue> value)
{
    m_items.clear();
    m_value = std::move(value);
    for (int index = 0; m_value && index < m_value->GetItemCount(); ++index)
        AddItem(m_value->GetItemText(index));
    FollowValue();
    Relayout();
}

void ZySelector::AddItem(ZyContentData content)
{
    content.SetAlignment(ZyAlignment::Center);
    m_items.push_back(std::move(content));
    Invalidate();
}

void ZySelector::SetSelection(int index, ZyNotify notify)
{
    if (!m_selection.Set(LimitIndex(index)))
        return;
    PassSelectionOn();
    if (notify == ZyNotify::Yes)
        PostNotify();
}

void ZySelector::BindSelection(ZyValueRef<int> index)
{
    m_selection = std::move(index);
    m_selection.Set(LimitIndex(GetSelection()));
    PassSelectionOn();
}

void ZySelector::PassSelectionOn()
{
    if (m_value)
        m_value->SetItem(GetSelection());
    Invalidate();
}

void ZySelector::FollowValue()
{
    if (m_value)
        SetSelection(ZyRoundHalfUp(m_value->GetNormalized() * (m_value->GetItemCount() - 1)));
}

void ZySelector::Refresh()
{
    FollowValue();
    Invalidate();
}

void ZySelector::UpdatePlacement()
{
    FollowValue();
    ZyControl::UpdatePlacement();
}

// Places.

void ZySelector::SetOrientation(ZyAxis along)
{
    m_along = along;
    Invalidate();
}

/// The pixels that can't be shared evenly go to the last items.
ZyRect ZySelector::GetItemRect(int index) const
{
    if (index < 0 || index >= GetItemCount())
        return {};
    ZyRect rect = GetClientRect();
    const int length = std::max(0, ZyLength(rect, m_along));
    const int shortLength = length / GetItemCount(), shortItems = GetItemCount() - length % GetItemCount();
    const auto getOffset = [&](int item) { return item * shortLength + std::max(0, item - shortItems); };
    ZyEnd(rect, m_along) = ZyStart(rect, m_along) + getOffset(index + 1) - 1;
    ZyStart(rect, m_along) += getOffset(index);
    return rect;
}

std::optional<int> ZySelector::ItemFromPoint(ZyPoint point) const
{
    for (int index = 0; index < GetItemCount(); ++index)
        if (GetItemRect(index).Contains(point))
            return index;
    return std::nullopt;
}

ZySize ZySelector::ComputeMinimalSize()
{
    ZySize largest{0, 0};
    for (const ZyContentData& item : m_items)
        largest = ZyMax(largest, item.ComputeSize(GetDrawStyle()));
    ZySize size = largest + ZySize{2, 2};
    ZyAt(size, m_along) *= GetItemCount();
    return size;
}

/// A trace of the margins stays, or two items would read as one.
int ZySelector::GetReadableWidth() const
{
    int widest = 0;
    for (const ZyContentData& item : m_items)
        widest = std::max(widest, ZyContentData(item).SetBorders({1, 0}).ComputeSize(GetDrawStyle()).x);
    return GetStyle().ClientToControlSize(*this, {m_along == ZyAxis::X ? widest * GetItemCount() : widest, 0}).x;
}

// Mouse and keys.

bool ZySelector::OnPress(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    if (const auto index = ItemFromPoint(event.position))
        SetSelection(*index, ZyNotify::Yes);
    return OnMouseMove(event);
}

bool ZySelector::OnMouseMove(const ZyMouseEvent& event)
{
    SetHovered(ItemFromPoint(event.position));
    return true;
}

void ZySelector::SetHovered(std::optional<int> index)
{
    if (std::exchange(m_hovered, index) != index)
        Invalidate();
}

bool ZySelector::OnKeyDown(const ZyKeyEvent& event)
{
    const int step = event.key == ZyKeyRight ? 1 : event.key == ZyKeyLeft ? -1 : 0;
    if (step != 0)
        SetSelection(LimitIndex(GetSelection()) + step, ZyNotify::Yes);
    return step != 0;
}

// The look.

void ZySelector::SetBandMarker(bool isOn)
{
    m_hasBandMarker = isOn;
    Invalidate();
}

void ZySelector::SetShaded(bool isShaded)
{
    m_isShaded = isShaded;
    Invalidate();
}

void ZySelector::Paint(ZyDrawer& drawer)
{
    const ZyColor color = drawer.GetStdColor(ZyStdColor::Shape);
    if (m_isShaded || IsFocusControl())
        drawer.FillRectangle(GetClientRect(), color.Faded(groundOpacity), ZyColorOp::Alphablend);
    for (int index = 0; index < GetItemCount(); ++index)
        PaintItem(drawer, index, color);
}

void ZySelector::PaintItem(ZyDrawer& drawer, int index, ZyColor color) const
{
    const ZyContentData& content = m_items[static_cast<std::size_t>(index)];
    const ZyRect rect = GetItemRect(index);
    const bool isSelected = index == GetSelection();
    if (m_hasBandMarker && isSelected)
        return PaintOnBand(drawer, content, rect, color);
    if (isSelected)
        GetStyle().DrawTab(drawer, rect, true);
    else if (!m_hasBandMarker && index == m_hovered)
        drawer.FillRectangle(rect, color.Faded(hoveredOpacity), ZyColorOp::Alphablend);
    content.Draw(drawer, rect);
}

// Stored state.

void ZySelector::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    SetSelection(state.GetAttributeInt("selected", GetSelection()));
}

bool ZySelector::StoreState(ZyXMLItem& state) const
{
    ZyControl::StoreState(state);
    state.SetAttributeInt("selected", GetSelection());
    return true;
}
