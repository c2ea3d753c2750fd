/*
 * Shows one track's loudness in the mode given at construction. Update reads the track's
 * measurement, stores level and maximum in members that the bar reads through pointers, and has
 * only the changed part of the bar drawn again. The number gets the same level as text. A reset
 * acts on the track's measurement itself, not just on this display. A plain click on the number is
 * passed on through an event that the owner supplies and that must outlive the meter.
 */
#include "analyzer/editor/ZyLoudnessMeterItem.h"

#include "analyzer/editor/ZyLookControls.h"
#include "analyzer/editor/ZyNameColumn.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyFont.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"

#include <utility>

namespace
{
/// What a meter shows, in units above the target of -23 LUFS.
struct Reading
{
    double level;
    double highest; ///< The integrated loudness has none.
};

// Loudness of -20 LUFS gives 3, and -30 LUFS gives -7.
double ToLevel(double power)
{
    constexpr double target = -23;
    return ZyLoudness::ToLUFS(power) - target;
}

Reading Read(const ZyWatchedTrack& watched, ZyLoudnessMode mode)
{
    ZyMeasuredTrack& track = watched.track->measured;
    // Zero power stands in for the missing maximum, which puts its mark at the lower end of the
    // scale.
    if (mode == ZyLoudnessMode::Integrated)
        return {ToLevel(track.GetIntegratedLoudness().GetPower()), ToLevel(0)};
    const auto part = mode == ZyLoudnessMode::Momentary ? &ZyMovingPower::momentary : &ZyMovingPower::shortTerm;
    const ZyMovingLoudness& moving = track.GetLoudness().moving;
    // A suspended track has no present loudness, but its maximum stays.
    return {ToLevel(watched.IsSuspended() ? 0 : moving.GetPower().*part), ToLevel(moving.GetHighest().*part)};
}

ZyString FormatLevel(double level)
{
    constexpr double silence = -100; // Whatever is lower.
    if (level < silence)
        return ZyTranslate("silence");
    return ZyFormat("{0;.1}", level);
}
} // namespace

// A strip in the track's colour, which fills the left half of its width.
class ZyLoudnessMeterItem::ColorMark final : public ZyControl
{
public:
    ColorMark() : ZyControl("color")
    {
        SetControlType(ZyControlType::NoBackground);
        SetTabStop(false);
    }

    void SetColor(ZyColor color)
    {
        if (std::exchange(m_color, color) != color)
            Invalidate();
    }

    ZySize ComputeMinimalSize() override { return {GetStyle().ScaleX(colorWidth), 0}; }

private:
    void Paint(ZyDrawer& drawer) override
    {
        ZyRect rect = GetClientRect(); // The other half is a gap.
        rect.x2 = (rect.x1 + rect.x2) / 2;
        drawer.FillRectangle(rect, m_color, ZyColorOp::Alphablend);
    }

    ZyColor m_color;
};

/// All numbers have one decimal, so their points lie below each other. Those in high rows are larger than measured.
class ZyLoudnessMeterItem::Number final : public ZyButton
{
public:
    Number() : ZyButton("text", ZyContentData("", ZyContentData::singleLine | ZyTextRight).SetBorders({0, 0}))
    {
        SetFont(ZyStdFont::Large2);
        SetControlType(ZyControlType::NoBackground);
        SetMinimalClientSize({numberWidth, 20});
        GetMeasuring().hasWidthForText = true;
    }

private:
    void Paint(ZyDrawer& drawer) override
    {
        ZyContentData content = GetContent();
        const ZyString text = content.GetText();
        constexpr int highRow = 26, parts = 100; // Scaled by itself, it would lose its fraction.
        // At a scale of 1.25 the limit is 32.5 pixels: a height of 33 gives 3300 and reaches 3250,
        // while 32 gives 3200 and does not.
        if (GetSize().y * parts >= GetStyle().ScaleY(highRow * parts))
            content.SetFont(ZyStdFont::Large3);
        const ZyFont& font = drawer.GetStdFont(content.GetFont());
        ZyRect rect = GetClientRect();
        rect.x2 -= GetStyle().ScaleX(4);
        // Digits can differ in width. If "1" is 3 pixels narrower than "0", text that ends in "1"
        // moves 3 pixels to the left, so that its last digit begins where a "0" would. Words are
        // not moved, and empty text must not be indexed.
        if (const char16_t last = text.IsEmpty() ? u'0' : text[text.GetLength() - 1]; last >= u'0' && last <= u'9')
            rect.x2 -= font.GetAdvance(u'0') - font.GetAdvance(last);
        content.SetAlignment(ZyAlignment::LeftTop).Draw(drawer, rect);
    }
};

