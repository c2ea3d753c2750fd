#include "gui/style/StyleDraft.h"
#include "gui/style/ZyTexturedStyle.h"
#include "platform/ZyHostLook.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/editor/Frame.h"
#include "plugin/editor/ZyEffectView.h"

#include <cmath>
#include <functional>

namespace
{
/// What hosts have made of the sizes that they were told, for each pixel.
struct RecordedHost
{
    const char* name;
    std::vector<double> opening; ///< Each time it has asked anew while it opened its window.
    double resizing;             ///< When the editor has asked for a size.
    int step = 1;                ///< Pixels, to a multiple of which the desktop rounds the host's window up.
};

const RecordedHost hosts[]{{"Ardour", {1}, 1},
                           {"Qtractor at 200 %", {2}, 2},
                           {"Qtractor at 115 %", {1.1458}, 1.1458},
                           {"Qtractor at 150 % on GNOME", {1.5}, 1.5, 2},
                           {"MusE at 200 %", {1}, 1},
                           {"JUCE's host at 200 %", {2, 1}, 1},
                           {"any at 125 %", {1.25}, 1.25},
                           {"any at 150 %", {1.5}, 1.5}};

class Host
{
public:
    Host(const User& user, Frame& frame, const RecordedHost& host) : m_user(user), m_frame(frame), m_host(host) {}

    /// Returns the size that it was told first.
    ZyHostSize Open()
    {
        m_frame.window->CloseEditor();
        const ZyHostSize told = m_frame.window->GetHostSize();
        m_frame.window->OpenIn(1);
        m_look = {.host = isWindowReady ? Scale(told, m_host.opening.front()) : ZyHostLook::Size{1, 1}};
        for (const double factor : m_host.opening)
        {
            Make(m_frame.window->GetHostSize(), factor);
            if (isSlow)
                Settle();
        }
        return told;
    }

    /// After each step of a drag.
    void Answer()
    {
        HearWish();
        ResizeWindow();
    }

    /// Only of the newest.
    void HearWish()
    {
        const ZyHostSize wanted = std::exchange(m_frame.wantedSize, {});
        if (wanted == ZyHostSize{} || isDeaf)
            return;
        m_frame.window->SetHostSize(wanted);
        m_heard.push_back(wanted);
    }
    /// To each size that it has heard of.
    void ResizeWindow()
    {
        for (const ZyHostSize size : std::exchange(m_heard, {}))
            Make(size, m_host.resizing);
        if (m_unseen && !m_frame.window->IsDragging())
            SetWindow(*std::exchange(m_unseen, std::nullopt));
    }

    /// Time passes until nobody wants anything any more.
    void Settle()
    {
        for (int moment = 0; moment < 10; ++moment)
        {
            m_user.Advance(50ms);
            Answer();
        }
    }

    /// The editor follows as it does on a real desktop, so not during a drag.
    void SetWindow(ZyHostLook::Size size)
    {
        if (m_frame.window->IsDragging())
        {
            m_unseen = size;
            return;
        }
        auto& editor = static_cast<ZyMemoryDesktop::Window&>(*m_frame.window->GetNativeWindow());
        const ZyNativeRect now = editor.GetBounds();
        const ZyNativeWindow::SizeLimits& limits = editor.GetSizeLimits();
        m_look = m_look.Follow(size, {now.width, now.height}, {limits.minimalWidth, limits.minimalHeight}, false);
        editor.SetBounds({0, 0, m_look.size.width, m_look.size.height});
    }

    bool IsFilled() const
    {
        const ZySize editor = m_frame.window->GetSize();
        return m_look.host == ZyHostLook::Size{editor.x, editor.y};
    }

