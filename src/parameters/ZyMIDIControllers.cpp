#include "parameters/ZyMIDIControllers.h"

#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterList.h"

#include <algorithm>

namespace
{
template <typename Controllers>
void StoreEnabled(const Controllers& controllers, ZyXMLItem& list, const ZyString& name)
{
    for (std::size_t i = 0; i < controllers.size(); i++)
    {
        const ZyString itemName = name + ZyString::FromUnsigned(i);
        list.RemoveSubItems(itemName);
        if (controllers[i].enabled.IsOn())
            controllers[i].Store(list.AddSubItem(itemName));
    }
}

template <typename Controllers>
void LoadEnabled(Controllers& controllers, const ZyXMLItem* list, const ZyString& name,
                 const ZyParameterList& parameters)
{
    for (std::size_t i = 0; i < controllers.size(); i++)
    {
        if (const ZyXMLItem* const item = list ? list->FindSubItem(name + ZyString::FromUnsigned(i)) : nullptr)
            controllers[i].Load(*item, parameters);
        else
            controllers[i].enabled.SetValue(false);
    }
}
} // namespace

ZyMIDIControllers::ZyMIDIControllers(ZyParameterList& parameters) : m_parameters(parameters)
{
    for (int number = 1; number <= count; number++)
    {
        m_controllers.emplace_back(number);
        m_noteControllers.emplace_back(number);
    }
}

void ZyMIDIControllers::AddToParameters()
{
    for (ZyController& controller : m_controllers)
    {
        m_parameters.Add(controller.enabled);
        m_parameters.Add(controller.value);
        m_parameters.Add(controller.maxValue);
        m_parameters.Add(controller.range);
        m_parameters.Add(controller.invert);
    }
    for (ZyNoteController& controller : m_noteControllers)
    {
        m_parameters.Add(controller.enabled);
        m_parameters.Add(controller.value);
        m_parameters.Add(controller.maxValue);
    }
}

void ZyMIDIControllers::Move(const ZyController& controller, double value)
{
    m_parameters.SetValue(controller.parameter.GetIndex(), controller.MapValue(value));
}

void ZyMIDIControllers::ApplyController(int channel, int controller, double value)
{
    for (const ZyController& each : m_controllers)
    {
        if (controllersEnabled && each.Hears(channel, controller))
            Move(each, value);
    }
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
    m_parameters.SetValue(controller.parameter.GetIndex(), controller.MapPitch(m_lastNote + m_bend));
}

void ZyMIDIControllers::ApplyNote(int channel, int note, double velocity, bool on, bool sustained)
{
    for (const ZyController& controller : m_controllers)
    {
        if (controllersEnabled && (controller.Hears(channel, ZyController::velocity) ||
                                   (on && controller.Hears(channel, ZyController::noteOnVelocity))))
            Move(controller, velocity);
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
                m_parameters.SetValue(index, *value);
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
    StoreEnabled(m_controllers, item.GetOrAddSubItem("Controllers"), "Controller");
    StoreEnabled(m_noteControllers, item.GetOrAddSubItem("NoteControllers"), "NoteController");
}

void ZyMIDIControllers::Load(const ZyXMLItem& item)
{
    LoadEnabled(m_controllers, item.FindSubItem("Controllers"), "Controller", m_parameters);
    LoadEnabled(m_noteControllers, item.FindSubItem("NoteControllers"), "NoteController", m_parameters);
}
