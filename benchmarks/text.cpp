// ZyString beside std::u16string: the same work must take at most 1.2 times as long.

#include "core/text/ZyString.h"

#include <benchmark/benchmark.h>

#include <unordered_map>

namespace
{
// Both kinds of text are made from the same std::u16string, so they hold the same characters. The
// factor varies the digits and the length: the numbers run from 0 to 7,911,081.
template <typename Text>
std::vector<Text> GetNames()
{
    std::vector<Text> names;
    for (int number = 0; number < 1000; ++number)
        names.emplace_back(std::u16string(ZyString("Parameter name ") + ZyString::FromInteger(number * 7919)));
    return names;
}

template <typename Text>
void Concatenate(benchmark::State& state)
{
    const auto names = GetNames<Text>();
    for (auto _ : state)
    {
        // Starts empty in each round, so the cost of growing is measured too, as is the temporary
        // text of each sum.
        Text all;
        for (const Text& name : names)
            all += name + name;
        benchmark::DoNotOptimize(all);
    }
}

template <typename Text>
void Hash(benchmark::State& state)
{
    const auto names = GetNames<Text>();
    for (auto _ : state)
        for (const Text& name : names)
            benchmark::DoNotOptimize(std::hash<Text>()(name));
}

template <typename Text>
void LookUp(benchmark::State& state)
{
    const auto names = GetNames<Text>();
    std::unordered_map<Text, int> numbers;
    // The names differ, so the map gets 1000 entries, numbered from 0.
    for (const Text& name : names)
        numbers.emplace(name, static_cast<int>(numbers.size()));
    // Each name is in the map, so a search both hashes it and compares it with an equal key.
    for (auto _ : state)
        for (const Text& name : names)
            benchmark::DoNotOptimize(numbers.find(name));
}
} // namespace

BENCHMARK(Concatenate<std::u16string>);
BENCHMARK(Concatenate<ZyString>);
BENCHMARK(Hash<std::u16string>);
BENCHMARK(Hash<ZyString>);
BENCHMARK(LookUp<std::u16string>);
BENCHMARK(LookUp<ZyString>);