    bool isSlow = false;        ///< It takes its time between the steps of opening.
    bool isWindowReady = false; ///< Before the editor comes.
    bool isDeaf = false;        ///< To wishes of the open editor.

private:
    /// The window manager cuts what is too large for the screen.
    ZyHostLook::Size Scale(ZyHostSize told, double factor) const
    {
        return {std::min(Scale(told.width, factor), 1920), std::min(Scale(told.height, factor), 1050)};
    }
    /// Qt rounds what the desktop gives it once more, to its own pixels.
    int Scale(int length, double factor) const
    {
        const double given = std::ceil(std::round(length * factor) / m_host.step) * m_host.step;
        return static_cast<int>(std::lround(std::round(given / factor) * factor));
    }
    void Make(ZyHostSize told, double factor) { SetWindow(Scale(told, factor)); }

    const User& m_user;
    Frame& m_frame;
    const RecordedHost& m_host;
    ZyHostLook m_look;
    std::vector<ZyHostSize> m_heard;          ///< Its window is still to get them.
    std::optional<ZyHostLook::Size> m_unseen; ///< That of its window, which the editor is still to follow.
};

/// With the editor's own corner. The host answers each step.
void DragCorner(const User& user, const ZyWindow& window, Host& host, ZySize size)
{
    const ZySize start = window.GetSize() - ZySize{2, 2}, way = size - window.GetSize();
    user.Move(window, start);
    user.Press();
    for (int step = 1; step <= 10; ++step)
    {
        user.Move(window, start + ZySize{way.x * step / 10, way.y * step / 10});
        host.Answer();
    }
    user.Release();
    host.Answer();
}

/// The user's own, that "Style" enlarges.
struct EnlargedStyle
{
    explicit EnlargedStyle(double factor) { SetFactor(factor); }
    ~EnlargedStyle() { SetFactor(1); }

private:
    static void SetFactor(double factor)
    {
        auto settings = ZyStartStyle().GetSettings();
        settings.sizeFactors = {factor, factor};
        ZyStartStyle().SetSettings(settings);
    }
};

/// Of the same scale, but with so much room around all texts that the editor needs more.
class RoomyStyle
{
public:
    RoomyStyle()
    {
        static StyleDraft draft;
        ZyStartStyle().LoadResources(draft.Change("xborderinzycontent='100'").Write());
    }
    ~RoomyStyle() { m_restore(); }

private:
    const std::function<void()> m_restore = ZyStartStyle().RememberState();
};

/// Breaks where it is too narrow for its texts, and needs more height then.
struct BreakingView final : ZyEffectView
{
    BreakingView() : ZyEffectView("view") {}

    void ProcessUpdate() override {}
    ZySize ComputeMinimalSize() override { return {0, isBroken ? 600 : 0}; }
    void UpdatePlacement() override
    {
        ZyEffectView::UpdatePlacement();
        const int needed = 20 * GetStyle().GetMetric(ZyStyleMetric::XBorderInContent);
        if (const bool breaks = GetClientRect().GetWidth() < needed; std::exchange(isBroken, breaks) != breaks)
            GetWindow()->MeasureAfterPlacing();
    }

    bool isBroken = false;
};

void ExpectNear(const ZyWindow& window, ZySize size)
{
    EXPECT_NEAR(window.GetSize().x, size.x, 3);
    EXPECT_NEAR(window.GetSize().y, size.y, 3);
}

/// Of two instances, one after the other.
void ExpectAtEachOpening(ZySize expected, const User& user, const RecordedHost& recorded, bool isSlow)
{
    for (int instance = 0; instance < 2; ++instance)
    {
        Frame frame;
        Host host(user, frame, recorded);
        host.isSlow = isSlow;
        for (int opening = 0; opening < 3; ++opening)
        {
            host.Open();
            host.Settle();
            ExpectNear(*frame.window, expected);
        }
    }
}
} // namespace

