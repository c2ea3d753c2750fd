#pragma once

/// The size of an editor as its host counts it. On dense screens, Qtractor and hosts made with JUCE make several pixels
/// of each that they are told, so this is no size on the screen, and nothing turns it into one by itself.
struct ZyHostSize
{
    int width = 0, height = 0;

    friend bool operator==(const ZyHostSize&, const ZyHostSize&) = default;
};
