/*
 * Runs one online exchange of a preset list on a worker, shows its steps in a progress window, and
 * hands back the count.
 */
#include "presets/editor/ZyExchangePresetsOnline.h"

#include "core/text/ZyTranslate.h"
#include "dialogs/ZyProgressWindow.h"
#include "presets/ZyPresetExchange.h"

std::optional<int> ZyExchangePresetsOnline(const ZyPresetList& list, ZyControl& owner)
{
    ZyProgressWindow window({.info = ZyTranslate("Searching for internet connection for online preset exchange"),
                             .maximum = ZyPresetExchange::stepCount});
    int added = 0;
    // The worker gets its own copy of the list, but writes the count into this frame.
    const bool isDone = window.Run(&owner, [&added, list](ZyProgress& progress) {
        const auto show = [&progress](int steps) {
            progress.SetStatus(ZyTranslate("Performing online preset exchange"));
            progress.SetValue(steps);
        };
        added = ZyPresetExchange{.list = list, .service = ZyWebService::Load(), .onProgress = show}.Run(
            progress.GetStopToken());
    });
    // 0 means finished without news.
    return isDone ? std::optional(added) : std::nullopt;
}
