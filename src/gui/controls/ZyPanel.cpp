#include "gui/controls/ZyPanel.h"

ZyPanel::ZyPanel(ZyString name, bool hasFrame) : ZyControl(std::move(name))
{
    SetControlType(hasFrame ? ZyControlType::Panel : ZyControlType::Empty);
    SetPassive(true);
    SetTabStop(false);
}

ZyContainer::ZyContainer(ZyString name) : ZyPanel(std::move(name), false) { SetHelpContainer(true); }

ZySpacer::ZySpacer(ZyString name, ZySize size) : ZyPanel(std::move(name), false)
{
    SetMinimalClientSize(size);
    GetPlacement().ratio = {0, 0};
}
