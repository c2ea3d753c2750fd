#pragma once

#include "analyzer/editor/ZyWatchedTracks.h"
#include "graphs/ZyGraphMapping.h"
#include "gui/controls/ZyBarMeter.h"
#include "gui/controls/ZyPanel.h"

class ZyNameColumn;
class ZyTrackName;

/// One track's colour and name, its loudness as a bar with a mark at the maximum, and the same as a number.
///
/// A click on the number asks for a reset of all meters; with Ctrl it resets this one.
class ZyLoudnessMeterItem final : public ZyContainer
{
public:
    static constexpr ZyGraphRange scale{-36, 18};
    static constexpr int colorWidth = 8, numberWidth = 80;

    ZyLoudnessMeterItem(ZyWatchedTracks::Entry watched, ZyLoudnessMode mode, const ZyEvent<ZyEventParams>& onResetAll);

    ZyNameColumn& GetNameColumn() const { return *m_nameColumn; }
    void FollowLook();
    /// Shows what has been measured by now.
    void Update();
    void Reset();

private:
    class ColorMark;
    class Number;

    ZyBarMeter::Range3Colors& AddRange();
    void OnNumberClick();

    ZyWatchedTracks::Entry m_watched;
    const ZyEvent<ZyEventParams>& m_onResetAll;
    const ZyLoudnessMode m_mode;
    ColorMark& m_color;
    ZyTrackName& m_name;
    ZyNameColumn* m_nameColumn = nullptr;
    ZyBarMeter& m_bar;
    Number& m_number;
    double m_level = scale.from, m_maximum = scale.from; ///< As the bar shows them.
};
