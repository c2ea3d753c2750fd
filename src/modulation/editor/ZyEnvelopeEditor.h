#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "modulation/editor/ZyEnvelopeGraph.h"
#include "presets/editor/ZyPresetBar.h"

/// What both editors of an envelope consist of: a graph editor with axes in percent that fills its owner, and presets
/// in the owner's caption. A member of that owner, whose OnNotify it posts after each change of the curve.
class ZyEnvelopeEditorContent
{
public:
    ZyEnvelopeEditorContent(ZyControl& owner, ZyString graphName, const std::shared_ptr<ZyEnvelope>& envelope);

    void SetEnvelope(const std::shared_ptr<ZyEnvelope>& envelope); ///< Null shows an empty one without axes.
    ZyEnvelopeGraph& GetGraph() { return m_graph; }
    ZyPresetManager& GetPresets() { return m_presets; }
    void Refresh(); ///< After others have changed the envelope.

private:
    void ShowRange(ZyAxis axis);

    ZyVector2DT<ZyAxisRendererPercents> m_axes;
    ZyEnvelopeGraph m_graph;
    ZyGraphEditor& m_editor;
    ZyPresetManager m_presets;
    ZyPresetBar m_presetBar;
};

/// Edits an envelope in place, as a part of some window. Its presets show once it has a caption.
class ZyEnvelopeEditorControl final : public ZyControl
{
public:
    explicit ZyEnvelopeEditorControl(ZyString name = {}, const std::shared_ptr<ZyEnvelope>& envelope = {});

    /// Without one the control is disabled.
    void SetEnvelope(const std::shared_ptr<ZyEnvelope>& envelope);
    ZyEnvelopeGraph& GetGraph() { return m_content.GetGraph(); }
    ZyPresetManager& GetPresets() { return m_content.GetPresets(); }

    void Refresh() override { m_content.Refresh(); } ///< After others have changed the envelope.

private:
    ZyEnvelopeEditorContent m_content;
};

/// A window that edits an envelope in place. Its Cancel button brings back what it was when the window was made or last
/// closed, or what others have put in its place since.
class ZyEnvelopeEditor final : public ZyDialogWindow
{
public:
    ZyEnvelopeEditor(ZyString name, ZyString title, const std::shared_ptr<ZyEnvelope>& envelope);

    ZyEnvelopeGraph& GetGraph() { return m_content.GetGraph(); }
    void Refresh() override; ///< After others have changed the envelope.

private:
    void FollowOthers();

    ZyEnvelopeEditorContent m_content;
    ZyEnvelope m_backup;
    int m_seenAssignments = -1;
};
