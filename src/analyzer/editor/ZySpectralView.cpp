#include "analyzer/editor/ZySpectralView.h"

#include "analyzer/editor/ZyCollisionGraph.h"
#include "analyzer/editor/ZySonogramGraph.h"
#include "analyzer/editor/ZySpectrumGraph.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "core/text/ZyUnitTexts.h"
#include "dsp/ZyNoteName.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZySelector.h"
#include "platform/ZyClock.h"

#include <deque>
#include <numeric>
#include <utility>

namespace
{
using Analyzer = ZyQuorlithAudioEffectPlugin;

ZyGraphRange GetLogFrequencies() { return {std::log10(ZyCurveLowest), std::log10(ZyCurveHighest)}; }

ZyString FormatPitchLabel(double logarithm, int moreDecimals, bool)
{
    return ZyFormatFrequencyFinely(std::pow(10, logarithm), moreDecimals);
}

ZyString FormatLevelLabel(double level, int moreDecimals, bool hasUnit)
{
    return ZyFormat(ZyFormat("{{+0.{0}}}", 2 + moreDecimals), level) + (hasUnit ? " dB" : "");
}

ZyString FormatDecibels(double level) { return FormatLevelLabel(level, 0, true); }

/// The vertical axis means a level only where it has labels.
ZyString FormatCursorText(const ZyGraphEditor& editor, ZyPointF point)
{
    const ZyString pitch = editor.GetXText(point.x) + "\n" + ZyFormatNoteName(std::pow(10, point.x));
    return editor.GetAxis(ZyAxis::Y).hasLabels ? pitch + "\n" + editor.GetYText(point.y) : pitch;
}

/// A strip at the top. Where a small screen has no room for all of it, its controls do without most of their margins.
/// Only where that isn't enough does it go on in a second row; a third one would leave too little of the graph.
class ToolBar final : public ZyLayoutSide
{
public:
    ToolBar() : ZyLayoutSide(Side::Top) {}

    ZyRect Arrange(ZyControl&, const ZyRect& area) override
    {
        Row first, second;
        std::ranges::copy_if(GetControls(), std::back_inserter(first), &ZyControl::IsVisible);
        if (MeasureRow(first, &ZyControl::GetReadableWidth) > area.GetWidth())
            for (; first.size() > 1 && MeasureRow(first, GetWidth) > area.GetWidth(); first.pop_back())
                second.push_front(first.back());
        const ZyRect rest = PlaceRow(first, area);
        return second.empty() ? rest : PlaceRow(second, rest);
    }

private:
    using Row = std::deque<ZyControl*>;

    static int GetWidth(const ZyControl* control) { return control->GetMinimalSize().x; }

    int MeasureRow(const Row& row, const auto& getWidth) const
    {
        const auto add = [&](int sum, const ZyControl* control) {
            return sum + std::invoke(getWidth, control) + GetSpacing();
        };
        return std::accumulate(row.begin(), row.end(), -GetSpacing(), add);
    }

    ZyRect PlaceRow(const Row& row, ZyRect area) const
    {
        const int width = MeasureRow(row, GetWidth), height = GetThickness(ZyAxis::Y, SizeComputer::Current);
        int spare = width - MeasureRow(row, &ZyControl::GetReadableWidth);
        int lack = std::clamp(width - area.GetWidth(), 0, spare);
        ZyRect cell = ZyRect::FromSize(area.x1, area.y1, 0, height);
        for (ZyControl* const control : row)
        {
            const int extent =
                GetWidth(control) - ZyTakeShare(GetWidth(control) - control->GetReadableWidth(), lack, spare);
            SetExtent(*control, ZyAxis::X, extent);
            PlaceInCell(*control, cell);
            cell.x1 += extent + GetSpacing();
        }
        area.y1 += height + GetSpacing();
        return area;
    }
};

std::unique_ptr<ZyTracksGraph> MakeGraph(ZyAnalyzerMode mode)
{
    if (mode == ZyAnalyzerMode::Sonogram)
        return std::make_unique<ZySonogramGraph>();
    if (mode == ZyAnalyzerMode::Collisions)
        return std::make_unique<ZyCollisionGraph>();
    return std::make_unique<ZySpectrumGraph>();
}
} // namespace