GUI_TEST(HostSize, EachRecordedHostGivesTheEditorOneSizeHoweverOftenItOpensAndTheUserAnother)
{
    for (const RecordedHost& recorded : hosts)
    {
        SCOPED_TRACE(recorded.name);
        User user;
        Frame frame;
        Host host(user, frame, recorded);
        const ZyWindow& window = *frame.window;
        const auto expectLastingSize = [&] {
            host.Open();
            const ZySize size = window.GetSize();
            const ZyHostSize told = frame.window->GetHostSize();
            for (int opening = 0; opening < 20; ++opening)
            {
                EXPECT_EQ(host.Open(), told);
                EXPECT_EQ(window.GetSize(), size);
            }
        };
        expectLastingSize();
        EXPECT_EQ(frame.window->GetHostSize(), (ZyHostSize{800, 450}));

        const ZySize opened = window.GetSize();
        DragCorner(user, window, host, opened + ZySize{100, 60});
        ExpectNear(window, opened + ZySize{100, 60});
        expectLastingSize();
        ExpectNear(window, opened + ZySize{100, 60});
    }
}

/// A VST 3 host tells the size of its window, others leave the editor to see it.
GUI_TEST(HostSize, WhatTheEditorsCornerHasGivenTheHostsFrameTakesBackAtOnce)
{
    for (const bool isTold : {true, false})
    {
        SCOPED_TRACE(isTold);
        User user;
        Frame frame;
        Host host(user, frame, hosts[0]);
        host.Open();
        DragCorner(user, *frame.window, host, {1000, 450});
        for (int left = frame.window->GetSize().x; left >= 900; left -= 20) // As large as it was after some step.
            isTold ? frame.window->SetHostSize({left, 450}) : host.SetWindow({left, 450});
        const ZySize size = frame.window->GetSize();
        EXPECT_LT(size.x, 920);
        host.Settle();
        EXPECT_EQ(frame.window->GetSize(), size);
    }
}

/// As if the host had scaled it, and the window manager had cut it.
GUI_TEST(HostSize, AProjectsWindowThatNearlyFillsTheScreenTakesTheSizeToWhichItsCornerIsDragged)
{
    for (const bool hasBar : {true, false})
    {
        SCOPED_TRACE(hasBar);
        User user;
        Frame frame;
        Host host(user, frame, hosts[0]);
        host.Open();
        host.SetWindow({1880, 1006});
        if (hasBar) // Ardour's makes room for it a little later.
            host.SetWindow({1880, 980});
        DragCorner(user, *frame.window, host, {1003, 550});
        if (!hasBar)
            host.Settle();
        ExpectNear(*frame.window, {1003, 550});
    }
}

GUI_TEST(HostSize, AWindowThatTheUserEnlargesIsNotTakenForAHostThatScales)
{
    User user;
    Frame frame;
    Host host(user, frame, hosts[0]);
    host.Open();
    user.Advance(3s);
    host.SetWindow({1200, 675});
    EXPECT_EQ(frame.window->GetHostSize(), (ZyHostSize{1200, 675}));
    EXPECT_EQ(host.Open(), (ZyHostSize{1200, 675}));
}

GUI_TEST(HostSize, AWindowThatIsCutByTheScreenDoesNotGrowWhenItOpensAgain)
{
    User user;
    Frame frame;
    for (int opening = 0; opening < 3; ++opening)
    {
        frame.window->OpenIn(1);
        EXPECT_EQ(frame.window->GetHostSize(), (ZyHostSize{800, 450}));
        frame.window->GetNativeWindow()->SetBounds({0, 0, 1910, 1050}); // In place of 2400 x 1350.
    }
}

GUI_TEST(HostSize, AnEditorThatIsTooLargeForTheScreenFitsThereWithItsHostsFrame)
{
    const User user;
    const Frame frame;
    const ZyHostSize largest{1920 - 32, 1080 - 96};
    const ZyEditorWindow window(frame.plugin, {2400, 1350}, nullptr);
    EXPECT_EQ(window.GetHostSize(), largest);
    EXPECT_EQ(window.GetLeastHostSize(), largest);
    ZyPluginSettings::SetDefaultSize("Test", ZySize{2400, 1350}); // On another screen.
    EXPECT_EQ(Frame().window->GetHostSize(), largest);
}

