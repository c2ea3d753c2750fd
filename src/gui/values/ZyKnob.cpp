/*
 * Shows a label above the value's text, each in its own half of the client area, while pressing,
 * dragging and typing stay with the base class.
 */
#include "gui/values/ZyKnob.h"

#include "drawing/ZyDrawer.h"

ZyKnob::ZyKnob(ZyString name, std::unique_ptr<ZyValue> value, ZyContentData label)
    : ZyRotator(std::move(name), std::move(value))
{
    SetControlType(ZyControlType::Knob);
    GetPlacement().ratio.x = 100;
    SetLabel(std::move(label));
}

void ZyKnob::SetLabel(ZyContentData label)
{
    m_label = std::move(label);
    m_label.SetTextPlacement(ZyContentData::singleLine | ZyTextCenter | ZyTextEllipsis);
    Invalidate();
}

/// Bold above a normal value.
ZyContentData ZyKnob::GetShownLabel() const
{
    ZyContentData label = m_label;
    // Only the copy turns bold. The stored label keeps its font setting, so the choice is made
    // anew on each call and follows the control's font.
    if (label.GetFont() == ZyStdFont::Own && GetFont() == ZyStdFont::Normal)
        label.SetFont(ZyStdFont::Bold);
    return label;
}

bool ZyKnob::IsOnValueText(ZyPoint point) const
{
    // A square as wide as the control is high does not count as text: at a height of 40, x = 40 is
    // still outside and x = 41 is on it.
    return point.x > GetCurrentSize().y && GetClientRect().Contains(point);
}

ZySize ZyKnob::ComputeMinimalSize()
{
    const ZySize value = ZyRotator::ComputeMinimalSize();
    // Measured from the same label that Paint draws, since bold letters may need more width than
    // those of m_label.
    const ZySize label = GetShownLabel().ComputeSize(GetDrawStyle());
    return ZyMax(value, label);
}

void ZyKnob::Paint(ZyDrawer& drawer)
{
    ZyRect upper = GetClientRect(), lower = upper;
    upper.y2 = lower.y1 = (upper.y1 + upper.y2) / 2;
    // Each line needs all of its half, or letters lose their descenders.
    GetShownLabel().SetBorderY(0).Draw(drawer, upper);
    DrawFitting(drawer, ZyContentData(GetContent()).SetBorderY(0), lower);
}
