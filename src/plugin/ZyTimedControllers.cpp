#include "plugin/ZyTimedControllers.h"

#include <algorithm>
#include <limits>

namespace
{
std::optional<double> FindPosition(std::span<const ZyController* const> movers,
                                   const ZyTimedControllers::Movement& movement)
{
    std::optional<double> position;
    for (const ZyController* const mover : movers)
    {
        if (mover->Hears(movement.channel, movement.controller))
            position = mover->MapValue(movement.value);
    }
    return position;
}
} // namespace

void ZyTimedControllers::Add(int offset, const Event& event)
{
    const bool isHeard = m_controllers.controllersEnabled || m_controllers.noteControllersEnabled;
    if (!isHeard || (offset <= 0 && !m_waiting.GetFirst()))
        return Apply(event);
    if (m_waiting.IsFull())
        ApplyFirst();
    m_waiting.Add(m_now + std::max(0, offset), event);
}

int ZyTimedControllers::PassTime(int samples)
{
    m_now += samples;
    while (const auto* const first = m_waiting.GetFirst())
    {
        if (first->time > m_now)
            return static_cast<int>(std::min<std::int64_t>(first->time - m_now, std::numeric_limits<int>::max()));
        ApplyFirst();
    }
    return std::numeric_limits<int>::max();
}

void ZyTimedControllers::ApplyFirst()
{
    Apply(m_waiting.GetFirst()->event);
    m_waiting.DropFirst();
}

void ZyTimedControllers::Apply(const Event& event)
{
    if (const auto* const note = std::get_if<Note>(&event))
        m_controllers.ApplyNote(note->channel, note->note, note->velocity, note->on, note->sustained);
    else if (const auto& movement = std::get<Movement>(event); movement.controller == ZyController::pitchBend)
        m_controllers.ApplyPitchBend(movement.channel, movement.value * 2 - 1);
    else
        m_controllers.ApplyController(movement.channel, movement.controller, movement.value);
}

std::optional<ZyGoal> ZyTimedControllers::Foresee(const ZyParameter& parameter, int samples) const
{
    if (!m_waiting.GetFirst())
        return {};
    ZyMIDIControllers::Movers room;
    const auto movers = m_controllers.FindMovers(parameter, room);
    if (movers.empty())
        return {};
    std::optional<ZyGoal> goal;
    for (const auto& [time, event] : m_waiting.GetAll())
    {
        const auto* const movement = std::get_if<Movement>(&event);
        const auto position = movement ? FindPosition(movers, *movement) : std::nullopt;
        if (!position)
            continue;
        const int away = static_cast<int>(time - m_now);
        if (!goal || away <= samples)
            goal = {.samples = std::max(samples, away), .position = position};
        goal->claimedFor = away;
        if (away > samples)
            break;
    }
    if (goal && goal->samples > (parameter.HasArrived() ? 2 * samples : samples))
        return ZyGoal{.samples = samples, .claimedFor = goal->claimedFor};
    return goal;
}
