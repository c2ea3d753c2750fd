#pragma once

#include "core/ZyObject.h"
#include "core/text/ZyString.h"

#include <atomic>
#include <optional>

/// What the values of a host parameter are like.
enum class ZyParameterType
{
    Float = 1,
    Integer = 2,
    Enumeration = 3,
    Switch = 4,
};

/// The order of what a plug-in's next version adds; each version after it takes a higher one. So hosts find all that
/// there was under its old numbers, and stored settings theirs under the old names.
inline constexpr int zyLaterOrder = 79;

/// One object of the plug-in as the host sees it: a run of consecutive parameters, its entries, counted from 0.
///
/// Values are positions from 0 to 1. Reading and setting them is for every thread, the audio thread included, so
/// neither waits nor allocates. The texts are for all other threads.
class ZyAutomationAdapter : public ZyObject
{
public:
    virtual int GetEntryCount() const { return 1; }
    virtual ZyParameterType GetParameterType(int entry) const = 0;
    virtual double GetNormalizedValue(int entry) const = 0;
    virtual double GetDefaultNormalizedValue(int entry) const = 0;
    virtual void SetNormalizedValue(int entry, double position) = 0;

    virtual ZyString GetEntryName(int entry) const = 0;
    /// The groups that the entry belongs to, the outermost first.
    virtual ZyString GetGroupText(int entry) const = 0;
    virtual ZyString GetValueText(int entry) const { return GetValueTextFor(entry, GetNormalizedValue(entry)); }
    virtual ZyString GetValueTextFor(int entry, double position) const = 0;
    /// Reads what a person typed. Nothing for what says no value of the entry.
    virtual std::optional<double> ParseNormalizedValue(int entry, const ZyString& text) const = 0;

    // What takes long is no work for an audio thread: a worker does it a moment after a value was set. But a host that
    // renders offline waits: then the audio thread calls FinishRequests before each block, and the worker rests.
    virtual void SetOffline(bool /*isOffline*/) {}
    virtual void FinishRequests() {}

    virtual bool IsRandomizable() const { return true; }
    /// Moves every entry at most by the amount; from 1 on they get entirely new values.
    virtual void Randomize(double amount);

    /// Where it stands among the plug-in's parameters; equal ones keep the order in which they were added.
    virtual int GetOrder() const { return 0; }

    /// Another number than before tells an editor to show the values anew.
    unsigned GetRevision() const { return m_revision.load(std::memory_order_acquire); }

protected:
    void NoteChange() { m_revision.fetch_add(1, std::memory_order_release); }

private:
    std::atomic<unsigned> m_revision = 0;
};
