#include "io/ZyXMLItem.h"
#include "support/Failure.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

namespace
{
std::string GetNames(const auto& items)
{
    std::string names;
    for (auto&& item : items)
        names += (names.empty() ? "" : " ") + item.name.ToUTF8();
    return names;
}
} // namespace

TEST(XMLItem, AttributesAreSortedAndMatchedWithoutCase)
{
    ZyXMLItem item("settings");
    for (const char* name : {"c", "A", "Volume", "b"})
        item.SetAttribute(name, "1");
    item.SetAttribute("VOLUME", "2");
    EXPECT_EQ(GetNames(item.GetAttributes()), "A b c Volume");
    EXPECT_EQ(item.GetAttribute("volume", "x"), ZyString("2"));
    EXPECT_EQ(item.GetAttribute("missing", "x"), ZyString("x"));
    item.RemoveAttribute("B");
    item.RemoveAttribute("missing");
    EXPECT_EQ(GetNames(item.GetAttributes()), "A c Volume");
}

TEST(XMLItem, NumbersAreStoredWithoutRegardToTheLocale)
{
    ZyXMLItem item;
    for (const auto& [value, text] : {std::pair(0.5, "0.5"), std::pair(1.0 / 3, "0.333333333333"),
                                      std::pair(1e-9, "1e-09"), std::pair(-1e15, "-1e+15"), std::pair(0.0, "0")})
    {
        item.SetAttributeDouble("value", value);
        EXPECT_EQ(item.GetAttribute("value"), ZyString(text));
    }
    item.SetAttributeInt("value", std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(item.GetAttribute("value"), ZyString("-9223372036854775808"));
}

/// Whether what a pointer, or an iterator over items, leads to can't be changed.
template <typename Pointer>
constexpr bool leadsToConst = std::is_const_v<std::remove_reference_t<decltype(*std::declval<Pointer>())>>;

template <typename Item, typename Name = const ZyString&>
constexpr bool handsOutConst[] = {
    leadsToConst<decltype(std::declval<Item&>().GetParent())>,
    leadsToConst<decltype(std::declval<Item&>().GetSubItems()[0])>,
    leadsToConst<decltype(std::declval<Item&>().GetSubItems(std::declval<Name>()).begin())>,
    leadsToConst<decltype(std::declval<Item&>().FindSubItem(std::declval<Name>()))>,
    leadsToConst<decltype(std::declval<Item&>().FindSubItemWithAttribute(std::declval<Name>(), std::declval<Name>(),
                                                                         std::declval<Name>()))>,
    leadsToConst<decltype(&std::declval<Item&>().GetRequiredSubItem(std::declval<Name>()))>,
};
static_assert(std::ranges::all_of(handsOutConst<const ZyXMLItem>, std::identity()));
static_assert(std::ranges::none_of(handsOutConst<ZyXMLItem>, std::identity()));

TEST(XMLItem, FindsSubItemsByNameAndAttribute)
{
    ZyXMLItem root("root");
    ZyXMLItem& first = root.AddSubItem("b");
    ZyXMLItem& second = root.AddSubItem("B");
    root.AddSubItem("c");
    second.SetAttribute("label", "Init");

    EXPECT_EQ(root.FindSubItem("B"), &first);
    EXPECT_EQ(&root.GetOrAddSubItem("B"), &first);
    EXPECT_EQ(root.FindSubItemWithAttribute("b", "LABEL", "INIT"), &second);
    EXPECT_EQ(root.FindSubItemWithAttribute("c", "label", "Init"), nullptr);
    EXPECT_EQ(root.GetOrAddSubItem("new").GetParent(), &root);

    std::vector<ZyXMLItem*> found;
    for (ZyXMLItem& item : root.GetSubItems("b"))
        found.push_back(&item);
    EXPECT_THAT(found, testing::ElementsAre(&first, &second));

    root.RemoveSubItem(first);
    EXPECT_EQ(root.FindSubItem("b"), &second);
    root.RemoveSubItems(second.GetName());
    EXPECT_EQ(root.GetSubItems().size(), 2u);
}

TEST(XMLItem, WhatIsRequiredAndMissingIsNamed)
{
    const ZyXMLItem item("item");
    EXPECT_EQ(GetFailure([&] { item.GetRequiredAttribute("id"); }), "Could not find required attribute (id).");
    EXPECT_EQ(GetFailure([&] { item.GetRequiredSubItem("x"); }), "Could not find required subitem (x).");
}

TEST(XMLItem, CopiesAndMovesWholeTrees)
{
    ZyXMLItem root("root");
    ZyXMLItem& branch = root.AddSubItem("branch");
    branch.SetText("text");
    branch.AddSubItem("leaf").SetAttribute("a", "1");

    ZyXMLItem copy;
    copy.CopyFrom(root);
    branch.GetRequiredSubItem("leaf").SetAttribute("a", "2");
    const ZyXMLItem& leaf = copy.GetRequiredSubItem("branch").GetRequiredSubItem("leaf");
    EXPECT_EQ(leaf.GetAttribute("a"), ZyString("1"));

    root = std::move(branch); // An item may be replaced by one of its own.
    EXPECT_EQ(root.GetName(), ZyString("branch"));
    EXPECT_EQ(root.GetText(), ZyString("text"));
    EXPECT_EQ(root.GetRequiredSubItem("leaf").GetParent(), &root);
    copy.CopyFrom(leaf);
    EXPECT_EQ(copy.GetName(), ZyString("leaf"));
}
