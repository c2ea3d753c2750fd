#pragma once

#include "platform/ZyGuiThread.h"

#include <gtest/gtest.h>

/// A test whose body runs on the GUI thread, like everything that touches a control.
#define GUI_TEST(suite, name)                                \
    static void suite##_##name();                            \
    TEST(suite, name) { ZyGuiThread::Call(suite##_##name); } \
    static void suite##_##name()
