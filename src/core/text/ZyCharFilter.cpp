#include "core/text/ZyCharFilter.h"

#include "core/text/ZyCharacters.h"

namespace
{
bool IsLetter(char16_t character, char16_t last = u'z')
{
    const int lower = character | 0x20;
    return lower >= u'a' && lower <= last;
}
} // namespace

bool ZyAccepts(ZyCharFilter filter, char16_t character)
{
    switch (filter)
    {
    case ZyCharFilter::AllFilter:
        return true;
    case ZyCharFilter::LettersFilter:
        return IsLetter(character);
    case ZyCharFilter::AlphaStrictFilter:
        return IsLetter(character) || ZyIsDigit(character);
    case ZyCharFilter::AlphaFilter:
        return IsLetter(character) || ZyAccepts(ZyCharFilter::IntegerFilter, character) || character == u'.' ||
               character == u' ';
    case ZyCharFilter::IntegerFilter:
        return ZyIsDigit(character) || character == u'-';
    case ZyCharFilter::FloatFilter:
        return ZyAccepts(ZyCharFilter::IntegerFilter, character) || character == u'.' || character == u',';
    case ZyCharFilter::IntegerHexaFilter:
        return ZyIsDigit(character) || IsLetter(character, u'f');
    }
    return false;
}

std::uint8_t ZyGetKeyGroups(ZyCharFilter filter)
{
    switch (filter)
    {
    case ZyCharFilter::AllFilter:
        return ZyLetterKeys | ZyDigitKeys | ZyPunctuationKeys | ZyOtherKeys;
    case ZyCharFilter::LettersFilter:
        return ZyLetterKeys;
    case ZyCharFilter::AlphaStrictFilter:
        return ZyLetterKeys | ZyDigitKeys;
    case ZyCharFilter::AlphaFilter:
        return ZyLetterKeys | ZyDigitKeys | ZyPunctuationKeys;
    case ZyCharFilter::IntegerFilter:
        return ZyDigitKeys;
    case ZyCharFilter::FloatFilter:
        return ZyDigitKeys | ZyPunctuationKeys;
    case ZyCharFilter::IntegerHexaFilter:
        return ZyDigitKeys | ZyHexaLetterKeys;
    }
    return 0;
}
