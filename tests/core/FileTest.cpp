#include "core/files/ZyFile.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <pwd.h>
#include <sched.h>
#include <sys/mount.h>
#include <unistd.h>

namespace
{
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
namespace fs = std::filesystem;

class File : public testing::Test
{
protected:
    /// Makes a file; one whose name ends in "/" becomes a folder.
    ZyString Make(const std::string& name)
    {
        const fs::path path = folder.GetPath() / name;
        fs::create_directories(path.parent_path());
        if (!name.ends_with('/'))
            std::ofstream(path) << name;
        return ZyFile::FromNative(path);
    }

    TemporaryFolder folder;
    const ZyString root = ZyFile::FromNative(folder.GetPath());
};
} // namespace

TEST(Path, TakesPathsApartAndJoinsThem)
{
    using Operation = ZyString (*)(const ZyString&);
    const std::tuple<Operation, const char*, const char*> cases[] = {
        {ZyFile::GetDirectory, "/a/b", "/a"},
        {ZyFile::GetDirectory, "/a", "/"},
        {ZyFile::GetDirectory, "/", ""},
        {ZyFile::GetDirectory, "a", ""},
        {ZyFile::GetFileName, "/a\\b/c\\d.e", "c\\d.e"},
        {ZyFile::GetExtension, "a/b.tar.gz", "gz"},
        {ZyFile::GetExtension, "a.d/b", ""},
        {ZyFile::GetNameWithoutExtension, "/x/a.tar.gz", "a.tar"},
        {ZyFile::GetNameWithoutExtension, "/x.y/readme", "readme"},
        {ZyFile::RemoveExtension, "/a.d/b", "/a.d/b"},
        {ZyFile::RemoveExtension, "/a.d/b.c", "/a.d/b"},
        {ZyFile::GetAbsolutePath, "/a/", "/a"},
        {ZyFile::GetAbsolutePath, "/", "/"},
        {ZyFile::GetAbsolutePath, "", ""},
    };
    for (const auto& [operation, path, expected] : cases)
        EXPECT_EQ(operation(path), ZyString(expected)) << path;
    EXPECT_EQ(ZyFile::GetAbsolutePath("x.xml"), ZyFile::GetCurrentDirectory() + "/x.xml");

    const std::tuple<const char*, const char*, const char*> joined[] = {
        {"/a/b", "../c", "/a/c"}, {"/a/b/", "/c", "/a/b/c"},  {"", "x", "x"},
        {"x", "", "x"},           {"../", "../x", "../../x"}, {"/a", "./b", "/a/b"},
        {"/", "b", "/b"},         {"/a", "../../b", "/b"},    {"/", "/", "/"},
    };
    for (const auto& [base, relative, expected] : joined)
        EXPECT_EQ(ZyFile::CombinePath(base, relative), ZyString(expected)) << base << " + " << relative;

    EXPECT_EQ(ZyFile::ReplaceExtension("a/b.txt", "xml"), ZyString("a/b.xml"));
    EXPECT_EQ(ZyFile::ReplaceExtension("a.d/b", "xml"), ZyString("a.d/b.xml"));
    EXPECT_EQ(ZyFile::ReplaceExtension("and so on...txt", "xml"), ZyString("and so on...xml"));
    EXPECT_EQ(ZyFile::ReplaceExtension("b.", "xml"), ZyString("b.xml"));
    EXPECT_EQ(ZyFile::GetSiblingPath("/a/b.xml", "c.xml"), ZyString("/a/c.xml"));
}

TEST(Path, LeadsFromOneFolderToAnother)
{
    const struct
    {
        const char *path, *base, *way;
    } cases[] = {
        {"/a/b/c.txt", "/a/x", "../b/c.txt"},
        {"/a/b.txt", "/a/x/y", "../../b.txt"},
        {"/a/b", "/a/b", ""},
        {"/a/b/c", "/a", "b/c"},
        {"/a/b", "/", "a/b"},
        {"/media/a", "/home/a", "/media/a"},
        {"/A/b", "/a", "/A/b"},
    };
    for (const auto& [path, base, way] : cases)
    {
        EXPECT_EQ(ZyFile::GetRelativePath(path, base), way) << path;
        EXPECT_EQ(ZyFile::CombinePath(*way == '/' ? "" : base, way), path) << path;
    }
}

