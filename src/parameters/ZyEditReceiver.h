#pragma once

#include <functional>

class ZyAutomationAdapter;

/// Hears what the user does to parameters and settings, so that a host can record it. Never called on the audio thread.
class ZyEditReceiver
{
public:
    /// The user takes hold of a control: all changes up to EndEdit are one gesture.
    virtual void BeginEdit(const ZyAutomationAdapter& edited) = 0;
    /// The value has changed. Outside of a gesture this is one of its own, or the beginning of one that lasts until the
    /// user lets go of the mouse button.
    virtual void SendEdit(const ZyAutomationAdapter& edited) = 0;
    /// The same when only one of its entries has changed.
    virtual void SendEntryEdit(const ZyAutomationAdapter& edited, int /*entry*/) { SendEdit(edited); }
    virtual void EndEdit(const ZyAutomationAdapter& edited) = 0;
    /// Runs what the user has started, and hears which parameters and settings that has changed.
    virtual void SendChanges(const std::function<void()>& change) { change(); }
    /// The user has changed something else that a project keeps.
    virtual void ReportStateChange() {}

protected:
    ~ZyEditReceiver() = default;
};
