#include "core/ZyException.h"
#include "core/ZyRandom.h"
#include "io/ZyXMLItemTreeIterator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

TEST(XMLItemTreeIterator, VisitsAllAndGoesOnBehindRemovedItems)
{
    const std::pair<std::set<std::string>, const char*> cases[] = {
        {{}, "A A1 A2 A21 B "},       {{"A"}, "A B "},      {{"A1"}, "A A1 A2 A21 B "},
        {{"A1", "A2"}, "A A1 A2 B "}, {{"A", "B"}, "A B "}, {{"A21"}, "A A1 A2 A21 B "},
    };
    for (const auto& [removed, expected] : cases)
    {
        ZyXMLItem root("root");
        ZyXMLItem& a = root.AddSubItem("A");
        a.AddSubItem("A1");
        a.AddSubItem("A2").AddSubItem("A21");
        root.AddSubItem("B");

        std::string visited;
        ZyXMLItemTreeIterator items(root);
        EXPECT_THROW(items.RemoveCurrent(), ZyException);
        while (const ZyXMLItem* item = items.Next())
        {
            const std::string name = item->GetName().ToUTF8();
            visited += name + " ";
            if (!removed.contains(name))
                continue;
            items.RemoveCurrent();
            EXPECT_THROW(items.RemoveCurrent(), ZyException);
        }
        EXPECT_EQ(visited, expected);
    }
}

TEST(XMLMerge, CrossesWhatBothHaveAndAddsSomeOfTheRest)
{
    ZyRandomSeed::GetGenerator().Seed(1);
    std::map<std::string, int> counts;
    constexpr int rounds = 4000;
    for (int round = 0; round < rounds; ++round)
    {
        ZyXMLItem a("a"), b("b");
        a.AddSubItem("both").SetAttribute("from", "a");
        ZyXMLItem& match = b.AddSubItem("BOTH");
        match.SetAttribute("from", "b");
        b.AddSubItem("other").AddSubItem("inner");
        b.SetAttribute("attribute", "1");
        b.SetText("text");
        a.Merge(b);

        EXPECT_EQ(b.FindSubItem("both"), nullptr);
        EXPECT_NE(b.FindSubItem("other"), nullptr);
        const ZyXMLItem& both = *a.GetSubItems().front();
        counts["replaced"] += both.GetName() == ZyString("BOTH");
        counts["from b"] += both.GetAttribute("from") == ZyString("b");
        counts["text"] += a.GetText() == ZyString("text");
        counts["attribute"] += a.HasAttribute("attribute");
        if (const ZyXMLItem* other = a.FindSubItem("other"))
        {
            ++counts["other"];
            EXPECT_TRUE(other->GetSubItems().empty());
        }
    }
    for (const auto& [what, share] : {std::pair("replaced", 1.0 / 8), std::pair("from b", 1.0 / 2),
                                      std::pair("text", 0.5), std::pair("attribute", 0.5), std::pair("other", 0.5)})
        EXPECT_NEAR(counts[what] / double(rounds), share, 0.05) << what;
}

TEST(XMLMerge, WithoutRecursionSubItemsStayWhole)
{
    for (int round = 0; round < 100; ++round)
    {
        ZyXMLItem own("root"), other("root");
        own.AddSubItem("part").SetAttribute("own", "1");
        other.AddSubItem("part").SetAttribute("other", "1");
        own.Merge(other, false);
        ASSERT_EQ(own.GetRequiredSubItem("part").GetAttributes().size(), 1u);
    }
}
