// The editors of the test effect and of the product in windows of a host, with a user who clicks.

#include "host/ZyHostedPlugin.h"
#include "support/MainLoop.h"
#include "support/OrdinaryUser.h"
#include "support/ReadFile.h"
#include "support/TemporarySettings.h"
#include "support/VirtualDisplay.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <iostream>
#include <latch>
#include <random>
#include <ranges>
#include <thread>

#include <fcntl.h>

using namespace std::chrono_literals;

namespace
{
/// Reads what the process prints: the controls say there what happens to them.
class Output
{
public:
    Output() : m_terminal(dup(1))
    {
        int ends[2];
        if (pipe2(ends, O_NONBLOCK) != 0)
            throw std::runtime_error("No pipe for the output.");
        m_reader = ends[0];
        dup2(ends[1], 1);
        close(ends[1]);
    }
    /// Prints it after all when the test has failed: its reasons are in there too.
    ~Output()
    {
        Read();
        dup2(m_terminal, 1);
        if (testing::Test::HasFailure())
            std::cout << m_text << std::flush;
        close(m_terminal);
        close(m_reader);
    }
    Output(const Output&) = delete;
    Output& operator=(const Output&) = delete;

    /// True when a line came since the one that was taken last.
    bool Take(const std::string& line)
    {
        Read();
        const auto found = m_text.find(line + "\n", m_taken);
        if (found != std::string::npos)
            m_taken = found + line.size() + 1;
        return found != std::string::npos;
    }

private:
    void Read()
    {
        char buffer[256];
        for (ssize_t count; (count = read(m_reader, buffer, sizeof buffer)) > 0;)
            m_text.append(buffer, static_cast<std::size_t>(count));
    }

    std::string m_text;
    std::size_t m_taken = 0;
    int m_terminal, m_reader;
};

/// Instances with their editors, on the main thread of a host that never waits for the user.
class EditorInHost : public testing::TestWithParam<const char*>
{
protected:
    struct Instance
    {
        std::unique_ptr<ZyHostedPlugin> plugin;
        std::unique_ptr<ZyHostWindow> window;
    };

    EditorInHost()
    {
        setenv("ZY_GALLERY_PAGE", "Windows", 1);
        // With a style whose texts are as wide everywhere, each control has its place.
        setenv("XDG_DATA_DIRS", ZY_STEADY_DATA ":/usr/local/share:/usr/share", 1);
        m_display.StartWindowManager();
    }

    Instance& Add()
    {
        const auto make = GetParam() == std::string("Vst2") ? MakeVst2Plugin : MakeVst3Plugin;
        return *m_instances.emplace_back(new Instance{make(*m_library), nullptr});
    }

    void Open(Instance& instance)
    {
        ASSERT_TRUE(instance.plugin->HasEditor());
        const auto size = instance.plugin->GetEditorSize();
        EXPECT_GE(size.width, 800);
        EXPECT_GE(size.height, 450);
        instance.window = std::make_unique<ZyHostWindow>("host", size);
        instance.plugin->OpenEditor(*instance.window);
        Run(30s, [&] { return instance.window->IsFilled(); });
        Run(500ms);
    }

    void Close(Instance& instance)
    {
        instance.plugin->CloseEditor();
        instance.window = nullptr;
    }

    /// The host's own round, over and over.
    void Run(
        std::chrono::milliseconds time, const std::function<bool()>& isDone = [] { return false; })
    {
        const auto end = std::chrono::steady_clock::now() + time;
        while (!isDone() && std::chrono::steady_clock::now() < end)
        {
            for (const auto& instance : m_instances)
                if (instance->window)
                {
                    instance->window->Update();
                    if (m_isIdling)
                        instance->plugin->Idle();
                }
            if (m_eachRound)
                m_eachRound();
            std::this_thread::sleep_for(10ms);
        }
    }

    void Expect(const std::string& line)
    {
        bool came = false;
        Run(30s, [&] { return came = m_output.Take(line); });
        EXPECT_TRUE(came) << line << " never came";
    }

    void Input(const std::string& what)
    {
        int triesLeft = what.starts_with("search") ? 3 : 1; // It also fails when some window ends meanwhile.
        while (std::system(("timeout 60 xdotool " + what).c_str()) != 0)
            ASSERT_GT(--triesLeft, 0) << what;
        Run(150ms);
    }

