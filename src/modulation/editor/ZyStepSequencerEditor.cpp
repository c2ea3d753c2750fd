#include "modulation/editor/ZyStepSequencerEditor.h"

#include "core/ZyRandom.h"
#include "core/text/ZyFormatter.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/controls/ZyPanel.h"
#include "io/values/ZyValueNumber.h"
#include "modulation/ZySignalShapes.h"
#include "modulation/editor/ZyCurvePictures.h"
#include "modulation/editor/ZyEditorParts.h"

#include <utility>

void ZyStepSequencerEditor::Graph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    if (!m_owner.m_hasShapes)
        return ZyBarGraph::Draw(editor, drawer);
    std::vector<float> period(ZySignalShapes::periodLength);
    m_owner.m_steps->Render(period, 1);
    const ZyRect& plot = editor.GetPlotRect();
    const ZyGraphScale scale = editor.Map({{}, range}).y;
    std::vector<double> rows(static_cast<std::size_t>(plot.GetWidth()));
    for (std::size_t x = 0; x < rows.size(); ++x)
        rows[x] = scale.ToPixel(range.Clamp(period[x * period.size() / rows.size()]));
    const ZyClipScope clip(drawer, editor.GetFrameRect());
    ZyDrawFilledCurve(drawer, plot.x1, rows, scale.ToPixel(base), GetColor(drawer));
}

void ZyStepSequencerEditor::Graph::SetBar(std::size_t index, float value)
{
    ZyBarGraph::SetBar(index, value);
    if (m_owner.m_selectedShape >= 0)
    {
        m_owner.m_steps->types[index] = static_cast<std::uint8_t>(m_owner.m_selectedShape);
        m_owner.OnStepType.Post({{&m_owner}, static_cast<int>(index)});
    }
    m_owner.m_left = *m_owner.m_steps;
}

ZyStepSequencerEditor::ZyStepSequencerEditor(ZyString name, ZyString title, std::shared_ptr<ZyStepSequence> steps,
                                             std::optional<ZyGraphRange> flatLevels)
    : ZyDialogWindow(std::move(name), std::move(title)), m_steps(std::move(steps)), m_hasShapes(!flatLevels)
{
    SetMinimalClientSize({560, 300}); // The caption needs the width.
    SetStoresChildrenState(false);
    auto count = std::make_unique<ZyValueNumber<int>>(&m_steps->count, 1, ZyStepSequence::maxCount);
    count->SetIncrements(1, 10);
    ZyCreateValueControl(*this, ZyValueControlKind::Tracker, "Count", "Number of steps", std::move(count))
        .OnNotify.Connect(*this, [this] { TakeChange(); });
    if (m_hasShapes)
    {
        AddBaseButton();
        AddShapeButtons();
        AddRandomButtons();
    }

    m_graph.getValues = [this] { return std::span(m_steps->values).first(static_cast<std::size_t>(m_steps->count)); };
    m_graph.range = flatLevels.value_or(ZyGraphRange{-1, 1});
    m_graph.OnChange.Connect(*this, [this](const ZyOnItemParams<int>& step) {
        PostNotify();
        OnStep.Post({{this}, step.item});
    });
    auto& editor = AddChild<ZyGraphEditor>("graph");
    editor.SetMinimalClientSize({300, 200});
    editor.AddGraph(m_graph);
    SetOverlayControl(&editor);

    ZyAddOkCancelBar(*this, [this] {
        FollowOthers();
        const bool isBaseLowest = m_steps->isBaseLowest;
        *m_steps = m_backup;
        m_steps->isBaseLowest = isBaseLowest;
        TakeChange();
    });
    OnClose.Connect(*this, [this] { m_backup = m_left = *m_steps; }); // It may be opened again.
    m_presetBar.AddRandomButton();
    m_presetBar.AddToCaption();
    Refresh();
}

