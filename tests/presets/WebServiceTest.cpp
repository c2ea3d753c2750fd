// What docs/web-service.md promises, with the service that it points to.

#include "core/ZyException.h"
#include "io/network/ZySendNote.h"
#include "io/network/ZyUpdateCheck.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"
#include "support/TestData.h"

#include <gmock/gmock.h>

#include <csignal>
#include <fstream>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
constexpr int checkFactor = -123456789;

/// The service as a program of its own, on a free port.
class WebService
{
public:
    explicit WebService(const std::filesystem::path& folder)
    {
        int output[2];
        if (pipe(output) != 0)
            throw std::runtime_error("No pipe for the service.");
        const std::string script = GetTestData("../support/web_service.py"), factor = std::to_string(checkFactor);
        m_process = fork();
        if (m_process == 0)
        {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(output[1], STDOUT_FILENO);
            execlp("python3", "python3", script.c_str(), folder.c_str(), "0", factor.c_str(), nullptr);
            _exit(127);
        }
        close(output[1]);
        for (char digit; read(output[0], &digit, 1) == 1 && digit != '\n';)
            m_port += digit;
        close(output[0]);
        if (m_port.empty())
            throw std::runtime_error("The service did not start.");
    }
    ~WebService()
    {
        kill(m_process, SIGKILL);
        waitpid(m_process, nullptr, 0);
    }

    WebService(const WebService&) = delete;
    WebService& operator=(const WebService&) = delete;

    ZyWebService GetAddress() const { return {"127.0.0.1:" + m_port, "", checkFactor}; }

private:
    pid_t m_process;
    std::string m_port;
};

struct WebServiceTest : testing::Test
{
    TemporaryFolder folder;
    WebService service{folder.GetPath()};
    const ZyWebService address = service.GetAddress();
};
} // namespace

TEST_F(WebServiceTest, TellsOfUpdatesAndKeepsNotes)
{
    std::ofstream(folder.GetPath() / "versions.txt") << "Other 9.1 /\nTest 7.11 https://www.example.org/download\n";
    EXPECT_EQ(ZyFetchNewestVersion(address.GetRootPage("/updatecheck.php"), "Test"), "7.11");

    const ZyNote note{"Test (prog)", "ännchen@example.org", "Größer, bitte!"};
    const ZyWebService stranger{address.host, "", checkFactor + 1};
    EXPECT_THAT([&] { ZySendNote(note, stranger); },
                testing::ThrowsMessage<ZyException>(testing::HasSubstr("check sum")));
    ZySendNote(note, address);
    const std::filesystem::directory_iterator notes(folder.GetPath() / "notes");
    EXPECT_EQ(ReadFile(notes->path()), "email: ännchen@example.org\ntext: Größer, bitte!\nsubject: Test (prog)\n");
}
