#include "modulation/editor/ZySignalGeneratorEditor.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/controls/ZyPanel.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "gui/values/ZyTracker.h"
#include "io/ZyXMLItem.h"
#include "io/values/ZyValueStepDouble.h"
#include "modulation/editor/ZyCurvePictures.h"
#include "modulation/editor/ZyEnvelopeEditor.h"
#include "modulation/editor/ZySignalGeneratorAttributes.h"
#include "modulation/editor/ZySignalGeneratorEditorAdvanced.h"
#include "modulation/editor/ZySignalGeneratorEditorHarmonicsGenerator.h"
#include "modulation/editor/ZySignalGeneratorViewer.h"
#include "modulation/editor/ZyStepSequencerEditor.h"

#include <utility>

namespace
{
constexpr int presetsItem = 100, randomizeItem = 101;

template <typename Params>
void Relay(ZyEvent<Params>& source, ZyEvent<Params>& target)
{
    source.Connect(target, [&target](const Params& params) { target.Post(params); });
}

std::unique_ptr<ZyValue> MakeShapeValue(double& shape)
{
    auto value = std::make_unique<ZyValueStepDouble>(&shape, 0, ZySignalShapes::shapeCount - 1, 0.01,
                                                     ZyNumberText{ZyFormatShape, ZyParseShape});
    value->SetDefaultValue(ZySignalShapes::sine);
    return value;
}

int ParseShapeName(const ZyString& name)
{
    if (const std::optional<int> shape = zySignalGeneratorShapeNames.Find(name))
        return *shape;
    throw ZyException(ZyFormat(ZyTranslate("Invalid caption type identifier to parse ({0})."), name));
}
} // namespace

ZySignalGeneratorEditor::ZySignalGeneratorEditor(ZyString name, std::shared_ptr<ZySignalGenerator> generator,
                                                 ZyValueControlKind kind, bool isWide)
    : ZyControl(std::move(name)),
      m_generator(generator ? std::move(generator) : std::make_shared<ZySignalGenerator>()),
      m_kind(kind)
{
    SetControlType(ZyControlType::Panel);
    SetTabStop(false);
    SetStoresChildrenState(false);
    m_presetBar.AddRandomButton();
    m_presetBar.AddToCaption();
    m_presets.OnNotify.Connect(*this, [this] { TakeChange(); });

    AddModeButtons();
    AddLayout<ZyLayoutSwitch>();
    m_pages = {&ZyAddToLayout<ZyContainer>(*this, "ModeNormal"), &ZyAddToLayout<ZyContainer>(*this, "ModeHarmonics")};
    AddShapeControls(*m_pages[0], isWide);
    AddViewer(*m_pages[0]);
    AddHarmonicsControls(*m_pages[1]);
    Refresh();
}

ZySignalGeneratorEditor::~ZySignalGeneratorEditor() = default;

void ZySignalGeneratorEditor::AddModeButtons()
{
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left);
    m_modeButtons[0] = &AddModeButton(
        Mode::Normal, ZyMakeWaveIcon(),
        "<name>Shape button</name> lets you edit shape of the oscillator. This is especially advantageous for "
        "low-frequency oscillators, where the shape matters despite it doesn't have any physical meaning.");
    m_convertButton = &ZyAddButton(
        *this, "Convert", ZyStdIcon::Down,
        "<name><img icon=down> button</name> converts current shape into harmonic-based representation. Note that "
        "since the number of harmonics is limited, the result will not perfectly resemble the original shape.");
    m_convertButton->GetPlacement().ratio.y = 0;
    m_convertButton->OnClick.Connect(*this, [this] {
        m_generator->ConvertToHarmonics();
        TakeChange();
    });
    m_modeButtons[1] =
        &AddModeButton(Mode::Harmonics, ZyMakeHarmonicsIcon(),
                       "<name>Harmonics button</name> lets you edit levels and phases of individual harmonics. This is "
                       "especially advantageous for high-frequency oscillators, hence sound generators.");
}

ZyButton& ZySignalGeneratorEditor::AddModeButton(Mode mode, ZyContentData icon, const char* help)
{
    ZyButton& button = ZyAddButton(*this, mode == Mode::Normal ? "ShowShape" : "ShowHarmonics", std::move(icon), help);
    button.SetSwitchable(true);
    button.GetPlacement().ratio.y = 100;
    button.OnNotify.Connect(*this, [this, mode] {
        m_generator->mode = mode;
        TakeChange();
    });
    return button;
}

