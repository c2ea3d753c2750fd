#include "gui/controls/ZyZoomer.h"

#include "core/ZyRoundHalfUp.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

namespace
{
constexpr int scrollUnits = (1 << 30) - 1; ///< The full range on the scroll bar.
constexpr double zoomStep = 0.8;           ///< What one step inwards leaves of the view.
constexpr double lineStep = 0.15;          ///< The share of the view that one step moves it.
} // namespace

ZyZoomer::ZyZoomer(ZyString name, ZyAxis along, double fullStart, double fullEnd, std::uint8_t buttons,
                   double minimalSpan)
    : ZyPanel(std::move(name), false),
      m_fullStart(fullStart),
      m_fullEnd(fullEnd),
      m_minimalSpan(minimalSpan),
      m_scrollBar(&AddChild<ZyScrollBar>("ScrollBar"))
{
    m_scrollBar->OnNotify.Connect(*this, &ZyZoomer::OnScroll);
    SetOverlayControl(m_scrollBar);
    if (buttons & ZoomDefaultButton)
        m_zoomDefault = &AddButton("ZoomDefault", ZyStdIcon::ZoomDefault, &ZyZoomer::ZoomDefault);
    if (buttons & ZoomOutButton)
        m_zoomOut = &AddButton("ZoomOut", ZyStdIcon::ZoomOut, &ZyZoomer::ZoomOut);
    if (buttons & ZoomInButton)
        m_zoomIn = &AddButton("ZoomIn", ZyStdIcon::ZoomIn, &ZyZoomer::ZoomIn);
    Arrange(along);
    ZoomDefault(ZyNotify::No);
}

ZyButton& ZyZoomer::AddButton(const char* name, ZyStdIcon icon, void (ZyZoomer::*zoom)(ZyNotify))
{
    auto& button = AddChild<ZyButton>(name, ZyContentData(icon).SetBorders({1, 1}));
    button.SetControlType(ZyControlType::NoBackground);
    button.SetUsesParentHelp(true);
    button.SetTabStop(false);
    button.GetPlacement().alignment = ZyAlignment::Center;
    button.OnClick.Connect(*this, [this, zoom] { (this->*zoom)(ZyNotify::Yes); });
    return button;
}

void ZyZoomer::Arrange(ZyAxis along)
{
    m_scrollBar->SetOrientation(along);
    DeleteLayouts();
    const auto side = along == ZyAxis::X ? ZyLayoutSide::Side::Right : ZyLayoutSide::Side::Bottom;
    for (ZyButton* button : {m_zoomDefault, m_zoomOut, m_zoomIn})
        if (button)
            AddLayout<ZyLayoutSide>(side).AddControl(*button);
}

void ZyZoomer::BindView(double& start, double& end)
{
    m_boundStart = &start;
    m_boundEnd = &end;
    SetView(m_viewStart, m_viewSpan, ZyNotify::No);
}

void ZyZoomer::SetRange(double fullStart, double fullEnd, double viewStart, double viewSpan, ZyNotify notify)
{
    if (!std::isfinite(fullEnd - fullStart) || !std::isfinite(viewStart + viewSpan))
        return;
    m_fullStart = fullStart;
    m_fullEnd = fullEnd;
    SetView(viewStart, viewSpan, notify);
}

void ZyZoomer::SetStart(double start, ZyNotify notify)
{
    if (start != m_viewStart)
        SetView(start, m_viewSpan, notify);
}

void ZyZoomer::SetSpan(double span, ZyNotify notify)
{
    if (span != m_viewSpan)
        SetView(m_viewStart, span, notify);
}

void ZyZoomer::SetZoomFactor(double share, ZyNotify notify)
{
    const double span = LimitSpan(GetFullSpan() * share);
    SetView(GetCentre() - span / 2, span, notify);
}

void ZyZoomer::ZoomInAt(double point, ZyNotify notify) { ZoomAt(point, zoomStep, notify); }

void ZyZoomer::ZoomOutAt(double point, ZyNotify notify) { ZoomAt(point, 1 / zoomStep, notify); }

