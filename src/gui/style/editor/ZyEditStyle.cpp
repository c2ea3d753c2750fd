#include "gui/style/editor/ZyEditStyle.h"

#include "core/ZyException.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/style/editor/ZyTexturedStyleConfiguration.h"

namespace
{
void Store(const ZyTexturedStyle& style, ZyControl& owner)
try
{
    ZyStoreStyleConfiguration(style);
}
catch (const ZyException& failure)
{
    owner.ShowError(failure.GetMessage());
}
} // namespace

void ZyEditStyle(ZyControl& owner)
{
    // The Cancel of a second one would bring back what the first one has not confirmed.
    for (ZyWindow* window : ZyWindowSystem::GetWindows())
        if (window->IsOpen() && dynamic_cast<ZyStyleWindow*>(window))
            return window->Activate();

    ZyTexturedStyle& style = ZyStartStyle();
    ZyTexturedStyleConfiguration window(style);
    // Not after ShowModal: that waits for dialogs of other editors, too, and the host may have ended by then.
    window.OnClose.Connect(owner, [&] {
        if (window.GetResult() == ZyModalValue::Ok)
            Store(style, owner);
    });
    window.ShowModal(&owner);
}
