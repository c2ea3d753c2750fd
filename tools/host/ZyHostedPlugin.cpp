#include "host/ZyHostedPlugin.h"

#include <algorithm>

void ZyHostedPlugin::Complete(std::vector<float*>& table, std::span<float* const> channels, int count,
                              std::vector<float>& rest)
{
    table.assign(std::size_t(count), rest.data());
    std::copy_n(channels.begin(), std::min(channels.size(), table.size()), table.begin());
}
