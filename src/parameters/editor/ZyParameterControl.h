#pragma once

#include "io/values/ZyValueRef.h"
#include "parameters/ZyEditReceiver.h"
#include "parameters/ZyParameter.h"

class ZyControl;
class ZyControlValue;

// How controls edit parameters. The parameter and the receiver must outlive what is made here.

/// A parameter as the variable of a control or a value. The receiver hears at once of what is written.
template <typename T>
ZyValueRef<T> ZyBindParameter(ZyParameter& parameter, ZyEditReceiver& receiver)
{
    return {[&parameter] {
                return static_cast<T>(static_cast<std::conditional_t<std::is_enum_v<T>, int, T>>(parameter.GetValue()));
            },
            [&parameter, &receiver](T value) {
                parameter.SetValue(static_cast<double>(value));
                receiver.SendEdit(parameter);
            }};
}

/// Tells the receiver where the control's gestures begin and end, also of the one during which the control dies. The
/// function names the parameter at each beginning.
void ZyReportGestures(ZyControlValue& control, std::function<const ZyParameter&()> getParameter,
                      ZyEditReceiver& receiver);

/// The name of a parameter's control.
ZyString ZyGetControlName(const ZyParameter& parameter);

struct ZyParameterControl
{
    ZyControl& control;
    bool needsLabel; ///< It doesn't show the parameter's name.
};

/// Adds the control that suits a number, an enumeration, a switch, a text or an action, with its help. After a change
/// from elsewhere, call its Refresh.
ZyParameterControl ZyCreateParameterControl(ZyParameter& parameter, ZyEditReceiver& receiver, ZyEditorMode mode,
                                            ZyControl& parent);
