#include "parameters/ZyNoteController.h"

#include "core/text/ZyFormatter.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

#include <cmath>

namespace
{
ZyParameterInfo GetNoteControllerInfo(int number, const ZyString& name)
{
    return ZyDescribeControllerSetting("MIDI note controllers", ZyFormat("Note controller {0} {1}", number, name));
}

ZyNoteControllerMode ReadMode(const ZyXMLItem& item)
{
    if (item.HasAttribute("Logarithmic"))
        return static_cast<ZyNoteControllerMode>(item.GetAttributeBool("Logarithmic"));
    if (const ZyString* const name = item.FindAttribute("Mode"))
        return zyNoteControllerModeNames.Parse<ZyNoteControllerMode>(*name);
    return ZyNoteControllerMode::Logarithmic;
}
} // namespace

ZyNoteController::ZyNoteController(int number)
    : enabled(GetNoteControllerInfo(number, "Enabled")),
      value(GetNoteControllerInfo(number, "Value"), {}),
      maxValue(GetNoteControllerInfo(number, "MaxValue"), {.defaultValue = 1})
{}

double ZyNoteController::MapPitch(double pitch) const
{
    const double frequency = 440 * std::exp2((pitch - 69) / 12);
    const double part =
        mode == ZyNoteControllerMode::Linear ? (frequency - 20) / 19980 : std::log10(frequency / 20) / 3;
    return value.GetValue() + (maxValue.GetValue() - value.GetValue()) * part;
}

std::optional<double> ZyNoteController::MapKey(int key, bool on, double present) const
{
    const ZyNoteControllerMode now = mode;
    const bool allOctaves =
        now == ZyNoteControllerMode::OnOffAllOctaves || now == ZyNoteControllerMode::SwitchAllOctaves;
    if (allOctaves ? (key - note) % 12 != 0 : key != note)
        return std::nullopt;
    const bool switches = now == ZyNoteControllerMode::Switch || now == ZyNoteControllerMode::SwitchAllOctaves;
    if (switches && !on)
        return std::nullopt;
    return (switches ? present < 0.5 : on) ? maxValue.GetValue() : value.GetValue();
}

void ZyNoteController::Store(ZyXMLItem& item) const
{
    ZyWriteUnless(0, item, "Enabled", enabled.IsOn());
    parameter.Store(item);
    item.SetAttribute("Mode", zyNoteControllerModeNames.GetName(mode.load()));
    ZyWriteUnless(0, item, "Channel", channel);
    ZyWriteUnless(48, item, "Note", note);
    ZyWriteUnless(0.0, item, "Value", value.GetValue());
    ZyWriteUnless(1.0, item, "MaxValue", maxValue.GetValue());
}

void ZyNoteController::Load(const ZyXMLItem& item, const ZyParameterList& parameters)
{
    parameter.Load(item, parameters);
    mode = ReadMode(item);
    channel = ZyController::ReadChannel(item);
    note = ZyReadInteger(item, "Note", 48, 0, 127);
    value.SetValue(ZyReadNumber(item, "Value", 0));
    maxValue.SetValue(ZyReadNumber(item, "MaxValue", 1));
    enabled.SetValue(item.GetAttributeBool("Enabled"));
}
