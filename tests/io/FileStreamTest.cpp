#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyConsoleStream.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/OrdinaryUser.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <chrono>
#include <csignal>
#include <fstream>
#include <grp.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <tuple>
#include <unistd.h>

namespace
{
using Mode = ZyStdFileStream::Mode;
namespace fs = std::filesystem;

class FileStream : public testing::Test
{
protected:
    std::string ReadAll() const { return ReadFile(native); }

    static void Save(const ZyString& path, const ZyString& text)
    {
        ZyStdFileStream stream(path, Mode::Create);
        stream.WriteString(text);
        stream.Close();
    }

    auto CountFiles() const
    {
        return std::distance(fs::directory_iterator(folder.GetPath()), fs::directory_iterator());
    }

    TemporaryFolder folder;
    const fs::path native = folder.GetPath() / "Größe.xml";
    const ZyString path = ZyFile::FromNative(native);
};
} // namespace

TEST_F(FileStream, ReadsAndWrites)
{
    ZyStdFileStream output(path, Mode::Create);
    output.WriteString("0123456789");
    EXPECT_EQ(output.GetSize(), 10);
    output.Seek(4);
    output.WriteString("x");
    output.Truncate();
    output.Close();
    EXPECT_EQ(ReadAll(), "0123x");
    EXPECT_THROW(output.WriteString("x"), ZyException);
    EXPECT_NO_THROW(output.Close());

    ZyStdFileStream input(path, Mode::Read);
    std::array<std::byte, 100> buffer;
    EXPECT_EQ(input.GetSize(), 5);
    EXPECT_FALSE(input.IsEnd());
    EXPECT_EQ(input.Read(buffer), 5u);
    EXPECT_EQ(input.Read(buffer), 0u);
    EXPECT_TRUE(input.IsEnd());
    input.Seek(-2, ZySeekOrigin::End);
    EXPECT_EQ(input.ReadTextLine(), ZyString("3x"));
    EXPECT_THROW(input.Seek(-1), ZyException);
}

TEST_F(FileStream, AnUpdateKeepsWhatItDoesNotOverwrite)
{
    EXPECT_THROW(ZyStdFileStream(path, Mode::Update), ZyException);
    EXPECT_EQ(CountFiles(), 0);

    Save(path, "first\nsecond");
    ZyStdFileStream stream(path, Mode::Update);
    EXPECT_EQ(stream.ReadTextLine(), ZyString("first"));
    stream.WriteString("SE");
    EXPECT_EQ(stream.ReadAllText(), ZyString("cond"));
    stream.Flush();
    EXPECT_EQ(ReadAll(), "first\nsecond");
    stream.Close();
    EXPECT_EQ(ReadAll(), "first\nSEcond");
}

TEST_F(FileStream, WhatCannotBeOpenedIsNamed)
{
    const auto getMessage = [](const ZyString& failing, Mode mode) {
        return GetFailure([&] { ZyStdFileStream(failing, mode); }, ZyErrorCode::Open);
    };
    const std::string quoted = "File \"" + path.ToUTF8() + "\" could not be ";
    EXPECT_EQ(getMessage(path, Mode::Read), quoted + "open. Make sure it exists.");
    fs::create_directory(native);
    for (const auto& failing : {path, path + "/missing/x", ZyString("/dev/null"), ZyString()})
        EXPECT_THAT(getMessage(failing, Mode::Create), testing::HasSubstr("could not be created")) << failing.ToUTF8();
    EXPECT_THAT(getMessage(path, Mode::Read), testing::HasSubstr("could not be open"));
}

TEST_F(FileStream, UnfinishedWritingKeepsTheOldFile)
{
    Save(path, "old");
    {
        ZyStdFileStream stream(path, Mode::Create);
        stream.WriteString("new");
        stream.Flush();
        EXPECT_EQ(ReadAll(), "old");
    }
    EXPECT_EQ(ReadAll(), "old");

    ZyXMLItem invalid("root");
    invalid.AddSubItem("");
    EXPECT_THROW(ZyXML::WriteFile(invalid, path), ZyException);
    EXPECT_EQ(ReadAll(), "old");
    EXPECT_EQ(CountFiles(), 1);
}

