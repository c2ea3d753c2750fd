#pragma once

#include "soak/ZyRandom.h"
#include "soak/ZyRoutes.h"

#include <chrono>
#include <map>
#include <optional>

class ZySession;

/// Works the mouse and the keyboard. Whenever it waits, the session runs.
class ZyUser
{
public:
    ZyUser(ZyScreen& screen, ZySession& session, unsigned seed) : m_screen(screen), m_session(session), m_random(seed)
    {}

    /// Starts in the topmost editor. False when a window takes longer to come than the user has patience.
    bool Follow(const ZyRoute& route, std::chrono::milliseconds patience);

    /// One random gesture, mostly in the topmost window; now and then a route, since chance seldom gets that far.
    void Act();

    /// How many gestures began in the windows of each title.
    const std::map<std::string, int>& GetReach() const { return m_reach; }

private:
    using Window = ZyScreen::Window;

    /// The style's size in percent.
    struct Scale
    {
        int x = 100, y = 100;
    };

    std::optional<Window> AwaitWindow(const std::string& title, const std::vector<Window>& known,
                                      std::chrono::milliseconds patience);
    void TakeStep(const ZyStep& step, const Window& window);
    void FollowAnyRoute();
    void Gesture(const Window& window);
    void PointAtRandom(const Window& window);
    void Drag(const Window& window);
    void Type();
    void Click(int button, int times);
    void Press(ZyKeyCode key);

    ZyScreen& m_screen;
    ZySession& m_session;
    ZyRandom m_random;
    Scale m_scale, m_provenScale; ///< Random input changes it unseen: a guess, and the last one that led somewhere.
    std::map<std::string, int> m_reach;
};
