#pragma once

#include "core/threads/ZyErrand.h"
#include "parameters/ZyParameterList.h"
#include "plugin/ZyHostNotices.h"
#include "plugin/ZySharedValue.h"

#include <atomic>
#include <functional>
#include <set>
#include <vector>

class ZyAudioPluginAdapter;

/// The parameters of an instance between the user and the host, who both set them.
///
/// Whose value holds is decided by a ZySharedValue for each. Here is what many of them have in common: gestures,
/// presets, and that a host renders.
class ZySharedParameters
{
public:
    /// Who changes many parameters at once, as a preset or a slot does: the user in the editor, or the song, a MIDI
    /// controller or a program change. ZySharedValue says what follows from that.
    enum class By
    {
        User,
        Song,
    };

    /// All three are the instance's. It has a host between Start and Stop, and sets the last while that renders
    /// offline.
    ZySharedParameters(ZyParameterList& parameters, const std::atomic<ZyAudioPluginAdapter*>& host,
                       const std::atomic<bool>& isRendering)
        : m_parameters(parameters), m_host(host), m_isRendering(isRendering)
    {}

    // The instance, when its host comes and goes. No other thread may be at the parameters while it comes.
    void Start();
    void Stop();

    // The host. Any thread, the audio thread too.
    void SetFromHost(int index, double value);
    void BeginRendering() { FollowAll(); } ///< What it has set before holds from now on.
    void EndLoading();                     ///< It has set all of them with a state.
    /// Takes the next edit, and has the host told of it with the parameter's value by now. False when there is none.
    /// While the host renders, all wait: what it brought back would be heard at another place in each export. Any
    /// thread but the audio thread, one at a time.
    bool TellEdit(ZyHostNotices& notices, const std::function<void(const ZyHostNotices::Edit&)>& tellHost);

    // The user, as ZyEditReceiver has it. The GUI thread.
    void SetHeld(const ZyAutomationAdapter& edited, bool isHeld);
    /// Of so many entries of an object. False for what the host doesn't see.
    bool SendEdits(const ZyAutomationAdapter& edited, int firstEntry, int count);
    /// While the user holds a mouse button, all edits of a parameter are one gesture.
    void SetUserHolding(bool isHolding);

    // The user or the song. Any thread but the audio thread.
    /// Runs a function that may change many parameters at once, and lists those that it has changed, without what the
    /// host has set meanwhile. The host is to be told of no others: each edit may be a step of its undo, and end a
    /// curve.
    std::vector<int> FindChanges(By by, const std::function<void()>& change);
    void SendChange(int index); ///< One of these. Not under a lock of the instance.

private:
    using Clock = ZySharedValue::Clock;

    ZySharedValue::Moment GetMoment() const { return {.isRendering = m_isRendering}; }
    void Follow(int index);
    void FollowAll();
    void SetHeld(int index, bool isHeld);

    ZyParameterList& m_parameters;
    const std::atomic<ZyAudioPluginAdapter*>& m_host;
    const std::atomic<bool>& m_isRendering;
    std::vector<ZySharedValue> m_values; ///< Of each parameter that the host sees, once there is one.
    bool m_isUserHolding = false;        ///< The GUI thread's, like the next one.
    std::set<int> m_editedInOneGesture;  ///< The parameters since the press.
    /// When the user began to change many parameters at once, while that is under way. The host's values wait until all
    /// are set, but no longer than in any doubt: a button may open a dialog.
    std::atomic<Clock::time_point> m_userChange = Clock::time_point();
    ZyErrand m_doubtEnd{"ZySharedParameters::FollowAll", [this] { FollowAll(); }};
};
