#include "parameters/ZyParameterSpecialBase.h"

#include "core/ZyRandom.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyUnitTexts.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyEditReceiver.h"
#include "parameters/ZyStoredParameters.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr double noRequest = -1;

/// What is no number becomes 0.
double LimitPosition(double position) { return position > 0 ? std::min(position, 1.0) : 0; }
} // namespace

constinit const ZyParameterSpecialBase::Scale ZyParameterSpecialBase::unipolar{ZyFormatPercent, ZyParsePercent};
constinit const ZyParameterSpecialBase::Scale ZyParameterSpecialBase::bipolar{
    [](double position) { return ZyFormatPercent(2 * position - 1); },
    [](const ZyString& text) {
        const std::optional<double> share = ZyParsePercent(text);
        return share ? std::optional((*share + 1) / 2) : std::nullopt;
    }};

class ZyParameterSpecialBase::Adapter final : public ZyAutomationAdapter
{
public:
    Adapter(ZyParameterSpecialBase& owner, ZyString group, int order)
        : m_owner(owner),
          m_group(std::move(group)),
          m_order(order),
          m_index(owner.m_adapters.size()),
          m_first(owner.m_entries.size())
    {}

    void CountEntry() { ++m_count; }
    int GetOwnNumber(std::size_t entry) const { return static_cast<int>(entry - m_first); }
    using ZyAutomationAdapter::NoteChange;

    int GetEntryCount() const override { return m_count; }
    ZyParameterType GetParameterType(int) const override { return ZyParameterType::Float; }
    double GetDefaultNormalizedValue(int entry) const override { return Get(entry).defaultPosition; }
    ZyString GetEntryName(int entry) const override { return Get(entry).name; }
    ZyString GetGroupText(int) const override { return m_group; }
    int GetOrder() const override { return m_order; }
    void Randomize(double amount) override { m_owner.Randomize(m_index, amount); }

    double GetNormalizedValue(int entry) const override
    {
        const double request = Get(entry).request;
        return request == noRequest ? Get(entry).position.load() : request;
    }

    void SetNormalizedValue(int entry, double position) override
    {
        Get(entry).request = LimitPosition(position);
        m_owner.m_requests.Request();
    }

    void SetOffline(bool isOffline) override { m_owner.m_requests.SetResting(isOffline); }
    void FinishRequests() override { m_owner.m_requests.Finish(); }

    ZyString GetValueText(int entry) const override
    {
        return Get(entry).isAbsent ? ZyString() : ZyAutomationAdapter::GetValueText(entry);
    }

    ZyString GetValueTextFor(int entry, double position) const override
    {
        return Get(entry).scale.format(LimitPosition(position));
    }

    std::optional<double> ParseNormalizedValue(int entry, const ZyString& text) const override
    {
        const std::optional<double> position = Get(entry).scale.parse(text);
        return position ? std::optional(LimitPosition(*position)) : std::nullopt;
    }

private:
    Entry& Get(int entry) const { return m_owner.m_entries[m_first + static_cast<std::size_t>(entry)]; }

    ZyParameterSpecialBase& m_owner;
    const ZyString m_group;
    const int m_order;
    const std::size_t m_index;
    const std::size_t m_first;
    int m_count = 0;
};

ZyParameterSpecialBase::Entry::Entry(const ZyString& entryName, const Scale& entryScale, Adapter& owner)
    : name(entryName), scale(entryScale), adapter(owner), request(noRequest)
{}

/// Computing a waveform takes milliseconds, and many may be automated at once.
ZyParameterSpecialBase::ZyParameterSpecialBase(Info info, std::function<void()> answerRequests)
    : m_info(std::move(info)),
      m_requests("ZyParameterSpecial::AnswerRequests", std::move(answerRequests), ZyErrand::Workers::OneForThis)
{}

ZyParameterSpecialBase::~ZyParameterSpecialBase() = default;

void ZyParameterSpecialBase::Meet(ZyParameterSpecialBase& added)
{
    if (ZyAreNamesEqual(GetStoredName(), added.GetStoredName()))
        (GetOrder() <= added.GetOrder() ? added : *this).m_namesakesBefore++;
}

