// A button for each window that configures the style, which tells how it ended. Nothing is kept for the next start.

#include "gallery/PageParts.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/style/editor/ZyBaseStyleConfiguration.h"
#include "gui/style/editor/ZyTexturedStyleConfiguration.h"

namespace
{
template <typename Window>
void AddOpener(ZyControl& page, const char* name, const ZyGalleryLog& log)
{
    AddAskingButton(page, log, name, [&page] {
        Window window(ZyStartStyle());
        const bool isAccepted = window.ShowModal(&page) == ZyModalValue::Ok;
        return ZyString(window.IsChanged() ? "changed" : "unchanged") + (isAccepted ? ", accepted" : ", cancelled");
    });
}
} // namespace

void FillStylePage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({400, 0});
    AddOpener<ZyTexturedStyleConfiguration>(page, "Style", log);
    AddOpener<ZyBaseStyleConfiguration>(page, "Definition", log);
}
