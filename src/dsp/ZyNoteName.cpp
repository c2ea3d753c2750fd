#include "dsp/ZyNoteName.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyUnitTexts.h"

#include <cmath>
#include <optional>

namespace
{
struct Note
{
    int number; ///< In semitones, from the C a hundred octaves below C0 on.
    int cents;
};

std::optional<Note> FindNote(double frequency)
{
    constexpr int semitonesToReference = 60 + 1200;
    const double reference = 440 * std::pow(2, 0.25); // C5
    const double semitones = 12 * std::log2(frequency / reference) + semitonesToReference;
    const double nearest = std::floor(semitones + 0.5);
    if (!(nearest >= 0) || nearest > 10'000)
        return std::nullopt;
    return Note{static_cast<int>(nearest), static_cast<int>(std::floor((semitones - nearest) * 100 + 0.5))};
}

ZyString GetName(const Note& note)
{
    return ZyFormat("{0}{1}", zyNoteNames.GetName(note.number % 12), note.number / 12 - 100);
}
} // namespace

ZyString ZyGetNoteName(double frequency)
{
    const std::optional<Note> note = FindNote(frequency);
    return note ? GetName(*note) : ZyString();
}

ZyString ZyFormatNoteName(double frequency)
{
    const std::optional<Note> note = FindNote(frequency);
    return note ? ZyFormat("{0} ({1+} cents)", GetName(*note), note->cents) : ZyString();
}
