#include "core/ZyException.h"
#include "io/ZyXMLItemTreeIterator.h"

#include <gtest/gtest.h>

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