    static bool IsShown(const std::string& title)
    {
        return std::system(("xdotool search --onlyvisible --name '^" + title + "$'").c_str()) == 0;
    }

    /// A window shows before it gets the keys.
    void AwaitKeyboard(const std::string& title)
    {
        const std::string hasIt = "name=$(xdotool getwindowfocus getwindowname) && [ \"$name\" = '" + title + "' ]";
        bool isThere = false;
        Run(30s, [&] { return isThere = std::system(hasIt.c_str()) == 0; });
        EXPECT_TRUE(isThere) << "\"" << title << "\" never got the keyboard";
    }

    void CloseWithKey(const std::string& title, const std::string& key)
    {
        AwaitKeyboard(title);
        Input("key " + key);
        Run(30s, [&] { return !IsShown(title); });
        EXPECT_FALSE(IsShown(title));
    }

    /// It is the only window beside those of the hosts.
    void AwaitMenu() { Input("search --sync --onlyvisible --class '^ZyTestEffect$'"); }

    /// Points count from the editor's corner.
    void Click(const Instance& instance, int x, int y)
    {
        MoveTo(instance, x, y);
        Input("click 1");
    }
    void MoveTo(const Instance& instance, int x, int y)
    {
        const auto corner = instance.window->GetPosition();
        Input("mousemove " + std::to_string(corner.x + x) + " " + std::to_string(corner.y + y));
    }

    void UnloadLibrary()
    {
        m_instances.clear();
        m_library.reset();
    }

    /// Waits until a window with that title shows, and clicks at a point of it.
    void ClickIn(const std::string& title, int x, int y)
    {
        Input("search --sync --onlyvisible --name '^" + title + "$' mousemove --window %1 " + std::to_string(x) + " " +
              std::to_string(y));
        Run(300ms); // The click that has closed another window blocks the next one for a moment.
        Input("click 1");
    }

    static void PlayBlock(const Instance& instance)
    {
        std::array<float, 64> samples{};
        instance.plugin->Process(std::array{samples.data()}, std::array{samples.data()}, 64);
    }

    void DragCorner(const Instance& instance)
    {
        const auto size = instance.window->GetSize();
        MoveTo(instance, size.width - 2, size.height - 2);
        Input("mousedown 1");
        MoveTo(instance, size.width + 48, size.height + 28);
        Input("mouseup 1");
        Run(30s, [&] {
            const auto now = instance.window->GetSize();
            return now.width > size.width + 46 && now.height > size.height + 26 &&
                   instance.plugin->GetEditorSize() == now;
        });
        EXPECT_NEAR(instance.window->GetSize().width, size.width + 50, 3);
        EXPECT_NEAR(instance.window->GetSize().height, size.height + 30, 3);
        EXPECT_EQ(instance.plugin->GetEditorSize(), instance.window->GetSize());
    }

    void ExpectGain(const Instance& instance, double position)
    {
        Run(30s, [&] { return std::abs(instance.plugin->GetParameter(0) - position) < 0.01; });
        EXPECT_NEAR(instance.plugin->GetParameter(0), position, 0.01);
    }

    TemporarySettings m_configuration;
    VirtualDisplay m_display{{"-screen", "0", "1280x1024x24"}};
    Output m_output;
    std::function<void()> m_eachRound;
    bool m_isIdling = true;
    std::unique_ptr<ZyPluginLibrary> m_library = std::make_unique<ZyPluginLibrary>(ZY_TEST_EFFECT);
    std::vector<std::unique_ptr<Instance>> m_instances;
};

constexpr int buttons = 285, one = 40, dialog = 350; ///< Where the gallery's buttons are.
constexpr int header = 15, bypass = 640, channelMode = 685, settings = 735, knobs = 47, gainDial = 22;
constexpr int slotsFromBottom = 17, slotC = 220, previousSlot = 705, copy = 750, paste = 780;
// Where the effect's own controls are.
constexpr int morphRow = 338, morphTracker = 260, advancedButton = 446, thirdPoint = 719, tenPercent = 467;
} // namespace

