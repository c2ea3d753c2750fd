// A state is refused whole, or what the instance then stores loads and stores as the same bytes, also when all slots
// have been chosen. A few bytes neither keep the host waiting nor fill its memory.

#include "Effort.h"
#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <algorithm>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const Effort effort;
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<ZyQuorlithAudioEffectPlugin>(), {.surround = true});
    const std::vector<std::byte> before = plugin.StoreState();
    const bool isLoaded = plugin.LoadState(std::as_bytes(std::span(data, size)));
    const std::vector<std::byte> after = plugin.StoreState();
    Require(isLoaded || after == before);
    Require(plugin.LoadState(after));
    Require(plugin.StoreState() == after);
    for (int slot = 0; slot < ZyTarvelonAudioEffectPlugin::slotCount; slot++)
        plugin.SetSlot(slot);
    Require(plugin.LoadState(plugin.StoreState()));

    // What was loaded may drive anything.
    std::vector<float> channel(256, 0.5f);
    std::array<float*, 8> buffers;
    buffers.fill(channel.data());
    for (const std::uint8_t status : {0x90, 0xB0, 0xD0, 0xE0, 0x80})
        plugin.ProcessMIDIEvent(0, std::array<std::uint8_t, 3>{status, 60, 100});
    plugin.ProcessAudio(buffers.data(), buffers.data(), 256);
    return 0;
}