GUI_TEST(HostSize, DefaultSizeIsTheSameOnTheScreenInEachRecordedHost)
{
    for (const ZySize chosen : {ZySize{1000, 600}, ZySize{1700, 960}})
        for (const RecordedHost& recorded : hosts)
            for (const bool isSlow : {false, true})
            {
                SCOPED_TRACE(recorded.name);
                const User user;
                ZyPluginSettings::SetDefaultSize("Test", chosen);
                ExpectAtEachOpening(chosen, user, recorded, isSlow);
            }
}

/// As on GNOME. What the editor still sees meanwhile is no answer to its wish.
GUI_TEST(HostSize, AHostThatScalesIsAskedForTheSameSizeUntilItsWindowFollows)
{
    User user;
    Frame plain;
    Host(user, plain, hosts[0]).Open(); // The process remembers how its host scales, from other tests too.
    ZyPluginSettings::SetDefaultSize("Test", ZySize{1000, 600});
    Frame frame;
    Host host(user, frame, std::end(hosts)[-1]);
    host.Open();
    for (int moment = 0; moment < 5; ++moment)
    {
        user.Advance(50ms);
        EXPECT_EQ(frame.wantedSize, (ZyHostSize{667, 400}));
        host.HearWish();
        frame.window->GetNativeWindow()->SetBounds({0, 0, 1500, 900});
    }
    host.Settle();
    ExpectNear(*frame.window, {1000, 600});
}

/// Else the editor would be four times as large on a dense screen, where the user most needs such a style.
GUI_TEST(HostSize, AnEnlargedStyleIsNotEnlargedAgainInAnyRecordedHost)
{
    for (const RecordedHost& recorded : hosts)
        for (const bool isSlow : {false, true})
        {
            SCOPED_TRACE(recorded.name);
            const User user;
            const EnlargedStyle style(2);
            ExpectAtEachOpening({1600, 900}, user, recorded, isSlow);
        }
}

GUI_TEST(HostSize, DefaultSizeComesWithTheSecondOpeningWhereTheHostHeedsNoWishes)
{
    User user;
    ZyPluginSettings::SetDefaultSize("Test", ZySize{900, 500});
    Frame frame;
    for (const RecordedHost& recorded : hosts)
    {
        SCOPED_TRACE(recorded.name);
        Host host(user, frame, recorded);
        host.isDeaf = true;
        host.Open();
        host.Settle();
        host.Open();
        ExpectNear(*frame.window, {900, 500});
    }
}

GUI_TEST(HostSize, EditorsOnScreensOfDifferentScaleDontSpoilEachOther)
{
    for (const auto& [chosen, isWindowReady] : {std::pair(ZySize{0, 0}, false), std::pair(ZySize{0, 0}, true),
                                                std::pair(ZySize{900, 500}, false), std::pair(ZySize{900, 500}, true)})
    {
        User user;
        if (chosen.x > 0)
            ZyPluginSettings::SetDefaultSize("Test", chosen);
        Frame first, second;
        Host dense(user, first, hosts[1]), plain(user, second, hosts[0]), moved(user, first, hosts[0]);
        for (Host* const host : {&dense, &plain, &moved, &dense, &plain, &moved})
        {
            host->isWindowReady = isWindowReady;
            host->Open();
            host->Settle();
            EXPECT_TRUE(host->IsFilled());
            const ZySize scaled = host == &dense ? ZySize{1600, 900} : ZySize{800, 450};
            ExpectNear(host == &plain ? *second.window : *first.window, chosen.x > 0 ? chosen : scaled);
        }
    }
}

