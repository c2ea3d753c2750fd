#pragma once

#include "core/text/ZyTranslate.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/controls/ZyButton.h"
#include "gui/values/ZyControlValue.h"

class ZyAxisRendererPercents;
class ZyGraphEditor;
struct ZyGraphRange;

// What the windows of envelopes and generators are put together from. Texts are translated here.

ZyControl& ZyAddPanel(ZyControl& parent, const char* name, const char* caption, const char* help = "");
ZyButton& ZyAddButton(ZyControl& parent, const char* name, ZyContentData content, const char* help = "");
/// "Ok" and "Cancel" at the bottom. Only a click on "Cancel" takes back; Escape and the caption's button keep all.
void ZyAddOkCancelBar(ZyControl& window, std::function<void()> takeBack);

enum class ZyValueControlKind
{
    Tracker,
    Knob,
    ValueButton,
};

/// Fills two cells of the parent's grid: with a label and the control, or with a knob that has the label in it.
ZyControlValue& ZyCreateValueControl(ZyControl& parent, ZyValueControlKind kind, const ZyString& name,
                                     const ZyString& label, std::unique_ptr<ZyValue> value);
/// Both are bound to the variable, and bring it into their range.
std::unique_ptr<ZyValue> ZyMakePercents(double& variable, double minimum, double usual = 0);
std::unique_ptr<ZyValue> ZyMakeDegrees(double& variable, double minimum);

/// Has all value controls inside a control show their variables again.
void ZyRefreshValueControls(ZyControl& root);
/// Labels an axis every 20 %. The renderer must outlive its use.
void ZySetPercentAxis(ZyGraphEditor& editor, ZyAxis axis, ZyAxisRendererPercents& renderer, ZyGraphRange range,
                      bool isZoomable);
