#include "mix/ZyNameInstance.h"

#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"

std::vector<std::byte> ZyNameInstance(std::span<const std::byte> state, const ZyTrackSource& track)
{
    ZyXMLItem settings;
    ZyMemoryStream before = ZyMemoryStream::ReadFrom(state);
    settings.ReadCompressed(before);
    settings.SetAttribute("NameOverride", std::filesystem::path(track.GetName()).stem().string());
    ZyMemoryStream after;
    settings.WriteCompressed(after);
    return after.TakeData();
}
