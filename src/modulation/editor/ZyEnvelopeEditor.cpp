#include "modulation/editor/ZyEnvelopeEditor.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "graphs/ZyGraphEditor.h"
#include "modulation/editor/ZyCurvePictures.h"
#include "modulation/editor/ZyEditorParts.h"

namespace
{
/// Those of other ranges would be cut off, and maybe fixed where they are.
void LoadPreset(ZyEnvelopeGraph& graph, const ZyXMLItem& preset)
{
    if (!graph.GetEnvelope().FitsPreset(preset))
        throw ZyException(ZyTranslate("There are only presets for envelopes with other ranges."));
    graph.LoadFromXml(preset);
}

ZyPresetKind MakePresetKind(ZyEnvelopeGraph& graph)
{
    return {.type = "zyenvelope",
            .store = [&graph](ZyXMLItem& preset) { graph.GetEnvelope().StorePreset(preset); },
            .load = [&graph](const ZyXMLItem& preset) { LoadPreset(graph, preset); },
            .asksForName = false};
}

/// Leaves out what can't be loaded.
ZyPresetPicture MakePresetPicture(const ZyEnvelopeGraph& graph)
{
    return [&graph](const ZyXMLItem& preset, const ZyControl&) -> std::optional<ZyContentData> {
        ZyEnvelope envelope = graph.GetEnvelope();
        if (!envelope.FitsPreset(preset))
            return std::nullopt;
        envelope.LoadFromXml(preset);
        return ZyMakeEnvelopePicture(std::move(envelope));
    };
}
} // namespace

ZyEnvelopeEditorContent::ZyEnvelopeEditorContent(ZyControl& owner, ZyString graphName,
                                                 const std::shared_ptr<ZyEnvelope>& envelope)
    : m_editor(owner.AddChild<ZyGraphEditor>(std::move(graphName))),
      m_presets(MakePresetKind(m_graph)),
      m_presetBar(owner, m_presets, MakePresetPicture(m_graph))
{
    m_editor.SetMinimalClientSize({300, 200});
    m_editor.AddGraph(m_graph);
    owner.SetOverlayControl(&m_editor);
    SetEnvelope(envelope);
    m_graph.OnChange.Connect(owner, [&owner] { owner.PostNotify(); });
    m_presetBar.AddToCaption();
}

void ZyEnvelopeEditorContent::SetEnvelope(const std::shared_ptr<ZyEnvelope>& envelope)
{
    m_graph.SetEnvelope(envelope);
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (envelope)
            ShowRange(axis);
        else
            m_editor.SetAxis(axis, {.hasLabels = false, .hasGrid = false});
}

void ZyEnvelopeEditorContent::ShowRange(ZyAxis axis)
{
    ZySetPercentAxis(m_editor, axis, ZyAt(m_axes, axis), ZyAt(m_graph.GetRanges(), axis), true);
}

void ZyEnvelopeEditorContent::Refresh()
{
    // An envelope that stores its ranges may have brought others. An axis of the owner's own stays.
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (const ZyGraphAxis& shown = m_editor.GetAxis(axis);
            shown.renderer == &ZyAt(m_axes, axis) && shown.range != ZyAt(m_graph.GetRanges(), axis))
            ShowRange(axis);
    m_graph.Refresh();
}

ZyEnvelopeEditorControl::ZyEnvelopeEditorControl(ZyString name, const std::shared_ptr<ZyEnvelope>& envelope)
    : ZyControl(std::move(name)), m_content(*this, "Graph", envelope)
{
    SetTabStop(false);
    GetGraph().GetEditor()->SetControlType(ZyControlType::NoBackground);
    Enable(envelope != nullptr);
}

void ZyEnvelopeEditorControl::SetEnvelope(const std::shared_ptr<ZyEnvelope>& envelope)
{
    Enable(envelope != nullptr);
    m_content.SetEnvelope(envelope);
}

ZyEnvelopeEditor::ZyEnvelopeEditor(ZyString name, ZyString title, const std::shared_ptr<ZyEnvelope>& envelope)
    : ZyDialogWindow(std::move(name), std::move(title)), m_content(*this, "graph", envelope)
{
    SetMinimalClientSize({480, 320});
    SetStoresChildrenState(false);
    FollowOthers();
    ZyAddOkCancelBar(*this, [this] {
        FollowOthers();
        GetGraph().GetEnvelope() = m_backup;
        Refresh();
        Notify();
    });
    OnClose.Connect(*this, [this] { m_backup = GetGraph().GetEnvelope(); }); // It may be opened again.
}

void ZyEnvelopeEditor::FollowOthers()
{
    if (const ZyEnvelope& envelope = GetGraph().GetEnvelope(); envelope.assignments.IsNewTo(m_seenAssignments))
        m_backup = envelope;
}

void ZyEnvelopeEditor::Refresh()
{
    FollowOthers();
    m_content.Refresh();
}