void ZySignalGeneratorEditor::AddShapeControls(ZyControl& page, bool isWide)
{
    ZyBeginRow(page);
    auto& panel = ZyAddToLayout<ZyContainer>(page, "Trackers");
    panel.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right);
    ZyButton& advanced = ZyAddButton(panel, "Advanced", ZyTranslate("Advanced"));
    advanced.GetPlacement().ratio.y = 100;
    advanced.OnClick.Connect(*this, [this] { OpenAdvancedEditor(); });

    auto& grid = panel.AddLayout<ZyLayoutGrid>(isWide ? 5 : 3);
    const auto addPlain = [&](const char* name, const char* label, std::unique_ptr<ZyValue> value) -> ZyControlValue& {
        ZyControlValue& control = AddShapeControl(panel, name, label, std::move(value));
        control.GetPlacement().columns = isWide ? 1 : 2;
        grid.SkipCells(isWide ? 0 : 1);
        return control;
    };
    const auto addWithButton = [&](const char* name, const char* label, double& depth, std::function<void()> edit) {
        AddShapeControl(panel, name, label, ZyMakePercents(depth, 0));
        auto& button = ZyAddToLayout<ZyButton>(panel, ZyString("Edit") + name, ZyTranslate("Edit"));
        button.GetPlacement().ratio.x = 0;
        button.OnClick.Connect(*this, std::move(edit));
    };
    const auto addSmoothness = [&] {
        addPlain("Smoothness", "Smoothness", ZyMakePercents(m_generator->smoothness, 0));
    };

    // The names of two shapes are too long for a value box.
    ZyControlValue& shape = addPlain("Shape", "Main shape", MakeShapeValue(m_generator->shape));
    shape.SetMinimalClientSize({240, 0});
    shape.SetTextEntryEnabled(false);
    if (auto* tracker = dynamic_cast<ZyTracker*>(&shape))
        tracker->SetValueBox(false);
    addWithButton("EnvelopeDepth", "Custom shape", m_generator->envelopeDepth, [this] { EditEnvelope(); });
    if (isWide)
        addSmoothness();
    addWithButton("StepDepth", "Step sequencer", m_generator->stepDepth, [this] { OpenStepSequencer(); });
    if (!isWide)
        addSmoothness();
}

ZyControlValue& ZySignalGeneratorEditor::AddShapeControl(ZyControl& panel, const char* name, const char* label,
                                                         std::unique_ptr<ZyValue> value)
{
    const auto kind = m_kind == ZyValueControlKind::Knob ? ZyValueControlKind::Tracker : m_kind;
    ZyControlValue& control = ZyCreateValueControl(panel, kind, name, label, std::move(value));
    control.OnNotify.Connect(*this, [this] { TakeChange(); });
    Relay(control.OnNotify, OnTrackersChanged);
    return control;
}

void ZySignalGeneratorEditor::AddViewer(ZyControl& page)
{
    auto& viewer = page.AddChild<ZySignalGeneratorViewer>("Viewer", m_generator);
    viewer.SetControlType(ZyControlType::Control);
    page.SetOverlayControl(&viewer);
    viewer.BindPhase(&m_generator->operations.phase);
    viewer.OnNotify.Connect(*this, [this] { TakeChange(); });
    Relay(viewer.OnNotify, OnViewerChanged);
    viewer.OnRightClick.Connect(*this, [this] { ShowSignalTypeMenu(); });
}

void ZySignalGeneratorEditor::AddHarmonicsControls(ZyControl& page)
{
    ZyHarmonics& harmonics = m_generator->harmonics;
    auto count = std::make_unique<ZyValueNumber<int>>(&harmonics.count, 1, ZyHarmonics::maxCount);
    count->SetDefaultValue(32);
    count->SetIncrements(1, 10);
    ZyCreateValueControl(page, ZyValueControlKind::Tracker, "Count", "Count", std::move(count))
        .OnNotify.Connect(*this, [this] { TakeChange(); });

    page.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left);
    ZyButton& generator =
        ZyAddButton(page, "Generator", ZyStdIcon::Process,
                    "<name><img icon=process> button</name> shows a powerful harmonics generator, which can create "
                    "unlimited number of various timbres and even analyze a sample and extract harmonics from it.");
    generator.SetMinimalClientSize({32, 0});
    generator.OnClick.Connect(*this, [this] { OpenHarmonicsGenerator(); });
    ZyButton& random =
        ZyAddButton(page, "Random", ZyTranslate("Randomize"),
                    "<name>Randomize button</name> selects random parameters for the harmonics generator, so you can "
                    "use it to instantly get a random sound character. Hold <control>Ctrl</control> to slightly modify "
                    "existing generator settings instead of completely changing them.");
    random.OnClick.Connect(*this, [this] { RandomizeHarmonics(); });

    page.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    AddHarmonicsGraph(page, "Magnitudes", "<name>Magnitudes graph</name> contains levels of the individual harmonics.",
                      m_magnitudes, harmonics.magnitudes, OnMagnitudeChanged);
    AddHarmonicsGraph(page, "Phases", "<name>Phases graph</name> contains phases of the individual harmonics.",
                      m_phases, harmonics.phases, OnPhaseChanged);
}

