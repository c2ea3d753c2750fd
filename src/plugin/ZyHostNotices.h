#pragma once

#include "core/ZyVector2D.h"

#include <map>
#include <mutex>
#include <optional>
#include <utility>

/// What a plug-in still has to tell its host, kept until the host's own thread comes by.
///
/// Any thread but the audio thread may add; a second edit of a parameter replaces the first that still waits. Take one
/// notice, tell the host, take the next: then a host that calls back in between does no harm.
class ZyHostNotices
{
public:
    void AddEdit(int parameter, double value)
    {
        const std::lock_guard guard(m_lock);
        m_edits.insert_or_assign(parameter, value);
    }
    /// The host has set all parameters anew.
    void DropEdits()
    {
        const std::lock_guard guard(m_lock);
        m_edits.clear();
    }
    void AddLatencyChange()
    {
        const std::lock_guard guard(m_lock);
        m_latencyChange = true;
    }
    /// A newer size replaces one that still waits.
    void SetEditorSize(ZySize size)
    {
        const std::lock_guard guard(m_lock);
        m_editorSize = size;
    }

    std::optional<std::pair<int, double>> TakeEdit()
    {
        const std::lock_guard guard(m_lock);
        if (m_edits.empty())
        {
            return {};
        }
        const std::pair<int, double> edit = *m_edits.begin();
        m_edits.erase(m_edits.begin());
        return edit;
    }
    bool TakeLatencyChange()
    {
        const std::lock_guard guard(m_lock);
        return std::exchange(m_latencyChange, false);
    }
    std::optional<ZySize> TakeEditorSize()
    {
        const std::lock_guard guard(m_lock);
        return std::exchange(m_editorSize, std::nullopt);
    }

private:
    std::mutex m_lock;
    std::map<int, double> m_edits;
    bool m_latencyChange = false;
    std::optional<ZySize> m_editorSize;
};
