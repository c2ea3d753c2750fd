#pragma once

#include "core/text/ZyString.h"

#include <optional>

using ZyStringList = std::vector<ZyString>;

/// The place of exactly that name; where there is none, of the first one that ZyCompareNames takes for equal.
std::optional<int> ZyFindName(const ZyStringList& names, const ZyString& name);

ZyString ZyJoin(const ZyStringList& texts, const ZyString& separator);

/// Prepares the words of a name for comparison: only ASCII letters and digits stay, emptied words go, and a number
/// joins the word before it ("Band 2").
void ZyNormalizeWords(ZyStringList& words);

/// How alike two names are: the squares of the lengths of all runs of common words. When all words of one name occur
/// in the other, it is the largest integer.
int ZyGetWordMatchScore(const ZyString& a, const ZyString& b);
