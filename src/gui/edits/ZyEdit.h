#pragma once

#include "gui/base/ZyControl.h"
#include "gui/edits/ZyEditLines.h"

class ZyButton;
class ZyMenu;
class ZyScrollBar;

/// A field to type a text into: one line, or many with scroll bars. A right click opens a menu for the clipboard.
///
/// OnNotify is posted after each change by the user, never after one by the program. Positions count UTF-16 units.
class ZyEdit : public ZyControl
{
public:
    /// The keyboard button opens the on-screen keyboard.
    explicit ZyEdit(ZyString name = {}, ZyString text = {}, bool hasKeyboardButton = false);
    ~ZyEdit() override;

    const ZyString& GetText() const { return m_text.GetText(); }
    /// The same text again leaves caret and selection alone.
    void SetText(const ZyString& text);
    ZyString GetDisplayText() const; ///< What a masked edit shows in place of its text.
    /// Shown while the edit is empty and hasn't the focus.
    void SetHint(ZyString hint);

    /// Filter and limit hold for what is typed or pasted.
    ZyCharFilter GetFilter() const { return m_text.GetFilter(); }
    void SetFilter(ZyCharFilter filter) { m_text.SetFilter(filter); }
    void SetMaxLength(int length); ///< Cuts a longer text. Below 0 there is no limit.
    void SetReadOnly(bool isReadOnly);
    void SetClipboardEnabled(bool isEnabled) { m_options.isClipboardEnabled = isEnabled; }
    /// Masks a single line: it shows only this character, and is neither copied nor stored. 0 shows the text.
    void SetShowCharacter(char16_t character);
    bool IsMasked() const { return m_options.showCharacter != 0 && !IsMultiLine(); }
    void SetCenterText(bool isCentered);
    bool IsMultiLine() const { return m_options.isMultiLine; }
    void SetMultiLine(bool isMultiLine);
    void SetWrapLines(bool wraps);
    void SetMinimalLines(int count); ///< How many lines the edit has room for at least.
    /// Text, caret, selection, font and all options but whether it is read-only.
    void CopySettingsFrom(const ZyEdit& other);

    int GetCaretPosition() const { return m_text.GetCaret(); }
    void SetCaretPosition(int position);                               ///< The selection stays.
    ZyTextRange GetSelection() const { return m_text.GetSelection(); } ///< Empty, at the caret, when there is none.
    void SetSelection(int anchor, int end);
    void SelectAll();
    void ClearSelection();

    ZyRect GetTextRect() const; ///< What buttons, scroll bars and margins leave.
    const ZyEditLines& GetLines() const { return m_lines; }
    /// The position of the character at a point in the control's coordinates.
    int CharIndexFromPoint(ZyPoint point) const;
    ZyRect GetCaretRect() const;

    /// False when there was nothing to copy, or the user has been told why it failed.
    bool CopySelection();
    void Paste();
    void ShowContextMenu();
    /// Opens the on-screen keyboard with a copy of this edit, which comes back when the keyboard is closed.
    void ShowKeyboard();

    /// Posted for Enter in a single line. While nobody is connected, the key is left to the window's default button.
    ZyEvent<ZyEventParams> OnEnter;

    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;
    void GetHelpText(ZyHelpDescription& help) const override;
    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, IsMultiLine()}; }
    ZyDrawState GetDrawState() const override;
    bool IsTypedIn() const override { return true; }
    void Paint(ZyDrawer& drawer) override;

protected:
    bool IsReadOnly() const { return m_options.isReadOnly; }
    /// Adds a button at the right of the text, at the left of those that are there.
    ZyButton& AddButton(std::unique_ptr<ZyButton> button);

    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDoublePress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    bool OnCharacter(const ZyCharacterEvent& event) override;
    void OnFocusGained() override;
    void OnFocusLost() override;
    bool OnWindowEvent(ZySystemEvent& event) override;
    void OnTimer() override;
    ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::IBeam; }
    void UpdatePlacement() override;

private:
    struct Options
    {
        ZyString hint;
        char16_t showCharacter = 0;
        int minimalLines = 1;
        bool isMultiLine = false;
        bool wrapsLines = true;
        bool isCentered = false;
        bool isReadOnly = false;
        bool isClipboardEnabled = true;
    };

    bool Wraps() const { return IsMultiLine() && m_options.wrapsLines; }
    ZyScrollBar& AddScrollBar(ZyString name, ZyAxis along);
    void ApplyLineMode();
    void ShowText();
    void ShowCaret();
    void FinishEditing();
    void RestartBlinking();
    void HideCaret();

    // Lines and scrolling.
    void UpdateLines();
    void UpdateScrollBars();
    void EnsureCaretVisible();
    void ScrollSingleLine();
    ZySize GetTextMargins() const;
    int GetVisibleLineCount() const;
    ZyTextRange GetShownLine(int line) const;
    ZyRect GetLineRect(int line) const;
    int GetX(int line, int position) const;
    int GetPositionAt(int line, int x) const;
    int GetWidth(ZyTextRange range) const;
    void PaintLine(ZyDrawer& drawer, int line) const;

    // Keys.
    bool Navigate(const ZyKeyEvent& event);
    bool ChangeText(const ZyKeyEvent& event);
    bool RunShortcut(std::uint32_t key);
    bool MoveCaretByLines(int count, bool extendsSelection);
    void InsertChar(char16_t character);

    // The clipboard.
    bool CanCopy() const { return m_text.HasSelection() && m_options.isClipboardEnabled && !IsMasked(); }
    bool CanPaste() const { return !IsReadOnly() && m_options.isClipboardEnabled; }
    void Cut();
    void Clear();

    ZyEditText m_text;
    Options m_options;
    ZyString m_displayText;
    ZyEditLines m_lines;
    int m_firstCharacter = 0; ///< A single line scrolls by whole characters; more lines as their bars say.
    bool m_isCaretShown = false;
    std::optional<ZyTextRange> m_pressedWord; ///< When the last press was a double click.

    ZyButton* m_keyboardButton; ///< Outermost, so that those of edits with and without bars are in line.
    ZyScrollBar& m_verticalBar;
    ZyScrollBar& m_horizontalBar;
    std::unique_ptr<ZyMenu> m_contextMenu;
    std::unique_ptr<ZyWindow> m_keyboardWindow;
};

/// An edit that begins with many lines, and grows in both directions.
class ZyMultiLineEdit final : public ZyEdit
{
public:
    explicit ZyMultiLineEdit(ZyString name = {}, ZyString text = {}, bool hasKeyboardButton = false);
};
