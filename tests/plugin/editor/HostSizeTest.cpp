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

class Host
{
public:
    Host(Frame& frame, const RecordedHost& host) : m_frame(frame), m_host(host) {}

    /// Returns the size that it was told first.
    ZySize Open()
    {
        m_frame.window->OpenIn(1);
        const ZySize told = m_frame.window->GetHostSize();
        for (const double factor : m_host.opening)
            Make(m_frame.window->GetHostSize(), factor);
        return told;
    }

    /// After each step of a drag.
    void Answer()
    {
        const ZySize wanted = std::exchange(m_frame.wantedSize, ZySize{0, 0});
        if (wanted == ZySize{0, 0})
            return;
        m_frame.window->SetHostSize(wanted);
        Make(wanted, m_host.resizing);
    }

private:
    void Make(ZySize told, double factor)
    {
        m_frame.window->GetNativeWindow()->SetBounds(
            {0, 0, static_cast<int>(std::lround(told.x * factor)), static_cast<int>(std::lround(told.y * factor))});
    }

    Frame& m_frame;
    const RecordedHost& m_host;
};
} // namespace

GUI_TEST(HostSize, EachRecordedHostGivesTheEditorOneSizeHoweverOftenItOpensAndTheUserAnother)
{
    const RecordedHost hosts[]{{"Ardour", {1}, 1},
                               {"Qtractor at 200 %", {2}, 2},
                               {"Qtractor at 115 %", {1.1458}, 1.1458},
                               {"MusE at 200 %", {1}, 1},
                               {"JUCE's host at 200 %", {2, 1}, 1}};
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
            EXPECT_EQ(host.Open(), ZySize(800, 450));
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
    EXPECT_EQ(frame.window->GetHostSize(), ZySize(1200, 675));
    EXPECT_EQ(host.Open(), ZySize(1200, 675));
}
