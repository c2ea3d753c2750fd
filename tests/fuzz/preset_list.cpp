// Any bytes serve as a list of presets, and as an archive or what the exchange sends. What is done with them is
// refused, or loses no preset.

#include "Effort.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyZLibStream.h"
#include "presets/PresetHome.h"

namespace
{
// Lets a refusal end only this action. Other exceptions, and a Require that fails by other means,
// are not held back.
void Attempt(const std::function<void()>& action)
try
{
    action();
}
catch (const ZyException&)
{}

void UseAsList(PresetHome& home)
{
    Attempt([&] { home.manager.StepPreset(-1); });
    Attempt([&] { home.manager.RandomizeWithPresets(); });
    const ZyListedItem top = home.list.Open();
    const std::size_t count = ZyCollectPresets(*top).size();
    const ZyListedItem added = home.list.AddPreset(*top, home.Make("Added", "1"));
    Require(ZyCollectPresets(*home.list.Read()).size() == count + 1);
    home.list.DeletePreset(*added);
    Require(ZyCollectPresets(*home.list.Read()).size() == count);
}

void UseAsArchive(PresetHome& home, ZyStream& document)
{
    const Effort effort;
    // A refusal here leaves the whole function, whereas a refused merge below still lets the
    // import go ahead.
    const ZyXMLItem archive = ZyForeignPresets(document).list;
    ZyXMLItem merged;
    Attempt([&] { ZyMergePresets(merged, archive, 1); });
    // One preset of its own and an empty folder: an archive of three presets must give four after
    // the import.
    home.Write(R"(<preset name="Own"/><Directory Name="Guest"/>)");
    home.list.ImportFolder(home.list.Read()->GetRequiredSubItem("Directory"), archive);
    Require(ZyCollectPresets(*home.list.Read()).size() == ZyCollectPresets(archive).size() + 1);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    PresetHome home;
    const std::string bytes(data, data + size);
    // The temporary stream closes with this statement, so the file is complete before the list is
    // opened.
    std::ofstream(home.GetFile()) << bytes;
    Attempt([&] { UseAsList(home); });
    // If the list file is gone, its exact bytes must be found under the other name.
    Require(exists(home.GetFile()) || ReadFile(home.GetFile().string() + ".damaged") == bytes);
    auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(bytes)));
    Attempt([&] { UseAsArchive(home, stream); });
    // The first attempt has moved the position; decompressing has to start at the beginning.
    stream.Seek(0);
    Attempt([&] {
        ZyZLibStream inflated(stream, ZyZLibStream::Mode::Decompress);
        UseAsArchive(home, inflated);
    });
    return 0;
}
