#include "analyzer/editor/ZyAnalyzerView.h"

#include "analyzer/editor/ZyInstancePanel.h"
#include "analyzer/editor/ZyLoudnessView.h"
#include "analyzer/editor/ZySpectralView.h"
#include "analyzer/editor/ZyTrackListPanel.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/lists/ZyTabSet.h"

#include <algorithm>

namespace
{
/// On a low screen the list of the tracks keeps its least height, and the panel above it has only what that leaves.
class LeftColumn final : public ZyLayoutSide
{
public:
    LeftColumn(ZyInstancePanel& instance, ZyTrackListPanel& tracks)
        : ZyLayoutSide(Side::Left), m_instance(instance), m_tracks(tracks)
    {
        AddControl(instance);
        AddControl(tracks);
        instance.GetPlacement().ratio.y = 0;
    }

    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override
    {
        const int room = area.GetHeight() - m_tracks.GetMinimalSize().y - GetSpacing();
        SetExtent(m_instance, ZyAxis::Y, m_instance.FitHeight(std::max(0, room)));
        return ZyLayoutSide::Arrange(owner, area);
    }

private:
    ZyInstancePanel& m_instance;
    const ZyControl& m_tracks;
};
} // namespace

ZyAnalyzerView::ZyAnalyzerView(ZyQuorlithAudioEffectPlugin& analyzer)
    : ZyEffectView("Analyzer"),
      m_analyzer(analyzer),
      m_tracks(analyzer),
      m_instance(AddChild<ZyInstancePanel>(analyzer)),
      m_trackList(AddChild<ZyTrackListPanel>(analyzer)),
      m_tabs(AddChild<ZyTabSet>("Tabs")),
      m_spectra(AddChild<ZySpectralView>(analyzer)),
      m_loudness(AddChild<ZyLoudnessView>(analyzer))
{
    AddLayout<LeftColumn>(m_instance, m_trackList);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(m_tabs);
    auto& pages = AddLayout<ZyLayoutSwitch>();
    pages.AddControl(m_spectra);
    pages.AddControl(m_loudness);
    AddTabs();
}

void ZyAnalyzerView::AddTabs()
{
    m_tabs.SetFont(ZyStdFont::Large1);
    for (const char* name : {"Spectrum", "Sonogram", "Collisions"})
        m_tabs.AddTab(ZyTranslate(name), &m_spectra);
    m_tabs.AddTab(ZyTranslate("Loudness"), &m_loudness);
    m_tabs.BindSelection(m_analyzer.BindSetting<int>(m_analyzer.mode));
    m_tabs.OnNotify.Connect(*this, [this] { ProcessUpdate(); });
}

void ZyAnalyzerView::ProcessUpdate()
{
    m_analyzer.GetTracks().FollowAveraging();
    if (m_tracks.Update(GetDrawStyle().GetStdColor(ZyStdColor::Shape)))
        FollowTracks();
    FollowMode();
    m_trackList.Update();
    m_spectra.Update();
    m_loudness.Update(m_tracks);
}

/// A closed editor hears of no track's end, and would keep its memory.
void ZyAnalyzerView::OnHidden()
{
    Stop();
    m_trackList.Clear();
    m_tracks.Clear();
}

void ZyAnalyzerView::FollowTracks()
{
    m_instance.FollowLook();
    m_trackList.FollowTracks(m_tracks);
    m_spectra.FollowTracks(m_tracks);
    m_loudness.FollowTracks(m_tracks);
}

/// Ardour only hides the editors that the user closes. Their graphs would cost as much as open ones.
void ZyAnalyzerView::FollowMode()
{
    const ZyAnalyzerMode mode = m_analyzer.mode;
    if (GetWindow() && GetWindow()->IsPaused())
        Stop();
    else if (mode != m_mode)
        Start(mode);
}

void ZyAnalyzerView::Start(ZyAnalyzerMode mode)
{
    Stop();
    m_mode = mode;
    m_tabs.Refresh();
    if (mode == ZyAnalyzerMode::Meters)
        m_loudness.Start(m_tracks);
    else
        m_spectra.Start(mode, m_tracks);
}

void ZyAnalyzerView::Stop()
{
    m_mode.reset();
    m_spectra.Stop();
    m_loudness.Stop();
}
