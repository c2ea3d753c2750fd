#pragma once

#include "core/text/ZyCharFilter.h"
#include "core/text/ZyString.h"

#include <limits>

/// A stretch of a text, from its first UTF-16 unit up to but not including its end.
struct ZyTextRange
{
    int start = 0;
    int end = 0;

    bool IsEmpty() const { return end <= start; }
    int GetLength() const { return end - start; }
    ZyString Of(const ZyString& text) const
    {
        return text.Mid(static_cast<std::size_t>(start), static_cast<std::size_t>(GetLength()));
    }

    friend bool operator==(const ZyTextRange&, const ZyTextRange&) = default;
};

/// The nearest position at or before the given one that lies in the text, and not inside a surrogate pair.
int ZySnapToCharacter(const ZyString& text, int position);
/// The position behind the character that begins at the given one.
int ZySkipCharacter(const ZyString& text, int position);

/// What an edit holds: a text, a caret and a selection, and what may be typed into it. It knows nothing of pixels.
///
/// Positions count UTF-16 units. Whatever it is given, nothing ever lies outside the text or splits a character.
class ZyEditText
{
public:
    /// As the end of a selection: there is none.
    static constexpr int noSelection = -1;

    const ZyString& GetText() const { return m_text; }
    int GetLength() const { return static_cast<int>(m_text.GetLength()); }
    /// Passes neither filter nor limit. The caret stays where it can; the selection goes.
    void SetText(ZyString text);

    ZyCharFilter GetFilter() const { return m_filter; }
    void SetFilter(ZyCharFilter filter) { m_filter = filter; }
    /// Cuts a longer text. Below 0 there is no limit.
    void SetMaxLength(int length);

    int GetCaret() const { return m_caret; }
    void SetCaret(int position) { m_caret = ZySnapToCharacter(m_text, position); } ///< The selection stays.
    /// The selection either follows the caret or goes.
    void MoveCaret(int position, bool extendsSelection);
    /// By one character, or to that end of a selection that it doesn't extend.
    void StepCaret(bool isForward, bool extendsSelection);

    int GetAnchor() const { return m_anchor; }    ///< The selection's fixed end.
    int GetSelectionEnd() const { return m_end; } ///< Its moving end.
    ZyTextRange GetSelection() const;             ///< Empty, at the caret, when there is none.
    bool HasSelection() const { return !GetSelection().IsEmpty(); }
    void SetSelection(int anchor, int end);
    void ClearSelection() { SetSelection(m_caret, noSelection); }
    void SelectAll();
    void SelectWordAtCaret();

    /// Puts as much as filter and limit allow in the place of the selection. False, and nothing happens, when that is
    /// nothing.
    bool Type(const ZyString& text);
    /// The same, whatever the filter says.
    bool Insert(const ZyString& text);
    /// Deletes the selection, else the character behind or before the caret.
    void Delete(bool isForward);

private:
    void Replace(ZyTextRange range, const ZyString& text);
    int GetNeighbour(bool isForward) const;

    ZyString m_text;
    int m_caret = 0;
    int m_anchor = 0;
    int m_end = noSelection;
    int m_maxLength = std::numeric_limits<int>::max();
    ZyCharFilter m_filter = ZyCharFilter::AllFilter;
};
