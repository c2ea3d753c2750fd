#pragma once

#include "plugin/ZyChannelMode.h"

#include <array>

struct ZyChannelModeTexts
{
    ZyChannelMode mode;
    const char* title;
    const char* description;
    const char* shortName;
};

/// In the order of the modes' numbers.
inline constexpr std::array<ZyChannelModeTexts, 8> zyChannelModes{{
    {ZyChannelMode::LeftRight, "Left + Right", "Default setting for stereo (or mono) processing.", "L+R"},
    {ZyChannelMode::Left, "Left", "Processes the left channel only.", "L"},
    {ZyChannelMode::Right, "Right", "Processes the right channel only.", "R"},
    {ZyChannelMode::Mid, "Mid", "Processes mono content.", "M"},
    {ZyChannelMode::Side, "Side", "Processes stereo content.", "S"},
    {ZyChannelMode::MidSide, "Mid + Side", "Processes mono & stereo contents separately.", "M+S"},
    {ZyChannelMode::LeftRightNegative, "Left + Right (neg)", "Processes both channels, but inverts the right one.",
     "L+R-"},
    {ZyChannelMode::Surround, "Surround", "Surround processing of up to 8 channels.", "7.1"},
}};
