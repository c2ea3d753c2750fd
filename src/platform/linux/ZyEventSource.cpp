#include "platform/ZyEventSource.h"

#include "platform/linux/ZyEventLoop.h"

ZyEventSource::ZyEventSource(int descriptor, std::function<bool()> handleNext)
    : m_state(std::make_shared<State>(State{descriptor, std::move(handleNext)}))
{
    ZyEventLoop::GetCurrent().Add(m_state);
}
