#include "parameters/ZyController.h"

#include "core/text/ZyFormatter.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterList.h"

#include <algorithm>

namespace
{
/// An attribute: only a parameter of just that name counts. In older settings, which lack it, the name may be an old
/// one.
constexpr const char* isNameExact = "ExactParameterName";

/// An attribute: how many parameters of the same name stand before it.
constexpr const char* namesakesBefore = "ParametersOfThatNameBefore";
} // namespace

void ZyParameterBinding::Bind(const ZyParameterList& parameters, int index)
{
    Set(index, {parameters.GetID(index), parameters.CountNamesakesBefore(index)});
}

void ZyParameterBinding::FollowTemporary(const ZyParameterList& parameters)
{
    const std::lock_guard guard(m_lock);
    if (m_index == unassigned || m_index >= parameters.GetCount())
        m_index = parameters.FindID(m_target.name, m_target.namesakesBefore).value_or(unassigned);
}

void ZyParameterBinding::Set(int index, Target target)
{
    const std::lock_guard guard(m_lock);
    m_index = index;
    m_target = std::move(target);
}

ZyParameterBinding::Target ZyParameterBinding::GetTarget() const
{
    const std::lock_guard guard(m_lock);
    return m_target;
}

void ZyParameterBinding::Store(ZyXMLItem& item) const
{
    const std::lock_guard guard(m_lock);
    item.SetAttribute("ParameterName", m_target.name);
    ZyWriteUnless(0, item, namesakesBefore, m_target.namesakesBefore);
    ZyWriteUnless(0, item, isNameExact, !m_target.name.IsEmpty());
}

void ZyParameterBinding::Load(const ZyXMLItem& item, const ZyParameterList& parameters)
{
    Target target{item.GetAttribute("ParameterName"), item.GetAttributeInt(namesakesBefore)};
    if (const auto index = item.GetAttributeBool(isNameExact) ? parameters.FindID(target.name, target.namesakesBefore)
                                                              : parameters.Match(target.name, target.namesakesBefore))
        Bind(parameters, *index);
    else
        Set(unassigned, target.name.GetLength() <= longestName ? std::move(target) : Target());
}

ZyParameterInfo ZyDescribeControllerSetting(ZyString group, ZyString name)
{
    return {.name = std::move(name),
            .qualifier = std::move(group),
            .text = ZyParameterTextPercent,
            .order = zyControllerOrder,
            .belongsToEffect = false};
}

namespace
{
ZyParameterInfo GetControllerInfo(int number, const ZyString& name)
{
    return ZyDescribeControllerSetting("MIDI controllers", ZyFormat("Controller {0} {1}", number, name));
}
} // namespace

ZyController::ZyController(int number)
    : enabled(GetControllerInfo(number, "Enabled")),
      value(GetControllerInfo(number, "Value"), {}),
      maxValue(GetControllerInfo(number, "MaxValue"), {.defaultValue = 1}),
      range(GetControllerInfo(number, "Range"), {.defaultValue = 1}),
      invert(GetControllerInfo(number, "Invert"))
{}

int ZyController::ReadChannel(const ZyXMLItem& item) { return ZyReadInteger(item, "Channel", 0, 0, 16); }

int ZyController::ReadController(const ZyXMLItem& item, int missing)
{
    return ZyReadInteger(item, "Controller", missing, 0, noteOnVelocity);
}

bool ZyController::Hears(int midiChannel, int midiController) const
{
    return enabled.IsOn() && (channel == 0 || channel == midiChannel) && controller == midiController;
}

double ZyController::MapValue(double position) const
{
    const double part = invert.IsOn() ? 1 - position : position;
    const double bipolar = part * 2 - 1;
    const double base = value.GetValue();
    const double width = range.GetValue();
    const double half = width / 2;
    switch (rangeMode)
    {
    case ZyRangeMode::UpAndDown:
        return base + std::min({half, base, 1 - base}) * bipolar;
    case ZyRangeMode::FullRange:
        return std::clamp(base, half, 1 - half) + half * bipolar;
    case ZyRangeMode::UpOnly:
        return base + std::min(width, 1 - base) * part;
    case ZyRangeMode::DownOnly:
        return base - std::min(width, base) * part;
    case ZyRangeMode::Interval:
        return base + (maxValue.GetValue() - base) * part;
    }
    return base;
}

void ZyController::Store(ZyXMLItem& item) const
{
    ZyWriteUnless(0, item, "Enabled", enabled.IsOn());
    parameter.Store(item);
    ZyWriteUnless(0.0, item, "Value", value.GetValue());
    ZyWriteUnless(0.0, item, "MaxValue", maxValue.GetValue());
    ZyWriteUnless(1.0, item, "Range", range.GetValue());
    ZyWriteUnless(0, item, "Channel", channel);
    ZyWriteUnless(1, item, "Controller", controller);
    item.SetAttributeInt("FullRange", static_cast<int>(rangeMode.load()));
    ZyWriteUnless(0, item, "Invert", invert.IsOn());
}

void ZyController::Load(const ZyXMLItem& item, const ZyParameterList& parameters)
{
    parameter.Load(item, parameters);
    value.SetValue(ZyReadNumber(item, "Value", 0));
    maxValue.SetValue(ZyReadNumber(item, "MaxValue", 0));
    range.SetValue(ZyReadNumber(item, "Range", 1));
    channel = ReadChannel(item);
    controller = ReadController(item, 1);
    rangeMode = ZyRangeMode{ZyReadInteger(item, "FullRange", static_cast<int>(ZyRangeMode::UpOnly), 0,
                                          static_cast<int>(ZyRangeMode::Interval))};
    invert.SetValue(item.GetAttributeBool("Invert"));
    enabled.SetValue(item.GetAttributeBool("Enabled"));
}
