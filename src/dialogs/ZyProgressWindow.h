#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "dialogs/ZyProgress.h"
#include "gui/base/ZyContentData.h"
#include "platform/ZyClock.h"

class ZyProgressBar;
class ZyStatic;

/// What a ZyProgressWindow shows: {.info = "Downloading presets", .maximum = 12}.
struct ZyProgressSetup
{
    ZyContentData info{}; ///< The status of level 0.
    ZyString caption{};   ///< Empty stands for "Wait please...".
    double minimum = 0, maximum = 100, value = 0;
    int levelCount = 1;
    bool hasCancel = true;
};

/// Shows how far long work has come and how long it will take, and lets the user cancel it. It blocks its owner's
/// window meanwhile, never the host. Closing it, or its owner, cancels the work.
///
///     ZyProgressWindow window({.info = "Analysing"});
///     if (window.Run(this, [&](ZyProgress& progress) { ... progress.SetValue(percent); ... }))
///         UseResult();
class ZyProgressWindow final : public ZyDialogWindow
{
public:
    explicit ZyProgressWindow(const ZyProgressSetup& setup);

    /// Does the work on a worker, and returns when that has ended: false when it was cancelled. What else the work
    /// throws is thrown here, as a ZyException. The work must touch no control. A window serves for one run.
    bool Run(ZyControl* owner, const std::function<void(ZyProgress&)>& work);

    // For work that must stay on the GUI thread. Its reports let all windows go on, ten times a second, and throw
    // "Processing has been cancelled." once it is. The window goes with its object.

    void ShowAndPaint(ZyControl* owner);
    void SetValue(double value, int level = 0);
    void AddValue(double step, int level = 0);
    void SetStatus(ZyString text, int level = 0); ///< Is shown at once.
    void SetCustomStatistics(ZyString text) { m_progress.SetCustomStatistics(std::move(text)); }
    bool IsCancelled() const { return m_progress.IsCancelled(); }

    void SetLevelCount(int count); ///< From 1 to 4.

protected:
    void OnTimer() override { ShowProgress(); }

private:
    struct Level
    {
        ZyStatic* status;
        ZyProgressBar* bar;
    };

    void AddTitle(const ZyString& caption);
    void AddCancelButton(bool isShown);
    void AddStatistics();
    void AddLevels(const ZyProgressSetup& setup);
    void ConfirmCancel();
    bool ConfirmLoss() override;
    void StartClock();
    void ShowProgress();
    void ShowStatistics();
    void LetWindowsGoOn();
    void LetWindowsGoOnWhenDue();

    ZyProgress m_progress;
    std::vector<Level> m_levels;
    int m_levelCount = 1;
    ZyStatic* m_statistics = nullptr;
    ZyStatic* m_customStatistics = nullptr;
    ZyClock::Time m_start = ZyClock::Now(), m_lastPause = m_start;
};