void ZySignalGeneratorEditor::AddHarmonicsGraph(ZyControl& page, const char* name, const char* help, ZyBarGraph& graph,
                                                ZyHarmonics::List& values, ZyEvent<ZyOnItemParams<int>>& event)
{
    auto& editor = ZyAddToLayout<ZyGraphEditor>(page, name);
    editor.SetHelp(ZyTranslate(help));
    editor.SetAxis(ZyAxis::Y, {.isZoomable = false, .hasLabels = false});
    graph.getValues = [this, &values] {
        return std::span(values).first(static_cast<std::size_t>(m_generator->harmonics.count));
    };
    graph.OnChange.Connect(*this, [this] { TakeChange(); });
    Relay(graph.OnChange, event);
    editor.AddGraph(graph);
}

ZyPresetKind ZySignalGeneratorEditor::MakePresetKind()
{
    const auto storeOwn = [this](ZyXMLItem& preset) {
        m_generator->StoreToXml(preset);
        preset.RemoveAttribute("value"); // All that a preset of a color has.
    };
    return {.type = ZySignalGenerator::presetType,
            .store = [this](ZyXMLItem& preset) { m_generator->StoreToXml(preset); },
            .load = [this](const ZyXMLItem& preset) { m_generator->LoadFromXml(preset); },
            .storeOwn = storeOwn,
            .current = &m_generator->currentPreset,
            .onStored = [this] { TakeChange(); }};
}

void ZySignalGeneratorEditor::RandomizeHarmonics()
{
    const bool isSlight = GetHeldKeys().HasControl();
    ZyHarmonics& harmonics = m_generator->harmonics;
    harmonics.Randomize(isSlight ? 0.1 : 1);
    harmonics.Generate();
    TakeRandomHarmonics();
    if (!harmonics.NeedsSample() || m_loader.IsLoading()) // Reading would begin anew.
        return;
    m_loader.LoadQuietly(harmonics.sampleFilePath, [this, &harmonics](const ZyString& path, const auto& sample) {
        if (!harmonics.NeedsSample() || path != harmonics.sampleFilePath) // A preset came between.
            return;
        harmonics.TakeSample(sample);
        TakeRandomHarmonics();
    });
}

void ZySignalGeneratorEditor::TakeRandomHarmonics()
{
    TakeChange();
    OnHarmonicsRandomized.Post({this});
}

void ZySignalGeneratorEditor::ShowSignalTypeMenu()
{
    m_signalTypeMenu = std::make_unique<ZyMenu>("SignalTypeMenu");
    ZyMenu& menu = *m_signalTypeMenu;
    menu.GetList().SetColumnCount(2);
    for (int shape = 0; shape < ZySignalShapes::shapeCount; ++shape)
        menu.AddItem(ZyMakeShapePicture(shape), shape);
    menu.AddSeparator(); // One for each column.
    menu.AddSeparator();
    menu.AddItem(ZyTranslate("Presets"), ZyTranslate("Shows preset manager window."), ZyStdIcon::Process, presetsItem);
    menu.AddItem(ZyTranslate("Randomize"), ZyTranslate("Generates random settings using presets."), ZyStdIcon::Process,
                 randomizeItem);
    menu.OnNotify.Connect(*this, [this, &menu] { TakeSignalType(menu.GetChosenId()); });
    menu.ShowModeless(this);
}

void ZySignalGeneratorEditor::TakeSignalType(std::int64_t id)
{
    if (id == presetsItem)
        m_presetBar.OpenWindow();
    else if (id == randomizeItem)
        m_presetBar.Randomize();
    else if (id >= 0)
    {
        m_generator->shape = static_cast<double>(id);
        TakeChange();
        OnTrackersChanged.Post({this});
    }
}

void ZySignalGeneratorEditor::OpenAdvancedEditor()
{
    if (!m_advancedWindow)
    {
        auto window = std::make_unique<ZySignalGeneratorEditorAdvanced>(m_generator);
        Relay(window->OnShapeChanged, OnAdvancedChanged);
        Relay(window->OnHarmonicLevelChanged, OnAdvancedItemChangedEven);
        Relay(window->OnHarmonicPhaseChanged, OnAdvancedItemChangedOdd);
        PutWindow(m_advancedWindow, std::move(window));
    }
    OpenWindow(*m_advancedWindow);
}

void ZySignalGeneratorEditor::OpenStepSequencer()
{
    auto window =
        std::make_unique<ZyStepSequencerEditor>("StepSequencerEditor", ZyTranslate("Step sequencer"),
                                                std::shared_ptr<ZyStepSequence>(m_generator, &m_generator->steps));
    Relay(window->OnStep, OnStepChanged);
    Relay(window->OnStepType, OnStepTypeChanged);
    PutWindow(m_stepSequencerWindow, std::move(window));
    OpenWindow(*m_stepSequencerWindow);
}

