// An edit's text and options. How it shows them is in ZyEditView.cpp, how the user changes them in ZyEditInput.cpp.

#include "gui/edits/ZyEdit.h"

#include "core/text/ZyNameComparison.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/edits/ZyEditAttributes.h"
#include "gui/edits/ZyKeyboardControl.h"
#include "gui/lists/ZyMenu.h"
#include "io/ZyXMLItem.h"

namespace
{
ZyCharFilter ParseFilter(const ZyString& name)
{
    if (ZyAreNamesEqual(name, u"int"))
        return ZyCharFilter::IntegerFilter;
    return ZyAreNamesEqual(name, u"float") ? ZyCharFilter::FloatFilter : ZyCharFilter::AllFilter;
}
} // namespace

ZyEdit::ZyEdit(ZyString name, ZyString text, bool hasKeyboardButton)
    : ZyControl(std::move(name)),
      m_keyboardButton(
          hasKeyboardButton ? &AddButton(std::make_unique<ZyButton>("Key", ZyKeyboardControl::CreateIcon())) : nullptr),
      m_verticalBar(AddScrollBar("VScrollBar", ZyAxis::Y)),
      m_horizontalBar(AddScrollBar("HScrollBar", ZyAxis::X))
{
    SetControlType(ZyControlType::Edit);
    SetHoverFeedback(true);
    GetPlacement().ratio.y = 0;
    if (m_keyboardButton)
    {
        m_keyboardButton->GetPlacement().alignment = ZyAlignment::CenterTop;
        m_keyboardButton->OnClick.Connect(*this, [this] { ShowKeyboard(); });
    }
    SetText(text);
}

ZyEdit::~ZyEdit() = default;

ZyMultiLineEdit::ZyMultiLineEdit(ZyString name, ZyString text, bool hasKeyboardButton)
    : ZyEdit(std::move(name), std::move(text), hasKeyboardButton)
{
    SetMultiLine(true);
    GetPlacement().ratio.y = 100;
}

ZyScrollBar& ZyEdit::AddScrollBar(ZyString name, ZyAxis along)
{
    using Side = ZyLayoutSide::Side;
    auto& bar = AddChild<ZyScrollBar>(std::move(name), along);
    bar.Show(false);
    bar.OnNotify.Connect(*this, [this] { Invalidate(); });
    AddLayout<ZyLayoutSide>(along == ZyAxis::Y ? Side::Right : Side::Bottom).AddControl(bar);
    return bar;
}

ZyButton& ZyEdit::AddButton(std::unique_ptr<ZyButton> button)
{
    ZyButton& added = AddChild(std::move(button));
    added.SetControlType(ZyControlType::NoBackground);
    added.SetTabStop(false);
    added.SetUsesParentHelp(true);
    added.OnClick.Connect(*this, [this] { SetFocus(); });
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right).AddControl(added);
    return added;
}

void ZyEdit::SetText(const ZyString& text)
{
    if (text == GetText())
        return;
    m_text.SetText(text);
    ShowText();
}

ZyString ZyEdit::GetDisplayText() const
{
    return IsMasked() ? ZyString(std::u16string(GetText().GetLength(), m_options.showCharacter)) : GetText();
}

void ZyEdit::SetHint(ZyString hint)
{
    m_options.hint = std::move(hint);
    Invalidate();
}

void ZyEdit::SetMaxLength(int length)
{
    m_text.SetMaxLength(length);
    ShowText();
}

void ZyEdit::SetReadOnly(bool isReadOnly)
{
    m_options.isReadOnly = isReadOnly;
    if (m_keyboardButton)
        m_keyboardButton->Show(!isReadOnly);
}

void ZyEdit::SetShowCharacter(char16_t character)
{
    m_options.showCharacter = character;
    ShowText();
}

void ZyEdit::SetCenterText(bool isCentered)
{
    m_options.isCentered = isCentered;
    Invalidate();
}

void ZyEdit::SetMultiLine(bool isMultiLine)
{
    m_options.isMultiLine = isMultiLine;
    if (m_keyboardButton) // Beside the first line.
        m_keyboardButton->GetPlacement().ratio.y = isMultiLine ? 0 : 100;
    ApplyLineMode();
}

void ZyEdit::SetWrapLines(bool wraps)
{
    m_options.wrapsLines = wraps;
    ApplyLineMode();
}

void ZyEdit::SetMinimalLines(int count)
{
    m_options.minimalLines = count;
    InvalidateMinimalSize();
}

void ZyEdit::ApplyLineMode()
{
    m_firstCharacter = 0;
    ShowText(); // Before the bars, which lay the edit out again.
    m_verticalBar.Show(IsMultiLine());
    m_horizontalBar.Show(IsMultiLine() && !m_options.wrapsLines);
}

