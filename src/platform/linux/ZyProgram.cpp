#include "platform/ZyProgram.h"

#include "platform/linux/ZyThrowSystemError.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <mutex>
#include <thread>

namespace
{
void Check(int error)
{
    if (error != 0)
        ZyThrowSystemError(error);
}

/// What a new program must not inherit from the host: blocked or ignored signals, open files and the terminal.
class CleanStart
{
public:
    explicit CleanStart(const std::string& folder)
    {
        sigset_t all, none;
        sigfillset(&all);
        sigemptyset(&none);
        posix_spawnattr_init(&attributes);
        posix_spawnattr_setsigdefault(&attributes, &all);
        posix_spawnattr_setsigmask(&attributes, &none);
        posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSID);
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
        if (!folder.empty())
            posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
    }
    CleanStart(const CleanStart&) = delete;
    CleanStart& operator=(const CleanStart&) = delete;
    ~CleanStart()
    {
        posix_spawn_file_actions_destroy(&actions);
        posix_spawnattr_destroy(&attributes);
    }

    posix_spawnattr_t attributes;
    posix_spawn_file_actions_t actions;
};

/// The programs that went on by themselves. The system keeps each until somebody has asked for its end.
class Unwaited
{
public:
    static void Add(pid_t process)
    {
        const std::lock_guard guard(mutex);
        std::erase_if(processes, [](pid_t old) { return waitpid(old, nullptr, WNOHANG) != 0; });
        processes.push_back(process);
    }

private:
    static inline std::mutex mutex;
    static inline std::vector<pid_t> processes;
};
} // namespace

std::optional<int> ZyProgram::Run(std::chrono::milliseconds atMost, const std::stop_token& stop) const
{
    std::vector<char*> texts{const_cast<char*>(file.c_str())};
    for (const std::string& argument : arguments)
        texts.push_back(const_cast<char*>(argument.c_str()));
    texts.push_back(nullptr);
    const CleanStart start(folder);
    pid_t process = 0;
    Check(posix_spawnp(&process, file.c_str(), &start.actions, &start.attributes, texts.data(), environ));

    constexpr std::chrono::milliseconds interval{5};
    int status = 0;
    pid_t ended = 0;
    for (; (ended = waitpid(process, &status, WNOHANG)) == 0 && atMost.count() > 0 && !stop.stop_requested();
         atMost -= interval)
        std::this_thread::sleep_for(interval);
    if (ended == 0)
        Unwaited::Add(process);
    if (ended <= 0)
        return std::nullopt;
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

void ZyOpenOnDesktop(const std::string& target, const std::stop_token& stop, std::chrono::milliseconds patience)
{
    // It ends soon with the reason of a failure, or stays as long as what it opened.
    constexpr int missingFile = 2;
    // With the libraries of a bundled host, the user's browser may not even start.
    const ZyProgram open{"env", {"-u", "LD_LIBRARY_PATH", "xdg-open", target}};
    const int result = open.Run(patience, stop).value_or(0);
    if (result != 0)
        Check(result == missingFile ? ENOENT : ENOTSUP);
}
