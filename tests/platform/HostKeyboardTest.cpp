#include "platform/ZyGuiThread.h"
#include "platform/ZyHostKeyboard.h"

#include <gtest/gtest.h>

#include <utility>
#include <vector>

using namespace std::chrono_literals;
using Keys = ZyHostKeyboard::Keys;
using Owner = ZyHostKeyboard::Owner;
using Step = ZyHostKeyboard::Step;

namespace
{
enum Heard
{
    WantNone,
    WantSome,
    WantMost,
    WantAll,
    Expect,
    Follow,
};

struct Moment
{
    std::chrono::milliseconds time;
    Heard heard;
    Owner owner = Owner::Other;
    Step expected = Step::None;
};

/// What editors have heard while somebody worked with them. Where nothing changes, it is left out.
struct RecordedHost
{
    const char* name;
    bool isDeaf;
    std::vector<Moment> moments;
    bool isLeft = false; ///< At the end the user works in the host, and nobody types in the editor.
};
} // namespace

TEST(HostKeyboard, GoesWhereTheUserIsInEachRecordedHost)
{
    using enum ZyHostKeyboard::Owner;
    const RecordedHost hosts[]{
        {"Ardour on GNOME, which gives the host the keyboard with the same click",
         false,
         {{0ms, WantSome, Host, Step::Take}, {11ms, Follow, Host, Step::Take}, {20ms, Follow, Editor}}},
        {"Ardour on GNOME, clicked twice",
         false,
         {{0ms, WantSome, Host, Step::Take}, {11ms, Follow, Host, Step::Take}, {300ms, WantSome, Host, Step::Take}}},
        {"Ardour on GNOME, a dialog that opens with the click and is closed at once",
         false,
         {{0ms, WantSome, Host, Step::Take},
          {11ms, Follow, Host, Step::Take},
          {300ms, Expect},
          {328ms, Follow, Host, Step::Take}}},
        {"Ardour, a dialog closed",
         false,
         {{0ms, WantSome, Editor}, {1000ms, Follow, Other}, {2000ms, Expect}, {2028ms, Follow, Host, Step::Take}}},
        {"Ardour, back to a knob", false, {{0ms, WantSome, Editor}, {1500ms, Follow, Other}, {2300ms, Follow, Host}}},
        {"Ardour, back to a knob that was turned with the keys",
         false,
         {{0ms, WantMost, Editor}, {1500ms, Follow, Other}, {2300ms, Follow, Host, Step::Take}}},
        {"Ardour, back to a name",
         false,
         {{0ms, WantAll, Editor}, {1500ms, Follow, Other}, {2300ms, Follow, Host, Step::Take}}},
        {"Ardour on GNOME, left with Alt+Tab soon after it was activated again",
         false,
         {{0ms, WantAll, Editor},
          {1805ms, Follow, Host, Step::Take},
          {1866ms, Follow, Host, Step::Take},
          {2483ms, Follow, Host, Step::Take},
          {2494ms, Follow, Other},
          {9000ms, Follow, Host, Step::Take}}},
        {"Ardour on GNOME, a click on a button of its own while somebody types",
         false,
         {{0ms, WantAll, Host, Step::Take},
          {11ms, Follow, Editor},
          {150ms, WantNone, Editor, Step::GiveBack},
          {151ms, Follow, HostAtMouse},
          {9000ms, Follow, Host}},
         true},
        {"Ardour on KWin, activated again and again while somebody types",
         false,
         {{0ms, WantAll, Editor},
          {1500ms, Follow, Host, Step::Take},
          {1516ms, Follow, Host, Step::Take},
          {6600ms, Follow, Host, Step::Take}}},
        {"Ardour, back by a click on a button of its own",
         false,
         {{0ms, WantAll, Editor}, {1500ms, Follow, Other}, {3000ms, Follow, HostAtMouse}, {9000ms, Follow, Host}},
         true},
        {"Ardour on openbox, a click on a button of its own while somebody types",
         false,
         {{0ms, WantAll, Editor}, {1500ms, Follow, HostAtMouse}, {9000ms, Follow, Host}},
         true},
        {"Ardour, closed while somebody types",
         false,
         {{0ms, WantAll, Editor}, {1500ms, WantNone, Other}, {9000ms, Follow, Host}},
         true},
        {"any, another editor in the same window",
         false,
         {{0ms, WantAll, Host, Step::Take}, {50ms, Follow, Neighbour}, {100ms, Follow, Host}},
         true},
        {"any, a control that is hidden by the click on it",
         false,
         {{0ms, WantSome, Host, Step::Take}, {50ms, WantNone, Editor, Step::GiveBack}, {60ms, Follow, Host}},
         true},
        {"any, a click into an empty place, then one into the host",
         false,
         {{0ms, WantSome, Editor}, {0ms, Expect}, {0ms, Follow, Editor}, {500ms, Follow, HostAtMouse}},
         true},
        {"any, insisting slowly",
         false,
         {{0ms, WantAll, Host, Step::Take}, {300ms, Follow, Host, Step::Take}, {600ms, Follow, Host, Step::Ask}}},
        {"Audacity, a click into the graph", true, {{0ms, WantSome, Host}}},
        {"Audacity, a name and Enter",
         true,
         {{0ms, WantAll, Host, Step::Take}, {10ms, Follow, Editor}, {1500ms, WantSome, Editor, Step::GiveBack}}},
        {"Audacity, back to a name",
         true,
         {{0ms, WantAll, Editor}, {1500ms, Follow, Other}, {2300ms, Follow, Host, Step::Take}}},
        {"Audacity, a dialog closed that was opened with the keys",
         true,
         {{0ms, WantMost, Editor}, {1000ms, Follow, Other}, {2000ms, Expect}, {2028ms, Follow, Host}}},
        {"Audacity, a dialog closed",
         true,
         {{0ms, WantSome, Host}, {1000ms, Follow, Other}, {2000ms, Expect}, {2028ms, Follow, Host}}},
    };
    ZyGuiThread::Call([&hosts] {
        const ZyStoppedClock clock;
        for (const auto& [name, isDeaf, moments, isLeft] : hosts)
        {
            SCOPED_TRACE(name);
            ZyHostKeyboard keyboard;
            keyboard.Meet(isDeaf);
            auto now = 0ms;
            for (const auto& [time, heard, owner, expected] : moments)
            {
                SCOPED_TRACE(time.count());
                clock.Advance(time - std::exchange(now, time));
                if (heard == Expect)
                    keyboard.Expect();
                else
                    EXPECT_EQ(heard == Follow ? keyboard.Follow(owner)
                                              : keyboard.Want(static_cast<Keys>(heard), owner == Editor),
                              expected);
            }
            EXPECT_EQ(keyboard.IsWanted(), !isLeft);
        }
    });
}
