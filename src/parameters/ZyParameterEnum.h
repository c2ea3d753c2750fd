#pragma once

#include "core/text/ZyStringList.h"
#include "parameters/ZyParameter.h"

/// One of several named items. It is stored by name, so that items may be added and moved; older states hold the
/// number.
class ZyParameterEnum final : public ZyParameter
{
public:
    /// There is at least one item.
    ZyParameterEnum(ZyParameterInfo info, ZyStringList items, int defaultItem);

    ZyParameterType GetParameterType(int) const override { return ZyParameterType::Enumeration; }
    int GetItem() const { return static_cast<int>(GetValue()); }
    ZyString FormatValue(double value) const override;
    std::optional<double> ParseValue(const ZyString& text) const override;

    void Store(ZyXMLItem& item, const ZyString& key) const override;
    void Load(const ZyXMLItem& item, const ZyString& key) override;
    /// An amount below 1 is the share of all items by which it may move.
    void Randomize(double amount) override;

protected:
    double ToValue(double position) const override; ///< Equal parts of the way select the items.

private:
    const ZyStringList m_items;
};