ZyPresetKind ZyStepSequencerEditor::MakePresetKind()
{
    const auto shapes = m_hasShapes ? ZyStepSequence::Shapes::With : ZyStepSequence::Shapes::Without;
    return {.type = "ZyStepSequence",
            .store = [this, shapes](ZyXMLItem& preset) { m_steps->StorePreset(preset, shapes); },
            .load =
                [this, shapes](const ZyXMLItem& preset) {
                    m_steps->LoadPreset(preset, shapes);
                    TakeChange();
                }};
}

void ZyStepSequencerEditor::AddBaseButton()
{
    ZyCaptionButton& button = AddContent(
        std::make_unique<ZyCaptionButton>("StepBaseLowest", ZyTranslate("Base on 0%"), true, &m_steps->isBaseLowest));
    button.SetStoresState(false);
    button.OnItem.Connect(*this, [this] { TakeChange(); });
}

void ZyStepSequencerEditor::AddShapeButtons()
{
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left);
    auto& panel = ZyAddToLayout<ZyContainer>(*this, "Types");
    ZyButtonGroup group(&m_selectedShape);
    ZyBeginRow(panel);
    for (int shape = 0; shape < ZySignalShapes::stepShapeCount; ++shape)
    {
        if (shape == 1) // The flat step has a row of its own.
            panel.AddLayout<ZyLayoutGrid>(4);
        auto& button = ZyAddToLayout<ZyButton>(panel, ZyFormat("Type{0}", shape), ZyMakeStepShapePicture(shape));
        button.SetCanSwitchOff(true);
        group.Add(button, shape);
    }
}

void ZyStepSequencerEditor::AddRandomButtons()
{
    ZyBeginRow(*this);
    ZyAddButton(*this, "RandomValues", ZyTranslate("Random values")).OnClick.Connect(*this, [this] {
        RandomizeValues();
    });
    ZyAddButton(*this, "RandomShapes", ZyTranslate("Random shapes")).OnClick.Connect(*this, [this] {
        RandomizeShapes();
    });
}

void ZyStepSequencerEditor::RandomizeValues()
{
    std::generate_n(m_steps->values.begin(), m_steps->count,
                    [] { return static_cast<float>(ZyRandomSeed::DrawLevel()); });
    TakeChange();
}

void ZyStepSequencerEditor::RandomizeShapes()
{
    std::generate_n(m_steps->types.begin(), m_steps->count,
                    [] { return static_cast<std::uint8_t>(ZyRandomSeed::Draw() % ZySignalShapes::stepShapeCount); });
    TakeChange();
}

void ZyStepSequencerEditor::TakeChange()
{
    m_left = *m_steps;
    m_steps->assignments.IsNewTo(m_seenAssignments); // A preset of this window is no news.
    Refresh();
    PostNotify();
}

void ZyStepSequencerEditor::FollowOthers()
{
    if (m_steps->assignments.IsNewTo(m_seenAssignments))
        m_backup = m_left = *m_steps;
    const auto follow = [](auto& backup, auto& left, const auto& steps) {
        for (std::size_t i = 0; i < steps.size(); ++i)
            if (std::exchange(left[i], steps[i]) != steps[i])
                backup[i] = steps[i];
    };
    follow(m_backup.values, m_left.values, m_steps->values);
    follow(m_backup.types, m_left.types, m_steps->types);
}

void ZyStepSequencerEditor::Refresh()
{
    FollowOthers();
    ZyGraphEditor& editor = *m_graph.GetEditor();
    m_stepAxis.BuildLabels(0, m_steps->count, 1);
    editor.SetAxis(ZyAxis::X, {.renderer = &m_stepAxis, .isZoomable = false, .subdivisions = 1});

    // Steps that rise from the bottom are labelled from 0 on.
    const bool risesFromBottom = m_hasShapes && m_steps->isBaseLowest;
    m_graph.base = risesFromBottom ? -1 : m_graph.range.Clamp(0);
    ZySetPercentAxis(editor, ZyAxis::Y, m_levelAxis, risesFromBottom ? ZyGraphRange{0, 1} : m_graph.range, false);

    ZyRefreshValueControls(*this);
    for (const auto& button : GetCaptionItems())
        button->Refresh();
}
