#include "core/ZyModule.h"

#include "core/ZyEntryPoint.h"

ZyModule::~ZyModule()
{
    while (!m_releases.empty())
    {
        const auto release = std::move(m_releases.back());
        m_releases.pop_back();
        ZyGuard("ZyModule::ZyModule", release);
    }
}

void ZyModule::AtRelease(std::function<void()> function)
{
    std::lock_guard lock(m_mutex);
    m_releases.push_back(std::move(function));
}
