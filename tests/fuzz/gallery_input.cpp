// A user who does anything at all, on a desktop in memory.

#include "gallery/Gallery.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyKey.h"
#include "platform/ZyMemoryDesktop.h"

#include <array>
#include <span>

namespace
{
constexpr std::array<std::uint32_t, 12> keys{ZyKeyTab, ZyKeyEnter,     ZyKeyEscape, ZyKeySpace, ZyKeyLeft, ZyKeyDown,
                                             ZyKeyF1,  ZyKeyBackspace, 'S',         'C',        'V',       'X'};

/// Carries out one action. Three bytes say which, and where.
void Act(ZyMemoryDesktop& desktop, ZyWindow& window, std::span<const std::uint8_t, 3> bytes)
{
    using Type = ZyNativeEvent::Type;
    const std::uint8_t button = std::uint8_t(1 << bytes[1] % 3);
    const std::uint32_t key = keys[bytes[1] % keys.size()];
    const auto tell = [&window](ZyNativeEvent event) { window.OfferEvent(event); };
    switch (bytes[0] % 16)
    {
    case 0:
    case 1:
    case 2:
        return desktop.PressButton(button);
    case 3:
    case 4:
    case 5:
        return desktop.ReleaseButton(button);
    case 6:
        return desktop.TurnWheel((bytes[1] - 128) * 8);
    case 7:
        return desktop.HoldModifiers(bytes[1] & 0x70);
    case 8:
        desktop.PressKey(key, bytes[2]);
        return;
    case 9:
        desktop.ReleaseKey(key);
        return;
    case 10:
        return tell({.type = std::array{Type::CaptureLost, Type::MouseLeave, Type::Hide, Type::Show}[bytes[1] % 4]});
    case 11:
        return window.SetRect(ZyRect::FromSize(bytes[1], bytes[2], 4 * bytes[1], 3 * bytes[2]));
    case 12:
        return tell({.type = Type::DropFiles, .x = 4 * bytes[1], .y = 2 * bytes[2], .files = {"/tmp/a.wav", "\xFF"}});
    default:
        // Most of it should hit the gallery, which lies in the middle of the screen.
        return desktop.MoveMouse(540 + bytes[1] * 830 / 255, 270 + bytes[2] * 520 / 255);
    }
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static ZyMemoryDesktop* desktop = nullptr;
    std::unique_ptr<ZyWindow> window;
    ZyGuiThread::Call([&] {
        if (!desktop)
        {
            auto fresh = std::make_unique<ZyMemoryDesktop>();
            desktop = fresh.get();
            ZyWindowSystem::Get().SetDesktop(std::move(fresh));
        }
        window = std::make_unique<ZyWindow>("Gallery");
        window->SetSize({800, 450});
        window->SetCaption("Gallery");
        FillGallery(*window, [](const ZyString&) {});
        window->ShowModeless(nullptr);
    });
    // Each action is a task of its own, so that dialogs run in the loops inside it.
    constexpr std::size_t mostActions = 300;
    for (std::size_t action = 0; 3 * action + 3 <= size && action < mostActions; ++action)
        ZyGuiThread::Call([&] {
            if (window->IsOpen())
                Act(*desktop, *window, std::span<const std::uint8_t, 3>(data + 3 * action, 3));
        });
    ZyGuiThread::Call([&] {
        window->Close();
        window.reset();
        desktop->HoldModifiers(0);
        for (const std::uint8_t button : {1, 2, 4})
            desktop->ReleaseButton(button);
    });
    return 0;
}
