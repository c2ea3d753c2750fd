#include "parameters/ZyMIDIControllers.h"

#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterList.h"

#include <algorithm>
#include <vector>

namespace
{
/// What hosts see of a controller, in their order.
template <typename Controller>
std::vector<ZyParameter*> ListParameters(Controller& controller)
{
    std::vector<ZyParameter*> parameters{&controller.enabled, &controller.value, &controller.maxValue};
    if constexpr (requires { controller.range; })
        parameters.insert(parameters.end(), {&controller.range, &controller.invert});
    return parameters;
}

template <typename Controller>
ZyXMLItem StoreAlone(const Controller& controller)
{
    ZyXMLItem item;
    controller.Store(item);
    return item;
}

/// Disabled controllers count too: their user finds them as they were left.
template <typename Controller>
void StoreChanged(const std::deque<Controller>& controllers, ZyXMLItem& list, const ZyString& name)
{
    const ZyXMLItem unused = StoreAlone(Controller(1));
    for (std::size_t i = 0; i < controllers.size(); ++i)
    {
        const ZyString itemName = name + ZyString::FromUnsigned(i);
        list.RemoveSubItems(itemName);
        if (ZyXMLItem stored = StoreAlone(controllers[i]); stored != unused)
        {
            stored.SetName(itemName);
            list.AddSubItem({}) = std::move(stored);
        }
    }
}

template <typename Controller>
void LoadAll(std::deque<Controller>& controllers, const ZyXMLItem* list, const ZyString& name,
             const ZyParameterList& parameters, ZyMIDIControllers::Others others, std::span<const int> kept)
{
    const ZyXMLItem unused = StoreAlone(Controller(1));
    for (std::size_t i = 0; i < controllers.size(); ++i)
    {
        if (controllers[i].enabled.IsOn() && std::ranges::count(kept, controllers[i].parameter.GetIndex()) > 0)
            continue;
        const ZyXMLItem* const found = list ? list->FindSubItem(name + ZyString::FromUnsigned(i)) : nullptr;
        const ZyXMLItem& stored = found ? *found : unused;
        const bool isNeeded = stored.GetAttributeBool("Enabled") || StoreAlone(controllers[i]) == unused;
        if (isNeeded || others == ZyMIDIControllers::Others::Reset)
            controllers[i].Load(stored, parameters);
        else
            controllers[i].enabled.SetValue(false);
    }
}
} // namespace

ZyMIDIControllers::ZyMIDIControllers(ZyParameterList& parameters) : m_parameters(parameters)
{
    for (int number = 1; number <= count; ++number)
    {
        m_controllers.emplace_back(number);
        m_noteControllers.emplace_back(number);
    }
}

void ZyMIDIControllers::AddToParameters()
{
    const auto add = [this](auto& controller) {
        for (ZyParameter* const parameter : ListParameters(controller))
            m_parameters.Add(*parameter);
    };
    std::ranges::for_each(m_controllers, add);
    std::ranges::for_each(m_noteControllers, add);
}

void ZyMIDIControllers::FollowTemporaryParameters()
{
    const auto follow = [this](auto& controller) { controller.parameter.FollowTemporary(m_parameters); };
    std::ranges::for_each(m_controllers, follow);
    std::ranges::for_each(m_noteControllers, follow);
}

void ZyMIDIControllers::MoveByNote(int parameter, double position)
{
    m_parameters.SetValue(parameter, position);
    m_haveNotesMoved = true;
}

void ZyMIDIControllers::ApplyController(int channel, int controller, double value)
{
    for (const ZyController& each : m_controllers)
    {
        if (controllersEnabled && each.Hears(channel, controller))
            m_parameters.SetValue(each.parameter.GetIndex(), each.MapValue(value));
    }
}

std::span<const ZyController* const> ZyMIDIControllers::FindMovers(const ZyParameter& parameter, Movers& room) const
{
    std::size_t found = 0;
    const std::optional<int> index = controllersEnabled ? m_parameters.FindFirst(parameter) : std::nullopt;
    for (const ZyController& each : m_controllers)
    {
        if (index && each.enabled.IsOn() && each.parameter.GetIndex() == *index)
            room[found++] = &each;
    }
    return std::span(room).first(found);
}

bool ZyMIDIControllers::AreMoving(const ZyParameter& parameter) const
{
    const std::optional<int> index = m_parameters.FindFirst(parameter);
    const auto moves = [index](const auto& each) { return each.enabled.IsOn() && each.parameter.GetIndex() == index; };
    return (controllersEnabled && std::ranges::any_of(m_controllers, moves)) ||
           (noteControllersEnabled && std::ranges::any_of(m_noteControllers, moves));
}

void ZyMIDIControllers::ApplyPitchBend(int channel, double bend)
{
    m_bend = bend;
    ApplyController(channel, ZyController::pitchBend, (bend + 1) / 2);
    for (ZyNoteController& controller : m_noteControllers)
    {
        if (noteControllersEnabled && m_heldNotes > 0 && controller.Hears(channel) && controller.FollowsPitch())
            ApplyPitch(controller);
    }
}

void ZyMIDIControllers::ApplyPitch(ZyNoteController& controller)
{
    MoveByNote(controller.parameter.GetIndex(), controller.MapPitch(m_lastNote + m_bend));
}

void ZyMIDIControllers::ApplyNote(int channel, int note, double velocity, bool on, bool sustained)
{
    for (const ZyController& controller : m_controllers)
    {
        if (controllersEnabled && (controller.Hears(channel, ZyController::velocity) ||
                                   (on && controller.Hears(channel, ZyController::noteOnVelocity))))
            MoveByNote(controller.parameter.GetIndex(), controller.MapValue(velocity));
    }
    if (!noteControllersEnabled)
        return;
    m_heldNotes = std::max(0, m_heldNotes + (on ? 1 : sustained ? 0 : -1));
    for (ZyNoteController& controller : m_noteControllers)
    {
        if (!controller.Hears(channel))
            continue;
        const int index = controller.parameter.GetIndex();
        if (!controller.FollowsPitch())
        {
            if (const auto value = controller.MapKey(note, on, m_parameters.GetValue(index)))
                MoveByNote(index, *value);
        }
        else if (on)
        {
            m_lastNote = note;
            ApplyPitch(controller);
        }
    }
}

void ZyMIDIControllers::Store(ZyXMLItem& item) const
{
    StoreChanged(m_controllers, item.GetOrAddSubItem("Controllers"), "Controller");
    StoreChanged(m_noteControllers, item.GetOrAddSubItem("NoteControllers"), "NoteController");
}

void ZyMIDIControllers::Load(const ZyXMLItem& item, Others others, std::span<const int> kept)
{
    LoadAll(m_controllers, item.FindSubItem("Controllers"), "Controller", m_parameters, others, kept);
    LoadAll(m_noteControllers, item.FindSubItem("NoteControllers"), "NoteController", m_parameters, others, kept);
}
