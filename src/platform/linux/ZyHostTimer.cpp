#include "platform/ZyHostTimer.h"

#include "platform/ZySystem.h"

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <utility>

#include <dlfcn.h>
#include <unistd.h>

namespace
{
bool IsFirstThread() { return gettid() == getpid(); }
} // namespace

/// GLib's functions, when the host has loaded it. To look them up might have to wait for another library's start.
struct ZyHostTimer::Loop
{
    using Work = int(void*);
    using End = void(void*);

    template <typename Function>
    Function* Find(const char* name) const
    {
        return library ? reinterpret_cast<Function*>(dlsym(library.get(), name)) : nullptr;
    }

    bool IsWithAnotherThread() const
    {
        if (!library)
            return false;
        if (!acquire(nullptr))
            return true;
        release(nullptr);
        return false;
    }
    unsigned Add(std::chrono::milliseconds delay, Work* work, void* data, End* end) const
    {
        constexpr int usualPriority = 0;
        return add(usualPriority, static_cast<unsigned>(delay.count()), work, data, end);
    }

    const std::unique_ptr<void, int (*)(void*)> library{dlopen("libglib-2.0.so.0", RTLD_LAZY | RTLD_NOLOAD), dlclose};
    int (*const acquire)(void* context) = Find<int(void*)>("g_main_context_acquire");
    void (*const release)(void* context) = Find<void(void*)>("g_main_context_release");
    unsigned (*const add)(int, unsigned, Work*, void*,
                          End*) = Find<unsigned(int, unsigned, Work*, void*, End*)>("g_timeout_add_full");
    int (*const remove)(unsigned source) = Find<int(unsigned)>("g_source_remove");
};

namespace
{
/// Thread checkers don't see the lock under which GLib hands a timer over to the loop's thread, but this.
constinit std::atomic<unsigned> handOvers = 0;
} // namespace

/// The loop may hold it for longer than the timer lives.
struct ZyHostTimer::State
{
    explicit State(std::function<void()> timerWork) : work(std::move(timerWork)) {}

    void Run()
    {
        std::unique_lock guard(lock);
        if (std::exchange(source, 0) == 0) // The timer has ended at this very moment.
            return;
        isWithStranger = !IsFirstThread();
        if (isWithStranger)
            return;
        ++running;
        guard.unlock();
        work();
        guard.lock();
        --running;
        hasRun.notify_all();
    }

    const Loop loop;
    const std::function<void()> work;
    std::atomic<bool> isWithStranger = false; ///< A plug-in of the host's runs the loop, and not the host.
    std::mutex lock;                          ///< Not held during the work.
    std::condition_variable hasRun;
    unsigned source = 0; ///< GLib's, while the work waits for its time.
    int running = 0;     ///< More than once where the work runs the loop.
    bool isUsed = false;
    bool isEnding = false;
};

ZyHostTimer::ZyHostTimer(std::chrono::milliseconds delay, std::function<void()> work)
    : m_delay(delay), m_state(std::make_shared<State>(std::move(work)))
{}

ZyHostTimer::~ZyHostTimer()
{
    const Loop& loop = m_state->loop;
    {
        std::unique_lock guard(m_state->lock);
        m_state->isEnding = true; // The work may be about to start it again.
        if (const unsigned source = std::exchange(m_state->source, 0))
            loop.remove(source);
        if (!IsFirstThread())
            m_state->hasRun.wait(guard, [this] { return m_state->running == 0; });
    }
    if (!m_state->isUsed || !loop.IsWithAnotherThread())
        return;
    // That thread may still be on its way out of this library, which the host may unload next. So the loop itself lets
    // go of it, in its next round.
    if (void* const library = dlopen(ZyGetOwnFile().c_str(), RTLD_LAZY | RTLD_NOLOAD))
        loop.Add({}, dlclose, library, nullptr);
}

void ZyHostTimer::Start()
{
    using Hold = std::shared_ptr<State>;
    const std::lock_guard guard(m_state->lock);
    if (!m_state->loop.library || m_state->source != 0 || m_state->isEnding)
        return;
    m_state->isUsed = true;
    auto* const hold = new Hold(m_state);
    ++handOvers;
    m_state->source = m_state->loop.Add(
        m_delay,
        [](void* data) {
            handOvers.load();
            const Hold state = *static_cast<Hold*>(data);
            state->Run();
            return 0; // It doesn't come again by itself.
        },
        hold, [](void* data) { delete static_cast<Hold*>(data); });
}

bool ZyHostTimer::IsElsewhere() const
{
    return !IsFirstThread() && !m_state->isWithStranger && m_state->loop.IsWithAnotherThread();
}
