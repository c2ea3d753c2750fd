#pragma once

#include "drawing/ZyFont.h"
#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/ZyCursor.h"

#include <array>
#include <optional>

class ZyStyleSource;

/// One value for each name of an enumeration, whose last one is given.
template <auto last, typename Value>
struct ZyEnumArray : std::array<Value, static_cast<std::size_t>(last) + 1>
{
    Value& operator[](decltype(last) key) { return this->at(static_cast<std::size_t>(key)); }
    const Value& operator[](decltype(last) key) const { return this->at(static_cast<std::size_t>(key)); }

    /// Sets each value to make(key).
    template <typename Make>
    void Generate(Make make)
    {
        for (std::size_t i = 0; i < this->size(); ++i)
            this->at(i) = make(static_cast<decltype(last)>(i));
    }
};

/// All that a definition says without textures, at the user's size. The fonts read the definition's bytes: it must
/// outlive them.
struct ZyStyleValues
{
    struct ForType
    {
        ZySize defaultSize{0, 0}, minimalSize{0, 0};
        std::optional<bool> invertsColors; ///< Without a value, as the control's parent does.
        std::uint8_t textShadowAlpha = 0;
    };

    ZyEnumArray<ZyControlType::MenuBar, ForType> types;
    ZyEnumArray<ZyStyleMetric::WindowBorderSizeY, int> metrics{};
    ZyEnumArray<ZyStdIcon::Phone, ZyBitmap> icons;
    ZyEnumArray<ZyStdBitmap::Exclamation, ZyBitmap> bitmaps;
    ZyEnumArray<ZyStdFont::Large4, ZyFont> fonts;
    ZyEnumArray<ZyStdCursor::Hollow, ZyCursor> cursors;
    ZyEnumArray<ZyStdColor::Blue, ZyColor> colors;
    /// What each state multiplies an alpha by.
    float disabledFactor = 1, focusedFactor = 1, hoveredFactor = 1, pressedFactor = 1;
    /// How many times larger than usual the style is drawn. Its own lengths are; those of controls have to follow.
    int scale = 1;

    ZyStyleValues() = default;
    /// Throws when something that is required is missing or unreadable.
    explicit ZyStyleValues(ZyStyleSource& source);
};
