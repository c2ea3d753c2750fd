#include "io/ZyXMLItemTreeIterator.h"

#include "core/ZyException.h"

#include <utility>

ZyXMLItem* ZyXMLItemTreeIterator::Next()
{
    while (!m_path.empty() && m_path.back().next >= m_path.back().item->GetSubItems().size())
        m_path.pop_back();
    if (m_path.empty())
        return m_current = nullptr;
    Level& level = m_path.back();
    m_current = level.item->GetSubItems()[level.next++].get();
    m_path.push_back({m_current, 0});
    return m_current;
}

void ZyXMLItemTreeIterator::RemoveCurrent()
{
    if (!m_current)
        throw ZyException("XML item iterator has not been initialized.");
    m_path.pop_back();
    --m_path.back().next;
    m_path.back().item->RemoveSubItem(*std::exchange(m_current, nullptr));
}
