#include "gui/base/ZyControlInvalidator.h"

#include "gui/base/windows/ZyWindowSystem.h"

ZyControlInvalidator::ZyControlInvalidator(ZyControl& control) : m_control(control)
{
    ZyWindowSystem::Get().Add(*this);
}

ZyControlInvalidator::~ZyControlInvalidator() { ZyWindowSystem::Get().Remove(*this); }
