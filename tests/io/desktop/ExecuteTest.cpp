#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/desktop/ZyExecute.h"
#include "support/Failure.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <set>
#include <sstream>

namespace
{
namespace fs = std::filesystem;

/// Programs that note how they were called, and a desktop that does.
class Execute : public testing::Test
{
protected:
    Execute()
    {
        MakeProgram("xdg-open", 0);
        setenv("PATH", (m_folder.GetPath().string() + ":" + m_path).c_str(), 1);
    }
    ~Execute() override { setenv("PATH", m_path.c_str(), 1); }

    void MakeProgram(const char* name, int exitCode)
    {
        const fs::path program = m_folder.GetPath() / name;
        std::ofstream(program) << "#!/bin/sh\nfor text in \"$PWD\" \"$@\"; do echo \"<$text>\"; done > '"
                               << m_folder.GetPath().string() << "/log'\nexit " << exitCode << "\n";
        fs::permissions(program, fs::perms::owner_all);
    }

    ZyString GetPath(const char* name) const { return ZyFile::FromNative(m_folder.GetPath() / name); }

    /// The arguments of the newest call.
    std::string TakeLog()
    {
        std::ifstream log(m_folder.GetPath() / "log");
        std::string folder;
        std::getline(log, folder);
        std::ostringstream text;
        text << log.rdbuf();
        fs::remove(m_folder.GetPath() / "log");
        return text.str();
    }

    TemporaryFolder m_folder;

private:
    const std::string m_path = std::getenv("PATH");
};
} // namespace

TEST_F(Execute, RunsPrograms)
{
    MakeProgram("program", 3);
    EXPECT_EQ(ZyFile::Execute(GetPath("program"), {"a b", "$(c)", "é'\""}, {}, true), 3);
    EXPECT_EQ(TakeLog(), "<a b>\n<$(c)>\n<é'\">\n");

    const fs::path current = fs::current_path();
    EXPECT_EQ(ZyFile::Execute("program", {}, GetPath(""), true), 3);
    std::string folder;
    std::getline(std::ifstream(m_folder.GetPath() / "log"), folder);
    EXPECT_EQ(folder, "<" + m_folder.GetPath().string() + ">");
    EXPECT_EQ(fs::current_path(), current);
}

TEST_F(Execute, TheDesktopUsesItsOwnLibraries)
{
    std::ofstream(m_folder.GetPath() / "xdg-open") << "#!/bin/sh\nexit ${LD_LIBRARY_PATH:+1}\n";
    setenv("LD_LIBRARY_PATH", "/bundle/of/the/host", 1);
    EXPECT_NO_THROW(ZyFile::OpenAddress("http://www"));
    unsetenv("LD_LIBRARY_PATH");
}

TEST_F(Execute, OpensDocuments)
{
    std::ofstream(m_folder.GetPath() / "text") << "text";
    EXPECT_EQ(ZyFile::Execute(GetPath("text")), 0);
    EXPECT_EQ(TakeLog(), "<" + GetPath("text").ToUTF8() + ">\n");
    EXPECT_EQ(GetFailure([] { ZyFile::Execute("/no/file"); }),
              "Could not execute file \"/no/file\". No such file or directory");
}

TEST_F(Execute, ShowsPagesAndFilesOnly)
{
    std::ofstream(m_folder.GetPath() / "a:b.htm") << "page";
    const std::string file = GetPath("a:b.htm").ToUTF8();
    const std::string log = m_folder.GetPath() / "opened";
    const fs::path browsing = m_folder.GetPath() / "browsing";
    std::ofstream{browsing};
    std::ofstream(m_folder.GetPath() / "xdg-open")
        << "#!/bin/sh\necho \"$*\" >> '" << log << "'\nfor i in $(seq 300); do [ -e " << browsing
        << " ] || exit; sleep 0.1; done\n";

    const auto start = std::chrono::steady_clock::now();
    for (const std::string& address :
         {std::string("smb://server/program"), std::string("javascript:x"), std::string("--help:"), std::string(),
          file + "l", file, std::string("HTTPS://www:81/"), std::string("www.home/a?b=$(c)")})
        ZyFile::ExecuteWWW(address);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(30)) << "It waits until a browser ends.";

    std::multiset<std::string> opened;
    while (opened.size() < 3 && std::chrono::steady_clock::now() - start < std::chrono::seconds(60))
    {
        std::ifstream lines(log);
        opened.clear();
        for (std::string line; std::getline(lines, line);)
            opened.insert(line);
    }
    EXPECT_EQ(opened, (std::multiset<std::string>{file, "HTTPS://www:81/", "http://www.home/a?b=$(c)"}));
    fs::remove(browsing);

    setenv("PATH", "/no/folder", 1);
    ZyFile::ExecuteWWW("www"); // Must not throw.
}

TEST_F(Execute, BeginsMails)
{
    ZyFile::ExecuteMail("me@home.net");
    EXPECT_EQ(TakeLog(), "<mailto:me@home.net>\n");
    ZyFile::ExecuteMail("me@home.net?cc=you", "Größe & x");
    EXPECT_EQ(TakeLog(), "<mailto:me@home.net%3Fcc%3Dyou?subject=Gr%C3%B6%C3%9Fe%20%26%20x>\n");
    MakeProgram("xdg-open", 3);
    EXPECT_THROW(ZyFile::ExecuteMail("me@home.net"), ZyException);
    fs::remove(m_folder.GetPath() / "xdg-open");
    setenv("PATH", m_folder.GetPath().c_str(), 1);
    EXPECT_THROW(ZyFile::ExecuteMail("me@home.net"), ZyException);
}

TEST_F(Execute, StopEndsTheWaitForTheDesktopsAnswer)
{
    std::ofstream(m_folder.GetPath() / "xdg-open") << "#!/bin/sh\nsleep 0.7\nexit 3\n";
    std::stop_source stop;
    stop.request_stop();
    EXPECT_NO_THROW(ZyFile::OpenAddress("http://home", stop.get_token()));
    EXPECT_NO_THROW(ZyFile::ExecuteMail("me@home.net", {}, stop.get_token()));
}

TEST_F(Execute, HostsMayIgnoreTheEndOfPrograms)
{
    const auto previous = std::signal(SIGCHLD, SIG_IGN);
    ZyFile::ExecuteMail("me@home.net");
    EXPECT_EQ(TakeLog(), "<mailto:me@home.net>\n");
    MakeProgram("program", 3);
    EXPECT_THROW(ZyFile::Execute(GetPath("program"), {}, {}, true), ZyException); // Nobody knows its exit code.
    std::signal(SIGCHLD, previous);
}
