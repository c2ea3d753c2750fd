#include "presets/ZyPresetStepper.h"

#include "core/ZyEntryPoint.h"
#include "core/threads/ZyThread.h"
#include "presets/ZyPresetManager.h"

#include <mutex>

/// Changes whenever the worker has something to look at. Waking those who wait for a word takes no lock.
static std::atomic<std::uint32_t> calls{0};

static void WakeWorker() noexcept
{
    calls++;
    calls.notify_all();
}

class ZyPresetStepper::Worker
{
public:
    Worker() { m_thread.Start(); }

    /// It lives while somebody holds it.
    static std::shared_ptr<Worker> Share()
    {
        const std::lock_guard guard(sharingLock);
        std::shared_ptr<Worker> worker = shared.lock();
        if (!worker)
            shared = worker = std::make_shared<Worker>();
        return worker;
    }

    /// The last holder waits for the thread's end, and so does whoever wants a new one: there are never two.
    static void LetGo(std::shared_ptr<Worker>& worker)
    {
        const std::lock_guard guard(sharingLock);
        worker.reset();
    }

    void Add(ZyPresetStepper& stepper)
    {
        const std::lock_guard guard(m_lock);
        m_steppers.push_back(&stepper);
    }

    void Remove(ZyPresetStepper& stepper)
    {
        const std::lock_guard guard(m_lock);
        std::erase(m_steppers, &stepper);
    }

private:
    void Run(const std::stop_token& stop)
    {
        const std::stop_callback wakeToStop(stop, WakeWorker);
        for (std::uint32_t seen = calls; !stop.stop_requested(); seen = calls)
        {
            MakeSteps();
            calls.wait(seen);
        }
    }

    void MakeSteps()
    {
        const std::lock_guard guard(m_lock);
        for (ZyPresetStepper* const stepper : m_steppers)
            if (const int steps = stepper->TakeSteps())
                ZyGuard("ZyPresetManager::StepPreset", [&] { stepper->m_manager.StepPreset(steps); });
    }

    static inline std::mutex sharingLock;
    static inline std::weak_ptr<Worker> shared;

    std::mutex m_lock;
    std::vector<ZyPresetStepper*> m_steppers;
    ZyThread m_thread{[this](ZyThread& thread) { Run(thread.GetStopToken()); }};
};

void ZyPresetStepper::Start()
{
    if (m_worker)
        return;
    m_worker = Worker::Share();
    m_worker->Add(*this);
}

void ZyPresetStepper::Stop()
{
    if (!m_worker)
        return;
    m_worker->Remove(*this);
    Worker::LetGo(m_worker);
}

void ZyPresetStepper::Request(int step) noexcept
{
    if (step == 0)
        return;
    m_steps += step;
    WakeWorker();
}
