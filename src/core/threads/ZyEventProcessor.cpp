#include "core/threads/ZyEventProcessor.h"

#include "core/threads/ZyGlobalLock.h"
#include "platform/ZyGuiThread.h"

namespace
{
ZyEventProcessor onlyProcessor;
} // namespace

ZyEventProcessor& ZyEventProcessor::Get() noexcept { return onlyProcessor; }

// Each firing has its own task, so that a handler with a nested loop doesn't hold up the rest.
bool ZyEventProcessor::Enqueue(std::function<void()> firing)
{
    const ZyGlobalLock lock;
    if (!ZyGuiThread::Post([this] { ProcessNextEvent(); }))
        return false;
    m_firings.push_back(std::move(firing));
    return true;
}

void ZyEventProcessor::ProcessEvents()
{
    while (ProcessNextEvent())
        ;
}

bool ZyEventProcessor::ProcessNextEvent()
{
    std::function<void()> firing;
    {
        const ZyGlobalLock lock;
        if (m_firings.empty())
            return false;
        firing = std::move(m_firings.front());
        m_firings.pop_front();
    }
    firing();
    return true;
}
