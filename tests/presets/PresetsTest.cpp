#include "core/ZyRandom.h"
#include "core/text/ZyEncoding.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"
#include "presets/PresetHome.h"
#include "presets/ZyMakePresetSubmission.h"
#include "presets/ZyPresetElements.h"
#include "presets/ZyPresetExchange.h"
#include "presets/ZyPresetRandomizer.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/TestData.h"
#include "support/TestServer.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>

#include <sys/resource.h>

#include <map>

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::Not;

namespace
{
struct Presets : testing::Test, PresetHome
{
    static const ZyXMLItem& At(const ZyListedItem& parent, std::size_t index) { return *parent->GetSubItems()[index]; }

    static bool AskPeer(const std::string& command, const std::filesystem::path& first,
                        const std::filesystem::path& second = {})
    {
        const std::string line = command + " " + first.string() + " " + second.string();
        return std::system(("python3 '" + GetTestData("presets/peer.py") + "' " + line).c_str()) == 0;
    }
};

auto Fails(const char* text) { return testing::ThrowsMessage<ZyException>(HasSubstr(text)); }

constexpr const char* threePresets = R"(<Directory Name="F"><preset name="C" value="3"/></Directory>
                                        <preset name="A" value="1"/><preset name="B" value="2"/>)";

std::vector<std::string> GetNames(const auto& items)
{
    std::vector<std::string> names;
    for (const ZyXMLItem* item : items)
        names.push_back(item->GetAttribute("name").ToUTF8());
    return names;
}

ZyXMLItem& AddPreset(ZyXMLItem& folder, const char* name)
{
    ZyXMLItem& preset = folder.AddSubItem("PRESET");
    preset.SetAttribute("name", name);
    preset.SetAttribute("value", "1");
    preset.AddSubItem("inner").SetText("text");
    return preset;
}
} // namespace

TEST(PresetElements, AreCollectedAndCompressedInPlace)
{
    ZyXMLItem root("presets");
    ZyXMLItem original;
    original.CopyFrom(AddPreset(root, "A"));
    AddPreset(root.AddSubItem("Directory"), "B");
    AddPreset(root, "C").SetAttribute("compressed", "0");
    root.AddSubItem("Presets").SetAttribute("name", "D");
    EXPECT_THAT(GetNames(ZyCollectPresets(root)), testing::ElementsAre("A", "C", "B"));

    EXPECT_EQ(ZyCompressPresets(root), 2);
    EXPECT_EQ(ZyCompressPresets(root), 0);
    const ZyXMLItem& compressed = *ZyCollectPresets(root).front();
    EXPECT_EQ(compressed.GetAttributes(), (std::vector<ZyAttribute>{{"compressed", "1"}, {"name", "A"}}));
    EXPECT_TRUE(compressed.GetSubItems().empty());
    const ZyXMLItem restored = ZyXML::ReadHexText(compressed);
    EXPECT_EQ(restored.GetAttributes(), original.GetAttributes());
    EXPECT_EQ(restored.GetRequiredSubItem("inner").GetText(), ZyString("text"));

    root.AddSubItem("preset");
    AddPreset(root, "E");
    EXPECT_EQ(ZyCompressPresets(root), 0);
}

TEST(PresetElements, LargeOnesComeBack)
{
    ZyXMLItem root("presets");
    ZyXMLItem& preset = AddPreset(root, "A");
    const ZyString letters = std::string(static_cast<std::size_t>(ZyXML::settingsLimits.bytes), 'a');
    preset.SetAttribute("letters", letters);
    EXPECT_EQ(ZyCompressPresets(root), 1);
    EXPECT_EQ(ZyGetPresetContent(preset).GetAttribute("letters"), letters);
}

TEST(PresetMix, CrossesWhatBothHaveAndAddsSomeOfTheRest)
{
    ZyRandomSeed::GetGenerator().Seed(1);
    std::map<std::string, int> counts;
    constexpr int rounds = 4000;
    for (int round = 0; round < rounds; ++round)
    {
        ZyXMLItem a("a"), b("b");
        a.AddSubItem("both").SetAttribute("from", "a");
        ZyXMLItem& match = b.AddSubItem("BOTH");
        match.SetAttribute("from", "b");
        b.AddSubItem("other").AddSubItem("inner");
        b.SetAttribute("attribute", "1");
        b.SetText("text");
        ZyMergeSettings(a, b);

        EXPECT_EQ(b.FindSubItem("both"), nullptr);
        EXPECT_NE(b.FindSubItem("other"), nullptr);
        const ZyXMLItem& both = *a.GetSubItems().front();
        counts["replaced"] += both.GetName() == ZyString("BOTH");
        counts["from b"] += both.GetAttribute("from") == ZyString("b");
        counts["text"] += a.GetText() == ZyString("text");
        counts["attribute"] += a.HasAttribute("attribute");
        if (const ZyXMLItem* other = a.FindSubItem("other"))
        {
            ++counts["other"];
            EXPECT_TRUE(other->GetSubItems().empty());
        }
    }
    for (const auto& [what, share] : {std::pair("replaced", 1.0 / 8), std::pair("from b", 1.0 / 2),
                                      std::pair("text", 0.5), std::pair("attribute", 0.5), std::pair("other", 0.5)})
        EXPECT_NEAR(counts[what] / static_cast<double>(rounds), share, 0.05) << what;
}

