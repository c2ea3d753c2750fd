// With 5,000 presets in one folder, opening the window and adding a preset should each take at most three times as long
// as reading and writing the file alone. Merging 100,000 folders should take no longer than reading their document.

#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"
#include "presets/PresetHome.h"
#include "presets/editor/ZyPresetWindow.h"

#include <benchmark/benchmark.h>

namespace
{
/// Each about as large as one of the analyzer's.
void AddPresets(PresetHome& home, int count)
{
    home.list.Change([&](ZyXMLItem & list) -> auto& {
        for (int number = 0; number < count; ++number)
        {
            ZyXMLItem& preset = list.AddSubItem({}) = home.Make("Lead vocal " + ZyString::FromInteger(number), "1");
            for (int parameter = 1; parameter <= 20; ++parameter)
                preset.SetAttributeDouble("parameter" + ZyString::FromInteger(parameter), 1.0 / (number + parameter));
        }
        return list;
    });
}

void ReadAndWrite(PresetHome& home, const ZyXMLItem&)
{
    ZyXML::WriteFile(ZyXML::ReadFile(home.list.GetPath()), home.list.GetPath());
}

void OpenWindow(PresetHome& home, const ZyXMLItem&)
{
    ZyPresetWindow window(home.manager);
    window.ShowModeless(nullptr);
    window.PaintNow();
    window.Close();
}

void AddPreset(PresetHome& home, const ZyXMLItem& top)
{
    home.manager.FinishStoring(*home.list.AddPreset(top, home.Make("New", "2")));
}

void Measure(benchmark::State& state, void (*act)(PresetHome& home, const ZyXMLItem& top))
{
    ZyGuiThread::Call([&] {
        PresetHome home;
        ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
        ZyStartStyle();
        AddPresets(home, 5'000);
        home.manager.SetCurrent({4'000, 1}); // It is gone: all are searched.
        const ZyListedItem top = home.list.Read();
        for (auto _ : state)
            act(home, *top);
    });
}

/// What one reply of the online exchange may hold.
ZyXMLItem MakeManyFolders()
{
    ZyXMLItem folders("list");
    for (int number = 0; number < 100'000; ++number)
        ZyAddPresetFolder(folders, ZyString::FromInteger(number)).AddSubItem("preset").SetAttribute("name", "A");
    return folders;
}

void ReadManyFolders(benchmark::State& state)
{
    ZyMemoryStream document;
    ZyXML::Write(MakeManyFolders(), document);
    for (auto _ : state)
    {
        document.Seek(0);
        benchmark::DoNotOptimize(ZyXML::Read(document));
    }
}

void MergeManyFolders(benchmark::State& state)
{
    const ZyXMLItem folders = MakeManyFolders();
    for (auto _ : state)
    {
        ZyXMLItem list;
        benchmark::DoNotOptimize(ZyMergePresets(list, folders, 1));
    }
}
} // namespace

BENCHMARK(ReadManyFolders)->Unit(benchmark::kMillisecond);
BENCHMARK(MergeManyFolders)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Measure, ReadAndWrite, ReadAndWrite)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Measure, OpenWindow, OpenWindow)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Measure, AddPreset, AddPreset)->Unit(benchmark::kMillisecond);
