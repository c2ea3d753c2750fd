#include "platform/ZyHostLook.h"

#include <gtest/gtest.h>

#include <utility>
#include <vector>

using Size = ZyHostLook::Size;

/// How hosts have sized the window that they gave to an editor of 800 x 450 pixels.
struct RecordedHost
{
    const char* name;
    Size before; ///< When the editor came.
    Size margin; ///< How much larger than the editor it is at rest.
    /// What became of it, and then of the editor.
    std::vector<std::pair<Size, Size>> changes;
};

TEST(HostLook, EditorFillsTheWindowOfEachRecordedHostAndComesToRest)
{
    const RecordedHost hosts[]{
        {"Ardour, VST 2", {1, 1}, {0, 6}, {{{800, 456}, {800, 450}}, {{1000, 556}, {1000, 550}}}},
        {"Ardour, VST 2, with many editors", {1, 1}, {0, 6}, {{{800, 456}, {800, 450}}, {{800, 462}, {800, 450}}}},
        {"Ardour, VST 2, from a project",
         {1, 1},
         {0, 6},
         {{{897, 513}, {897, 513}}, {{897, 519}, {897, 507}}, {{897, 513}, {897, 507}}}},
        {"Ardour, VST 2, from a project, a little higher",
         {1, 1},
         {0, 6},
         {{{800, 503}, {800, 503}}, {{800, 509}, {800, 497}}, {{800, 503}, {800, 497}}}},
        {"Ardour, VST 3", {1, 1}, {}, {{{800, 450}, {800, 450}}, {{1000, 550}, {1000, 550}}}},
        {"MusE at 200 %", {1, 1}, {}, {{{800, 450}, {800, 450}}, {{898, 508}, {898, 508}}}},
        {"Qtractor at 200 %", {1, 1}, {}, {{{1600, 900}, {1600, 900}}, {{1700, 960}, {1700, 960}}}},
        {"Qtractor at 104 %", {1, 1}, {}, {{{832, 468}, {832, 468}}}},
        {"JUCE's host at 200 %", {1, 1}, {}, {{{1600, 900}, {1600, 900}}, {{800, 450}, {800, 450}}}},
        {"a window that was ready, at 200 %", {1600, 900}, {}, {{{1600, 900}, {1600, 900}}}},
        {"a window that was there for others", {1024, 768}, {}, {{{1024, 768}, {800, 450}}, {{800, 450}, {800, 450}}}},
        {"a bar that was there", {800, 480}, {0, 30}, {{{800, 480}, {800, 450}}, {{900, 580}, {900, 550}}}},
        {"a bar around a window from a project",
         {1, 1},
         {0, 40},
         {{{900, 590}, {900, 590}},
          {{900, 590}, {900, 590}},
          {{900, 630}, {900, 550}},
          {{900, 630}, {900, 550}},
          {{900, 590}, {900, 550}}}},
        {"a bar that comes late",
         {800, 450},
         {0, 40},
         {{{800, 450}, {800, 450}}, {{800, 490}, {800, 490}}, {{800, 530}, {800, 490}}}},
        {"a window that is too small", {800, 450}, {}, {{{300, 200}, {640, 360}}}},
    };
    for (const RecordedHost& host : hosts)
    {
        SCOPED_TRACE(host.name);
        ZyHostLook look{.host = host.before};
        Size editor{800, 450};
        for (const auto& [window, expected] : host.changes)
        {
            look = look.Follow(window, editor, {640, 360}, true);
            editor = look.size;
            EXPECT_EQ(editor, expected);
        }
        const Size wrapped{editor.width + host.margin.width, editor.height + host.margin.height};
        EXPECT_EQ(look.Follow(wrapped, editor, {640, 360}, true).size, editor);
    }
}

TEST(HostLook, EditorAlsoFollowsAUserWhoEnlargesTheWindowTwiceByTheSame)
{
    ZyHostLook look{.host = {800, 450}};
    Size editor{800, 450};
    for (const Size window : {Size{900, 500}, Size{1000, 550}, Size{1100, 600}})
    {
        look = look.Follow(window, editor, {640, 360}, false);
        editor = look.size;
        EXPECT_EQ(editor, window);
    }
}

/// Its first change after a project gave it its size looks like the bar of a host that answers the editor.
TEST(HostLook, EditorFillsAWindowThatTheUserEnlargesAtOnceWhereNoAnswerComes)
{
    for (const Size step : {Size{0, 40}, Size{5, 70}})
    {
        ZyHostLook look{.host = {1, 1}};
        Size editor{800, 450}, window{897, 513};
        const auto look_at = [&](bool isAnswer) {
            editor = (look = look.Follow(window, editor, {640, 360}, isAnswer)).size;
        };
        look_at(true);
        for (int time = 0; time < 3; ++time)
        {
            window = {window.width + step.width, window.height + step.height};
            look_at(true);
            look_at(true);
        }
        look_at(false);
        EXPECT_EQ(editor, window);
    }
}
