#include "core/ZyDateTime.h"
#include "core/ZyException.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyMemoryStream.h"
#include "io/crypto/ZyMD5Stream.h"
#include "io/network/ZySendNote.h"
#include "support/TemporarySettings.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

namespace
{
ZyString GetAnswer(const ZyNote& note, const ZyWebService& service)
{
    try
    {
        ZySendNote(note, service);
    }
    catch (const ZyException& exception)
    {
        return exception.GetMessage();
    }
    return "accepted";
}
} // namespace

TEST(SendNote, NotesAndPresetsArrive)
{
    TestServer server("reply('')");
    const ZyWebService service{server.GetHost(), "/prefix", 0x10000001};
    const ZyString check = ZyString::FromInteger(static_cast<std::int32_t>(ZyDateTime::NowUTC().year * 0x10000001u));
    const auto getHash = [&](const char* subjectAndEmail) {
        return "hash=" + ZyComputeMD5Text(check + subjectAndEmail).ToUTF8() + "\n";
    };
    EXPECT_EQ(GetAnswer({"Question", "me@home", "Höhe?\n", "", "not sent"}, service), ZyString("accepted"));
    EXPECT_EQ(server.GetForm(), "email=me@home\ntext=Höhe?\n\nsubject=Question\n" + getHash("Questionme@home"));
    EXPECT_EQ(server.GetRequest().substr(0, 34), "POST /prefix/submitnoteprog.php HT");

    ZyMemoryStream preset;
    preset.WriteString("<ä>");
    EXPECT_EQ(GetAnswer(ZyMakePresetNote({"Me", "", "", "Bright"}, preset, "PRESET", "a b.xml"), service),
              ZyString("accepted"));
    EXPECT_EQ(server.GetForm(), "email=\ntext=TESTING PRESET\nName: Me\nNotes: Bright\n\nsubject=PRESET\n" +
                                    getHash("PRESET") + "attachementname=a b.xml\nattachementhex=3CC3A43E\n");
}

TEST(SendNote, RefusalsThrowTheirText)
{
    TestServer server(R"(
answers = {'text': ('Too long.\r\n', '200 OK'), 'page': ('No such page', '404 Not Found'), 'none': ('', '500 Error')}
reply(*answers[form[1][1]]))");
    const ZyWebService service{server.GetHost(), ""};
    EXPECT_EQ(GetAnswer({"", "", "text"}, service), ZyString("Too long.\n"));
    EXPECT_EQ(GetAnswer({"", "", "page"}, service), ZyString("No such page"));
    EXPECT_EQ(GetAnswer({"", "", "none"}, service), ZyString("The web service refused the note (status 500)."));
}

TEST(SendNote, TheServiceIsASetting)
{
    const TemporarySettings folder;
    EXPECT_EQ(GetAnswer({}, ZyWebService::Load()),
              ZyString("This copy knows no web service. The README says how to set one up."));
    std::filesystem::create_directory(folder.GetPath() / "Tarvelon");
    ZyConfigurationFile::ForAllPlugins().Change([](ZyXMLItem& settings) {
        settings.SetAttribute("WebServiceHost", "www:8080");
        settings.SetAttribute("WebServicePath", "/prefix");
        settings.SetAttribute("WebServiceCheckFactor", "-7");
    });
    EXPECT_EQ(ZyWebService::Load().GetPage("page"), ZyString("http://www:8080/prefix/page"));
    EXPECT_EQ(ZyWebService::Load().checkFactor, -7);
}

TEST(SendNote, TheServiceIsFoundHoweverItsAddressIsWritten)
{
    for (const auto& [host, path, page] : {std::tuple("www", "", "http://www/page"),
                                           {"www", "a/b", "http://www/a/b/page"},
                                           {"http://www:8080/", "/a/", "http://www:8080/a/page"},
                                           {" HTTP://www", "/", "HTTP://www/page"}})
        EXPECT_EQ((ZyWebService{host, path}.GetPage("page")), ZyString(page));
    EXPECT_THROW((ZyWebService{"/", ""}.GetPage("page")), ZyException);
}
