#pragma once

#include "gui/base/ZyControl.h"
#include "gui/controls/ZyNotify.h"
#include "gui/controls/ZyRepeatDelay.h"

/// Moves a page over a range of whole units. Each change by the user posts OnNotify.
///
/// A held arrow, or the track, goes on moving it until the thumb has reached the mouse. The range includes its maximum.
/// The bar disables itself while the page covers all of it. The keyboard passes it by: its owner hands it the keys and
/// the wheel that it should follow.
class ZyScrollBar final : public ZyControl
{
public:
    /// Begins with the range 0 to 100 and a page of 10.
    explicit ZyScrollBar(ZyString name = {}, ZyAxis along = ZyAxis::Y);

    ZyAxis GetOrientation() const { return GetControlType() == ZyControlType::HScrollBar ? ZyAxis::X : ZyAxis::Y; }
    void SetOrientation(ZyAxis along); ///< A bar that is turned gets the default size of its new kind.

    /// Page and position are fitted into the range.
    void SetRange(int minimum, int maximum, int position, int pageSize, ZyNotify notify = ZyNotify::No);
    void Reset(ZyNotify notify = ZyNotify::No); ///< Nothing to scroll.
    int GetMinimum() const { return m_minimum; }
    int GetMaximum() const { return m_maximum; }
    int GetPageSize() const { return m_pageSize; }
    /// What an arrow, an arrow key or a notch of the wheel moves.
    void SetIncrease(int units) { m_increase = units; }

    /// The first unit of the page.
    int GetScrollPosition() const { return m_position; }
    void SetScrollPosition(std::int64_t position, ZyNotify notify = ZyNotify::No);
    void LineBack(ZyNotify notify = ZyNotify::Yes) { MoveBy(-std::int64_t{m_increase}, notify); }
    void LineForward(ZyNotify notify = ZyNotify::Yes) { MoveBy(m_increase, notify); }
    void PageUp(ZyNotify notify = ZyNotify::Yes) { MoveBy(-std::int64_t{m_pageSize}, notify); }
    void PageDown(ZyNotify notify = ZyNotify::Yes) { MoveBy(m_pageSize, notify); }
    void ToStart(ZyNotify notify = ZyNotify::Yes) { SetScrollPosition(m_minimum, notify); }
    void ToEnd(ZyNotify notify = ZyNotify::Yes) { SetScrollPosition(m_maximum, notify); }
    void TurnWheel(int delta);        ///< 120 for each notch away from the user.
    bool PressKey(std::uint32_t key); ///< False for a key that doesn't scroll.

    ZyThumb GetThumb() const override; ///< Empty while there is nothing to scroll.
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override;
    void OnTimer() override;
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override { return PressKey(event.key); }
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    enum class Part
    {
        BackArrow,
        TrackBefore,
        Thumb,
        TrackBehind,
        ForwardArrow
    };

    /// Where the mouse and the page were when the thumb was taken.
    struct Grab
    {
        int pixel;
        int position;
    };

    void SetTypeAndRatios(ZyAxis along);
    void MoveBy(std::int64_t units, ZyNotify notify) { SetScrollPosition(m_position + units, notify); }
    void FitRange(int minimum, int maximum, int position, int pageSize);
    int LimitPosition(std::int64_t position) const;
    std::int64_t GetUnitCount() const { return std::int64_t{m_maximum} - m_minimum + 1; }
    int GetTrackLength() const;
    Part FindPart(ZyPoint point) const;
    void MoveTowards(Part part);

    int m_minimum = 0, m_maximum = 100, m_position = 0, m_pageSize = 10, m_increase = 1;
    bool m_hasThumb = true;
    std::optional<Grab> m_grab;
    Part m_pressedPart = Part::Thumb;
    ZyPoint m_mouse{0, 0}; ///< While it is pressed.
    ZyRepeatDelay m_delay;
};
