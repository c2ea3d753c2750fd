#include "parameters/ZyParameterList.h"

#include "core/text/ZyCharacters.h"
#include "core/text/ZyStringList.h"

#include <algorithm>
#include <cmath>

namespace
{
ZyString GetOlderForm(ZyString id)
{
    id.Replace(u"- Shape - Shape", u"Shape");
    id.Replace(u" - ", u" ");
    return id;
}

/// Where the last word that starts with a capital begins, before a position; 0 when there is none.
std::size_t FindLastCapitalWord(std::u16string_view text, std::size_t before)
{
    for (std::size_t i = std::min(before, text.size()); i-- > 1;)
    {
        if (text[i] >= u'A' && text[i] <= u'Z' && ZyIsBlank(text[i - 1]))
            return i;
    }
    return 0;
}

/// "Low Gain (Band 2)" becomes "Low Band 2 Gain".
ZyString MoveParenthesesForward(const ZyString& name)
{
    std::u16string text(name);
    for (std::size_t open = text.find(u'('); open != text.npos; open = text.find(u'('))
    {
        const std::size_t close = text.find(u')', open);
        if (close == text.npos)
            break;
        const std::u16string words = text.substr(open + 1, close - open - 1) + u' ';
        const std::size_t from = open > 0 ? open - 1 : 0;
        text.erase(from, close + 1 - from);
        text.insert(FindLastCapitalWord(text, from), words);
    }
    return text;
}

std::optional<int> FindOrInFirstBand(const ZyNameMap<int>& ids, const ZyString& name)
{
    for (const ZyString& form : {name, "Band 1 " + name})
    {
        if (const auto found = ids.find(form); found != ids.end())
            return found->second;
    }
    return std::nullopt;
}
} // namespace

void ZyParameterList::AssignNumbers(bool byOrder)
{
    if (byOrder)
        std::ranges::stable_sort(m_adapters, {}, [](const Run& run) { return run.adapter->GetOrder(); });
    m_count = m_firstVersionCount = 0;
    for (Run& run : m_adapters)
    {
        run.first = m_count;
        m_count += run.adapter->GetEntryCount();
        if (!byOrder || run.adapter->GetOrder() < zyLaterOrder)
            m_firstVersionCount = m_count;
    }
    m_ids.clear();
    m_olderIDs.clear();
    for (int i = 0; i < m_count; ++i)
    {
        m_ids.try_emplace(GetID(i), i);
        m_olderIDs.try_emplace(GetOlderForm(GetID(i)), i);
    }
}

std::optional<int> ZyParameterList::FindFirst(const ZyAutomationAdapter& adapter) const
{
    const auto run = std::ranges::find(m_adapters, &adapter, &Run::adapter);
    return run == m_adapters.end() ? std::nullopt : std::optional(run->first);
}

ZyParameterList::Entry ZyParameterList::Find(int index) const
{
    if (index < 0)
        return {};
    if (index >= m_count)
        return ReadTemporary(index - m_count);
    const Run& run = *std::prev(std::ranges::upper_bound(m_adapters, index, {}, &Run::first));
    return {{run.adapter, EndReading{}}, index - run.first};
}

ZyParameterList::Entry ZyParameterList::ReadTemporary(int position) const
{
    ++m_readers;
    if (const Temporary* const list = m_temporary)
        for (const auto& adapter : *list)
        {
            if (position < adapter->GetEntryCount())
                return {{adapter.get(), EndReading{&m_readers}}, position};
            position -= adapter->GetEntryCount();
        }
    --m_readers;
    return {};
}

void ZyParameterList::EndReading::operator()(ZyAutomationAdapter*) const
{
    if (readers)
        --*readers;
}

void ZyParameterList::SetTemporary(Temporary adapters)
{
    const std::lock_guard guard(m_listsLock);
    if (!m_lists.empty())
        for (const auto& adapter : *m_lists.back())
            if (std::ranges::find(adapters, adapter) == adapters.end())
                adapter->SetOffline(false); // Nobody tells one that has left when the host's export ends.
    m_temporary = m_lists.emplace_back(std::make_unique<const Temporary>(std::move(adapters))).get();
    if (m_readers == 0)
        m_lists.erase(m_lists.begin(), m_lists.end() - 1);
}

