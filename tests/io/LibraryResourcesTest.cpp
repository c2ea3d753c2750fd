#include "core/files/ZyFile.h"
#include "io/ZyLibraryResources.h"
#include "io/ZyStdFileStream.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(LibraryResources, HoldThePicturesThatAreBuiltIn)
{
    const ZyResourcePack& resources = ZyGetLibraryResources();
    const std::pair<const char*, int> pictures[] = {
        {"LOGO", 4140}, {"MultiBandSolo1", 528}, {"Eqallpass", 1682}, {"Eqeqpoint", 1462}, {"Eqeqpoint10", 1462}};
    for (const auto& [name, size] : pictures)
        EXPECT_EQ(resources.OpenResource(name).GetSize(), size) << name;
    EXPECT_EQ(resources.GetIndex().GetRequiredSubItem("resources").GetSubItems().size(), 28u);
}

TEST(LibraryResources, GiveWayToThoseOfThePackFileBesideTheLibrary)
{
    const TemporaryFolder folder;
    const ZyString library = ZyFile::FromNative(folder.GetPath() / "Tool.so");
    ZyResourcePack pack;
    const std::string own = "own";
    pack.Add("logo", std::as_bytes(std::span(own))).SetAttribute("hotx", "3");
    pack.Add("zystyle", std::as_bytes(std::span(own)));
    ZyStdFileStream file(ZyFile::ReplaceExtension(library, "zyrf"), ZyStdFileStream::Mode::Create);
    pack.Write(file);
    file.Close();

    const ZyResourcePack resources = ZyLoadLibraryResources(library);
    EXPECT_EQ(resources.OpenResource("logo").ReadAllText(), ZyString("own"));
    EXPECT_EQ(resources.OpenResource("zystyle").ReadAllText(), ZyString("own"));
    EXPECT_EQ(resources.OpenResource("Eqpeak").GetSize(), 1682);

    std::ofstream(folder.GetPath() / "Tool.zyrf") << "damaged";
    EXPECT_EQ(ZyLoadLibraryResources(library).OpenResource("logo").GetSize(), 4140);
}
