// Any text is parsed as far as it goes, measured and drawn. Nothing is drawn outside of the clip rectangle.

#include "core/ZyException.h"
#include "richtext/ZySTML.h"
#include "support/RecordingDrawer.h"

#include <algorithm>
#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static ZyBitmap bitmap(ZySize{120, 100});
    static CountingStyle style;
    static ZyDrawer drawer(bitmap, style);

    const ZyString markup(std::string_view(reinterpret_cast<const char*>(data), size));
    ZySTML document(size % 7 == 0);
    try
    {
        document.SetText(markup);
    }
    catch (const ZyException&)
    {
        // What came before the fault is shown.
    }
    const int height = document.ComputeLeastSize(style).y;
    const int narrowest = document.ComputeMinimalWidth(style, height);
    for (const int width : {0, 9, 120, narrowest})
    {
        const int needed = document.Measure(style, width).y;
        for (const ZyRect& clip : {ZyRect{0, 1, 119, 99}, ZyRect{0, 300, 119, 399}}) // The second leaves nothing.
        {
            bitmap.SetClipRect(clip);
            document.Draw(drawer, ZyRect::FromSize(0, 0, width, 100));
            document.Draw(drawer, ZyRect::FromSize(0, 100 - needed, width, needed), ZyStdFont::Own, {}, true);
        }
    }
    if (std::any_of(bitmap.GetRow(0), bitmap.GetRow(1), [](ZyColor pixel) { return pixel != ZyColor(); }))
        std::abort();
    ZySTML::ConvertToHTML(markup);
    return 0;
}
