// Any bytes are text in every encoding, and a pattern for any arguments.

#include "Require.h"
#include "core/ZyException.h"
#include "core/text/ZyEncoding.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyScanner.h"

namespace
{
// The first round trip may lose what the encoding cannot hold, so the text that comes back may
// differ but may not be longer. From then on nothing more may be lost, so a second round trip must
// give the same text.
void CheckEncoding(const ZyEncoding& encoding, std::string_view bytes)
{
    const ZyString text = encoding.Decode(bytes);
    const ZyString again = encoding.Decode(encoding.Encode(text));
    Require(again.GetLength() <= text.GetLength());
    Require(encoding.Decode(encoding.Encode(again)) == again);
    Require(ZyAreNamesEqual(text, text.ToUpper()) && ZyHashName(text) == ZyHashName(text.ToUpper()));
}

// Only a ZyException counts as a refusal. Anything else that is thrown ends the run.
void CheckPattern(const ZyString& pattern)
{
    try
    {
        const ZyString text = ZyFormat(pattern, "text", -5, 1e300, 7u);
        double number = 0;
        std::int32_t integer = 0;
        // The formatted text is read back with its own pattern, then the two change places, so the
        // scanner also meets a text that was not made for its pattern.
        ZyScanner(pattern, text).ReadDouble(number).ReadInt32(integer);
        ZyScanner(text, pattern).ReadInt32(integer);
    }
    catch (const ZyException&)
    {}
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string_view bytes(reinterpret_cast<const char*>(data), size);
    for (const char* name : {"utf-8", "utf-16", "", "greek"})
        CheckEncoding(ZyEncoding::GetCodec(name), bytes);
    CheckPattern(bytes);
    // As UTF-16 two bytes make one unit, which brings in characters that the bytes as they stand
    // seldom give.
    CheckPattern(ZyEncoding::GetCodec("utf-16").Decode(bytes));
    return 0;
}
