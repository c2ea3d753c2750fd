#pragma once

#include "core/threads/ZyFairMutex.h"
#include "core/threads/ZyHandOver.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterSpecialBase.h"

#include <algorithm>
#include <functional>
#include <mutex>
#include <ranges>

/// A whole model, such as an envelope, that a host automates while the user edits it and the audio thread plays it.
///
/// Each of them has its own form of it. The host's requests reach the model on a worker, which then prepares a new
/// `Played` for the audio thread. The GUI thread edits a copy, and changes are merged entry by entry in both
/// directions, so that automation and edits do not undo each other.
template <typename Model, typename Played>
class ZyParameterSpecial : public ZyParameterSpecialBase
{
public:
    ~ZyParameterSpecial() override { StopWorker(); }

    /// The audio thread: valid until its next call. A request is heard a moment after it was made, or with the next
    /// block while the host renders offline.
    const Played& GetPlayed() { return *m_played.Get(); }

    /// Any other thread: with everything that the host has asked for so far.
    Model GetModel()
    {
        const std::lock_guard guard(m_lock);
        AnswerRequests();
        return m_model;
    }

    /// Any other thread. It wins over requests that still wait and over edits that are not committed.
    void SetModel(Model model)
    {
        const std::lock_guard guard(m_lock);
        m_model = std::move(model);
        m_isReplaced = true;
        Publish(GetRequests());
    }

    /// The GUI thread: the copy for editors, always at the same address. Call UpdateEdited before they open.
    Model& GetEdited() { return m_edited; }

    /// The GUI thread, again and again: brings automation and loaded settings into the copy. Whether it has changed.
    bool UpdateEdited()
    {
        std::unique_lock lock(m_lock);
        if (std::exchange(m_isReplaced, false))
        {
            m_edited = m_model;
            m_shown = GetPositions(m_edited);
            return true;
        }
        const Positions automated = GetPositions(m_model);
        lock.unlock();
        const Changes merged = Merge(automated, GetPositions(m_edited));
        m_shown = automated;
        return Apply(merged, m_edited);
    }

    /// The GUI thread, after each change of the copy: lets it be heard, and tells the host the entries that differ.
    void CommitEdit(ZyEditReceiver& receiver)
    {
        std::unique_lock lock(m_lock);
        if (m_isReplaced)
            return;
        AnswerRequests();
        const Positions edited = GetPositions(m_edited);
        const Changes edits = FindChanges(m_shown, edited);
        const Changes merged = Merge(GetPositions(m_model), edited);
        m_shown = edited;
        m_model = m_edited;
        Apply(merged, m_model);
        Publish({});
        lock.unlock();
        Send(edits, receiver);
    }

    void Store(ZyXMLItem& settings) override { GetModel().StoreToXml(MakeStored(settings)); }

    std::function<void()> PrepareLoad(const ZyXMLItem& settings) override
    {
        // What the stored form leaves out stays, such as a generator's loaded sample.
        const ZyXMLItem* const item = FindStored(settings);
        Model model = item ? GetModel() : m_first;
        if (item)
            model.LoadFromXml(*item);
        return [this, model] { SetModel(model); };
    }

protected:
    using Step = void (*)(Model&);
    using Edit = std::function<void(Model&)>;
    using Fetch = std::function<Edit(const std::stop_token&)>;

    /// Functions instead of virtual ones: the worker outlives the derived class.
    struct Rules
    {
        Step finish; ///< After every change.
        Played (*prepare)(const Model&);
        void (*randomize)(Model&, std::size_t adapter, double amount);
        /// For a model that lacks something, such as a file: how to get that, which may take long, and then what to do
        /// with it. Otherwise null.
        Fetch (*findMissing)(const Model&) = [](const Model&) { return Fetch(); };
    };

    struct Access
    {
        std::function<double(const Model&)> get;
        std::function<void(Model&, double position)> set;
        Step follow = nullptr; ///< Once after the entries next to each other that have the same.
        std::function<bool(const Model&)> isAbsent{};
    };

    ZyParameterSpecial(Info info, const Model& first, Rules rules)
        : ZyParameterSpecialBase(std::move(info), [this] { AnswerAndFetch(); }),
          m_rules(rules),
          m_first(first),
          m_model(first),
          m_edited(first)
    {}

    void Add(const ZyString& name, const Scale& scale, Access access)
    {
        AddEntry(name, scale);
        m_access.push_back(std::move(access));
    }

