// What docs/web-service.md promises, with the service that it points to.

#include "core/ZyException.h"
#include "io/ZyHexData.h"
#include "io/network/ZyHTTPStream.h"
#include "io/network/ZySendNote.h"
#include "io/network/ZyUpdateCheck.h"
#include "presets/PresetHome.h"
#include "presets/ZyPresetExchange.h"
#include "support/TestData.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

#include <csignal>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono_literals;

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

/// Somebody with settings and presets of his own.
struct User : PresetHome
{
    explicit User(const std::string& presets) { Write(presets); }

    /// Makes the computer this user's.
    const ZyPresetList& LogIn() const
    {
        setenv("XDG_CONFIG_HOME", folder.GetPath().c_str(), 1);
        return list;
    }

    std::string Exchange(
        const ZyWebService& service, std::function<void(int)> onProgress = [](int) {}) const
    {
        const ZyTCPClient::Limits patient{.timeOut = 5min, .end = std::chrono::steady_clock::now() + 1h};
        ZyPresetExchange{LogIn(), service, patient, onProgress}.Run();
        return Describe();
    }

    /// Such as "Drums" or "Drums/Lead".
    ZyListedItem Find(const std::string& path) const
    {
        const ZyListedItem top = LogIn().Read();
        const ZyXMLItem* item = top.get();
        for (const ZyString& name : ZyString(path).SplitByChar(u'/'))
        {
            const auto items = std::as_const(*item).GetSubItems();
            item = *std::ranges::find(items, name, [](auto* i) { return i->GetAttribute("name"); });
        }
        return {top, item};
    }
    void Delete(const std::string& preset) const { list.DeletePreset(*Find(preset)); }
    void DeleteFolder(const std::string& folderPath) const { list.DeleteFolder(*Find(folderPath)); }
    void Rename(const std::string& folderPath, const char* name) const { list.RenameFolder(*Find(folderPath), name); }
    void Replace(const std::string& preset, const char* newValue)
    {
        value = newValue;
        list.ReplacePreset(*Find(preset), manager.MakeReplacement(*Find(preset)));
    }
};

struct WebServiceTest : testing::Test
{
    TemporaryFolder folder;
    WebService service{folder.GetPath()};
    const ZyWebService address = service.GetAddress();
};
} // namespace

TEST_F(WebServiceTest, UsersGetWhatOthersMakeAndNothingThatTheyDeleted)
{
    User ann(R"(<Directory Name="Drums"><preset name="Kick" value="1"/><preset name="Hat" value="2"/></Directory>)"),
        ben(R"(<Directory Name="Voice"><preset name="Lead" value="3"/></Directory>)");
    ann.Exchange(address);
    EXPECT_EQ(ben.Exchange(address), "Voice(Lead=3) Drums(Kick=1 Hat=2)");
    EXPECT_EQ(ann.Exchange(address), "Drums(Kick=1 Hat=2) Voice(Lead=3)");

    // What each has sent comes back from the service only now.
    ann.Delete("Drums/Hat");
    ann.Rename("Drums", "Beats");
    ann.DeleteFolder("Voice");
    ben.Replace("Voice/Lead", "4");
    ben.Rename("Voice", "Song");
    ben.Replace("Drums/Kick", "5");
    EXPECT_EQ(ben.Exchange(address), "Song(Lead=4) Drums(Kick=5 Hat=2)");
    EXPECT_EQ(ann.Exchange(address), "Beats(Kick=1) Drums(Kick (2)=5) Song(Lead=4)");
    for (int round = 0; round < 2; ++round)
    {
        EXPECT_EQ(ben.Exchange(address), "Song(Lead=4) Drums(Kick=5 Hat=2)");
        EXPECT_EQ(ann.Exchange(address), "Beats(Kick=1) Drums(Kick (2)=5) Song(Lead=4)");
    }
    EXPECT_EQ(User("").Exchange(address), "Drums(Kick=1 Hat=2 Kick (2)=5) Voice(Lead=3) Song(Lead=4)");
}

