#include "analyzer/editor/ZyLoudnessMeterItem.h"

#include "analyzer/editor/ZyLookControls.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"

#include <utility>

ZyLoudnessMeterItem::ZyLoudnessMeterItem(ZyWatchedTracks::Entry watched, ZyLoudnessMode mode,
                                         const ZyEvent<ZyEventParams>& onResetAll)
    : ZyContainer("Meter"),
      m_watched(std::move(watched)),
      m_onResetAll(onResetAll),
      m_reading(m_watched->track->measured.GetLoudness(), mode),
      m_name(AddChild<ZyTrackName>("name")),
      m_bar(AddChild<ZyBarMeter>("Channel0")),
      m_number(AddChild<ZyButton>("text", ZyContentData("").SetBorders({0, 0})))
{
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left).AddControl(m_name);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right).AddControl(m_number);
    AddLayout<ZyLayoutClient>(ZyAxis::X).AddControl(m_bar);
    m_name.SetMinimalClientSize({nameWidth, 0});
    m_number.SetControlType(ZyControlType::NoBackground);
    m_number.SetMinimalClientSize({numberWidth, 20});
    m_number.OnClick.Connect(*this, &ZyLoudnessMeterItem::OnNumberClick);

    m_bar.GetPlacement().border = {0, 4};
    m_bar.SetScale(scale.from, scale.to);
    m_bar.SetSegmentPitch(6);
    auto& level = AddRange();
    level.from = scale.from;
    level.to = &m_level;
    auto& maximum = AddRange();
    maximum.from = maximum.to = &m_maximum;
    ShowReading();
}

/// Green within one unit of the target, and red above.
ZyBarMeter::Range3Colors& ZyLoudnessMeterItem::AddRange()
{
    auto& range = m_bar.AddRange();
    range.thresholds = {-1, 1};
    range.colors = {ZyStdColor::Shape, ZyStdColor::Green, ZyStdColor::Red};
    return range;
}

void ZyLoudnessMeterItem::FollowLook() { m_name.SetContentText(m_watched->look.name); }

void ZyLoudnessMeterItem::Update()
{
    m_reading.Update();
    ShowReading();
}

void ZyLoudnessMeterItem::Reset()
{
    m_reading.Reset();
    ShowReading();
}

void ZyLoudnessMeterItem::OnNumberClick()
{
    if (GetHeldKeys().HasControl())
        Reset();
    else
        m_onResetAll.Fire({this});
}

void ZyLoudnessMeterItem::ShowReading()
{
    const auto move = [this](double& shown, double level) {
        const double before = std::exchange(shown, scale.Clamp(std::round(level * 10) / 10)); // As the number.
        m_bar.InvalidateBetween(before, shown);
    };
    const double level = m_reading.GetLevel(m_watched->IsSuspended());
    move(m_level, level);
    move(m_maximum, m_reading.GetMaximum().value_or(scale.from));
    m_number.SetContentText(ZyLoudnessReading::FormatLevel(level));
}
