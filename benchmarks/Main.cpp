// For every benchmark that has no main function of its own.

#include "platform/ZyGuiThread.h"

#include <benchmark/benchmark.h>

int main(int count, char** arguments)
{
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments))
        return 1;
    benchmark::RunSpecifiedBenchmarks();
    ZyGuiThread::Join();
}
