#include "plugin/editor/ZyControllerPanels.h"

#include "core/text/ZyShorten.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyStatic.h"
#include "gui/lists/ZyListBox.h"
#include "gui/values/ZySwitcher.h"
#include "gui/values/ZyTracker.h"
#include "io/values/ZyUnitValues.h"
#include "io/values/ZyValueEnum.h"
#include "parameters/ZyMIDINames.h"
#include "parameters/editor/ZyParameterControl.h"
#include "parameters/editor/ZySelectParameter.h"

namespace
{
using Side = ZyLayoutSide::Side;

constexpr const char* widestLabel = "Range mode"; ///< All panels keep their values in line.

constexpr const char* rangeModeHelp =
    "<name>Range mode</name> defines how the parameter range is deduced. <p><value>Up and down</value> mode makes the "
    "values go above and below selected <reference>Value</reference>, which is considered the center. The interval is "
    "compressed if necessary. For example, when value is 10% and range 100%, possible outputs are going from 0% to "
    "20%, thus maximal interval around 10%.<p><value>Full range mode</value> is similar, except the interval is never "
    "compressed, so the selected value may not be the center anymore. For example, when value is 10% and range 50%, "
    "possible outputs are going from 0% to 50%. But if value is 50%, then the interval is from 25% to 75%.<p><value>"
    "Up/down only modes</value> goes from the selected value up/down only. For example, when value is 10% and range "
    "50%, possible outputs are going from 10% to 60% in up only mode.<p><value>Interval mode</value> is the most "
    "simple and goes between specified value and maximal value.";
constexpr const char* noteModeHelp =
    "<name>Mode</name> controls how the controller works. <value>Logarithmic</value> scale is useful for oscillator "
    "frequencies, however may not be useful for general parameters. <value>On/off</value> modes react only to single "
    "notes and can be used for triggers. <value>Switch</value> modes are similar, but only recognize when a note is "
    "pressed. In all octaves mode it doesn't matter which octave is used. So this is useful, when you for example "
    "want use any note C to switch something on and off.";
constexpr const char* triggerHelp =
    "<name>Preset switch trigger panel</name> lets you select a MIDI controller, which will switch presets. It "
    "provides the same action as clicking the arrows next to the main preset button. When the controller value gets "
    "below 33%, previous preset is loaded. When the controller value gets above 66%, next preset is loaded. <p>So a "
    "foot switch that sends 0 when you let it go leads back at once. Let it move the parameter <value>Preset trigger - "
    "next</value> instead, in the <reference>Controllers panel</reference> or in your host: that goes on, whatever "
    "preset it loads. <p>While <reference>Learn</reference> is on anywhere in this window, no controller switches "
    "presets.";

template <typename T>
ZyValueRef<T> BindSetting(std::atomic<T>& setting, ZyEditReceiver& receiver)
{
    return {[&setting] { return setting.load(); },
            [&setting, &receiver](T value) {
                setting = value;
                receiver.ReportStateChange();
            }};
}

std::atomic<int>& GetSourceNumber(ZyController& controller) { return controller.controller; }
std::atomic<int>& GetSourceNumber(ZyNoteController& controller) { return controller.note; }

/// A controller that has no parameter yet moves nothing, and says so. The name may come from anywhere.
ZyString GetParameterName(const ZyParameterBinding& binding)
{
    constexpr std::size_t mostLetters = 80;
    const ZyString name = binding.GetName();
    return name.IsEmpty() ? ZyTranslate("(no parameter)") : ZyShorten(name, mostLetters);
}
} // namespace

// What all sections have.

ZyMIDISection::ZyMIDISection(const char* name, const ZyString& caption, const ZyString& help, Plugin& plugin,
                             std::atomic<bool>& isEnabled)
    : ZyPanel(name),
      m_plugin(plugin),
      m_isEnabled(isEnabled),
      m_enable(AddContent(
          std::make_unique<ZyCaptionButton>("Enable", ZyTranslate("Enable"), true, BindSetting(isEnabled, plugin))))
{
    SetCaption(ZyTranslate(caption), ZyCaptionType::Normal);
    SetHelp(ZyTranslate(help));
    m_enable.SetSeparated(true);
    m_enable.SetStoresState(false);
    m_enable.OnItem.Connect(*this, [this] { Refresh(); });
}

void ZyMIDISection::Refresh()
{
    if (const bool isEnabled = m_isEnabled; std::exchange(m_showsEnabled, isEnabled) != isEnabled)
    {
        EnableChildren(isEnabled);
        m_enable.Refresh();
    }
    for (ZyControl* const value : m_values)
        value->Refresh();
}

