#include "gui/controls/ZyStatic.h"

#include "gui/base/layouts/ZyLayoutGrid.h"

#include <algorithm>

namespace
{
ZyContentData MakeWrapping(ZyContentData content)
{
    content.SetTextPlacement(content.GetTextPlacement() & ~ZyTextSingleLine);
    return content;
}
} // namespace

ZyStatic::ZyStatic(ZyString name, ZyContentData content, bool stretches)
    : ZyControlContent(std::move(name), std::move(content))
{
    SetControlType(ZyControlType::Static);
    SetPassive(true);
    SetTabStop(false);
    if (!stretches)
        GetPlacement().ratio.x = 0;
}

ZyStatic& ZyStatic::CreateLabel(ZyControl& parent, ZyContentData content, ZyControl& control)
{
    ZyLayout* last = parent.GetLastLayout();
    ZyLayout& layout = last ? *last : parent.AddLayout<ZyLayoutGrid>(2);
    auto& label = parent.AddChild<ZyStatic>(control.GetName() + "Label", std::move(content));
    label.GetPlacement().ratio = {0, 0};
    layout.AddControl(label);
    control.GetPlacement().ratio.x = 100;
    control.SetPartner(&label);
    layout.AddControl(control);
    return label;
}

void ZyStatic::MakeRoomFor(ZyContentData other)
{
    m_other = std::move(other);
    InvalidateMinimalSize();
}

ZySize ZyStatic::ComputeMinimalSize()
{
    ZySize size = ZyControlContent::ComputeMinimalSize();
    if (m_other)
        size.x = std::max(size.x, m_other->ComputeSize(GetDrawStyle()).x);
    return size;
}

ZyStaticMultiLine::ZyStaticMultiLine(ZyString name, ZyContentData content)
    : ZyStatic(std::move(name), MakeWrapping(std::move(content)), true)
{}
