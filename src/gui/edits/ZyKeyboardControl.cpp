#include "gui/edits/ZyKeyboardControl.h"

#include "core/text/ZyCharacters.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyAlphaMask.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyPanel.h"
#include "gui/edits/ZyEdit.h"

#include <algorithm>
#include <span>

namespace
{
// clang-format off
constexpr std::string_view keyboardPicture[] = {
    "###################",
    "###################",
    "##               ##",
    "## # # # # # # # ##",
    "##               ##",
    "##  # # # # # #  ##",
    "##               ##",
    "##   #########   ##",
    "##               ##",
    "###################",
    "###################",
};
constexpr std::string_view backspacePicture[] = {
    "   #         ",
    "  ##         ",
    " ###         ",
    "#############",
    " ###         ",
    "  ##         ",
    "   #         ",
};
constexpr std::string_view enterPicture[] = {
    "            #",
    "   #        #",
    "  ##        #",
    " ###        #",
    "#############",
    " ###         ",
    "  ##         ",
    "   #         ",
};
// clang-format on

std::shared_ptr<const ZyAlphaMask> MakeMask(std::span<const std::string_view> rows)
{
    const auto mask =
        std::make_shared<ZyAlphaMask>(ZySize{static_cast<int>(rows.front().size()), static_cast<int>(rows.size())});
    for (int y = 0; const std::string_view row : rows)
        std::ranges::transform(row, mask->GetRow(y++),
                               [](char pixel) -> std::uint8_t { return pixel == ' ' ? 0 : 255; });
    return mask;
}

constexpr int keyGap = 4, comfortableSize = 26;

/// As wide as a finger, unless the largest keyboard would be wider than the screen. Before the style scales it.
int ChooseKeySize(const ZyEdit& edit)
{
    constexpr int fingerSize = 40, leastSize = 16, largestRow = 18, besideKeys = 280, besideSmallKeys = 225;
    if (!edit.GetWindow())
        return fingerSize;
    const int screen = edit.GetWindow()->GetWorkArea().GetWidth() * 100 / edit.GetStyle().ScaleX(100);
    const auto fit = [screen](int beside) { return (screen - beside) / largestRow - keyGap; };
    const int size = std::min(fit(besideKeys), fingerSize);
    return size < comfortableSize ? std::clamp(fit(besideSmallKeys), leastSize, comfortableSize - 1) : size;
}
} // namespace

/// A container, and the row or column in which it places what is added.
class ZyKeyboardControl::Group
{
public:
    Group(ZyControl& control, ZyAxis along, int keySize)
        : m_control(control), m_layout(control.AddLayout<ZyLayoutClient>(along)), m_keySize(keySize)
    {}

    int GetKeySize() const { return m_keySize; }

    /// Nothing on the keyboard takes the focus from the edit.
    template <typename T, typename... Arguments>
    T& Add(Arguments&&... arguments) const
    {
        T& added = m_control.AddChild<T>(std::forward<Arguments>(arguments)...);
        added.SetTabStop(false);
        m_layout.AddControl(added);
        return added;
    }

    /// Unless it stretches, it takes only the room that it needs.
    Group AddColumn(ZyString name, bool stretches = false) const
    {
        auto& column = Add<ZyContainer>(std::move(name));
        column.GetPlacement().ratio.x = stretches ? 100 : 0;
        return {column, ZyAxis::Y, m_keySize};
    }

    Group AddRow(ZyString name) const { return {Add<ZyContainer>(std::move(name)), ZyAxis::X, m_keySize}; }

    /// As much room as that many half keys take.
    void AddIndent(int halfKeys) const
    {
        if (halfKeys > 0)
            Add<ZySpacer>("indent", ZySize{halfKeys * (m_keySize + keyGap) / 2 - keyGap, 0});
    }

    void AddGap() const { Add<ZySpacer>("spacer", ZySize{8, 8}); }

private:
    ZyControl& m_control;
    ZyLayout& m_layout;
    int m_keySize;
};

ZyKeyboardControl::ZyKeyboardControl(ZyEdit& edit, ZyString name) : ZyControl(std::move(name)), m_edit(&edit)
{
    SetControlType(ZyControlType::Empty);
    SetTabStop(false);
    if (edit.IsMasked())
        m_capsMode = CapsMode::Off; // Nobody would see a capital at the start of a password.
    const std::uint8_t keys = ZyGetKeyGroups(edit.GetFilter());
    const bool hasLetters = (keys & (ZyLetterKeys | ZyHexaLetterKeys)) != 0;
    const Group all(*this, ZyAxis::X, ChooseKeySize(edit));
    if (hasLetters)
    {
        AddCapsModes(all.AddColumn("SpecKeys1"));
        AddLetters(all.AddColumn("Letters"));
        all.AddGap();
    }
    if (keys & ZyDigitKeys)
        AddKeyRows(all.AddColumn("Numbers"), {"789", "456", "123", ".0-"});
    all.AddGap();
    AddSpecialKeys(all.AddColumn("SpecKeys2", true));
    if (constexpr int special = ZyDigitKeys | ZyPunctuationKeys | ZyOtherKeys; (keys & special) == special)
    {
        all.AddGap();
        AddKeyRows(all.AddColumn("SpecChar"), {"+-/*=", ".,!?:", "`@#$%", "<>()~"});
    }
}

