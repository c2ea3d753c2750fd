#pragma once

#include "core/text/ZyStringList.h"
#include "io/values/ZyValue.h"
#include "io/values/ZyValueRef.h"

/// One of several texts. Files keep the text, so items may be added and moved.
class ZyValueList : public ZyValue
{
public:
    /// The variable is the index of an item; it is 0 where there are none.
    ZyValueList(ZyValueRef<int> variable, ZyStringList items);

    int GetIndex() const { return Limit(m_variable.Get()); }
    bool SetIndex(int index) { return m_variable.Set(Limit(index)); }
    void SetDefaultIndex(int index) { m_default = index; }

    ZyString GetText() const override { return GetTextOf(GetIndex()); }
    ZyString GetTextAt(double position) const override { return GetTextOf(ToIndex(position)); }
    bool SetText(const ZyString& text) override;
    ZyCharFilter GetCharFilter() const override { return ZyCharFilter::AllFilter; }

    double GetNormalized() const override { return GetItemPosition(GetIndex()); }
    bool SetNormalized(double position) override { return SetIndex(ToIndex(position)); }
    bool Step(int steps) override;
    bool StepBy(int steps, int = 0) override { return Step(steps); }
    bool SetDefault() override { return SetIndex(m_default); }

    int GetItemCount() const override { return static_cast<int>(m_items.size()); }

protected:
    std::optional<int> FindItem(const ZyString& text) const { return ZyFindName(m_items, text); }

    ZyString GetStorageText() const override { return GetText(); }
    bool SetStorageText(const ZyString& text) override { return SetText(text); }

private:
    int Limit(int index) const;
    int ToIndex(double position) const;
    ZyString GetTextOf(int index) const;

    ZyStringList m_items;
    ZyValueRef<int> m_variable;
    int m_default;
};
