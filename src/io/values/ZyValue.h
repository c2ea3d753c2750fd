#pragma once

#include "core/ZyObject.h"
#include "core/text/ZyCharFilter.h"
#include "core/text/ZyString.h"

class ZyXMLItem;

/// One setting as controls edit it and files keep it: it has a text, steps, a position from 0 to 1, perhaps items to
/// choose from, and an attribute in an XML item.
///
/// The setting itself belongs to an owner or to the value (ZyValueRef). Whatever a value is given, it stays in its
/// range, and what cannot be read changes nothing. Everything that may change it returns whether it did. One thread at
/// a time uses a value.
class ZyValue : public ZyObject
{
public:
    /// The attribute that keeps it: "value" unless its owner or definition says otherwise.
    const ZyString& GetName() const { return m_name; }
    void SetName(ZyString name) { m_name = std::move(name); }

    virtual ZyString GetText() const = 0;
    virtual ZyString GetTextAt(double position) const = 0; ///< What GetText would say there.
    virtual bool SetText(const ZyString& text) = 0;        ///< Reads what the user typed, or any text it has shown.
    virtual ZyCharFilter GetCharFilter() const = 0;        ///< For typing such a text.

    virtual double GetNormalized() const = 0;
    virtual bool SetNormalized(double position) = 0;

    virtual bool Step(int steps) = 0; ///< Fine steps. However few they are, the value changes.
    /// Fine steps of a drag, counted from its start: they lead as far in one go as one by one, and back again.
    virtual bool Drag(int from, int to) { return Step(to - from); }
    /// Whole increments, doubled with every unit of speed up to the largest increment.
    virtual bool StepBy(int steps, int speed = 0) = 0;
    virtual bool SetDefault() = 0;

    virtual int GetItemCount() const = 0; ///< 0 for what has no items to choose from.
    /// In how many columns a menu shows them; 0 leaves it to the menu.
    virtual int GetSecondaryCount() const { return 0; }
    ZyString GetItemText(int index) const { return GetTextAt(GetItemPosition(index)); }
    bool SetItem(int index) { return SetNormalized(GetItemPosition(index)); }
    virtual int GetItem() const; ///< The index of the present one, or of the nearest.

    void Store(ZyXMLItem& item) const;
    bool Load(const ZyXMLItem& item); ///< Without its attribute, the value gets its default.

    /// Takes name, limits, default and whatever else the kind has from the attributes of an XML element. What is
    /// missing there stays as it is.
    virtual void ReadDefinition(const ZyXMLItem& element);

protected:
    virtual ZyString GetStorageText() const = 0;
    virtual bool SetStorageText(const ZyString& text) = 0;

    virtual double GetItemPosition(int index) const;

private:
    ZyString m_name = "value";
};
