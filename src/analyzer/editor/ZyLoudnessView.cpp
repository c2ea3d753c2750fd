/*
 * Runs a meter for each watched track under a selector of the mode, with an axis in line with the
 * bars. Start creates the meters and remembers their mode; an empty m_mode means that the view is
 * stopped, and FollowTracks then does nothing. Update starts again if the setting has moved away
 * from that mode, and then has each meter read its measurement. The meters share one event for
 * resets, which the view answers by resetting them all.
 */
#include "analyzer/editor/ZyLoudnessView.h"

#include "analyzer/editor/ZyLookControls.h"
#include "analyzer/editor/ZyNameColumn.h"
#include "core/text/ZyTranslate.h"
#include "graphs/ZyStaticAxis.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/controls/ZySelector.h"

using Side = ZyLayoutSide::Side;

ZyLoudnessView::ZyLoudnessView(ZyQuorlithAudioEffectPlugin& analyzer)
    : ZyScroller("Meters"),
      m_analyzer(analyzer),
      m_selector(GetContainer().AddChild<ZySelector>("LoudnessMode")),
      m_meters(GetContainer().AddChild<ZyTrackRows<ZyLoudnessMeterItem>>())
{
    // The selection is bound to the setting as a number, so the order of these names has to match
    // the values of the mode.
    for (const char* name : {"Momentary", "Short-term", "Integrated"})
        m_selector.AddItem(ZyTranslate(name));
    m_selector.BindSelection(analyzer.BindSetting<int>(analyzer.loudnessMode));
    m_selector.SetShaded(true);
    m_selector.SetMinimalClientSize({0, 22});

    SetHelp(ZyTranslate("<name>Loudness meters</name> show each track in loudness units above or below -23 LUFS: "
                        "<value>Momentary</value> over the last 0.4 seconds, <value>Short-term</value> over the last 3 "
                        "seconds, <value>Integrated</value> since the last reset, or over the last hour. "
                        "<control>Click</control> a number to reset all meters, or <control>Ctrl+click</control> it to "
                        "reset only that one. Until then they go on measuring, whatever you look at, and also while no "
                        "editor is open. A reset holds for all editors."));
    m_selector.SetUsesParentHelp(true);

    ZyControl& content = GetContainer();
    content.SetUsesParentHelp(true);
    content.AddLayout<ZyLayoutOccupyBorder>(ZySize{8, 8}, ZySize{8, 8});
    // The parts at the top are added from top to bottom: the selector, a gap of 8, then the axis.
    content.AddLayout<ZyLayoutSide>(Side::Top).AddControl(m_selector);
    content.AddLayout<ZyLayoutOccupyBorder>(ZySize{0, 8}, ZySize{0, 0});
    AddAxis(content);
    m_meters.SetLargestRow(44);
    content.SetOverlayControl(&m_meters);

    // The rows are looked up at each click, so meters that were added later are reset too.
    m_onResetAll.Connect(*this, [this] {
        for (ZyLoudnessMeterItem* meter : m_meters.GetRows())
            meter->Reset();
    });
}

/// It lies above the bars, between room for the colours and names and room for the numbers.
void ZyLoudnessView::AddAxis(ZyControl& parent)
{
    using Meter = ZyLoudnessMeterItem;
    m_levels.BuildLabels(Meter::scale.from, Meter::scale.to, 6);
    m_levels.SetKeepsStepsEven(true);
    // Repeats the layout of a meter, with spacers as wide as its colour and number, so that the
    // axis begins and ends where the bars do.
    auto& row = parent.AddChild<ZyContainer>("Axis");
    row.AddLayout<ZyLayoutSide>(Side::Left).AddControl(row.AddChild<ZySpacer>("color", ZySize{Meter::colorWidth, 16}));
    // This name stays empty; FitNames gives its column the width of the longest real one.
    m_axisColumn = &row.AddLayout<ZyNameColumn>(row.AddChild<ZyTrackName>("name"));
    auto& numbers = row.AddChild<ZySpacer>("Content", ZySize{Meter::numberWidth, 16});
    // The same as for a meter's number, so that both come out equally wide.
    numbers.GetMeasuring().hasWidthForText = true;
    row.AddLayout<ZyLayoutSide>(Side::Right).AddControl(numbers);
    row.SetOverlayControl(&row.AddChild<ZyStaticAxis>("dB", m_levels));
    parent.AddLayout<ZyLayoutSide>(Side::Top).AddControl(row);
}

void ZyLoudnessView::Start(const ZyWatchedTracks& tracks)
{
    // A meter keeps its mode for life, so another mode needs new meters.
    m_meters.Clear();
    // Has to be set before FollowTracks, which returns at once without a mode.
    m_mode = ReadMode();
    m_selector.Refresh();
    FollowTracks(tracks);
}

void ZyLoudnessView::Stop()
{
    // A second stop finds no mode and does nothing.
    if (std::exchange(m_mode, std::nullopt))
        m_meters.Clear();
}

void ZyLoudnessView::FollowTracks(const ZyWatchedTracks& tracks)
{
    if (!m_mode)
        return;
    m_meters.FollowTracks(tracks, *m_mode, m_onResetAll);
    FitNames();
}

void ZyLoudnessView::OnStyleChanged()
{
    ZyScroller::OnStyleChanged();
    // Another style can change the width of the names, and with it where the bars begin.
    FitNames();
}

/// The longest name decides where all bars begin.
void ZyLoudnessView::FitNames()
{
    // The axis takes part, so that it moves along with the bars.
    std::vector<ZyNameColumn*> columns{m_axisColumn};
    for (const ZyLoudnessMeterItem* meter : m_meters.GetRows())
        columns.push_back(&meter->GetNameColumn());
    int longest = 0;
    for (const ZyNameColumn* column : columns)
        longest = std::max(longest, column->GetTextWidth());
    // A second pass, because the longest name is known only after all have been measured.
    for (ZyNameColumn* column : columns)
        column->SetLongestName(longest);
    m_meters.InvalidateMinimalSize();
}

void ZyLoudnessView::Update(const ZyWatchedTracks& tracks)
{
    // An empty mode differs from every real one, so without the first test an update would start a
    // stopped view.
    if (m_mode && m_mode != ReadMode())
        Start(tracks);
    for (ZyLoudnessMeterItem* meter : m_meters.GetRows())
        meter->Update();
}
