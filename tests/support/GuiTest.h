#pragma once

#include "platform/ZyGuiThread.h"
#include "support/ErrorReports.h"

/// Runs a test's body on the GUI thread, and hears the errors that are reported until what it posted has run.
inline void RunGuiTest(const ZyGuiThread::Task& body)
{
    const FailOnErrorReports listener;
    ZyGuiThread::Call(body);
    ZyGuiThread::Call([] {});
}

/// A test whose body runs on the GUI thread, like everything that touches a control.
#define GUI_TEST(suite, name)                         \
    static void suite##_##name();                     \
    TEST(suite, name) { RunGuiTest(suite##_##name); } \
    static void suite##_##name()