TEST_P(EditorInHost, OpensResizesClosesAndReopens)
{
    Instance& instance = Add();
    Open(instance);
    Click(instance, one, buttons);
    Expect("One clicked");
    DragCorner(instance);

    Close(instance);
    Open(instance);
    Click(instance, one, buttons);
    Expect("One clicked");
}

class HostWithAMainLoop : public EditorInHost
{
protected:
    MainLoop m_loop;
};

TEST_P(HostWithAMainLoop, IsToldFromThereWhenItNeverIdles)
{
    m_isIdling = false;
    m_eachRound = [&] { m_loop.Run(); };
    Instance& instance = Add();
    Open(instance);
    DragCorner(instance);
    MoveTo(instance, gainDial, knobs);
    Input("click 4");
    EXPECT_FALSE(instance.plugin->TakeEdits().empty());
    Close(instance);
    Run(50ms);
}

/// Ardour has such a thread, and crashes when it records what it is told there.
TEST_P(HostWithAMainLoop, IsToldOnlyThereWhenEditorsHaveAThreadOfTheirOwn)
{
    Instance& instance = Add();
    ZyHostedPlugin& plugin = *instance.plugin;
    std::latch isOpen(1);
    std::jthread editors([&](const std::stop_token& stop) {
        instance.window = std::make_unique<ZyHostWindow>("host", plugin.GetEditorSize());
        plugin.OpenEditor(*instance.window);
        isOpen.count_down();
        for (; !stop.stop_requested(); std::this_thread::sleep_for(1ms))
            plugin.Idle();
        Close(instance);
    });
    isOpen.wait();
    m_isIdling = false;
    Run(500ms);
    MoveTo(instance, gainDial, knobs);
    Input("mousedown 1 mousemove_relative -- 0 -6");
    std::vector<ZyHostedPlugin::Edit> edits;
    const auto hears = [&](auto kind) {
        Run(30s, [&] {
            m_loop.Run();
            std::ranges::copy(plugin.TakeEdits(), std::back_inserter(edits));
            return !edits.empty() && edits.back().kind == kind;
        });
        EXPECT_FALSE(edits.empty());
    };
    hears(ZyHostedPlugin::Edit::Change);
    editors = {}; // Closed in the middle of the gesture, which ends with it.
    hears(ZyHostedPlugin::Edit::End);
    EXPECT_EQ(std::ranges::count(edits, std::this_thread::get_id(), &ZyHostedPlugin::Edit::thread), std::ssize(edits));

    std::thread([&] { UnloadLibrary(); }).join();
    m_loop.Run(); // It may have been about to come back.
    EXPECT_FALSE(IsLibraryMapped("ZyTestEffect.so"));
}

TEST_P(EditorInHost, FillsTheWindowOfEachRecordedHostHoweverOftenItOpens)
{
    const std::pair<const char*, double> hosts[]{
        {"Ardour", 1}, {"Qtractor at 115 %", 1.1458}, {"Qtractor at 150 %", 1.5}};
    m_library = std::make_unique<ZyPluginLibrary>(ZY_BUNDLE);
    for (const auto& [name, scale] : hosts)
    {
        SCOPED_TRACE(name);
        Instance& instance = Add();
        for (int opening = 0; opening < 10; ++opening)
        {
            const ZyHostWindow::Size size = instance.plugin->GetEditorSize();
            EXPECT_EQ(size, (ZyHostWindow::Size{800, 450}));
            const bool isReady = opening % 2 == 0; // Before the editor comes.
            instance.window =
                std::make_unique<ZyHostWindow>("host", isReady ? size : ZyHostWindow::Size{820, 480}, scale);
            Run(30s, [&] { return instance.window->GetPosition().y > 0; }); // The window manager has framed it.
            Run(100ms);
            instance.plugin->OpenEditor(*instance.window);
            instance.window->SetSize(size);
            Run(30s, [&] { return instance.window->IsFilled(); });
            EXPECT_TRUE(instance.window->IsFilled());
            EXPECT_EQ(instance.window->GetSize(), size);
            Run(100ms); // The editor hears of it later than the display.
            Close(instance);
        }
    }
}

