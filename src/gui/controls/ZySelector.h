#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"
#include "gui/controls/ZyNotify.h"
#include "io/values/ZyValueRef.h"

class ZyValue;

/// A row of equally wide items, of which the mouse or the Left and Right keys choose one. A choice posts OnNotify.
class ZySelector final : public ZyControl
{
public:
    explicit ZySelector(ZyString name = {}, std::shared_ptr<ZyValue> value = nullptr);

    /// Replaces the items by those of the value, which then follows the selection. Refresh makes the selection follow
    /// the value.
    void SetValue(std::shared_ptr<ZyValue> value);
    void AddItem(ZyContentData content);
    int GetItemCount() const { return static_cast<int>(m_items.size()); }

    int GetSelection() const { return m_selection.Get(); }
    /// An index outside the items selects the nearest one.
    void SetSelection(int index, ZyNotify notify = ZyNotify::No);
    /// Keeps the index in a variable of the owner's. Add the items first.
    void BindSelection(ZyValueRef<int> index);

    void SetOrientation(ZyAxis along);
    void SetBandMarker(bool isOn); ///< Marks the selected item with a bright band, not like a tab.
    void SetShaded(bool isShaded); ///< Always has the faint ground that it otherwise has only with the focus.

    ZyRect GetItemRect(int index) const; ///< Empty for an index outside the items.
    std::optional<int> ItemFromPoint(ZyPoint point) const;

    void Refresh() override;
    ZyRect GetFocusRect() const override { return GetItemRect(GetSelection()); }
    ZySize ComputeMinimalSize() override;
    int GetReadableWidth() const override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void Paint(ZyDrawer& drawer) override;
    void UpdatePlacement() override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnMouseMove(const ZyMouseEvent& event) override;
    void OnMouseLeave() override { SetHovered({}); }
    bool OnKeyDown(const ZyKeyEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Link; }

private:
    int LimitIndex(int index) const { return std::max(0, std::min(index, GetItemCount() - 1)); }
    void FollowValue();
    void PassSelectionOn();
    void SetHovered(std::optional<int> index);
    void PaintItem(ZyDrawer& drawer, int index, ZyColor color) const;

    std::vector<ZyContentData> m_items;
    ZyValueRef<int> m_selection;
    std::shared_ptr<ZyValue> m_value;
    std::optional<int> m_hovered;
    ZyAxis m_along = ZyAxis::X;
    bool m_hasBandMarker = false, m_isShaded = false;
};
