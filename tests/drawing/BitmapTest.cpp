#include "core/ZyException.h"
#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyBitmap.h"

#include "support/Picture.h"

#include <gmock/gmock.h>

TEST(Bitmap, FailedCreationLeavesItEmpty)
{
    ZyBitmap bitmap(ZySize{4, 3});
    EXPECT_THROW(bitmap.Create({100000, 100000}), ZyException);
    EXPECT_TRUE(bitmap.IsEmpty());
    bitmap.Create({4, 3});
    bitmap.GetRow(2)[3].alpha = 9;
    bitmap.Create({4, 3});
    EXPECT_EQ(bitmap.GetRow(2)[3].alpha, 9);
    bitmap.Create({4, 0});
    EXPECT_TRUE(bitmap.IsEmpty());
    EXPECT_EQ(bitmap.GetClipRect(), (ZyRect{0, 0, -1, -1}));
}

TEST(Bitmap, ClipRectangleStaysInside)
{
    ZyBitmap bitmap(ZySize{100, 50});
    bitmap.SetClipRect({-5, -5, 1000, 1000});
    EXPECT_EQ(bitmap.GetClipRect(), (ZyRect{0, 0, 99, 49}));
}

TEST(Bitmap, FlipKeepsTheMiddleRow)
{
    ZyBitmap bitmap(ZySize{1, 3});
    for (int y = 0; y < 3; ++y)
        bitmap.GetRow(y)->red = static_cast<std::uint8_t>(y);
    bitmap.FlipVertically();
    EXPECT_EQ(bitmap.GetRow(0)->red, 2);
    EXPECT_EQ(bitmap.GetRow(1)->red, 1);
    EXPECT_EQ(bitmap.GetRow(2)->red, 0);
}

TEST(Bitmap, ScalingKeepsTheColourUpToATransparentEdge)
{
    constexpr ZyColor pale{200, 210, 220, 255};
    for (const ZySize size : {ZySize{7, 7}, ZySize{5, 9}, ZySize{2, 2}})
    {
        ZyBitmap bitmap(ZySize{4, 4});
        for (int y = 1; y < 3; ++y)
            std::fill_n(bitmap.GetRow(y) + 1, 2, pale);
        bitmap.Resize(size);
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
            {
                const ZyColor pixel = bitmap.GetRow(y)[x];
                const ZyColor expected{pale.blue, pale.green, pale.red, pixel.alpha};
                EXPECT_EQ(pixel, pixel.alpha > 0 ? expected : ZyColor{}) << x << ", " << y;
            }
    }
}

TEST(AlphaMask, TakesAlphaFromBitmapAndGivesItBack)
{
    ZyBitmap bitmap(ZySize{3, 1});
    bitmap.GetRow(0)[1].alpha = 255;
    bitmap.GetRow(0)[2].alpha = 100;
    const ZyAlphaMask mask = bitmap.ExtractAlphaMask();
    const ZyBitmap colored = mask.ToBitmap({1, 2, 3, 127});
    EXPECT_EQ(colored.GetRow(0)[0], (ZyColor{1, 2, 3, 0}));
    EXPECT_EQ(colored.GetRow(0)[1], (ZyColor{1, 2, 3, 127}));
    EXPECT_EQ(colored.GetRow(0)[2], (ZyColor{1, 2, 3, 50}));
    EXPECT_THAT(mask.CreateRegion(), testing::ElementsAre(0, 1, 1));
    EXPECT_THAT(mask.CreateRegion(101), testing::ElementsAre(0, 1, 0));
}

TEST(AlphaMask, RunsAreWhatIsCovered)
{
    ZyAlphaMask mask(ZySize{3, 2});
    EXPECT_FALSE(mask.GetView().runs);
    mask.GetRow(0)[0] = mask.GetRow(0)[2] = mask.GetRow(1)[1] = mask.GetRow(1)[2] = 5;
    mask.BuildRuns();
    EXPECT_THAT(*mask.GetView().runs,
                testing::ElementsAre(ZyAlphaMaskRun{0, 0, 0}, ZyAlphaMaskRun{0, 2, 2}, ZyAlphaMaskRun{1, 1, 2}));
}
