#pragma once

#include <cstdio>
#include <string>
#include <unistd.h>

/// A line on the terminal that says what goes on, until this ends. Where errors go to a file, there is none.
class ZyStatusLine
{
public:
    ZyStatusLine() = default;
    explicit ZyStatusLine(const std::string& text) { Show(text); }
    ~ZyStatusLine() { Show(""); }

    void Show(const std::string& text) const
    {
        if (isatty(STDERR_FILENO)) // Cut off at the terminal's edge, for of several lines only the last would go.
            std::fprintf(stderr, "\r\033[K\033[?7l%s\033[?7h", text.c_str());
    }
};
