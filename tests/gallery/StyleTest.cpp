// The style together with the controls of all rooms.

#include "gallery/Pages.h"
#include "gui/lists/ZyListBox.h"
#include "gui/style/ZyTexturedStyle.h"
#include "io/ZyStdFileStream.h"
#include "support/TemporaryFolder.h"
#include "support/TestDesktop.h"

namespace
{
int CountPixels(const ZyBitmap& picture, std::uint32_t rgb)
{
    const auto isNear = [wanted = ZyColor::FromRGB(rgb)](ZyColor pixel) {
        return abs(pixel.red - wanted.red) + abs(pixel.green - wanted.green) + abs(pixel.blue - wanted.blue) < 12;
    };
    const ZyColor* pixels = picture.GetRow(0);
    return static_cast<int>(std::count_if(pixels, pixels + picture.GetWidth() * picture.GetHeight(), isNear));
}
} // namespace

GUI_TEST(Style, OfAnotherMakerChangesTheOpenGallery)
{
    const TemporaryFolder folder;
    const std::string path = folder.GetPath() / "Loud.zyrf";
    const std::string command =
        "python3 '" ZY_TEST_DATA "/../gallery/foreign_style.py' '" ZY_TEST_DATA "/varied.ttf' '" + path + "'";
    ASSERT_EQ(std::system(command.c_str()), 0);

    ZyTexturedStyle style;
    TestDesktop ui;
    ui.window.SetStyle(&style);
    ui.window.SetCaption("Gallery");
    GetGalleryPage("Windows").fill(ui.window, [](const ZyString&) {});
    ui.Open();
    EXPECT_EQ(CountPixels(ui.window.CaptureImage(), 0xFFFF00), 0);

    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    style.LoadResources(file);
    const ZyBitmap picture = ui.window.CaptureImage();
    EXPECT_GT(CountPixels(picture, 0xFFFF00), 1000) << "the window";
    EXPECT_GT(CountPixels(picture, 0x0000FF), 1000) << "captions";
    EXPECT_GT(CountPixels(picture, 0xC80000), 1000) << "buttons";
}

GUI_TEST(Style, AtTwiceTheSizeHasRowsTwiceAsHigh)
{
    ZyTexturedStyle style;
    TestDesktop ui;
    ui.window.SetStyle(&style);
    auto& list = ui.Show<ZyListBox>();
    const int usual = list.GetItemHeight();
    style.SetSettings({style.GetSettings().mainColors, {2, 2}});
    EXPECT_EQ(list.GetItemHeight(), 2 * usual);
    list.SetItemHeight(15);
    EXPECT_EQ(list.GetItemHeight(), 30);
}
