#include "plugin/ZyPluginSettings.h"
#include "plugin/editor/Frame.h"

namespace
{
/// What hosts have made of the sizes that they were told, for each pixel.
struct RecordedHost
{
    const char* name;
    std::vector<double> opening; ///< Each time it has asked anew while it opened its window.
    double resizing;             ///< When the editor has asked for a size.
};

const RecordedHost hosts[]{{"Ardour", {1}, 1},
                           {"Qtractor at 200 %", {2}, 2},
                           {"Qtractor at 115 %", {1.1458}, 1.1458},
                           {"MusE at 200 %", {1}, 1},
                           {"JUCE's host at 200 %", {2, 1}, 1}};

class Host
{
public:
    Host(Frame& frame, const RecordedHost& host) : m_frame(frame), m_host(host) {}

    /// Returns the size that it was told first.
    ZyHostSize Open()
    {
        m_frame.window->OpenIn(1);
        const ZyHostSize told = m_frame.window->GetHostSize();
        for (const double factor : m_host.opening)
            Make(m_frame.window->GetHostSize(), factor);
        return told;
    }

    /// After each step of a drag.
    void Answer()
    {
        const ZyHostSize wanted = std::exchange(m_frame.wantedSize, {});
        if (wanted == ZyHostSize{})
            return;
        m_frame.window->SetHostSize(wanted);
        Make(wanted, m_host.resizing);
    }

private:
    void Make(ZyHostSize told, double factor)
    {
        m_frame.window->GetNativeWindow()->SetBounds({0, 0, static_cast<int>(std::lround(told.width * factor)),
                                                      static_cast<int>(std::lround(told.height * factor))});
    }

    Frame& m_frame;
    const RecordedHost& m_host;
};
} // namespace

GUI_TEST(HostSize, EachRecordedHostGivesTheEditorOneSizeHoweverOftenItOpensAndTheUserAnother)
{
    for (const RecordedHost& recorded : hosts)
    {
        SCOPED_TRACE(recorded.name);
        User user;
        Frame frame;
        Host host(frame, recorded);
        const ZyWindow& window = *frame.window;
        host.Open();
        const ZySize opened = window.GetSize();
        for (int opening = 0; opening < 10; ++opening)
        {
            EXPECT_EQ(host.Open(), (ZyHostSize{800, 450}));
            EXPECT_EQ(window.GetSize(), opened);
        }

        const ZySize corner = opened - ZySize{2, 2};
        user.Move(window, corner);
        user.Press();
        for (int step = 1; step <= 10; ++step)
        {
            user.Move(window, corner + ZySize{10 * step, 6 * step});
            host.Answer();
        }
        user.Release();
        host.Answer();
        const auto expectDragged = [&] {
            EXPECT_NEAR(window.GetSize().x, opened.x + 100, 3);
            EXPECT_NEAR(window.GetSize().y, opened.y + 60, 3);
        };
        expectDragged();
        host.Open();
        expectDragged();
    }
}

GUI_TEST(HostSize, AWindowThatTheUserEnlargesIsNotTakenForAHostThatScales)
{
    const RecordedHost recorded{"Ardour", {1}, 1};
    User user;
    Frame frame;
    Host host(frame, recorded);
    host.Open();
    user.Advance(3s);
    frame.window->GetNativeWindow()->SetBounds({0, 0, 1200, 675});
    EXPECT_EQ(frame.window->GetHostSize(), (ZyHostSize{1200, 675}));
    EXPECT_EQ(host.Open(), (ZyHostSize{1200, 675}));
}

GUI_TEST(HostSize, DefaultSizeIsTheSameOnTheScreenInEachRecordedHost)
{
    const auto expectNear = [](const ZyWindow& window, ZySize size) {
        EXPECT_NEAR(window.GetSize().x, size.x, 2);
        EXPECT_NEAR(window.GetSize().y, size.y, 2);
    };
    for (const ZySize chosen : {ZySize{1000, 600}, ZySize{1700, 960}})
        for (const RecordedHost& recorded : hosts)
        {
            SCOPED_TRACE(recorded.name);
            User user;
            ZyPluginSettings::SetDefaultSize("Test", chosen);
            for (int instance = 0; instance < 2; ++instance)
            {
                Frame frame;
                Host host(frame, recorded);
                for (int opening = 0; opening < 3; ++opening)
                {
                    host.Open();
                    for (int answer = 0; answer < 50; ++answer)
                    {
                        user.Advance(50ms);
                        host.Answer();
                    }
                    expectNear(*frame.window, chosen);
                }
            }
        }
}
