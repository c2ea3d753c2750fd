#include "dialogs/ZyProgressWindow.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "core/text/ZyUnitTexts.h"
#include "core/threads/ZyWorker.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutOccupyBorder.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyPanel.h"
#include "gui/controls/ZyPanelGradient.h"
#include "gui/controls/ZyProgressBar.h"

#include <algorithm>

namespace
{
constexpr std::chrono::milliseconds updateInterval{100};

ZyString FormatStatistics(std::int64_t elapsed, double progress)
{
    const ZyString pattern = ZyTranslate("Elapsed: {0}\nEstimated: {1}\nRemaining: {2}");
    if (!(progress > 1e-8))
        return ZyFormat(pattern, ZyFormatTimeSpan(elapsed));
    const auto estimated = static_cast<std::int64_t>(static_cast<double>(elapsed) / progress);
    return ZyFormat(pattern, ZyFormatTimeSpan(elapsed), ZyFormatTimeSpan(estimated),
                    ZyFormatTimeSpan(estimated - elapsed));
}
} // namespace

ZyProgressWindow::ZyProgressWindow(const ZyProgressSetup& setup)
    : ZyDialogWindow("Progress", {}), m_progress(setup.minimum, setup.maximum, setup.value)
{
    SetResizable(false);
    SetSavesState(false);
    SetClosesOnEscape(false);
    AddTitle(ChooseCaption(setup.caption, "Wait please..."));
    AddLayout<ZyLayoutOccupyBorder>(ZySize{8, 8}, ZySize{8, 8});
    AddCancelButton(setup.hasCancel);
    AddStatistics();
    AddLevels(setup);
    SetLevelCount(setup.levelCount);
    OnClose.Connect(*this, [this] { m_progress.Cancel(); });
}

void ZyProgressWindow::AddTitle(const ZyString& caption)
{
    SetCaption(caption, ZyCaptionType::None);
    const ZyContentData title = ZyContentData(caption).SetFont(ZyStdFont::Large3).SetBorders({8, 8});
    auto& bar = AddChild<ZyPanelGradientBlack>("gradient", title);
    bar.SetReceivesMouse(false); // So that the window can be dragged by it.
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(bar);
}

void ZyProgressWindow::AddCancelButton(bool isShown)
{
    auto& cancel = AddChild<ZyButton>("cancel", ZyContentData(ZyTranslate("Cancel")).SetImage(ZyStdIcon::Cancel));
    cancel.OnClick.Connect(*this, &ZyProgressWindow::ConfirmCancel);
    cancel.Show(isShown);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(cancel);
}

void ZyProgressWindow::AddStatistics()
{
    auto& container = AddChild<ZyContainer>("StatisticsContainer");
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(container);
    auto& image = container.AddChild<ZyStatic>("image", ZyStdBitmap::Notice);
    container.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left).AddControl(image);
    auto& row = container.AddLayout<ZyLayoutClient>(ZyAxis::X);
    const auto addText = [&](const char* name, const ZyString& text, bool stretches) {
        auto& label = container.AddChild<ZyStatic>(name, ZyContentData(text, ZyContentData::wrapped), stretches);
        label.GetPlacement().border = {0, 10};
        row.AddControl(label);
        return &label;
    };
    m_statistics = addText("Statistics", FormatStatistics(0, 0), true);
    m_statistics->SetMinimalClientSize({250, 0});
    m_customStatistics = addText("CustomStatistics", {}, false);
    m_customStatistics->Show(false);
}

void ZyProgressWindow::AddLevels(const ZyProgressSetup& setup)
{
    auto& column = AddLayout<ZyLayoutClient>(ZyAxis::Y);
    for (int level = 0; level < ZyProgress::mostLevels; ++level)
    {
        auto& status = AddChild<ZyStatic>("info", level == 0 ? setup.info : ZyString(), true);
        status.GetPlacement().border = {0, 10};
        status.SetMinimalClientSize({0, 40});
        column.AddControl(status);
        auto& bar = AddChild<ZyProgressBar>("progress");
        bar.SetRange(setup.minimum, setup.maximum);
        bar.GetPlacement().border = {0, 3};
        column.AddControl(bar);
        m_levels.push_back({&status, &bar});
    }
}