TEST(Path, LongNamesEndBehindAWholeCharacter)
{
    for (std::size_t length = 190; length <= 201; ++length)
    {
        const std::string start(length, 'a');
        const bool fits = length + 4 <= 200;
        EXPECT_EQ(ZyFile::MakeFileName(start + "🎹"), fits ? start + "🎹" : start.substr(0, 200)) << length;
    }
}

TEST(Path, AnyNameOfTheSystemTravelsAsText)
{
    for (const char* name :
         {"Größe €😀", "\xFF", "a\xE9t\xE9", "\xF4\x8F\xBA\x80", "\xEF\xBF\xBD", "\xC3", "\xF0\x9F\x98"})
    {
        const ZyString text = ZyFile::FromNative(name);
        EXPECT_EQ(ZyFile::ToNative(text), name);
        EXPECT_EQ(ZyFile::ToNative(ZyString(text.ToUTF8())), name) << "stored and loaded again";
    }
    // Only bytes that no UTF-8 text has on its own travel like that: never a separator.
    EXPECT_EQ(ZyFile::ToNative("\xF4\x8F\xB8\xAF").native(), "\xF4\x8F\xB8\xAF");
}

TEST_F(File, ListsWhatIsAskedFor)
{
    for (const char* name : {"b.wav", "a.PNG", ".hidden", "c", "sub/x.png", "sub/deep/y.png", "empty/"})
        Make(name);

    EXPECT_THAT(ZyFile::FindFiles(root), ElementsAre("a.PNG", "b.wav", "c", ".hidden"));
    EXPECT_THAT(ZyFile::FindFiles(root, {.folders = true, .files = false}), ElementsAre("empty", "sub"));
    EXPECT_THAT(ZyFile::FindFiles(root, {.extensions = {"png", "tga"}}), ElementsAre("a.PNG"));
    EXPECT_THAT(ZyFile::FindFiles(root, {.folders = true, .recursive = true, .extensions = {"png"}}),
                ElementsAre("a.PNG", "empty", "sub", "sub/deep", "sub/deep/y.png", "sub/x.png"));
    const auto acceptFolder = [](const ZyString& path) { return ZyFile::GetFileName(path) != ZyString("deep"); };
    EXPECT_THAT(ZyFile::FindFiles(root, {.recursive = true, .extensions = {"png"}, .acceptFolder = acceptFolder}),
                ElementsAre("a.PNG", "sub/x.png"));
    EXPECT_THAT(ZyFile::FindFiles(root + "/missing"), IsEmpty());
    EXPECT_THAT(ZyFile::FindFiles("", {.folders = true}), testing::Contains("/"));
}

TEST_F(File, WalksNeverFollowLinksInCirclesOrDeleteThroughThem)
{
    Make("kept/file");
    Make("tree/sub/file");
    fs::create_directory_symlink(folder.GetPath() / "tree", folder.GetPath() / "tree/sub/circle");
    fs::create_directory_symlink(folder.GetPath() / "kept", folder.GetPath() / "tree/link");
    fs::create_directory_symlink(folder.GetPath(), folder.GetPath() / "tree/above");

    EXPECT_THAT(ZyFile::FindFiles(root + "/tree", {.recursive = true}), ElementsAre("link/file", "sub/file"));
    EXPECT_EQ(ZyFile::CountFiles(root + "/tree", 100), 1);
    ZyFile::DeleteTree(root + "/tree");
    EXPECT_THAT(ZyFile::FindFiles(root, {.recursive = true}), ElementsAre("kept/file"));
}

TEST_F(File, FoldersAreListedByEveryWayThatLeadsThere)
{
    Make("samples/file");
    fs::create_directory_symlink(folder.GetPath() / "samples", folder.GetPath() / "favourites");
    EXPECT_THAT(ZyFile::FindFiles(root, {.recursive = true}), ElementsAre("favourites/file", "samples/file"));
}

