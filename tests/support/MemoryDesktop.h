#pragma once

#include "core/ZyVector2D.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "platform/ZyMemoryDesktop.h"
#include "platform/ZyNestedLoop.h"
#include "support/GuiTest.h"

/// Gives a test a desktop of its own, without a display.
struct MemoryDesktop
{
    MemoryDesktop() { Install(); }

    void Install()
    {
        auto fresh = std::make_unique<ZyMemoryDesktop>();
        desktop = fresh.get();
        ZyWindowSystem::Get().SetDesktop(std::move(fresh));
    }

    void Click(ZyPoint point, std::uint8_t button = ZyNativeEvent::LeftButton) const
    {
        desktop->MoveMouse(point.x, point.y);
        desktop->PressButton(button);
        desktop->ReleaseButton(button);
    }

    ZyMemoryDesktop* desktop = nullptr;
};

/// Handles what was posted so far.
inline void RunPosted()
{
    ZyNestedLoop loop;
    ZyGuiThread::Post([&loop] { loop.End(1); });
    loop.Run();
}
