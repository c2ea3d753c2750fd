#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "graphs/ZyAxisRenderer.h"
#include "graphs/ZyBarGraph.h"
#include "modulation/ZyStepSequence.h"
#include "presets/editor/ZyPresetBar.h"

/// A window that edits a step sequence in place, and posts OnNotify after each change. Its Cancel button takes back
/// what was done in it, but nothing that others have loaded or automated meanwhile.
class ZyStepSequencerEditor final : public ZyDialogWindow
{
public:
    /// A generator's steps run from -1 to 1 and have shapes. With a range of levels they are flat, for an envelope.
    ZyStepSequencerEditor(ZyString name, ZyString title, std::shared_ptr<ZyStepSequence> steps,
                          std::optional<ZyGraphRange> flatLevels = {});

    /// The mouse has set the level or the shape of the step with that index.
    ZyEvent<ZyOnItemParams<int>> OnStep, OnStepType;

    ZyPresetManager& GetPresets() { return m_presets; }
    void Refresh() override; ///< After others have changed the steps.

private:
    class Graph final : public ZyBarGraph
    {
    public:
        explicit Graph(ZyStepSequencerEditor& owner) : m_owner(owner) {}
        void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;

    private:
        void SetBar(std::size_t index, float value) override;
        ZyStepSequencerEditor& m_owner;
    };

    ZyPresetKind MakePresetKind();
    void AddBaseButton();
    void AddShapeButtons();
    void AddRandomButtons();
    void RandomizeValues();
    void RandomizeShapes();
    void TakeChange();
    void FollowOthers();

    const std::shared_ptr<ZyStepSequence> m_steps;
    const bool m_hasShapes;
    ZyStepSequence m_backup; ///< What Cancel brings back.
    ZyStepSequence m_left;   ///< The steps as this window has left them or last seen them.
    int m_seenAssignments = -1;
    int m_selectedShape = -1; ///< What the mouse gives to the steps that it sets, if any.
    ZyAxisRendererIntegers m_stepAxis;
    ZyAxisRendererPercents m_levelAxis;
    Graph m_graph{*this};
    ZyPresetManager m_presets{MakePresetKind()};
    ZyPresetBar m_presetBar{*this, m_presets};
};
