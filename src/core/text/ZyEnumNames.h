#pragma once

#include "core/text/ZyString.h"

/// The names of an enumeration's values, in the order of the values. Files and settings store the names.
///
/// They match with CompareNames.
class ZyEnumNames
{
public:
    static const ZyEnumNames alignment;
    static const ZyEnumNames bitmapFill;
    static const ZyEnumNames captionType;
    static const ZyEnumNames channelMode;
    static const ZyEnumNames checkBoxState;
    static const ZyEnumNames colorOp;
    static const ZyEnumNames controlType;
    static const ZyEnumNames country;
    static const ZyEnumNames editorMode;
    static const ZyEnumNames envelopeSegment;
    static const ZyEnumNames envelopeSmoothing;
    static const ZyEnumNames horizontalObjectLayout;
    static const ZyEnumNames language;
    static const ZyEnumNames layoutCorner;
    static const ZyEnumNames modalValue;
    static const ZyEnumNames noteControllerMode;
    static const ZyEnumNames noteName;
    static const ZyEnumNames rangeMode;
    static const ZyEnumNames signalGeneratorMode;
    static const ZyEnumNames signalGeneratorShape;
    static const ZyEnumNames stdBitmap;
    static const ZyEnumNames stdColor;
    static const ZyEnumNames stdCursor;
    static const ZyEnumNames stdFont;
    static const ZyEnumNames stdIcon;
    static const ZyEnumNames styleMetric;
    static const ZyEnumNames threadPriority;
    static const ZyEnumNames verticalObjectLayout;

    /// `names` are separated by "|" and must outlive the table.
    constexpr explicit ZyEnumNames(std::u16string_view names) : m_names(names) {}

    int GetCount() const;
    /// Empty for a number that is no value.
    ZyString GetName(int value) const;
    std::optional<int> Find(std::u16string_view name) const;

    template <typename Enum>
    ZyString GetName(Enum value) const
    {
        return GetName(static_cast<int>(value));
    }
    /// An unknown name gives the first value.
    template <typename Enum>
    Enum Parse(std::u16string_view name) const
    {
        return static_cast<Enum>(Find(name).value_or(0));
    }

private:
    std::u16string_view m_names;
};
