/*
 * Implements the host's side of the VST 3 interfaces in memory. Each object starts with one
 * reference that stands for the host, and release never deletes, so the objects can be members or
 * locals and must outlive the plug-in's use of them. Parameter values travel to the plug-in in
 * queues and its state through the stream, while the handler records the plug-in's calls until
 * someone takes them. The frame gives a view its window and its timers, which run only when the
 * host calls Run. The handler locks its record; for the queues, the stream and the frame the
 * caller must keep threads apart.
 */
#pragma once

#include "host/ZyHostWindow.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <list>
#include <mutex>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

#include <pluginterfaces/base/ibstream.h>
#include <pluginterfaces/gui/iplugview.h>
#include <pluginterfaces/vst/ivstaudioprocessor.h>
#include <pluginterfaces/vst/ivsteditcontroller.h>
#include <pluginterfaces/vst/ivstevents.h>
#include <pluginterfaces/vst/ivsthostapplication.h>
#include <pluginterfaces/vst/ivstparameterchanges.h>

/// What a VST 3 host hands to its plug-ins. All of it belongs to the host, which can see whether a plug-in gave its
/// references back.
template <typename Interface>
class ZyVst3HostObject : public Interface
{
public:
    virtual ~ZyVst3HostObject() = default;

    Steinberg::tresult PLUGIN_API queryInterface(const Steinberg::TUID id, void** object) override
    {
        const bool known = Steinberg::FUnknownPrivate::iidEqual(id, Interface::iid) ||
                           Steinberg::FUnknownPrivate::iidEqual(id, Steinberg::FUnknown::iid);
        *object = known ? static_cast<Interface*>(this) : nullptr;
        // The bool adds 1 or 0, so a successful query counts as a reference, as COM rules demand,
        // and a failed one leaves the count alone.
        m_references += known;
        return known ? Steinberg::kResultOk : Steinberg::kNoInterface;
    }
    Steinberg::uint32 PLUGIN_API addRef() override { return static_cast<Steinberg::uint32>(++m_references); }
    // Reaching zero has no effect, because the owner destroys the object.
    Steinberg::uint32 PLUGIN_API release() override { return static_cast<Steinberg::uint32>(--m_references); }

    // Leaves out the host's own reference: after one successful queryInterface the count is 2 and
    // this gives 1. Anything above 0 once the plug-in is gone was never given back.
    int GetReferencesHeld() const { return m_references - 1; }

private:
    std::atomic<int> m_references = 1;
};

class ZyVst3HostApplication final : public ZyVst3HostObject<Steinberg::Vst::IHostApplication>
{
public:
    // The name is only viewed, not copied, so its characters must outlive this object, as a
    // literal's do.
    explicit ZyVst3HostApplication(std::u16string_view name = u"ZyQuorlith test host") : m_name(name) {}

    Steinberg::tresult PLUGIN_API getName(Steinberg::Vst::String128 name) override
    {
        // copy returns how many characters it wrote, at most 127, so the closing zero lands at
        // index 127 at the latest, the last of a String128.
        name[m_name.copy(name, 127)] = 0;
        return Steinberg::kResultOk;
    }
    Steinberg::tresult PLUGIN_API createInstance(Steinberg::TUID, Steinberg::TUID, void** object) override
    {
        *object = nullptr;
        // A plug-in therefore gets no message or attribute list from this host and must do
        // without.
        return Steinberg::kNotImplemented;
    }

private:
    const std::u16string_view m_name;
};

/// Bytes in memory that come and go in pieces of at most `largestPiece`, as a host's own streams may deliver them.
class ZyVst3HostStream final : public ZyVst3HostObject<Steinberg::IBStream>
{
public:
    explicit ZyVst3HostStream(std::vector<std::uint8_t> content = {}, int largestPiece = 1 << 30)
        : bytes(std::move(content)), m_largestPiece(largestPiece)
    {}