template <typename Item>
std::vector<Item*> ZyParameterSpecialBase::ListNamesakes(Item& settings) const
{
    std::vector<Item*> found;
    for (Item& item : settings.GetSubItems("SpecialParameter"))
        if (const ZyString* const name = item.FindAttribute("name"); name && ZyAreNamesEqual(*name, GetStoredName()))
            found.push_back(&item);
    return found;
}

ZyXMLItem& ZyParameterSpecialBase::MakeStored(ZyXMLItem& settings) const
{
    const auto older = ListNamesakes(settings);
    ZyXMLItem& item = m_namesakesBefore < older.size() ? *older[m_namesakesBefore] : settings.AddSubItem({});
    item = ZyXMLItem("SpecialParameter");
    item.SetAttribute("name", GetStoredName());
    return item;
}

const ZyXMLItem* ZyParameterSpecialBase::FindStored(const ZyXMLItem& settings) const
{
    const auto stored = ListNamesakes(settings);
    if (m_namesakesBefore < stored.size())
        return stored[m_namesakesBefore];
    // Older versions kept only the last one, for all of them.
    const bool isShared = !ZyKeepsNamesakesApart(settings) && m_info.order < zyLaterOrder;
    return isShared && !stored.empty() ? stored.back() : nullptr;
}

void ZyParameterSpecialBase::AddAdapter(const ZyString& name, int leastOrder)
{
    const ZyString group = ZyString::JoinWithDash(ZyString::JoinWithDash(m_info.qualifier, m_info.name), name);
    m_adapters.push_back(std::make_unique<Adapter>(*this, group, std::max(m_info.order, leastOrder)));
}

void ZyParameterSpecialBase::AddEntry(const ZyString& name, const Scale& scale)
{
    auto& adapter = static_cast<Adapter&>(*m_adapters.back());
    m_entries.emplace_back(name, scale, adapter);
    adapter.CountEntry();
}

void ZyParameterSpecialBase::SetDefaults(const Positions& positions)
{
    for (std::size_t i = 0; i < m_entries.size(); ++i)
        m_entries[i].defaultPosition = positions[i];
}

ZyParameterSpecialBase::Changes ZyParameterSpecialBase::GetRequests() const
{
    Changes requests;
    for (std::size_t i = 0; i < m_entries.size(); ++i)
    {
        if (const double request = m_entries[i].request; request != noRequest)
            requests.push_back({i, request});
    }
    return requests;
}

void ZyParameterSpecialBase::Answer(const Changes& requests, const Positions& positions)
{
    for (std::size_t i = 0; i < m_entries.size(); ++i)
    {
        if (m_entries[i].position.exchange(positions[i]) != positions[i])
            m_entries[i].adapter.NoteChange();
    }
    for (auto [entry, position] : requests)
        m_entries[entry].request.compare_exchange_strong(position, noRequest);
}

void ZyParameterSpecialBase::Send(const Changes& edits, ZyEditReceiver& receiver) const
{
    for (const Change& edit : edits)
    {
        const Adapter& adapter = m_entries[edit.entry].adapter;
        receiver.SendEntryEdit(adapter, adapter.GetOwnNumber(edit.entry));
    }
    if (edits.empty()) // What no entry shows has changed.
        receiver.ReportStateChange();
}

bool ZyParameterSpecialBase::Differ(double position, double other) { return std::abs(position - other) > 1e-6; }

ZyParameterSpecialBase::Changes ZyParameterSpecialBase::FindChanges(const Positions& before, const Positions& after)
{
    Changes changes;
    for (std::size_t i = 0; i < after.size(); ++i)
    {
        if (Differ(before[i], after[i]))
            changes.push_back({i, after[i]});
    }
    return changes;
}

void ZyParameterSpecialBase::MixPresetsByChance()
{
    if (const std::uint32_t draw = ZyRandomSeed::Draw(); m_info.randomWeight > 0 && draw % m_info.randomWeight == 0)
        MixPresets();
}
