#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyOnItemParams.h"
#include "io/values/ZyValueRef.h"

/// Describes a button in a control's caption; the style makes the control that shows it.
///
/// Belongs to the GUI thread, and to the control that it was given to with AddContent.
class ZyCaptionButton final : public ZyEventTarget
{
public:
    /// A switchable one stays on or off, in a variable of its own or in one that must outlive it.
    ZyCaptionButton(ZyString name, ZyContentData content, bool isSwitchable = false, ZyValueRef<bool> state = {});

    const ZyString& GetName() const { return m_name; }
    const ZyContentData& GetContent() const { return m_content; }
    void SetContent(ZyContentData content);
    /// Shown in place of the content while it is on.
    const std::optional<ZyContentData>& GetSwitchedContent() const { return m_switchedContent; }
    void SetSwitchedContent(std::optional<ZyContentData> content);
    const ZyString& GetHelp() const { return m_help; }
    void SetHelp(ZyString markup) { Change(m_help, std::move(markup)); }

    bool IsVisible() const { return m_isVisible; }
    void Show(bool isVisible) { Change(m_isVisible, isVisible); }
    bool IsEnabled() const { return m_isEnabled; }
    void Enable(bool isEnabled) { Change(m_isEnabled, isEnabled); }
    /// A gap sets it apart from the buttons on its right.
    bool IsSeparated() const { return m_isSeparated; }
    void SetSeparated(bool isSeparated) { Change(m_isSeparated, isSeparated); }

    bool IsSwitchable() const { return m_isSwitchable; }
    /// A click can switch it off again, as it can at first.
    bool CanSwitchOff() const { return m_canSwitchOff; }
    void SetCanSwitchOff(bool canSwitchOff) { Change(m_canSwitchOff, canSwitchOff); }
    bool IsOn() const { return m_state.Get(); }
    void SetOn(bool isOn); ///< Fires no OnItem.
    void BindState(ZyValueRef<bool> state);
    /// Switchable ones are stored with the state of their control. Off for what is stored elsewhere: a parameter.
    bool StoresState() const { return m_isSwitchable && m_storesState; }
    void SetStoresState(bool stores) { m_storesState = stores; }

    /// The control that shows it just now, or null: a menu opens below it.
    ZyControl* GetControl() const { return m_control.Get(); }
    void SetControl(ZyControl& control) { m_control = &control; }
    /// For the control that shows it: takes that control's state and fires OnItem, which may destroy the button.
    void Click(bool isOn);
    /// Fires OnChanged, as after a change of the bound variable.
    void Refresh() { OnChanged.Fire({this}); }

    ZyEvent<ZyOnItemParams<ZyCaptionButton*>> OnItem; ///< The user has clicked it.
    ZyEvent<ZyEventParams> OnChanged;                 ///< For the control that shows it.

private:
    template <typename T>
    void Change(T& member, T value)
    {
        if (member == value)
            return;
        member = std::move(value);
        Refresh();
    }

    ZyString m_name, m_help;
    ZyContentData m_content;
    std::optional<ZyContentData> m_switchedContent;
    ZyValueRef<bool> m_state;
    ZyWeakPointer<ZyControl> m_control;
    bool m_isSwitchable;
    bool m_isVisible = true, m_isEnabled = true, m_isSeparated = false, m_canSwitchOff = true, m_storesState = true;
};
