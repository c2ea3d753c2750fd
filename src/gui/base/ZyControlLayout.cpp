// Measuring and placing a tree of controls.

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "platform/ZyGuiThread.h"

#include <algorithm>
#include <cassert>
#include <utility>

/// Along an axis in which the header has no extent of its own, the size stays.
ZySize ZyControl::CutToHeader(ZySize size) const
{
    const ZySize header = GetStyle().GetHeaderSize(*this);
    return {header.x != 0 ? header.x : size.x, header.y != 0 ? header.y : size.y};
}

void ZyControl::SetSize(ZySize size)
{
    if (size == m_size)
        return;
    if (!m_isCollapsed)
        m_size = ZyMax(size, m_minimalSize);
    Relayout();
}

void ZyControl::SetClientSize(ZySize size)
{
    if (std::exchange(m_size, size) != size)
        RelayoutWithSiblings();
}

void ZyControl::ApplyDefaultSize()
{
    m_size = GetStyle().GetDefaultControlSize(*this);
    m_minimalSize = {0, 0};
}

ZyPoint ZyControl::ToScreen(ZyPoint point) const
{
    return (m_window ? m_window->GetScreenPosition() : ZyPoint{0, 0}) + GetWindowPosition() + point;
}

void ZyControl::MoveLastLayoutTo(std::size_t index)
{
    if (index < m_layouts.size())
        std::rotate(m_layouts.begin() + static_cast<std::ptrdiff_t>(index), m_layouts.end() - 1, m_layouts.end());
}

ZyRect ZyControl::GetRectInParent() const
{
    ZyPoint origin = m_position;
    if (!m_isFloating)
        origin = origin + m_offset;
    if (!m_isFloating && !IsPlacedByParent() && m_parent)
        origin = origin + ZyPoint{m_parent->m_layoutRect.x1, m_parent->m_layoutRect.y1};
    return ZyMove(GetBounds(), origin);
}

void ZyControl::SetOverlayControl(ZyControl* child) { m_overlayControl = child; }

bool ZyControl::IsPlacedByParent() const { return m_layout || (m_parent && m_parent->m_overlayControl == this); }

int ZyControl::ComputePlasticSize(ZyAxis, int) const
{
    throw ZyException(ZyFormat(ZyTranslate("Service \"{0}\" is not implemented."), "compute plastic control size"),
                      ZyErrorCode::NotImplemented);
}

int ZyControl::ComputePlasticSizeWithBorders(ZyAxis axis, int length) const
{
    const ZySize borders = GetStyle().GetBorders(*this);
    return ComputePlasticSize(axis, length - ZyAt(borders, axis)) + ZyAt(borders, ZyOtherAxis(axis));
}

ZyVector2DT<bool> ZyControl::GetAdaptSize() const
{
    ZyVector2DT<bool> axes{false, false};
    if (m_overlayControl && m_overlayControl->m_isVisible)
        axes = m_overlayControl->GetAdaptSize();
    for (const auto& layout : m_layouts)
        axes = ZyEitherAxis(axes, layout->GetAdaptSize());
    return axes;
}

namespace
{
/// The least room for a plastic overlay that is tall enough or wide enough, whichever grows the client area less.
ZySize FitPlastic(const ZyControl& control, ZySize need)
{
    const ZySize minimal = control.GetMinimalSize();
    const int height = std::max(need.y, minimal.y), width = std::max(need.x, minimal.x);
    const ZySize tall{std::max(need.x, control.ComputePlasticSizeWithBorders(ZyAxis::Y, height)), height};
    const ZySize wide{width, std::max(need.y, control.ComputePlasticSizeWithBorders(ZyAxis::X, width))};
    return tall.x + tall.y < wide.x + wide.y ? tall : wide;
}

void Raise(ZySize& size, ZySize least) { size = ZyMax(size, least); }
} // namespace

