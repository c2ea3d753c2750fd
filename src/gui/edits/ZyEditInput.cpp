// How mouse, keys and clipboard change an edit.

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyClipboard.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyMenu.h"

#include <algorithm>

namespace
{
/// These keys are followed by their character, and must not be taken for a shortcut on the way.
bool IsTypingKey(std::uint32_t key)
{
    return key == ZyKeySpace || (key >= 'A' && key <= 'Z') || (key >= '0' && key <= '9');
}

ZyString JoinLines(const ZyString& text)
{
    std::u16string line(text);
    std::ranges::replace_if(
        line, [](char16_t character) { return character < u' '; }, u' ');
    return line;
}
} // namespace

void ZyEdit::FinishEditing()
{
    ShowText();
    ShowCaret();
    PostNotify();
}

// The mouse.

bool ZyEdit::OnPress(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return event.IsRight();
    m_text.MoveCaret(CharIndexFromPoint(event.position), event.HasShift());
    m_pressedWord.reset();
    ShowCaret();
    return true;
}

bool ZyEdit::OnDoublePress(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    m_text.SetCaret(CharIndexFromPoint(event.position));
    m_text.SelectWordAtCaret();
    m_pressedWord = GetSelection();
    ShowCaret();
    return true;
}

bool ZyEdit::OnDrag(const ZyMouseEvent& event)
{
    if (!IsPressed(ZyMouseButton::Left))
        return false;
    const int position = CharIndexFromPoint(event.position);
    m_text.MoveCaret(position, true);
    if (m_pressedWord) // It stays selected, however the hand trembles.
        m_text.SetSelection(std::min(m_pressedWord->start, position), std::max(m_pressedWord->end, position));
    ShowCaret();
    return true;
}

bool ZyEdit::OnRelease(const ZyMouseEvent& event)
{
    if (event.IsRight())
        ShowContextMenu();
    return !event.IsMiddle();
}

bool ZyEdit::OnWheel(const ZyWheelEvent& event)
{
    if (IsMultiLine())
        m_verticalBar.TurnWheel(event.delta);
    return IsMultiLine();
}

// The keys.

bool ZyEdit::OnKeyDown(const ZyKeyEvent& event)
{
    if (Navigate(event) || (event.HasControl() && RunShortcut(event.key)))
        return true;
    return !IsReadOnly() && ChangeText(event);
}

bool ZyEdit::Navigate(const ZyKeyEvent& event)
{
    const ZyTextRange line = m_lines[m_lines.FindLine(GetCaretPosition())];
    switch (event.key)
    {
    case ZyKeyLeft:
    case ZyKeyRight:
        m_text.StepCaret(event.key == ZyKeyRight, event.HasShift());
        break;
    case ZyKeyHome:
    case ZyKeyEnd:
        m_text.MoveCaret(event.key == ZyKeyHome ? line.start : line.end, event.HasShift());
        break;
    case ZyKeyUp:
    case ZyKeyDown:
        return MoveCaretByLines(event.key == ZyKeyUp ? -1 : 1, event.HasShift());
    case ZyKeyPageUp:
    case ZyKeyPageDown:
        return MoveCaretByLines(GetVisibleLineCount() * (event.key == ZyKeyPageUp ? -1 : 1), event.HasShift());
    default:
        return false;
    }
    ShowCaret();
    return true;
}

/// False in a single line, which has no use for such keys.
bool ZyEdit::MoveCaretByLines(int count, bool extendsSelection)
{
    const int from = m_lines.FindLine(GetCaretPosition());
    const int to = std::clamp(from + count, 0, m_lines.GetCount() - 1);
    if (to != from)
    {
        m_text.MoveCaret(GetPositionAt(to, GetX(from, GetCaretPosition())), extendsSelection);
        ShowCaret();
    }
    return IsMultiLine();
}

bool ZyEdit::RunShortcut(std::uint32_t key)
{
    if (key == 'A')
        SelectAll();
    else if (key == 'C' && m_options.isClipboardEnabled)
        CopySelection();
    else if (key == 'V' && CanPaste())
        Paste();
    else
        return false;
    return true;
}

bool ZyEdit::ChangeText(const ZyKeyEvent& event)
{
    if (event.key == ZyKeyBackspace || event.key == ZyKeyDelete)
    {
        m_text.Delete(event.key == ZyKeyDelete);
        FinishEditing();
    }
    else if (event.key == ZyKeyTab && event.HasControl())
        InsertChar(u'\t');
    else if (event.key == ZyKeyEnter && IsMultiLine())
        InsertChar(u'\n');
    else if (event.key == ZyKeyEnter)
        return OnEnter.Post({this});
    else
        return IsTypingKey(event.key);
    return true;
}

void ZyEdit::InsertChar(char16_t character)
{
    if (m_text.Insert(ZyString(character)))
        FinishEditing();
}

bool ZyEdit::OnCharacter(const ZyCharacterEvent& event)
{
    if (!IsReadOnly() && event.character >= U' ' && m_text.Type(ZyString(event.character)))
        FinishEditing();
    return true;
}

// The clipboard.

bool ZyEdit::CopySelection()
{
    if (!CanCopy())
        return false;
    try
    {
        ZyClipboard::SetText(GetSelection().Of(GetText()));
        return true;
    }
    catch (const ZyException& error)
    {
        ShowError(error.GetMessage());
        return false;
    }
}

void ZyEdit::Paste()
{
    try
    {
        const ZyString text = ZyClipboard::GetText();
        if (m_text.Type(IsMultiLine() ? text : JoinLines(text)))
            FinishEditing();
    }
    catch (const ZyException& error)
    {
        ShowError(error.GetMessage());
    }
}

/// What should have been copied and wasn't, stays.
void ZyEdit::Cut()
{
    if (!m_text.HasSelection() || (CanCopy() && !CopySelection()))
        return;
    m_text.Delete(true);
    FinishEditing();
}

void ZyEdit::Clear()
{
    m_text.SetText({});
    FinishEditing();
}

void ZyEdit::ShowContextMenu()
{
    m_contextMenu = std::make_unique<ZyMenu>();
    const auto add = [this](const char* text, ZyStdIcon icon, bool isEnabled, auto action) {
        ZyMenuItem& item = m_contextMenu->AddItem(ZyTranslate(text), icon, m_contextMenu->GetItemCount());
        item.isEnabled = isEnabled;
        item.OnNotify.Connect(*this, [this, action] { (this->*action)(); });
    };
    add("Copy", ZyStdIcon::ClipboardCopy, CanCopy(), &ZyEdit::CopySelection);
    add("Paste", ZyStdIcon::ClipboardPaste, CanPaste(), &ZyEdit::Paste);
    add("Cut", ZyStdIcon::Delete, !IsReadOnly() && m_text.HasSelection(), &ZyEdit::Cut);
    add("Clear", ZyStdIcon::Cancel, !IsReadOnly() && !GetText().IsEmpty(), &ZyEdit::Clear);
    m_contextMenu->ShowModeless(this);
}