TEST(PresetMix, WithoutRecursionSubItemsStayWhole)
{
    for (int round = 0; round < 100; ++round)
    {
        ZyXMLItem own("root"), other("root");
        own.AddSubItem("part").SetAttribute("own", "1");
        other.AddSubItem("part").SetAttribute("other", "1");
        ZyMergeSettings(own, other, false);
        ASSERT_EQ(own.GetRequiredSubItem("part").GetAttributes().size(), 1u);
    }
}

TEST_F(Presets, ChangesFindTheirPlaceAfterOthersHaveChangedTheList)
{
    Write(threePresets);
    const ZyListedItem seen = list.Read(); // Not yet compressed, as the file soon is.
    list.DeletePreset(At(seen, 1));
    list.AddFolder(*seen, "G");
    const ZyListedItem replaced = list.ReplacePreset(At(seen, 2), Make("B", "4"));
    EXPECT_EQ(ZyGetPresetIndex(*replaced), 0);
    EXPECT_TRUE(replaced->HasAttribute("compressed"));
    EXPECT_EQ(ZyGetPresetIndex(*list.AddPreset(At(seen, 0), Make("D", "5"))), 2);
    list.RenameFolder(At(seen, 0), "H");
    EXPECT_EQ(Describe(), "H(C=3 D=5) B=4 G()");

    EXPECT_THAT([&] { list.DeletePreset(At(seen, 1)); }, Fails("The preset has been changed or deleted"));
    EXPECT_THAT([&] { list.ReplacePreset(At(seen, 2), Make("B", "6")); }, Fails("The preset has been changed"));
    EXPECT_THAT([&] { list.AddPreset(At(seen, 0), Make("E", "7")); }, Fails("The folder has been renamed"));
    EXPECT_EQ(Describe(), "H(C=3 D=5) B=4 G()");
}

TEST_F(Presets, NoFolderIsEmptiedThatHoldsWhatTheUserHasNotSeen)
{
    Write(threePresets);
    const ZyListedItem seen = list.Read();
    list.AddPreset(At(seen, 0), Make("New", "9"));
    EXPECT_THAT([&] { list.DeleteFolder(At(seen, 0)); }, Fails("The content of the folder has been changed"));
    EXPECT_THAT([&] { list.ImportFolder(*seen, ZyXMLItem("empty")); }, Fails("The content of the folder"));
    list.DeleteFolder(At(list.Read(), 0));
    EXPECT_EQ(Describe(), "A=1 B=2");
}

TEST_F(Presets, NamesakesAreToldApart)
{
    Write(R"(<Directory Name="F"><preset name="A" value="1"/></Directory>
             <Directory Name="F"><preset name="A" value="2"/><preset name="A" value="3"/></Directory>)");
    const ZyListedItem seen = list.Open();
    list.AddPreset(At(seen, 1), Make("B", "4"));
    list.DeletePreset(*At(seen, 1).GetSubItems()[1]);
    EXPECT_EQ(Describe(), "F(A=1) F(A=2 B=4)");
    list.DeleteFolder(At(seen, 0));
    EXPECT_THROW(list.RenameFolder(At(seen, 0), "Wrong"), ZyException);
    EXPECT_EQ(Describe(), "F(A=2 B=4)");
}

TEST_F(Presets, ThreeProcessesLoseNothing)
{
    constexpr int count = 200;
    const ZyListedItem top = list.Read();
    const auto start = [&](const char* name, bool deletes) {
        const pid_t child = fork();
        if (child != 0)
            return child;
        for (int number = 0; number < count; ++number)
            if (const ZyListedItem added = list.AddPreset(*top, Make(name, ZyString::FromInteger(number))); deletes)
                list.DeletePreset(*added);
        _exit(0);
    };
    for (const pid_t child : {start("A", false), start("B", false), start("C", true)})
    {
        int status = 1;
        waitpid(child, &status, 0);
        EXPECT_EQ(status, 0);
    }

    std::map<std::string, int> next;
    const ZyListedItem result = list.Read();
    for (const ZyXMLItem* const preset : ZyCollectPresets(*result))
        ASSERT_EQ(ZyGetPresetContent(*preset).GetAttributeInt("value"), next[preset->GetAttribute("name").ToUTF8()]++);
    EXPECT_EQ(next, (std::map<std::string, int>{{"A", count}, {"B", count}}));
}

