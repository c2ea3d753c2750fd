#pragma once

#include "host/ZyHostedPlugin.h"

#include <chrono>

/// Opens each instance's editor in a window of its own, and returns when the user has closed them all. Every ten
/// milliseconds it does what editors need of a host; the result is the longest pause between two such rounds.
/// Throws std::runtime_error when the display ends.
std::chrono::milliseconds ShowEditors(std::span<const std::unique_ptr<ZyHostedPlugin>> plugins);