ZyCaptionButton& ZyMIDISection::AddLearnButton(ZyControl& panel, ZyValueRef<bool> isLearning)
{
    const ZyValueRef<bool> state([isLearning] { return isLearning.Get(); },
                                 [this, isLearning](bool isOn) mutable {
                                     OnLearningChanges.Fire({this});
                                     isLearning.Set(isOn);
                                     OnLearningChanges.Fire({this});
                                 });
    ZyCaptionButton& button =
        panel.AddContent(std::make_unique<ZyCaptionButton>("Learn", ZyTranslate("Learn"), true, state));
    button.SetHelp(ZyTranslate("<name>Learn</name> enables or disables MIDI learn."));
    button.SetStoresState(false);
    return button;
}

template <typename Control>
Control& ZyMIDISection::AddValue(ZyControl& panel, const char* name, const char* label, std::unique_ptr<ZyValue> value,
                                 const char* help)
{
    auto& control = panel.AddChild<Control>(name, std::move(value));
    control.SetHelp(ZyTranslate(help));
    ZyStatic::CreateLabel(panel, ZyTranslate(label), control).MakeRoomFor(ZyTranslate(widestLabel));
    m_values.push_back(&control);
    return control;
}

void ZyMIDISection::AddChannel(ZyControl& panel, ZyValueRef<int> channel)
{
    auto value = std::make_unique<ZyValueList>(std::move(channel), ZyListMIDIChannels());
    value->SetDefaultIndex(0);
    AddValue<ZySwitcher>(panel, "Channel", "Channel", std::move(value),
                         "<name>Channel</name> defines controller MIDI channel.");
}

void ZyMIDISection::AddControllerNumber(ZyControl& panel, ZyValueRef<int> number)
{
    auto& control = AddValue<ZySwitcher>(panel, "Controller", "Controller",
                                         std::make_unique<ZyValueList>(std::move(number), ZyListMIDIControllers()),
                                         "<name>Controller</name> defines source controller.");
    control.SetMinimalClientSize({170, 0});
    control.GetMeasuring().hasWidthForText = true;
}

// Sections with a list.

template <typename Controller>
ZyControllerSection<Controller>::ZyControllerSection(const char* name, const char* listName, const ZyString& help,
                                                     Plugin& plugin, std::atomic<bool>& isEnabled)
    : ZyMIDISection(name, name, help, plugin, isEnabled)
{
    AddList(listName);
    AddParameterButton();
    m_midiPanel = &AddPanel("MIDI");
    m_midiPanel->AddLayout<ZyLayoutGrid>(4).SetRowBreak(2);
    m_learn = &AddLearnButton(*m_midiPanel, {[this] { return m_learning.test(m_list->GetCurrentIndex()); },
                                             [this](bool isOn) { m_learning.set(m_list->GetCurrentIndex(), isOn); }});
    AddChannel(*m_midiPanel, Bind(&Controller::channel));
    m_valuesPanel = &AddPanel("Values");
}

template <typename Controller>
void ZyControllerSection<Controller>::AddList(const char* name)
{
    m_list = &AddChild<ZyListBox>(name);
    m_list->SetItemChecks(true);
    m_list->SetMinimalClientSize({285, 0});
    for (int index = 0; index < ZyMIDIControllers::count; ++index)
        m_list->AddItem(GetParameterName(GetController(index).parameter), index);
    AddLayout<ZyLayoutSide>(Side::Left).AddControl(*m_list);
    m_list->OnSelectionChanged.Connect(*this, [this] {
        OnLearningChanges.Fire({this});
        m_learn->Refresh();
        Refresh();
    });
    m_list->OnItemChecked.Connect(*this, [this](const ZyOnListItemParams& checked) {
        ZyParameter& enabled = GetController(static_cast<int>(checked.item->GetId())).enabled;
        ZyBindParameter<ZyCheckBoxState>(enabled, m_plugin).Set(checked.item->check);
    });
}

template <typename Controller>
void ZyControllerSection<Controller>::AddParameterButton()
{
    m_parameter = &AddChild<ZyButton>("Parameter");
    m_parameter->SetHelp(ZyTranslate("<name>Parameter button</name> lets you choose the parameter being controlled. "
                                     "The set contains all automatable parameters."));
    m_parameter->OnClick.Connect(*this, [this] { SelectParameter(); });
    AddLayout<ZyLayoutSide>(Side::Top).AddControl(*m_parameter);
}