/// A VST 3 host tells the size of its window, others leave the editor to see it, and a wish may be granted late.
GUI_TEST(HostSize, DefaultSizeGivesWayToWhateverTheUserDoes)
{
    const std::pair<const char*, std::function<void(const User&, Frame&, Host&)>> changes[]{
        {"the host's frame, VST 3",
         [](const User&, Frame& frame, Host&) {
             frame.window->SetHostSize({1050, 630});
             frame.window->SetHostSize({1100, 650});
         }},
        {"the host's frame, VST 2",
         [](const User&, Frame&, Host& host) {
             host.SetWindow({1100, 650});
         }},
        {"the editor's corner",
         [](const User& user, Frame& frame, Host&) {
             user.Move(*frame.window, {999, 599});
             user.Press();
             user.Move(*frame.window, {1100, 650});
             user.Release();
         }},
    };
    for (const auto& [name, change] : changes)
    {
        SCOPED_TRACE(name);
        User user;
        ZyPluginSettings::SetDefaultSize("Test", ZySize{1000, 600});
        Frame frame;
        Host host(user, frame, hosts[0]);
        host.Open();
        host.Settle();
        EXPECT_EQ(frame.window->GetSize(), ZySize(1000, 600));
        change(user, frame, host);
        host.Settle();
        EXPECT_EQ(frame.window->GetSize(), ZySize(1100, 650));
    }
}

GUI_TEST(HostSize, AWindowThatTheUserMaximizesAtOnceStaysSo)
{
    User user;
    ZyPluginSettings::SetDefaultSize("Test", ZySize{1000, 600});
    Frame frame;
    Host host(user, frame, hosts[0]);
    host.Open();
    host.Settle();
    user.Advance(500ms);
    host.SetWindow({1920, 1050});
    host.Settle();
    EXPECT_EQ(frame.window->GetSize(), ZySize(1920, 1050));
    EXPECT_EQ(host.Open(), (ZyHostSize{1920, 1050}));
}

/// As under a tiling window manager. It is not the host that makes more of the size to which the corner was dragged.
GUI_TEST(HostSize, AWindowThatTheDesktopMaximizesWhileItOpensStaysSo)
{
    User user;
    Frame frame;
    Host host(user, frame, hosts[0]);
    host.Open();
    DragCorner(user, *frame.window, host, {1000, 600});
    host.Open();
    host.SetWindow({1920, 1050});
    host.Settle();
    EXPECT_EQ(frame.window->GetSize(), ZySize(1920, 1050));
}

/// Its host may tell the size later than the editor sees it, or after the editor has asked for its default.
GUI_TEST(HostSize, AnEditorFillsTheTileThatTheDesktopHasMadeOfItsWindow)
{
    for (const ZyHostSize tile : {ZyHostSize{1916, 1036}, ZyHostSize{1600, 900}, ZyHostSize{956, 1036}})
        for (const bool hasDefault : {false, true})
        {
            SCOPED_TRACE(testing::Message() << tile.width << ' ' << hasDefault);
            User user;
            if (hasDefault)
                ZyPluginSettings::SetDefaultSize("Test", ZySize{1000, 600});
            Frame frame;
            Host host(user, frame, hosts[0]);
            host.Open();
            host.SetWindow({tile.width, tile.height});
            const auto answer = [&] {
                user.Advance(50ms);
                if (const ZyHostSize wanted = std::exchange(frame.wantedSize, {}); wanted != ZyHostSize{})
                    frame.window->SetHostSize(wanted);
                frame.window->SetHostSize(tile);
            };
            answer();
            answer();
            EXPECT_EQ(frame.window->GetHostSize(), tile);
            EXPECT_EQ(frame.window->GetSize(), ZySize(tile.width, tile.height));

            const RoomyStyle style; // Needs more than the tile has.
            for (int moment = 0; moment < 10; ++moment)
                answer();
            user.Advance(100ms);
            EXPECT_EQ(frame.wantedSize, ZyHostSize{}) << "It asks again and again.";
        }
}

