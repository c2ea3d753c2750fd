#pragma once

#include "core/text/ZyNameComparison.h"
#include "parameters/ZyAutomationAdapter.h"

#include <vector>

/// All parameters of a plug-in, numbered from 0 as the host sees them.
///
/// It is filled before anyone uses it and stays as it is from then on. Values may be read and set on every thread, the
/// audio thread included. A number that does not exist has the value 0 and empty texts; setting it does nothing.
class ZyParameterList
{
public:
    /// The adapter belongs to someone else and must outlive the list.
    void Add(ZyAutomationAdapter& adapter) { m_adapters.push_back({0, &adapter}); }

    /// Gives the numbers out once all are added, by GetOrder or in the order in which they were added.
    void AssignNumbers(bool byOrder);

    int GetCount() const { return m_count; }
    /// The number of an adapter's first entry; nothing for one that was not added.
    std::optional<int> FindFirst(const ZyAutomationAdapter& adapter) const;
    double GetValue(int index) const;
    double GetDefaultValue(int index) const;
    void SetValue(int index, double position);
    ZyParameterType GetType(int index) const;
    ZyString GetName(int index) const;
    ZyString GetID(int index) const; ///< Groups and name. It stands for the parameter in stored settings.
    ZyString GetValueTextFor(int index, double position) const;
    double ParseValue(int index, const ZyString& text) const;

    /// See ZyAutomationAdapter; leaves out what must not be randomised.
    void Randomize(double amount);

    /// The parameter with a stored ID. It also finds those that older versions named differently: with a band's number
    /// in parentheses or missing, and at last the one whose ID shares the most words.
    std::optional<int> Match(const ZyString& id) const;

private:
    struct Run
    {
        int first;
        ZyAutomationAdapter* adapter;
    };

    struct Entry
    {
        ZyAutomationAdapter* adapter; ///< Null for a number that does not exist.
        int number;
    };

    Entry Find(int index) const;
    std::optional<int> FindBestWords(const ZyString& id) const;

    std::vector<Run> m_adapters;
    int m_count = 0;
    ZyNameMap<int> m_ids;
    ZyNameMap<int> m_olderIDs;
};