void ZyEdit::CopySettingsFrom(const ZyEdit& other)
{
    const bool isReadOnly = IsReadOnly();
    m_text = other.m_text;
    m_options = other.m_options;
    m_options.isReadOnly = isReadOnly;
    SetFont(other.GetFont());
    SetMinimalClientSize(other.GetMinimalClientSize());
    ApplyLineMode();
}

void ZyEdit::SetCaretPosition(int position)
{
    m_text.SetCaret(position);
    ShowCaret();
}

void ZyEdit::SetSelection(int anchor, int end)
{
    m_text.SetSelection(anchor, end);
    Invalidate();
}

void ZyEdit::SelectAll()
{
    m_text.SelectAll();
    ShowCaret();
}

void ZyEdit::ClearSelection()
{
    m_text.ClearSelection();
    Invalidate();
}

void ZyEdit::ShowKeyboard()
{
    const ZyWindow* owner = GetWindow();
    if (!owner)
        return;
    m_keyboardWindow = std::make_unique<ZyWindow>("Keyboard", ZyWindow::Kind::Popup);
    ZyWindow& window = *m_keyboardWindow;
    const ZyPoint centre = ToScreen({GetSize().x / 2, GetSize().y / 2});
    window.SetStyle(owner->GetOwnStyle());
    window.SetPosition(centre); // The keys are made for that screen.
    auto& mirror = window.AddChild<ZyEdit>("Edit");
    mirror.CopySettingsFrom(*this);
    window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(mirror);
    window.SetOverlayControl(&window.AddChild<ZyKeyboardControl>(mirror));
    ZyButtonRow::AddCloseBar(window);
    window.OnClose.Connect(*this, [this, &mirror] {
        CopySettingsFrom(mirror);
        PostNotify();
    });

    window.UpdateWindowLayout();
    const ZyPoint corner = ToScreen({(GetSize().x - window.GetSize().x) / 2, 0});
    const ZyRect rect =
        ZyMoveInto(ZyMove(window.GetBounds(), corner), ZyMove(owner->GetBounds(), owner->GetScreenPosition()));
    window.MoveToFitScreen({rect.x1, rect.y1}, centre);
    mirror.SetFocus();
    window.ShowModeless(this);
}

void ZyEdit::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyEditAttributes attributes;
    ZyControl::LoadFromXml(item);
    SetWrapLines(item.GetAttributeBool(attributes.wrapsLines, m_options.wrapsLines));
    SetReadOnly(item.GetAttributeBool(attributes.isReadOnly, IsReadOnly()));
    SetMultiLine(item.GetAttributeBool(attributes.isMultiLine, IsMultiLine()));
    SetCenterText(item.GetAttributeBool(attributes.isCentered, m_options.isCentered));
    if (item.HasAttribute(attributes.maximalLength))
        SetMaxLength(item.GetAttributeInt(attributes.maximalLength));
    SetText(item.GetAttribute(attributes.text, GetText()));
    SetCaretPosition(item.GetAttributeInt(attributes.caretPosition, GetCaretPosition()));
    if (const ZyString shown = item.GetAttribute(attributes.shownCharacter); !shown.IsEmpty())
        SetShowCharacter(shown[0]);
    SetSelection(item.GetAttributeInt(attributes.selectionStart, m_text.GetAnchor()),
                 item.GetAttributeInt(attributes.selectionEnd, m_text.GetSelectionEnd()));
    if (const ZyString* filter = item.FindAttribute(attributes.filter))
        SetFilter(ParseFilter(*filter));
}

void ZyEdit::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    SetText(state.GetAttribute("text", GetText()));
    Notify();
}

bool ZyEdit::StoreState(ZyXMLItem& state) const
{
    const bool isStored = ZyControl::StoreState(state);
    if (IsMasked())
    {
        state.RemoveAttribute("text");
        return isStored;
    }
    state.SetAttribute("text", GetText());
    return true;
}

void ZyEdit::GetHelpText(ZyHelpDescription& help) const
{
    ZyControl::GetHelpText(help);
    help.SetControl("Edit", "Edit control provides standard way to specify any kind of text string. It can have "
                            "limited length or limited set of allowed characters. ");
    help.AddItems({
        "<control>Shift+arrows/home/end</control> modifies selection.",
        "<control>Ctrl+C</control> copies selected text to clipboard.",
        "<control>Ctrl+V</control> pastes text from clipboard replacing selected text or inserting it into "
        "current cursor position.",
        "<control>Ctrl+A</control> selects the whole text.",
        "<control>Ctrl+Tab</control> inserts a tabulator character. This combination is provided because tab "
        "key alone moves keyboard focus to the next control.",
    });
}
