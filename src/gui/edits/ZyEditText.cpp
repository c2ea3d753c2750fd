#include "gui/edits/ZyEditText.h"

#include "core/text/ZyCharacters.h"
#include "core/text/ZyShorten.h"

#include <algorithm>

namespace
{
bool IsInsideCharacter(const ZyString& text, int position)
{
    return ZyIsInsideCharacter(text, static_cast<std::size_t>(position));
}

bool IsInWord(const ZyString& text, int position)
{
    const auto index = static_cast<std::size_t>(position);
    return index < text.GetLength() && ZyIsInWord(text[index]);
}
} // namespace

int ZySnapToCharacter(const ZyString& text, int position)
{
    const int inside = std::clamp(position, 0, static_cast<int>(text.GetLength()));
    return IsInsideCharacter(text, inside) ? inside - 1 : inside;
}

int ZySkipCharacter(const ZyString& text, int position)
{
    return ZySnapToCharacter(text, position + (IsInsideCharacter(text, position + 1) ? 2 : 1));
}

void ZyEditText::SetText(ZyString text)
{
    m_text = std::move(text);
    MoveCaret(m_caret, false);
}

void ZyEditText::SetMaxLength(int length)
{
    m_maxLength = length < 0 ? std::numeric_limits<int>::max() : length;
    if (GetLength() > m_maxLength)
        SetText(ZyCut(m_text, static_cast<std::size_t>(m_maxLength)));
}

void ZyEditText::MoveCaret(int position, bool extendsSelection)
{
    const int anchor = m_end == noSelection ? m_caret : m_anchor;
    SetCaret(position);
    if (extendsSelection)
        SetSelection(anchor, m_caret);
    else
        ClearSelection();
}

int ZyEditText::GetNeighbour(bool isForward) const
{
    return isForward ? ZySkipCharacter(m_text, m_caret) : ZySnapToCharacter(m_text, m_caret - 1);
}

void ZyEditText::StepCaret(bool isForward, bool extendsSelection)
{
    if (HasSelection() && !extendsSelection)
        MoveCaret(isForward ? GetSelection().end : GetSelection().start, false);
    else
        MoveCaret(GetNeighbour(isForward), extendsSelection);
}

ZyTextRange ZyEditText::GetSelection() const
{
    if (m_end == noSelection || m_end == m_anchor)
        return {m_caret, m_caret};
    return {std::min(m_anchor, m_end), std::max(m_anchor, m_end)};
}

void ZyEditText::SetSelection(int anchor, int end)
{
    m_anchor = ZySnapToCharacter(m_text, anchor);
    m_end = end < 0 ? noSelection : ZySnapToCharacter(m_text, end);
}

void ZyEditText::SelectAll()
{
    SetCaret(GetLength());
    SetSelection(0, m_caret);
}

void ZyEditText::SelectWordAtCaret()
{
    ZyTextRange word{m_caret, m_caret};
    while (word.start > 0 && IsInWord(m_text, word.start - 1))
        --word.start;
    while (IsInWord(m_text, word.end))
        ++word.end;
    SetSelection(word.start, word.end);
}

bool ZyEditText::Type(const ZyString& text)
{
    std::u16string accepted(text);
    if (m_filter != ZyCharFilter::AllFilter) // It knows only the keyboard's minus, and a number must not lose its sign.
        std::ranges::replace(accepted, u'−', u'-');
    std::erase_if(accepted, [this](char16_t character) { return !ZyAccepts(m_filter, character); });
    return Insert(std::move(accepted));
}

bool ZyEditText::Insert(const ZyString& text)
{
    const int room = m_maxLength - (GetLength() - GetSelection().GetLength());
    const ZyTextRange fitting{0, ZySnapToCharacter(text, room)};
    if (fitting.IsEmpty())
        return false;
    Replace(GetSelection(), fitting.Of(text));
    return true;
}

void ZyEditText::Delete(bool isForward)
{
    if (!HasSelection())
        SetSelection(m_caret, GetNeighbour(isForward));
    Replace(GetSelection(), {});
}

void ZyEditText::Replace(ZyTextRange range, const ZyString& text)
{
    const auto start = static_cast<std::size_t>(range.start);
    m_text.RemoveRange(start, static_cast<std::size_t>(range.GetLength())).Insert(start, text);
    MoveCaret(range.start + static_cast<int>(text.GetLength()), false);
}
