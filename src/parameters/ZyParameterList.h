#pragma once

#include "core/text/ZyNameComparison.h"
#include "parameters/ZyAutomationAdapter.h"

#include <memory>
#include <mutex>
#include <vector>

/// All parameters of a plug-in, numbered from 0 as the host sees them.
///
/// It is filled before anyone uses it and stays as it is from then on, but for the temporary ones. Values may be read
/// and set on every thread, the audio thread included. A number that does not exist has the value 0 and empty texts;
/// setting it does nothing.
class ZyParameterList
{
public:
    /// The adapter belongs to someone else and must outlive the list.
    void Add(ZyAutomationAdapter& adapter) { m_adapters.push_back({0, &adapter}); }

    /// Gives the numbers out once all are added, by GetOrder or in the order in which they were added.
    void AssignNumbers(bool byOrder);

    /// Replaces the parameters that come and go. They are numbered behind those that the host sees. Any thread but the
    /// audio thread, at any time.
    using Temporary = std::vector<std::shared_ptr<ZyAutomationAdapter>>;
    void SetTemporary(Temporary adapters);

    int GetCount() const { return m_count; } ///< Of those that the host sees.
    /// Of those, without what later versions have added: that has the last numbers, if they go by GetOrder.
    int GetCountOfFirstVersion() const { return m_firstVersionCount; }
    int GetCountWithTemporary() const;
    /// The number of an adapter's first entry; nothing for one that was not added.
    std::optional<int> FindFirst(const ZyAutomationAdapter& adapter) const;
    double GetValue(int index) const;
    double GetDefaultValue(int index) const;
    void SetValue(int index, double position);
    ZyParameterType GetType(int index) const;
    ZyString GetName(int index) const;
    ZyString GetID(int index) const; ///< Groups and name. It stands for the parameter in stored settings.
    ZyString GetValueText(int index) const;
    ZyString GetValueTextFor(int index, double position) const;
    std::optional<double> ParseValue(int index, const ZyString& text) const;

    /// See ZyAutomationAdapter; leaves out what must not be randomised.
    void Randomize(double amount);
    void SetOffline(bool isOffline);
    void FinishRequests();

    /// Several may have the same ID. These find the one before which so many others have it, among all parameters.
    std::optional<int> FindID(const ZyString& id, int namesakesBefore = 0) const;
    int CountNamesakesBefore(int index) const;

    static constexpr std::size_t longestID = 256;
    /// The parameter with a stored ID. It also finds those that older versions named differently: with a band's number
    /// in parentheses or missing, and at last the one whose ID shares the most words. Of an ID that is longer than any
    /// honest one only the exact match counts.
    std::optional<int> Match(const ZyString& id, int namesakesBefore = 0) const;

private:
    struct Run
    {
        int first;
        ZyAutomationAdapter* adapter;
    };

    struct EndReading
    {
        std::atomic<int>* readers;
        void operator()(ZyAutomationAdapter*) const;
    };
    struct Entry
    {
        /// Null for a number that does not exist. It keeps a temporary one alive, and owns nothing.
        std::unique_ptr<ZyAutomationAdapter, EndReading> adapter;
        int number;
    };

    template <typename Call>
    void CallEach(Call&& call);
    Entry Find(int index) const;
    Entry ReadTemporary(int position) const;
    std::optional<int> FindBestWords(const ZyString& id) const;

    std::vector<Run> m_adapters;
    int m_count = 0;
    int m_firstVersionCount = 0;
    ZyNameMap<int> m_ids;
    ZyNameMap<int> m_olderIDs;

    // Readers take no lock: a list that was replaced stays until a moment when nobody reads.
    std::atomic<const Temporary*> m_temporary = nullptr;
    mutable std::atomic<int> m_readers = 0;
    mutable std::mutex m_listsLock;
    std::vector<std::unique_ptr<const Temporary>> m_lists; ///< The present one last.
};
