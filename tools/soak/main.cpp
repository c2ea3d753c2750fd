// Uses the product's library as a restless host and a random user would, and says whether it held.

#include "soak/ZyFootprint.h"
#include "soak/ZySandbox.h"
#include "soak/ZySession.h"
#include "soak/ZyUser.h"
#include "support/ReadFile.h"
#include "support/VirtualDisplay.h"

#include <algorithm>
#include <cstdio>

#include <fcntl.h>
#include <malloc.h>
#include <poll.h>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Null unless the leak checker is linked in, so it has to be tested before the call.
extern "C" __attribute__((weak)) int __lsan_do_recoverable_leak_check();

namespace
{
constexpr const char* usage = R"(Usage: soak [--minutes N] [--seed N]
       soak --tour vst2|vst3

Plays 40 instances of both formats and gives random input to three editors and their windows, while instances come and
go and states load; half an hour, unless told otherwise. A seed repeats the choices, but not their timing. The tour
opens every window once instead. Both end by unloading the library, on a display and in a home folder of their own.
)";

struct Options
{
    int minutes = 30;
    unsigned seed = 1;
    ZySession::Format tour = nullptr;
};

Options ReadOptions(const std::vector<std::string>& words)
{
    Options options;
    // Words come in pairs. A last word without a value gets an empty one, which no option accepts.
    // atoi makes 0 of what doesn't start with a number, and 0 is refused as well.
    for (std::size_t i = 0; i < words.size(); i += 2)
    {
        const std::string value = i + 1 < words.size() ? words[i + 1] : "";
        const int number = std::atoi(value.c_str());
        if (words[i] == "--minutes" && number > 0)
            options.minutes = number;
        else if (words[i] == "--seed" && number > 0)
            options.seed = static_cast<unsigned>(number);
        else if (words[i] == "--tour" && (value == "vst2" || value == "vst3"))
            options.tour = value == "vst2" ? MakeVst2Plugin : MakeVst3Plugin;
        else
            throw std::runtime_error(usage);
    }
    return options;
}

void Require(bool holds, const std::string& otherwise)
{
    if (!holds)
        throw std::runtime_error(otherwise);
}

// Atomic, because a report may come while several threads are inside the library.
std::atomic<int> errorsReported = 0;

void CountErrorReport(const char* report)
{
    std::printf("The library reports: %s\n", report);
    ++errorsReported;
}

// The two kinds of use.

void PrintReach(const ZyUser& user)
{
    std::puts("Gestures in each window:");
    for (const auto& [title, count] : user.GetReach())
        std::printf("%8d  %s\n", count, title.c_str());
}

/// Each route's windows are still open when their instance goes.
void Tour(ZySession& session, ZyScreen& screen)
{
    ZyUser user(screen, session, 1);
    for (const ZyRoute& route : ZyGetRoutes())
    {
        // A failed try starts over with a new instance and editor, and with 2, then 8, then 30
        // seconds of patience for each window. any_of stops at the first that succeeds.
        const auto arrives = [&](std::chrono::seconds patience) {
            session.ShowFreshEditor();
            return user.Follow(route, patience);
        };
        Require(std::ranges::any_of(std::array{2s, 8s, 30s}, arrives),
                "The way to " + route.goal + " in ZyRoutes.cpp leads there no more.");
        session.Run(100ms);
        std::printf("Opened %s.\n", route.goal.c_str());
    }
    session.Finish();
}

ZyFootprint MeasureAtRest(ZySession& session, const ZyScreen& screen)
{
    session.Rest();
    std::array<ZyFootprint, 5> samples;
    for (ZyFootprint& sample : samples)
    {
        session.Run(100ms);
        sample = ZyFootprint::Measure(screen);
    }
    return ZyFootprint::GetFloor(samples);
}

