#include "gui/controls/ZyCheckBox.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "io/ZyXMLItem.h"
#include "richtext/ZyFormatMarkup.h"

#include <utility>

namespace
{
using enum ZyCheckBoxState;

ZyCheckBoxState ToState(int number) { return static_cast<ZyCheckBoxState>(std::clamp(number, 0, 2)); }

ZyCheckBoxState ReadState(const ZyXMLItem& item, const ZyString& name, ZyCheckBoxState missing)
{
    return ToState(item.GetAttributeInt(name, static_cast<int>(missing)));
}
} // namespace

void ZyCheckBoxGroup::Add(ZyCheckBox& box)
{
    if (GetCurrent())
        box.SetOwnState(Off);
    m_boxes->emplace_back(&box);
    box.m_group = *this;
    box.Invalidate();
}

ZyCheckBox* ZyCheckBoxGroup::GetCurrent() const
{
    const auto found = std::ranges::find_if(*m_boxes, [](const auto& box) { return box && box->GetState() != Off; });
    return found != m_boxes->end() ? found->Get() : nullptr;
}

/// An owner that hears of the change may delete the boxes, or add others.
void ZyCheckBoxGroup::Choose(const ZyCheckBox& chosen) const
{
    for (const auto& box : Boxes(*m_boxes))
        if (const ZyControlHold hold(box.Get()); box)
            box->SetOwnState(box.Get() == &chosen ? On : Off);
}

ZyCheckBox::ZyCheckBox(ZyString name, ZyContentData content, ZyValueRef<ZyCheckBoxState> state)
    : ZyControlContent(std::move(name), std::move(content)), m_state(std::move(state)), m_defaultState(GetState())
{
    SetControlType(ZyControlType::CheckBox);
    SetHoverFeedback(true);
    GetPlacement().ratio.y = 0;
}

/// An owner's variable may hold any number.
ZyCheckBoxState ZyCheckBox::GetState() const { return ToState(static_cast<int>(m_state.Get())); }

bool ZyCheckBox::SetOwnState(ZyCheckBoxState state)
{
    const bool isChanged = m_state.Set(state);
    if (isChanged)
        Invalidate();
    return isChanged;
}

void ZyCheckBox::SetState(ZyCheckBoxState state)
{
    if (!m_group)
        SetOwnState(state);
    else if (state != GetState())
        m_group->Choose(*this);
}

void ZyCheckBox::BindState(ZyValueRef<ZyCheckBoxState> state)
{
    m_state = std::move(state);
    Invalidate();
}

void ZyCheckBox::Toggle()
{
    const ZyCheckBoxState state = GetState();
    SetState(state == Off ? On : state == On && m_isThreeState ? Grayed : Off);
    PostNotify();
}

bool ZyCheckBox::OnPress(const ZyMouseEvent& event)
{
    if (event.IsLeft() && GetVisibleRect().Contains(event.position))
        Toggle();
    return event.IsLeft();
}

bool ZyCheckBox::OnKeyDown(const ZyKeyEvent& event)
{
    if (event.key == ZyKeyEnter)
        Toggle();
    return event.key == ZyKeyEnter;
}

void ZyCheckBox::SetStateImage(ZyCheckBoxState state, const ZyBitmap* picture, std::uint8_t opacity)
{
    m_images.at(static_cast<std::size_t>(state)) = {picture, opacity};
    Invalidate();
}

ZyCheckMark ZyCheckBox::GetCheckMark() const
{
    const Image& image = m_images[static_cast<std::size_t>(GetState())];
    return {GetState(), m_group.has_value(), image.picture, image.opacity};
}

int ZyCheckBox::GetMarkWidth() const { return GetStyle().GetMetric(ZyStyleMetric::CheckBoxIconSize); }

ZySize ZyCheckBox::ComputeMinimalSize() { return ZyControlContent::ComputeMinimalSize() + ZySize{GetMarkWidth(), 0}; }

void ZyCheckBox::AdjustMargins(ZyRect& client, ZyRect& layout)
{
    client.x1 += GetMarkWidth();
    layout.x1 += GetMarkWidth();
}

void ZyCheckBox::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyCheckBoxAttributes attributes;
    ZyControlContent::LoadFromXml(item);
    m_isThreeState = item.GetAttributeBool(attributes.isThreeState, m_isThreeState);
    m_defaultState = ReadState(item, attributes.defaultState, m_defaultState);
    SetState(ReadState(item, attributes.state, GetState()));
}

void ZyCheckBox::LoadState(const ZyXMLItem& state)
{
    ZyControlContent::LoadState(state);
    const ZyCheckBoxState stored = ReadState(state, "check", m_defaultState);
    // In a group, the box that was on speaks for all.
    if (stored != Off || !m_group)
        SetState(stored);
}

bool ZyCheckBox::StoreState(ZyXMLItem& state) const
{
    ZyControlContent::StoreState(state);
    state.SetAttributeInt("check", static_cast<int>(GetState()));
    return true;
}

ZyCheckBoxWithInfo::ZyCheckBoxWithInfo(ZyString name, const ZyString& title, const ZyString& info,
                                       ZyValueRef<ZyCheckBoxState> state)
    : ZyCheckBox(std::move(name), ZyString(), std::move(state))
{
    ZyContentData content = ZyContentData::CreateFromSTML(ZyMakeTitledMarkup(title, info));
    content.SetAlignment(ZyAlignment::LeftCenter);
    SetContent(std::move(content));
}

ZySize ZyCheckBoxWithInfo::ComputeMinimalSize() { return ZyMax(ZyCheckBox::ComputeMinimalSize(), {0, m_height}); }

void ZyCheckBoxWithInfo::UpdatePlacement()
{
    ZyCheckBox::UpdatePlacement();
    const int height = GetContent().ComputeHeight(GetDrawStyle(), GetClientRect().GetWidth());
    if (std::exchange(m_height, height) != height)
        GetWindow()->MeasureAfterPlacing();
}
