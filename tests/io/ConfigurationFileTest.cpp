#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyChangeXMLFile.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyXML.h"
#include "platform/ZyFileLock.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/GuiTest.h"
#include "support/OrdinaryUser.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cerrno>
#include <csignal>
#include <fstream>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using testing::AllOf;
using testing::HasSubstr;

namespace
{
/// What a system or a folder answers that knows no locks.
int lockFailure = 0;
} // namespace

extern "C" int flock(int file, int operation) noexcept
{
    errno = lockFailure;
    return lockFailure != 0 ? -1 : static_cast<int>(syscall(SYS_flock, file, operation));
}

namespace
{
class ConfigurationFile : public testing::Test
{
protected:
    void WriteByHand(const char* text) const
    {
        std::filesystem::create_directories(native.parent_path());
        std::ofstream(native) << text;
    }
    void Set(const char* key, const char* value) const
    {
        file.Change([&](ZyXMLItem& root) { root.SetAttribute(key, value); });
    }
    std::string Get(const char* key) const { return file.Load().GetAttribute(key, "missing").ToUTF8(); }

    TemporaryFolder folder;
    const std::filesystem::path native = folder.GetPath() / "new/settings.xml";
    const ZyConfigurationFile file{ZyFile::FromNative(native)};
};
} // namespace

TEST_F(ConfigurationFile, ChangesOneSettingAndKeepsTheOthers)
{
    EXPECT_EQ(Get("Surround"), "missing");
    WriteByHand("<Other unknown=\"1\" tabletmode=\"1\"><DefaultSettings>AB</DefaultSettings></Other>");
    Set("Surround", "1");
    Set("TabletMode", "0");
    const ZyXMLItem root = file.Load();
    EXPECT_EQ(root.GetName(), ZyString("Configuration"));
    EXPECT_EQ(root.GetRequiredSubItem("DefaultSettings").GetText(), ZyString("AB"));
    for (const auto& [key, value] :
         {std::pair("unknown", "1"), std::pair("TabletMode", "0"), std::pair("Surround", "1")})
        EXPECT_EQ(Get(key), value);
}

TEST_F(ConfigurationFile, ADamagedFileIsKeptAside)
{
    for (const char* text : {"<Configuration a=\"1\"", "<other"})
    {
        WriteByHand(text);
        EXPECT_EQ(Get("a"), "missing");
        EXPECT_THAT(GetFailure([&] { file.Check(); }), HasSubstr(native.string() + "\" cannot be read"));
        EXPECT_THAT(GetFailure([&] { Set("b", "2"); }),
                    AllOf(HasSubstr(native.string() + ".damaged"), HasSubstr("make your change again")));
        Set("b", "2");
        EXPECT_EQ(Get("b"), "2");
        EXPECT_EQ(GetFailure([&] { file.Check(); }), "no failure");
    }
    std::string kept;
    std::getline(std::ifstream(native.string() + ".damaged"), kept);
    EXPECT_EQ(kept, "<Configuration a=\"1\"");
    EXPECT_TRUE(std::filesystem::exists(native.string() + ".damaged2"));
}

TEST_F(ConfigurationFile, WhatOtherToolsWroteIsKept)
{
    for (const char* text : {"<?xml version='1.0' encoding='us-ascii'?>\n<Configuration a='1' />",
                             "<?xml version=\"1.0\" encoding=\"ASCII\"?><!DOCTYPE c [<!ENTITY b 'c'>]><c a=\"1\"/>"})
    {
        WriteByHand(text);
        Set("b", "2");
        EXPECT_EQ(Get("a") + Get("b"), "12") << text;
    }

    const char* const unknown = "<?xml version=\"1.0\" encoding=\"EUC-JP\"?><Configuration a=\"1\"/>";
    WriteByHand(unknown);
    EXPECT_THAT(GetFailure([&] { Set("b", "2"); }),
                AllOf(HasSubstr(native.string() + "\""), HasSubstr("No codec found for encoding EUC-JP.")));
    EXPECT_EQ(ReadFile(native), unknown);
}

TEST_F(ConfigurationFile, OtherSharedFilesNameTheirOwnRoot)
{
    const auto add = [&](const char* root, const char* preset) {
        ZyChangeXMLFile(file.GetPath(), [&](ZyXMLItem& list) {
            if (list.GetName().IsEmpty())
                list.SetName(root);
            list.AddSubItem(preset);
        });
    };
    EXPECT_THROW(add("", "a"), ZyException);
    add("first", "b");
    add("second", "c");
    const ZyXMLItem list = ZyXML::ReadFile(file.GetPath());
    EXPECT_EQ(list.GetName(), "first");
    EXPECT_EQ(list.GetSubItems().size(), 2u);
}

TEST_F(ConfigurationFile, WhatCannotBeReadIsNotReplaced)
{
    std::filesystem::create_directories(native.parent_path());
    for (const mode_t type : {S_IFDIR, S_IFIFO}) // Nobody ever writes into the pipe.
    {
        ASSERT_EQ(type == S_IFDIR ? mkdir(native.c_str(), 0700) : mkfifo(native.c_str(), 0600), 0);
        EXPECT_EQ(Get("a"), "missing");
        EXPECT_THROW(Set("a", "1"), ZyException);
        struct stat status
        {};
        EXPECT_TRUE(stat(native.c_str(), &status) == 0 && (status.st_mode & S_IFMT) == type);
        std::filesystem::remove(native);
    }
}