/// The first third fills the caches. The last one must need no more than the second.
void RequireNoGrowth(std::span<const ZyFootprint> rests, int minutes)
{
    // A short run still meets fonts, cursors and windows for the first time.
    const ZyFootprint allowed =
        minutes < 15 ? ZyFootprint{{32768, 49152, 0, 0, 16}} : ZyFootprint{{1024, 4096, 0, 0, 2}};
    // Of 15 rests, numbers 5 to 9 are compared with 10 to 14, counting from 0; of 6 rests, 2 and 3
    // with 4 and 5.
    const std::size_t third = rests.size() / 3;
    const std::string growth = ZyFootprint::GetFloor(rests.last(third))
                                   .DescribeGrowth(ZyFootprint::GetFloor(rests.subspan(third, third)), allowed);
    Require(growth.empty(), "It keeps growing, in the last third by " + growth + ".");
}

void Soak(ZySession& session, ZyScreen& screen, const ZySandbox& sandbox, const Options& options)
{
    // The complement of a number is never that number, so the user and the session start from
    // different seeds.
    ZyUser user(screen, session, ~options.seed);
    std::vector<ZyFootprint> rests;
    // Both counts divide by three, so RequireNoGrowth leaves no rest out between its thirds.
    const int restCount = options.minutes < 5 ? 6 : 15;
    for (int rest = 1; rest <= restCount; ++rest)
    {
        session.Stir();
        constexpr int leastActs = 30; // However loaded the machine is.
        // 30 minutes in 15 parts make 120 seconds of input each; the rests take their time on top
        // of that.
        const auto end = Clock::now() + options.minutes * 60s / restCount;
        for (int acts = 0; acts < leastActs || Clock::now() < end; ++acts)
            user.Act();
        sandbox.Furnish(); // Surround, for one, changes what each instance needs.
        rests.push_back(MeasureAtRest(session, screen));
        std::printf("Rest %2d of %d: %s\n", rest, restCount, rests.back().Describe().c_str());
    }
    // Printed before the checks, since any of them may throw and end the run.
    PrintReach(user);
    session.Finish();
    // One title is the editor's own, so only a second shows that the input led anywhere.
    Require(user.GetReach().size() > 1, "The input has opened no window.");
    RequireNoGrowth(rests, options.minutes);
}

void RequireUnmapped()
{
    for (const char* name : {"/ZyQuorlith.so", "/memfd:ZyQuorlith"})
        Require(!IsLibraryMapped(name), std::string("Still mapped: ") + name);
}

void RequireNoTrace(const ZyFootprint& before, const ZyScreen& screen)
{
    // The libraries that it has used keep some memory. The system and the display take a moment to forget the rest.
    const ZyFootprint allowed{{512, 32768, 0, 0, 0}};
    const auto getTrace = [&] { return ZyFootprint::Measure(screen).DescribeGrowth(before, allowed); };
    // Measures anew every 50 ms and stops as soon as nothing is left over, or after 30 seconds.
    for (const auto end = Clock::now() + 30s; !getTrace().empty() && Clock::now() < end;)
        std::this_thread::sleep_for(50ms);
    std::printf("Before loading:  %s\nAfter unloading: %s\n", before.Describe().c_str(),
                ZyFootprint::Measure(screen).Describe().c_str());
    Require(getTrace().empty(), "The library has left behind " + getTrace() + ".");
}

void UseAndUnload(const Options& options, const ZySandbox& sandbox, const std::filesystem::path& file,
                  const std::function<void()>& beat)
{
    sandbox.Enter();
    // The kernel ends this process when its parent dies; otherwise it would run on with nobody
    // watching.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    mallopt(M_ARENA_MAX, 1);    // The allocator gives back the free end of its first arena only.
    std::jthread([] {}).join(); // With the first thread, the thread sanitizer starts one of its own.
    // Opened before the first measurement, so that its own connection counts both before and
    // after.
    ZyScreen screen;
    const ZyFootprint before = ZyFootprint::Measure(screen);
    {
        // The library goes at the end of this block, after the sessions in the inner blocks. The
        // checks for what it leaves behind have to come after that.
        const ZyPluginLibrary library(file);
        Require(library.ListenToErrors(CountErrorReport), "The library doesn't tell of errors.");
        if (options.tour)
        {
            ZySession session(library, {options.tour}, 4, options.seed, beat);
            Tour(session, screen);
        }
        else
        {
            ZySession session(library, {MakeVst2Plugin, MakeVst3Plugin}, 40, options.seed, beat);
            Soak(session, screen, sandbox, options);
        }
        // Later, the leak checker could not name the library's functions.
        Require(!__lsan_do_recoverable_leak_check || !__lsan_do_recoverable_leak_check(), "Memory has leaked.");
    }
    RequireUnmapped();
    RequireNoTrace(before, screen);
    Require(errorsReported == 0, "The library has reported errors.");
    std::puts("It held.");
}

