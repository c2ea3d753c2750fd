#include "gui/base/ZyCaptionButton.h"

ZyCaptionButton::ZyCaptionButton(ZyString name, ZyContentData content, bool isSwitchable, ZyValueRef<bool> state)
    : m_name(std::move(name)), m_content(std::move(content)), m_state(std::move(state)), m_isSwitchable(isSwitchable)
{}

void ZyCaptionButton::SetContent(ZyContentData content)
{
    m_content = std::move(content);
    Refresh();
}

void ZyCaptionButton::SetSwitchedContent(std::optional<ZyContentData> content)
{
    m_switchedContent = std::move(content);
    Refresh();
}

void ZyCaptionButton::SetOn(bool isOn)
{
    if (m_state.Set(isOn))
        Refresh();
}

void ZyCaptionButton::BindState(ZyValueRef<bool> state)
{
    m_state = std::move(state);
    Refresh();
}

void ZyCaptionButton::Click(bool isOn)
{
    if (m_isSwitchable)
        SetOn(isOn);
    OnItem.Fire({{this}, this});
}