TEST_F(Presets, AProcessKilledAtAnyPointLosesNothing)
{
    int point = 1;
    for (bool isKilled = true; isKilled; ++point)
    {
        const TemporarySettings home; // What earlier rounds left behind would make each save longer.
        Write(threePresets);
        const ZyListedItem top = list.Read();
        isKilled = KillAtSystemCall(point, [&] { list.AddPreset(*top, Make("D", "4")); });
        const std::string left = Describe(*list.AddPreset(*list.Read(), Make("E", "5"))->GetParent());
        ASSERT_TRUE(left == "F(C=3) A=1 B=2 D=4 E=5" || (isKilled && left == "F(C=3) A=1 B=2 E=5")) << left;
    }
    EXPECT_GT(point, 20);
}

TEST_F(Presets, AFullDiskLosesNothingAndLetsPresetsBeLoaded)
{
    Write(threePresets);
    const int status = Fork([&] {
        std::signal(SIGXFSZ, SIG_IGN);
        const rlimit limit{100, 100};
        setrlimit(RLIMIT_FSIZE, &limit);
        const ZyListedItem top = list.Open();
        _exit(testing::Value([&] { list.AddPreset(*top, Make("D", "4")); }, Fails("Probably disk full.")) ? 0 : 1);
    });
    EXPECT_EQ(status, 0);
    EXPECT_EQ(Describe(), "F(C=3) A=1 B=2");
}

TEST_F(Presets, AListCutOffAnywhereIsSetAside)
{
    Write(threePresets);
    const ZyListedItem seen = list.Read();
    const std::string whole = ReadFile(GetFile()), kept = GetFile().string() + ".damaged";
    for (std::size_t length = 0; length < whole.size(); ++length)
    {
        SCOPED_TRACE(length);
        std::ofstream(GetFile()) << whole.substr(0, length);
        ASSERT_FALSE(manager.StepPreset(1));
        ASSERT_THAT([&] { length % 2 ? list.Open() : list.AddFolder(*seen, "G"); }, Fails(kept.c_str()));
        ASSERT_EQ(ReadFile(kept), whole.substr(0, length));
        std::filesystem::remove(kept);
    }
    EXPECT_EQ(Describe(*list.Open()), "");
}

TEST_F(Presets, AnOldListIsMergedOnceAndKept)
{
    const std::filesystem::path old = folder.GetPath() / "Testpresets.xml";
    const char* const text = R"(<old><preset name="a" value="8"/><preset name="N" value="9"/>
        <Directory Name="f"><preset name="M" value="7"/></Directory></old>)";
    std::ofstream(old) << text;
    EXPECT_EQ(Describe(*list.Open()), "");
    Write(threePresets);
    EXPECT_EQ(Describe(*list.Open()), "F(C=3 M=7) A=1 B=2 N=9");
    EXPECT_EQ(At(list.Open(), 3).GetAttribute("ExchangeIndex"), "0");
    EXPECT_FALSE(exists(old));
    EXPECT_EQ(ReadFile(old.string() + ".imported"), text);
}

TEST_F(Presets, WhoOnlyReadsAlsoSeesAnOldList)
{
    std::ofstream(folder.GetPath() / "Testpresets.xml") << R"(<old><preset name="N" value="9"/></old>)";
    Write(threePresets);
    EXPECT_EQ(Describe(*list.Read()), "F(C=3) A=1 B=2 N=9");
}

TEST_F(Presets, AnOldListMayHoldPresetsAndFoldersWithoutNames)
{
    const std::filesystem::path old = folder.GetPath() / "Testpresets.xml";
    Write(R"(<preset value="1"/><preset name="A" value="2"/><Directory><preset value="3"/></Directory>)");
    for (const char* const round : {"first", "again"})
    {
        std::ofstream(old) << R"(<old><preset value="1"/><preset value="4"/><preset name="" value="5"/>
            <preset name="B" value="6"/><Directory><preset value="3"/><preset value="7"/></Directory></old>)";
        EXPECT_TRUE(manager.StepPreset(1));
        EXPECT_EQ(Describe(), "=1 A=2 (=3 =7) =4 =5 B=6") << round;
        EXPECT_FALSE(exists(old));
    }
}

