#pragma once

#include "platform/ZyErrorReport.h"

#include <gtest/gtest.h>

#include <mutex>
#include <string>
#include <vector>

/// While it lives, reports of errors that hold its text don't fail the test; the lack of one does.
class ExpectedError
{
public:
    explicit ExpectedError(std::string text) : m_text(std::move(text))
    {
        const std::lock_guard guard(mutex);
        all.push_back(this);
    }

    ~ExpectedError()
    {
        const std::lock_guard guard(mutex);
        std::erase(all, this);
        EXPECT_TRUE(m_hasCome) << "No error was reported with \"" << m_text << "\".";
    }

    ExpectedError(const ExpectedError&) = delete;
    ExpectedError& operator=(const ExpectedError&) = delete;

    static bool Take(const std::string& report)
    {
        const std::lock_guard guard(mutex);
        bool isExpected = false;
        for (ExpectedError* expected : all)
            if (report.find(expected->m_text) != std::string::npos)
                isExpected = expected->m_hasCome = true;
        return isExpected;
    }

private:
    static inline std::mutex mutex;
    static inline std::vector<ExpectedError*> all;

    std::string m_text;
    bool m_hasCome = false;
};

/// While it lives, each report of an error fails the test unless it is expected. Painting, input, timers and posted
/// events swallow what is thrown in them, so without it a broken control would pass.
struct FailOnErrorReports
{
    FailOnErrorReports()
    {
        ZySetErrorSink([](const char* report) {
            if (!ExpectedError::Take(report))
                ADD_FAILURE() << "An error was reported: " << report;
        });
    }
    ~FailOnErrorReports() { ZySetErrorSink(nullptr); }
};
