#pragma once

#include "support/TestData.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

/// A display of the test's own, without a screen, that DISPLAY names while it lives.
class VirtualDisplay
{
public:
    explicit VirtualDisplay(std::vector<std::string> options = {})
    {
        int numberPipe[2];
        if (pipe(numberPipe) != 0)
            throw std::runtime_error("No pipe for the display.");
        // On a busy machine, the release of a key may come so late that the display repeats its press before.
        std::vector<std::string> command{"Xvfb",      "-displayfd", std::to_string(numberPipe[1]),
                                         "-nolisten", "tcp",        "-noreset",
                                         "-ardelay",  "2000",       "-screen",
                                         "0",         "1024x768x24"};
        command.insert(command.end(), options.begin(), options.end());
        Start(command);
        close(numberPipe[1]);
        std::string number;
        for (char digit; read(numberPipe[0], &digit, 1) == 1 && digit != '\n';)
            number += digit;
        close(numberPipe[0]);
        if (number.empty())
            throw std::runtime_error("Xvfb did not start.");
        setenv("DISPLAY", (":" + number).c_str(), 1);
    }

    ~VirtualDisplay() { End(); }

    VirtualDisplay(const VirtualDisplay&) = delete;
    VirtualDisplay& operator=(const VirtualDisplay&) = delete;

    /// Ends all programs, the display last, as when the user logs out.
    void End()
    {
        for (auto process = m_processes.rbegin(); process != m_processes.rend(); ++process)
        {
            // Window managers sometimes miss the signal.
            for (int tries = 0; waitpid(*process, nullptr, WNOHANG) == 0; ++tries)
            {
                kill(*process, tries < 100 ? SIGTERM : SIGKILL);
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            }
        }
        m_processes.clear();
        // Its number may soon be another display's.
        unsetenv("DISPLAY");
    }

    /// Starts another program, which ends with the display.
    void Start(const std::vector<std::string>& command)
    {
        std::vector<char*> arguments;
        for (const auto& argument : command)
            arguments.push_back(const_cast<char*>(argument.c_str()));
        arguments.push_back(nullptr);
        const pid_t process = fork();
        if (process == 0)
        {
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            execvp(arguments[0], arguments.data());
            _exit(127);
        }
        m_processes.push_back(process);
    }

    /// Stops the program that was started last, as if it were very busy, or lets it go on.
    void Hold(bool isHeld) const { kill(m_processes.back(), isHeld ? SIGSTOP : SIGCONT); }

    /// Returns when the window manager is there, so that windows behave as users know them.
    void StartWindowManager(const std::string& settings = GetTestData("jwm.xml"))
    {
        Start({"jwm", "-f", settings});
        for (int tries = 0; std::system("xdotool get_num_desktops >/dev/null 2>&1") != 0; ++tries)
        {
            if (tries == 1000)
                throw std::runtime_error("The window manager did not start.");
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }

private:
    std::vector<pid_t> m_processes;
};
