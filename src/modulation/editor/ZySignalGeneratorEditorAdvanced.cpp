#include "modulation/editor/ZySignalGeneratorEditorAdvanced.h"

#include "gui/base/ZyCaptionButton.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyPanel.h"
#include "gui/values/ZyTracker.h"
#include "modulation/ZySignalGenerator.h"
#include "modulation/editor/ZyEditorParts.h"
#include "modulation/editor/ZyEnvelopeEditor.h"

namespace
{
ZyControl& AddTracker(ZyControl& panel, const ZyString& name, const ZyString& label, std::unique_ptr<ZyValue> value)
{
    return ZyCreateValueControl(panel, ZyValueControlKind::Tracker, name, label, std::move(value));
}

void ShowTransform(ZyControl& editor, bool isEnabled)
{
    editor.EnableChildren(isEnabled);
    editor.Refresh();
    for (const auto& button : editor.GetCaptionItems())
        button->Refresh();
}
} // namespace

ZySignalGeneratorEditorAdvanced::ZySignalGeneratorEditorAdvanced(std::shared_ptr<ZySignalGenerator> generator)
    : ZyDialogWindow("AdvancedShapeEditor", ZyTranslate("Advanced settings")), m_generator(std::move(generator))
{
    SetMinimalClientSize({740, 0}); // The captions of the two graphs need the width.
    SetStoresChildrenState(false);
    ZyBeginRow(*this);
    auto& container = ZyAddToLayout<ZyContainer>(*this, "Container");
    AddCustomSamplePanel(container);
    AddShapePanel(container);
    AddHarmonicsPanel(container);

    AddLayout<ZyLayoutClient>(ZyAxis::X);
    ZyPeriodOperations& operations = m_generator->operations;
    m_shapeTransform = &AddTransform(
        "Transform", "Shape transformation",
        "<name>Shape transformation graph</name> lets you perform arbitrary modification on the graph shape. Y axis "
        "represents position in the source signal attached to position in the target signal.",
        operations.transform, operations.isTransformEnabled);
    m_amplitudeTransform =
        &AddTransform("AmplitudeTransform", "Amplitude transformation",
                      "<name>Amplitude transformation graph</name> lets you perform arbitrary modification on the "
                      "graph amplitude. X axis represents original values, Y axis defines resulting values.",
                      operations.amplitudeTransform, operations.isAmplitudeTransformEnabled);
    ZyButtonRow::AddOkCancelBar(*this);
    Refresh();
}

void ZySignalGeneratorEditorAdvanced::AddCustomSamplePanel(ZyControl& parent)
{
    ZyBeginRow(parent);
    ZyControl& panel = ZyAddPanel(parent, "CustomSample", "Custom sample",
                                  "<name>Custom sample panel</name> contains parameters of the custom sample you can "
                                  "load and mix with the other sources.");
    AddTracker(panel, "Depth", "Depth", ZyMakePercents(m_generator->customSampleDepth, 0))
        .OnNotify.Connect(*this, [this] { PostNotify(); });
    panel.AddContent(std::make_unique<ZyCaptionButton>("Load", ZyTranslate("Load sample")))
        .OnItem.Connect(*this, [this] { LoadCustomSample(); });
    m_customSamplePanel = &panel;
}

void ZySignalGeneratorEditorAdvanced::AddShapePanel(ZyControl& parent)
{
    ZyBeginRow(parent);
    ZyControl& panel = ZyAddPanel(parent, "Shape", "Shape",
                                  "<name>Shape panel</name> contains parameters modifying shape of the signal.");
    const auto add = [&](const char* name, const char* label, std::unique_ptr<ZyValue> value) {
        AddTracker(panel, name, label, std::move(value)).OnNotify.Connect(*this, [this] {
            PostNotify();
            OnShapeChanged.Post({this});
        });
    };
    ZyPeriodOperations& operations = m_generator->operations;
    add("Phase", "Phase", ZyMakeDegrees(operations.phase, -1));
    add("Skew", "Skew", ZyMakePercents(operations.skew, -1));
    add("FullSkew", "Full skew", ZyMakePercents(operations.fullSkew, -1));
    add("Halve", "Halve", ZyMakePercents(operations.halve, -1));
}

void ZySignalGeneratorEditorAdvanced::AddHarmonicsPanel(ZyControl& parent)
{
    ZyBeginRow(parent);
    ZyControl& panel =
        ZyAddPanel(parent, "Harmonics", "Harmonics",
                   "<name>Harmonics panel</name> lets you add separate harmonics of the original signal.");
    panel.AddLayout<ZyLayoutGrid>(3);
    ZyPeriodOperations& operations = m_generator->operations;
    for (std::size_t index = 0; index < ZyPeriodOperations::harmonicCount; ++index)
    {
        const auto report = [this, index](ZyControl& tracker, ZyEvent<ZyOnItemParams<int>>& event) {
            tracker.OnNotify.Connect(*this, [this, index, &event] {
                PostNotify();
                event.Post({{this}, static_cast<int>(index)});
            });
        };
        const ZyString number = ZyString::FromInteger(static_cast<int>(index) + 2);
        report(AddTracker(panel, number, number, ZyMakePercents(operations.harmonicLevels[index], -1)),
               OnHarmonicLevelChanged);
        report(ZyAddToLayout<ZyTracker>(panel, number + "phase", ZyMakeDegrees(operations.harmonicPhases[index], 0)),
               OnHarmonicPhaseChanged);
    }
}

ZyEnvelopeEditorControl& ZySignalGeneratorEditorAdvanced::AddTransform(const char* name, const char* caption,
                                                                       const char* help, ZyEnvelope& envelope,
                                                                       bool& isEnabled)
{
    auto& editor =
        ZyAddToLayout<ZyEnvelopeEditorControl>(*this, name, std::shared_ptr<ZyEnvelope>(m_generator, &envelope));
    editor.SetCaption(ZyTranslate(caption), ZyCaptionType::Small);
    editor.SetHelp(ZyTranslate(help));
    editor.OnNotify.Connect(*this, [this] { PostNotify(); });
    ZyCaptionButton& enabled =
        editor.AddContent(std::make_unique<ZyCaptionButton>("Enabled", ZyStdIcon::Enable, true, &isEnabled));
    enabled.SetStoresState(false);
    enabled.OnItem.Connect(*this, [this] { TakeChange(); });
    return editor;
}

void ZySignalGeneratorEditorAdvanced::LoadCustomSample()
{
    const std::optional<ZyString> path = m_loader.AskForPath(ZyTranslate("Load custom sample"));
    if (!path)
        return;
    m_loader.Load(*path, [this, count = m_generator->sampleLoadCount](const ZyString&, const auto& sample) {
        if (m_generator->sampleLoadCount != count) // A preset came between.
            return;
        m_generator->SetCustomSample(*sample);
        TakeChange();
    });
}

void ZySignalGeneratorEditorAdvanced::TakeChange()
{
    Refresh();
    PostNotify();
}

void ZySignalGeneratorEditorAdvanced::Refresh()
{
    ZyRefreshValueControls(*this);
    m_customSamplePanel->EnableChildren(m_generator->isCustomSampleEnabled);
    ShowTransform(*m_shapeTransform, m_generator->operations.isTransformEnabled);
    ShowTransform(*m_amplitudeTransform, m_generator->operations.isAmplitudeTransformEnabled);
}
