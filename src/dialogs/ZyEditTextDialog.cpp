#include "dialogs/ZyEditTextDialog.h"

#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"
#include "gui/edits/ZyKeyboardControl.h"

namespace
{
constexpr char16_t blackCircle = u'\u25CF';

/// Who has a pen in the hand needs the keyboard at once; the others can open it with the edit's button.
bool ShowsKeyboard() { return ZyWindowSystem::Get().IsTabletMode(); }

std::unique_ptr<ZyEdit> CreateEditor(const ZyTextPrompt& prompt)
{
    auto editor = std::make_unique<ZyEdit>("Editor", prompt.text, !ShowsKeyboard());
    editor->SetMultiLine(prompt.isMultiLine);
    editor->SetFilter(prompt.filter);
    editor->SetShowCharacter(prompt.isPassword ? blackCircle : u'\0');
    editor->GetPlacement().border = {0, 5};
    return editor;
}
} // namespace

ZyEditTextDialog::ZyEditTextDialog(const ZyTextPrompt& prompt)
    : ZyDialogWindow(prompt.isMultiLine ? "EditDialogMultiLine" : "EditDialog", prompt.caption),
      m_editor(AddChild(CreateEditor(prompt)))
{
    SetStoresChildrenState(false);
    SetSize({GetWorkArea().GetWidth() / 4, 1});
    ZyControl* info = prompt.info.IsEmpty() ? nullptr : &AddInfo(prompt.info);
    auto& keyboard = AddChild<ZyKeyboardControl>(m_editor);
    keyboard.Show(ShowsKeyboard());
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(keyboard);
    if (prompt.isMultiLine)
        LayOutMultiLine(info);
    else
        LayOutSingleLine(info);

    ZyButtonRow row(*this);
    row.Add("Ok", ZyStdIcon::Ok, ZyModalValue::Ok).SetDefaultButton();
    if (prompt.hasCancel)
        row.Add("Cancel", ZyStdIcon::Cancel, ZyModalValue::Cancel);
    m_editor.SetFocus();
    OnClose.Connect(*this, [this] {
        if (GetResult() == ZyModalValue::Ok)
            OnString.Fire({{this}, m_editor.GetText()});
    });
}

ZyControl& ZyEditTextDialog::AddInfo(const ZyContentData& content)
{
    auto& info = AddChild<ZyStatic>("Info", content);
    info.GetPlacement().border = {0, 10};
    return info;
}

void ZyEditTextDialog::LayOutSingleLine(ZyControl* info)
{
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(m_editor);
    SetOverlayControl(info);
    m_editor.SelectAll();
}

void ZyEditTextDialog::LayOutMultiLine(ZyControl* info)
{
    if (info)
        AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(*info);
    m_editor.GetPlacement().ratio.y = 100;
    m_editor.SetMinimalClientSize({200, 200});
    SetOverlayControl(&m_editor);
}

std::optional<ZyString> ZyEditTextDialog::AskForText(const ZyTextPrompt& prompt, ZyControl* owner)
{
    ZyEditTextDialog dialog(prompt);
    if (dialog.ShowModal(owner) != ZyModalValue::Ok)
        return std::nullopt;
    return dialog.m_editor.GetText();
}