TEST_P(EditorInHost, FollowsTheWindowOfItsHostAndNeitherThatNorADialogGetsTooSmall)
{
    Instance& instance = Add();
    Open(instance);
    const auto least = instance.window->GetSize();
    const auto resize = [&](ZyHostWindow::Size size, ZyHostWindow::Size expected) {
        Input("search --name '^host$' windowsize " + std::to_string(size.width) + " " + std::to_string(size.height));
        Run(30s, [&] { return instance.plugin->GetEditorSize() == expected; });
        EXPECT_EQ(instance.plugin->GetEditorSize(), expected);
    };
    const ZyHostWindow::Size larger{1120, 800};
    resize(larger, larger);
    resize({300, 200}, least);

    MoveTo(instance, gainDial, knobs);
    Input("click 1 key F1");
    Input("search --sync --onlyvisible --name '^Information$' windowsize 20 20");
    EXPECT_EQ(std::system("xdotool search --name '^Information$' getwindowgeometry | grep -qE ' [0-9]{3}x'"), 0);
}

TEST_P(EditorInHost, HostHearsWhenTheUserHasChangedTheProjectAndOnlyThen)
{
    m_library = std::make_unique<ZyPluginLibrary>(ZY_BUNDLE);
    constexpr int tabs = 78, loudnessTab = 500, secondTrack = 296, thick = 68;
    Instance& instance = Add();
    Instance& other = Add();
    const auto saved = instance.plugin->GetState(), savedOther = other.plugin->GetState();
    const auto hears = [&](std::chrono::milliseconds atMost) {
        bool isChanged = false;
        Run(atMost, [&] { return isChanged = isChanged || instance.plugin->TakeStateChange(); });
        return isChanged;
    };
    Open(instance);
    Click(instance, 300, header);
    EXPECT_FALSE(hears(600ms));
    Click(instance, loudnessTab, tabs);
    EXPECT_TRUE(hears(30s));
    Click(instance, thick, secondTrack + 8);
    EXPECT_TRUE(hears(30s));
    EXPECT_NE(other.plugin->GetState(), savedOther);

    instance.plugin->SetState(saved);
    other.plugin->SetState(savedOther);
    EXPECT_FALSE(hears(600ms));
}

TEST_P(EditorInHost, ModulationIsAutomatedUnderItsOpenEditors)
{
    unsetenv("ZY_GALLERY_PAGE");
    Instance& instance = Add();
    ZyHostedPlugin& plugin = *instance.plugin;
    Open(instance);
    plugin.Start(48000, 64);
    std::array<float, 64> sound{};
    const std::array channels{sound.data()};
    std::vector<int> entries;
    for (int index = 0; index < plugin.GetParameterCount(); ++index)
    {
        const std::string name = plugin.GetParameterName(index);
        const auto isNamed = [&](const char* end) { return name.ends_with(end); };
        if (std::ranges::any_of(std::array{"Tone", "Smoothness", "Custom morph", "Point 2 Y", "Sustain"}, isNamed))
            entries.push_back(index);
    }
    ASSERT_EQ(entries.size(), 5u);

    for (int step = 1; step <= 8; ++step)
    {
        for (const int index : entries)
            plugin.SetParameter(index, step / 8.0);
        sound.fill(0);
        plugin.Process(channels, channels, static_cast<int>(sound.size()));
        Run(60ms);
        // The editors show the new values, and must not write their old ones back.
        for (const int index : entries | std::views::drop(1))
            EXPECT_NEAR(plugin.GetParameter(index), step / 8.0, 1e-6) << plugin.GetParameterName(index);
    }
    EXPECT_FALSE(plugin.TakeStateChange()) << "the user has changed nothing";
    EXPECT_NE(sound.back(), 0);
    plugin.Stop();
}

TEST_P(EditorInHost, DialogsOfTwoEditorsDontHoldTheHostUp)
{
    Instance &first = Add(), &second = Add();
    Open(first);
    Open(second);
    Click(second, dialog, buttons);
    Expect("Dialog clicked");
    AwaitKeyboard("Keep the changes?");
    Input("key x");
    Expect("Reason holds \"x\"");
    // The first editor still answers, and opens a dialog above the other one's.
    first.window->Raise();
    Run(200ms);
    Click(first, one, buttons);
    Expect("One clicked");
    Click(first, dialog, buttons);
    Expect("Dialog clicked");

    Close(second);
    first.window->Raise();
    Close(first);
    Expect("Dialog answered 2");
    Expect("Dialog answered 2");
}

