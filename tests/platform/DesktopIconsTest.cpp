#include "platform/ZyDesktopIcons.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

namespace
{

/// A user whose theme builds on another.
class DesktopIcons : public testing::Test
{
protected:
    DesktopIcons()
    {
        Write("mime/globs2", "# weight:type:pattern\n50:application/gzip:*.gz\n60:application/x-tar:*.tar.gz\n"
                             "50:audio/flac:*.flac:cs\n");
        Write("mime/generic-icons", "application/gzip:package-x-generic\n");
        Write("config/gtk-3.0/settings.ini", "[Settings]\ngtk-icon-theme-name=Mine\n");
        Write("icons/Mine/index.theme", "[Icon Theme]\nInherits=Base,hicolor\n");
        Write("icons/Mine/16x16/mimetypes/audio-x-generic.png");
        Write("icons/Mine/places/32/folder.png");
        Write("icons/Base/16x16/mimetypes/audio-flac.png");
        Write("icons/Base/16x16/mimetypes/application-x-tar.png");
        Write("icons/Base/16x16/mimetypes/package-x-generic.png");
        setenv("XDG_DATA_HOME", folder.GetPath().c_str(), 1);
        setenv("XDG_DATA_DIRS", "/nowhere", 1);
        setenv("XDG_CONFIG_HOME", (folder.GetPath() / "config").c_str(), 1);
    }
    ~DesktopIcons() override
    {
        for (const char* name : {"XDG_DATA_HOME", "XDG_DATA_DIRS", "XDG_CONFIG_HOME"})
            unsetenv(name);
    }

    void Write(const std::string& name, const std::string& text = {}) const
    {
        const auto path = folder.GetPath() / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << text;
    }

    /// Where the picture lies among the icons; empty when there is none.
    std::string Find(const std::string& name, int size) const
    {
        const auto file = ZyDesktopIcons().Find(folder.GetPath() / name, size);
        return file ? file->lexically_relative(folder.GetPath() / "icons").string() : "";
    }

    TemporaryFolder folder;
};

TEST_F(DesktopIcons, FitTheKindOfFileInTheUsersTheme)
{
    for (const char* name : {"Kick.FLAC", "a.tar.gz", "b.c.gz", "unknown"})
        Write(name);
    EXPECT_EQ(Find("Kick.FLAC", 16), "Mine/16x16/mimetypes/audio-x-generic.png");
    EXPECT_EQ(Find("a.tar.gz", 24), "Base/16x16/mimetypes/application-x-tar.png");
    EXPECT_EQ(Find("b.c.gz", 16), "Base/16x16/mimetypes/package-x-generic.png");
    EXPECT_EQ(Find("icons", 25), "Mine/places/32/folder.png");
    EXPECT_EQ(Find("unknown", 16), "");
    EXPECT_EQ(Find("missing.flac", 16), "");
}

} // namespace
