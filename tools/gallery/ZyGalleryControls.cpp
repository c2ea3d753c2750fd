#include "gallery/ZyGalleryControls.h"

#include "drawing/ZyDrawer.h"
#include "drawing/ZyTextLayouter.h"
#include "gui/base/ZyClipboard.h"
#include "gui/base/ZyStyle.h"
#include "platform/ZyKey.h"

#include <cmath>

using namespace std::chrono_literals;

ZyGalleryControl::ZyGalleryControl(ZyString name, ZyControlType type, ZyGalleryLog log)
    : ZyControl(name), m_text(std::move(name)), m_log(std::move(log))
{
    SetControlType(type);
    SetHoverFeedback(true);
}

ZySize ZyGalleryControl::ComputeMinimalSize()
{
    const ZySize text = ZyTextLayouter::MeasureText(GetStyle().GetStdFont(GetFont()), m_text);
    return {text.x, text.y};
}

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

bool ZyGalleryButton::OnEvent(ZySystemEvent& event)
{
    const bool isWanted =
        event.IsKeyboardEvent() && event.modifiers == 0 && (event.key == ZyKeySpace || event.key == ZyKeyEnter);
    if (isWanted && event.type == ZySystemEvent::KeyDown)
        OnClick.Post({{this}, event.position});
    return isWanted || ZyControl::OnEvent(event);
}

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

bool ZyGalleryEdit::OnEvent(ZySystemEvent& event)
{
    const auto change = [this](ZyString text) {
        SetText(std::move(text));
        Log("holds \"" + GetText() + "\"");
        return true;
    };
    const bool isCommand = event.Has(ZySystemEvent::Control);
    switch (event.type)
    {
    case ZySystemEvent::FocusGained:
        StartTimer(400ms);
        break;
    case ZySystemEvent::FocusLost:
        StopTimer();
        break;
    case ZySystemEvent::Character:
        if (isCommand || event.key < ' ' || event.key == 127)
            return false;
        return change(GetText() + ZyString(static_cast<char32_t>(event.key)));
    case ZySystemEvent::KeyDown:
        if (event.key == ZyKeyBackspace && !GetText().IsEmpty())
            return change(GetText().Mid(0, GetText().GetLength() - 1));
        if (isCommand && event.key == 'V')
            return change(GetText() + ZyClipboard::GetText());
        if (isCommand && (event.key == 'C' || event.key == 'X'))
        {
            ZyClipboard::SetText(GetText());
            return event.key == 'C' || change({});
        }
        break;
    default:
        break;
    }
    return ZyControl::OnEvent(event);
}

ZyGalleryPad::ZyGalleryPad(ZyString name, ZyGalleryLog log)
    : ZyGalleryControl(std::move(name), ZyControlType::Edit, std::move(log))
{}

void ZyGalleryPad::Paint(ZyDrawer& drawer)
{
    PaintText(drawer, GetText());
    drawer.FillCircle(m_dot, 5, drawer.GetStdColor(ZyStdColor::Highlight), ZyColorOp::Alphablend);
}

bool ZyGalleryPad::OnEvent(ZySystemEvent& event)
{
    if (event.type == ZySystemEvent::Wheel)
    {
        Log("turned " + ZyString::FromInteger(event.GetWheelSteps()));
        return true;
    }
    const bool isEnd = event.type == ZySystemEvent::LeftUp;
    if (!isEnd && event.type != ZySystemEvent::LeftDown && !(event.type == ZySystemEvent::MouseMove && HasCapture()))
        return ZyControl::OnEvent(event);
    m_dot = event.position - GetWindowPosition();
    Invalidate();
    if (isEnd)
        Log("dropped its dot at " + ZyString::FromInteger(m_dot.x) + " " + ZyString::FromInteger(m_dot.y));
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