/// The size that layouts, children and the control's own content ask for, borders and caption included.
ZySize ZyControl::ComputeSizeFromContent(ZyLayout::SizeComputer measure)
{
    const bool isMinimal = measure == ZyLayout::SizeComputer::Minimal;
    const ZyStyle& style = GetStyle();
    ZyLayoutSizes sizes;
    if (m_measuring.countsLayouts || !isMinimal)
        for (const auto& layout : m_layouts)
            layout->ComputeSize(*this, sizes, measure);
    Raise(sizes.need, style.Scale(m_minimalClientSize));
    if (m_measuring.hasWidthForText)
        Raise(sizes.need, {style.ScaleY(m_minimalClientSize.x), 0});

    const bool hasOverlay = m_overlayControl && m_overlayControl->m_isVisible;
    if (hasOverlay)
    {
        const ZyControl& overlay = *m_overlayControl;
        if (overlay.m_isPlastic)
            sizes.need = FitPlastic(overlay, sizes.need);
        else
            Raise(sizes.need, {ZyLayout::MeasureExtent(overlay, ZyAxis::X, measure),
                               ZyLayout::MeasureExtent(overlay, ZyAxis::Y, measure)});
        const ZySize border = style.Scale(overlay.m_placement.border);
        sizes.need = sizes.need + border + border;
    }
    bool hasFreeChild = false;
    for (const auto& child : m_children)
        if (m_measuring.countsFreeChildren && child->m_isVisible && !child->IsPlacedByParent() && !child->m_isFloating)
        {
            hasFreeChild = true;
            Raise(sizes.need, child->m_position + child->GetCurrentSize());
        }
    if (!hasOverlay && !hasFreeChild)
        sizes.used = sizes.used - ZyMax(sizes.spareLow, sizes.spareHigh); // Strips at both sides still need one.
    Raise(sizes.need, m_measuring.fitsScreenAspect ? FitToScreenAspect(sizes.need)
                      : isMinimal                  ? ComputeMinimalSize()
                                                   : ComputeOptimalSize());

    ZySize client = sizes.used + sizes.need;
    Raise(client, style.GetDefaultClientSize(*this));
    return style.ClientToControlSize(*this, client);
}

/// Looks for the size at which plastic content has the screen's proportions: text that fills a window evenly.
ZySize ZyControl::FitToScreenAspect(ZySize least)
{
    if (!m_window)
        return least;
    const ZyRect area = m_window->GetWorkArea();
    const auto isTooTall = [&](int width) {
        return m_measuring.aspectFactor * ComputePlasticSize(ZyAxis::X, width) * area.GetWidth() >
               static_cast<double>(width) * area.GetHeight();
    };
    // A word that is wider still, such as a long path, is broken.
    int narrow = std::max(least.x, std::min(ComputeMinimalSize().x, area.GetWidth() / 2));
    for (int wide = area.GetWidth() - GetStyle().GetBorders(*this).x; narrow < wide;)
        if (const int middle = (narrow + wide) / 2; isTooTall(middle))
            narrow = middle + 1;
        else
            wide = middle;
    return {narrow, std::max(least.y, ComputePlasticSize(ZyAxis::X, narrow))};
}

void ZyControl::AdaptSize()
{
    const ZySize computed = LimitMinimalSize(ComputeSizeFromContent(ZyLayout::SizeComputer::Current));
    ZySize size = m_size;
    Raise(size, computed);
    m_minimalSize = computed;
    if (std::exchange(m_size, size) != size)
        RelayoutWithSiblings();
}

void ZyControl::UpdateMinimalSizes()
{
    if (MeasureTree())
        RelayoutWithSiblings();
}

/// True when something got another size.
bool ZyControl::MeasureTree()
{
    bool isChanged = false;
    for (const auto& child : m_children)
        isChanged |= child->MeasureTree();
    const bool isKept = m_measuring.detectsMinimalSize && m_measuring.keepsMinimalSize;
    const ZySize minimal =
        isKept ? m_minimalSize : LimitMinimalSize(ComputeSizeFromContent(ZyLayout::SizeComputer::Minimal));
    if (m_measuring.detectsMinimalSize)
        m_minimalSize = minimal;
    if (m_measuring.savesRatio)
        m_placement.ratio = m_minimalSize;
    const ZySize size = m_isFloating ? m_size : GrowToMinimalSize(minimal);
    return std::exchange(m_size, size) != size || isChanged;
}

ZySize ZyControl::GrowToMinimalSize(ZySize minimal)
{
    if (m_measuring.resize == ZyMeasuring::Resize::Never)
        return m_size;
    if (m_measuring.resize != ZyMeasuring::Resize::Exactly)
        Raise(minimal, m_size);
    return minimal;
}

void ZyControl::RelayoutWithSiblings()
{
    if (m_parent && m_layout)
        m_parent->Relayout();
    else
        Relayout();
}

void ZyControl::AdaptSizeTree()
{
    for (const auto& child : m_children)
        child->AdaptSizeTree();
    if (m_measuring.adaptsSize)
        AdaptSize();
}

void ZyControl::ApplyDefaultSizes()
{
    if (IsPlacedByParent() && m_usesStyleSize)
        m_size = GetStyle().GetDefaultControlSize(*this);
    for (const auto& child : m_children)
        child->ApplyDefaultSizes();
}