template <typename Controller>
ZyControl& ZyControllerSection<Controller>::AddPanel(const char* name)
{
    ZyControl& panel = AddChild<ZyPanel>(name);
    panel.SetCaption(ZyTranslate(name), ZyCaptionType::Small);
    AddLayout<ZyLayoutSide>(Side::Top).AddControl(panel);
    return panel;
}

template <typename Controller>
Controller& ZyControllerSection<Controller>::GetController(int index) const
{
    if constexpr (std::is_same_v<Controller, ZyController>)
        return m_plugin.GetMIDIControllers().GetController(index);
    else
        return m_plugin.GetMIDIControllers().GetNoteController(index);
}

template <typename Controller>
Controller& ZyControllerSection<Controller>::GetCurrent() const
{
    return GetController(m_list->GetCurrentIndex());
}

template <typename Controller>
template <typename T>
ZyValueRef<int> ZyControllerSection<Controller>::Bind(std::atomic<T> Controller::*member) const
{
    return {[this, member] { return static_cast<int>((GetCurrent().*member).load()); },
            [this, member](int value) {
                GetCurrent().*member = static_cast<T>(value);
                m_plugin.ReportStateChange();
            }};
}

template <typename Controller>
template <typename T, typename Parameter>
ZyValueRef<T> ZyControllerSection<Controller>::BindParameter(Parameter Controller::*member) const
{
    return {[this, member] { return ZyBindParameter<T>(GetCurrent().*member, m_plugin).Get(); },
            [this, member](T value) { ZyBindParameter<T>(GetCurrent().*member, m_plugin).Set(value); }};
}

template <typename Controller>
void ZyControllerSection<Controller>::AddSlider(const char* name, const char* label,
                                                ZyParameterFloat Controller::*member, ZyNumberText text,
                                                const char* help)
{
    auto value = std::make_unique<ZyValueNumber<double>>(BindParameter<double>(member), 0, 1, std::move(text));
    value->SetDefaultValue((GetCurrent().*member).GetDefault());
    ZyTracker& slider = AddValue<ZyTracker>(*m_valuesPanel, name, label, std::move(value), help);
    ZyReportGestures(
        slider, [this, member]() -> const ZyParameter& { return GetCurrent().*member; }, m_plugin);
}

template <typename Controller>
ZyNumberText ZyControllerSection<Controller>::GetTargetText() const
{
    const auto format = [this](double position) {
        const int index = GetCurrent().parameter.GetIndex();
        return index < 0 ? ZyFormatPercent(position) : m_plugin.GetParameterValueNameFrom01(index, position);
    };
    const auto parse = [this](const ZyString& text) {
        const int index = GetCurrent().parameter.GetIndex();
        return index < 0 ? ZyParsePercent(text) : m_plugin.ParseParameterValueName(index, text);
    };
    return {format, parse};
}

template <typename Controller>
void ZyControllerSection<Controller>::SelectParameter()
{
    ZyParameterBinding& binding = GetCurrent().parameter;
    if (const std::optional<int> index = ZySelectParameter(m_plugin.GetParameterList(), binding.GetIndex(), this))
    {
        binding.Bind(m_plugin.GetParameterList(), *index);
        m_plugin.ReportStateChange();
    }
    Refresh();
}

template <typename Controller>
void ZyControllerSection<Controller>::Learn(Plugin::MIDISource source)
{
    for (int index = 0; index < ZyMIDIControllers::count; ++index)
    {
        if (!m_learning.test(index))
            continue;
        GetController(index).channel = source.channel;
        GetSourceNumber(GetController(index)) = source.number;
        m_learned.set(index);
        m_plugin.ReportStateChange();
    }
}

template <typename Controller>
void ZyControllerSection<Controller>::FinishLearning()
{
    m_learning &= ~m_learned;
    m_learned.reset();
    m_learn->Refresh();
}

template <typename Controller>
void ZyControllerSection<Controller>::Choose(int index, bool learns)
{
    if (index < 0 || index >= ZyMIDIControllers::count)
        return;
    m_list->SetCurrentIndex(index, ZyNotify::No);
    m_learning.set(index, learns);
    m_learn->Refresh();
    Refresh();
}

template <typename Controller>
void ZyControllerSection<Controller>::Refresh()
{
    ZyMIDISection::Refresh();
    m_parameter->SetContentText(GetParameterName(GetCurrent().parameter));
    RefreshList();
}

