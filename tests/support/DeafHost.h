#pragma once

#include "plugin/ZyAudioPluginAdapter.h"

/// A host that ignores whatever a plug-in tells it. A test overrides what it wants to hear.
class DeafHost : public ZyAudioPluginAdapter
{
public:
    virtual ~DeafHost() = default;

    void SendAutomation(int, double) override {}
    void SetParameterHeld(int, bool) override {}
    void ReportLatency() override {}
    void GenerateMIDIEvent(int, std::span<const std::uint8_t, 3>) override {}
    void ChangeEditorSize(ZyHostSize) override {}
};