TEST_F(Presets, StepsGoAroundAndPastDamage)
{
    EXPECT_FALSE(manager.StepPreset(1));
    Write(R"(<Directory Name="F"><preset name="D" value="4"/></Directory>
             <preset name="A" value="1" CurrentPresetIndex="2"/><preset name="B" compressed="1">7Z</preset>
             <preset name="C" value="bad"/><preset name="E" value="5"/>)");
    for (const auto& [from, step, index, expected] : {std::tuple(0, 1, 3, "5"),
                                                      {3, -1, 0, "1"},
                                                      {0, -1, 4, "4"},
                                                      {4, 1, 0, "1"},
                                                      {-1, -1, 3, "5"},
                                                      {-501, -1, 0, "1"},
                                                      {0x7FFFFFFF, 1, 3, "5"}})
    {
        manager.SetCurrent({from});
        EXPECT_TRUE(manager.StepPreset(step));
        EXPECT_EQ(manager.GetCurrent().index, index) << from;
        EXPECT_EQ(value, expected);
        EXPECT_FALSE(loaded.HasAttribute("CurrentPresetIndex"));
    }
    Write(R"(<preset name="C" value="bad"/>)");
    EXPECT_THAT([&] { manager.StepPreset(1); }, Fails("Bad value."));
    EXPECT_EQ(manager.RandomizeWithPresets(), 0);
}

TEST_F(Presets, TheCurrentOneIsKnownByWhatItHolds)
{
    Write(threePresets);
    manager.LoadPreset(At(list.Read(), 2)); // Not yet compressed, as the file soon is.
    list.DeletePreset(At(list.Read(), 1));
    const ZyCurrentPreset stored = manager.GetCurrent();
    ZyXMLItem settings;
    stored.StoreToXml(settings);
    manager.LoadPreset(At(list.Read(), 1));
    ZyCurrentPreset restored;
    restored.LoadFromXml(settings);
    manager.SetCurrent(restored);
    ZyListedItem top = list.Read();
    EXPECT_EQ(manager.FindCurrent(*top), &At(top, 1));
    EXPECT_TRUE(manager.StepPreset(1));
    EXPECT_EQ(value, "3");

    manager.SetCurrent({0, restored.mark});
    top = list.ReplacePreset(At(top, 1), Make("B", "7"));
    EXPECT_EQ(manager.FindCurrent(ZyGetTopFolder(*top)), top.get()) << "others have replaced it";

    Write(R"(<preset name="A"/><preset name="B"/><Directory Name="Copies"><preset name="A"/></Directory>)");
    manager.LoadPreset(*At(list.Read(), 2).GetSubItems().front());
    list.DeletePreset(At(list.Read(), 1));
    top = list.Read();
    EXPECT_EQ(manager.FindCurrent(*top), At(top, 1).GetSubItems().front());
}

TEST_F(Presets, WhatHoldsNoPresetsIsNoArchive)
{
    const std::filesystem::path file = folder.GetPath() / "saved.zypresets";
    const auto read = [&](const char* document) {
        std::ofstream(file) << document;
        return GetFailure([&] { manager.ReadArchive(ZyFile::FromNative(file)); }, ZyErrorCode::Data);
    };
    for (const char* const foreign :
         {"<!DOCTYPE html><html><head><title>404</title></head><body><p>Not found</p></body></html>",
          "<Error>Access denied</Error>", "<feed><entry><preset name=\"A\"/></entry></feed>"})
        EXPECT_EQ(read(foreign), "File \"" + file.string() + "\" holds no presets.") << foreign;
    for (const char* const archive :
         {"<Directory Name=\"Empty\"/>", "<list><directory/></list>",
          "<list><made-by>a later version</made-by><Preset name=\"A\" value=\"1\"/></list>"})
        EXPECT_EQ(read(archive), "no failure") << archive;
}

TEST_F(Presets, WhatIsImportedReadsBackAsItIsShown)
{
    const std::filesystem::path file = folder.GetPath() / "saved.zypresets";
    const auto import = [&](std::u16string_view items) {
        const ZyString document = u"<list>" + std::u16string(items) + u"</list>";
        std::ofstream(file) << "\xFF\xFE" << ZyEncoding::GetCodec("utf-16").Encode(document);
        return list.ImportFolder(*list.Read(), manager.ReadArchive(ZyFile::FromNative(file)).list);
    };
    Write(threePresets);
    EXPECT_THAT([&] { import(u"<Directory Name='G' \uFEFF='1'/>"); }, Fails("Invalid file contents."));
    EXPECT_EQ(Describe(), "F(C=3) A=1 B=2");
    const ZyListedItem shown = import(u"<preset name='\uFEFFA&#xFEFF;\x01\xFFFF' value='1' x\uFEFF='1'/>"
                                      u"<Directory Name='\xD800' \xDC00='1'/><preset name='B' value='2'/>");
    EXPECT_TRUE(*shown == *list.Read());
    list.DeletePreset(At(shown, 0));
    list.DeleteFolder(At(shown, 1));
    EXPECT_EQ(Describe(), "B=2");
}