    /// For the number that `find` returns a reference to, given a model that may be const.
    static Access Span(double lowest, double highest, auto find, Step follow = nullptr)
    {
        const auto set = [=](Model& model, double position) {
            auto& number = find(model);
            number = std::remove_reference_t<decltype(number)>(lowest + (highest - lowest) * position);
        };
        return {[=](const Model& model) { return (find(model) - lowest) / (highest - lowest); }, set, follow};
    }
    void AddUnipolar(const ZyString& name, auto find, Step follow = nullptr)
    {
        Add(name, unipolar, Span(0, 1, find, follow));
    }
    void AddBipolar(const ZyString& name, auto find, Step follow = nullptr)
    {
        Add(name, bipolar, Span(-1, 1, find, follow));
    }

    /// Once all entries are added.
    void Start()
    {
        m_shown = GetPositions(m_edited);
        SetDefaults(m_shown);
        Publish({});
        StartWorker();
    }

private:
    void Randomize(std::size_t adapter, double amount) override
    {
        const std::lock_guard guard(m_lock);
        AnswerRequests();
        m_rules.randomize(m_model, adapter, amount);
        m_rules.finish(m_model);
        m_isReplaced = true;
        Publish({});
    }

    Positions GetPositions(const Model& model) const
    {
        Positions positions;
        for (const Access& access : m_access)
            positions.push_back(access.get(model));
        return positions;
    }

    /// Where the entries belong: an edit wins over automation. Without news from the host there is nothing to do;
    /// otherwise it names all entries, since setting one may move others.
    Changes Merge(const Positions& automated, const Positions& edited) const
    {
        Changes merged;
        if (!FindChanges(m_shown, automated).empty())
            for (std::size_t i = 0; i < edited.size(); ++i)
                merged.push_back({i, Differ(m_shown[i], edited[i]) ? edited[i] : automated[i]});
        return merged;
    }

    /// Whether the model has changed.
    bool Apply(const Changes& changes, Model& model) const
    {
        if (!SetEach(changes, model))
            return false;
        // Again, because a point stops at a neighbour that may have been about to make room.
        SetEach(changes | std::views::reverse, model);
        m_rules.finish(model);
        return true;
    }

    /// Hosts repeat what they were told; that must neither cost time nor undo what the entries cannot express.
    bool SetEach(const auto& changes, Model& model) const
    {
        bool hasChanged = false;
        Step waiting = nullptr;
        for (const auto& [entry, position] : changes)
        {
            const Access& access = m_access[entry];
            if (waiting && waiting != access.follow)
                std::exchange(waiting, nullptr)(model);
            const double before = access.get(model);
            if (!Differ(before, position))
                continue;
            access.set(model, position);
            hasChanged |= access.get(model) != before;
            waiting = access.follow;
        }
        if (waiting)
            waiting(model);
        return hasChanged;
    }

    /// While it fetches, the model can be read and edited.
    void AnswerAndFetch()
    {
        std::unique_lock lock(m_lock);
        AnswerRequests();
        const Fetch fetch = m_rules.findMissing(m_model);
        if (!fetch)
            return;
        lock.unlock();
        const Edit edit = fetch(GetStopToken());
        lock.lock();
        edit(m_model);
        m_rules.finish(m_model);
        m_isReplaced = true;
        Publish({});
    }

    // Both under the lock.
    void AnswerRequests()
    {
        const Changes requests = GetRequests();
        if (Apply(requests, m_model))
            Publish(requests);
        else
            Answer(requests, GetPositions(m_model));
    }
    void Publish(const Changes& answered)
    {
        m_played.Publish(std::make_unique<Played>(m_rules.prepare(m_model)));
        for (std::size_t i = 0; i < m_access.size(); ++i)
            SetAbsent(i, m_access[i].isAbsent && m_access[i].isAbsent(m_model));
        Answer(answered, GetPositions(m_model));
        if (m_rules.findMissing(m_model))
            CallWorker();
    }

    const Rules m_rules;
    const Model m_first;
    std::vector<Access> m_access;

    ZyFairMutex m_lock; ///< Guards the next two. Steady automation must keep neither editors nor saving out.
    Model m_model;
    bool m_isReplaced = false; ///< Since the GUI thread last looked.

    Model m_edited;
    Positions m_shown; ///< On which the model and the copy last agreed.

    ZyHandOver<Played> m_played;
};
