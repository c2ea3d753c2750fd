#pragma once

#include "gui/base/windows/ZyWindow.h"
#include "modulation/editor/ZyEnvelopeGraph.h"

class ZyButton;
class ZyCheckBox;

/// The pop-up of an envelope graph: how the envelope is edited, and the properties of some of its points. What the user
/// changes takes effect at once.
///
/// A local variable around ExecuteMenu. The graph must last while its editor is in use.
class ZyEnvelopeGraphMenu final : public ZyWindow
{
public:
    /// "Insert point" puts one at the pixel.
    ZyEnvelopeGraphMenu(ZyGraphEditor& editor, ZyEnvelopeGraph& graph, ZyPoint pixel, ZyEnvelopeGraph::Indices targets,
                        bool offersInsertion);

    /// Opens at the mouse, and returns when all is done that the user has asked for.
    void ExecuteMenu();

protected:
    /// It covers the graph, so unlike other pop-ups it can be moved.
    bool OnWindowEvent(ZySystemEvent& event) override;

private:
    using Point = ZyEnvelope::Point;

    /// Never kept: the graph may get another one while the menu is open.
    ZyEnvelope& GetEnvelope() const { return m_graph.GetEnvelope(); }
    ZyString GetTitle() const;
    void AddSettings();
    void AddSnapping(ZyAxis axis);
    void AddGenerators(bool offersInsertion);
    void AddPointActions();
    void AddCurvaturePanel();
    void AddSmoothingPanel();
    ZyCheckBox& AddSetting(const char* name, const char* title, const char* info, bool ZyEnvelope::*setting);
    void AddFlag(ZyControl& parent, const char* name, const char* title, const char* info, ZyEnvelope::Flag flag,
                 bool isOn);

    void ChangeTargets(const std::function<void(Point&)>& change);
    void DropVanishedTargets();
    void Distribute();
    void Randomize();
    void ShowUnitsMenu(int ZyEnvelope::*units);
    bool EditSteps();

    ZyGraphEditor& m_editor;
    ZyEnvelopeGraph& m_graph;
    ZyPoint m_pixel;
    ZyEnvelopeGraph::Indices m_targets;
    int m_seenAssignments = 0;
};
