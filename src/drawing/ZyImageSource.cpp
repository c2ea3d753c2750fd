/*
 * Finds the bitmap for whichever alternative the source holds, asking the style or the callback
 * anew at each call.
 */
#include "drawing/ZyImageSource.h"

#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawStyle.h"

namespace
{
const ZyBitmap noBitmap;
} // namespace

const ZyBitmap& ZyImageSource::Get(const ZyDrawStyle& style) const
{
    const ZyBitmap* found = nullptr;
    if (const auto* icon = std::get_if<ZyStdIcon>(&m_source))
        found = &style.GetStdIcon(*icon);
    else if (const auto* bitmap = std::get_if<ZyStdBitmap>(&m_source))
        found = &style.GetStdBitmap(*bitmap);
    else if (const auto* shared = std::get_if<std::shared_ptr<const ZyBitmap>>(&m_source))
        found = shared->get();
    else if (const auto* callback = std::get_if<Callback>(&m_source))
        found = (*callback)();
    // An empty source, a null shared pointer and a callback that returns null all end here.
    return found ? *found : noBitmap;
}
