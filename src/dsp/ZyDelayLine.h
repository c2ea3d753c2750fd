#pragma once

#include <span>
#include <vector>

/// Delays one channel by a fixed number of samples.
class ZyDelayLine
{
public:
    explicit ZyDelayLine(int delay = 0) : m_samples(static_cast<std::size_t>(delay)) {}

    int GetDelay() const { return static_cast<int>(m_samples.size()); }

    /// Replaces the samples by those that are late enough.
    void Process(std::span<float> samples);

    void Clear();

    /// Continues the audio of another line: the newest samples that fit, oldest first, then silence.
    void TakeOver(const ZyDelayLine& other);

private:
    std::vector<float> m_samples;
    std::size_t m_oldest = 0;
};
