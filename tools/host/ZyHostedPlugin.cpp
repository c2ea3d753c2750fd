#include "host/ZyHostedPlugin.h"

ZyHostedPlugin::Channels::Channels(int count, int largestBlock)
    : m_largestBlock(static_cast<std::size_t>(largestBlock)),
      m_rest(static_cast<std::size_t>(count) * m_largestBlock),
      m_table(static_cast<std::size_t>(count))
{}

float** ZyHostedPlugin::Channels::Complete(std::span<float* const> given)
{
    for (std::size_t i = 0; i < m_table.size(); ++i)
        m_table[i] = i < given.size() ? given[i] : &m_rest[i * m_largestBlock];
    return m_table.data();
}