TEST_F(Presets, ListsThatNameTheirKindAreImportedHoweverTheirVersionCalledItsSettings)
{
    const ZyString file = ZyFile::FromNative(folder.GetPath() / "saved.zypresets");
    const auto read = [&](const std::string& root, const char* preset) {
        std::ofstream(ZyFile::ToNative(file)) << "<" + root + ">" + preset + "</" + root + ">";
        return GetFailure([&] { manager.ReadArchive(file); });
    };
    const char* const older = "<preset name='A' level='1'/>";
    for (const char* const root : {"Testpresets", "Testpresetspresets"}) // Windows of other versions say it twice.
        EXPECT_EQ(read(root, older), "no failure") << root;
    EXPECT_THAT(read("Otherpresets", older), HasSubstr("no presets of this kind"));
    const char* const alike = "<preset name='A' value='1'/>";
    EXPECT_THAT(read("Otherpresets", alike), HasSubstr("no presets of this kind"));
    EXPECT_THAT(read("Otherpresets", ""), HasSubstr("no presets of this kind"));
    EXPECT_EQ(read("presets", alike), "no failure") << "An exchange has begun it.";
    EXPECT_THAT(read("Testpresets", "<preset name='A' compressed='1'>7Z</preset>"),
                HasSubstr("no presets of this kind"));
    const char* const larger = "<preset name='A' value='1' gain='2' slope='3' Mode='4' View='5'/>";
    EXPECT_THAT(read("Directory", larger), HasSubstr("no presets of this kind")) << "though it has all that ours have";
}

TEST_F(Presets, ArchivesLeaveOutWhatIsTooLarge)
{
    const std::filesystem::path file = folder.GetPath() / "saved.zypresets";
    const std::string large = "<preset name=\"Large\" value=\"" + std::string(5'000'000, 'a') + "\"/>";
    const auto read = [&](const std::string& items) {
        std::ofstream(file) << "<list>" << items << "</list>";
        return manager.ReadArchive(ZyFile::FromNative(file));
    };
    const ZyForeignPresets archive = read(large + threePresets + large);
    EXPECT_EQ(archive.leftOut, 2);
    EXPECT_EQ(Describe(archive.list), "F(C=3) A=1 B=2");
    EXPECT_THAT([&] { read(large); }, Fails("are too large"));
}

TEST_F(Presets, OfACompressedOneOnlyItsTextIsTaken)
{
    const std::string inner = Repeat("<preset name='B' value='2'/>", 20);
    const std::string document =
        "<list>" + Repeat("<preset name='A' compressed='1'>78" + inner + "</preset>", 48'000) + "</list>";
    EXPECT_TRUE(SucceedsWithin(100 << 20, [&] {
        auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(document)));
        const ZyForeignPresets archive(stream);
        const auto isPlain = [](const auto& preset) {
            return preset->GetText() == ZyString("78") && preset->GetSubItems().empty();
        };
        return archive.list.GetSubItems().size() == 48'000 && std::ranges::all_of(archive.list.GetSubItems(), isPlain);
    }));
}

TEST_F(Presets, ThoseWithoutANameDoNotFillTheMemory)
{
    constexpr std::size_t parts = 100'000;
    const std::string document = "<list>" + Repeat("<preset>" + Repeat("<a/>", parts) + "</preset>", 20) + "</list>";
    EXPECT_TRUE(SucceedsWithin(100 << 20, [&] {
        auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(document)));
        const ZyForeignPresets archive(stream);
        const auto isWhole = [](const auto& preset) {
            return ZyGetPresetContent(*preset).GetSubItems().size() == parts;
        };
        return archive.list.GetSubItems().size() == 20 && std::ranges::all_of(archive.list.GetSubItems(), isWhole);
    }));
}