/// The span is limited first, so that a view that can't get smaller doesn't drift.
void ZyZoomer::ZoomAt(double point, double factor, ZyNotify notify)
{
    const double span = LimitSpan(m_viewSpan * factor);
    SetView(point - (point - m_viewStart) * span / m_viewSpan, span, notify);
}

double ZyZoomer::GetLineStep() const { return lineStep * m_viewSpan; }

void ZyZoomer::OnScroll()
{
    SetView(m_fullStart + GetFullSpan() * m_scrollBar->GetScrollPosition() / scrollUnits, m_viewSpan, ZyNotify::Yes);
}

void ZyZoomer::SetView(double start, double span, ZyNotify notify)
{
    if (!std::isfinite(start + span))
        return;
    // Steps in and out again must end at the full range, not a rounding error short of it.
    constexpr double nearlyAll = 1 - 1e-12;
    m_viewSpan = LimitSpan(span >= GetFullSpan() * nearlyAll ? GetFullSpan() : span);
    m_viewStart = std::max(m_fullStart, std::min(start, m_fullEnd - m_viewSpan));
    UpdateScrollBar();
    UpdateButtons();
    if (m_boundStart)
    {
        *m_boundStart = m_viewStart;
        *m_boundEnd = GetViewEnd();
    }
    if (notify == ZyNotify::No)
        return;
    PostNotify();
    if (m_linkedControl)
        m_linkedControl->Invalidate();
}

void ZyZoomer::UpdateScrollBar()
{
    const double unitsPerValue = scrollUnits / (GetFullSpan() < 1e-50 ? 1 : GetFullSpan());
    const int page = std::max(1, ZyRoundHalfUp(m_viewSpan * unitsPerValue));
    const int position = ZyRoundHalfUp(std::floor((m_viewStart - m_fullStart) * unitsPerValue));
    m_scrollBar->SetRange(0, scrollUnits, position, page);
    m_scrollBar->SetIncrease(std::max(1, ZyRoundHalfUp(GetLineStep() * unitsPerValue)));
}

void ZyZoomer::UpdateButtons()
{
    if (m_zoomIn)
        m_zoomIn->Enable(m_viewSpan > m_minimalSpan);
    for (ZyButton* button : {m_zoomOut, m_zoomDefault})
        if (button)
            button->Enable(m_viewSpan < GetFullSpan());
}

void ZyZoomer::GetHelpText(ZyHelpDescription& help) const
{
    ZyPanel::GetHelpText(help);
    help.SetControl("Zoomer", "Zoomer provides a simple way to zoom and move in an enlargeable view. ");
    help.AddItems({"<control>Plus (+) button</control> zooms-in.", "<control>Minus (-) button</control> zooms-out.",
                   "<control>Slash (/) button</control> zooms to default ratio, which typically means full zoom-out."});
}

void ZyZoomer::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyZoomerAttributes attributes;
    ZyPanel::LoadFromXml(item);
    Arrange(item.GetAttributeBool(attributes.isVertical, true) ? ZyAxis::Y : ZyAxis::X);
    if (const double span = ZyReadNumber(item, attributes.minimalSpan, m_minimalSpan); std::isfinite(span))
        m_minimalSpan = span;
    SetRange(ZyReadNumber(item, attributes.start, m_fullStart), ZyReadNumber(item, attributes.end, m_fullEnd),
             ZyReadNumber(item, attributes.viewStart, m_viewStart),
             ZyReadNumber(item, attributes.viewSpan, m_viewSpan));
}

void ZyZoomer::LoadState(const ZyXMLItem& state)
{
    ZyPanel::LoadState(state);
    // The full range is the owner's. No button would bring it back from a damaged state.
    SetView(ZyReadNumber(state, "pos", m_viewStart), ZyReadNumber(state, "pagesize", m_viewSpan), ZyNotify::No);
    UpdateScrollBar(); // It loaded a state of its own, which doesn't count even where the zoomer's is damaged.
}

bool ZyZoomer::StoreState(ZyXMLItem& state) const
{
    ZyPanel::StoreState(state);
    state.SetAttributeDouble("mmin", m_fullStart);
    state.SetAttributeDouble("mmax", m_fullEnd);
    state.SetAttributeDouble("pos", m_viewStart);
    state.SetAttributeDouble("pagesize", m_viewSpan);
    return true;
}