TEST_F(File, ALinkStaysALinkHoweverItsPathEnds)
{
    Make("kept/file");
    for (const char* end : {"", "/", "//", "/."})
    {
        fs::remove(folder.GetPath() / "link");
        fs::create_directory_symlink("kept", folder.GetPath() / "link");
        GetFailure([&] { ZyFile::DeleteTree(root + "/link" + end); });
        EXPECT_TRUE(fs::exists(folder.GetPath() / "kept/file")) << end;
    }
}

TEST_F(File, TheWholeComputerIsNeverDeleted)
{
    // Nobody should run this with "/".
    EXPECT_THAT(GetFailure([] { ZyFile::DeleteTree(""); }), HasSubstr("Could not remove directory"));
    EXPECT_THAT(GetFailure([] { ZyFile::RemoveDirectory(""); }), HasSubstr("Could not remove directory"));
    EXPECT_THAT(GetFailure([] { ZyFile::Delete(""); }), HasSubstr("Could not delete file"));
    EXPECT_TRUE(ZyFile::IsDirectory(""));
}

TEST_F(File, AFolderWithAMountedDiskIsLeftUntouched)
{
    constexpr int cannotMount = 77;
    const ZyString beside = Make("media/file");
    Make("media/stick/");
    fs::create_directory_symlink("media", folder.GetPath() / "link");
    const int status = Fork([&] { // Only this process sees the disk.
        const std::string ownUser = "0 " + std::to_string(geteuid()) + " 1",
                          ownGroup = "0 " + std::to_string(getegid()) + " 1";
        if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0)
            _exit(cannotMount);
        std::ofstream("/proc/self/uid_map") << ownUser;
        std::ofstream("/proc/self/setgroups") << "deny";
        std::ofstream("/proc/self/gid_map") << ownGroup;
        if (mount("/dev/stick", (folder.GetPath() / "media/stick").c_str(), "tmpfs", 0, nullptr) != 0)
            _exit(cannotMount);
        const ZyString onDisk = Make("media/stick/song");
        for (const char* name : {"/media", "/media/stick", "/link/stick"})
            GetFailure([&] { ZyFile::DeleteTree(root + name); });
        ZyFile::DeleteTree(root + "/link");
        _exit(ZyFile::Exists(onDisk) ? 0 : 1);
    });
    if (WEXITSTATUS(status) == cannotMount)
        GTEST_SKIP() << "This system lets no test mount a disk.";
    EXPECT_EQ(status, 0);
    EXPECT_TRUE(ZyFile::Exists(beside));
}

TEST_F(File, RenamingNeverReplaces)
{
    const ZyString a = Make("a"), b = Make("b");
    EXPECT_EQ(GetFailure([&] { ZyFile::Rename(a, b); }),
              ("Could not rename file \"" + a + "\" to \"" + b + "\". File exists").ToUTF8());
    EXPECT_TRUE(ZyFile::Exists(a));
    ZyFile::Rename(a, a);
    ZyFile::Rename(a, root + "/à"); // differs in an accent only
    EXPECT_THAT(ZyFile::FindFiles(root), ElementsAre("à", "b"));
}

TEST_F(File, AWalkReachesEachFolderAfterItsContentAndFollowsNoLink)
{
    Make("tree/a/file");
    Make("tree/b");
    Make("outside/kept");
    fs::create_symlink("../outside", folder.GetPath() / "tree/link");
    const auto walk = [&](const ZyString& path, bool skipsRoot) {
        std::vector<ZyString> visited;
        const auto note = [&](const ZyString& entry, bool isFolder) {
            visited.push_back(entry.Mid(root.GetLength()) + (isFolder ? " (folder)" : ""));
        };
        ZyFile::ForEachFileRecursive(root + path, note, skipsRoot);
        return visited;
    };
    EXPECT_THAT(walk("/tree", false),
                ElementsAre("/tree/a/file", "/tree/a (folder)", "/tree/b", "/tree/link", "/tree (folder)"));
    EXPECT_THAT(walk("/tree/a/", true), ElementsAre("/tree/a/file"));
    EXPECT_THAT(walk("/tree/link/", true), ElementsAre("/tree/link/"));
}