TEST_P(EditorInHost, F1AndTheQuestionMarkShowHelp)
{
    Instance& instance = Add();
    Open(instance);
    const auto size = instance.window->GetSize();
    Click(instance, one, buttons);
    MoveTo(instance, slotC, size.height - slotsFromBottom);
    Input("key F1");
    CloseWithKey("Information", "Escape");

    Run(500ms);
    Click(instance, size.width - 15, header);
    AwaitKeyboard("Information");
    Close(instance);
    Run(30s, [] { return !IsShown("Information"); });
    EXPECT_FALSE(IsShown("Information"));
}

TEST_P(EditorInHost, HelpInAMenuLeadsBackToIt)
{
    Instance& instance = Add();
    Open(instance);
    Click(instance, channelMode, header);
    AwaitMenu();
    constexpr int secondMode = 70;
    MoveTo(instance, channelMode - 100, secondMode);
    Input("key F1");
    CloseWithKey("Information", "Escape");
    AwaitMenu();
    Run(300ms); // What has closed it blocks the next click for a moment.
    instance.plugin->TakeStateChange();
    Input("click 1");
    bool isChosen = false;
    Run(30s, [&] { return isChosen = instance.plugin->TakeStateChange(); });
    EXPECT_TRUE(isChosen);
}

TEST_P(EditorInHost, HearsKeysBeforeAnyClickInAWindowThatTaskbarsCanGroup)
{
    Input("mousemove 1270 1000");
    Instance& instance = Add();
    Open(instance);
    Input("search --onlyvisible --class '^host$'");
    Input("key F1");
    CloseWithKey("Information", "Escape");
    AwaitKeyboard("host"); // From the window manager.
    Input("key F1");
    AwaitKeyboard("Information");
}

// Window managers and debuggers tell plug-ins apart by it.
TEST_P(EditorInHost, WindowsAndThreadsCarryTheNameOfThePlugIn)
{
    Instance& instance = Add();
    Open(instance);
    MoveTo(instance, gainDial, knobs);
    Input("click 1 key F1");
    Input("search --sync --onlyvisible --class '^ZyTestEffect$'");
    std::vector<std::string> threads;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task"))
        threads.push_back(ReadFile(thread.path() / "comm"));
    EXPECT_THAT(threads, testing::Contains("ZyTestEffec GUI\n"));
}

TEST_P(EditorInHost, OpensAndClosesWhileAudioPlaysAndSettingsLoad)
{
    Instance& instance = Add();
    std::atomic<bool> isOver = false;
    const std::jthread audio([&] {
        std::array<float, 64> samples{};
        instance.plugin->Start(48000, 64);
        while (!isOver)
            instance.plugin->Process(std::array{samples.data()}, std::array{samples.data()}, 64);
    });
    const std::jthread settings([&] {
        for (; !isOver; std::this_thread::sleep_for(1ms))
            instance.plugin->SetState(instance.plugin->GetState());
    });
    for (int round = 0; round < 30; ++round)
    {
        instance.window = std::make_unique<ZyHostWindow>("host", instance.plugin->GetEditorSize());
        instance.plugin->OpenEditor(*instance.window);
        instance.window->SetSize({900 + round, 500});
        Run(round % 6 * 10ms);
        if (round % 3 == 0) // The host may destroy its window first.
            instance.window = nullptr;
        instance.plugin->CloseEditor();
        instance.window = nullptr;
    }
    isOver = true;
}

