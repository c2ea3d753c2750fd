#include "parameters/ZyParameter.h"

#include "core/ZyException.h"
#include "core/ZyGuardAndReport.h"
#include "core/text/ZyFormatter.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cmath>

namespace
{
/// One that only rounding has put beside a limit is that limit.
double CheckDefault(const ZyString& name, double value, double minimum, double maximum)
{
    const double rounding = 1e-6 * (maximum - minimum);
    const auto show = [](double number) { return ZyString::FromDouble(number, 12); };
    if (!(minimum - rounding <= value && value <= maximum + rounding))
        throw ZyException(ZyFormat("The default of \"{0}\", {1}, is not from {2} to {3}.", name, show(value),
                                   show(minimum), show(maximum)));
    return std::clamp(value, minimum, maximum);
}
} // namespace

ZyParameter::ZyParameter(ZyParameterInfo info, double minimum, double maximum, double defaultValue, Values values)
    : m_info(std::move(info)),
      m_minimum(minimum),
      m_maximum(maximum),
      m_default(CheckDefault(m_info.name, defaultValue, minimum, maximum)),
      m_values(values),
      m_value(m_default),
      m_processed(m_default),
      m_target(m_default)
{}

void ZyParameter::SetValue(double value)
{
    if (std::isnan(value))
        return;
    if (const double limited = Limit(value); m_value.exchange(limited, std::memory_order_relaxed) != limited)
        AnnounceChange();
    else
        NoteChange(); // An editor may show what was typed in place of the value.
}

void ZyParameter::AnnounceChange()
{
    NoteChange();
    if (ZyParameterListener* const listener = m_listener)
        ZyGuardAndReport("ZyParameterListener::ParameterChanged", [&] { listener->ParameterChanged(*this); });
}

void ZyParameter::SetNormalizedValue(double position)
{
    if (!std::isnan(position))
        SetValue(FindValue(position));
}

double ZyParameter::FindValue(double position) const { return Limit(ToValue(std::clamp(position, 0.0, 1.0))); }

/// Halves go upwards.
double ZyParameter::Limit(double value) const
{
    return std::clamp(m_values == Values::Whole ? std::floor(value + 0.5) : value, m_minimum, m_maximum);
}

double ZyParameter::ToPosition(double value) const
{
    return m_maximum > m_minimum ? (value - m_minimum) / (m_maximum - m_minimum) : 0;
}

double ZyParameter::ToValue(double position) const { return m_minimum + (m_maximum - m_minimum) * position; }

void ZyParameter::Store(ZyXMLItem& item, const ZyString& key) const { item.SetAttributeDouble(key, GetValue()); }

void ZyParameter::Load(const ZyXMLItem& item, const ZyString& key)
{
    const ZyString* const text = item.FindAttribute(key);
    SetValue(text ? text->ToDouble() : m_default);
}

void ZyParameter::SetGroup(ZyString group)
{
    const std::lock_guard guard(m_groupLock);
    m_group = std::move(group);
}

ZyString ZyParameter::GetGroupText(int) const
{
    const std::lock_guard guard(m_groupLock);
    return ZyString::JoinWithDash(m_info.qualifier, m_group);
}

ZyString ZyParameter::GetValueTextFor(int, double position) const { return FormatValue(FindValue(position)); }

std::optional<double> ZyParameter::ParseNormalizedValue(int, const ZyString& text) const
{
    const std::optional<double> value = ParseValue(text);
    return value ? std::optional(ToPosition(Limit(*value))) : std::nullopt;
}

void ZyParameter::Follow(const ZyGoal& goal, bool glides)
{
    m_isFollowing = true;
    m_claimedFor = goal.claimedFor;
    const double value = goal.position && !std::isnan(*goal.position) ? FindValue(*goal.position) : GetValue();
    if (IsGliding() && value == m_target)
        return;
    m_target = value;
    const double distance = ToPosition(m_target) - m_position;
    if (!glides || std::abs(distance) <= 1e-5)
        return Arrive();
    m_step = distance / goal.samples;
    m_samplesLeft = goal.samples;
}

void ZyParameter::EndRun(int samples)
{
    m_claimedFor -= samples;
    if (!IsGliding())
        return;
    m_samplesLeft -= samples;
    if (m_samplesLeft <= 0)
        return Arrive();
    m_position += m_step * samples;
    m_processed = FindValue(m_position);
}

void ZyParameter::Arrive()
{
    m_processed = m_target;
    m_position = ToPosition(m_target);
    m_samplesLeft = 0;
}