// The parent process keeps the display and the sandbox, and watches.

/// Waits for the child's end. One whose heart stops beating hangs, and is ended.
bool Watch(pid_t child, int heart)
{
    constexpr int longestSilence = 120'000;
    char beats[256];
    for (pollfd event{heart, POLLIN, 0}; true;)
    {
        // No beat for two minutes. The kill closes the child's end of the pipe, so the read below
        // returns 0 and the loop ends, just as when the child exits by itself.
        if (poll(&event, 1, longestSilence) == 0)
        {
            std::puts("It hangs. Where gdb is installed, the stacks follow.");
            std::ignore = std::system(("gdb -batch -ex 'thread apply all bt' -p " + std::to_string(child)).c_str());
            kill(child, SIGKILL);
        }
        if (read(heart, beats, sizeof beats) <= 0)
            break;
    }
    int status = 0;
    waitpid(child, &status, 0);
    if (WIFSIGNALED(status))
        std::printf("It was ended by signal %d.\n", WTERMSIG(status));
    // Zero means an exit with code 0; a signal or another code makes it nonzero.
    return status == 0;
}

// Both processes go through here, so in either an exception becomes a message and the exit code 1.
int RunOrExplain(const std::function<bool()>& run)
try
{
    return run() ? 0 : 1;
}
catch (const std::exception& failure)
{
    std::puts(failure.what());
    return 1;
}

bool Supervise(const Options& options)
{
    VirtualDisplay display({"-screen", "0", "1600x1100x24"});
    display.StartWindowManager(ZY_WINDOW_MANAGER_SETTINGS);
    const ZySandbox sandbox;
    const std::filesystem::path library = sandbox.Keep(ZY_LIBRARY);
    std::printf("Seed %u, on display %s.\n", options.seed, std::getenv("DISPLAY"));
    int heart[2];
    Require(pipe2(heart, O_CLOEXEC) == 0, "No pipe for the heartbeat.");
    // The service thread starts only after this: a forked child gets no thread but the calling
    // one, and could inherit a lock that another held.
    const pid_t child = fork();
    Require(child >= 0, "No process for the library.");
    // std::exit doesn't destroy this function's locals, so the child leaves the display and the
    // sandbox to the parent.
    if (child == 0)
        std::exit(RunOrExplain([&] {
            UseAndUnload(options, sandbox, library, [&] { std::ignore = write(heart[1], "", 1); });
            return true;
        }));
    // If this end stayed open here, read would never report that the child has gone.
    close(heart[1]);
    // Set after the fork, so that the child doesn't inherit it.
    std::signal(SIGINT, SIG_IGN); // Ctrl+C ends the child, and this process clears up.
    // Does nothing on a tour. Declared after the sandbox, so that it is joined before the sandbox
    // goes.
    const std::jthread service([&](const std::stop_token& stop) {
        for (; !options.tour && !stop.stop_requested(); std::this_thread::sleep_for(3s))
            sandbox.HangUp();
    });
    return Watch(child, heart[0]);
}
} // namespace

int main(int count, char** arguments)
{
    // Line by line even into a file or pipe: text still buffered at the fork could be printed
    // twice, and a killed child would lose its last lines.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    return RunOrExplain([&] { return Supervise(ReadOptions({arguments + 1, arguments + count})); });
}