template <typename Controller>
void ZyControllerSection<Controller>::RefreshList()
{
    for (int index = 0; index < ZyMIDIControllers::count; ++index)
    {
        const Controller& controller = GetController(index);
        // A click that is still on its way to the controller must not be taken back.
        if (const bool isOn = controller.enabled.IsOn(); m_shownEnabled.test(index) != isOn)
        {
            m_shownEnabled.set(index, isOn);
            m_list->SetItemCheck(index, static_cast<ZyCheckBoxState>(isOn));
        }
        ZyListBoxItem& item = m_list->GetItem(index);
        if (const ZyString name = GetParameterName(controller.parameter); name != item.GetContent().GetText())
        {
            item.SetContent(name);
            m_list->InvalidateItem(index);
        }
    }
}

template class ZyControllerSection<ZyController>;
template class ZyControllerSection<ZyNoteController>;

// The three sections.

ZyControllersPanel::ZyControllersPanel(Plugin& plugin)
    : ZyControllerSection("Controllers", "Controllers",
                          "<name>Controllers panel</name> contains settings of MIDI controllers.", plugin,
                          plugin.GetMIDIControllers().controllersEnabled)
{
    AddControllerNumber(*m_midiPanel, Bind(&ZyController::controller));
    AddSlider("Value", "Value", &ZyController::value, GetTargetText(),
              "<name>Value</name> defines center value (or minimum in case <reference>interval mode</reference> is "
              "used).");
    AddSlider("MaxValue", "Max value", &ZyController::maxValue, GetTargetText(),
              "<name>Max value</name> defines maximum value in case <reference>interval mode</reference> is used.");
    AddSlider("Depth", "Depth", &ZyController::range, {ZyFormatPercent, ZyParsePercent},
              "<name>Depth</name> defines the value range, size of the interval from which the values are used.");
    AddValue<ZySwitcher>(*m_valuesPanel, "Range mode", widestLabel,
                         std::make_unique<ZyValueEnum>(Bind(&ZyController::rangeMode), zyRangeModeNames),
                         rangeModeHelp);
    m_invert = &m_valuesPanel->AddChild<ZyCheckBox>("Invert", ZyTranslate("Invert"),
                                                    BindParameter<ZyCheckBoxState>(&ZyController::invert));
    m_invert->SetHelp(
        ZyTranslate("<name>Invert</name> checkbox inverts the controller shape, so minimum becomes maximum etc."));
    m_valuesPanel->AddLayout<ZyLayoutSide>(Side::Top).AddControl(*m_invert);
}

void ZyControllersPanel::Refresh()
{
    ZyControllerSection::Refresh();
    if (const bool isInverted = GetCurrent().invert.IsOn(); std::exchange(m_showsInverted, isInverted) != isInverted)
        m_invert->Invalidate();
}

ZyNotesPanel::ZyNotesPanel(Plugin& plugin)
    : ZyControllerSection("Notes", "NoteControllers",
                          "<name>Notes panel</name> contains settings of MIDI note controllers, thus if you want to "
                          "control parameters using MIDI keys.",
                          plugin, plugin.GetMIDIControllers().noteControllersEnabled)
{
    AddValue<ZySwitcher>(*m_midiPanel, "Note", "Note", std::make_unique<ZyValueMIDINote>(Bind(&ZyNoteController::note)),
                         "<name>Note</name> defines controller's target MIDI note. It is used only in On/off mode.");
    AddValue<ZySwitcher>(*m_valuesPanel, "Mode", "Mode",
                         std::make_unique<ZyValueEnum>(Bind(&ZyNoteController::mode), zyNoteControllerModeNames),
                         noteModeHelp);
    AddSlider("MinValue", "Min value", &ZyNoteController::value, GetTargetText(),
              "<name>Min value</name> defines minimum value for the target parameter.");
    AddSlider("MaxValue", "Max value", &ZyNoteController::maxValue, GetTargetText(),
              "<name>Max value</name> defines maximum value for the target parameter.");
}

ZyPresetTriggerPanel::ZyPresetTriggerPanel(Plugin& plugin)
    : ZyMIDISection("PresetSwitchTrigger", "Preset switch trigger", triggerHelp, plugin,
                    plugin.GetPresetController().enabled),
      m_learn(AddLearnButton(*this, &m_isLearning))
{
    AddChannel(*this, BindSetting(plugin.GetPresetController().channel, plugin));
    AddControllerNumber(*this, BindSetting(plugin.GetPresetController().controller, plugin));
}

void ZyPresetTriggerPanel::Learn(Plugin::MIDISource source)
{
    if (!m_isLearning)
        return;
    m_plugin.GetPresetController().channel = source.channel;
    m_plugin.GetPresetController().controller = source.number;
    m_hasLearned = true;
    m_plugin.ReportStateChange();
}

void ZyPresetTriggerPanel::FinishLearning()
{
    if (std::exchange(m_hasLearned, false))
        m_isLearning = false;
    m_learn.Refresh();
}
