// Scrolling a step must cost what is in view, however many rows there are: with 1000 at most 1.5 times as much as
// with 20.

#include "ThreadTime.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZyScroller.h"
#include "gui/controls/ZyStatic.h"
#include "gui/style/ZyTexturedStyle.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <benchmark/benchmark.h>

namespace
{
// Each row brings a container, a layout of its own and three controls, so 1000 rows make 4000
// controls to scroll past.
void AddRow(ZyContainer& list, const ZyString& name)
{
    auto& row = list.AddChild<ZyContainer>();
    list.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(row);
    auto& cells = row.AddLayout<ZyLayoutClient>(ZyAxis::X);
    cells.AddControl(row.AddChild<ZyCheckBox>("shown", name));
    cells.AddControl(row.AddChild<ZyStatic>("level", "-12.0 LUFS"));
    cells.AddControl(row.AddChild<ZyButton>("solo", "Solo"));
}

/// Some fifteen rows are in view.
class List
{
public:
    explicit List(int rows) : m_scroller(m_window.AddChild<ZyScroller>())
    {
        for (int row = 0; row < rows; ++row)
            AddRow(m_scroller.GetContainer(), "Track " + ZyString::FromInteger(1000 + row));
        m_window.SetOverlayControl(&m_scroller);
        m_window.SetSavesState(false);
        m_window.SetSize({400, 400});
        m_window.ShowModeless(nullptr);
        // Starts halfway, so that a step in either direction has room and is not cut off at an
        // end.
        GetBar().SetScrollPosition((GetBar().GetMaximum() - GetBar().GetPageSize()) / 2);
        // The result is dropped: this step takes the work that only the first scrolling and
        // painting cause out of the measurement.
        MeasureStep();
    }

    /// Scrolls down and up in turns, and returns the microseconds that this thread worked until it was painted.
    double MeasureStep()
    {
        const double start = GetThreadSeconds();
        // The sign turns at each call, so the list swings between two positions and never drifts
        // to an end, however many steps are measured.
        m_notches = -m_notches;
        GetBar().TurnWheel(m_notches * ZyWheelEvent::notch);
        // What the wheel has left in the message queue is handled before painting, so that its
        // cost counts too.
        ZyGuiThread::ProcessPendingMessages();
        m_window.PaintNow();
        return (GetThreadSeconds() - start) * 1e6;
    }

private:
    ZyScrollBar& GetBar() const { return m_scroller.GetScrollBar(ZyAxis::Y); }

    // Declared before m_scroller, which the constructor takes from this window.
    ZyWindow m_window;
    ZyScroller& m_scroller;
    int m_notches = 1;
};

void ScrollAStep(benchmark::State& state)
{
    ZyGuiThread::Call([&] {
        // Desktop and style come before the lists, whose constructor already shows and paints a
        // window.
        ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
        ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyTexturedStyle>());
        List few(20), many(1000);
        double timeOfFew = 0, timeOfMany = 0;
        for (auto _ : state)
        {
            // Both lists take a step in each round, so that a passing slowdown of the machine hits
            // both and hardly moves the ratio.
            timeOfFew += few.MeasureStep();
            timeOfMany += many.MeasureStep();
        }
        // The sum goes in, and kAvgIterations divides it by the number of rounds.
        state.counters["us with 20 rows"] = {timeOfFew, benchmark::Counter::kAvgIterations};
        state.counters["us with 1000 rows"] = {timeOfMany, benchmark::Counter::kAvgIterations};
        // Both sums cover the same rounds, so they need no division: 300 us over 250 us is 1.2.
        state.counters["ratio"] = timeOfMany / timeOfFew;
    });
}
} // namespace

BENCHMARK(ScrollAStep)->Unit(benchmark::kMicrosecond)->Iterations(1000);
