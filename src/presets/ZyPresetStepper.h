#pragma once

#include <atomic>
#include <memory>

class ZyPresetManager;

/// Lets an audio thread step through presets: it only leaves a mark, and a worker that all instances share reads the
/// list and loads the preset.
class ZyPresetStepper
{
public:
    explicit ZyPresetStepper(ZyPresetManager& manager) : m_manager(manager) {}
    ~ZyPresetStepper() { Stop(); }

    /// Steps are made only between these two. Stop waits for one that is under way.
    void Start();
    void Stop();

    /// Any thread; it neither waits nor allocates. Steps that come before the worker does add up.
    void Request(int step) noexcept;
    /// Those that still wait, which are then not made.
    int TakeSteps() noexcept { return m_steps.exchange(0); }

private:
    class Worker;

    ZyPresetManager& m_manager;
    std::atomic<int> m_steps{0};
    std::shared_ptr<Worker> m_worker;
};