int ZyParameterList::GetCountWithTemporary() const
{
    const std::lock_guard guard(m_listsLock);
    int count = m_count;
    if (!m_lists.empty())
        for (const auto& adapter : *m_lists.back())
            count += adapter->GetEntryCount();
    return count;
}

double ZyParameterList::GetValue(int index) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetNormalizedValue(entry) : 0;
}

double ZyParameterList::GetDefaultValue(int index) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetDefaultNormalizedValue(entry) : 0;
}

void ZyParameterList::SetValue(int index, double position)
{
    if (const auto [adapter, entry] = Find(index); adapter && !std::isnan(position))
        adapter->SetNormalizedValue(entry, std::clamp(position, 0.0, 1.0));
}

ZyParameterType ZyParameterList::GetType(int index) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetParameterType(entry) : ZyParameterType::Float;
}

ZyString ZyParameterList::GetName(int index) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetEntryName(entry) : ZyString();
}

ZyString ZyParameterList::GetID(int index) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? ZyString::JoinWithDash(adapter->GetGroupText(entry), adapter->GetEntryName(entry)) : ZyString();
}

ZyString ZyParameterList::GetValueText(int index) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetValueText(entry) : ZyString();
}

ZyString ZyParameterList::GetValueTextFor(int index, double position) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetValueTextFor(entry, std::clamp(position, 0.0, 1.0)) : ZyString();
}

std::optional<double> ZyParameterList::ParseValue(int index, const ZyString& text) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->ParseNormalizedValue(entry, text) : std::nullopt;
}

void ZyParameterList::Randomize(double amount)
{
    for (int index = 0, count = GetCountWithTemporary(); index < count; ++index)
    {
        if (const auto [adapter, entry] = Find(index); adapter && entry == 0 && adapter->IsRandomizable())
            adapter->Randomize(amount);
    }
}

std::optional<int> ZyParameterList::FindID(const ZyString& id, int namesakesBefore) const
{
    if (id.IsEmpty())
        return std::nullopt;
    const auto first = m_ids.find(id);
    int index = first != m_ids.end() ? first->second : m_count;
    for (const int count = GetCountWithTemporary(); index < count; ++index)
    {
        if (ZyAreNamesEqual(GetID(index), id) && namesakesBefore-- <= 0)
            return index;
    }
    return std::nullopt;
}

int ZyParameterList::CountNamesakesBefore(int index) const
{
    const ZyString id = GetID(index);
    const auto first = m_ids.find(id);
    int count = 0;
    for (int other = first != m_ids.end() ? first->second : m_count; other < index; ++other)
        count += ZyAreNamesEqual(GetID(other), id);
    return count;
}

/// Without a lock, since the audio thread calls it.
template <typename Call>
void ZyParameterList::CallEach(Call&& call)
{
    for (const Run& run : m_adapters)
        call(*run.adapter);
    ++m_readers;
    if (const Temporary* const list = m_temporary)
        for (const auto& adapter : *list)
            call(*adapter);
    --m_readers;
}

void ZyParameterList::SetOffline(bool isOffline)
{
    CallEach([isOffline](ZyAutomationAdapter& adapter) { adapter.SetOffline(isOffline); });
}

void ZyParameterList::FinishRequests()
{
    CallEach([](ZyAutomationAdapter& adapter) { adapter.FinishRequests(); });
}

std::optional<int> ZyParameterList::Match(const ZyString& id, int namesakesBefore) const
{
    if (const auto found = FindID(id, namesakesBefore))
        return found;
    if (id.IsEmpty() || id.GetLength() > longestID) // Each word of it would be compared with all others.
        return std::nullopt;
    if (const auto found = FindOrInFirstBand(m_ids, id))
        return found;
    const ZyString name = GetOlderForm(MoveParenthesesForward(id));
    const auto found = FindOrInFirstBand(m_olderIDs, name);
    return found ? found : FindBestWords(name);
}

std::optional<int> ZyParameterList::FindBestWords(const ZyString& id) const
{
    std::optional<int> best;
    int bestScore = 0;
    for (int i = 0; i < m_count; ++i)
    {
        const int score = ZyGetWordMatchScore(id, GetOlderForm(GetID(i)));
        if (score > bestScore)
        {
            best = i;
            bestScore = score;
        }
    }
    return best;
}
