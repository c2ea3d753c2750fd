#include "analyzer/editor/ZyTrackListPanel.h"

#include "analyzer/editor/ZyLookControls.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyStaticSwitchButton.h"

#include <utility>

using Side = ZyLayoutSide::Side;

class ZyTrackListPanel::Row final : public ZyContainer
{
public:
    Row(ZyWatchedTracks::Entry watched, ZyQuorlithAudioEffectPlugin& analyzer)
        : ZyContainer("Track"), m_watched(std::move(watched)), m_name(AddChild<ZyTrackName>("Name"))
    {
        ZyTrackList& tracks = analyzer.GetTracks();
        const std::shared_ptr<ZyTrack>& track = m_watched->track;
        AddShownBox(analyzer);
        ZyControl& color = ZyAddColorButton(*this, tracks, track);
        color.SetBorderless(true);
        AddStrip(Side::Left).AddControl(color);
        ZyLayout& switches = AddStrip(Side::Bottom);
        AddSwitch(switches, "ThickLine", "Thick", ZyBindLook<bool>(tracks, track, &ZyTrackLook::thickLine));
        AddSwitch(switches, "ShowArea", "Fill", ZyBindLook<bool>(tracks, track, &ZyTrackLook::showArea));
        m_name.SetFont(ZyStdFont::Bold);
        SetOverlayControl(&m_name);
    }

    void FollowLook()
    {
        const auto shown = std::pair(m_watched->look, m_watched->isShown);
        if (std::exchange(m_shown, shown) == shown)
            return;
        m_name.SetContentText(m_watched->look.name);
        Invalidate();
    }

private:
    /// Its strips touch each other.
    void OnStyleChanged() override
    {
        for (ZyLayout* strip : m_strips)
            strip->SetSpace(-GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace));
    }

    ZyLayout& AddStrip(Side side) { return *m_strips.emplace_back(&AddLayout<ZyLayoutSide>(side)); }

    void AddShownBox(ZyQuorlithAudioEffectPlugin& analyzer)
    {
        const ZyValueRef<ZyCheckBoxState> isShown(
            [&analyzer, track = m_watched->track] { return static_cast<ZyCheckBoxState>(analyzer.IsShown(*track)); },
            [&analyzer, track = m_watched->track](ZyCheckBoxState state) {
                analyzer.SetShown(*track, state == ZyCheckBoxState::On);
                analyzer.ReportEdit();
            });
        auto& box = AddChild<ZyCheckBox>("Shown", ZyContentData(), isShown);
        box.SetMinimalClientSize({0, 28});
        AddStrip(Side::Left).AddControl(box);
    }

    void AddSwitch(ZyLayout& layout, ZyString name, const ZyString& text, ZyValueRef<bool> isOn)
    {
        auto& button = AddChild<ZyStaticSwitchButton>(
            std::move(name), ZyContentData(ZyTranslate(text)).SetBorders({0, 0}), std::move(isOn));
        button.SetFont(ZyStdFont::Small);
        button.SetControlType(ZyControlType::NoBackground);
        button.SetMinimalClientSize({0, 12});
        layout.AddControl(button);
        button.GetPlacement().ratio.x = 100;
    }

    ZyWatchedTracks::Entry m_watched;
    std::vector<ZyLayout*> m_strips;
    ZyStatic& m_name;
    std::optional<std::pair<ZyTrackLook, bool>> m_shown;
};

ZyTrackListPanel::ZyTrackListPanel(ZyQuorlithAudioEffectPlugin& analyzer)
    : ZyScroller("GraphList"), m_analyzer(analyzer), m_rows(GetContainer().AddChild<ZyTrackRows<Row>>())
{
    SetCaption(ZyTranslate("Tracks"), ZyCaptionType::Normal);
    SetHelp(ZyTranslate("<name>Tracks panel</name> lists every instance. The check box chooses whether this editor "
                        "draws the track; its loudness is shown either way. Its color, <reference>Thick</reference> "
                        "for a thick line and <reference>Fill</reference> for a filled curve belong to the track, so "
                        "they change in all editors."));
    GetContainer().SetUsesParentHelp(true);
    SetMinimalClientSize({154, 28}); // With the scroll bar and the borders, 178; and one row.
    GetMeasuring().hasWidthForText = true;
    GetContainer().SetOverlayControl(&m_rows);
    // Where the editor has its usual size, a trace of the sixth row would be in view, which looks like a fault.
    AddLayout<ZyLayoutOccupyBorder>(ZySize{0, 0}, ZySize{0, 1});

    ZyTrackList& tracks = analyzer.GetTracks();
    auto disable = std::make_unique<ZyCaptionButton>("GlobalDisable", ZyTranslate("Global disable"), true,
                                                     ZyValueRef<bool>([&] { return tracks.IsDisabled(); },
                                                                      [&](bool isOn) {
                                                                          tracks.SetDisabled(isOn);
                                                                          tracks.NoteEdit();
                                                                      }));
    disable->SetHelp(ZyTranslate("<name>Global disable</name> button enables or disables all instances. You can use "
                                 "this to save CPU for rendering for example."));
    disable->SetStoresState(false);
    m_disable = disable.get();
    AddContent(std::move(disable));
}

void ZyTrackListPanel::FollowTracks(const ZyWatchedTracks& tracks) { m_rows.FollowTracks(tracks, m_analyzer); }

void ZyTrackListPanel::Clear() { m_rows.Clear(); }

void ZyTrackListPanel::Update()
{
    const bool isDisabled = m_analyzer.GetTracks().IsDisabled();
    if (std::exchange(m_showsDisabled, isDisabled) != isDisabled)
        m_disable->Refresh();
}