ZyContentData ZyKeyboardControl::CreateIcon() { return ZyContentData().SetAlphaMask(MakeMask(keyboardPicture)); }

void ZyKeyboardControl::AddCapsModes(const Group& column)
{
    column.Add<ZyContainer>("Filler");
    ZyCheckBoxGroup modes;
    const auto add = [&](const char* name, const char* caption, CapsMode mode) {
        auto& box = column.Add<ZyCheckBox>(name, ZyTranslate(caption));
        box.SetCheck(mode == m_capsMode);
        box.OnNotify.Connect(*this, [this, mode] { m_capsMode = mode; });
        modes.Add(box);
    };
    add("AutoCapsLock", " Auto Caps ", CapsMode::Auto);
    add("CapsLock", " Caps Lock ", CapsMode::Locked);
    add("NoCapsLock", " Disabled ", CapsMode::Off);
}

void ZyKeyboardControl::AddLetters(const Group& column)
{
    AddKeyRow(column, "QWERTYUIOP");
    AddKeyRow(column, "ASDFGHJKL", 1);
    AddKeyRow(column, "ZXCVBNM", 2);
    const Group row = column.AddRow("SpacebarContainer");
    row.AddIndent(4);
    AddCharacterKey(row, "Spacebar", u' ');
    row.AddIndent(6);
}

void ZyKeyboardControl::AddSpecialKeys(const Group& column)
{
    const auto add = [&](const char* name, ZyContentData content, ZyKey key) {
        column.Add<ZyButton>(name, std::move(content)).OnClick.Connect(*this, [this, key] { PressKey(key); });
    };
    const auto addWithArrow = [&](const char* name, const char* text, std::span<const std::string_view> arrow,
                                  ZyKey key) {
        const bool isSmall = column.GetKeySize() < comfortableSize; // Then the arrow must do.
        add(name, ZyContentData(isSmall ? ZyString() : ZyTranslate(text)).SetAlphaMask(MakeMask(arrow)), key);
    };
    addWithArrow("Backspace", "BackSpace", backspacePicture, ZyKeyBackspace);
    add("Delete", ZyTranslate("Delete"), ZyKeyDelete);
    if (!m_edit->IsMultiLine())
        return;
    add("Tab", ZyTranslate("Tab"), ZyKeyTab);
    addWithArrow("Enter", "Enter", enterPicture, ZyKeyEnter);
}

void ZyKeyboardControl::AddKeyRows(const Group& column, std::initializer_list<const char*> rows)
{
    for (const char* characters : rows)
        AddKeyRow(column, characters);
}

void ZyKeyboardControl::AddKeyRow(const Group& column, const ZyString& characters, int halfKeysIndent)
{
    const Group row = column.AddRow(characters);
    row.AddIndent(halfKeysIndent);
    for (const char16_t character : characters)
        AddCharacterKey(row, ZyString(character), character).GetPlacement().ratio.x = 0;
}

ZyButton& ZyKeyboardControl::AddCharacterKey(const Group& row, ZyString name, char16_t character)
{
    auto& key = row.Add<ZyButton>(std::move(name), ZyContentData(ZyString(character)).SetBorders({0, 0}));
    key.SetFont(ZyStdFont::Large1);
    // On a small screen it is smaller than the style's buttons.
    key.SetMinimalSize(m_edit->GetStyle().Scale({row.GetKeySize(), row.GetKeySize()}));
    key.GetMeasuring().keepsMinimalSize = true;
    key.SetUsesStyleSize(false);
    key.Enable(ZyAccepts(m_edit->GetFilter(), character));
    key.OnClick.Connect(*this, [this, character] { TypeCharacter(character); });
    return key;
}

bool ZyKeyboardControl::WantsCapital() const
{
    if (m_capsMode != CapsMode::Auto)
        return m_capsMode == CapsMode::Locked;
    for (auto index = static_cast<std::size_t>(m_edit->GetSelection().start); index > 0; --index)
    {
        const char16_t character = m_edit->GetText()[index - 1];
        if (ZyIsInWord(character))
            return false;
        if (character == u'.' || character == u'!' || character == u'?')
            break;
    }
    return true;
}

void ZyKeyboardControl::TypeCharacter(char16_t character)
{
    if (m_edit)
        SendToEdit(ZySystemEvent::Character, WantsCapital() ? character : ZyString(character).ToLower()[0]);
}

void ZyKeyboardControl::PressKey(ZyKey key)
{
    SendToEdit(ZySystemEvent::KeyDown, key);
    SendToEdit(ZySystemEvent::KeyUp, key);
}

void ZyKeyboardControl::SendToEdit(ZySystemEvent::Type type, std::uint32_t key)
{
    ZySystemEvent event{type};
    event.key = key;
    if (key == ZyKeyTab) // Alone it would move the focus.
        event.modifiers = ZySystemEvent::Control;
    if (m_edit)
        m_edit->SetFocus(); // In a plug-in's editor, the press on a key has ended typing.
    if (m_edit)
        m_edit->DispatchEvent(event);
}
