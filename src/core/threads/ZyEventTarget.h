#pragma once

#include "core/ZyObject.h"

#include <vector>

class ZyEventBase;

/// An object whose functions events call. Its end disconnects it from all of them.
///
/// Let it end on the thread that fires those events (mostly the GUI thread), or a call may still be running.
class ZyEventTarget : public ZyObject
{
public:
    ~ZyEventTarget() override;

private:
    friend ZyEventBase;
    std::vector<ZyEventBase*> m_events; ///< Each once, guarded by the global lock.
};