TEST_P(EditorInHost, AutomationAndTheUserChangeModulationAtOnce)
{
    unsetenv("ZY_GALLERY_PAGE");
    Instance& instance = Add();
    ZyHostedPlugin& plugin = *instance.plugin;
    const auto findAll = [&](const std::string& part) {
        std::vector<int> found;
        for (int index = 0; index < plugin.GetParameterCount(); ++index)
            if (plugin.GetParameterName(index).find(part) != std::string::npos)
                found.push_back(index);
        EXPECT_FALSE(found.empty()) << part;
        return found;
    };
    const int morph = findAll("Custom morph").at(0), level = findAll("Point 3 Y").at(0);
    plugin.Start(48000, 64);
    plugin.SetParameter(findAll("Tone").at(0), 1);
    const std::jthread audio([&](std::stop_token stop) {
        for (std::array<float, 64> samples{}; !stop.stop_requested(); std::this_thread::sleep_for(1ms))
            plugin.Process(std::array{samples.data()}, std::array{samples.data()}, 64);
    });
    Open(instance);

    std::vector<int> automated;
    for (const char* part : {"Shape", "Value ", "Skew", "Level 2", "Slope", "Point 1 ", "Point 5 ", "Attack"})
        std::ranges::copy(findAll(part), std::back_inserter(automated));
    m_eachRound = [&, random = std::minstd_rand()]() mutable {
        for (const int index : automated)
            plugin.SetParameter(index, index > level ? 0.8 + random() % 20 / 100.0 : random() % 15 / 100.0);
    };
    const auto expectAbove = [&](int index, double value) {
        Run(20s, [&] { return plugin.GetParameter(index) > value; });
        EXPECT_GT(plugin.GetParameter(index), value) << plugin.GetParameterName(index);
    };

    // The point is grabbed where the host has put it.
    plugin.SetParameter(level, 0.1);
    Run(1s);
    MoveTo(instance, thirdPoint, tenPercent);
    Input("mousedown 1");
    MoveTo(instance, thirdPoint, tenPercent - 100);
    Input("mouseup 1");
    expectAbove(level, 0.3);
    Click(instance, morphTracker, morphRow);
    expectAbove(morph, 0.3);

    Click(instance, advancedButton, morphRow); // That window follows the automation, too.
    Run(1s);
    Close(instance);
    m_eachRound = {};
    EXPECT_GT(plugin.GetParameter(level), 0.3);
}

TEST_P(EditorInHost, LibraryUnloadsStraightAfterAnOpenDialog)
{
    for (int round = 0; round < 3; ++round)
    {
        m_library = std::make_unique<ZyPluginLibrary>(ZY_TEST_EFFECT);
        Instance& instance = Add();
        Open(instance);
        Click(instance, dialog, buttons);
        Expect("Dialog clicked");
        Close(instance);
        UnloadLibrary();
        EXPECT_FALSE(IsLibraryMapped("ZyTestEffect.so"));
    }
}

TEST_P(EditorInHost, HostMayEndWithADialogOpen)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWithDialog = [this](bool unload) {
        Instance& instance = Add();
        Open(instance);
        Click(instance, dialog, buttons);
        Expect("Dialog clicked");
        if (unload)
            m_library.reset();
        std::exit(HasFailure() ? 1 : 0);
    };
    EXPECT_EXIT(exitWithDialog(false), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(exitWithDialog(true), testing::ExitedWithCode(0), "");
}

TEST_P(EditorInHost, StoredWidthIsLimitedToTheScreenBeforeTheFirstOpening)
{
    const auto folder = m_configuration.GetPath() / "Tarvelon" / "Tarvelon ZyTestEffect";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "GlobalConfiguration.xml") << "<Configuration DefaultSizeZyTestEffect=\"3000,900\"/>";
    EXPECT_EQ(Add().plugin->GetEditorSize(), (ZyHostWindow::Size{1280 - 32, 900}));
}

