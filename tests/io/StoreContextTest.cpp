#include "io/ZyStoreContext.h"

#include "io/ZyXMLItem.h"

#include <gtest/gtest.h>

namespace
{
struct Settings
{
    int always = 1;
    int rarely = 256;
    bool flag = false;
    ZyString name = "None";

    void Store(const ZyStoreContext& context)
    {
        always = context.Exchange("Always", always);
        rarely = context.Exchange("Rarely", rarely, 256);
        const ZyStoreContext below = context.GetSubContext("Below");
        flag = below.Exchange("Flag", flag, false);
        name = below.Exchange("Name", name);
    }
    friend bool operator==(const Settings&, const Settings&) = default;
};
} // namespace

TEST(StoreContext, OneOperationStoresAndLoads)
{
    ZyXMLItem item;
    Settings defaults;
    defaults.Store(ZyStoreContext::ForStoring(item));
    EXPECT_TRUE(item.HasAttribute("Always"));
    EXPECT_FALSE(item.HasAttribute("Rarely"));

    Settings changed{2, 32, true, "Some"};
    const Settings before = changed;
    changed.Store(ZyStoreContext::ForStoring(item));
    EXPECT_EQ(changed, before);
    Settings loaded;
    loaded.Store(ZyStoreContext::ForLoading(item));
    EXPECT_EQ(loaded, changed);

    defaults.Store(ZyStoreContext::ForStoring(item));
    EXPECT_FALSE(item.HasAttribute("Rarely")) << "storing a default removes the old value";
    loaded.Store(ZyStoreContext::ForLoading(ZyXMLItem()));
    EXPECT_EQ(loaded, (Settings{2, 256, false, "Some"}));
}
