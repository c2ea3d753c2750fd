/*
 * Sets up a graph editor with a tool bar and feeds one of three graphs, chosen in Start, with
 * settings and time. Until then Update and FollowTracks do nothing. Each later Update reads the
 * parameters anew, so a change made elsewhere needs no notice; it touches the level axis and the
 * tool bar just when their values differ from the last ones. While the analyzer is paused or
 * disabled, the graph's time stands still.
 */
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

#include <span>
#include <utility>

namespace
{
using Analyzer = ZyQuorlithAudioEffectPlugin;

ZyGraphRange GetLogFrequencies() { return {std::log10(ZyCurveLowest), std::log10(ZyCurveHighest)}; }

ZyString FormatPitchLabel(double logarithm, int moreDecimals, bool)
{
    // The axis counts in powers of ten: 2 on it is 100 Hz.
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
        std::vector<ZyControl*> controls;
        // Hidden controls, such as Normalize in a sonogram, take no room.
        std::ranges::copy_if(GetControls(), std::back_inserter(controls), &ZyControl::IsVisible);
        const Row all(controls);
        std::size_t count = all.size();
        // Counts with the readable widths, so that margins shrink before a control wraps. The
        // first control stays in the first row even if it is too wide, and what goes to the second
        // isn't split again.
        while (count > 1 && Measure(all.first(count), &ZyControl::GetReadableWidth) > area.GetWidth())
            --count;
        const ZyRect rest = PlaceRow(all.first(count), area);
        return count < all.size() ? PlaceRow(all.subspan(count), rest) : rest;
    }

private:
    using Row = std::span<ZyControl* const>;

    static int GetWidth(const ZyControl* control) { return control->GetMinimalSize().x; }

    int Measure(Row row, const auto& getWidth) const
    {
        // Starts one gap short, as n controls have n - 1 gaps between them.
        int width = -GetSpacing();
        for (const ZyControl* const control : row)
            width += std::invoke(getWidth, control) + GetSpacing();
        return width;
    }

    ZyRect PlaceRow(Row row, ZyRect area) const
    {
        const int readable = Measure(row, &ZyControl::GetReadableWidth);
        // With 300 readable, 60 of margins and an area of 330, room is 30, to be shared among the
        // controls. An area below 300 leaves 0, and one above 360 doesn't stretch them. The clamp
        // needs minimal widths that add up to no less than the readable ones.
        int margins = Measure(row, GetWidth) - readable, room = std::clamp(area.GetWidth() - readable, 0, margins);
        const int height = GetThickness(ZyAxis::Y, SizeComputer::Current);
        int x = area.x1;
        for (ZyControl* const control : row)
        {
            const int least = control->GetReadableWidth();
            const int width = least + ZyTakeShare(GetWidth(control) - least, room, margins);
            SetExtent(*control, ZyAxis::X, width);
            PlaceInCell(*control, ZyRect::FromSize(x, area.y1, width, height));
            x += width + GetSpacing();
        }
        // What is returned begins a gap below, for a second row or the graph.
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
    // The frequency axis is set once here; the level axis depends on mode and floor and waits for
    // Start. The axis gets a pointer to the renderer, which must stay as long as it does.
    SetAxis(ZyAxis::X, {.range = GetLogFrequencies(),
                        .getText = ZyFormatLogFrequency,
                        .getLabel = FormatPitchLabel,
                        .renderer = &m_frequencies});
    SetPointTextFunction(FormatCursorText);
    SetShowsReadout(true);

    // The switches read and write this list through references, so the analyzer must outlive the
    // view.
    ZyTrackList& tracks = analyzer.GetTracks();
    AddSwitch("Pause", "Pause", ZyStdIcon::Pause,
              {[&] { return tracks.IsPaused(); }, [&](bool isOn) { tracks.SetPaused(isOn); }},
              "<name><img icon=pause> Pause button</name> stops the analyzer temporarily.");
    // Kept, as Start hides it in a sonogram.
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
    // The button is a child of the view; the tool bar just places it.
    m_toolBar.AddControl(button);
    button.GetPlacement().ratio.x = 0;
    return button;
}

void ZySpectralView::AddViewSelector()
{
    auto& selector = AddChild<ZySelector>("View");
    // The items' order must match ZyCurveBands: the selection is bound as a number, and
    // ReadSettings passes the same setting on as bands.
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
    // Comes first, as ReadSettings and UpdateLevelAxis depend on the mode.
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
    // The axis itself remembers the last floor.
    if (settings.curve.floor != GetAxis(ZyAxis::Y).range.from)
        UpdateLevelAxis(settings.curve.floor);

    const bool isFrozen = m_analyzer.GetTracks().IsPaused() || m_analyzer.GetTracks().IsDisabled();
    // m_updated moves on during a pause too. After 10 s of pause, the next update adds just the
    // time since the previous one, so held peaks don't drop at once.
    const auto previous = std::exchange(m_updated, ZyClock::Now());
    if (!isFrozen)
        m_graphTime += m_updated - previous;
    // The sample rate of the view's own instance sets how fast a sonogram moves.
    m_graph->Update({settings, isFrozen, m_graphTime, m_analyzer.GetTrack().measured.GetSampleRate()});
}

void ZySpectralView::UpdateToolBar()
{
    const ZyTrackList& tracks = m_analyzer.GetTracks();
    const Switches switches{tracks.IsPaused(), m_analyzer.normalize, tracks.HasSuperResolution(), m_analyzer.viewType};
    // Values may change without a click here, as super-resolution does from another instance, and
    // the controls that show them must then be refreshed. Comparing spares that in other updates.
    if (std::exchange(m_switches, switches) != switches)
        for (ZyControl* control : m_toolBar.GetControls())
            control->Refresh();
}

/// Only in Spectrum does the height mean a level.
void ZySpectralView::UpdateLevelAxis(double floor)
{
    const bool showsLevels = m_mode == ZyAnalyzerMode::Spectrum;
    m_levels.BuildLabels(floor, 0, 10);
    // The range is set in modes without labels as well, since Update compares its lower end with
    // the floor to notice a change.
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
    // In a sonogram Decay and Normalize are held at fixed values: it compares the whole curve
    // settings with the last ones, so a change of either would have it blend all rows again for
    // the same picture.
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
