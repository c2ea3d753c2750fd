/*
 * Builds an instance from one bundle through each plugin format's own entry.
 */
#include "host/ZyHostedPlugin.h"

#include <gtest/gtest.h>

TEST(Loading, BothFormatsMakeAnInstance)
{
    const ZyPluginLibrary library(ZY_BUNDLE);
    EXPECT_EQ(MakeVst2Plugin(library)->GetMaker(), "Tarvelon");
    EXPECT_EQ(MakeVst3Plugin(library)->GetName(), "ZyQuorlith");
}
