#pragma once

#include <atomic>
#include <functional>

/// Where a value or a control keeps its variable: in itself, or at its owner's.
template <typename T>
class ZyValueRef
{
public:
    /// A variable of its own, which copies do not share.
    ZyValueRef(T value = {}) : m_value(value) {}

    /// The owner's variable, which must outlive the reference. It may have another type, such as an enumeration.
    template <typename Variable>
    ZyValueRef(Variable* variable)
        : ZyValueRef([variable] { return static_cast<T>(*variable); },
                     [variable](T value) { *variable = static_cast<Variable>(value); })
    {}

    template <typename Variable>
    ZyValueRef(std::atomic<Variable>* variable)
        : ZyValueRef([variable] { return static_cast<T>(variable->load()); },
                     [variable](T value) { *variable = static_cast<Variable>(value); })
    {}

    /// What is no plain variable, such as one whose owner wants to know of changes.
    ZyValueRef(std::function<T()> get, std::function<void(T)> set) : m_get(std::move(get)), m_set(std::move(set)) {}

    T Get() const { return m_get ? m_get() : m_value; }

    /// Writes a new value only; returns whether it was one.
    bool Set(T value)
    {
        if (Get() == value)
            return false;
        m_set ? m_set(value) : void(m_value = value);
        return true;
    }

private:
    T m_value{};
    std::function<T()> m_get;
    std::function<void(T)> m_set;
};
