// Scroll bars, zoomers, and a splitter that shares the window between a scroller and a viewer.

#include "gallery/PageParts.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZySplitter.h"
#include "gui/controls/ZyViewer.h"
#include "gui/controls/ZyZoomer.h"

namespace
{
// The rows go into the scroller's container, not into the scroller itself. The control names carry
// the number, "Track1" to "Track60", so that log lines can be told apart.
void AddTracks(ZyScroller& scroller, const ZyGalleryLog& log)
{
    scroller.SetCaption("Tracks");
    ZyContainer& list = scroller.GetContainer();
    for (int track = 1; track <= 60; ++track)
    {
        const ZyString number = ZyString::FromInteger(track);
        ZyBeginRow(list);
        LogChanges(ZyAddToLayout<ZyCheckBox>(list, "Track" + number, "Track " + number), log, &ZyCheckBox::GetState);
        // LogClicks hands the button back, and a ratio of 0 keeps it from taking spare width,
        // which is left to the check box.
        LogClicks(ZyAddToLayout<ZyButton>(list, "Solo" + number, "Solo"), log).GetPlacement().ratio.x = 0;
    }
}

void AddWideContent(ZyScroller& scroller, const ZyGalleryLog& log)
{
    auto& button = scroller.GetContainer().AddChild<ZyButton>("Large", "A button larger than its view");
    LogClicks(button, log).SetMinimalClientSize({500, 300});
    // The button is the container's overlay control, so it needs no layout, and its minimal size
    // of 500 by 300 is what there is to scroll in both directions.
    scroller.GetContainer().SetOverlayControl(&button);
}

// A bold title and twelve equal paragraphs, long enough to show both the wrapping and the
// scrolling.
ZyContentData MakeLongText()
{
    ZyString markup = "<b>A viewer</b>";
    for (int paragraph = 0; paragraph < 12; ++paragraph)
        markup += "<p>It wraps its text to its width, and scrolls what doesn't fit. Drag the bar at its left, and the "
                  "lines break anew.";
    return ZyContentData::CreateFromSTML(markup);
}

void AddBars(ZyControl& panel, const ZyGalleryLog& log)
{
    // The span is a fraction of the whole. The added half makes a later cut to a whole number
    // round to the nearest: 0.337 gives 34.2, which is cut to 34.
    const auto getPercentShown = [](const ZyZoomer& zoomer) { return zoomer.GetViewSpan() * 100 + 0.5; };
    panel.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right);
    // The right side is laid out first, so that the upright zoomer stands beside the rows that
    // follow. Logging is connected before the zoom is set, and ZyNotify::No keeps that first
    // setting out of the log.
    LogChanges(ZyAddToLayout<ZyZoomer>(panel, "ZoomerY", ZyAxis::Y), log, getPercentShown)
        .SetZoomFactor(0.5, ZyNotify::No);
    ZyBeginRow(panel);
    LogChanges(ZyAddToLayout<ZyScrollBar>(panel, "Bar", ZyAxis::X), log, &ZyScrollBar::GetScrollPosition);
    ZyBeginRow(panel);
    LogChanges(ZyAddToLayout<ZyZoomer>(panel, "Zoomer", ZyAxis::X), log, getPercentShown);
}
} // namespace

// The first index of SetControl is the column and the second the row: the tracks are at the top
// left, the viewer to their right, the large button below the tracks and the bars at the bottom
// right. Each pane is made as a child of the splitter before it gets its cell.
void FillScrollingPage(ZyControl& page, const ZyGalleryLog& log)
{
    auto& splitter = page.AddChild<ZySplitter>("Splitter");
    page.SetOverlayControl(&splitter);
    splitter.SetGridSize(2, 2);

    auto& tracks = splitter.AddChild<ZyScroller>("Tracks");
    AddTracks(tracks, log);
    splitter.SetControl(0, 0, &tracks);

    splitter.SetControl(1, 0, &splitter.AddChild<ZyViewer>("Viewer", MakeLongText(), false));

    auto& both = splitter.AddChild<ZyScroller>("Both", ZyScroller::Bars::Both);
    AddWideContent(both, log);
    splitter.SetControl(0, 1, &both);

    auto& bars = splitter.AddChild<ZyPanel>("Bars");
    AddBars(bars, log);
    splitter.SetControl(1, 1, &bars);
}
