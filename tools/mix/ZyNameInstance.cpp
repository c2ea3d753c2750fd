#include "mix/ZyNameInstance.h"

#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

std::vector<std::byte> ZyNameInstance(std::span<const std::byte> state, const ZyTrackSource& track)
{
    ZyMemoryStream before = ZyMemoryStream::ReadFrom(state);
    ZyXMLItem settings = ZyXML::ReadCompressed(before);
    settings.SetAttribute("NameOverride", std::filesystem::path(track.GetName()).stem().string());
    ZyMemoryStream after;
    ZyXML::WriteCompressed(settings, after);
    return after.TakeData();
}
