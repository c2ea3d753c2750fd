#include "plugin/ZyHostNotices.h"

void ZyHostNotices::AddEdit(int parameter, double value)
{
    const std::lock_guard guard(m_lock);
    m_edits[parameter] = value;
}

void ZyHostNotices::SetHeld(int parameter, bool isHeld)
{
    const std::lock_guard guard(m_lock);
    if (isHeld)
        m_held.insert(parameter);
    else
        m_held.erase(parameter);
    m_edits.try_emplace(parameter);
}

void ZyHostNotices::DropEdits()
{
    const std::lock_guard guard(m_lock);
    for (auto& [parameter, value] : m_edits)
        value.reset();
}

std::optional<ZyHostNotices::Edit> ZyHostNotices::TakeEdit(const Renewal& renew)
{
    const std::lock_guard guard(m_lock);
    while (!m_edits.empty())
    {
        auto [parameter, value] = *m_edits.begin();
        m_edits.erase(m_edits.begin());
        if (value && renew)
            value = renew(parameter, *value);
        const bool wasBegun = m_begun.erase(parameter) > 0;
        const bool isHeld = m_held.contains(parameter);
        if (isHeld)
            m_begun.insert(parameter);
        if (value && m_stateChange == StateChange::Untold)
            m_stateChange = StateChange::ToldByEdit;
        if (value || wasBegun != isHeld)
            return Edit{.parameter = parameter, .begins = !wasBegun, .value = value, .ends = !isHeld};
    }
    return {};
}
