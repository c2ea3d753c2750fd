#pragma once

#include "core/threads/ZyErrand.h"
#include "presets/ZyPresetManager.h"

#include <atomic>

/// Lets an audio thread step through presets: a worker reads the list and loads the preset.
class ZyPresetStepper
{
public:
    ZyPresetStepper(ZyPresetManager& manager, ZyPresetManager::Load load);

    // As ZyErrand has them.
    void Start() { m_errand.Start(); }
    void Stop() { m_errand.Stop(); }
    void SetResting(bool isResting) noexcept { m_errand.SetResting(isResting); }
    void Finish() { m_errand.Finish(); }

    /// Any thread; it neither waits nor allocates. Steps that come before the worker does add up.
    void Request(int step) noexcept;
    /// Those that still wait, which are then not made.
    int TakeSteps() noexcept { return m_steps.exchange(0); }

private:
    std::atomic<int> m_steps = 0;
    ZyErrand m_errand;
};
