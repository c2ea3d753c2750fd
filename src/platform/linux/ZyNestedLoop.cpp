#include "platform/ZyNestedLoop.h"

#include "platform/linux/ZyEventLoop.h"

int ZyNestedLoop::Run()
{
    ZyEventLoop::GetCurrent().RunUntil([this] { return HasEnded(); });
    return m_result.value_or(0);
}

void ZyNestedLoop::End(int result)
{
    if (!m_result)
        m_result = result;
}