TEST_F(FileStream, KeepsOwnerPermissionsAndLinks)
{
    Save(path, "old");
    fs::permissions(native, fs::perms::owner_read);
    const bool isRoot = chown(native.c_str(), 65534, 65534) == 0;
    fs::create_directory(folder.GetPath() / "links");
    const fs::path link = folder.GetPath() / "links/link";
    fs::create_symlink("../Größe.xml", link);

    Save(ZyFile::FromNative(link), "new");
    EXPECT_TRUE(fs::is_symlink(link));
    EXPECT_FALSE(fs::is_symlink(native));
    EXPECT_EQ(ReadAll(), "new");
    EXPECT_EQ(fs::status(native).permissions(), fs::perms::owner_read);
    struct stat status;
    stat(native.c_str(), &status);
    EXPECT_EQ(status.st_uid, isRoot ? 65534 : geteuid()) << "Root's saves must not lock its user out.";

    fs::remove(native);
    Save(ZyFile::FromNative(link), "again");
    EXPECT_EQ(ReadAll(), "again");
}

TEST_F(FileStream, AColleaguesFileKeepsItsGroupOrLosesItsRights)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "Only root has colleagues to play.";
    constexpr gid_t team = 4242, strangers = 4243;
    fs::permissions(folder.GetPath(), fs::perms::all);
    for (const auto& [group, groupAfter, modeAfter] :
         {std::tuple(team, team, 0664u), std::tuple(strangers, getegid(), 0604u)})
    {
        fs::remove(native);
        Save(path, "old");
        ASSERT_EQ(chown(native.c_str(), 1, group), 0);
        fs::permissions(native, fs::perms(0664));
        EXPECT_EQ(Fork([&] {
                      setgroups(1, &team);
                      const OrdinaryUser user;
                      Save(path, "new");
                  }),
                  0);
        struct stat status;
        stat(native.c_str(), &status);
        EXPECT_EQ(status.st_gid, groupAfter);
        EXPECT_EQ(status.st_mode & 07777, modeAfter);
        EXPECT_EQ(ReadAll(), "new");
    }
}

TEST_F(FileStream, FollowsNoLinkThatTheSystemRefuses)
{
    Save(path, "old");
    fs::create_directory_symlink(".", folder.GetPath() / "here");
    fs::path link = native;
    for (int number = 0; number < 30; ++number) // Each leads through another one, which makes too many.
    {
        const fs::path next = folder.GetPath() / std::to_string(number);
        fs::create_symlink(folder.GetPath() / "here" / link.filename(), next);
        link = next;
    }
    EXPECT_THROW(Save(ZyFile::FromNative(link), "new"), ZyException);
    EXPECT_EQ(ReadAll(), "old");
}

TEST_F(FileStream, AFullDiskKeepsTheOldFile)
{
    Save(path, "old");
    const int status = Fork([&] {
        std::signal(SIGXFSZ, SIG_IGN);
        const rlimit limit{100000, 100000};
        setrlimit(RLIMIT_FSIZE, &limit);
        try
        {
            Save(path, ZyString(std::string(200000, 'x')));
        }
        catch (const ZyException& exception)
        {
            _exit(std::string_view(exception.what()).find("Probably disk full.") == std::string::npos ? 1 : 2);
        }
    });
    EXPECT_EQ(WEXITSTATUS(status), 2);
    EXPECT_EQ(ReadAll(), "old");
    EXPECT_EQ(CountFiles(), 1);
}

TEST_F(FileStream, AProcessKilledAtAnyPointLeavesOneWholeFile)
{
    const std::string before(300000, 'a'), after(200000, 'b');
    int point = 1;
    for (bool isKilled = true; isKilled; ++point)
    {
        Save(path, before);
        isKilled = KillAtSystemCall(point, [&] { Save(path, after); });
        const std::string content = ReadAll();
        ASSERT_TRUE(content == after || (isKilled && content == before)) << point << ": " << content.size();
    }
    EXPECT_GT(point, 10);
}

TEST_F(FileStream, WhatKilledSavesLeftBehindGoesAfterADay)
{
    const auto make = [&](const char* name, std::chrono::hours age) {
        const fs::path file = folder.GetPath() / name;
        std::ofstream(file) << "x";
        fs::last_write_time(file, fs::file_time_type::clock::now() - age);
        return file;
    };
    using namespace std::chrono_literals;
    const fs::path old = make(".zy123.tmp", 25h), fresh = make(".zy456.tmp", 1h);
    std::vector<fs::path> foreign;
    for (const char* name : {".zyx", ".zynaddsubfx-session.tmp", ".zy.tmp", ".zy12a.tmp", ".zy12.tmp.tmp", "zy1.tmp"})
        foreign.push_back(make(name, 25h));
    Save(path, "new");
    EXPECT_FALSE(fs::exists(old));
    EXPECT_TRUE(fs::exists(fresh));
    for (const fs::path& file : foreign)
        EXPECT_TRUE(fs::exists(file)) << file;
}

TEST(ConsoleStream, WritesToTheStandardOutput)
{
    testing::internal::CaptureStdout();
    ZyConsoleStream().WriteLine("Größe");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Größe\n");
}
