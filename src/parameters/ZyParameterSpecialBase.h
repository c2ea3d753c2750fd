#pragma once

#include "core/threads/ZyErrand.h"
#include "parameters/ZyAutomationAdapter.h"

#include <deque>
#include <functional>
#include <memory>
#include <vector>

class ZyEditReceiver;
class ZyXMLItem;

/// The host's side of a ZyParameterSpecial: its entries' names, texts and positions, whatever the model.
///
/// What a host sets is only noted as a request, which neither waits nor allocates; reading gives it back at once.
class ZyParameterSpecialBase
{
public:
    struct Info
    {
        ZyString name{};
        ZyString qualifier{}; ///< Put before the name where parameters of several objects stand together.
        int order = 0;
        unsigned randomWeight = 1; ///< One in so many mixes of the effect's presets reach it; 0 for none.
    };

    /// How positions are shown and typed.
    struct Scale
    {
        ZyString (*format)(double position);
        std::optional<double> (*parse)(const ZyString& text);
    };
    static const Scale unipolar; ///< 0% to 100%.
    static const Scale bipolar;  ///< -100% to 100%.

    virtual ~ZyParameterSpecialBase();

    /// One for each run of entries.
    const std::vector<std::unique_ptr<ZyAutomationAdapter>>& GetAdapters() const { return m_adapters; }

    ZyString GetStoredName() const { return ZyString::JoinWithDash(m_info.qualifier, m_info.name); }
    int GetOrder() const { return m_info.order; }
    /// Another one of the effect is added. If XML takes their names for equal, the one of higher order is stored later.
    void Meet(ZyParameterSpecialBase& added);
    /// With the other settings of an effect, as a sub-item.
    virtual void Store(ZyXMLItem& settings) = 0;
    /// Reads that, or throws; calling the result then replaces the model. Without the sub-item it is the first model.
    virtual std::function<void()> PrepareLoad(const ZyXMLItem& settings) = 0;
    /// Draws once for its weight, and with luck takes a mix of its kind's presets. Never on an audio thread.
    void MixPresetsByChance();

protected:
    struct Change
    {
        std::size_t entry; ///< Counted through all adapters.
        double position;
    };
    using Changes = std::vector<Change>;
    using Positions = std::vector<double>;

    /// `answerRequests` brings what was requested into the model. On an audio thread only while the host renders
    /// offline, otherwise on a worker between these two calls.
    ZyParameterSpecialBase(Info info, std::function<void()> answerRequests);
    /// Positions of the first model. Ardour shows them for a new VST 3, whatever its own are.
    void SetDefaults(const Positions& positions);
    void StartWorker() { m_requests.Start(); }
    void StopWorker() { m_requests.Stop(); }
    void CallWorker() { m_requests.Request(); }
    std::stop_token GetStopToken() const { return m_requests.GetStopToken(); } ///< Of what the worker does.

    ZyXMLItem& MakeStored(ZyXMLItem& settings) const; ///< Empty, in place of an older one.
    const ZyXMLItem* FindStored(const ZyXMLItem& settings) const;

    // In the constructor. Entries belong to the adapter that was added last.
    void AddAdapter(const ZyString& name = {}, int leastOrder = 0);
    void AddEntry(const ZyString& name, const Scale& scale);

    /// Never on an audio thread.
    virtual void Randomize(std::size_t adapter, double amount) = 0;
    virtual void MixPresets() {}

    Changes GetRequests() const;
    /// Tells the model's positions, and which requests are done with. Those that came meanwhile stay.
    void Answer(const Changes& requests, const Positions& positions);
    void SetAbsent(std::size_t entry, bool isAbsent) { m_entries[entry].isAbsent = isAbsent; } ///< It has no text then.
    void Send(const Changes& edits, ZyEditReceiver& receiver) const;

    /// Beyond what hosts lose that write positions with six digits into their projects, as Qtractor does.
    static bool Differ(double position, double other);
    static Changes FindChanges(const Positions& before, const Positions& after);

private:
    class Adapter;
    struct Entry
    {
        Entry(const ZyString& entryName, const Scale& entryScale, Adapter& owner);

        const ZyString name;
        const Scale scale;
        Adapter& adapter;
        double defaultPosition = 0;
        std::atomic<double> position = 0;
        std::atomic<double> request;
        std::atomic<bool> isAbsent = false;
    };

    template <typename Item> // Const or not.
    std::vector<Item*> ListNamesakes(Item& settings) const;

    const Info m_info;
    std::size_t m_namesakesBefore = 0;
    std::vector<std::unique_ptr<ZyAutomationAdapter>> m_adapters;
    std::deque<Entry> m_entries;
    ZyErrand m_requests;
};
