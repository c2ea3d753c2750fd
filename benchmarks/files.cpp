// The file dialog should show a folder of 20,000 files within three times what "ls -l" takes for it.

#include "core/files/ZyFile.h"
#include "dialogs/ZyFileDialog.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <fstream>
#include <random>
#include <sys/resource.h>

namespace
{
const std::filesystem::path folder =
    std::filesystem::temp_directory_path() / ("zyfiles" + std::to_string(std::random_device()()));

void FillFolder()
{
    std::filesystem::create_directory(folder);
    for (int number = 0; number < 20'000; ++number)
        std::ofstream(folder / ((number % 4 ? "Drum loop " : "Fl\u00FCgel ") + std::to_string(number) + ".wav"));
}

/// Processor time of this process and of the programs that it has run.
double GetSeconds()
{
    double seconds = 0;
    for (const auto who : {RUSAGE_SELF, RUSAGE_CHILDREN})
    {
        rusage usage{};
        getrusage(who, &usage);
        for (const timeval& time : {usage.ru_utime, usage.ru_stime})
            seconds += static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
    }
    return seconds;
}

double Time(const std::function<void()>& work)
{
    const double start = GetSeconds();
    work();
    return GetSeconds() - start;
}

/// From nothing to the painted dialog, and until it is gone again.
void ShowDialog()
{
    ZyFileDialog dialog({.name = "Files", .title = "Files", .filters = {{"Files", {"flac", "wav"}}}});
    dialog.GoToFolder(ZyFile::FromNative(folder));
    dialog.ShowModeless(nullptr);
    dialog.ProcessPendingMessages();
    dialog.PaintNow();
}

void ShowFolder(benchmark::State& state)
{
    const std::string command = "ls -l '" + folder.string() + "' > /dev/null";
    double own = 0, listing = 0;
    for (auto _ : state)
    {
        const double seconds = Time([] { ZyGuiThread::Call(ShowDialog); });
        state.SetIterationTime(seconds);
        own += seconds;
        listing += Time([&] { benchmark::DoNotOptimize(std::system(command.c_str())); });
    }
    state.counters["times_ls"] = own / listing;
}
} // namespace

BENCHMARK(ShowFolder)->UseManualTime()->Unit(benchmark::kMillisecond);

int main(int count, char** arguments)
{
    benchmark::Initialize(&count, arguments);
    FillFolder();
    ZyGuiThread::Call([] { ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>()); });
    benchmark::RunSpecifiedBenchmarks();
    ZyGuiThread::Join();
    std::filesystem::remove_all(folder);
}
