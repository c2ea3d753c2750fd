#pragma once

#include <atomic>

class ZyXMLItem;

/// Steps through the presets with one MIDI controller: on when it rises over two thirds, back when it falls below one.
class ZyPresetController
{
public:
    bool Hears(int midiChannel, int midiController) const;

    /// The audio thread: -1, 0 or 1 for the controller's new value.
    int GetStep(double value);

    void Store(ZyXMLItem& item) const;
    void Load(const ZyXMLItem& item);

    std::atomic<bool> enabled = false;
    std::atomic<int> controller = 0; ///< As ZyController counts them.
    std::atomic<int> channel = 0;    ///< 1 to 16, or 0 for all.

private:
    double m_lastValue = 0.5;
};