void ZySignalGeneratorEditor::OpenHarmonicsGenerator()
{
    using SampleFile = ZyHarmonics::SampleFile;
    if (SampleFile& file = m_generator->harmonics.sampleFile; file == SampleFile::Unreadable)
        file = SampleFile::Unread; // It may have come back.
    if (!m_harmonicsGeneratorWindow)
    {
        auto window = std::make_unique<ZySignalGeneratorEditorHarmonicsGenerator>(
            std::shared_ptr<ZyHarmonics>(m_generator, &m_generator->harmonics), m_kind);
        Relay(window->OnSettingChanged, OnHarmonicsRandomized);
        PutWindow(m_harmonicsGeneratorWindow, std::move(window));
    }
    OpenWindow(*m_harmonicsGeneratorWindow);
}

void ZySignalGeneratorEditor::PutWindow(std::unique_ptr<ZyWindow>& place, std::unique_ptr<ZyWindow> window)
{
    if (place)
        place->Close(); // So that the new one opens where this one was.
    place = std::move(window);
    place->OnNotify.Connect(*this, [this] { TakeChange(); });
}

void ZySignalGeneratorEditor::OpenWindow(ZyWindow& window)
{
    window.Refresh();
    window.ShowModeless(this);
}

void ZySignalGeneratorEditor::EditEnvelope()
{
    ZyEnvelopeEditor window("signalenvelopeeditor", ZyTranslate("Edit signal shape"),
                            std::shared_ptr<ZyEnvelope>(m_generator, &m_generator->envelope));
    m_envelopeWindow = &window;
    window.OnNotify.Connect(*this, [this] { TakeChange(); });
    Relay(window.OnNotify, OnEnvelopeChanged);
    window.ShowModal(this);
}

void ZySignalGeneratorEditor::TakeChange()
{
    Refresh();
    PostNotify();
}

void ZySignalGeneratorEditor::Refresh()
{
    m_generator->ComputeWaveform();
    ZyRefreshValueControls(*this);
    UpdateModeControls();
    UpdateHarmonicsAxis();
    Invalidate();
    for (ZyWindow* window : {m_advancedWindow.get(), m_stepSequencerWindow.get(), m_harmonicsGeneratorWindow.get(),
                             m_envelopeWindow.Get()})
        if (window && window->IsOpen())
            window->Refresh();
}

void ZySignalGeneratorEditor::UpdateModeControls()
{
    for (const Mode mode : {Mode::Normal, Mode::Harmonics})
    {
        m_modeButtons[static_cast<std::size_t>(mode)]->SetCheck(mode == m_generator->mode);
        m_pages[static_cast<std::size_t>(mode)]->Show(mode == m_generator->mode);
    }
    m_convertButton->Enable(m_generator->mode == Mode::Normal);
}

void ZySignalGeneratorEditor::UpdateHarmonicsAxis()
{
    if (std::exchange(m_labelledHarmonics, m_generator->harmonics.count) == m_generator->harmonics.count)
        return;
    m_harmonicAxis.SetKeepsStepsEven(true);
    m_harmonicAxis.BuildLabels(0, m_labelledHarmonics, 1);
    for (const ZyBarGraph* graph : {&m_magnitudes, &m_phases})
        graph->GetEditor()->SetAxis(ZyAxis::X, {.renderer = &m_harmonicAxis, .isZoomable = false, .subdivisions = 1});
}

void ZySignalGeneratorEditor::LoadFromXml(const ZyXMLItem& item)
{
    ZyControl::LoadFromXml(item);
    if (const ZyString* const name = item.FindAttribute(ZySignalGeneratorAttributes().shape))
        m_generator->shape = ParseShapeName(*name);
    Refresh();
}

void ZySignalGeneratorEditor::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    if (const ZyXMLItem* const settings = state.FindSubItem("value"))
        m_generator->LoadFromXml(*settings);
    TakeChange();
}

bool ZySignalGeneratorEditor::StoreState(ZyXMLItem& state) const
{
    ZyControl::StoreState(state);
    m_generator->StoreToXml(state.GetOrAddSubItem("value"));
    return true;
}

void ZySignalGeneratorEditor::GetHelpText(ZyHelpDescription& help) const
{
    ZyControl::GetHelpText(help);
    help.SetControl(
        "Signal-generator editor",
        "Signal-generator is an incredible way to select a custom shape. To choose one of the predefined signal "
        "shapes, click the shape with the right mouse button and pick it from the menu. The main shape tracker blends "
        "adjacent shapes. Custom shape combines the signal with anything that you draw as an envelope. A step "
        "sequencer can be combined with the result. Smoothness softens abrupt edges, such as those of the step "
        "sequencer. The advanced settings add transformations and harmonics.");
}