TEST_P(EditorInHost, DragOfAKnobIsOneGestureAndBeginsWhereAutomationLeftIt)
{
    using Edit = ZyHostedPlugin::Edit;
    Instance& instance = Add();
    Open(instance);
    instance.plugin->Start(48000, 64);
    instance.plugin->SetParameter(0, 0.1);
    PlayBlock(instance);

    MoveTo(instance, gainDial, knobs);
    Input("mousedown 1");
    for (int step = 0; step < 3; ++step)
        Input("mousemove_relative -- 0 -6");
    Input("mouseup 1");
    std::vector<Edit> edits;
    Run(30s, [&] {
        std::ranges::copy(instance.plugin->TakeEdits(), std::back_inserter(edits));
        return !edits.empty() && edits.back().kind == Edit::End;
    });
    ASSERT_GE(edits.size(), 3u);
    EXPECT_EQ(edits.front().kind, Edit::Begin);
    EXPECT_EQ(edits.back().kind, Edit::End);
    EXPECT_EQ(std::ranges::count(edits, Edit::Change, &Edit::kind), std::ssize(edits) - 2);
    EXPECT_EQ(std::ranges::count(edits, 0, &Edit::parameter), std::ssize(edits));
    const double last = edits[edits.size() - 2].value;
    EXPECT_TRUE(last > 0.1 && last < 0.4) << last;
    ExpectGain(instance, last);

    if (GetParam() == std::string("Vst2"))
        return;
    Click(instance, bypass, header);
    edits.clear();
    Run(30s, [&] {
        std::ranges::copy(instance.plugin->TakeEdits(), std::back_inserter(edits));
        return edits.size() >= 3;
    });
    ASSERT_EQ(edits.size(), 3u);
    EXPECT_EQ(edits[1].parameter, 32767);
    EXPECT_EQ(edits[1].value, 1);
}

TEST_P(EditorInHost, SlotsSwitchAndSettingsComeFromAnotherProcess)
{
    Instance& instance = Add();
    Open(instance);
    const int slots = instance.window->GetSize().height - slotsFromBottom;
    instance.plugin->Start(48000, 64);
    instance.plugin->SetParameter(0, 0.9);
    PlayBlock(instance);
    Click(instance, slotC, slots);
    ExpectGain(instance, 0.5);
    Click(instance, previousSlot, slots);
    ExpectGain(instance, 0.9);

    Close(instance);
    m_display.Start({ZY_HOST, "--editor", ZY_TEST_EFFECT});
    const auto showsEditor = [] { // In a window of the same name.
        return std::system("[ $(xdotool search --onlyvisible --name '^ZyTestEffect$' | wc -l) = 2 ]") == 0;
    };
    Run(30s, showsEditor);
    EXPECT_TRUE(showsEditor());
    Run(1s);
    ClickIn(".*ZyTestEffect.*", copy, slots);
    Open(instance);
    Click(instance, paste, slots);
    ExpectGain(instance, 0.5);
}

TEST_P(EditorInHost, LearnedControllerMovesItsParameterAndReturnsWithTheProject)
{
    const auto move = [](const Instance& instance, int value) {
        instance.plugin->MoveController(74, value);
        PlayBlock(instance);
    };
    Instance& instance = Add();
    Open(instance);
    instance.plugin->Start(48000, 64);
    Click(instance, settings, header);
    AwaitMenu();
    Input("key Down Return");
    ClickIn("MIDI settings", 880, 43); // Enable
    ClickIn("MIDI settings", 25, 71);  // The first controller.
    ClickIn("MIDI settings", 620, 70); // Its parameter.
    CloseWithKey("Select parameter", "Return");
    ClickIn("MIDI settings", 884, 95); // Learn
    Run(30s, [&] {
        move(instance, 127);
        return instance.plugin->GetParameter(0) == 1;
    });
    ExpectGain(instance, 1);

    Instance& reopened = Add();
    reopened.plugin->SetState(instance.plugin->GetState());
    reopened.plugin->Start(48000, 64);
    move(reopened, 32);
    ExpectGain(reopened, 0.25);
}

namespace
{
/// The product itself, where the machine fails it.
class Hardship : public EditorInHost
{
protected:
    Hardship() { m_library = std::make_unique<ZyPluginLibrary>(ZY_BUNDLE); }

    Instance& AddPlaying()
    {
        Instance& instance = Add();
        instance.plugin->Start(48000, 64);
        m_eachRound = [&instance] { ExpectUntouchedAudio(instance); };
        return instance;
    }

    static void ExpectUntouchedAudio(const Instance& instance)
    {
        std::array<float, 64> input{0.5f, -0.25f, 0.125f}, left{}, right{};
        instance.plugin->Process(std::array{input.data(), input.data()}, std::array{left.data(), right.data()}, 64);
        EXPECT_TRUE(left == input && right == input);
    }

    static void ExpectProjectIsKept(const Instance& instance)
    {
        const auto state = instance.plugin->GetState();
        instance.plugin->SetState(state);
        EXPECT_EQ(instance.plugin->GetState(), state);
    }