    Steinberg::tresult PLUGIN_API read(void* buffer, Steinberg::int32 count, Steinberg::int32* done) override
    {
        // The subtraction relies on m_position never passing the end. With 10 bytes, position 8
        // and a count of 4, the piece is 2. At the end it is 0 and the result is still kResultOk,
        // so a reader has to look at done.
        const std::size_t piece = Limit(count, bytes.size() - m_position);
        std::copy_n(bytes.begin() + static_cast<std::ptrdiff_t>(m_position), piece, static_cast<std::uint8_t*>(buffer));
        return Advance(piece, done);
    }
    Steinberg::tresult PLUGIN_API write(void* buffer, Steinberg::int32 count, Steinberg::int32* done) override
    {
        // Memory can grow, so the count itself stands for what is available and only
        // m_largestPiece can shorten the piece.
        const std::size_t piece = Limit(count, static_cast<std::size_t>(std::max(count, 0)));
        // Overwrites what is there and grows only past the end: 10 bytes, position 8 and a piece
        // of 4 make 12 bytes. A write in the middle keeps the bytes behind it.
        bytes.resize(std::max(bytes.size(), m_position + piece));
        std::copy_n(static_cast<std::uint8_t*>(buffer), piece, bytes.begin() + static_cast<std::ptrdiff_t>(m_position));
        return Advance(piece, done);
    }
    Steinberg::tresult PLUGIN_API seek(Steinberg::int64 offset, Steinberg::int32 mode, Steinberg::int64* now) override
    {
        // Any mode other than set and current counts from the end.
        const auto base = mode == kIBSeekSet ? 0 : mode == kIBSeekCur ? m_position : bytes.size();
        const auto target = static_cast<Steinberg::int64>(base) + offset;
        // The end itself is allowed, as the place to append. Going beyond is refused, which keeps
        // read's subtraction from wrapping and write from leaving a gap. With 10 bytes, an offset
        // of -4 from the end gives position 6.
        if (target < 0 || target > static_cast<Steinberg::int64>(bytes.size()))
        {
            return Steinberg::kInvalidArgument;
        }
        m_position = static_cast<std::size_t>(target);
        return now ? tell(now) : Steinberg::kResultOk;
    }
    Steinberg::tresult PLUGIN_API tell(Steinberg::int64* position) override
    {
        *position = static_cast<Steinberg::int64>(m_position);
        return Steinberg::kResultOk;
    }

    std::vector<std::uint8_t> bytes;

private:
    std::size_t Limit(Steinberg::int32 count, std::size_t available) const
    {
        // A negative count becomes 0 before the cast, which would otherwise turn it into a huge
        // size.
        return std::min(
            {static_cast<std::size_t>(std::max(count, 0)), available, static_cast<std::size_t>(m_largestPiece)});
    }
    Steinberg::tresult Advance(std::size_t piece, Steinberg::int32* done)
    {
        // A shortened piece is no error: the caller learns its length from done, which may be
        // null, and asks again for the rest.
        m_position += piece;
        if (done)
        {
            *done = static_cast<Steinberg::int32>(piece);
        }
        return Steinberg::kResultOk;
    }

    // Stays between 0 and bytes.size(). Code that shrinks the public bytes must keep to this too.
    std::size_t m_position = 0;
    int m_largestPiece;
};

// The values of one parameter within a block, each with its sample offset. Points stay in the
// order they were added and aren't sorted, so they have to be added by rising offset, as VST 3
// expects them.
class ZyVst3HostValueQueue final : public ZyVst3HostObject<Steinberg::Vst::IParamValueQueue>
{
public:
    explicit ZyVst3HostValueQueue(Steinberg::Vst::ParamID id) : m_id(id) {}

