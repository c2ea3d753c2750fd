#include "core/ZyException.h"
#include "io/network/ZyWebAddress.h"

#include <gtest/gtest.h>

TEST(WebAddress, IsSplit)
{
    const std::pair<const char*, ZyWebAddress> cases[]{
        {"http://www/page.php", {"www", "/page.php", 80}},
        {"HTTP://www:8080/a:1/b", {"www", "/a:1/b", 8080}},
        {"www:8080", {"www", "/", 8080}},
        {"www:0/x", {"www", "/x", 80}},
        {"www:-3", {"www", "/", 80}},
        {"www", {"www", "/", 80}},
        {"www/page?next=https://other/", {"www", "/page?next=https://other/", 80}},
    };
    for (const auto& [url, address] : cases)
        EXPECT_EQ(ZySplitURL(url), address) << url;
    for (const char* url : {"https://www/", "ftp://www/", "http://www:65616/"})
        EXPECT_THROW(ZySplitURL(url), ZyException) << url;
}

TEST(WebAddress, FollowsLinks)
{
    const ZyWebAddress page{"www", "/dir/page.php?a=../b/", 8080};
    const std::pair<const char*, ZyWebAddress> cases[]{
        {"next.php", {"www", "/dir/next.php", 8080}},
        {"/other.php#end", {"www", "/other.php", 8080}},
        {"../../../x/./y/?q=../z", {"www", "/x/y/?q=../z", 8080}},
        {"?b", {"www", "/dir/page.php?b", 8080}},
        {"/login?next=http://x/", {"www", "/login?next=http://x/", 8080}},
        {"//other/x", {"other", "/x", 80}},
        {"http://other:81/x", {"other", "/x", 81}},
    };
    for (const auto& [link, address] : cases)
        EXPECT_EQ(page.Follow(link), address) << link;
    EXPECT_EQ((ZyWebAddress{"www", "/page", 80}).Follow("next").path, ZyString("/next"));
    EXPECT_THROW(page.Follow("https://www/"), ZyException);
}

TEST(WebAddress, EscapesWhatRequestsCannotHold)
{
    EXPECT_EQ(ZyEncodeFormValue("a b.c-é&"), ZyString("a%20b%2Ec%2D%C3%A9%26"));
    EXPECT_EQ(ZyEscapeURLPath("/my page.php?a=%41&é\r\n"), ZyString("/my%20page.php?a=%41&%C3%A9%0D%0A"));
}
