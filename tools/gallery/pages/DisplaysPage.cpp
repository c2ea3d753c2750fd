// Controls that only show something: texts, gradients, progress and levels.

#include "gallery/PageParts.h"
#include "gui/controls/ZyBarMeter.h"
#include "gui/controls/ZyPanelGradient.h"
#include "gui/controls/ZyProgressBar.h"

namespace
{
// Nothing here reacts to the user, so no log is passed in.
void AddTexts(ZyControl& panel)
{
    ZyBeginRow(panel);
    ZyAddToLayout<ZyStatic>(panel, "Text", "A text");
    ZyAddToLayout<ZySpacer>(panel, "Gap", ZySize{30, 0});
    ZyAddToLayout<ZyStatic>(panel, "Icon", ZyContentData("With an icon").SetImage(ZyStdIcon::Eye));
    ZyAddToLayout<ZyStatic>(panel, "Markup", ZyContentData::CreateFromSTML("In <b>bold</b> and <i>italic</i>"));
    ZyBeginRow(panel);
    // The text is long on purpose: it has to wrap at the usual window width to show how the lines
    // adapt.
    ZyAddToLayout<ZyStaticMultiLine>(panel, "Lines",
                                     "A text of several lines takes the room that it gets, and wraps to it. Make the "
                                     "window narrower or wider to see its lines break at other words.")
        .SetPlastic(true);
}

void AddGradients(ZyControl& panel, const ZyGalleryLog& log)
{
    ZyBeginRow(panel);
    auto& own = ZyAddToLayout<ZyPanelGradient>(panel, "Lined", "Dark, with a line");
    own.SetColors({ZyStdColor::Shape, 0.3f}, {ZyStdColor::Dark});
    own.SetEdgeLine(ZyPanelGradient::Edge::Bottom, {{ZyStdColor::Highlight}});
    ZyAddToLayout<ZyPanelGradientBlack>(panel, "Black", "Black").SetFont(ZyStdFont::Large3);
    auto& red = ZyAddToLayout<ZyPanelGradientRed>(panel, "Red", "Red, to be clicked");
    // Lets the gradient be clicked, which the handler below depends on. The other two gradients
    // stay plain displays.
    red.MakeClickable();
    red.OnNotify.Connect(red, [log] { log("Red clicked"); });
}

void AddProgress(ZyControl& panel)
{
    // Only the first pair names its type, and the other elements take it over. The values show an
    // empty, a partly filled and a full bar.
    for (const auto& [label, value] : {std::pair{"Waiting", 0}, {"Reading", 37}, {"Done", 100}})
    {
        auto& bar = panel.AddChild<ZyProgressBar>(label);
        bar.SetValue(value);
        ZyStatic::CreateLabel(panel, label, bar);
    }
}

// Adds a bar that ends at the level and a peak 0.1 above it. The peak starts and ends at the same
// value, so it is a mark and not a bar: a level of 0.8 puts it at 0.9. Both share their colour and
// thresholds.
ZyBarMeter& AddMeter(ZyControl& parent, int pitch, double level)
{
    auto& meter = ZyAddToLayout<ZyBarMeter>(parent);
    meter.SetSegmentPitch(pitch);
    // Both are references into the meter, and bar is still written to after the second AddRange,
    // so the ranges have to keep their place.
    auto &bar = meter.AddRange(), &peak = meter.AddRange();
    bar.to = level;
    peak.from = peak.to = level + 0.1;
    bar.colors[1] = peak.colors[1] = ZyStdColor::Green;
    bar.thresholds = peak.thresholds = {0.66, 0.72};
    return meter;
}

void AddMeters(ZyControl& panel, const ZyGalleryLog& log)
{
    // The same level at three segment pitches, which makes the pitch the only difference. Each
    // meter gets its own layout on the right side, and the minimal size makes it narrow and tall.
    for (const int pitch : {2, 4, 6})
    {
        panel.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right);
        AddMeter(panel, pitch, 0.8).SetMinimalClientSize({14, 70});
    }
    // The texts fit a scale from -60 to 0 LUFS: 0.5 gives -60 + 0.5 * 60 = -30, 0.68 gives -19.2
    // and 0.8 gives -12. The levels lie below, between and above the thresholds of AddMeter, 0.66
    // and 0.72. A changed level needs its text changed by hand.
    for (const auto& [level, text] : {std::pair{0.5, "-30.0 LUFS"}, {0.68, "-19.2 LUFS"}, {0.8, "-12.0 LUFS"}})
    {
        ZyBeginRow(panel);
        ZyBarMeter& meter = AddMeter(panel, 6, level);
        meter.AddButton(ZyBarMeter::ButtonPlace::Right, 80, ZyStdFont::Normal).SetContent(text);
        meter.OnNotify.Connect(meter, [log] { log("Meter clicked"); });
    }
}
} // namespace

// Only the gradients and the levels contain something to click, so only they get the log.
void FillDisplaysPage(ZyControl& page, const ZyGalleryLog& log)
{
    ZyBeginRow(page);
    AddTexts(AddTitledPanel(page, "Texts"));
    AddProgress(AddTitledPanel(page, "Progress"));
    ZyBeginRow(page);
    AddGradients(AddTitledPanel(page, "Gradients"), log);
    ZyBeginRow(page);
    AddMeters(AddTitledPanel(page, "Levels"), log);
}
