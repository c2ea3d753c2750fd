#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"

class ZyButton;
class ZyEdit;

/// Keys on the screen that type into an edit, and give it the focus. It has those that the edit's filter and lines can
/// use.
class ZyKeyboardControl final : public ZyControl
{
public:
    /// When the edit is gone, the keys do nothing.
    explicit ZyKeyboardControl(ZyEdit& edit, ZyString name = "Keyboard");

    /// A small picture of a keyboard, for the button that opens one.
    static ZyContentData CreateIcon();

private:
    enum class CapsMode
    {
        Auto, ///< Capitals begin sentences.
        Locked,
        Off,
    };

    class Group;

    void AddCapsModes(const Group& column);
    void AddLetters(const Group& column);
    void AddSpecialKeys(const Group& column);
    void AddKeyRows(const Group& column, std::initializer_list<const char*> rows);
    void AddKeyRow(const Group& column, const ZyString& characters, int halfKeysIndent = 0);
    ZyButton& AddCharacterKey(const Group& row, ZyString name, char16_t character);

    bool WantsCapital() const;
    void TypeCharacter(char16_t character);
    void PressKey(ZyKey key);
    void SendToEdit(ZySystemEvent::Type type, std::uint32_t key);

    ZyWeakPointer<ZyEdit> m_edit;
    CapsMode m_capsMode = CapsMode::Auto;
};
