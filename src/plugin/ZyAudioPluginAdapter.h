#pragma once

#include "plugin/ZyHostSize.h"

#include <cstdint>
#include <span>

/// The way back from a plug-in object to its host. The host adapters implement it; it must outlive the plug-in object
/// or be taken from it first. No lock of the plug-in object is held during a call.
class ZyAudioPluginAdapter
{
public:
    /// The user moved a parameter; `value` lies in 0..1. Any thread but the audio thread.
    virtual void SendAutomation(int index, double value) = 0;
    /// The user took hold of a parameter's control, or let go: what lies between is one gesture. The GUI thread.
    virtual void SetParameterHeld(int index, bool isHeld) = 0;
    /// The user switched the bypass. Where a format can't tell that, it is a change of the state. The GUI thread.
    virtual void SendBypassAutomation(bool /*isBypassed*/) { ReportStateChange(); }
    /// The user changed what the project keeps, so that it needs saving. Any thread but the audio thread.
    virtual void ReportStateChange() {}

    /// The latency changed; ZyAudioPlugin::GetTotalLatency has the new one. Any thread but the audio thread.
    virtual void ReportLatency() = 0;

    /// The effect made a note, `offset` samples into the block. The audio thread.
    virtual void GenerateMIDIEvent(int offset, std::span<const std::uint8_t, 3> bytes) = 0;

    /// The open editor wants another size. When the host agrees, ZyEditor::SetSize follows. The GUI thread, which never
    /// waits for the host.
    virtual void ChangeEditorSize(ZyHostSize size) = 0;

protected:
    ~ZyAudioPluginAdapter() = default;
};