    Steinberg::Vst::ParamID PLUGIN_API getParameterId() override { return m_id; }
    Steinberg::int32 PLUGIN_API getPointCount() override { return static_cast<Steinberg::int32>(m_points.size()); }
    Steinberg::tresult PLUGIN_API getPoint(Steinberg::int32 index, Steinberg::int32& offset,
                                           Steinberg::Vst::ParamValue& value) override
    {
        if (index < 0 || static_cast<std::size_t>(index) >= m_points.size())
        {
            return Steinberg::kInvalidArgument;
        }
        std::tie(offset, value) = m_points[static_cast<std::size_t>(index)];
        return Steinberg::kResultOk;
    }
    Steinberg::tresult PLUGIN_API addPoint(Steinberg::int32 offset, Steinberg::Vst::ParamValue value,
                                           Steinberg::int32& index) override
    {
        // The count before the new point is added is that point's index.
        index = getPointCount();
        m_points.emplace_back(offset, value);
        return Steinberg::kResultOk;
    }

private:
    Steinberg::Vst::ParamID m_id;
    std::vector<std::pair<Steinberg::int32, Steinberg::Vst::ParamValue>> m_points;
};

class ZyVst3HostParameterChanges final : public ZyVst3HostObject<Steinberg::Vst::IParameterChanges>
{
public:
    // Keeps one queue for each ID: setting a parameter twice before a block gives one queue with
    // two points, not two queues. The local index only satisfies the interface; it receives the
    // queue's index and then the point's, and nobody reads it.
    void Add(Steinberg::Vst::ParamID id, double value, int offset = 0)
    {
        Steinberg::int32 index;
        const auto queue =
            std::find_if(m_queues.begin(), m_queues.end(), [&](auto& each) { return each.getParameterId() == id; });
        (queue == m_queues.end() ? addParameterData(id, index) : &*queue)->addPoint(offset, value, index);
    }
    // Destroys the queues, so pointers from getParameterData end here.
    void Clear() { m_queues.clear(); }
    // Exchanges the lists without copying or allocating, which suits a caller on the audio thread.
    // The reference counts stay with their objects.
    void Swap(ZyVst3HostParameterChanges& other) { m_queues.swap(other.m_queues); }

    Steinberg::int32 PLUGIN_API getParameterCount() override { return static_cast<Steinberg::int32>(m_queues.size()); }
    Steinberg::Vst::IParamValueQueue* PLUGIN_API getParameterData(Steinberg::int32 index) override
    {
        // A list has no random access, so this walks to the index.
        return index >= 0 && static_cast<std::size_t>(index) < m_queues.size() ? &*std::next(m_queues.begin(), index)
                                                                               : nullptr;
    }
    Steinberg::Vst::IParamValueQueue* PLUGIN_API addParameterData(const Steinberg::Vst::ParamID& id,
                                                                  Steinberg::int32& index) override
    {
        index = getParameterCount();
        return &m_queues.emplace_back(id);
    }

private:
    // A list, because a queue holds an atomic count and can be neither copied nor moved, as a
    // growing vector would need. Pointers handed out also stay valid while queues are added.
    std::list<ZyVst3HostValueQueue> m_queues;
};

// The events of a block, in the order they were added. The host can fill and read the public
// vector directly, and the plug-in gets copies through the interface.
class ZyVst3HostEvents final : public ZyVst3HostObject<Steinberg::Vst::IEventList>
{
public:
    Steinberg::int32 PLUGIN_API getEventCount() override { return static_cast<Steinberg::int32>(events.size()); }
    Steinberg::tresult PLUGIN_API getEvent(Steinberg::int32 index, Steinberg::Vst::Event& event) override
    {
        if (index < 0 || static_cast<std::size_t>(index) >= events.size())
        {
            return Steinberg::kInvalidArgument;
        }
        event = events[static_cast<std::size_t>(index)];
        return Steinberg::kResultOk;
    }
    Steinberg::tresult PLUGIN_API addEvent(Steinberg::Vst::Event& event) override
    {
        events.push_back(event);
        return Steinberg::kResultOk;
    }

    std::vector<Steinberg::Vst::Event> events;
};

/// Takes the plug-in's own changes, and keeps them for whoever wants to know.
class ZyVst3HostHandler final : public ZyVst3HostObject<Steinberg::Vst::IComponentHandler>
{
public:
    enum class Call
    {
        Begin,
        Perform,
        End,
        Restart,
    };
    struct Record
    {
        Call call;
        Steinberg::Vst::ParamID id; ///< For Restart its flags.
        double value;
        bool operator==(const Record&) const = default;
    };

