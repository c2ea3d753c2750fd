/*
 * Sends random or scripted input to the display in screen coordinates, and knows the windows only
 * from the list that ZyScreen gives. Act makes one gesture or hands over to a route; Follow takes
 * a route's steps and moves on to each window that a step opens. The session is run between
 * inputs, because its work is done on this same thread. Routes aim by a scale, which may be
 * guessed anew when one fails.
 */
#include "soak/ZyUser.h"

#include "soak/ZySession.h"

#include <algorithm>
#include <ranges>

using namespace std::chrono_literals;
using enum ZyKeyCode;

bool ZyUser::Follow(const ZyRoute& route, std::chrono::milliseconds patience)
{
    std::optional<Window> window = AwaitWindow(ZySession::editorTitle, {}, patience);
    if (window)
        m_screen.Activate(*window);
    for (const ZyStep& step : route.steps)
    {
        if (!window)
            break;
        m_session.Run(patience / 20); // A window that has just come may not have the keyboard yet.
        const std::vector<Window> known = m_screen.GetWindows();
        // Looked up again, since it may have moved. A window that has gone gets no input, but what
        // the step should open is still awaited.
        if (const auto moved = std::ranges::find(known, window->id, &Window::id); moved != known.end())
            TakeStep(step, *moved);
        // The list from before the step keeps an older window of the same title from being taken
        // for the new one.
        if (!step.opens.empty())
            window = AwaitWindow(step.opens, known, patience);
    }
    return window.has_value();
}

std::optional<ZyScreen::Window> ZyUser::AwaitWindow(const std::string& title, const std::vector<Window>& known,
                                                    std::chrono::milliseconds patience)
{
    constexpr int leastLooks = 5; // However slow the GUI thread is.
    const auto end = std::chrono::steady_clock::now() + patience;
    for (int looks = 0; looks < leastLooks || std::chrono::steady_clock::now() < end; ++looks)
    {
        m_session.Run(20ms);
        m_session.AwaitGuiThread();
        const std::vector<Window> windows = m_screen.GetWindows();
        // From the topmost down, so that the upper one of several editors is found.
        for (const Window& window : windows | std::views::reverse)
            if (window.title == title && std::ranges::count(known, window.id, &Window::id) == 0)
                return window;
    }
    return std::nullopt;
}

void ZyUser::TakeStep(const ZyStep& step, const Window& window)
{
    ++m_reach[window.title];
    for (const ZyKeyCode key : step.keys)
        Press(key);
    if (step.button == 0)
        return;
    // Negative places count from the right or bottom edge: in a window at 100 that is 700 wide, x
    // = -20 at 150 percent gives 100 + 700 - 30 = 770.
    m_screen.MoveMouse(window.x + (step.x < 0 ? window.width : 0) + step.x * m_scale.x / 100,
                       window.y + (step.y < 0 ? window.height : 0) + step.y * m_scale.y / 100);
    Click(step.button, step.clicks);
}

void ZyUser::Act()
{
    const std::vector<Window> windows = m_screen.GetWindows();
    // Routes begin in an editor, so they are tried ten times as often while one is on top.
    if (windows.empty() || m_random.OneIn(windows.back().title == ZySession::editorTitle ? 15 : 150))
        return FollowAnyRoute();
    const Window& window = m_random.OneIn(30) ? m_random.Pick(windows) : windows.back();
    if (&window != &windows.back())
        m_screen.Activate(window);
    ++m_reach[window.title];

    std::vector<ZyKeyCode> held;
    for (const ZyKeyCode modifier : {Control, Shift, Alt})
        if (m_random.OneIn(10))
            held.push_back(modifier);
    if (m_random.OneIn(40))
        held = {Control, Shift, Alt};
    for (const ZyKeyCode modifier : held)
        m_screen.SetKey(modifier, true);
    Gesture(window);
    // Keys left down would change the meaning of the input that follows.
    for (const ZyKeyCode modifier : held)
        m_screen.SetKey(modifier, false);
    m_session.Run(m_random.OneIn(4) ? 0ms : 30ms); // At times faster than the windows can follow.
    if (m_random.OneIn(3))
        m_session.AwaitGuiThread();
}

