#include "plugin/ZySharedValue.h"

#include <array>
#include <deque>
#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <thread>

using namespace std::chrono_literals;

namespace
{
/// A parameter of a plug-in and what its host does, with a clock that moves by hand.
struct Parameter
{
    /// The user moves it, or chooses a preset.
    void Edit(double value)
    {
        own = value;
        shared.Edit(own, moment);
    }
    /// The song steps to a preset.
    void Step(double value)
    {
        own = value;
        shared.Step(own, moment);
    }
    /// The host has heard of the first.
    void StepTwice(std::chrono::milliseconds time)
    {
        Step(0.3);
        Tell();
        Wait(time);
        Step(0.6);
    }
    void Play(double value) { own = value; } ///< By a MIDI controller, of which no host hears.
    /// What happens before the host has heard it is up to the caller.
    bool Tell(const std::function<void()>& meanwhile = [] {})
    {
        const bool isTold = shared.BeginTelling(own, moment);
        meanwhile();
        shared.EndTelling();
        return isTold;
    }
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

/// One that plays a curve before each block, or brings back what it is told. In Latch mode the first edit that it hears
/// of ends the curve.
struct Host
{
    enum class Mode
    {
        NoCurve,
        Play,
        Latch,
    };

    explicit Host(unsigned seed) : random(seed) {}

