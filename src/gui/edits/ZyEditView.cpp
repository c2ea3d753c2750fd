// Where an edit's characters lie, how it scrolls, and how it paints them.

#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/edits/ZyEdit.h"

#include <algorithm>

namespace
{
constexpr std::chrono::milliseconds blinkInterval{200};
} // namespace

ZySize ZyEdit::ComputeMinimalSize()
{
    const int gapAboveBar = m_horizontalBar.IsVisible() ? GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace) : 0;
    return {0, m_options.minimalLines * GetOwnFont().GetLineHeight() + 2 * GetTextMargins().y + gapAboveBar};
}

/// Those of a label's text, so that both line up.
ZySize ZyEdit::GetTextMargins() const
{
    const ZyStyle& style = GetStyle();
    return {style.GetMetric(ZyStyleMetric::XBorderInContent), style.GetMetric(ZyStyleMetric::YBorderInContent)};
}

ZyRect ZyEdit::GetTextRect() const { return ZyShrink(GetClientRect(), GetTextMargins()); }

void ZyEdit::UpdatePlacement()
{
    ZyControl::UpdatePlacement();
    UpdateLines();
}

void ZyEdit::ShowText()
{
    m_displayText = GetDisplayText();
    if (!IsMultiLine())
        m_displayText.ReplaceCharacter(u'\n', u" ");
    UpdateLines();
    Invalidate();
}

/// Also marked after a click, since that is where the letters go.
ZyDrawState ZyEdit::GetDrawState() const
{
    ZyDrawState state = ZyControl::GetDrawState();
    state.isFocused = IsFocusControl();
    return state;
}

void ZyEdit::ShowCaret()
{
    EnsureCaretVisible();
    if (IsFocusControl())
        RestartBlinking();
    Invalidate();
}

void ZyEdit::RestartBlinking()
{
    m_isCaretShown = true;
    StartTimer(blinkInterval);
    Invalidate();
}

/// The mouse finds the characters where they were when it was pressed, and moves the caret next.
void ZyEdit::OnFocusGained()
{
    if (IsPressed())
        RestartBlinking();
    else
        ShowCaret();
}

void ZyEdit::HideCaret()
{
    m_isCaretShown = false;
    StopTimer();
    Invalidate();
}

void ZyEdit::OnFocusLost()
{
    HideCaret();
    if (!IsMultiLine())
        ScrollSingleLine();
}

/// The letters go to another window meanwhile, or to the host.
bool ZyEdit::OnWindowEvent(ZySystemEvent& event)
{
    if (event.type == ZySystemEvent::WindowFocus)
        event.gained ? RestartBlinking() : HideCaret();
    return false;
}

void ZyEdit::OnTimer()
{
    m_isCaretShown = !m_isCaretShown;
    InvalidateRect(GetCaretRect());
}

void ZyEdit::UpdateLines()
{
    const int width = GetTextRect().GetWidth();
    if (!IsMultiLine() || width <= 0)
        m_lines = ZyEditLines::Single(m_displayText);
    else if (m_options.wrapsLines)
        m_lines = ZyEditLines::Wrapped(m_displayText, GetOwnFont(), width);
    else
        m_lines = ZyEditLines::AtLineFeeds(m_displayText, GetOwnFont());
    UpdateScrollBars();
    if (!IsMultiLine())
        ScrollSingleLine();
}

void ZyEdit::UpdateScrollBars()
{
    m_verticalBar.SetRange(0, m_lines.GetCount() - 1, m_verticalBar.GetScrollPosition(), GetVisibleLineCount());
    m_horizontalBar.SetRange(0, m_lines.GetWidest(), m_horizontalBar.GetScrollPosition(),
                             std::max(GetTextRect().GetWidth(), 1));
}

namespace
{
/// Scrolls no more than it takes to show a place.
void ScrollIntoView(ZyScrollBar& bar, int place, int pageSize)
{
    bar.SetScrollPosition(std::clamp(bar.GetScrollPosition(), place - std::max(pageSize, 1) + 1, place));
}
} // namespace

void ZyEdit::EnsureCaretVisible()
{
    if (!IsMultiLine())
        return ScrollSingleLine();
    const int line = m_lines.FindLine(GetCaretPosition());
    ScrollIntoView(m_verticalBar, line, GetVisibleLineCount());
    ScrollIntoView(m_horizontalBar, GetWidth({m_lines[line].start, GetCaretPosition()}), GetTextRect().GetWidth());
}

/// Shows the caret, and leaves no room unused behind the text while its start is hidden. Who only reads, such as the
/// name of a track, begins at the start.
void ZyEdit::ScrollSingleLine()
{
    if (!IsFocusControl())
    {
        m_firstCharacter = 0;
        return;
    }
    const auto findFirstThatFits = [this](int end) {
        int start = end;
        for (int room = GetTextRect().GetWidth() - 1; start > 0;)
        {
            const int before = ZySnapToCharacter(m_displayText, start - 1);
            room -= GetWidth({before, start});
            if (room < 0)
                break;
            start = before;
        }
        return start;
    };
    const int last = std::min(GetCaretPosition(), findFirstThatFits(m_text.GetLength()));
    const int first = findFirstThatFits(GetCaretPosition());
    m_firstCharacter = ZySnapToCharacter(m_displayText, std::clamp(m_firstCharacter, first, last));
}