void ZyUser::FollowAnyRoute()
{
    if (Follow(m_random.Pick(ZyGetRoutes()), 800ms))
    {
        m_provenScale = m_scale;
        return;
    }
    // Taken together, two in three failures go back to the scale that last worked, one in nine
    // tries 100 percent, and two in nine try random sizes.
    const Scale guess = m_random.OneIn(3) ? Scale{} : Scale{m_random.Between(80, 200), m_random.Between(80, 200)};
    m_scale = m_random.OneIn(3) ? guess : m_provenScale;
    Press(Escape); // A dialog may be in the way.
}

void ZyUser::Gesture(const Window& window)
{
    constexpr int left = 1, right = 3, wheelUp = 4, wheelDown = 5;
    PointAtRandom(window);
    const int choice = m_random.Below(20);
    if (choice < 8)
        Click(left, 1);
    else if (choice < 10)
        Click(left, 2);
    else if (choice < 12)
        Click(m_random.Between(left + 1, right), 1);
    else if (choice < 13)
        Click(m_random.Between(wheelUp, wheelDown), m_random.Between(1, 8));
    else if (choice < 16)
        Drag(window);
    else
        Type();
}

/// Most controls lie along the edges.
void ZyUser::PointAtRandom(const Window& window)
{
    // Half the places are spread evenly, and a quarter lie near each end. With a length of 700 and
    // an edge of 190, those are 0 to 189 and 510 to 699. In a shorter window the length limits the
    // depth, so the place stays inside.
    const auto choose = [this](int length, int edge) {
        const int depth = m_random.Below(std::min(length, edge));
        return m_random.OneIn(2) ? m_random.Below(length) : m_random.OneIn(2) ? depth : length - 1 - depth;
    };
    const int x = choose(window.width, 190), y = choose(window.height, 120);
    m_screen.MoveMouse(window.x + x, window.y + y);
}

void ZyUser::Drag(const Window& window)
{
    if (m_random.OneIn(15)) // The grip that resizes.
        m_screen.MoveMouse(window.x + window.width - 2, window.y + window.height - 2);
    const int button = m_random.OneIn(5) ? m_random.Between(2, 3) : 1;
    m_screen.SetButton(button, true);
    for (int moves = m_random.Between(1, 4); moves > 0; --moves)
    {
        // A made-up window that reaches 50 pixels beyond the real one at the left and top, and 100
        // at the right and bottom, so that drags also lead outside.
        PointAtRandom({0, "", window.x - 50, window.y - 50, window.width + 150, window.height + 150});
        if (m_random.OneIn(15))
            Type();
        m_session.Run(10ms);
    }
    m_screen.SetButton(button, false);
}

void ZyUser::Type()
{
    static constexpr ZyKeyCode commands[]{Escape, Return, Return, Tab, Tab,      Space, Backspace,
                                          Delete, Insert, F1,     F2,  Up,       Down,  Down,
                                          Left,   Right,  Home,   End, PageDown, PageUp};
    // Half the keys come from the list, where one named twice is twice as likely, the others from
    // places 10 to 65, modifiers among them.
    for (int keys = m_random.Between(1, 4); keys > 0; --keys)
        Press(m_random.OneIn(2)
                  ? m_random.Pick(commands)
                  : static_cast<ZyKeyCode>(m_random.Between(static_cast<int>(Escape) + 1, static_cast<int>(Space))));
}

void ZyUser::Click(int button, int times)
{
    // Two clicks are down, up, down, up, so the button ends released.
    for (int change = 0; change < 2 * times; ++change)
        m_screen.SetButton(button, change % 2 == 0);
}

void ZyUser::Press(ZyKeyCode key)
{
    m_screen.SetKey(key, true);
    m_screen.SetKey(key, false);
}