void ZyProgressWindow::SetLevelCount(int count)
{
    m_levelCount = std::clamp(count, 1, ZyProgress::mostLevels);
    for (int index = 0; const Level& level : m_levels)
    {
        const bool isShown = index++ < m_levelCount;
        level.status->Show(isShown);
        level.bar->Show(isShown);
    }
    InvalidateMinimalSize();
}

void ZyProgressWindow::ConfirmCancel()
{
    const ZyString question = ZyTranslate("Are you sure you want to cancel the operation?");
    if (ZyMessageDialogWindow::ShowQuestion(question, this))
        m_progress.Cancel();
}

/// It closes when the work has ended.
bool ZyProgressWindow::ConfirmLoss()
{
    if (ZyFindControl(*this, "cancel").IsVisible())
        ConfirmCancel();
    return false;
}

void ZyProgressWindow::StartClock()
{
    m_start = m_lastPause = ZyClock::Now();
    ShowProgress();
    StartTimer(updateInterval);
}

void ZyProgressWindow::ShowProgress()
{
    const ZyProgress::Report report = m_progress.TakeReport(m_levelCount);
    for (std::size_t index = 0; index < m_levels.size(); ++index)
    {
        m_levels[index].bar->SetValue(report.values[index]);
        if (report.newStatus[index])
            m_levels[index].status->SetContent(*report.newStatus[index]);
    }
    if (report.customStatistics != m_customStatistics->GetContent().GetText())
    {
        m_customStatistics->SetContentText(report.customStatistics);
        m_customStatistics->Show(!report.customStatistics.IsEmpty());
        m_customStatistics->InvalidateMinimalSize();
    }
    if (report.hasRestarted)
        m_start = ZyClock::Now();
    ShowStatistics();
}

void ZyProgressWindow::ShowStatistics()
{
    const auto elapsed = std::chrono::floor<std::chrono::seconds>(ZyClock::Now() - m_start);
    m_statistics->SetContentText(FormatStatistics(elapsed.count(), m_levels.front().bar->GetProgress()));
}

// Work on a worker.

bool ZyProgressWindow::Run(ZyControl* owner, const std::function<void(ZyProgress&)>& work)
{
    bool isComplete = false;
    std::optional<ZyString> failure;
    ZyWorker worker;
    worker.Start(
        [&](std::stop_token stop) {
            const std::stop_callback cancel(stop, [this] { m_progress.Cancel(); });
            work(m_progress);
        },
        *this,
        [&](const std::optional<ZyString>& thrown) {
            isComplete = !thrown;
            failure = IsCancelled() ? std::nullopt : thrown;
            Close(ZyModalValue::Ok);
        });
    StartClock();
    ShowModal(owner);
    StopTimer();
    if (failure)
        throw ZyException(*failure);
    return isComplete;
}

// Work on the GUI thread.

void ZyProgressWindow::ShowAndPaint(ZyControl* owner)
{
    StartClock();
    ShowModeless(owner);
    LetWindowsGoOn();
}

void ZyProgressWindow::SetValue(double value, int level)
{
    m_progress.SetValue(value, level);
    LetWindowsGoOnWhenDue();
}

void ZyProgressWindow::AddValue(double step, int level)
{
    m_progress.AddValue(step, level);
    LetWindowsGoOnWhenDue();
}

void ZyProgressWindow::SetStatus(ZyString text, int level)
{
    m_progress.SetStatus(std::move(text), level);
    LetWindowsGoOn();
}

void ZyProgressWindow::LetWindowsGoOnWhenDue()
{
    if (ZyClock::Now() - m_lastPause >= updateInterval)
        LetWindowsGoOn();
}

void ZyProgressWindow::LetWindowsGoOn()
{
    ShowProgress();
    PaintNow();
    if (!ProcessPendingMessages())
        m_progress.Cancel();
    m_lastPause = ZyClock::Now();
}
