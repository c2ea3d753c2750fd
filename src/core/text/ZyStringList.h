#pragma once

#include "core/text/ZyString.h"

using ZyStringList = std::vector<ZyString>;

ZyString Join(const ZyStringList& texts, const ZyString& separator);

/// Prepares the words of a name for comparison: only ASCII letters and digits stay, emptied words go, and a number
/// joins the word before it ("Band 2").
void NormalizeWords(ZyStringList& words);

/// How alike two names are: the squares of the lengths of all runs of common words. When all words of one name occur
/// in the other, it is the largest integer.
int GetWordMatchScore(const ZyString& a, const ZyString& b);
