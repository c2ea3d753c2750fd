// A state is refused whole, or what the instance then stores loads and stores as the same bytes, also when all slots
// have been chosen. Neither a few bytes nor all that they unfold to keep the host waiting or fill its memory.

#include "Effort.h"
#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyZLibStream.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

namespace
{
void Load(std::span<const std::byte> state)
{
    const Effort effort;
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<ZyQuorlithAudioEffectPlugin>(), {.surround = true});
    const std::vector<std::byte> before = plugin.StoreState();
    const bool isLoaded = plugin.LoadState(state);
    const std::vector<std::byte> after = plugin.StoreState();
    Require(isLoaded || after == before);
    Require(plugin.LoadState(after));
    Require(plugin.StoreState() == after);
    for (int slot = 0; slot < ZyTarvelonAudioEffectPlugin::slotCount; ++slot)
        try
        {
            plugin.SetSlot(slot);
        }
        catch (const ZyException&) // A packed one may be damaged.
        {}
    Require(plugin.LoadState(plugin.StoreState()));

    // What was loaded may drive anything.
    std::vector<float> channel(256, 0.5f);
    std::array<float*, 8> buffers;
    buffers.fill(channel.data());
    for (const std::uint8_t status : {0x90, 0xB0, 0xD0, 0xE0, 0x80})
        plugin.ProcessMIDIEvent(0, std::array<std::uint8_t, 3>{status, 60, 100});
    plugin.ProcessAudio(buffers.data(), buffers.data(), 256);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const auto state = std::as_bytes(std::span(data, size));
    Load(state);
    try
    {
        auto compressed = ZyMemoryStream::ReadFrom(state);
        ZyZLibStream unfolded(compressed, ZyZLibStream::Mode::Decompress);
        ZyMemoryStream document;
        unfolded.CopyTo(document);
        Load(document.GetData());
    }
    catch (const ZyException&)
    {}
    return 0;
}