TEST_F(WebServiceTest, NothingComesBackOrTwiceWhenItsAnswerIsLost)
{
    const User ann(R"(<preset name="Kick" value="1"/><preset name="Hat" value="2"/>)"), ben("");
    const TestServer loser("answer = __import__('urllib.request').request.urlopen('http://" + address.host.ToUTF8() +
                           "' + path, posted).read()\nif form[1] == ('cmd', 'receive'):\n    reply(answer)");
    EXPECT_THROW(ann.Exchange({loser.GetHost(), ""}), ZyException);
    ann.Delete("Kick");
    EXPECT_EQ(ann.Exchange(address), "Hat=2");
    EXPECT_EQ(ben.Exchange(address), "Kick=1 Hat=2");
}

TEST_F(WebServiceTest, TwoProgramsOfOneUserExchangeAtOnce)
{
    const User ann(""), ben(R"(<preset name="Lead" value="1"/>)");
    ann.Exchange(address, [&](int steps) {
        if (steps != 2)
            return;
        ben.Exchange(address);
        EXPECT_EQ(ann.Exchange(address), "Lead=1");
    });
    ann.Delete("Lead");
    EXPECT_EQ(ann.Exchange(address), "");
}

TEST_F(WebServiceTest, NewPresetsReachEverybodyAfterABackupHasComeBack)
{
    const User ann(R"(<preset name="Kick" value="1"/>)"), ben(R"(<preset name="Hat" value="2"/>)"),
        cleo(R"(<preset name="Lead" value="3"/>)");
    ann.Exchange(address);
    const auto list = folder.GetPath() / "presets" / "Test.xml";
    copy_file(list, folder.GetPath() / "backup");
    ben.Exchange(address);
    EXPECT_EQ(ann.Exchange(address), "Kick=1 Hat=2");

    rename(folder.GetPath() / "backup", list);
    std::this_thread::sleep_for(2s); // Numbers follow the clock.
    cleo.Exchange(address);
    EXPECT_EQ(ann.Exchange(address), "Kick=1 Hat=2 Lead=3");
}

TEST_F(WebServiceTest, NobodyShutsOutTheOthers)
{
    const auto send = [this](const std::string& items) {
        ZyXMLItem data;
        const std::string document = "<list>" + items + "</list>";
        ZyEncodeCompressedHexBlock(data, std::as_bytes(std::span(document)), true);
        ZyHTTPStream request;
        request.OpenPost(ZySplitURL(address.GetPage("zyonlinepresetexchange.php")),
                         {{"id", "Test"}, {"cmd", "send"}, {"data", data.GetText()}});
        request.Request(); // Which may be refused.
    };
    const auto makePreset = [](const std::string& digits) {
        return R"(<preset name="A" compressed="1">)" + digits + "</preset>";
    };
    const auto makeFolder = [](const std::string& name) { return R"(<Directory Name=")" + name + R"("/>)"; };
    std::string accents;
    for (int i = 0; i < 100'000; ++i)
        accents += "\u0301\u0323";

    send(makeFolder(std::string(9 << 20, 'A')));
    send(makeFolder(accents));
    for (const char first : {'1', '2', '3'})
        send(makePreset(first + std::string(24 << 20, '0')));
    for (int count = 1 << 15; count > 0; count /= 2) // Would fill room of any size.
    {
        std::string presets;
        for (int i = 0; i < count; ++i)
            presets += makePreset(std::to_string(count + i));
        send(presets);
    }

    const User ann(R"(<preset name="Lead" value="1"/>)"), ben("");
    for (const User* const user : {&ann, &ben})
        ZyPresetExchange{user->LogIn(), address}.Run();
    EXPECT_TRUE(ben.list.Read()->FindSubItemWithAttribute("preset", "name", "Lead"));
}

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
