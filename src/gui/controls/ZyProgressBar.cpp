#include "gui/controls/ZyProgressBar.h"

#include "core/ZyRoundHalfUp.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyContentData.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "io/ZySettingsAttributes.h"

ZyProgressBar::ZyProgressBar(ZyString name) : ZyControl(std::move(name))
{
    SetControlType(ZyControlType::ProgressBar);
    SetPassive(true);
    SetTabStop(false);
    GetPlacement().ratio.y = 0;
}

void ZyProgressBar::SetRange(double minimum, double maximum)
{
    m_minimum = minimum;
    m_maximum = maximum;
    Invalidate();
}

void ZyProgressBar::SetValue(double value)
{
    if (value == m_value)
        return;
    const int oldPercentage = GetPercentage(), oldEnd = GetBarEnd();
    m_value = value;
    if (GetPercentage() != oldPercentage)
        return Invalidate();
    // Only the end of the bar moved. A style may inset it, and round it off.
    const int newEnd = GetBarEnd(), height = GetCurrentSize().y, cap = height / 2;
    InvalidateRect({std::min(oldEnd, newEnd) - cap, 0, std::max(oldEnd, newEnd) + cap, height - 1});
}

double ZyProgressBar::GetProgress() const
{
    return m_maximum == m_minimum ? 1 : (m_value - m_minimum) / (m_maximum - m_minimum);
}

int ZyProgressBar::GetPercentage() const { return ZyRoundHalfUp(GetProgress() * 100); }

int ZyProgressBar::GetBarEnd() const { return static_cast<int>((GetCurrentSize().x - 1) * GetValueSpan().to); }

ZyString ZyProgressBar::GetText() const { return ZyString::FromInteger(GetPercentage()) + "%"; }

ZyValueSpan ZyProgressBar::GetValueSpan() const { return {0, GetProgress() > 0 ? std::min(GetProgress(), 1.0) : 0}; }

void ZyProgressBar::Paint(ZyDrawer& drawer)
{
    ZyContentData(GetText(), ZyTextCenter | ZyTextMiddle | ZyTextSingleLine).Draw(drawer, GetClientRect());
}

void ZyProgressBar::GetHelpText(ZyHelpDescription& help) const
{
    ZyControl::GetHelpText(help);
    help.SetControl("Progress-bar", "Progressbar shows state during a time consuming operation. The operation shall "
                                    "finish when the percentage reaches 100%.");
}

void ZyProgressBar::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyProgressBarAttributes attributes;
    ZyControl::LoadFromXml(item);
    SetRange(ZyReadNumber(item, attributes.minimum, m_minimum), ZyReadNumber(item, attributes.maximum, m_maximum));
    SetValue(ZyReadNumber(item, attributes.value, m_value));
}