TEST_F(ConfigurationFile, LockFileOfAnotherUserBlocksNobody)
{
    Set("a", "1");
    std::filesystem::permissions(native.parent_path(), std::filesystem::perms::all);
    std::filesystem::permissions(native.string() + ".lock", std::filesystem::perms(0444));
    const OrdinaryUser user;
    Set("b", "2");
    EXPECT_EQ(Get("b"), "2");
}

TEST_F(ConfigurationFile, ReadOnlyFolderIsToldByTheNameOfTheFile)
{
    std::filesystem::create_directory(native.parent_path());
    std::filesystem::permissions(native.parent_path(), std::filesystem::perms(0555));
    const OrdinaryUser user;
    EXPECT_THAT(GetFailure([&] { Set("a", "1"); }), HasSubstr(native.string() + "\" could not be created."));
}

TEST_F(ConfigurationFile, WhoeverSavedAsRootCanGoOnWithoutIt)
{
    [[maybe_unused]] const int result = chown(folder.GetPath().c_str(), 65534, 65534);
    const mode_t usual = umask(077);
    Set("a", "1");
    umask(usual);
    const OrdinaryUser user;
    Set("b", "2");
    EXPECT_EQ(Get("a") + Get("b"), "12");
}

TEST_F(ConfigurationFile, NobodyElseCanHoldTheLock)
{
    const mode_t usual = umask(0);
    Set("a", "1");
    umask(usual);
    const std::filesystem::path lock = native.string() + ".lock";
    EXPECT_EQ(std::filesystem::status(lock).permissions(), std::filesystem::perms(0600));

    std::filesystem::permissions(lock, std::filesystem::perms(0666)); // As older versions made it.
    for (const std::filesystem::path& each : {native.parent_path(), native, lock})
        ASSERT_TRUE(geteuid() != 0 || chown(each.c_str(), 65534, 65534) == 0);
    EXPECT_EQ(Fork([&] {
                  EXPECT_TRUE(geteuid() != 0 || setuid(65534) == 0);
                  Set("a", "2");
              }),
              0);
    EXPECT_EQ(std::filesystem::status(lock).permissions(), std::filesystem::perms(0600));
    if (geteuid() != 0)
        return;
    std::filesystem::permissions(native.parent_path(), std::filesystem::perms::all);
    ASSERT_EQ(chown(lock.c_str(), 1, 1), 0);
    const OrdinaryUser colleague;
    EXPECT_THAT(GetFailure([&] { Set("a", "3"); }), HasSubstr("settings.xml.lock\" belongs to another user"));
}

TEST_F(ConfigurationFile, ALinkInPlaceOfTheLockIsLeftAlone)
{
    const std::filesystem::path other = folder.GetPath() / "diary";
    std::ofstream(other) << "private";
    std::filesystem::permissions(other, std::filesystem::perms(0600));
    std::filesystem::create_directory(native.parent_path());
    std::filesystem::create_symlink(other, native.string() + ".lock");
    EXPECT_THAT(GetFailure([&] { Set("a", "1"); }),
                HasSubstr("settings.xml.lock\" belongs to another user or is a link."));
    EXPECT_EQ(std::filesystem::status(other).permissions(), std::filesystem::perms(0600));
}

TEST_F(ConfigurationFile, WhereNothingCanBeLockedItIsSavedAllTheSame)
{
    for (const int failure : {ENOLCK, ENOSYS, EINVAL})
    {
        lockFailure = failure;
        EXPECT_EQ(GetFailure([&] { Set("a", std::to_string(failure).c_str()); }), "no failure");
        lockFailure = 0;
        EXPECT_EQ(Get("a"), std::to_string(failure));
    }
}

TEST_F(ConfigurationFile, ProgramStartedDuringAChangeKeepsNoLock)
{
    pid_t child = 0;
    file.Change([&](ZyXMLItem&) {
        child = fork();
        if (child == 0)
            for (;;)
                pause();
    });
    EXPECT_EQ(GetFailure([&] { Set("b", "2"); }), "no failure");
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}

TEST_F(ConfigurationFile, LockedFileIsNamedAsWhatItIs)
{
    Set("a", "1");
    const ZyFileLock lock(native.string() + ".lock");
    RunGuiTest([this] { // Where others wait longer.
        EXPECT_THAT(GetFailure([&] { Set("a", "2"); }, ZyErrorCode::Open),
                    HasSubstr(native.string() + "\" is locked by another process."));
    });
    EXPECT_EQ(Get("a"), "1");
}

TEST_F(ConfigurationFile, ProcessesAndThreadsLoseNoChange)
{
    constexpr int changes = 30;
    const auto change = [&](const std::string& writer) {
        for (int i = 0; i < changes; ++i)
            Set((writer + std::to_string(i)).c_str(), "1");
    };
    std::vector<pid_t> children;
    for (const char* writer : {"a", "b", "c"})
    {
        children.push_back(fork());
        if (children.back() == 0)
        {
            change(writer);
            _exit(0);
        }
    }
    std::thread first(change, "d"), second(change, "e");
    first.join();
    second.join();
    for (const pid_t child : children)
    {
        int status = 1;
        waitpid(child, &status, 0);
        EXPECT_EQ(status, 0);
    }
    EXPECT_EQ(file.Load().GetAttributes().size(), 5u * changes);
}
