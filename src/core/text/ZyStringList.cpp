/*
 * Joins lists of texts, looks names up in them and measures how alike two names are. For the
 * score, names are split at spaces, reduced to ASCII letters and digits, and compared word by word
 * with the same equality that ZyFindName falls back on. ZyNormalizeWords works on a list that is
 * already split and changes it in place.
 */
#include "core/text/ZyStringList.h"

#include "core/text/ZyCharFilter.h"
#include "core/text/ZyCharacters.h"
#include "core/text/ZyNameComparison.h"

#include <algorithm>
#include <iterator>
#include <limits>

ZyString ZyJoin(const ZyStringList& texts, const ZyString& separator)
{
    ZyString result;
    // Comparing addresses instead of texts finds the first element even if an equal text comes
    // later.
    for (const ZyString& text : texts)
        result += &text == &texts.front() ? text : separator + text;
    return result;
}

std::optional<int> ZyFindName(const ZyStringList& names, const ZyString& name)
{
    // The exact search covers the whole list first, so an exact name wins over a merely equal one
    // that stands before it.
    auto found = std::ranges::find(names, name);
    if (found == names.end())
        found = std::ranges::find_if(names, [&](const ZyString& other) { return ZyAreNamesEqual(other, name); });
    return found == names.end() ? std::nullopt : std::optional(static_cast<int>(found - names.begin()));
}

namespace
{
ZyString GetLettersAndDigits(const ZyString& word)
{
    std::u16string result;
    std::ranges::copy_if(word, std::back_inserter(result),
                         [](char16_t character) { return ZyAccepts(ZyCharFilter::AlphaStrictFilter, character); });
    return result;
}

bool IsNumber(const ZyString& word) { return std::ranges::all_of(word, ZyIsDigit); }

ZyStringList GetWords(const ZyString& name)
{
    ZyStringList words = name.SplitByChar(u' ');
    std::erase(words, ZyString());
    std::ranges::transform(words, words.begin(), GetLettersAndDigits);
    return words;
}

std::ptrdiff_t CountCommonWords(const ZyStringList& a, const ZyStringList& b)
{
    return std::ranges::count_if(a, [&](const ZyString& word) {
        return std::ranges::any_of(b, [&](const ZyString& other) { return ZyAreNamesEqual(word, other); });
    });
}
} // namespace

void ZyNormalizeWords(ZyStringList& words)
{
    ZyStringList result;
    for (const ZyString& word : words)
    {
        const ZyString text = GetLettersAndDigits(word);
        // IsNumber is also true for an emptied word, which therefore adds nothing here, not even a
        // space. A number at the very front stays a word of its own.
        if (!result.empty() && IsNumber(text))
            result.back() += text.IsEmpty() ? text : " " + text;
        else if (!text.IsEmpty())
            result.push_back(text);
    }
    words = std::move(result);
}

int ZyGetWordMatchScore(const ZyString& a, const ZyString& b)
{
    const ZyStringList wordsA = GetWords(a);
    const ZyStringList wordsB = GetWords(b);
    const auto common = CountCommonWords(wordsA, wordsB);
    // This also holds when either name has no words, as 0 common words are then enough.
    if (common >= std::ssize(wordsA) || common >= std::ssize(wordsB))
        return std::numeric_limits<int>::max();
    int score = 0;
    // Each start in the first name is tried, so a long run counts again from its later words: "x b
    // c" and "b c y" score 4 for "b c" and 1 for "c", together 5. The step of at least 1 keeps the
    // loop moving where nothing matches.
    for (auto start = wordsA.begin(); start != wordsA.end(); ++start)
        for (auto word = wordsB.begin(); word != wordsB.end();)
        {
            const auto run = std::mismatch(start, wordsA.end(), word, wordsB.end(), ZyNameEqual()).second - word;
            score += static_cast<int>(run * run);
            word += std::max<std::ptrdiff_t>(run, 1);
        }
    return score;
}
