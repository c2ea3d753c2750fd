#include "gui/style/editor/ZyEditStyle.h"

#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/style/editor/ZyTexturedStyleConfiguration.h"

void ZyEditStyle(ZyControl& owner)
{
    // The Cancel of a second one would bring back what the first one has not confirmed.
    for (ZyWindow* window : ZyWindowSystem::GetWindows())
        if (window->IsOpen() && dynamic_cast<ZyStyleWindow*>(window))
            return window->Activate();

    ZyTexturedStyle& style = ZyStartStyle();
    ZyTexturedStyleConfiguration(style).ShowModal(&owner);
    ZyStoreStyleConfiguration(style);
}