    static std::string Find(const std::string& title)
    {
        return "search --sync --onlyvisible --name '^" + title + "$' ";
    }

    /// Its question for a name runs in a loop inside that of the preset window.
    void BeginToAddAPreset(const Instance& instance)
    {
        Click(instance, presets, header);
        ClickIn("Presets", addPreset.x, addPreset.y);
        AwaitKeyboard(""); // The question has no title.
    }

    static constexpr int presets = 495;
    static constexpr ZyHostWindow::Position addPreset{571, 372};
};
} // namespace

TEST_P(Hardship, WithoutAHomeToWriteToAllWorksButSaving)
{
    using std::filesystem::perms;
    const auto folder = m_configuration.GetPath();
    std::filesystem::create_directory(folder / "read-only");
    std::ofstream(folder / "file") << "no folder";
    for (const auto& locked : {folder, folder / "read-only"})
        std::filesystem::permissions(locked, perms::owner_write | perms::group_write | perms::others_write,
                                     std::filesystem::perm_options::remove);
    unsetenv("XDG_CONFIG_HOME");
    for (const char* home : {"read-only", "missing", "file"})
    {
        SCOPED_TRACE(home);
        setenv("HOME", (folder / home).c_str(), 1);
        const OrdinaryUser user;
        Instance& instance = AddPlaying();
        Open(instance);
        BeginToAddAPreset(instance);
        Input("type Mine");
        Input("key Return");
        Input(Find("Error"));
        Close(instance);
        ExpectProjectIsKept(instance);
        m_instances.clear();
    }
    std::filesystem::permissions(folder, perms::owner_all);
    EXPECT_EQ(std::distance(std::filesystem::recursive_directory_iterator(folder), {}), 2);
}

TEST_P(Hardship, WithoutADisplayOnlyTheEditorIsRefused)
{
    ZyHostWindow window("host", {800, 450});
    const std::string display = std::getenv("DISPLAY");
    Instance& instance = AddPlaying();
    for (const char* name : {"", "nonsense", ":31999"})
    {
        *name ? setenv("DISPLAY", name, 1) : unsetenv("DISPLAY");
        EXPECT_EQ(instance.plugin->GetEditorSize(), (ZyHostWindow::Size{800, 450}));
        EXPECT_THROW(instance.plugin->OpenEditor(window), std::runtime_error);
        instance.plugin->Idle();
        instance.plugin->CloseEditor();
        ExpectUntouchedAudio(instance);
        ExpectProjectIsKept(instance);
    }
    setenv("DISPLAY", display.c_str(), 1);
    Open(instance);
    Close(instance);
}

TEST_P(Hardship, TheDisplayMayEndUnderDialogsAndMenus)
{
    Instance &first = AddPlaying(), &second = Add();
    Open(first);
    BeginToAddAPreset(first);
    Open(second);
    Click(second, settings, header);
    m_display.End();
    Run(1s);
    ExpectProjectIsKept(first);
    first.plugin->CloseEditor();
    EXPECT_THROW(first.plugin->OpenEditor(*first.window), std::runtime_error);
    Close(first);
    Close(second);
    UnloadLibrary();
    EXPECT_FALSE(IsLibraryMapped("ZyQuorlith.so"));
}

// To kill a window, the display cuts off its owner: that is the plug-in, and the host lives on.
TEST_P(Hardship, EditorsOpenAgainAfterOneOfTheirWindowsWasKilled)
{
    Instance& instance = AddPlaying();
    for (int round = 0; round < 2; ++round)
    {
        Open(instance);
        Click(instance, presets, header);
        Input(Find("Presets") + "windowkill");
        Close(instance);
    }
}

namespace
{
std::string NameFormat(const testing::TestParamInfo<const char*>& test) { return test.param; }
} // namespace
INSTANTIATE_TEST_SUITE_P(As, EditorInHost, testing::Values("Vst2", "Vst3"), NameFormat);
INSTANTIATE_TEST_SUITE_P(As, HostWithAMainLoop, testing::Values("Vst2"), NameFormat); // VST 3 brings a timer.
INSTANTIATE_TEST_SUITE_P(As, Hardship, testing::Values("Vst2", "Vst3"), NameFormat);