ZySpectralView::ZySpectralView(Analyzer& analyzer)
    : ZyGraphEditor("Graph"), m_analyzer(analyzer), m_frequencies(GetLogFrequencies()), m_toolBar(AddLayout<ToolBar>())
{
    SetMinimalClientSize({0, 100});
    m_levels.SetKeepsStepsEven(true);
    SetAxis(ZyAxis::X, {.range = GetLogFrequencies(),
                        .getText = ZyFormatLogFrequency,
                        .getLabel = FormatPitchLabel,
                        .renderer = &m_frequencies});
    SetPointTextFunction(FormatCursorText);
    SetShowsReadout(true);

    ZyTrackList& tracks = analyzer.GetTracks();
    AddSwitch("Pause", "Pause", ZyStdIcon::Pause,
              {[&] { return tracks.IsPaused(); }, [&](bool isOn) { tracks.SetPaused(isOn); }},
              "<name><img icon=pause> Pause button</name> stops the analyzer temporarily.");
    m_normalize = &AddSwitch("Normalize", "Normalize", ZyStdIcon::Up, analyzer.BindSetting<bool>(analyzer.normalize),
                             "<name><img icon=up> Normalize button</name> controls the normalization, which makes the "
                             "loudest frequency reach 0dB.");
    AddSwitch("SuperResolution", "Super-resolution", ZyStdIcon::Process,
              {[&] { return tracks.HasSuperResolution(); },
               [&](bool isOn) {
                   tracks.SetSuperResolution(isOn);
                   tracks.NoteEdit();
               }},
              "<name><img icon=process> Super-resolution button</name> activates a special processing algorithm, which "
              "provides high resolution even in low frequency spectrum. Using standard FFT algorithms you can increase "
              "FFT size to get better bass resolution, but which also slows down response. Super-resolution mode "
              "performs complicated processing, which keeps quick response in high frequencies as they are naturally "
              "quicker, but also highly enhances bass spectrum resolution. It may require much more CPU power.<p>Note "
              "that this parameter is shared between all instances of the plugin, so when you change this value in one "
              "of them, others will be changed as well.");
    AddViewSelector();
}

ZyControl& ZySpectralView::AddSwitch(ZyString name, const ZyString& text, ZyStdIcon icon, ZyValueRef<bool> state,
                                     const ZyString& help)
{
    auto& button = AddChild<ZyButton>(std::move(name), ZyContentData(ZyTranslate(text)).SetImage(icon));
    button.BindCheck(std::move(state));
    button.SetHelp(ZyTranslate(help));
    m_toolBar.AddControl(button);
    button.GetPlacement().ratio.x = 0;
    return button;
}

void ZySpectralView::AddViewSelector()
{
    auto& selector = AddChild<ZySelector>("View");
    for (const char* name : {"Normal", "1/3 oct", "1 oct"})
        selector.AddItem(ZyTranslate(name));
    selector.BindSelection(m_analyzer.BindSetting<int>(m_analyzer.viewType));
    selector.SetShaded(true);
    selector.SetHelp(
        ZyTranslate("<name>View type</name> controls the way the spectrum is displayed. By default a smooth "
                    "curve is presented. This view provides the best resolution and detail, but other "
                    "modes (1/3 octave, 1 octave) may be easier to read."));
    m_toolBar.AddControl(selector);
    selector.GetPlacement().ratio = {0, 100};
}

void ZySpectralView::Start(ZyAnalyzerMode mode, const ZyWatchedTracks& tracks)
{
    m_mode = mode;
    m_graph = MakeGraph(mode);
    m_normalize->Show(mode != ZyAnalyzerMode::Sonogram);
    UpdateLevelAxis(ReadSettings().curve.floor);
    AddGraph(*m_graph);
    FollowTracks(tracks);
}

void ZySpectralView::FollowTracks(const ZyWatchedTracks& tracks)
{
    if (m_graph)
        m_graph->FollowTracks(tracks);
}

void ZySpectralView::Update()
{
    if (!m_graph)
        return;
    UpdateToolBar();
    const ZyTracksGraphSettings settings = ReadSettings();
    if (settings.curve.floor != GetAxis(ZyAxis::Y).range.from)
        UpdateLevelAxis(settings.curve.floor);

    const bool isFrozen = m_analyzer.GetTracks().IsPaused() || m_analyzer.GetTracks().IsDisabled();
    const auto previous = std::exchange(m_updated, ZyClock::Now());
    if (!isFrozen)
        m_graphTime += m_updated - previous;
    m_graph->Update({settings, isFrozen, m_graphTime, m_analyzer.GetTrack().measured.GetSampleRate()});
}

void ZySpectralView::UpdateToolBar()
{
    const ZyTrackList& tracks = m_analyzer.GetTracks();
    const Switches switches{tracks.IsPaused(), m_analyzer.normalize, tracks.HasSuperResolution(), m_analyzer.viewType};
    if (std::exchange(m_switches, switches) != switches)
        for (ZyControl* control : m_toolBar.GetControls())
            control->Refresh();
}

/// Only in Spectrum does the height mean a level.
void ZySpectralView::UpdateLevelAxis(double floor)
{
    const bool showsLevels = m_mode == ZyAnalyzerMode::Spectrum;
    m_levels.BuildLabels(floor, 0, 10);
    SetAxis(ZyAxis::Y, {.range = {floor, 0},
                        .getText = FormatDecibels,
                        .getLabel = FormatLevelLabel,
                        .renderer = &m_levels,
                        .isZoomable = showsLevels,
                        .hasLabels = showsLevels,
                        .hasGrid = showsLevels});
}

ZyTracksGraphSettings ZySpectralView::ReadSettings() const
{
    const bool isSonogram = m_mode == ZyAnalyzerMode::Sonogram;
    return {.curve = {.slope = m_analyzer.slope.GetValue(),
                      .gain = m_analyzer.gain.GetValue(),
                      .decay = m_mode == ZyAnalyzerMode::Spectrum ? m_analyzer.decay.GetValue() : 0,
                      .bands = m_analyzer.viewType,
                      .normalize = m_analyzer.normalize && !isSonogram,
                      .floor = m_analyzer.resolution.GetValue()},
            .smoothness = m_analyzer.smoothness.GetValue(),
            .deharmonize = m_analyzer.deharmonize.GetValue()};
}