    int Draw(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    double DrawValue() { return std::array{0.3, 0.6, 0.8}.at(static_cast<std::size_t>(Draw(3))); }

    /// The song steps to it, or the user chooses it, who needs an editor for that.
    void LoadPreset(double preset)
    {
        if (preset == parameter.own)
            return;
        hasEditor && (mode == Mode::Latch || Draw(2)) ? parameter.Edit(preset) : parameter.Step(preset);
        hasNews = true;
    }

    void Pass(int milliseconds)
    {
        for (const int end = time + milliseconds; time < end; ++time)
        {
            parameter.Wait(1ms);
            if (hasEditor && time % listeningPace == 0)
                Listen();
            if (time % blockLength == 0)
                BeginBlock();
        }
    }

    void Listen()
    {
        if (!std::exchange(hasNews, false) || !parameter.Tell([this] { BeginBlock(); }))
            return;
        playsCurve = mode == Mode::Play;
        echoes.emplace_back(time + echoDelay, parameter.own);
    }

    void BeginBlock()
    {
        if (playsCurve)
        {
            played = curve + slope * time;
            parameter.Hear(played);
            isFollowed = isFollowed && std::abs(parameter.own - played) < 2e-4;
        }
        for (; !echoes.empty() && echoes.front().first <= time; echoes.pop_front())
            if (!playsCurve)
                parameter.Hear(echoes.front().second);
    }

    std::mt19937 random;
    const Mode mode = static_cast<Mode>(Draw(3));
    const bool hasEditor = Draw(4) > 0;
    const int listeningPace = 1 + Draw(25), blockLength = 1 + Draw(25), echoDelay = Draw(60);
    Parameter parameter;
    bool hasNews = false; ///< For the host.
    int time = 0;
    bool playsCurve = mode != Mode::NoCurve;
    const double slope = Draw(2) * 3e-5; ///< In a millisecond.
    double curve = 0.4, played = 0;
    bool isFollowed = true;                    ///< In each block.
    std::deque<std::pair<int, double>> echoes; ///< When it brings back what.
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
        {"the same while it is about to hear of it", [](Parameter& p) { p.Edit(0.3), p.Tell([&] { p.Hear(0.8); }); },
         0.3, 0.3},
        {"an edit during that, before which the host brings back the other",
         [](Parameter& p) { p.Edit(0.3), p.Tell([&] { p.Edit(0.6); }), p.Hear(0.3), p.Tell(); }, 0.6, 0.6},
        {"the same where it never hears of it", [](Parameter& p) { p.Edit(0.3), p.Hear(0.8); }, 0.3, 0.8},
        {"a drag during a curve", [](Parameter& p) { p.SetHeld(true), p.Edit(0.3), p.Tell(), p.Hear(0.8); }, 0.3, 0.3},
        {"its release", [](Parameter& p) { p.SetHeld(true), p.Hear(0.8), p.SetHeld(false); }, 0.8, 0.8},
        {"a value that an earlier preset had", [](Parameter& p) { p.StepTwice(ZySharedValue::doubt), p.Hear(0.3); },
         0.3, 0.3},
        {"the same after the host has heard of the later preset",
         [](Parameter& p) { p.StepTwice(ZySharedValue::doubt), p.Tell(), p.Hear(0.3); }, 0.3, 0.3},
        {"a preset that comes back while the song steps on to the next one",
         [](Parameter& p) { p.StepTwice(20ms), p.Hear(0.3), p.Tell(); }, 0.6, 0.6},
        {"the same after the host has heard of the next one",
         [](Parameter& p) { p.StepTwice(20ms), p.Tell(), p.Hear(0.3), p.Hear(0.6); }, 0.6, 0.6},
        {"a curve that comes by a preset's value again",
         [](Parameter& p) { p.Step(0.3), p.Tell(), p.Hear(0.8), p.Hear(0.3); }, 0.3, 0.3},
        {"a controller that has gone on from an edit",
         [](Parameter& p) { p.Edit(0.3), p.Play(0.9), p.Tell(), p.Hear(0.9); }, 0.9, 0.9},
        {"the same after the host has heard the edit",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Play(0.9), p.Hear(0.3); }, 0.9, 0.9},
        {"the same after a drag, whose last edits the host brings back",
         [](Parameter& p) { p.Edit(0.3), p.Tell(), p.Edit(0.6), p.Tell(), p.Hear(0.3), p.Hear(0.6), p.Play(0.9); }, 0.9,
         0.9},
        {"a loaded project",
         [](Parameter& p) { p.SetHeld(true), p.Hear(0.8), p.shared.Load(p.own, p.moment), p.SetHeld(false); }, 0.5,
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

/// On its audio thread, at any moment of the edit. In Latch mode the curve would go on if the host didn't hear of it.
TEST(SharedValue, AHostHearsOfEachEditWhileItPlaysACurve)
{
    ZySharedValue shared;
    std::atomic<ZySharedValue::Clock::time_point> now = ZySharedValue::Clock::now();
    std::jthread host([&](const std::stop_token& token) {
        while (!token.stop_requested())
        {
            const ZySharedValue::Moment moment{.time = now};
            shared.Hear(0.8, moment);
            shared.Choose(0.5, moment);
        }
    });
    int missed = 0;
    for (int edits = 0; edits < 300000; ++edits)
    {
        now = now.load() + ZySharedValue::doubt;
        const ZySharedValue::Moment moment{.time = now};
        shared.Edit(0.5, moment);
        missed += !shared.BeginTelling(0.5, moment);
        shared.EndTelling();
    }
    EXPECT_EQ(missed, 0);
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
TEST(SharedValue, AHostThatHasGoneOnNeedsNotHearOfASongsPreset)
{
    Parameter parameter;
    parameter.Step(0.3);
    parameter.Hear(0.8);
    EXPECT_FALSE(parameter.Tell());
    parameter.Step(0.6);
    EXPECT_TRUE(parameter.Tell());
    parameter.Step(0.4);
    parameter.Hear(0.6); // It only brings that back.
    EXPECT_TRUE(parameter.Tell());
}

TEST(SharedValue, PresetsHoldUnlessACurvePlaysOnWhateverTheOrder)
{
    for (unsigned seed = 1; seed <= 3000; ++seed)
    {
        Host host(seed);
        double preset = 0;
        for (int events = 1 + host.Draw(6); events > 0; --events)
        {
            host.Pass(host.Draw(host.Draw(2) ? 30 : 500));
            if (host.mode == Host::Mode::Play && host.Draw(3) == 0)
                host.curve = host.DrawValue();
            else
                host.LoadPreset(preset = host.DrawValue());
        }
        host.Pass(600);
        EXPECT_NEAR(host.parameter.own, host.playsCurve ? host.played : preset, 2e-4) << seed;
        EXPECT_EQ(host.playsCurve, host.mode == Host::Mode::Play || (host.mode == Host::Mode::Latch && !host.hasEditor))
            << seed;
        EXPECT_TRUE(host.isFollowed || host.hasEditor) << seed;
    }
}
