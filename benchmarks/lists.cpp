// Lists and trees: scrolling, a click and a paint with 100,000 items should cost at most twice what they cost with 100.

#include "core/text/ZyFormatter.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyTreeControl.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <benchmark/benchmark.h>

namespace
{
ZyString MakeName(int number) { return ZyFormat("Preset {0}", 100'000 + number); }

ZyListBox& AddList(ZyWindow& window, int count)
{
    auto& list = window.AddChild<ZyListBox>();
    for (int number = 0; number < count; ++number)
        list.AddItem(MakeName(number));
    return list;
}

ZyItemView& List(ZyWindow& window, int count) { return AddList(window, count); }

ZyItemView& MultiSelectionOfOwnHeights(ZyWindow& window, int count)
{
    ZyListBox& list = AddList(window, count);
    list.SetMultiSelect(true);
    list.SetItemHeight(0);
    return list;
}

ZyItemView& Tree(ZyWindow& window, int count)
{
    auto& tree = window.AddChild<ZyTreeControl>();
    ZyTreeControlItem& root = tree.ResetRoot("Presets");
    for (int number = 0; number < count; ++number)
        (number % 10 == 0 ? root : *root.GetChildren().back()).AddChild(MakeName(number));
    return tree;
}

using Maker = ZyItemView& (*)(ZyWindow& window, int count);
/// Is told whether the round is an odd one, so that it can undo what it did in the round before.
using Action = void (*)(ZyMemoryDesktop& desktop, ZyItemView& view, bool isOdd);

void Scroll(ZyMemoryDesktop& desktop, ZyItemView&, bool isOdd) { desktop.TurnWheel(isOdd ? 120 : -120); }

void Click(ZyMemoryDesktop& desktop, ZyItemView& view, bool isOdd)
{
    const ZyPoint point = view.ToScreen({150, isOdd ? 100 : 200});
    desktop.MoveMouse(point.x, point.y);
    desktop.PressButton(ZyNativeEvent::LeftButton);
    desktop.ReleaseButton(ZyNativeEvent::LeftButton);
}

void Paint(ZyMemoryDesktop&, ZyItemView& view, bool) { view.Invalidate(); }

/// Each round includes the events that the action posts, and the painting that it causes. The view stands near the end.
void Measure(benchmark::State& state, Maker make, Action act)
{
    ZyGuiThread::Call([&] {
        auto owned = std::make_unique<ZyMemoryDesktop>();
        ZyMemoryDesktop& desktop = *owned;
        ZyWindowSystem::Get().SetDesktop(std::move(owned));
        ZyWindow window;
        const int count = static_cast<int>(state.range());
        ZyItemView& view = make(window, count);
        view.SetMinimalClientSize({300, 400});
        window.SetOverlayControl(&view);
        window.SetSavesState(false);
        window.ShowModeless(nullptr);
        view.GetScrollBar().SetScrollPosition(count - 50, ZyNotify::Yes);
        Click(desktop, view, true);

        bool isOdd = false;
        for (auto _ : state)
        {
            act(desktop, view, std::exchange(isOdd, !isOdd));
            window.ProcessPendingMessages();
            window.PaintNow();
        }
    });
}

void BothSizes(benchmark::internal::Benchmark* benchmark)
{
    benchmark->Arg(100)->Arg(100'000)->Unit(benchmark::kMicrosecond)->MeasureProcessCPUTime();
}
} // namespace

BENCHMARK_CAPTURE(Measure, ScrollList, List, Scroll)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, ClickList, List, Click)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, PaintList, List, Paint)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, ScrollOwnHeights, MultiSelectionOfOwnHeights, Scroll)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, ClickOwnHeights, MultiSelectionOfOwnHeights, Click)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, PaintOwnHeights, MultiSelectionOfOwnHeights, Paint)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, ScrollTree, Tree, Scroll)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, ClickTree, Tree, Click)->Apply(BothSizes);
BENCHMARK_CAPTURE(Measure, PaintTree, Tree, Paint)->Apply(BothSizes);
