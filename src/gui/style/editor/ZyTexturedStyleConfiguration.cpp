/*
 * Stacks a warning, the style list, two size sliders and the main colours in a column, above OK
 * and Cancel. A picked style or a moved slider is written to the style at once, through Change of
 * the base class, which reports a failure. The list shows m_names, collected once when the window
 * is made, and a row has the same index as its name there.
 */
#include "gui/style/editor/ZyTexturedStyleConfiguration.h"

#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyPanel.h"
#include "gui/controls/ZyStatic.h"
#include "gui/lists/ZyListBox.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/values/ZyTracker.h"
#include "io/values/ZyUnitValues.h"

#include <algorithm>

namespace
{
/// Also the present one, though its file may be gone.
std::vector<ZyString> ListNames(const ZyString& present)
{
    std::vector<ZyString> names = ZyStyleFiles::GetNames();
    // The search for the place works only if GetNames delivers its names in the order of
    // ZyNameLess. With A and C in the list, a present B goes between them.
    if (std::ranges::find(names, present) == names.end())
        names.insert(std::ranges::upper_bound(names, present, ZyNameLess()), present);
    return names;
}
} // namespace

ZyTexturedStyleConfiguration::ZyTexturedStyleConfiguration(ZyTexturedStyle& style)
    : ZyStyleWindow(style), m_textured(style), m_names(ListNames(style.GetStyleName()))
{
    auto& column = AddLayout<ZyLayoutClient>(ZyAxis::Y);
    // The braces run the four calls from left to right. That makes the children in this order, and
    // sets m_styles before the loop compares with it.
    for (ZyControl* part : {&AddWarning(), &AddStyleList(), &AddSizePanel(), &AddColorPanel()})
    {
        column.AddControl(*part);
        part->GetPlacement().ratio.y = part == m_styles ? 100 : 0;
    }
    ZyButtonRow row(*this);
    AddOkAndCancel(row);
}

ZyControl& ZyTexturedStyleConfiguration::AddWarning()
{
    auto& warning = AddChild<ZyStaticMultiLine>(
        "warning",
        ZyContentData::CreateFromSTML(
            "<left>" + ZyTranslate("When you select different style, size of most control will change. However some of "
                                   "the properties cannot be adjusted correctly, so the style will be fully updated "
                                   "after you restart the application.")));
    warning.SetPlastic(true);
    return warning;
}

ZyControl& ZyTexturedStyleConfiguration::AddStyleList()
{
    m_styles = &AddChild<ZyListBox>("styles");
    m_styles->SetCaption(ZyTranslate("Available styles"), ZyCaptionType::Normal);
    m_styles->SetMinimalVisibleRows(8);
    m_styles->SetMinimalClientSize({300, 0});
    for (const ZyString& name : m_names)
        m_styles->AddItem(name);
    // Marked before the signal is connected, so that this first selection doesn't run SelectStyle.
    MarkPresentStyle();
    m_styles->OnSelectionChanged.Connect(*this, &ZyTexturedStyleConfiguration::SelectStyle);
    return *m_styles;
}

void ZyTexturedStyleConfiguration::MarkPresentStyle()
{
    // A name that isn't in the list leaves the selection alone. The third name gives index 2.
    if (const auto present = std::ranges::find(m_names, m_textured.GetStyleName()); present != m_names.end())
        m_styles->SetCurrentIndex(static_cast<int>(present - m_names.begin()));
}

void ZyTexturedStyleConfiguration::SelectStyle()
{
    // Until the window is open, a selection changes nothing in the style.
    if (!IsOpen())
        return;
    Change([this] { m_textured.SelectStyle(m_styles->GetSelectedText()); });
    MarkPresentStyle(); // A broken file leaves the style as it was.
    ReturnToScreen();
}

ZyControl& ZyTexturedStyleConfiguration::AddSizePanel()
{
    auto& panel = AddChild<ZyPanel>("size");
    panel.SetCaption(ZyTranslate("Size"), ZyCaptionType::Normal);
    AddSizeSlider(panel, "resizex", "X", ZyAxis::X);
    AddSizeSlider(panel, "resizey", "Y", ZyAxis::Y);
    return panel;
}

void ZyTexturedStyleConfiguration::AddSizeSlider(ZyControl& panel, ZyString name, const ZyString& label, ZyAxis axis)
{
    // Reads the factor from the style instead of keeping one here, so a change made elsewhere
    // isn't overwritten by an old number.
    const auto get = [this, axis] { return ZyAt(m_textured.GetSettings().sizeFactors, axis); };
    const auto set = [this, axis](double factor) {
        // A copy of all settings in which one factor is replaced, so the other axis and the rest
        // stay as they are.
        ZyStyleSettings settings = m_textured.GetSettings();
        ZyAt(settings.sizeFactors, axis) = factor;
        // The function refers to a local variable, so Change has to run it before it returns.
        Change([&] { m_textured.SetSettings(settings); });
    };
    auto value = std::make_unique<ZyValueStepPercents>(
        ZyValueRef<double>(get, set), ZyStyleSettings::smallestSizeFactor, ZyStyleSettings::largestSizeFactor, 0.1);
    value->SetDefaultValue(1);
    // ReturnToScreen waits for the end of the gesture, so it doesn't move the window under the
    // pointer during a drag.
    auto& slider = panel.AddChild<ZyTracker>(std::move(name), std::move(value));
    // The window has grown with the style, and its buttons may have left the screen.
    slider.OnGestureEnd.Connect(*this, [this] { ReturnToScreen(); });
    ZyStatic::CreateLabel(panel, label, slider);
}

ZyControl& ZyTexturedStyleConfiguration::AddColorPanel()
{
    auto& panel = AddChild<ZyPanel>("colors");
    panel.SetCaption(ZyTranslate("Color settings"), ZyCaptionType::Normal);
    AddMainColors(panel);
    return panel;
}
