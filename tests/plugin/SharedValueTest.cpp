#include "plugin/ZySharedValue.h"

#include <functional>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace
{
/// A parameter of a plug-in and what its host does, with a clock that moves by hand.
struct Parameter
{
    /// The user's hand moves it.
    void Edit(double value)
    {
        own = value;
        shared.Edit(moment);
    }
    void LoadPreset(double value)
    {
        own = value;
        shared.Replace(moment);
    }
    /// The host has heard of the first.
    void LoadTwoPresets(std::chrono::milliseconds time)
    {
        LoadPreset(0.3);
        Tell();
        Wait(time);
        LoadPreset(0.6);
    }
    void Play(double value) { own = value; } ///< By a MIDI controller, of which no host hears.
    bool Tell() { return shared.Tell(own, moment); }
    /// As the host rounds it.
    void Hear(double value)
    {
        shared.Hear(static_cast<float>(value), moment);
        Follow();
    }
    void SetHeld(bool isHeld)
    {
        shared.SetHeld(isHeld);
        Follow();
    }
    void Wait(std::chrono::milliseconds time)
    {
        moment.time += time;
        Follow();
    }
    void Follow() { own = shared.Choose(own, moment); }

    ZySharedValue shared;
    ZySharedValue::Moment moment;
    double own = 0.5;
};

struct Case
{
    const char* name;
    std::function<void(Parameter&)> happen;
    double now, later; ///< What holds at once, and after the doubt.
};
} // namespace

TEST(SharedValue, TheLastWordHolds)
{
    const Case cases[] = {
        {"the host's own value", [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Hear(0.8); }, 0.8, 0.8},
        {"an edit that comes back rounded", [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Hear(0.3); }, 0.3, 0.3},
        {"an older edit comes back before the host hears the newest",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Edit(0.6), p.Hear(0.3), p.Tell(); }, 0.6, 0.6},
        {"and after it, with the newest behind it",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Edit(0.6), p.Tell(), p.Hear(0.3), p.Hear(0.6); }, 0.6, 0.6},
        {"an older edit with which the host stays, as after an undo",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Edit(0.6), p.Tell(), p.Hear(0.3); }, 0.6, 0.3},
        {"a curve's value that the host has sent before it heard of the edit",
         [](Parameter& p) { p.Edit(0.3), p.Hear(0.8), p.Tell(); }, 0.3, 0.3},
        {"the same where it never hears of it", [](Parameter& p) { p.Edit(0.3), p.Hear(0.8); }, 0.3, 0.8},
        {"a drag during a curve", [](Parameter& p) { p.SetHeld(true), p.Edit(0.3), p.Tell(), p.Hear(0.8); }, 0.3, 0.3},
        {"its release", [](Parameter& p) { p.SetHeld(true), p.Hear(0.8), p.SetHeld(false); }, 0.8, 0.8},
        {"a value that an earlier preset had",
         [](Parameter& p) { p.LoadTwoPresets(ZySharedValue::doubt), p.Hear(0.3); }, 0.3, 0.3},
        {"the same after the host has heard of the later preset",
         [](Parameter& p) { p.LoadTwoPresets(ZySharedValue::doubt), p.Tell(), p.Hear(0.3); }, 0.3, 0.3},
        {"a preset that comes back while the user steps on to the next one",
         [](Parameter& p) { p.LoadTwoPresets(20ms), p.Hear(0.3), p.Tell(); }, 0.6, 0.6},
        {"the same after the host has heard of the next one",
         [](Parameter& p) { p.LoadTwoPresets(20ms), p.Tell(), p.Hear(0.3), p.Hear(0.6); }, 0.6, 0.6},
        {"a curve that comes by a preset's value again",
         [](Parameter& p) { p.LoadPreset(0.3), p.Tell(), p.Hear(0.8), p.Hear(0.3); }, 0.3, 0.3},
        {"a controller that has gone on from an edit",
         [](Parameter& p) { p.Edit(0.3), p.Play(0.9), p.Tell(), p.Hear(0.9); }, 0.9, 0.9},
        {"the same after the host has heard the edit",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Play(0.9), p.Hear(0.3); }, 0.9, 0.9},
        {"the same after a drag, whose last edits the host brings back",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Edit(0.6), p.Tell(), p.Hear(0.3), p.Hear(0.6), p.Play(0.9); }, 0.9,
         0.9},
        {"a loaded project", [](Parameter& p) { p.SetHeld(true), p.Hear(0.8), p.shared.Load(), p.SetHeld(false); }, 0.5,
         0.5},
    };
    for (const Case& each : cases)
    {
        Parameter parameter;
        each.happen(parameter);
        EXPECT_NEAR(parameter.own, each.now, 1e-6) << each.name;
        parameter.Wait(ZySharedValue::doubt);
        EXPECT_NEAR(parameter.own, each.later, 1e-6) << each.name;
    }
}

TEST(SharedValue, WhileTheHostRendersItsWordHoldsAtOnce)
{
    Parameter parameter;
    parameter.moment.isRendering = true;
    parameter.SetHeld(true);
    for (const double value : {0.3, 0.6})
    {
        parameter.Edit(value);
        parameter.Tell();
    }
    parameter.Hear(0.3);
    EXPECT_NEAR(parameter.own, 0.3, 1e-6);
}

/// Without an open editor, it may hear of a preset only minutes later.
TEST(SharedValue, AHostThatHasGoneOnNeedsNotHearOfAPreset)
{
    Parameter parameter;
    parameter.LoadPreset(0.3);
    parameter.Hear(0.8);
    EXPECT_FALSE(parameter.Tell());
    parameter.LoadPreset(0.6);
    EXPECT_TRUE(parameter.Tell());
    parameter.LoadPreset(0.4);
    parameter.Hear(0.6); // It only brings that back.
    EXPECT_TRUE(parameter.Tell());
}
