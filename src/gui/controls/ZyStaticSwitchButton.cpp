#include "gui/controls/ZyStaticSwitchButton.h"

ZyStaticSwitchButton::ZyStaticSwitchButton(ZyString name, ZyContentData content, ZyValueRef<bool> isOn)
    : ZyStatic(std::move(name), std::move(content)), m_isOn(std::move(isOn))
{
    SetPassive(false);
}

void ZyStaticSwitchButton::Paint(ZyDrawer& drawer)
{
    constexpr std::uint8_t bright = 255, dim = 140;
    ZyContentData content = GetContent();
    content.SetTextOpacity(IsSwitched() ? bright : dim);
    content.Draw(drawer, GetClientRect());
}

bool ZyStaticSwitchButton::OnPress(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    m_isOn.Set(!IsSwitched());
    Invalidate();
    PostNotify();
    return true;
}
