#include "gui/base/ZyWindowSystem.h"

#include "core/ZyException.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyControlInvalidator.h"
#include "gui/base/ZyStyle.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyTimer.h"

using namespace std::chrono_literals;

namespace
{
std::unique_ptr<ZyWindowSystem> instance;
}

ZyWindowSystem::ZyWindowSystem()
    : m_defaultStyle(std::make_unique<ZyStyle>()), m_redrawTimer(std::make_unique<ZyTimer>([this] { RedrawMarked(); }))
{}

ZyWindowSystem::~ZyWindowSystem() = default;

ZyWindowSystem& ZyWindowSystem::Get()
{
    if (!instance)
    {
        instance = std::make_unique<ZyWindowSystem>();
        ZyGuiThread::AtEnd([] { instance.reset(); });
    }
    return *instance;
}

ZyDesktop& ZyWindowSystem::GetDesktop()
{
    if (!m_desktop)
        m_desktop = ZyDesktop::Open();
    return *m_desktop;
}

void ZyWindowSystem::GuardClicks() { m_clickGuardEnd = std::chrono::steady_clock::now() + 100ms; }

bool ZyWindowSystem::AreClicksGuarded() const { return std::chrono::steady_clock::now() < m_clickGuardEnd; }

void ZyWindowSystem::Add(ZyControlInvalidator& invalidator)
{
    m_invalidators.push_back(&invalidator);
    if (!m_redrawTimer->IsRunning())
        m_redrawTimer->Start(50ms);
}

void ZyWindowSystem::Remove(ZyControlInvalidator& invalidator)
{
    std::erase(m_invalidators, &invalidator);
    if (m_invalidators.empty())
        m_redrawTimer->Stop();
}

void ZyWindowSystem::RedrawMarked()
{
    for (ZyControlInvalidator* invalidator : m_invalidators)
        if (invalidator->TakeMark())
            invalidator->GetControl().Invalidate();
}
