#include "parameters/editor/ZyParameterControl.h"

#include "core/text/ZyTranslate.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZySelector.h"
#include "gui/edits/ZyEdit.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZySwitcher.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyValueButton.h"
#include "io/values/ZyValueList.h"
#include "io/values/ZyValueNumber.h"
#include "parameters/ZyPanelParameters.h"
#include "parameters/ZyParameterFloat.h"
#include "richtext/ZyFormatMarkup.h"

namespace
{
using Control = ZyParameterLook::Control;

/// Lasts as long as the user holds a parameter.
class Gesture : public ZyObject
{
public:
    Gesture(const ZyParameter& parameter, ZyEditReceiver& receiver) : m_parameter(parameter), m_receiver(receiver)
    {
        m_receiver.BeginEdit(m_parameter);
    }
    ~Gesture() override { m_receiver.EndEdit(m_parameter); }

private:
    const ZyParameter& m_parameter;
    ZyEditReceiver& m_receiver;
};

class TextEdit final : public ZyEdit
{
public:
    TextEdit(ZyParameterString& parameter, ZyEditReceiver& receiver)
        : ZyEdit(ZyGetControlName(parameter), parameter.GetText()), m_parameter(parameter), m_receiver(receiver)
    {}

    void Refresh() override { SetText(m_parameter.GetText()); }
    void PostNotify() override
    {
        m_parameter.SetText(GetText());
        m_receiver.SendEdit(m_parameter);
        ZyEdit::PostNotify();
    }

private:
    ZyParameterString& m_parameter;
    ZyEditReceiver& m_receiver;
};

/// Empty unless the parameter has texts of its own.
ZyNumberText GetOwnText(const ZyParameter& parameter)
{
    const ZyParameterText& own = parameter.GetInfo().text;
    if (!own.format && !own.parse)
        return {};
    return {[&parameter](double number) { return parameter.FormatValue(number); },
            [&parameter](const ZyString& text) { return parameter.ParseValue(text); }};
}

template <typename T>
std::unique_ptr<ZyValueNumber<T>> MakeNumber(ZyParameter& parameter, ZyEditReceiver& receiver)
{
    auto value = std::make_unique<ZyValueNumber<T>>(ZyBindParameter<T>(parameter, receiver),
                                                    static_cast<T>(parameter.GetMinimum()),
                                                    static_cast<T>(parameter.GetMaximum()), GetOwnText(parameter));
    if (const ZyString& format = parameter.GetInfo().format; !format.IsEmpty())
        value->SetFormat(format);
    value->SetDefaultValue(static_cast<T>(parameter.GetDefault()));
    return value;
}

std::unique_ptr<ZyValue> MakeFloat(ZyParameterFloat& parameter, ZyEditReceiver& receiver)
{
    auto value = MakeNumber<double>(parameter, receiver);
    const double range = parameter.GetMaximum() - parameter.GetMinimum();
    value->SetIncrements(range / 2000, range / 200);
    value->SetGrid(parameter.IsWhole() ? 1 : 0);
    if (parameter.GetScale() != ZyParameterScale::Linear)
        value->SetScale(parameter.GetScale() == ZyParameterScale::Square ? ZyValueScale::Square
                                                                         : ZyValueScale::FourthPower);
    return value;
}

std::unique_ptr<ZyValue> MakeList(ZyParameter& parameter, ZyEditReceiver& receiver)
{
    ZyStringList items;
    for (int item = 0; item <= parameter.GetMaximum(); ++item)
        items.push_back(parameter.FormatValue(item));
    auto value = std::make_unique<ZyValueList>(ZyBindParameter<int>(parameter, receiver), std::move(items));
    value->SetDefaultIndex(static_cast<int>(parameter.GetDefault()));
    return value;
}

ZyString GetHelp(const ZyParameter& parameter)
{
    const ZyString& help = parameter.GetInfo().help;
    const ZyParameterType type = parameter.GetParameterType(0);
    if (help.IsEmpty() || (type != ZyParameterType::Float && type != ZyParameterType::Integer))
        return help;
    return help + ZyFormatMarkup(ZyTranslate("<p><range>Range: {0} to {1}, default {2}</range>"),
                                 parameter.FormatValue(parameter.GetMinimum()),
                                 parameter.FormatValue(parameter.GetMaximum()),
                                 parameter.FormatValue(parameter.GetDefault()));
}

struct ControlMaker
{
    ZyParameterControl Add() const
    {
        if (auto* const text = dynamic_cast<ZyParameterString*>(&parameter))
            return {parent.AddChild<TextEdit>(*text, receiver), true};
        if (const auto* const action = dynamic_cast<const ZyParameterAction*>(&parameter))
            return {AddAction(*action), false};
        if (auto* const number = dynamic_cast<ZyParameterFloat*>(&parameter))
            return AddNumber(MakeFloat(*number, receiver));
        switch (parameter.GetParameterType(0))
        {
        case ZyParameterType::Enumeration:
            return {AddEnumeration(), true};
        case ZyParameterType::Switch:
            return {AddSwitch(), false};
        default:
            return AddInteger();
        }
    }