    std::vector<Record> TakeCalls()
    {
        // The record is emptied under the same lock that Keep takes, so each call is handed out
        // once and one that arrives meanwhile waits for the next time.
        const std::lock_guard guard(m_lock);
        return std::exchange(m_calls, {});
    }

    // Reads and clears in one step, so a setDirty from another thread isn't lost in between.
    bool TakeDirty() { return m_project.isDirty.exchange(false); }
    // Runs on whichever thread the plug-in calls from, after the call was recorded. No lock guards
    // the function itself, so set it before the plug-in can call.
    std::function<void()> onCall; ///< What the host asks back before it returns.
    bool knowsOnlyEdits = false;  ///< As Qtractor: nobody can tell it that anything else has changed.

    Steinberg::tresult PLUGIN_API queryInterface(const Steinberg::TUID id, void** object) override
    {
        const Steinberg::tresult own = ZyVst3HostObject::queryInterface(id, object);
        // IComponentHandler2 is answered by m_project, a separate object with its own count, so
        // GetReferencesHeld of the handler doesn't include references to it. With knowsOnlyEdits
        // the query fails and the object stays null.
        return own == Steinberg::kResultOk || knowsOnlyEdits ? own : m_project.queryInterface(id, object);
    }
    Steinberg::tresult PLUGIN_API beginEdit(Steinberg::Vst::ParamID id) override { return Keep({Call::Begin, id, 0}); }
    Steinberg::tresult PLUGIN_API performEdit(Steinberg::Vst::ParamID id, double value) override
    {
        return Keep({Call::Perform, id, value});
    }
    Steinberg::tresult PLUGIN_API endEdit(Steinberg::Vst::ParamID id) override { return Keep({Call::End, id, 0}); }
    Steinberg::tresult PLUGIN_API restartComponent(Steinberg::int32 flags) override
    {
        return Keep({Call::Restart, static_cast<Steinberg::Vst::ParamID>(flags), 0});
    }

private:
    struct Project final : ZyVst3HostObject<Steinberg::Vst::IComponentHandler2>
    {
        Steinberg::tresult PLUGIN_API setDirty(Steinberg::TBool state) override
        {
            // A plug-in can also withdraw the mark by passing false before the host has taken it.
            isDirty = state;
            return Steinberg::kResultOk;
        }
        Steinberg::tresult PLUGIN_API requestOpenEditor(Steinberg::FIDString) override
        {
            return Steinberg::kResultFalse;
        }
        // Groups are declined, but the edits inside them are still recorded one by one.
        Steinberg::tresult PLUGIN_API startGroupEdit() override { return Steinberg::kResultFalse; }
        Steinberg::tresult PLUGIN_API finishGroupEdit() override { return Steinberg::kResultFalse; }

        std::atomic<bool> isDirty = false;
    };

    Steinberg::tresult Keep(Record record)
    {
        {
            // The lock ends before onCall, since the callback may call TakeCalls, and locking a
            // std::mutex twice on one thread would hang.
            const std::lock_guard guard(m_lock);
            m_calls.push_back(record);
        }
        if (onCall)
            onCall();
        return Steinberg::kResultOk;
    }

    std::mutex m_lock;
    std::vector<Record> m_calls;
    Project m_project;
};

/// The frame of an editor's view, with the host's run loop. One thread calls it.
class ZyVst3HostFrame final : public Steinberg::IPlugFrame, public Steinberg::Linux::IRunLoop
{
public:
    using tresult = Steinberg::tresult;

    virtual ~ZyVst3HostFrame() = default;

    /// The window takes the sizes that the editor wants, or none while it is null.
    void SetWindow(ZyHostWindow* window) { m_window = window; }
    /// Keeps the user from making the window smaller than the view can be.
    void LimitWindow(Steinberg::IPlugView& view)
    {
        // Asks the view to correct a size of 1 by 1, which a view with a lower limit raises to
        // that limit. If it refuses, the window keeps the minimum it had. m_window must be set.
        if (Steinberg::ViewRect least(0, 0, 1, 1); view.checkSizeConstraint(&least) == Steinberg::kResultOk)
            m_window->SetMinimalSize({least.getWidth(), least.getHeight()});
    }

