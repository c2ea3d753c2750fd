#pragma once

#include <atomic>
#include <memory>
#include <utility>

/// Gives one audio thread the newest of the objects that other threads prepare for it.
///
/// Neither side ever waits, and the audio thread neither allocates nor frees: what it no longer uses goes back and is
/// deleted by the next thread that publishes or collects, or with the hand-over.
template <typename T>
class ZyHandOver
{
public:
    ZyHandOver() = default;
    ~ZyHandOver()
    {
        Delete(m_next.load());
        Delete(m_retired.load());
        Delete(m_current);
    }
    ZyHandOver(const ZyHandOver&) = delete;
    ZyHandOver& operator=(const ZyHandOver&) = delete;

    /// Any thread but the audio thread. An object that the audio thread never saw is simply replaced.
    void Publish(std::unique_ptr<T> object)
    {
        Delete(m_next.exchange(new Node{std::move(object)}, std::memory_order_acq_rel));
        Collect();
    }

    /// Any thread but the audio thread: deletes what came back.
    void Collect() { Delete(m_retired.exchange(nullptr, std::memory_order_acquire)); }

    /// The audio thread: the newest object, or null before the first.
    T* Get()
    {
        return Get([](T&, T*) {});
    }

    /// The same, but when it changes, `takeOver(next, previous)` runs first; `previous` is null the first time.
    template <typename TakeOver>
    T* Get(TakeOver&& takeOver)
    {
        if (!m_next.load(std::memory_order_relaxed))
            return GetCurrent();
        Node* const next = m_next.exchange(nullptr, std::memory_order_acquire);
        takeOver(*next->object, GetCurrent());
        if (m_current)
            Retire(m_current);
        m_current = next;
        return GetCurrent();
    }

    /// The audio thread: the object that it got last, also while a newer one waits.
    T* GetCurrent() const { return m_current ? m_current->object.get() : nullptr; }

private:
    struct Node
    {
        std::unique_ptr<T> object;
        Node* following = nullptr;
    };

    void Retire(Node* node)
    {
        node->following = m_retired.load(std::memory_order_relaxed);
        while (!m_retired.compare_exchange_weak(node->following, node, std::memory_order_release,
                                                std::memory_order_relaxed))
        {}
    }

    static void Delete(Node* node)
    {
        while (node)
            delete std::exchange(node, node->following);
    }

    std::atomic<Node*> m_next = nullptr;
    std::atomic<Node*> m_retired = nullptr;
    Node* m_current = nullptr;
};
