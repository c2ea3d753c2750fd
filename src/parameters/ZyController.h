#pragma once

#include "core/text/ZyEnumNames.h"
#include "parameters/ZyParameterBool.h"
#include "parameters/ZyParameterFloat.h"

#include <mutex>

class ZyParameterList;
class ZyXMLItem;

/// Which host parameter a controller drives. Settings keep its name, and how many of that name stand before it. Any
/// thread may use it, the audio thread the number only.
class ZyParameterBinding
{
public:
    static constexpr int unassigned = -1;
    static constexpr std::size_t longestName = 4096; ///< A missing parameter's name that is longer is dropped.

    struct Target
    {
        ZyString name;
        int namesakesBefore = 0;
        friend bool operator==(const Target&, const Target&) = default;
    };

    int GetIndex() const { return m_index; }
    Target GetTarget() const;
    ZyString GetName() const { return GetTarget().name; }

    void Bind(const ZyParameterList& parameters, int index);
    /// After the temporary parameters have changed. While its own is missing, it is unassigned and keeps the name.
    void FollowTemporary(const ZyParameterList& parameters);
    void Store(ZyXMLItem& item) const;
    /// An older name becomes the present one. Stays unassigned, but keeps the name, when no parameter has it.
    void Load(const ZyXMLItem& item, const ZyParameterList& parameters);

private:
    void Set(int index, Target target);

    std::atomic<int> m_index = unassigned;
    mutable std::mutex m_lock;
    Target m_target;
};

/// The place, among all host parameters, of those that belong to MIDI controllers and preset triggers.
inline constexpr int zyControllerOrder = 73;

/// For a controller's own setting, such as "Controller 3 Value" in the group "MIDI controllers".
ZyParameterInfo ZyDescribeControllerSetting(ZyString group, ZyString name);

/// How a controller moves its parameter. The numbers are stored.
enum class ZyRangeMode
{
    UpAndDown = 0,
    FullRange = 1,
    UpOnly = 2,
    DownOnly = 3,
    Interval = 4,
};
inline constexpr auto zyRangeModeNames =
    ZyEnumNames::UpTo<ZyRangeMode::Interval>(u"Up and down|Full range|Up only|Down only|Interval");

/// Moves one host parameter with one MIDI controller. Any thread may use it.
class ZyController
{
public:
    // What a controller number means beyond the 128 of MIDI.
    static constexpr int aftertouch = 128;
    static constexpr int pitchBend = 129;
    static constexpr int velocity = 130;
    static constexpr int noteOnVelocity = 131;

    explicit ZyController(int number); ///< From 1 on; it is part of the parameters' names.

    // For all that hears MIDI: the stored source, brought into range.
    static int ReadChannel(const ZyXMLItem& item); ///< 1 to 16, or 0 for all.
    static int ReadController(const ZyXMLItem& item, int missing);

    bool Hears(int midiChannel, int midiController) const;

    /// Where the parameter goes when the controller stands at `position`, both in 0..1.
    double MapValue(double position) const;

    void Store(ZyXMLItem& item) const;
    void Load(const ZyXMLItem& item, const ZyParameterList& parameters);

    ZyParameterBool enabled;
    ZyParameterFloat value;
    ZyParameterFloat maxValue;
    ZyParameterFloat range;
    ZyParameterBool invert;
    std::atomic<ZyRangeMode> rangeMode = ZyRangeMode::Interval;
    std::atomic<int> channel = 0; ///< 1 to 16, or 0 for all.
    std::atomic<int> controller = 1;
    ZyParameterBinding parameter;
};
