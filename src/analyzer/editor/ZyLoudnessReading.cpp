/*
 * Turns a loudness history into the level and maximum of one meter. Update moves on only the
 * measurement that the mode needs, so the getters show nothing newer than the last call of it.
 */
#include "analyzer/editor/ZyLoudnessReading.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"

namespace
{
double ToLevel(double power)
{
    constexpr double target = -23;
    return ZyLoudness::ToLUFS(power) - target;
}
} // namespace

ZyLoudnessReading::ZyLoudnessReading(const ZyLoudnessHistory& history, ZyLoudnessMode mode)
    : m_history(history), m_mode(mode), m_moving(history)
{
    Reset();
}

void ZyLoudnessReading::Update()
{
    if (m_mode == ZyLoudnessMode::Integrated)
        m_integrated.Update(m_history);
    else
        m_moving.Update(m_history);
}

// Restarts both measurements, whatever the mode is; the constructor relies on this as well.
void ZyLoudnessReading::Reset()
{
    m_moving.ResetMaximum();
    m_integrated.Reset(m_history);
}

double ZyLoudnessReading::GetLevel(bool isSuspended) const
{
    if (m_mode == ZyLoudnessMode::Integrated)
        return ToLevel(m_integrated.GetPower());
    // Only the present level is silenced; GetMaximum does not depend on suspension.
    return ToLevel(isSuspended ? 0 : Select(m_moving.GetPower()));
}

std::optional<double> ZyLoudnessReading::GetMaximum() const
{
    if (m_mode == ZyLoudnessMode::Integrated)
        return std::nullopt;
    return ToLevel(Select(m_moving.GetMaximum()));
}

double ZyLoudnessReading::Select(const ZyMovingPower& power) const
{
    return m_mode == ZyLoudnessMode::Momentary ? power.momentary : power.shortTerm;
}

ZyString ZyLoudnessReading::FormatLevel(double level)
{
    if (level < silence)
        return ZyTranslate("silence");
    // -0.04 would be rounded to zero but keep its sign, while -0.06 is far enough away to become
    // -0.1.
    return ZyFormat("{0;.1}", std::abs(level) < 0.05 ? 0.0 : level); // Never "-0.0".
}
