// Windows: laying out a thousand controls, and repainting one of them that changes.

#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace
{
/// Costs about what a meter or a small curve does.
class Curve final : public ZyControl
{
public:
    using ZyControl::PaintBackground;

    Curve() { SetControlType(ZyControlType::Edit); }

    void Paint(ZyDrawer& drawer) override
    {
        const ZyRect area = GetClientRect();
        ZyPoint from{area.x1, area.y2};
        for (int x = area.x1; x <= area.x2; x += 4)
        {
            const ZyPoint to{x, area.y1 + (x * 7) % area.GetHeight()};
            drawer.MoveTo(from);
            drawer.LineTo(to, ZyColor::FromRGB(0x20BCB2), ZyColorOp::Alphablend);
            from = to;
        }
    }
};

/// Twenty-five panels with forty controls each, all in view.
struct FullWindow
{
    FullWindow()
    {
        ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
        window.SetSavesState(false);
        window.SetSize({1600, 900});
        auto& panels = window.AddLayout<ZyLayoutGrid>(5);
        panels.SetVerticalFill(true);
        for (int i = 0; i < 25; ++i)
        {
            ZyControl& panel = window.AddChild<ZyControl>();
            panel.SetControlType(ZyControlType::Panel);
            panels.AddControl(panel);
            auto& cells = panel.AddLayout<ZyLayoutGrid>(8);
            cells.SetVerticalFill(true);
            for (int j = 0; j < 40; ++j)
                cells.AddControl(*(curve = &panel.AddChild<Curve>()));
        }
        window.ShowModeless(nullptr);
        window.PaintNow();
    }

    ZyWindow window;
    Curve* curve = nullptr;
};

void LayOutAThousandControls(benchmark::State& state)
{
    ZyGuiThread::Call([&] {
        FullWindow full;
        int width = 1600;
        for (auto _ : state)
        {
            full.window.MeasureAgain();
            full.window.SetRect(ZyRect::FromSize(0, 0, width ^= 1, 900));
            full.window.UpdateWindowLayout();
        }
        state.counters["controls"] = 25 * 41;
    });
}

/// The least time, in seconds, that any thousand calls have taken.
void KeepBest(double& best, const auto& job)
{
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 1000; ++i)
        job();
    best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}

/// Against what no window could save: the control's own painting, and the copies from what lies below it to the screen.
/// The two differ by less than the machine's speed does from second to second, so they take turns.
void RepaintOneControl(benchmark::State& state)
{
    ZyGuiThread::Call([&] {
        FullWindow full;
        Curve& curve = *full.curve;
        const ZyRect area = curve.GetBounds(), place = ZyMove(area, curve.GetWindowPosition());
        ZyBitmap panel, buffer, picture, screen;
        for (ZyBitmap* bitmap : {&panel, &picture, &screen})
            bitmap->Create(full.window.GetSize(), true);
        buffer.Create(curve.GetSize(), true);
        const auto paintAndCopy = [&] {
            ZyControlDrawStyle style(curve); // Its state may be another each time.
            ZyDrawer drawer(buffer, style);
            drawer.BitBlt(area, panel, {place.x1, place.y1}, 255, ZyColorOp::Copy);
            curve.PaintBackground(drawer);
            curve.Paint(drawer);
            ZyDrawerToZyBitmap(picture).BitBlt(place, buffer, {0, 0}, 255, ZyColorOp::Copy);
            ZyDrawerToZyBitmap(screen).BitBlt(place, picture, {place.x1, place.y1}, 255, ZyColorOp::Copy);
        };
        double inWindow = 1, alone = 1;
        for (auto _ : state)
        {
            KeepBest(inWindow, [&] { curve.Redraw(); });
            KeepBest(alone, paintAndCopy);
        }
        state.counters["ratio"] = inWindow / alone;
    });
}
} // namespace

BENCHMARK(LayOutAThousandControls)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(RepaintOneControl)->Unit(benchmark::kMicrosecond)->UseRealTime();
