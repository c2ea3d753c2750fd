#pragma once

#include <utility>

/// A member by which editors tell that a value is another one as a whole, such as after settings were loaded: it counts
/// how often the value was assigned, but not what was edited in place. It never makes two values differ.
class ZyAssignmentCount
{
public:
    ZyAssignmentCount() = default;
    ZyAssignmentCount(const ZyAssignmentCount&) noexcept {}
    ZyAssignmentCount& operator=(const ZyAssignmentCount&) noexcept
    {
        ++m_count;
        return *this;
    }

    /// Whether it has been assigned since the last call with the same number, which is the caller's to keep.
    bool IsNewTo(int& seen) const { return std::exchange(seen, m_count) != m_count; }

    friend bool operator==(const ZyAssignmentCount&, const ZyAssignmentCount&) { return true; }

private:
    int m_count = 0;
};