TEST_F(Presets, PythonAndWeReadEachOthersListsAndArchives)
{
    const std::filesystem::path theirs = folder.GetPath() / "theirs", ours = folder.GetPath() / "ours.zypresets";
    ASSERT_TRUE(AskPeer("write", theirs));
    copy_file(theirs, GetFile());
    const ZyListedItem top = list.Open();
    EXPECT_TRUE(At(top, 0).HasAttribute("compressed"));
    EXPECT_TRUE(AskPeer("same", theirs, GetFile()));

    const ZyXMLItem archive = ZyXML::ReadFile(ZyFile::FromNative(theirs));
    list.ExportFolder(*list.ImportFolder(*list.AddFolder(*top, "Guest"), archive), ZyFile::FromNative(ours));
    EXPECT_TRUE(AskPeer("same", theirs, ours));
}

TEST_F(Presets, PythonMixesTheSameSettingsFromTheSameSeed)
{
    ASSERT_TRUE(AskPeer("write", GetFile()));
    const std::filesystem::path path = folder.GetPath() / "mixes";
    for (const char* const renamed : {"Randomizer Multi", "Randomizer", ""})
    {
        ZyXMLItem mixes("mixes");
        for (std::uint32_t round = 0; round < 40; ++round)
        {
            ZyXMLItem& mix = mixes.AddSubItem("mix");
            mix.SetAttributeInt("seed", round * 2'654'435'761u);
            ZyRandomSeed::GetGenerator().Seed(round * 2'654'435'761u);
            mix.SetAttributeInt("variety", manager.RandomizeWithPresets());
            mix.AddSubItem({}).CopyFrom(loaded);
        }
        ZyXML::WriteFile(mixes, ZyFile::FromNative(path));
        EXPECT_TRUE(AskPeer("mixed", GetFile(), path)) << renamed;
        const ZyListedItem top = list.Read();
        if (const ZyXMLItem* const special = top->FindSubItemWithAttribute("Directory", "Name", renamed))
            list.RenameFolder(*special, "Plain");
    }
}

namespace
{
/// The answers are Python, in which packed() makes a reply of a list's items.
struct Exchange : Presets
{
    static std::string MakeAnswer(const std::string& toReceive, const std::string& toSend)
    {
        return R"(
def packed(items, encoding='utf-8'):
    return __import__('zlib').compress(f'<r>{items}</r>'.encode(encoding)).hex().upper()
new = '<preset name="New" value="9" ExchangeIndex="4"/>'
news = packed(new)
if path == '/zyonlinepresetexchange.php' and form == [('id', 'Test'), ('cmd', 'receive')]:
    )" + toReceive +
               "\nelse:\n    " + toSend;
    }

    int Run(
        const std::string& toReceive, const std::string& toSend = "reply(' ok \\nmore')", std::stop_token stop = {},
        std::function<void(int)> onProgress = [](int) {})
    {
        const TestServer server(MakeAnswer(toReceive, toSend));
        const int added = ZyPresetExchange{list, {server.GetHost(), {}}, limits, onProgress}.Run(stop);
        const std::string form = server.GetForm(), start = "id=Test\ncmd=send\ndata=";
        sent = ZyXMLItem();
        if (ZyXMLItem data; form.starts_with(start))
        {
            data.SetText(ZyString(form.substr(start.size())).Trim());
            sent = ZyXML::ReadHexText(data);
        }
        return added;
    }

    /// On a busy machine the server needs long to pack what is too large.
    ZyTCPClient::Limits limits{.timeOut = 5min, .end = std::chrono::steady_clock::now() + 1h};
    ZyXMLItem sent;
};
} // namespace

TEST_F(Exchange, AddsWhatIsNewAndSendsWhatIsOwnOnce)
{
    std::ofstream(GetFile()) << R"(<list ExchangeIndex="3"><preset name="Bass" value="1"/><preset name="myPRESET"/>
        <Directory Name="Secret client"><preset name="Preset 1" value="2"/></Directory>
        <Directory Name="F"><Directory Name="G"><preset name="Kick" value="3"/></Directory></Directory></list>)";
    const char* const offer = R"(reply(packed('''<preset name="bass" value="5" ExchangeIndex="3"/>
        <preset name="Old" ExchangeIndex="2"/><Directory Name="f"><preset name="N" value="6" ExchangeIndex="7"/>
        </Directory><Directory Name="H"><preset name="M" value="7" ExchangeIndex="3"/></Directory>''')))";
    EXPECT_EQ(Run(offer), 2);
    EXPECT_EQ(Describe(sent), "Bass=1 F(G(Kick=3))");
    EXPECT_EQ(Describe(), "Bass=1 myPRESET= Secret client(Preset 1=2) F(G(Kick=3) N=6) H(M=7)");
    const ZyListedItem top = list.Read();
    EXPECT_EQ(top->GetAttribute("ExchangeIndex"), "8");
    EXPECT_FALSE(At(top, 1).HasAttribute("ExchangeIndex"));

    list.AddPreset(*top, Make("Later", "8"));
    EXPECT_EQ(Run(offer), 0);
    EXPECT_EQ(Describe(sent), "Later=8");
    EXPECT_EQ(Run(offer, "reply('Nothing is to be sent.')"), 0);
}

TEST_F(Exchange, TakesNothingThatIsMadeToHarm)
{
    const std::pair<const char*, const char*> cases[] = {
        {"new + '<preset name=\"Large\" value=\"' + 60_000_000 * 'a' + '\" ExchangeIndex=\"4\"/>'", "New=9"},
        {"1_300_000 * '<preset name=\"a\" ExchangeIndex=\"4\"/>'", ""},
    };
    for (const auto& [items, taken] : cases)
    {
        const TestServer server(MakeAnswer("reply(packed(" + std::string(items) + "))", "pass"));
        Write("");
        EXPECT_TRUE(SucceedsWithin(100 << 20, [&] {
            limits.answer = 32 << 20;
            GetFailure([&] { ZyPresetExchange{list, {server.GetHost(), {}}, limits}.Run(); });
            return true;
        }));
        EXPECT_EQ(Describe(), taken);
    }
}

TEST_F(Exchange, AFolderThatComesTwiceIsOne)
{
    Write(R"(<Directory Name="F"><preset name="A" value="1"/></Directory>)");
    EXPECT_EQ(Run(R"(reply(packed(2 * '''<Directory Name="f"><preset name="B" value="2" ExchangeIndex="1"/></Directory>
        <Directory Name="G"><preset name="C" value="3" ExchangeIndex="1"/></Directory>''')))"),
              2);
    EXPECT_EQ(Describe(), "F(A=1 B=2) G(C=3)");
}

TEST_F(Exchange, CanBeStoppedUntilTheListIsSaved)
{
    Write(R"(<preset name="Preset 1" value="1"/>)"); // There is nothing to send.
    std::stop_source stop;
    const auto stopAtLast = [&](int steps) {
        if (steps == 4)
            stop.request_stop();
    };
    EXPECT_THAT([&] { Run("reply(news)", "pass", stop.get_token(), stopAtLast); }, Fails("cancelled"));
    EXPECT_EQ(Describe(), "Preset 1=1");
}

TEST_F(Exchange, SendsAReplacedPresetAgain)
{
    Write(R"(<preset name="A" value="1" ExchangeIndex="0"/><preset name="B" value="2" ExchangeIndex="0"/>)");
    const ZyListedItem top = list.Open();
    value = "3";
    list.ReplacePreset(At(top, 0), manager.MakeReplacement(At(top, 0)));
    Run("reply(news)");
    EXPECT_EQ(Describe(sent), "A=3");
}

TEST_F(Exchange, LeavesWhatHasNoNameAtHome)
{
    Write(R"(<preset value="1"/><preset name="" value="2"/><preset name="A" value="3"/>
             <Directory><Directory Name="F"><preset name="B" value="4"/></Directory></Directory>)");
    EXPECT_EQ(Run("reply(news)"), 1);
    EXPECT_EQ(Describe(sent), "A=3");
    EXPECT_EQ(Describe(), "=1 =2 A=3 (F(B=4)) New=9");
    list.RenameFolder(At(list.Read(), 3), "G");
    Run("reply(news)");
    EXPECT_EQ(Describe(sent), "G(F(B=4))");
}

TEST_F(Exchange, BeginsAListWhereThereIsNone)
{
    EXPECT_EQ(Run("reply(news)"), 1);
    EXPECT_EQ(Describe(), "New=9");
    EXPECT_EQ(list.Read()->GetName(), "presets");
}

TEST_F(Exchange, KeepsAndDoesNotMarkWhatIsAddedWhileItSends)
{
    Write(R"(<preset name="A" value="1"/>)");
    const std::string add = "open('" + GetFile().string() +
                            R"(', 'w').write('<l><preset name="B" value="2"/><preset name="A" value="1"/></l>'))";
    EXPECT_EQ(Run("reply(news)", add + "; reply('OK')"), 1);
    EXPECT_EQ(Describe(), "B=2 A=1 New=9");
    EXPECT_FALSE(At(list.Read(), 0).HasAttribute("ExchangeIndex"));
    EXPECT_EQ(At(list.Read(), 1).GetAttribute("ExchangeIndex"), "0");
}

TEST_F(Exchange, BadRepliesChangeNoPreset)
{
    struct Case
    {
        const char *toReceive, *toSend, *complaint;
        bool isDueAgain;
    };
    const char* const noAccess = "Could not access the preset exchange server.";
    for (const Case& bad :
         {Case{"reply(news[:-2])", "pass", noAccess, false},
          {"reply(news[:-1])", "pass", noAccess, false},
          {"send('HTTP/1.0 200 OK\\r\\nContent-Length: 999\\r\\n\\r\\n' + news)", "pass", noAccess, false},
          {"reply(news, '500 Broken')", "pass", noAccess, false},
          {"reply(packed(''))", "pass", noAccess, false},
          {"reply(packed('<a/>' + ' ' * 70_000_000))", "pass", noAccess, false},
          {"reply(packed('<Directory Name=\"F\" \\uFEFF=\"1\"/>', 'utf-16'))", "pass", noAccess, false},
          {"reply(packed('<a>' * 9999 + '</a>' * 9999))", "pass", noAccess, false},
          {"send('HTTP/1.0 200 OK\\r\\n\\r\\n' + '0' * 70_000_000)", "pass", noAccess, false},
          {"reply(packed('<Directory Name=\"F\"><preset/></Directory>'))", "pass", "damaged", true},
          {"reply(packed('<preset name=\"N\" ExchangeIndex=\"2147483647\"/>'))", "pass", "damaged", true},
          {"reply(news)", "reply('OK.')", noAccess, true},
          {"reply(news)", "reply('')", noAccess, true}})
    {
        SCOPED_TRACE(bad.toReceive);
        Write(threePresets);
        EXPECT_THAT([&] { Run(bad.toReceive, bad.toSend); }, Fails(bad.complaint));
        EXPECT_EQ(Describe(), "F(C=3) A=1 B=2");
        EXPECT_THAT(ReadFile(GetFile()), Not(HasSubstr("ExchangeIndex")));
        EXPECT_EQ(ZyPresetExchange::IsDue(*list.Read(), ZyDateTime::Now(), 7), bad.isDueAgain);
    }
    limits.end = std::chrono::steady_clock::now() + 3s;
    EXPECT_THAT([&] { Run("send('HTTP/1.0 200 OK\\n\\n')\n    while True: send(100 * '0'); time.sleep(0.05)"); },
                Fails(noAccess));
    limits = {.timeOut = 100ms};
    EXPECT_THAT([&] { Run("time.sleep(60)"); }, Fails(noAccess));
}

TEST_F(Exchange, SetsADamagedListAsideAndSaysSo)
{
    for (const char* const answer : {"reply(news)", "reply('')"})
    {
        Write("<broken>");
        EXPECT_THAT([&] { Run(answer); }, Fails("Testpresets.xml.damaged")) << answer;
    }
    EXPECT_EQ(ReadFile(GetFile().string() + ".damaged"), "<list><broken></list>");
    EXPECT_EQ(Run("reply(news)"), 1);
}

TEST_F(Exchange, IsDueAfterAWeekOrWithoutADate)
{
    const ZyDateTime now = ZyDateTime::Parse("2020-03-08 12:00:00");
    for (const auto& [last, isDue] :
         {std::pair("2020-03-01 12:00:00", false), {"2020-03-01 11:59:59", true}, {"nonsense", true}})
    {
        ZyXMLItem top;
        top.SetAttribute("LastOnlineExchange", last);
        EXPECT_EQ(ZyPresetExchange::IsDue(top, now, 7), isDue) << last;
        EXPECT_TRUE(ZyPresetExchange::IsDue(top, now, 6)) << last;
    }
}

TEST_F(Presets, ASubmissionHoldsTheSettingsAndTheAuthor)
{
    value = "7";
    const ZyNote note = ZyMakePresetSubmission(manager, {"Ann", "", "ann.example", "Warm"});
    EXPECT_EQ(note.subject, "TEST (PRESET)");
    EXPECT_THAT(note.attachmentName.ToUTF8(), testing::MatchesRegex("Testpresets[0-9-]{10} [0-9:]{8}\\.xml"));
    ZyXMLItem digits;
    digits.SetText(note.attachment);
    const ZyXMLItem document = ZyXML::ReadHexText(digits);
    EXPECT_EQ(document.GetName(), "TESTINGPRESET");
    EXPECT_EQ(Describe(document), "TEST Ann=7 Ann()");
    const ZyXMLItem& author = document.GetRequiredSubItem("AUTHOR");
    EXPECT_EQ(author.GetAttributes(), (std::vector<ZyAttribute>{{"Name", "Ann"}, {"WWW", "ann.example"}}));
    EXPECT_EQ(author.GetText(), "Warm");
}
