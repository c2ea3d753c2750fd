// Knobs, sliders and their kin. Each tells its value at the end of a gesture.

#include "gallery/Pages.h"
#include "gui/controls/ZyStatic.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZySwitcher.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyValueButton.h"
#include "io/values/ZyUnitValues.h"
#include "io/values/ZyValueList.h"

namespace
{
template <typename Control, typename... Arguments>
Control& AddValue(ZyControl& page, const ZyGalleryLog& log, const char* name, Arguments... arguments)
{
    auto& control = page.AddChild<Control>(name, std::move(arguments)...);
    ZyStatic::CreateLabel(page, name, control);
    control.OnGestureEnd.Connect(control,
                                 [&control, log] { log(control.GetName() + " " + control.GetContent().GetText()); });
    return control;
}

std::unique_ptr<ZyValue> MakePercents(double value) { return std::make_unique<ZyValuePercents>(value); }

std::unique_ptr<ZyValue> MakeShapes()
{
    return std::make_unique<ZyValueList>(1, ZyStringList{"Lines", "Stairs", "Curves"});
}

std::unique_ptr<ZyValue> MakeWaves()
{
    ZyStringList waves;
    for (const ZyString family : {"Sine", "Saw", "Square"})
        for (int number = 1; number <= 10; ++number)
            waves.push_back(family + " " + ZyString::FromInteger(number));
    return std::make_unique<ZyValueList>(0, std::move(waves));
}
} // namespace

void FillValuesPage(ZyControl& page, const ZyGalleryLog& log)
{
    AddValue<ZyKnob>(page, log, "Knob", MakePercents(0.5), "Depth");
    AddValue<ZyKnob>(page, log, "Frequency", std::make_unique<ZyValueFrequency>(), "Cutoff");
    AddValue<ZyKnob>(page, log, "Disabled", MakePercents(0.7), "Depth").Enable(false);
    AddValue<ZyRotator>(page, log, "Rotator", MakePercents(0.35));
    AddValue<ZyTracker>(page, log, "Slider", MakePercents(0.5));
    AddValue<ZyTracker>(page, log, "Interval", MakePercents(0.25), MakePercents(0.75));
    AddValue<ZyValueButton>(page, log, "Field", std::make_unique<ZyValueVolume>(0.7));
    AddValue<ZyValueButton>(page, log, "Items", MakeShapes());
    AddValue<ZySwitcher>(page, log, "Switcher", MakeShapes());
    AddValue<ZySwitcher>(page, log, "Families", MakeWaves());
}