    template <typename T, typename... Arguments>
    ZyControl& AddValueControl(std::unique_ptr<ZyValue> value, Arguments... arguments) const
    {
        T& control = parent.AddChild<T>(name, std::move(value), arguments...);
        ZyReportGestures(
            control, [&edited = parameter]() -> const ZyParameter& { return edited; }, receiver);
        return control;
    }

    ZyParameterControl AddNumber(std::unique_ptr<ZyValue> value) const
    {
        if (mode == ZyEditorMode::Knobs)
            return {AddValueControl<ZyKnob>(std::move(value), info.name), false};
        if (mode == ZyEditorMode::Buttons)
            return {AddValueControl<ZyValueButton>(std::move(value)), true};
        return {AddValueControl<ZyTracker>(std::move(value)), true};
    }

    ZyParameterControl AddInteger() const
    {
        auto value = MakeNumber<int>(parameter, receiver);
        if (info.look.control == Control::Switcher)
            return {AddValueControl<ZySwitcher>(std::move(value)), true};
        return AddNumber(std::move(value));
    }

    ZyControl& AddEnumeration() const
    {
        if (info.look.control != Control::Selector)
            return AddValueControl<ZySwitcher>(MakeList(parameter, receiver));
        auto& selector = parent.AddChild<ZySelector>(name, MakeList(parameter, receiver));
        selector.SetMinimalClientSize({0, 24});
        selector.SetShaded(true);
        return selector;
    }

    ZyControl& AddSwitch() const
    {
        if (info.look.control != Control::Button)
            return parent.AddChild<ZyCheckBox>(name, info.name, ZyBindParameter<ZyCheckBoxState>(parameter, receiver));
        auto& button = parent.AddChild<ZyButton>(name, info.name);
        button.BindCheck(ZyBindParameter<bool>(parameter, receiver));
        return button;
    }

    ZyControl& AddAction(const ZyParameterAction& action) const
    {
        auto& button = parent.AddChild<ZyButton>(name, info.name);
        button.OnClick.Connect(button, [&action, &told = receiver] { told.SendChanges([&action] { action.Run(); }); });
        return button;
    }

    ZyParameter& parameter;
    ZyEditReceiver& receiver;
    ZyEditorMode mode;
    ZyControl& parent;
    const ZyParameterInfo& info = parameter.GetInfo();
    ZyString name = ZyGetControlName(parameter);
};
} // namespace

void ZyReportGestures(ZyControlValue& control, std::function<const ZyParameter&()> getParameter,
                      ZyEditReceiver& receiver)
{
    const auto gesture = std::make_shared<std::optional<Gesture>>();
    control.OnGestureBegin.Connect(control,
                                   [gesture, getParameter, &receiver] { gesture->emplace(getParameter(), receiver); });
    control.OnGestureEnd.Connect(control, [gesture] { gesture->reset(); });
}

ZyString ZyGetControlName(const ZyParameter& parameter)
{
    const ZyParameterInfo& info = parameter.GetInfo();
    return info.shortName.IsEmpty() ? info.name : info.shortName;
}

ZyParameterControl ZyCreateParameterControl(ZyParameter& parameter, ZyEditReceiver& receiver, ZyEditorMode mode,
                                            ZyControl& parent)
{
    const ZyParameterControl made = ControlMaker{parameter, receiver, mode, parent}.Add();
    made.control.SetHelp(GetHelp(parameter));
    made.control.SetStoresState(false); // The plug-in keeps the value.
    return made;
}
