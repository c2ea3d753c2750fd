#include "io/desktop/ZyLoadDocumentation.h"
#include "support/TemporarySettings.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(LoadDocumentation, FilesOfAnyLineEndsWinOverEmbeddedTexts)
{
    const TemporarySettings folder;
    const auto texts = folder.GetPath() / "Tarvelon/Data/Doc";
    std::filesystem::create_directories(texts / "folder.txt");
    std::ofstream(texts / "Filter.txt") << "Größe\r\nx";
    EXPECT_EQ(ZyLoadDocumentation("Filter"), ZyString("Größe\nx"));
    EXPECT_EQ(ZyLoadDocumentation("missing"), ZyString());
    EXPECT_EQ(ZyLoadDocumentation("folder"), ZyString());

    EXPECT_TRUE(ZyLoadDocumentation("FPresets").Find(u"<name>Presets button</name>"));
    std::ofstream(texts / "FPresets.txt") << "mine";
    EXPECT_EQ(ZyLoadDocumentation("FPresets"), ZyString("mine"));
    std::filesystem::create_directories(texts / "../DocEffects");
    std::ofstream(texts / "../DocEffects/FPresets.txt") << "for effects";
    EXPECT_EQ(ZyLoadDocumentation("FPresets"), ZyString("for effects"));
}

TEST(LoadDocumentation, PluginSaysInItsOwnWordsWhatDiffersInIt)
{
    const TemporarySettings folder;
    const ZyString forAll = ZyLoadDocumentation("FChannelMode");
    EXPECT_TRUE(forAll.Find(u"processes"));
    EXPECT_FALSE(forAll.Find(u"measure"));
    EXPECT_EQ(ZyLoadDocumentation("FChannelMode", "Another effect"), forAll);
    EXPECT_TRUE(ZyLoadDocumentation("FChannelMode", "ZyQuorlith").Find(u"measures"));
}

TEST(LoadDocumentation, WhatTheUserHasInstalledForAllWinsOverWhatIsEmbeddedForOne)
{
    const TemporarySettings folder;
    const auto texts = folder.GetPath() / "Tarvelon/Data/Doc";
    std::filesystem::create_directories(texts);
    std::ofstream(texts / "FChannelMode.txt") << "mine, for all";
    EXPECT_EQ(ZyLoadDocumentation("FChannelMode", "ZyQuorlith"), ZyString("mine, for all"));
    std::ofstream(texts / "ZyQuorlith-FChannelMode.txt") << "mine, for this one";
    EXPECT_EQ(ZyLoadDocumentation("FChannelMode", "ZyQuorlith"), ZyString("mine, for this one"));
    EXPECT_EQ(ZyLoadDocumentation("FChannelMode", "Another effect"), ZyString("mine, for all"));
}
