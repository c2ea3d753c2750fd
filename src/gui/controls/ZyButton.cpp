#include "gui/controls/ZyButton.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "io/ZyXMLItem.h"
#include "richtext/ZyFormatMarkup.h"

#include <utility>

namespace
{
struct StandardButton
{
    const char* caption;
    ZyStdIcon icon;
    ZyModalValue modalValue;
};

/// In the order of ZyButton::Kind.
constexpr StandardButton standardButtons[] = {
    {"Ok", ZyStdIcon::Ok, ZyModalValue::Ok},
    {"Cancel", ZyStdIcon::Cancel, ZyModalValue::Cancel},
    {"Close", ZyStdIcon::Cancel, ZyModalValue::Cancel},
    {"Yes", ZyStdIcon::Ok, ZyModalValue::Yes},
    {"No", ZyStdIcon::Cancel, ZyModalValue::No},
    {"Process", ZyStdIcon::Process, ZyModalValue::None},
};
} // namespace

ZyButtonGroup::ZyButtonGroup(ZyValueRef<int> value) : m_shared(std::make_shared<Shared>())
{
    m_shared->value = std::move(value);
}

void ZyButtonGroup::Add(ZyButton& button, std::optional<int> switchedValue)
{
    m_shared->buttons.emplace_back(&button);
    button.m_group = *this;
    button.m_switchedValue = switchedValue.value_or(button.m_switchedValue);
    button.SetSwitchable(true);
    button.Invalidate();
}

void ZyButtonGroup::SetValue(int value)
{
    if (!m_shared->value.Set(value))
        return;
    for (const auto& button : m_shared->buttons)
        if (button)
            button->Invalidate();
}

ZyButton::ZyButton(ZyString name, ZyContentData content) : ZyControlContent(std::move(name))
{
    SetControlType(ZyControlType::Button);
    SetHoverFeedback(true);
    SetPostsMouseClicks(false);
    SetContent(std::move(content));
    m_onClosingClick.Connect(*this, &ZyButton::ClickAndClose);
}

ZyButton::ZyButton(ZyString name, Kind kind) : ZyButton(std::move(name))
{
    const StandardButton& standard = standardButtons[static_cast<std::size_t>(kind)];
    ZyContentData content(ZyTranslate(standard.caption));
    content.SetImage(standard.icon);
    SetContent(std::move(content));
    m_modalValue = standard.modalValue;
}

void ZyButton::SetNormalMode()
{
    LetGo(m_isPressedByMouse, false);
    LetGo(m_isPressedByKey, false);
    m_isSwitchable = m_canSwitchOff = m_isDefault = false;
    m_isOn = ZyValueRef<bool>();
    m_group.reset();
    m_switchedValue = 0;
    m_unswitchedValue = -1;
    m_switchedContent.reset();
    m_modalValue = ZyModalValue::None;
    SetWash(Wash::WhenUsed);
    SetControlType(ZyControlType::Button);
}

// Clicking.

void ZyButton::Click() { HandleClick(); }

void ZyButton::HandleClick()
{
    if (m_isSwitchable)
    {
        SetCheck(!IsSwitched());
        PostNotify();
    }
    const auto& event = m_modalValue == ZyModalValue::None ? OnClick : m_onClosingClick;
    event.Post({{this}, GetWindowPosition() + GetMousePosition()});
}

/// In one go: a closing that was posted on its own would run inside a handler's message box, and take that away.
void ZyButton::ClickAndClose(const ZyOnClickParams& click)
{
    const ZyWeakPointer window(GetWindow());
    const ZyModalValue answer = m_modalValue;
    OnClick.Fire(click);
    if (window)
        window->Close(answer);
}

void ZyButton::Push(bool& isPressed)
{
    const bool wasHeld = m_isPressedByMouse || m_isPressedByKey;
    isPressed = true;
    if (wasHeld)
        return;
    Invalidate();
    OnPushed();
}

void ZyButton::LetGo(bool& isPressed, bool isClick)
{
    if (!std::exchange(isPressed, false))
        return;
    Invalidate();
    OnLetGo(isClick);
}

void ZyButton::OnLetGo(bool isClick)
{
    if (isClick)
        HandleClick();
}

bool ZyButton::OnPress(const ZyMouseEvent& event)
{
    if (event.IsLeft())
        Push(m_isPressedByMouse);
    return event.IsLeft();
}

bool ZyButton::OnRelease(const ZyMouseEvent& event)
{
    if (event.IsLeft())
        LetGo(m_isPressedByMouse, GetVisibleRect().Contains(event.position));
    return event.IsLeft();
}

bool ZyButton::OnKeyDown(const ZyKeyEvent& event)
{
    if (event.key != ZyKeyEnter || !IsEnabled() || !IsShowing())
        return false;
    Push(m_isPressedByKey);
    return true;
}

/// An Enter that went down elsewhere, such as the one that opened this window, is no click.
bool ZyButton::OnKeyUp(const ZyKeyEvent& event)
{
    if (event.key != ZyKeyEnter || !m_isPressedByKey)
        return false;
    LetGo(m_isPressedByKey, IsEnabled());
    return true;
}

void ZyButton::SetDefaultButton()
{
    SetFont(ZyStdFont::Bold);
    if (!std::exchange(m_isDefault, true) && GetWindow())
        GetWindow()->AddListener(*this);
}

void ZyButton::OnJoinWindow()
{
    if (m_isDefault)
        GetWindow()->AddListener(*this);
}

