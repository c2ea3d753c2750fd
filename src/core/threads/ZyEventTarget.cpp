#include "core/threads/ZyEventTarget.h"

#include "core/threads/ZyEvent.h"
#include "core/threads/ZyGlobalLock.h"

ZyEventTarget::~ZyEventTarget()
{
    ZyEventBase::Removed removed;
    const ZyGlobalLock lock;
    while (!m_events.empty())
        m_events.back()->Remove(*this, removed);
}
