#include "plugin/ZyTimedControllers.h"

#include <algorithm>
#include <limits>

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

std::optional<ZyGoal> ZyTimedControllers::Foresee(const ZyParameter& parameter, int index, int samples) const
{
    std::optional<ZyGoal> goal;
    for (const auto& [time, event] : m_waiting.GetAll())
    {
        const auto* const movement = std::get_if<Movement>(&event);
        const auto position =
            movement ? m_controllers.Foresee(index, movement->channel, movement->controller, movement->value)
                     : std::nullopt;
        if (!position)
            continue;
        const std::int64_t away = time - m_now;
        if (away > samples && goal)
            break;
        if (away > (parameter.HasArrived() ? 2 * samples : samples))
            return ZyGoal{samples};
        goal = {std::max(samples, static_cast<int>(away)), position};
    }
    return goal;
}