/// As one that loads a project.
GUI_TEST(HostSize, AHostMayTakeItsTimeBeforeItShowsTheEditor)
{
    for (const RecordedHost& recorded : hosts)
    {
        SCOPED_TRACE(recorded.name);
        User user;
        Frame frame;
        Host host(user, frame, recorded);
        user.desktop->SetShowHandler([&] { user.Advance(5s); });
        for (int opening = 0; opening < 5; ++opening)
            EXPECT_EQ(host.Open(), (ZyHostSize{800, 450}));
    }
}

/// The host hears of a wish, or resizes its window, while the editor has the style, and after that.
template <typename Style, typename... Arguments>
void ExpectNoTrace(const RecordedHost& recorded, const Arguments&... arguments)
{
    for (const std::string during : {"", "h", "hw"})
        for (const std::string after : {"", "h", "hw", "w"})
        {
            SCOPED_TRACE(recorded.name + (" " + during) + "," + after);
            User user;
            Frame frame;
            Host host(user, frame, recorded);
            host.Open();
            host.Settle();
            const ZySize before = frame.window->GetSize();
            const auto play = [&](const std::string& steps) {
                user.Settle();
                for (const char step : steps)
                    step == 'h' ? host.HearWish() : host.ResizeWindow();
            };
            for (int round = 0; round < 2; ++round)
            {
                {
                    const Style style(arguments...);
                    play(during);
                }
                play(after);
            }
            host.Settle();
            ExpectNear(*frame.window, before);
            host.Open();
            ExpectNear(*frame.window, before);
        }
}

GUI_TEST(HostSize, AStyleThatIsSoonTakenBackLeavesNoTraceHoweverLateTheHostAnswers)
{
    for (const RecordedHost& recorded : hosts)
        ExpectNoTrace<EnlargedStyle>(recorded, 2);
    ExpectNoTrace<RoomyStyle>(hosts[0]);
}

/// Ardour's window around a VST 2 editor is six pixels higher, but not always.
GUI_TEST(HostSize, AFormerSizeThatComesLateGoesAgainThoughTheHostKeepsAFewPixelsOfIt)
{
    User user;
    Frame frame;
    Host host(user, frame, hosts[0]);
    host.Open();
    host.Settle();
    for (const int late : {900, 894})
    {
        {
            const EnlargedStyle style(2);
            host.Answer();
        }
        host.Answer();
        host.SetWindow({800, 456});
        host.SetWindow({1600, late});
        EXPECT_EQ(frame.window->GetSize(), (ZySize{1600, late - 6}));
        host.Settle();
        EXPECT_EQ(frame.window->GetSize(), (ZySize{800, 450}));
    }
}

GUI_TEST(HostSize, TheHostsFrameTakesTheEditorBackToTheSizeThatItOpenedWithAfterAChangeOfStyle)
{
    User user;
    Frame frame;
    Host host(user, frame, hosts[0]);
    host.Open();
    user.Advance(11s);
    host.SetWindow({1300, 700});
    {
        const RoomyStyle style;
        host.Settle();
    }
    host.Settle();
    host.SetWindow({800, 450});
    host.Settle();
    EXPECT_EQ(frame.window->GetSize(), (ZySize{800, 450}));
}

GUI_TEST(HostSize, WhatBreaksInOneStyleLeavesTheEditorNoHigherInTheNext)
{
    const User user;
    const Frame frame({}, [](ZyControl& root, ZyTarvelonAudioEffectPlugin&) {
        auto& view = root.AddChild<BreakingView>();
        root.SetOverlayControl(&view);
        return &view;
    });
    const ZySize before = frame.window->GetSize();
    {
        const RoomyStyle style;
        EXPECT_GT(frame.window->GetSize().y, 600);
    }
    EXPECT_EQ(frame.window->GetSize(), before);
}