    /// Calls the timers that are due.
    void Run()
    {
        const auto now = std::chrono::steady_clock::now();
        // Works on a copy, because onTimer may register or unregister timers and so invalidate an
        // iteration over m_timers. A timer added during a round waits for the next one.
        const std::vector<Timer> timers = m_timers;
        for (const Timer& timer : timers)
        {
            // Looks the handler up again, since an earlier onTimer in this round may have
            // unregistered it and its object may be gone.
            const auto present = std::ranges::find(m_timers, timer.handler, &Timer::handler);
            if (present == m_timers.end() || present->due > now)
                continue;
            // Must come before onTimer, which may change m_timers and leave present dangling.
            // Counting from now drops missed ticks: a 40 ms timer reached 100 ms late runs once
            // and is next due 40 ms after this round.
            present->due = now + present->interval;
            timer.handler->onTimer();
        }
    }

    tresult PLUGIN_API queryInterface(const Steinberg::TUID id, void** object) override
    {
        // Both bases bring an FUnknown of their own, so the cast has to name one; using IPlugFrame
        // each time gives the object one identity. The macro adds a reference and returns when the
        // ID matches.
        QUERY_INTERFACE(id, object, Steinberg::FUnknown::iid, Steinberg::IPlugFrame)
        QUERY_INTERFACE(id, object, Steinberg::IPlugFrame::iid, Steinberg::IPlugFrame)
        QUERY_INTERFACE(id, object, Steinberg::Linux::IRunLoop::iid, Steinberg::Linux::IRunLoop)
        *object = nullptr;
        return Steinberg::kNoInterface;
    }
    Steinberg::uint32 PLUGIN_API addRef() override { return static_cast<Steinberg::uint32>(++m_references); }
    Steinberg::uint32 PLUGIN_API release() override { return static_cast<Steinberg::uint32>(--m_references); }
    int GetReferencesHeld() const { return m_references - 1; }

    tresult PLUGIN_API resizeView(Steinberg::IPlugView* view, Steinberg::ViewRect* size) override
    {
        if (!m_window)
            return Steinberg::kResultFalse;
        // The window learns the view's smallest size before it takes the new one. The view is told
        // last, and its answer is the result.
        LimitWindow(*view);
        m_window->SetSize({size->getWidth(), size->getHeight()});
        return view->onSize(size);
    }

    tresult PLUGIN_API registerTimer(Steinberg::Linux::ITimerHandler* handler,
                                     Steinberg::Linux::TimerInterval milliseconds) override
    {
        // The empty due time lies in the past, so the first Run calls the timer without waiting
        // for an interval. No reference to the handler is taken, so the plug-in must unregister it
        // before destroying it.
        m_timers.push_back({handler, std::chrono::milliseconds(milliseconds), {}});
        return Steinberg::kResultOk;
    }
    tresult PLUGIN_API unregisterTimer(Steinberg::Linux::ITimerHandler* handler) override
    {
        // Removes every entry of this handler. An unknown handler changes nothing and still gives
        // kResultOk.
        std::erase_if(m_timers, [handler](const Timer& timer) { return timer.handler == handler; });
        return Steinberg::kResultOk;
    }
    tresult PLUGIN_API registerEventHandler(Steinberg::Linux::IEventHandler*, Steinberg::Linux::FileDescriptor) override
    {
        // File descriptors aren't watched here, so a view has to do its periodic work from timers.
        return Steinberg::kNotImplemented;
    }
    tresult PLUGIN_API unregisterEventHandler(Steinberg::Linux::IEventHandler*) override
    {
        return Steinberg::kNotImplemented;
    }

private:
    struct Timer
    {
        Steinberg::Linux::ITimerHandler* handler;
        std::chrono::milliseconds interval;
        std::chrono::steady_clock::time_point due;
    };

    ZyHostWindow* m_window = nullptr;
    std::vector<Timer> m_timers;
    // Needs no atomic, as one thread makes the calls.
    int m_references = 1;
};
