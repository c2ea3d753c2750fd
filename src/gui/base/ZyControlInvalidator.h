#pragma once

#include <atomic>

class ZyControl;

/// Lets other threads, the audio threads included, have a control redrawn: within 50 ms, and once however often they
/// ask.
///
/// Belongs to the GUI thread but for InvalidateAll. It must end before its control.
class ZyControlInvalidator
{
public:
    explicit ZyControlInvalidator(ZyControl& control);
    ~ZyControlInvalidator();
    ZyControlInvalidator(const ZyControlInvalidator&) = delete;
    ZyControlInvalidator& operator=(const ZyControlInvalidator&) = delete;

    /// Any thread. Costs one store.
    void InvalidateAll() noexcept { m_isMarked.store(true, std::memory_order_release); }

    ZyControl& GetControl() const { return m_control; }
    bool TakeMark() noexcept { return m_isMarked.exchange(false, std::memory_order_acquire); }

private:
    ZyControl& m_control;
    std::atomic<bool> m_isMarked = false;
};
