#pragma once

#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/windows/ZyWindow.h"
#include "support/TestDesktop.h"

/// Writes down what it hears of.
struct Probe final : ZyControl
{
    explicit Probe(ZyString name, std::string& heard) : ZyControl(std::move(name)), log(heard)
    {
        SetControlType(ZyControlType::Button);
        SetHoverFeedback(true);
        const auto note = [this](const char* what) { return [this, what] { Write(what); }; };
        OnClick.Connect(*this, note("click"));
        OnRightClick.Connect(*this, note("right"));
        OnDoubleClick.Connect(*this, note("double"));
    }

    void Write(const std::string& what) { log += GetName().ToUTF8() + ":" + what + " "; }

    void OnMouseEnter() override { Write("enter"); }
    void OnMouseLeave() override { Write("leave"); }
    void OnFocusGained() override { Write("focus"); }
    bool OnCharacter(const ZyCharacterEvent& event) override
    {
        Write("'" + ZyString(event.character).ToUTF8() + "'");
        return true;
    }

    void Paint(ZyDrawer&) override { ++paintings; }
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

    std::string& log;
    int paintings = 0;
};

/// A window of 200 by 100 at the screen's corner with two probes side by side, a and b. It may lie in a host's window.
struct TestWindow
{
    explicit TestWindow(std::uintptr_t host = 0)
        : window("test", host != 0 ? ZyWindow::Kind::Embedded : ZyWindow::Kind::Application)
    {
        window.SetSavesState(false);
        window.SetPosition({0, 0});
        ZyControl& panel = window.AddChild<ZyControl>();
        panel.SetControlType(ZyControlType::Panel);
        panel.SetTabStop(false);
        window.AddLayout<ZyLayoutClient>(ZyAxis::Y).AddControl(panel);
        auto& row = panel.AddLayout<ZyLayoutClient>(ZyAxis::X);
        for (Probe** probe : {&a, &b})
        {
            *probe = &panel.AddChild<Probe>(probe == &a ? "a" : "b", log);
            (*probe)->SetMinimalClientSize({80, 60});
            row.AddControl(**probe);
        }
        if (host != 0)
            window.ShowEmbedded(host);
        else
            window.ShowModeless(nullptr);
        RunPosted();
        log.clear();
    }

    ZyPoint GetCentre(const ZyControl& control) const
    {
        return window.GetPosition() + control.GetWindowPosition() +
               ZyPoint{control.GetSize().x / 2, control.GetSize().y / 2};
    }

    std::string Take()
    {
        RunPosted();
        return std::exchange(log, {});
    }

    TestDesktop screen;
    std::string log;
    ZyWindow window;
    Probe* a = nullptr;
    Probe* b = nullptr;
};
