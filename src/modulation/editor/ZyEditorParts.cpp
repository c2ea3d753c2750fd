#include "modulation/editor/ZyEditorParts.h"

#include "core/ZyRoundHalfUp.h"
#include "core/text/ZyUnitTexts.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyPanel.h"
#include "gui/controls/ZyStatic.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyValueButton.h"
#include "io/values/ZyUnitValues.h"

ZyControl& ZyAddPanel(ZyControl& parent, const char* name, const char* caption, const char* help)
{
    auto& panel = ZyAddToLayout<ZyPanel>(parent, name);
    panel.SetCaption(ZyTranslate(caption));
    panel.SetHelp(ZyTranslate(help));
    return panel;
}

ZyButton& ZyAddButton(ZyControl& parent, const char* name, ZyContentData content, const char* help)
{
    auto& button = ZyAddToLayout<ZyButton>(parent, name, std::move(content));
    button.SetHelp(ZyTranslate(help));
    return button;
}

void ZyAddOkCancelBar(ZyControl& window, std::function<void()> takeBack)
{
    ZyButtonRow::AddOkCancelBar(window);
    for (const auto& child : window.GetChildren())
        if (child->GetName() == "cancelbutton")
            child->OnClick.Connect(window, takeBack);
}

ZyControlValue& ZyCreateValueControl(ZyControl& parent, ZyValueControlKind kind, const ZyString& name,
                                     const ZyString& label, std::unique_ptr<ZyValue> value)
{
    auto* grid = dynamic_cast<ZyLayoutGrid*>(parent.GetLastLayout());
    if (!grid)
        grid = &parent.AddLayout<ZyLayoutGrid>(2);
    if (kind == ZyValueControlKind::Knob)
    {
        auto& knob = ZyAddToLayout<ZyKnob>(parent, name, std::move(value), ZyTranslate(label));
        knob.GetPlacement().columns = 2;
        grid->SkipCells();
        return knob;
    }
    ZyControlValue* control = nullptr;
    if (kind == ZyValueControlKind::Tracker)
        control = &parent.AddChild<ZyTracker>(name, std::move(value));
    else
        control = &parent.AddChild<ZyValueButton>(name, std::move(value));
    ZyStatic::CreateLabel(parent, ZyTranslate(label), *control);
    return *control;
}

std::unique_ptr<ZyValue> ZyMakePercents(double& variable, double minimum, double usual)
{
    auto value = std::make_unique<ZyValuePercents>(&variable, minimum, 1);
    value->SetDefaultValue(usual);
    return value;
}

std::unique_ptr<ZyValue> ZyMakeDegrees(double& variable, double minimum)
{
    auto value = std::make_unique<ZyValueDegreesFrom01>(&variable, minimum, 1);
    value->SetDefaultValue(0);
    return value;
}

void ZyRefreshValueControls(ZyControl& root)
{
    for (const auto& child : root.GetChildren())
    {
        if (dynamic_cast<ZyControlValue*>(child.get()))
            child->Refresh();
        ZyRefreshValueControls(*child);
    }
}

void ZySetPercentAxis(ZyGraphEditor& editor, ZyAxis axis, ZyAxisRendererPercents& renderer, ZyGraphRange range,
                      bool isZoomable)
{
    renderer.SetKeepsStepsEven(true); // Points snap to the grid between the labels.
    renderer.BuildLabels(ZyRoundHalfUp(range.from * 100), ZyRoundHalfUp(range.to * 100), 20);
    const auto getLabel = [](double share, int moreDecimals, bool) {
        return ZyFormatPercentFinely(share, moreDecimals);
    };
    editor.SetAxis(axis, {.range = range, .getLabel = getLabel, .renderer = &renderer, .isZoomable = isZoomable});
}
