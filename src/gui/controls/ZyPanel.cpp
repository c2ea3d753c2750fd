#include "gui/controls/ZyPanel.h"

ZyPanel::ZyPanel(ZyString name, bool hasFrame) : ZyControl(std::move(name))
{
    SetControlType(hasFrame ? ZyControlType::Panel : ZyControlType::Empty);
    SetPassive(true);
    SetTabStop(false);
}

ZySpacer::ZySpacer(ZyString name, ZySize size) : ZyContainer(std::move(name))
{
    SetMinimalClientSize(size);
    GetPlacement().ratio = {0, 0};
}
