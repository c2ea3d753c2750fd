/*
 * Opens the windows, then polls them on one thread until the last is closed, timing each round as
 * it goes.
 */
#include "host/ZyShowEditors.h"

#include <algorithm>
#include <stdexcept>
#include <thread>
#include <utility>

std::chrono::milliseconds ShowEditors(std::span<const std::unique_ptr<ZyHostedPlugin>> plugins)
{
    using Clock = std::chrono::steady_clock;
    std::vector<std::unique_ptr<ZyHostWindow>> windows;
    for (const auto& plugin : plugins)
    {
        if (!plugin->HasEditor())
            throw std::runtime_error("The plug-in has no editor.");
        windows.push_back(std::make_unique<ZyHostWindow>(plugin->GetName(), plugin->GetEditorSize()));
        plugin->OpenEditor(*windows.back());
    }
    Clock::duration longestPause{};
    const auto isOpen = [](const auto& window) { return window != nullptr; };
    for (auto last = Clock::now(); std::ranges::any_of(windows, isOpen);)
    {
        for (std::size_t i = 0; i < windows.size(); ++i)
        {
            if (!windows[i])
                continue;
            windows[i]->Update();
            if (windows[i]->IsLost())
                throw std::runtime_error("The display has ended.");
            plugins[i]->Idle();
            if (!windows[i]->IsClosed())
                continue;
            // The editor must close while its window still exists. The emptied slot stays, so that
            // windows and plugins keep the same indices.
            plugins[i]->CloseEditor();
            windows[i] = nullptr;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const auto now = Clock::now();
        // The exchange makes now the start of the next round, so a pause covers the sleep and the
        // work of all open editors.
        longestPause = std::max(longestPause, now - std::exchange(last, now));
    }
    return std::chrono::ceil<std::chrono::milliseconds>(longestPause);
}
