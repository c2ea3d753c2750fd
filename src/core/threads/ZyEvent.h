#pragma once

#include "core/threads/ZyEventProcessor.h"
#include "core/threads/ZyEventTarget.h"

#include <functional>
#include <memory>

/// What every event tells its handlers. Events with more to say derive their own record from it.
struct ZyEventParams
{
    ZyObject* sender = nullptr;
    ZyEventProcessor* processor = nullptr; ///< Set by Post: the queue through which it came.
};

/// The part of an event that doesn't depend on its parameters.
class ZyEventBase : public ZyEventTarget
{
public:
    ~ZyEventBase() override;

    void Disconnect(const ZyEventTarget& target);
    bool HasHandlers() const;

    /// Forgets what was posted and has not been fired yet.
    void CancelPosted();

protected:
    void ConnectHandler(ZyEventTarget& target, Handler handler);
    void FireHandlers(const void* params) const;
    bool PostHandlers(std::shared_ptr<const void> params) const;

private:
    friend ZyEventTarget;
    class Handlers;
    /// Handlers may hold the last reference to anything, so they go only after the global lock is free.
    using Removed = std::vector<std::shared_ptr<const Handler>>;

    void Remove(const ZyEventTarget& target, Removed& removed);

    std::shared_ptr<Handlers> m_handlers; ///< Null before the first connection; guarded by the global lock.
};

/// Calls connected functions when something has happened: at once with Fire, or later on the GUI thread with Post.
///
/// Any thread may connect, disconnect and post. Handlers run without a lock in the order of their connection, and may
/// connect, disconnect and destroy anything, even this event: one that is disconnected before its turn isn't called.
/// What is connected twice is called twice.
template <typename Params>
class ZyEvent final : public ZyEventBase
{
public:
    template <typename Target>
    void Connect(Target& target, void (Target::*method)(const Params&))
    {
        Connect(target, [&target, method](const Params& params) { (target.*method)(params); });
    }

    /// The function is not called after the target's end, so it may use the target.
    void Connect(ZyEventTarget& target, std::function<void(const Params&)> function)
    {
        ConnectHandler(target, [function = std::move(function)](const void* params) {
            function(*static_cast<const Params*>(params));
        });
    }

    // The same for handlers that don't read the parameters.

    template <typename Target>
    void Connect(Target& target, void (Target::*method)())
    {
        Connect(target, [&target, method] { (target.*method)(); });
    }

    void Connect(ZyEventTarget& target, std::function<void()> function)
    {
        ConnectHandler(target, [function = std::move(function)](const void*) { function(); });
    }

    /// Also reaches what is connected meanwhile, unless that only replaces another handler.
    void Fire(Params params) const
    {
        params.processor = nullptr;
        FireHandlers(&params);
    }

    /// Everything posted, to whatever event, is fired in the order of posting, to those who are connected by then.
    /// False, and nothing happens, when nobody is connected or the GUI thread is ending.
    bool Post(Params params) const
    {
        params.processor = &ZyEventProcessor::Get();
        return PostHandlers(std::make_shared<const Params>(std::move(params)));
    }

    /// Passes on what another event told: posted if that was posted, at once otherwise.
    void Forward(const Params& params) const { params.processor ? void(Post(params)) : Fire(params); }
};
