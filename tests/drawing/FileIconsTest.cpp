#include "drawing/ZyFileIcons.h"

#include "core/files/ZyFile.h"
#include "io/ZyStdFileStream.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(FileIcons, AFolderLooksLikeTheNearestPictureAboveIt)
{
    const TemporaryFolder temporary;
    const ZyString top = ZyFile::FromNative(temporary.GetPath());
    ZyFile::CreatePath(top + "/broken/below");
    {
        ZyBitmap own;
        own.Create({7, 5}, true);
        ZyStdFileStream picture(top + "/.directoryicon", ZyStdFileStream::Mode::Create);
        own.SavePNG(picture);
        picture.Close();
        ZyStdFileStream broken(top + "/broken/.directoryicon", ZyStdFileStream::Mode::Create);
        broken.WriteString("no picture");
        broken.Close();
    }
    ZyBitmap picture;
    ZyFileIcons::Load(top + "/missing", picture, 16);
    EXPECT_TRUE(picture.IsEmpty());
    ZyFileIcons::Load(top + "/broken/below", picture, 16);
    EXPECT_EQ(picture.GetSize(), (ZySize{7, 5}));
    ZyBitmap ofFile;
    ZyFileIcons::Load(top + "/broken/.directoryicon", ofFile, 16); // A file never looks like its folder.
    EXPECT_NE(ofFile.GetSize(), picture.GetSize());
}