TEST_F(File, ASingleFolderNeedsItsParent)
{
    EXPECT_THAT(GetFailure([&] { ZyFile::CreateFolder(root + "/x/y"); }), HasSubstr("Could not create path"));
    EXPECT_THAT(GetFailure([&] { ZyFile::CreateFolder(Make("file")); }), HasSubstr("Could not create path"));
    ZyFile::CreateFolder(root + "/x");
    ZyFile::CreateFolder(root + "/x");
    EXPECT_TRUE(ZyFile::IsDirectory(root + "/x"));
}

TEST_F(File, CreatesAndDeletes)
{
    ZyFile::CreatePath(root + "/x/y/z");
    ZyFile::CreatePath(root + "/x/y/z");
    const ZyString file = Make("x/file");
    EXPECT_THAT(GetFailure([&] { ZyFile::CreatePath(file); }), HasSubstr("Could not create path"));
    EXPECT_THAT(GetFailure([&] { ZyFile::CreatePath(file + "/below"); }), HasSubstr("Could not create path"));
    EXPECT_THAT(GetFailure([&] { ZyFile::Delete(root + "/x"); }), HasSubstr("Could not delete file"));
    EXPECT_THAT(GetFailure([&] { ZyFile::Delete(root + "/missing"); }), HasSubstr("No such file"));
    EXPECT_THAT(GetFailure([&] { ZyFile::RemoveDirectory(root + "/x"); }), HasSubstr("Could not remove directory"));
    EXPECT_THAT(GetFailure([&] { ZyFile::RemoveDirectory(file); }), HasSubstr("Could not remove directory"));

    fs::permissions(ZyFile::ToNative(file), fs::perms::owner_read);
    ZyFile::Delete(file);
    ZyFile::RemoveDirectory(root + "/x/y/z");
    EXPECT_THAT(ZyFile::FindFiles(root, {.folders = true, .recursive = true}), ElementsAre("x", "x/y"));
}

TEST_F(File, SystemFoldersFollowTheUsersSettings)
{
    Make("config/user-dirs.dirs");
    std::ofstream(folder.GetPath() / "config/user-dirs.dirs") << "# x\nXDG_DOCUMENTS_DIR=\"$HOME/Dokumente\"\n"
                                                                 "XDG_DESKTOP_DIR=\"no path\"\n"
                                                                 "XDG_DESKTOP_DIR=\"/elsewhere\"\n";
    const std::pair<const char*, std::string> settings[] = {{"HOME", "/home/me"},
                                                            {"XDG_CONFIG_HOME", folder.GetPath() / "config"},

                                                            {"XDG_DATA_DIRS", "/first:/second"},
                                                            {"TMPDIR", "/tmp/mine/"}};
    std::vector<std::pair<const char*, std::optional<std::string>>> old;
    for (const auto& [name, value] : settings)
    {
        const char* before = std::getenv(name);
        old.emplace_back(name, before ? std::optional<std::string>(before) : std::nullopt);
        setenv(name, value.c_str(), 1);
    }
    const std::pair<ZySystemFolder, const char*> cases[] = {{ZySystemFolder::Documents, "/home/me/Dokumente"},
                                                            {ZySystemFolder::Desktop, "/elsewhere"},
                                                            {ZySystemFolder::Home, "/home/me"},
                                                            {ZySystemFolder::SharedData, "/first/Tarvelon"},
                                                            {ZySystemFolder::Temporary, "/tmp/mine"}};
    for (const auto& [kind, expected] : cases)
        EXPECT_EQ(ZyFile::GetSystemPath(kind), ZyString(expected));
    setenv("XDG_CONFIG_HOME", "relative", 1);
    EXPECT_EQ(ZyFile::GetSystemPath(ZySystemFolder::UserData), ZyString("/home/me/.config/Tarvelon"));
    setenv("HOME", "/home/a:b", 1);
    EXPECT_EQ(ZyFile::GetSystemPath(ZySystemFolder::UserData), ZyString("/home/a:b/.config/Tarvelon"));
    setenv("HOME", "", 1);
    EXPECT_EQ(ZyFile::GetSystemPath(ZySystemFolder::Home), ZyString(getpwuid(getuid())->pw_dir));
    for (const auto& [name, value] : old)
        value ? setenv(name, value->c_str(), 1) : unsetenv(name);
}