ZyLoudnessMeterItem::ZyLoudnessMeterItem(ZyWatchedTracks::Entry watched, ZyLoudnessMode mode,
                                         const ZyEvent<ZyEventParams>& onResetAll)
    : ZyContainer("Meter"),
      m_watched(std::move(watched)),
      m_onResetAll(onResetAll),
      m_mode(mode),
      m_color(AddChild<ColorMark>()),
      m_name(AddChild<ZyTrackName>("name")),
      m_bar(AddChild<ZyBarMeter>("Channel0")),
      m_number(AddChild<Number>())
{
    // The sides take their room first, and the bar gets what is left between name and number.
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left).AddControl(m_color);
    m_nameColumn = &AddLayout<ZyNameColumn>(m_name);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right).AddControl(m_number);
    AddLayout<ZyLayoutClient>(ZyAxis::X).AddControl(m_bar);
    m_name.SetFont(ZyStdFont::Bold);
    m_number.OnClick.Connect(*this, &ZyLoudnessMeterItem::OnNumberClick);

    // The casts give the list one type, which could not be deduced from two kinds of pointers.
    for (ZyControl* control : {static_cast<ZyControl*>(&m_color), static_cast<ZyControl*>(&m_bar)})
        control->GetPlacement().border = {0, 4};
    m_bar.SetScale(scale.from, scale.to);
    m_bar.SetSegmentPitch(6);
    auto& level = AddRange();
    level.from = scale.from;
    level.to = &m_level;
    auto& maximum = AddRange();
    // With both ends at the maximum, this range is a mark and not a bar.
    maximum.from = maximum.to = &m_maximum;
    // Comes last, because it needs the finished bar and replaces the starting values with measured
    // ones.
    Update();
}

/// Green within one unit of the target, and red above.
ZyBarMeter::Range3Colors& ZyLoudnessMeterItem::AddRange()
{
    auto& range = m_bar.AddRange();
    range.thresholds = {-1, 1};
    range.colors = {ZyStdColor::Shape, ZyStdColor::Green, ZyStdColor::Red};
    return range;
}

void ZyLoudnessMeterItem::FollowLook()
{
    m_color.SetColor(m_watched->look.color);
    m_name.SetContentText(m_watched->look.name);
}

// Updates at once, so that the old maximum does not stay until the next regular update.
void ZyLoudnessMeterItem::Reset()
{
    constexpr std::chrono::milliseconds longestBlock{250};
    m_watched->track->measured.ResetLoudness(m_watched->waits >= longestBlock);
    Update();
}

// The event's receiver resets the meters, including this one, so nothing is reset here in that
// case.
void ZyLoudnessMeterItem::OnNumberClick()
{
    if (GetHeldKeys().HasControl())
        Reset();
    else
        m_onResetAll.Fire({this});
}

void ZyLoudnessMeterItem::Update()
{
    const auto move = [this](double& shown, double level) {
        // 3.26 becomes 3.3, and 20 stops at the scale's end of 18. Changes too small for the
        // number do not move the bar either.
        const double before = std::exchange(shown, scale.Clamp(std::round(level * 10) / 10)); // As the number.
        m_bar.InvalidateBetween(before, shown);
    };
    const Reading reading = Read(*m_watched, m_mode);
    move(m_level, reading.level);
    move(m_maximum, reading.highest);
    // The number gets the level before it is cut off, so it can show 20.0 while the bar stands at
    // 18.
    m_number.SetContentText(FormatLevel(reading.level));
}
