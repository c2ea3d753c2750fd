#pragma once

#include "gui/base/ZyControlContent.h"
#include "gui/base/windows/ZyModalValue.h"
#include "io/values/ZyValueRef.h"

class ZyButton;

/// Buttons that share one number, each standing for one value of it: only the button of the present value is on.
///
/// The buttons keep the group alive; this object is needed only to add them.
class ZyButtonGroup
{
public:
    explicit ZyButtonGroup(ZyValueRef<int> value);

    /// Makes the button switchable. Without a value it stands for the one that its description gives it.
    void Add(ZyButton& button, std::optional<int> switchedValue = {});

    int GetValue() const { return m_shared->value.Get(); }
    void SetValue(int value);

private:
    struct Shared
    {
        ZyValueRef<int> value;
        std::vector<ZyWeakPointer<ZyControl>> buttons;
    };
    std::shared_ptr<Shared> m_shared;
};

/// Clicked by releasing the left mouse button over it, or Enter, after its own press; and by the program.
///
/// Each click posts OnClick. A switchable button is on or off, and posts OnNotify before that. One with a modal value
/// closes its window when the handlers of OnClick have returned.
class ZyButton : public ZyControlContent
{
public:
    /// The standard buttons of dialogs, each with its caption, icon and modal value.
    enum class Kind
    {
        Ok,
        Cancel,
        Close,
        Yes,
        No,
        Process
    };

    explicit ZyButton(ZyString name = {}, ZyContentData content = ZyString());
    ZyButton(ZyString name, Kind kind);

    void Click(); ///< As if the user had.

    /// Makes it a plain push button again: no switch, in no group, without an answer, and not the default one.
    void SetNormalMode();

    // Switching.

    void SetSwitchable(bool isSwitchable) { m_isSwitchable = isSwitchable; }
    /// Makes the button switchable, with a variable of its owner's as its state.
    void BindCheck(ZyValueRef<bool> isOn);
    bool IsSwitched() const;
    /// Posts nothing. In a group, off counts only for a button that is on and can switch off.
    void SetCheck(bool isOn);
    bool IsDown() const { return IsSwitched() || m_isPressedByMouse || m_isPressedByKey; }
    /// Shown in place of the content while the button is on.
    void SetSwitchedContent(std::optional<ZyContentData> content);
    /// In a group: a click on the button that is on switches it off, and leaves the unswitched value.
    void SetCanSwitchOff(bool canSwitchOff) { m_canSwitchOff = canSwitchOff; }
    void SetUnswitchedValue(int value) { m_unswitchedValue = value; }

    // In dialogs.

    ZyModalValue GetModalValue() const { return m_modalValue; }
    void SetModalValue(ZyModalValue value) { m_modalValue = value; }
    /// Gets each Enter in its window that no other control wants, and shows that in bold.
    void SetDefaultButton();

    // A button of the type NoBackground is flat: only a wash of colour shows its state.

    enum class Wash
    {
        Never,
        WhenUsed, ///< Under the mouse, and while it is down.
        Always
    };
    void SetWash(Wash wash, ZyStdColor color = ZyStdColor::Shape);

    int GetReadableWidth() const override;
    ZyDrawState GetDrawState() const override;
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;

protected:
    void PaintBackground(ZyDrawer& drawer) override;
    const ZyContentData& GetShownContent() const override;

    /// What a click does.
    virtual void HandleClick();
    virtual void OnPushed() {} ///< The mouse or Enter went down while the other was up.
    /// The mouse or Enter let go. Not as a click when that happened beside the button, or the press was broken off.
    virtual void OnLetGo(bool isClick);

    void OnContentSet(ZyContentData& content) override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override { LetGo(m_isPressedByMouse, false); }
    bool OnKeyDown(const ZyKeyEvent& event) override;
    bool OnKeyUp(const ZyKeyEvent& event) override;
    void OnFocusLost() override { LetGo(m_isPressedByKey, false); }
    void OnHidden() override { LetGo(m_isPressedByKey, false); }
    void OnJoinWindow() override;
    bool OnWindowEvent(ZySystemEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Link; }

private:
    friend ZyButtonGroup;

    void Push(bool& isPressed);
    void LetGo(bool& isPressed, bool isClick);
    void ClickAndClose(const ZyOnClickParams& click);
    bool HasState() const { return m_isSwitchable || m_group; }
    bool IsWashed() const { return GetControlType() == ZyControlType::NoBackground && m_wash != Wash::Never; }

    ZyValueRef<bool> m_isOn; ///< Outside of a group.
    std::optional<ZyButtonGroup> m_group;
    int m_switchedValue = 0, m_unswitchedValue = -1;
    std::optional<ZyContentData> m_switchedContent;
    ZyModalValue m_modalValue = ZyModalValue::None;
    ZyEvent<ZyOnClickParams> m_onClosingClick;
    Wash m_wash = Wash::WhenUsed;
    ZyStdColor m_washColor = ZyStdColor::Shape;
    bool m_isSwitchable = false, m_canSwitchOff = false, m_isDefault = false;
    bool m_isPressedByMouse = false, m_isPressedByKey = false;
};

/// A wide button with an icon, a bold title and a line that explains it. Both texts are markup.
class ZyButtonWithInfo final : public ZyButton
{
public:
    ZyButtonWithInfo(ZyString name, const ZyString& title, const ZyString& info, std::optional<ZyStdIcon> icon = {});

protected:
    void OnContentSet(ZyContentData& content) override;
};
