#pragma once

#include "parameters/ZyAutomationAdapter.h"
#include "parameters/ZyParameterLook.h"
#include "parameters/ZyParameterText.h"

#include <mutex>

class ZyParameter;
class ZyXMLItem;

/// What a parameter is, apart from its values.
struct ZyParameterInfo
{
    ZyString name{};      ///< Shown, and part of the key that it is stored under.
    ZyString shortName{}; ///< Names its control, in place of the name. It isn't shown.
    ZyString help{};
    ZyString qualifier{};   ///< Put before the name where parameters of several objects stand together.
    ZyString format{};      ///< Such as "{+0.2} dB".
    ZyParameterText text{}; ///< In place of the format.
    int order = 0;
    bool isExposed = true; ///< The host may automate it.
    bool isRandomizable = true;
    bool belongsToEffect = true; ///< Not so the settings of MIDI controllers.
    bool isGain = false;         ///< The level of the effect's output, in decibels.
    bool isInterpolated = false; ///< A number glides within a block instead of jumping.
    bool startsGroup = false;    ///< Its name is the group of the parameters that follow, up to the next start or end.
    bool endsGroup = false;      ///< Only for hosts: the editor and the group's presets go on to the next start.
    ZyParameterLook look{};
};

/// Hears at once when a parameter gets another value, on the thread that sets it, which may be the audio thread.
class ZyParameterListener
{
public:
    virtual void ParameterChanged(const ZyParameter& parameter) = 0;

protected:
    ~ZyParameterListener() = default;
};

/// Where a gliding parameter goes, and in how many samples. Without a position it goes to its value.
struct ZyGoal
{
    int samples;
    std::optional<double> position{};
    int claimedFor = 0; ///< For so many samples, controllers still move it, and notes don't disturb that.
};

/// One value of an effect with its range, its texts and its stored form.
///
/// Any thread may read and set the value at any time. The audio thread reads GetProcessedValue, which stands still
/// during a run and glides from run to run where the plug-in lets the parameter follow its value.
class ZyParameter : public ZyAutomationAdapter
{
public:
    const ZyParameterInfo& GetInfo() const { return m_info; }
    double GetMinimum() const { return m_minimum; }
    double GetMaximum() const { return m_maximum; }
    double GetDefault() const { return m_default; }
    bool IsWhole() const { return m_values == Values::Whole; } ///< It takes whole numbers only.

    double GetValue() const { return m_value.load(std::memory_order_relaxed); }
    /// Brings the value into the range; what is not a number changes nothing.
    void SetValue(double value);
    ZyString GetText() const { return FormatValue(GetValue()); }
    virtual ZyString FormatValue(double value) const = 0; ///< Of any value in the range.
    /// Reads what a person typed. Nothing for what says no value of the parameter.
    virtual std::optional<double> ParseValue(const ZyString& text) const = 0;

    double GetNormalizedValue() const { return ToPosition(GetValue()); }
    void SetNormalizedValue(double position);

    /// Writes the value as an attribute of the item, or reads it from there; a missing one gives the default.
    virtual void Store(ZyXMLItem& item, const ZyString& key) const;
    virtual void Load(const ZyXMLItem& item, const ZyString& key);

    // The audio thread, for interpolated parameters: before a block and where they may have moved within it, and after
    // each run.
    /// Lets the processed value glide to its goal, or jump there.
    void Follow(const ZyGoal& goal, bool glides);
    void EndRun(int samples);
    bool IsGliding() const { return m_samplesLeft > 0; }
    bool IsClaimed() const { return m_claimedFor > 0; }
    bool HasArrived() const { return !IsGliding() && GetValue() == m_target; }
    double GetProcessedValue() const { return m_isFollowing ? m_processed : GetValue(); }

    // What the host sees. The plug-in tells the parameter its place among all others, and may do so while it is in use.
    void SetListener(ZyParameterListener* listener) { m_listener = listener; }
    void SetGroup(ZyString group);

    double GetNormalizedValue(int) const final { return GetNormalizedValue(); }
    double GetDefaultNormalizedValue(int) const final { return ToPosition(m_default); }
    void SetNormalizedValue(int, double position) final { SetNormalizedValue(position); }
    ZyString GetEntryName(int) const final { return m_info.name; }
    ZyString GetGroupText(int) const final;
    ZyString GetValueTextFor(int, double position) const final;
    std::optional<double> ParseNormalizedValue(int, const ZyString& text) const final;
    int GetOrder() const final { return m_info.order; }
    bool IsRandomizable() const final { return m_info.isRandomizable; }

protected:
    enum class Values
    {
        Any,
        Whole
    };
    /// Throws when the default is outside of the range.
    ZyParameter(ZyParameterInfo info, double minimum, double maximum, double defaultValue, Values values);

    // Positions lie in 0..1, values in the range.
    virtual double ToPosition(double value) const;
    virtual double ToValue(double position) const;
    void AnnounceChange();

private:
    double FindValue(double position) const;
    double Limit(double value) const;
    void Arrive();

    const ZyParameterInfo m_info;
    const double m_minimum;
    const double m_maximum;
    const double m_default;
    const Values m_values;
    std::atomic<double> m_value;
    std::atomic<ZyParameterListener*> m_listener = nullptr;
    mutable std::mutex m_groupLock;
    ZyString m_group;

    // The audio thread's.
    bool m_isFollowing = false; ///< Ever since somebody asked for it.
    double m_processed;
    double m_target;
    double m_position = 0; ///< On the way there, with what each sample adds.
    double m_step = 0;
    int m_samplesLeft = 0;
    int m_claimedFor = 0;
};
