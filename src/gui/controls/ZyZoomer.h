#pragma once

#include "gui/controls/ZyNotify.h"
#include "gui/controls/ZyPanel.h"

class ZyButton;
class ZyScrollBar;

/// Chooses the part of a range that a view shows: a scroll bar moves it, and buttons zoom in, out and back to all.
///
/// The part always lies inside the range, and is never shorter than the minimal span. Each change by the user posts
/// OnNotify.
class ZyZoomer final : public ZyPanel
{
public:
    /// They add up.
    enum Buttons : std::uint8_t
    {
        NoButtons = 0,
        ZoomInButton = 1,
        ZoomOutButton = 2,
        ZoomDefaultButton = 4,
        AllButtons = 7
    };

    explicit ZyZoomer(ZyString name = {}, ZyAxis along = ZyAxis::Y, double fullStart = 0, double fullEnd = 1,
                      std::uint8_t buttons = AllButtons, double minimalSpan = 0.1);

    double GetFullEnd() const { return m_fullEnd; }
    double GetViewStart() const { return m_viewStart; }
    double GetViewSpan() const { return m_viewSpan; }
    double GetViewEnd() const { return m_viewStart + m_viewSpan; }
    ZyScrollBar& GetScrollBar() const { return *m_scrollBar; }

    /// Keeps two variables of the owner's at the ends of the part. They must outlive the zoomer.
    void BindView(double& start, double& end);
    /// Repainted with every change that notifies.
    void SetLinkedControl(ZyControl* control) { m_linkedControl = control; }

    // Numbers that are not finite change nothing.

    void SetRange(double fullStart, double fullEnd, double viewStart, double viewSpan, ZyNotify notify = ZyNotify::No);
    void SetStart(double start, ZyNotify notify = ZyNotify::No);
    void SetSpan(double span, ZyNotify notify = ZyNotify::No);
    /// Shows a share of the full range around the present centre.
    void SetZoomFactor(double share, ZyNotify notify = ZyNotify::Yes);
    void ZoomIn(ZyNotify notify = ZyNotify::Yes) { ZoomInAt(GetCentre(), notify); }
    void ZoomOut(ZyNotify notify = ZyNotify::Yes) { ZoomOutAt(GetCentre(), notify); }
    /// The point of the range keeps its place in the view.
    void ZoomInAt(double point, ZyNotify notify = ZyNotify::Yes);
    void ZoomOutAt(double point, ZyNotify notify = ZyNotify::Yes);
    void ZoomDefault(ZyNotify notify = ZyNotify::Yes) { SetView(m_fullStart, GetFullSpan(), notify); }
    void ScrollLineBack(ZyNotify notify = ZyNotify::Yes) { SetStart(m_viewStart - GetLineStep(), notify); }
    void ScrollLineForward(ZyNotify notify = ZyNotify::Yes) { SetStart(m_viewStart + GetLineStep(), notify); }

    void GetHelpText(ZyHelpDescription& help) const override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

private:
    ZyButton& AddButton(const char* name, ZyStdIcon icon, void (ZyZoomer::*zoom)(ZyNotify));
    void Arrange(ZyAxis along);
    double GetFullSpan() const { return m_fullEnd - m_fullStart; }
    double GetCentre() const { return m_viewStart + m_viewSpan / 2; }
    double GetLineStep() const;
    double LimitSpan(double span) const { return std::max(m_minimalSpan, std::min(span, GetFullSpan())); }
    void ZoomAt(double point, double factor, ZyNotify notify);
    void SetView(double start, double span, ZyNotify notify);
    void OnScroll();
    void UpdateScrollBar();
    void UpdateButtons();

    double m_fullStart, m_fullEnd, m_minimalSpan, m_viewStart = 0, m_viewSpan = 1;
    double *m_boundStart = nullptr, *m_boundEnd = nullptr;
    ZyWeakPointer<ZyControl> m_linkedControl;
    ZyScrollBar* m_scrollBar;
    ZyButton *m_zoomIn = nullptr, *m_zoomOut = nullptr, *m_zoomDefault = nullptr;
};
