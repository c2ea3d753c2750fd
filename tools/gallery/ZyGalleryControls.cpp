#include "gallery/ZyGalleryControls.h"

#include "drawing/ZyDrawer.h"
#include "gui/base/ZyClipboard.h"

#include <cmath>

using namespace std::chrono_literals;

ZyGalleryControl::ZyGalleryControl(ZyString name, ZyControlType type, ZyGalleryLog log)
    : ZyControl(name), m_text(std::move(name)), m_log(std::move(log))
{
    SetControlType(type);
    SetHoverFeedback(true);
}

ZySize ZyGalleryControl::ComputeMinimalSize() { return MeasureText(m_text); }

void ZyGalleryControl::SetText(ZyString text)
{
    m_text = std::move(text);
    Invalidate();
}

void ZyGalleryControl::PaintText(ZyDrawer& drawer, const ZyString& text) const
{
    drawer.AlignedTextOut(drawer.GetStdFont(ZyStdFont::Own), GetClientRect(), text,
                          ZyTextMiddle | ZyTextSingleLine |
                              (GetControlType() == ZyControlType::Button ? ZyTextCenter : 0),
                          drawer.GetStdColor(ZyStdColor::Text), ZyColorOp::Alphablend);
}

ZyGalleryButton::ZyGalleryButton(ZyString name, ZyGalleryLog log, std::function<void()> action)
    : ZyGalleryControl(std::move(name), ZyControlType::Button, std::move(log)), m_action(std::move(action))
{
    OnClick.Connect(*this, [this](const ZyOnClickParams&) { Click(); });
}

static bool Clicks(const ZyKeyEvent& event)
{
    return event.modifiers == 0 && (event.key == ZyKeySpace || event.key == ZyKeyEnter);
}

bool ZyGalleryButton::OnKeyDown(const ZyKeyEvent& event) { return Clicks(event) && OnClick.Post({{this}}); }

bool ZyGalleryButton::OnKeyUp(const ZyKeyEvent& event) { return Clicks(event); }

void ZyGalleryButton::Click()
{
    Log("clicked");
    if (m_action)
        m_action();
}

ZyGalleryEdit::ZyGalleryEdit(ZyString name, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::Edit, std::move(log))
{
    SetText({});
}

void ZyGalleryEdit::Paint(ZyDrawer& drawer)
{
    PaintText(drawer, GetText() + (m_isCaretVisible && HasFocus() ? "|" : ""));
}

void ZyGalleryEdit::OnTimer()
{
    m_isCaretVisible = !m_isCaretVisible;
    Invalidate();
}

void ZyGalleryEdit::OnFocusGained() { StartTimer(400ms); }

void ZyGalleryEdit::Change(ZyString text)
{
    SetText(std::move(text));
    Log("holds \"" + GetText() + "\"");
}

bool ZyGalleryEdit::OnCharacter(const ZyCharacterEvent& event)
{
    if (event.HasControl() || event.character < U' ' || event.character == U'\x7F')
        return false;
    Change(GetText() + ZyString(event.character));
    return true;
}

bool ZyGalleryEdit::OnKeyDown(const ZyKeyEvent& event)
{
    const auto isCommand = [&event](std::uint32_t key) { return event.HasControl() && event.key == key; };
    if (event.key == ZyKeyBackspace && !GetText().IsEmpty())
        Change(GetText().Mid(0, GetText().GetLength() - 1));
    else if (isCommand('V'))
        Change(GetText() + ZyClipboard::GetText());
    else if (isCommand('C') || isCommand('X'))
        ZyClipboard::SetText(GetText());
    else
        return false;
    if (isCommand('X'))
        Change({});
    return true;
}

ZyGalleryPad::ZyGalleryPad(ZyString name, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::Edit, std::move(log))
{}

void ZyGalleryPad::Paint(ZyDrawer& drawer)
{
    PaintText(drawer, GetText());
    drawer.FillCircle(m_dot, 5, drawer.GetStdColor(ZyStdColor::Highlight), ZyColorOp::Alphablend);
}

bool ZyGalleryPad::OnDrag(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    m_dot = event.position;
    Invalidate();
    return true;
}

bool ZyGalleryPad::OnRelease(const ZyMouseEvent& event)
{
    if (!OnDrag(event))
        return false;
    Log("dropped its dot at " + ZyString::FromInteger(m_dot.x) + " " + ZyString::FromInteger(m_dot.y));
    return true;
}

bool ZyGalleryPad::OnWheel(const ZyWheelEvent& event)
{
    Log("turned " + ZyString::FromInteger(event.GetSteps()));
    return true;
}

ZyGalleryClock::ZyGalleryClock(ZyString name, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::Static, std::move(log))
{
    SetTabStop(false);
    SetText("0.0 s");
    StartTimer(100ms);
}

void ZyGalleryClock::OnTimer()
{
    ++m_ticks;
    SetText(ZyString::FromInteger(m_ticks / 10) + "." + ZyString::FromInteger(m_ticks % 10) + " s");
    if (m_ticks % 10 == 0)
        Log("shows " + GetText());
}

ZyGalleryMeter::ZyGalleryMeter(ZyString name, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::ProgressBar, std::move(log))
{
    SetTabStop(false);
    m_feeder.Start();
}

void ZyGalleryMeter::Feed(ZyThread& feeder)
{
    for (float phase = 0; !feeder.Wait(1ms); phase += 0.002f)
    {
        m_level = 0.5f + 0.5f * std::sin(phase);
        m_invalidator.InvalidateAll();
    }
}

void ZyGalleryMeter::Paint(ZyDrawer& drawer)
{
    ZyRect bar = GetClientRect();
    bar.x2 = bar.x1 + static_cast<int>(m_level * static_cast<float>(bar.GetWidth())) - 1;
    drawer.FillRectangle(bar, drawer.GetStdColor(ZyStdColor::Green), ZyColorOp::Alphablend);
}

ZyGalleryPointer::ZyGalleryPointer(ZyString name, ZyStdCursor cursor, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::Button, std::move(log)), m_cursor(cursor)
{
    SetTabStop(false);
}

ZyGalleryDropTarget::ZyGalleryDropTarget(ZyString name, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::Edit, std::move(log))
{
    SetTabStop(false);
    SetAcceptsFiles(true);
}

bool ZyGalleryDropTarget::OnDropFiles(const std::vector<ZyString>& paths)
{
    for (const ZyString& path : paths)
        Log("got " + path);
    SetText(paths.empty() ? ZyString() : paths.back());
    return true;
}