int ZyEdit::GetVisibleLineCount() const
{
    return std::max(GetTextRect().GetHeight() / std::max(GetOwnFont().GetLineHeight(), 1), 1);
}

int ZyEdit::GetWidth(ZyTextRange range) const
{
    return GetOwnFont().FitLine(range.Of(m_displayText), std::numeric_limits<int>::max()).width;
}

ZyTextRange ZyEdit::GetShownLine(int line) const
{
    return IsMultiLine() ? m_lines[line] : ZyTextRange{m_firstCharacter, m_text.GetLength()};
}

/// From the line's first shown character to the right edge.
ZyRect ZyEdit::GetLineRect(int line) const
{
    ZyRect rect = GetTextRect();
    if (m_options.isCentered)
        rect.x1 += std::max(rect.GetWidth() - GetWidth(GetShownLine(line)), 0) / 2;
    if (!IsMultiLine())
        return rect;
    const int height = GetOwnFont().GetLineHeight();
    const int top = rect.y1 + (line - m_verticalBar.GetScrollPosition()) * height;
    return {rect.x1 - m_horizontalBar.GetScrollPosition(), top, rect.x2, top + height - 1};
}

/// A position outside the line counts as its nearer end.
int ZyEdit::GetX(int line, int position) const
{
    const ZyTextRange shown = GetShownLine(line);
    return GetLineRect(line).x1 + GetWidth({shown.start, std::clamp(position, shown.start, shown.end)});
}

int ZyEdit::GetPositionAt(int line, int x) const
{
    const ZyTextRange shown = GetShownLine(line);
    const ZyRect rect = GetLineRect(line);
    if (Wraps() && x >= rect.x2)
        return shown.end;
    int room = x - rect.x1;
    // Left of a single line lie the characters that are scrolled away.
    int position = shown.start;
    for (; room < 0 && position > m_lines[line].start; --position)
        room += GetWidth({position - 1, position});
    if (position == shown.start)
        position += static_cast<int>(GetOwnFont().FitLine(shown.Of(m_displayText), std::max(room, 0)).count);
    return ZySnapToCharacter(GetText(), position);
}

int ZyEdit::CharIndexFromPoint(ZyPoint point) const
{
    const int line = (point.y - GetLineRect(0).y1) / std::max(GetOwnFont().GetLineHeight(), 1);
    return GetPositionAt(std::clamp(line, 0, m_lines.GetCount() - 1), point.x);
}

ZyRect ZyEdit::GetCaretRect() const
{
    const int line = m_lines.FindLine(GetCaretPosition());
    ZyRect rect = GetLineRect(line);
    const int x = GetX(line, GetCaretPosition());
    rect.x1 = rect.x2 =
        Wraps() ? std::min(x, rect.x2) : x; // Blanks that no longer fit into a line lie beyond its edge.
    return rect;
}

void ZyEdit::Paint(ZyDrawer& drawer)
{
    const ZyClipScope clip(drawer, GetTextRect());
    const ZyColor color = GetColor(ZyStdColor::Text);
    if (m_displayText.IsEmpty() && !IsFocusControl())
    {
        const std::uint8_t placement = ZyTextSingleLine | ZyTextMiddle | (m_options.isCentered ? ZyTextCenter : 0);
        return drawer.AlignedTextOut(drawer.GetStdFont(ZyStdFont::Italic), GetTextRect(), m_options.hint, placement,
                                     color, ZyColorOp::Alphablend);
    }
    const int first = m_verticalBar.GetScrollPosition();
    const int last = std::min(first + GetVisibleLineCount(), m_lines.GetCount() - 1);
    for (int line = first; line <= last; ++line)
        PaintLine(drawer, line);
    if (m_isCaretShown)
        drawer.FillRectangle(GetCaretRect(), color, ZyColorOp::Invert);
}

void ZyEdit::PaintLine(ZyDrawer& drawer, int line) const
{
    const ZyColor color = GetColor(ZyStdColor::Text);
    const ZyRect rect = GetLineRect(line);
    drawer.AlignedTextOut(GetOwnFont(), rect, GetShownLine(line).Of(m_displayText), ZyTextSingleLine | ZyTextMiddle,
                          color, ZyColorOp::Alphablend);
    if (const ZyTextRange selection = GetSelection(); !selection.IsEmpty())
        drawer.FillRectangle({GetX(line, selection.start), rect.y1, GetX(line, selection.end) - 1, rect.y2}, color,
                             ZyColorOp::Invert);
}
