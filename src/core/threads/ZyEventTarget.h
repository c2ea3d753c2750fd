#pragma once

#include "core/ZyObject.h"

#include <functional>
#include <vector>

class ZyEventBase;

/// An object whose functions events call. Its end disconnects it from all of them.
///
/// Let it end on the thread that fires those events (mostly the GUI thread), or a call may still be running.
class ZyEventTarget : public ZyObject
{
public:
    ~ZyEventTarget() override;

protected:
    using Handler = std::function<void(const void* params)>;

    /// What an event calls in place of a handler that is connected with this target: for a target that has something to
    /// do around each call.
    virtual Handler WrapHandler(Handler handler) { return handler; }

private:
    friend ZyEventBase;
    std::vector<ZyEventBase*> m_events; ///< Each once, guarded by the global lock.
};