void ZyControl::InvalidateMinimalSize()
{
    if (ZyWindow* window = GetWindow())
        window->MeasureAgain();
}

void ZyControl::Relayout()
{
    assert(ZyGuiThread::IsCurrent());
    if (!m_window || !m_window->IsDrawing())
        return;
    if (IsWindow())
        return m_window->UpdateWindowLayout();
    if (!m_isVisible)
        return;
    const ZyRect before = ZyMove(m_visibleRect, m_windowPosition);
    UpdatePlacementTree();
    if (m_parent && ZyMove(m_visibleRect, m_windowPosition) != before)
        m_parent->InvalidateRect(ZyMove(before, ZyPoint{0, 0} - m_parent->m_windowPosition));
    Invalidate();
}

void ZyControl::UpdatePlacementTree()
{
    if (ZyWindow* window = GetWindow(); window && window->IsDrawing())
        window->Place(*this);
}

void ZyControl::PlaceTree()
{
    UpdatePlacement();
    GetStyle().AttachToControl(*this);
    // Not a loop over iterators: one that shows or hides a sibling may bring or take the buttons of the caption.
    for (std::size_t index = 0; index < m_children.size(); ++index)
        if (m_children[index]->m_isVisible)
            m_children[index]->PlaceTree();
}

void ZyControl::UpdatePlacement()
{
    ArrangeClientArea();
    UpdateVisibleRect();
}

void ZyControl::ArrangeClientArea()
{
    const ZyStyle& style = GetStyle();
    m_clientRect = m_layoutRect = style.GetClientRect(*this);
    AdjustMargins(m_clientRect, m_layoutRect);
    m_innerRect = m_layoutRect;
    UpdateWindowPosition();
    const auto scrolling = std::ranges::find_if_not(m_layouts, &ZyLayout::StaysInView);
    const auto arrange = [this](const auto& layout) { m_layoutRect = layout->Arrange(*this, m_layoutRect); };
    std::for_each(m_layouts.begin(), scrolling, arrange);
    MakeRoomForContent();
    std::for_each(scrolling, m_layouts.end(), arrange);
    m_clientRect = ZyIntersect(m_clientRect, m_layoutRect);
    if (m_overlayControl)
        ZyLayout::PlaceInCell(*m_overlayControl, m_layoutRect);
    const auto mayOverlap = [this](const auto& child) { return child->LiesFreely() && child.get() != m_captionPanel; };
    m_painter.SetMayChildrenOverlap(m_children.size() > 1 && std::ranges::any_of(m_children, mayOverlap));
}

void ZyControl::UpdateVisibleRect()
{
    if (!m_parent)
    {
        m_visibleRect = GetBounds();
        return;
    }
    const ZyRect own = GetRectInParent();
    ZyRect seen = ZyIntersect(own, m_parent->m_visibleRect);
    if (!IsShownByParent())
        seen = {};
    else if (!m_isFloating && !(m_layout && m_layout->StaysInView()))
        seen = ZyIntersect(seen, m_parent->m_innerRect);
    if (LiesFreely() && !m_isFloating)
        seen = ZyIntersect(seen, m_parent->m_layoutRect);
    m_visibleRect = seen.IsEmpty() ? ZyRect() : ZyMove(seen, ZyPoint{-own.x1, -own.y1});
}

ZyPoint ZyControl::ComputeWindowPosition() const
{
    const ZyRect own = GetRectInParent();
    return m_parent ? m_parent->GetWindowPosition() + ZyPoint{own.x1, own.y1} : ZyPoint{0, 0};
}

void ZyControl::ScrollTo(ZyPoint offset)
{
    if (std::exchange(m_offset, offset) == offset || !m_parent || !m_window || !m_window->IsDrawing())
        return;
    FollowScrolling();
    m_parent->InvalidateRect(m_parent->m_innerRect);
}

/// Nothing changes its size or its place in its parent, so what is out of view before and after is passed over.
void ZyControl::FollowScrolling()
{
    const bool wasInView = !m_visibleRect.IsEmpty();
    UpdateVisibleRect();
    if (!m_visibleRect.IsEmpty())
        UpdateWindowPosition();
    else if (wasInView)
        m_painter.FreeBuffer();
    else
        return;
    for (const auto& child : m_children)
        if (child->m_isVisible)
            child->FollowScrolling();
}

void ZyControl::SetPlace(ZyPoint position, ZySize size)
{
    m_position = position;
    m_size.x = size.x;
    if (!m_isCollapsed)
        m_size.y = size.y;
    UpdateWindowPosition();
}
