/*
 * Drives one page of the gallery from the test's own thread and waits for what the page answers.
 * Windows are made, searched and destroyed inside ZyGuiThread::Call, while the hands and the log
 * are used from the calling thread. The page's callback appends lines to a queue under a mutex,
 * and Take removes them in order until the wanted one comes. Other waits poll a condition on the
 * GUI thread. The constructor must set the style and the state folder before it opens the window,
 * and the destructor closes the window before it joins the GUI thread.
 */
#include "gallery/Scene.h"

#include "gallery/Pages.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyTexturedStyle.h"
#include "platform/ZyGuiThread.h"

#include <gmock/gmock.h>

#include <ranges>
#include <stdexcept>
#include <thread>

using namespace std::chrono_literals;

namespace
{
constexpr auto patience = 30s; ///< Busy machines take their time.

// A hidden control hides everything inside it. For "a/b", the control a strips its own name and
// its descendants look for "b" at any depth; path is passed by value, so controls beside a still
// look for "a/b".
ZyControl* FindInside(ZyControl& control, std::string_view path)
{
    if (!control.IsVisible())
        return nullptr;
    const std::string name = control.GetName().ToUTF8();
    if (path == name)
        return &control;
    if (path.starts_with(name + "/"))
        path.remove_prefix(name.size() + 1);
    for (const auto& child : control.GetChildren())
        if (ZyControl* found = FindInside(*child, path))
            return found;
    return nullptr;
}

ZyControl* FindControl(const char* path)
{
    const auto windows = ZyWindowSystem::Get().GetWindows();
    for (ZyWindow* window : windows | std::views::reverse)
        if (ZyControl* found = window->IsOnScreen() ? FindInside(*window, path) : nullptr)
            return found;
    return nullptr;
}

bool ComesAbout(const std::function<bool()>& condition)
{
    // A condition that holds at once costs no sleep. One that first holds in a round begun before
    // the end still counts, however long that round took.
    const auto end = std::chrono::steady_clock::now() + patience;
    for (bool isTrue = false; std::chrono::steady_clock::now() < end; std::this_thread::sleep_for(5ms))
    {
        ZyGuiThread::Call([&] { isTrue = condition(); });
        if (isTrue)
            return true;
    }
    return false;
}
} // namespace

Scene::Scene(const char* page)
    : m_hands(GetParam() == std::string("Xvfb") ? Hands::CreateReal() : Hands::CreateInMemory()), m_page(page)
{
    ZyGuiThread::Call([this] {
        ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyTexturedStyle>());
        ZyWindowSystem::Get().SetStateFolder(m_stateFolder.GetPath().string());
    });
    Open();
}

Scene::~Scene()
{
    // The callback of the page writes to m_lines under m_mutex. Both are declared after m_window
    // and would be destroyed before it, so the window has to go first.
    Close();
    ZyGuiThread::Join();
}

void Scene::Open()
{
    ZyGuiThread::Call([this] {
        m_window = std::make_unique<ZyWindow>("Gallery");
        m_window->SetCaption("Gallery");
        m_window->SetSize({800, 450});
        GetGalleryPage(m_page).fill(*m_window, [this](const ZyString& line) { Write(line.ToUTF8()); });
        m_window->ShowModeless(nullptr);
    });
    WaitForWindow("Gallery");
}

void Scene::Close()
{
    ZyGuiThread::Call([this] {
        m_window->Close();
        m_window.reset();
    });
}

void Scene::Reopen()
{
    Close();
    Open();
    // Click and Drag wait for this themselves, but input sent straight through m_hands would not.
    WaitUntil([] { return !ZyWindowSystem::Get().AreClicksGuarded(); });
}

void Scene::Click(ZyPoint point, ZyMouseButton button)
{
    WaitUntil([] { return !ZyWindowSystem::Get().AreClicksGuarded(); });
    m_hands->Move(point);
    m_hands->Click(button);
}

void Scene::Drag(ZyPoint from, ZyPoint to)
{
    WaitUntil([] { return !ZyWindowSystem::Get().AreClicksGuarded(); });
    m_hands->Move(from);
    m_hands->Press();
    m_hands->Move(to);
    m_hands->Release();
}

void Scene::Type(std::initializer_list<const char*> keys)
{
    for (const char* key : keys)
        m_hands->Key(key);
}

void Scene::Write(std::string line)
{
    const std::lock_guard guard(m_mutex);
    m_lines.push_back(std::move(line));
    m_hasLine.notify_one();
}

/// Returns the lines before it.
std::vector<std::string> Scene::Take(const std::string& line)
{
    std::unique_lock lock(m_mutex);
    std::vector<std::string> before;
    // One deadline serves the whole call, so a stream of other lines can't prolong it. With A, B
    // and C in the queue, Take("B") returns A and leaves C for the next call.
    const auto end = std::chrono::steady_clock::now() + patience;
    while (m_hasLine.wait_until(lock, end, [this] { return !m_lines.empty(); }))
    {
        const std::string next = m_lines.front();
        m_lines.pop_front();
        if (next == line)
            return before;
        before.push_back(next);
    }
    // By now all lines that came are used up. The empty result keeps ExpectNext from reporting a
    // second failure.
    ADD_FAILURE() << "\"" << line << "\" never came, but " << testing::PrintToString(before);
    return {};
}

void Scene::ExpectNext(const std::string& line) { EXPECT_THAT(Take(line), testing::IsEmpty()) << "before " << line; }

void Scene::WaitUntil(const std::function<bool()>& condition, std::source_location caller)
{
    if (!ComesAbout(condition))
        ADD_FAILURE_AT(caller.file_name(), static_cast<int>(caller.line())) << "It never came about.";
}

void Scene::WaitForWindow(const char* name)
{
    const auto isActive = [name] {
        const ZyControl* window = FindControl(name);
        return window && window->GetWindow()->IsActive();
    };
    EXPECT_TRUE(ComesAbout(isActive)) << "The window \"" << name << "\" never got the keyboard.";
    m_hands->Settle();
}

ZyControl& Scene::GetControl(const char* name)
{
    if (ZyControl* control = FindControl(name))
        return *control;
    throw std::runtime_error(std::string("No control \"") + name + "\" is showing.");
}

ZyRect Scene::GetPlace(const char* name)
{
    ZyRect place;
    const auto isShowing = [&] {
        // A control that is found but still has an empty area counts as not showing, so the wait
        // goes on. After a timeout the caller gets an empty rectangle along with the failure.
        if (const ZyControl* control = FindControl(name))
            place = ZyMove(control->GetBounds(), control->ToScreen({0, 0}));
        return !place.IsEmpty();
    };
    EXPECT_TRUE(ComesAbout(isShowing)) << "No control \"" << name << "\" is showing.";
    return place;
}

ZyPoint Scene::Find(const char* name)
{
    const ZyRect place = GetPlace(name);
    return {(place.x1 + place.x2) / 2, (place.y1 + place.y2) / 2};
}
