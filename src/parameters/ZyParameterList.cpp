#include "parameters/ZyParameterList.h"

#include <algorithm>
#include <limits>

namespace
{
using Words = std::vector<std::u16string_view>;

/// The dashes between groups are no words.
Words SplitWords(std::u16string_view text)
{
    Words words;
    while (!text.empty())
    {
        const auto word = text.substr(0, text.find_first_of(u" \t"));
        if (!word.empty() && word != u"-")
            words.push_back(word);
        text.remove_prefix(std::min(text.size(), word.size() + 1));
    }
    return words;
}

std::size_t GetCommonLength(const Words& a, std::size_t i, const Words& b, std::size_t j)
{
    std::size_t length = 0;
    while (i + length < a.size() && j + length < b.size() && AreNamesEqual(a[i + length], b[j + length]))
        length++;
    return length;
}

/// How well two names agree: longer common runs of words weigh more, and all words of one in the other most.
std::size_t GetWordMatchScore(const Words& a, const Words& b)
{
    const auto isInB = [&](auto word) {
        return std::ranges::any_of(b, [&](auto other) { return AreNamesEqual(word, other); });
    };
    const auto common = static_cast<std::size_t>(std::ranges::count_if(a, isInB));
    if (common >= std::min(a.size(), b.size()))
        return std::numeric_limits<std::size_t>::max();
    std::size_t score = 0;
    for (std::size_t i = 0; i < a.size(); i++)
    {
        for (std::size_t j = 0; j < b.size();)
        {
            const std::size_t length = GetCommonLength(a, i, b, j);
            score += length * length;
            j += std::max<std::size_t>(length, 1);
        }
    }
    return score;
}

void Replace(std::u16string& text, std::u16string_view from, std::u16string_view to)
{
    for (std::size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

ZyString GetOlderForm(const ZyString& id)
{
    std::u16string text(id);
    Replace(text, u"- Shape - Shape", u"Shape");
    Replace(text, u" - ", u" ");
    return text;
}

/// Where the last word that starts with a capital begins, before a position; 0 when there is none.
std::size_t FindLastCapitalWord(std::u16string_view text, std::size_t before)
{
    for (std::size_t i = std::min(before, text.size()); i-- > 1;)
    {
        if (text[i] >= u'A' && text[i] <= u'Z' && text[i - 1] <= u' ')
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

std::optional<int> FindID(const ZyNameMap<int>& ids, const ZyString& name)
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
    m_count = 0;
    for (Run& run : m_adapters)
    {
        run.first = m_count;
        m_count += run.adapter->GetEntryCount();
    }
    m_ids.clear();
    m_olderIDs.clear();
    for (int i = 0; i < m_count; i++)
    {
        m_ids.try_emplace(GetID(i), i);
        m_olderIDs.try_emplace(GetOlderForm(GetID(i)), i);
    }
}

ZyParameterList::Entry ZyParameterList::Find(int index) const
{
    if (index < 0 || index >= m_count)
        return {nullptr, 0};
    const Run& run = *std::prev(std::ranges::upper_bound(m_adapters, index, {}, &Run::first));
    return {run.adapter, index - run.first};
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
    if (const auto [adapter, entry] = Find(index); adapter)
        adapter->SetNormalizedValue(entry, position);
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
    return adapter ? JoinWithDash(adapter->GetGroupText(entry), adapter->GetEntryName(entry)) : ZyString();
}

ZyString ZyParameterList::GetValueTextFor(int index, double position) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->GetValueTextFor(entry, position) : ZyString();
}

double ZyParameterList::ParseValue(int index, const ZyString& text) const
{
    const auto [adapter, entry] = Find(index);
    return adapter ? adapter->ParseNormalizedValue(entry, text) : 0;
}

std::optional<int> ZyParameterList::Match(const ZyString& id) const
{
    if (id.IsEmpty())
        return std::nullopt;
    if (const auto found = FindID(m_ids, id))
        return found;
    const ZyString name = MoveParenthesesForward(id);
    const auto found = FindID(m_olderIDs, name);
    return found ? found : FindBestWords(name);
}

std::optional<int> ZyParameterList::FindBestWords(const ZyString& id) const
{
    const Words words = SplitWords(id);
    std::optional<int> best;
    std::size_t bestScore = 0;
    for (int i = 0; i < m_count && !words.empty(); i++)
    {
        const ZyString other = GetID(i);
        const std::size_t score = GetWordMatchScore(words, SplitWords(other));
        if (score > bestScore)
        {
            best = i;
            bestScore = score;
        }
    }
    return best;
}
