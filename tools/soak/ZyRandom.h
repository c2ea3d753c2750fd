#pragma once

#include <iterator>
#include <random>

/// Choices that a seed repeats.
class ZyRandom
{
public:
    explicit ZyRandom(unsigned seed) : m_engine(seed) {}

    int Below(int count) { return static_cast<int>(m_engine() % static_cast<unsigned>(count)); }
    int Between(int lowest, int highest) { return lowest + Below(highest - lowest + 1); }
    bool OneIn(int count) { return Below(count) == 0; }
    auto& Pick(auto& items) { return items[m_engine() % std::size(items)]; }

private:
    std::mt19937 m_engine;
};
