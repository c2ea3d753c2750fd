// Each four bytes of the input change one byte of a real font: three say where, one what it becomes.

#include "core/ZyException.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "drawing/ZyFont.h"

#include <fstream>
#include <iterator>

namespace
{
const std::string& GetRealFont()
{
    // The file is read only once in the process. MakeFont works on a copy, so the changes of one
    // input do not reach the next.
    static const std::string font = [] {
        std::ifstream file(ZySystemFonts::Find("DejaVu Sans Mono", false, false, false).file, std::ios::binary);
        return std::string((std::istreambuf_iterator<char>(file)), {});
    }();
    return font;
}

std::string MakeFont(std::span<const std::uint8_t> changes)
{
    std::string font = GetRealFont();
    // The position comes with its lowest byte first and wraps at the size of the font: 1, 2, 0
    // stands for 1 + 512 = 513. Up to three bytes left at the end are ignored.
    for (; changes.size() >= 4; changes = changes.subspan(4))
        font[static_cast<std::size_t>(changes[0] | changes[1] << 8 | changes[2] << 16) % font.size()] =
            static_cast<char>(changes[3]);
    return font;
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // Declared before the font, so the bytes outlive it even if it keeps pointing into them.
    const std::string contents = MakeFont({data, size});
    ZyBitmap bitmap(ZySize{100, 40});
    try
    {
        ZyFont font;
        font.LoadFromMemory(std::as_bytes(std::span(contents)));
        font.SetSize(12);
        // Loading does not reach everything, so some text is drawn as well, which makes use of the
        // changed glyph data.
        ZyDrawerToZyBitmap(bitmap).AlignedTextOut(font, bitmap.GetBounds(), "Az 0g", 0, {1, 2, 3, 255},
                                                  ZyColorOp::Alphablend);
    }
    catch (const ZyException&)
    {}
    return 0;
}
