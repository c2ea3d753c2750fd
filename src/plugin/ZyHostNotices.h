#pragma once

#include "plugin/ZyHostSize.h"

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <utility>

/// What a plug-in still has to tell its host, kept until the host's own thread comes by. Only a new latency may go by a
/// worker before that.
///
/// Any thread but the audio thread may add; a second edit of a parameter replaces the first that still waits.
class ZyHostNotices
{
public:
    /// What to tell the host of one parameter, in this order.
    struct Edit
    {
        int parameter;
        bool begins; ///< A gesture.
        std::optional<double> value;
        bool ends;
    };
    /// What the host knows of a change of the state.
    enum class StateChange
    {
        None,
        Untold,
        ToldByEdit, ///< It has heard a parameter's value since, which is all that Qtractor believes.
    };

    void AddEdit(int parameter, double value);
    /// While the user holds a parameter, its edits are one gesture. Otherwise each is one of its own.
    void SetHeld(int parameter, bool isHeld);
    /// Whether the host has yet to hear a value of the parameter.
    bool HasEdit(int parameter) const
    {
        const std::lock_guard guard(m_lock);
        const auto edit = m_edits.find(parameter);
        return edit != m_edits.end() && edit->second;
    }
    /// The host has set all parameters anew. It still hears the end of each gesture that it heard begin.
    void DropEdits();
    void AddLatencyChange()
    {
        const std::lock_guard guard(m_lock);
        m_latencyChange = true;
    }
    void AddStateChange()
    {
        const std::lock_guard guard(m_lock);
        m_stateChange = StateChange::Untold;
    }
    /// A newer size replaces one that still waits.
    void SetEditorSize(ZyHostSize size)
    {
        const std::lock_guard guard(m_lock);
        m_editorSize = size;
    }

    /// Lives during a call of the host's own thread after which it learns a new latency in any case.
    class HostCall
    {
    public:
        explicit HostCall(const ZyHostNotices& notices) : m_before(std::exchange(called, &notices)) {}
        ~HostCall() { called = m_before; }
        HostCall(const HostCall&) = delete;
        HostCall& operator=(const HostCall&) = delete;

    private:
        const ZyHostNotices* const m_before;
    };
    /// Whether this thread is in such a call.
    bool IsInHostCall() const { return called == this; }

    /// Calls `tellNext`, which takes one notice and tells the host of it, until it answers that there was none. What
    /// the host asks back in the meantime starts no delivery inside this one, nor does another thread beside it: then
    /// this one looks again, since it may just have found nothing.
    template <typename TellNext>
    void Deliver(TellNext&& tellNext)
    {
        m_isWanted = true;
        while (m_isWanted && !m_isDelivering.exchange(true))
        {
            const struct End
            {
                ~End() { isDelivering = false; }
                std::atomic<bool>& isDelivering;
            } end{m_isDelivering};
            m_isWanted = false;
            while (tellNext())
                ;
        }
    }

    /// Right before the host hears a parameter's value, `renew` may give a newer one, or none if there is nothing to
    /// say.
    using Renewal = std::function<std::optional<double>(int parameter, double value)>;
    std::optional<Edit> TakeEdit(const Renewal& renew = {});
    bool TakeLatencyChange()
    {
        const std::lock_guard guard(m_lock);
        return std::exchange(m_latencyChange, false);
    }
    /// None while edits wait: Qtractor reads all values when it hears of the change, and would take the new ones for
    /// those that its undo has to bring back.
    StateChange TakeStateChange()
    {
        const std::lock_guard guard(m_lock);
        return m_edits.empty() ? std::exchange(m_stateChange, StateChange::None) : StateChange::None;
    }
    std::optional<ZyHostSize> TakeEditorSize()
    {
        const std::lock_guard guard(m_lock);
        return std::exchange(m_editorSize, std::nullopt);
    }

private:
    static inline constinit thread_local const ZyHostNotices* called = nullptr; ///< By a HostCall.

    std::atomic<bool> m_isDelivering = false;
    std::atomic<bool> m_isWanted = false; ///< Since the last delivery began.
    mutable std::mutex m_lock;
    std::map<int, std::optional<double>> m_edits; ///< The parameters with news, and their new values.
    std::set<int> m_held;
    std::set<int> m_begun; ///< Held, as far as the host knows.
    bool m_latencyChange = false;
    StateChange m_stateChange = StateChange::None;
    std::optional<ZyHostSize> m_editorSize;
};
