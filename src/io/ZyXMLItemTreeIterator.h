#pragma once

#include "io/ZyXMLItem.h"

/// Visits everything below an item: each one before its sub-items, these in document order.
///
/// Nothing else may remove visited items during the walk.
class ZyXMLItemTreeIterator
{
public:
    explicit ZyXMLItemTreeIterator(ZyXMLItem& root) : m_path{{&root, 0}} {}

    ZyXMLItem* Next(); ///< Null at the end.
    /// Removes the item that Next returned, with its sub-items; the walk goes on behind it.
    void RemoveCurrent();

private:
    struct Level
    {
        ZyXMLItem* item;
        std::size_t next; ///< The sub-item to visit next.
    };

    std::vector<Level> m_path;
    ZyXMLItem* m_current = nullptr;
};
