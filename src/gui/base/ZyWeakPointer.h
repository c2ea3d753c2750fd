#pragma once

#include <cstddef>
#include <memory>

class ZyControl;

/// What is known of a control even after its end.
struct ZyControlLife
{
    ZyControl* control = nullptr; ///< Null once it has died.
    bool isDeleted = false;       ///< It may live on until the calls that use it have returned.
};

/// Points at a control that somebody else owns, and at nothing from the moment that the control is deleted.
///
/// Belongs to the GUI thread.
template <typename T>
class ZyWeakPointer
{
public:
    ZyWeakPointer() = default;
    ZyWeakPointer(std::nullptr_t) {}
    ZyWeakPointer(T* control) : m_control(control), m_life(control ? control->GetLife() : nullptr) {}

    T* Get() const { return m_life && !m_life->isDeleted ? m_control : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    bool operator==(const T* control) const { return Get() == control; }

private:
    T* m_control = nullptr;
    std::shared_ptr<const ZyControlLife> m_life;
};
