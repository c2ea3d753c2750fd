/*
 * Fills two pages, one with an envelope editor and one with a signal generator editor, and logs
 * what changes in them. On the first page the editor, its log handler and the button's handler
 * share one envelope through a shared pointer. The button opens a modal window on a copy, and each
 * notification from the window writes the copy back and tells the graph on the page. On the second
 * page the overloads of LogEvent connect the editor's events, with or without an item number, to
 * lines of text.
 */
#include "core/text/ZyFormatter.h"
#include "gallery/PageParts.h"
#include "modulation/editor/ZyEnvelopeEditor.h"
#include "modulation/editor/ZySignalGeneratorEditor.h"

namespace
{
// The points go from x 0 to x 1 in rising order. Between the plain ends there is one smoothed
// point, one of type Sines and one of type Stairs, so different kinds of curve show at once.
std::shared_ptr<ZyEnvelope> MakeEnvelope()
{
    using enum ZyEnvelope::PointType;
    auto envelope = std::make_shared<ZyEnvelope>();
    envelope->points = {{.x = 0, .y = 0.1, .c = 0.4},
                        {.x = 0.2, .y = 0.9, .smoothX1 = 0.5, .smoothX2 = 0.5},
                        {.x = 0.4, .y = 0.5, .c = 0.25, .type = Sines},
                        {.x = 0.7, .y = 0.3, .c = 0.25, .type = Stairs},
                        {.x = 1, .y = 0.7}};
    return envelope;
}

// Only the pointer to the line is kept, so pass a literal or other text that outlives the handler.
void LogEvent(ZyControl& page, const ZyGalleryLog& log, ZyEvent<ZyEventParams>& event, const char* line)
{
    event.Connect(page, [log, line] { log(line); });
}

// Chosen by the type of the event. The pattern needs a {0}, where the item goes: item 3 turns
// "level of step {0}" into "level of step 3". The pointer is kept here too.
void LogEvent(ZyControl& page, const ZyGalleryLog& log, ZyEvent<ZyOnItemParams<int>>& event, const char* pattern)
{
    event.Connect(page, [log, pattern](const ZyOnItemParams<int>& change) { log(ZyFormat(pattern, change.item)); });
}
} // namespace

void FillEnvelopePage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({640, 380});
    const std::shared_ptr<ZyEnvelope> envelope = MakeEnvelope();
    page.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom);
    auto& open = ZyAddToLayout<ZyButton>(page, "Open", "Edit in a window");
    page.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    auto& editor = ZyAddToLayout<ZyEnvelopeEditorControl>(page, "Envelope", envelope);
    editor.SetCaption("Envelope");
    // Logs the number of points, 5 at the start, so moving a point repeats the same number while
    // adding one raises it. The handler's own shared pointer keeps the envelope alive.
    LogChanges(editor, log, [envelope](const ZyControl&) { return envelope->points.size(); });

    open.OnClick.Connect(editor, [&editor, envelope] {
        // Of its own, since two graphs of one envelope don't see each other's selection.
        const auto edited = std::make_shared<ZyEnvelope>(*envelope);
        ZyEnvelopeEditor window("EnvelopeWindow", "Envelope", edited);
        // Capturing by reference works because ShowModal returns before the copy and the window go
        // out of scope.
        window.OnNotify.Connect(editor, [&] {
            *envelope = *edited;
            // Comes after the assignment, so that whoever is told of the change reads the new
            // points. The assignment replaces the contents, not the pointer, since the editor was
            // given this very envelope.
            editor.GetGraph().NotifyChanged();
        });
        window.ShowModal(&editor);
    });
}

void FillGeneratorPage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({640, 380});
    page.AddLayout<ZyLayoutClient>(ZyAxis::Y);
    auto& editor = ZyAddToLayout<ZySignalGeneratorEditor>(page, "Signal");
    editor.SetCaption("Signal generator");
    LogEvent(page, log, editor.OnTrackersChanged, "shape controls changed");
    LogEvent(page, log, editor.OnViewerChanged, "waveform shifted");
    LogEvent(page, log, editor.OnAdvancedChanged, "waveform bent");
    LogEvent(page, log, editor.OnEnvelopeChanged, "custom shape changed");
    LogEvent(page, log, editor.OnHarmonicsRandomized, "harmonics generated");
    LogEvent(page, log, editor.OnStepChanged, "level of step {0}");
    LogEvent(page, log, editor.OnStepTypeChanged, "shape of step {0}");
    LogEvent(page, log, editor.OnAdvancedItemChangedEven, "level of shape harmonic {0}");
    LogEvent(page, log, editor.OnAdvancedItemChangedOdd, "phase of shape harmonic {0}");
    LogEvent(page, log, editor.OnMagnitudeChanged, "level of harmonic {0}");
    LogEvent(page, log, editor.OnPhaseChanged, "phase of harmonic {0}");
}