bool ZyButton::OnWindowEvent(ZySystemEvent& event)
{
    if (event.type == ZySystemEvent::WindowFocus && !event.gained)
        LetGo(m_isPressedByKey, false);
    if (m_isDefault && event.type == ZySystemEvent::KeyDown)
        return OnKeyDown(ToKeyEvent(event));
    return m_isDefault && event.type == ZySystemEvent::KeyUp && OnKeyUp(ToKeyEvent(event));
}

// Switching.

void ZyButton::BindCheck(ZyValueRef<bool> isOn)
{
    m_isOn = std::move(isOn);
    m_isSwitchable = true;
    Invalidate();
}

bool ZyButton::IsSwitched() const { return m_group ? m_group->GetValue() == m_switchedValue : m_isOn.Get(); }

void ZyButton::SetCheck(bool isOn)
{
    if (isOn == IsSwitched())
        return;
    if (!m_group)
        m_isOn.Set(isOn);
    else if (isOn || m_canSwitchOff)
        m_group->SetValue(isOn ? m_switchedValue : m_unswitchedValue);
    Invalidate();
}

// The look.

void ZyButton::OnContentSet(ZyContentData& content) { content.SetAlignment(ZyAlignment::Center); }

void ZyButton::SetSwitchedContent(std::optional<ZyContentData> content)
{
    m_switchedContent = std::move(content);
    if (m_switchedContent)
        OnContentSet(*m_switchedContent);
    Invalidate();
}

const ZyContentData& ZyButton::GetShownContent() const
{
    return m_switchedContent && IsSwitched() ? *m_switchedContent : GetContent();
}

/// A trace of the margins stays, or the text would lie on the button's edge.
int ZyButton::GetReadableWidth() const
{
    const ZySize content = ZyContentData(GetShownContent()).SetBorders({2, 0}).ComputeSize(GetDrawStyle());
    return GetStyle().ClientToControlSize(*this, content).x;
}

void ZyButton::SetWash(Wash wash, ZyStdColor color)
{
    m_wash = wash;
    m_washColor = color;
    Invalidate();
}

ZyDrawState ZyButton::GetDrawState() const
{
    ZyDrawState state = ZyControlContent::GetDrawState();
    state.isPressed = IsDown();
    state.isInverted = state.isPressed && IsWashed();
    return state;
}

void ZyButton::PaintBackground(ZyDrawer& drawer)
{
    if (GetControlType() != ZyControlType::NoBackground)
        return ZyControlContent::PaintBackground(drawer);
    const ZyDrawState state = drawer.GetState();
    if (!IsWashed() || !(state.isPressed || state.isHovered || m_wash == Wash::Always))
        return;
    // The colours of a button that is down are inverted, so its wash is turned back to contrast with its text.
    const ZyColor color = drawer.GetStdColor(m_washColor);
    const ZyColor wash = state.isPressed ? color.Inverted().Faded(230) : color.Faded(state.isHovered ? 30 : 10);
    drawer.FillRectangle(GetBounds(), wash.Faded(drawer.GetStateAlpha()), ZyColorOp::Alphablend);
}

// Descriptions and stored state.

void ZyButton::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyButtonAttributes attributes;
    ZyControlContent::LoadFromXml(item);
    if (item.GetAttributeBool(attributes.isDefault, false))
        SetDefaultButton();
    m_isSwitchable = item.GetAttributeBool(attributes.isSwitchable, m_isSwitchable);
    m_canSwitchOff = item.GetAttributeBool(attributes.canSwitchOff, m_canSwitchOff);
    m_switchedValue = item.GetAttributeInt(attributes.switchedValue, m_switchedValue);
    m_unswitchedValue = item.GetAttributeInt(attributes.unswitchedValue, m_unswitchedValue);
    SetCheck(item.GetAttributeBool(attributes.isSwitched, IsSwitched()));
    if (const ZyString* name = item.FindAttribute(attributes.modalValue))
        m_modalValue = attributes.modalValue.choices->Parse<ZyModalValue>(*name);
    if (item.HasAttribute(attributes.showsBackground))
        SetControlType(item.GetAttributeBool(attributes.showsBackground, true) ? ZyControlType::Button
                                                                               : ZyControlType::NoBackground);
}

void ZyButton::LoadState(const ZyXMLItem& state)
{
    ZyControlContent::LoadState(state);
    const bool isOn = state.GetAttributeBool("switched", IsSwitched());
    // In a group, the button that was on speaks for all.
    if (HasState() && (isOn || !m_group))
        SetCheck(isOn);
}

bool ZyButton::StoreState(ZyXMLItem& state) const
{
    if (HasState())
        state.SetAttributeInt("switched", IsSwitched());
    return ZyControlContent::StoreState(state) || HasState();
}

ZyButtonWithInfo::ZyButtonWithInfo(ZyString name, const ZyString& title, const ZyString& info,
                                   std::optional<ZyStdIcon> icon)
    : ZyButton(std::move(name))
{
    const ZyString picture =
        icon ? ZyFormat("<img icon={0} align=center valign=center>", zyStdIconNames.GetName(*icon)) : ZyString();
    SetContent(ZyContentData::CreateFromSTML(
        ZyFormat("<tr padding=0 cellspaces=0 height=100%><td valign=center width=MaxStdIconSizeX padding=3>{0}</td>"
                 "<td valign=center autosize=1>{1}</td></tr>",
                 picture, ZyMakeTitledMarkup(title, info))));
}

void ZyButtonWithInfo::OnContentSet(ZyContentData& content) { content.SetAlignment(ZyAlignment::LeftCenter); }
