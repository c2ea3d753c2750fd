#pragma once

#include "drawing/ZyBitmap.h"
#include "gui/style/ZyStyleSettings.h"
#include "io/ZyResourcePack.h"

#include <map>

/// The contents of a style file: the XML document that describes the style, and the pictures and fonts that it names.
///
/// Each picture is decoded once, so that other colours or sizes cost no more than tinting and scaling.
class ZyStyleDefinition
{
public:
    /// Throws when the stream holds no resource pack.
    explicit ZyStyleDefinition(ZyStream& stream);

    /// As a style file whose own settings are the given ones.
    void Write(ZyStream& stream, const ZyStyleSettings& settings) const;

    const ZyXMLItem& GetRoot() const { return m_pack.GetIndex(); }
    ZyStyleSettings GetOwnSettings() const;

    /// The element that lists the resource, with its further attributes; null when the pack lacks it.
    const ZyXMLItem* FindResource(const ZyString& name) const { return m_pack.FindResource(name); }
    /// These two throw when the resource is missing or cannot be read. What they return lasts as long as the
    /// definition.
    const ZyBitmap& GetPicture(const ZyString& name) const;
    std::span<const std::byte> GetFontData(const ZyString& name) const;

    /// What a style may be painted with, all pictures together.
    static constexpr std::int64_t mostPixels = 1 << 24;

private:
    ZyResourcePack m_pack;
    mutable std::map<const ZyXMLItem*, ZyBitmap> m_pictures; ///< By the elements that list them.
    mutable std::int64_t m_allowance = ZyResourcePack::usualAllowance;
    mutable std::int64_t m_pixelAllowance = mostPixels + mostPixels / 4; ///< The usual size and the one twice as large.
};

/// The style that a library brings along in place of the embedded one: "zystyle" among its resources, or else the file
/// "zystyle.zyrf" beside it. Null when neither can be read.
std::shared_ptr<const ZyStyleDefinition> ZyReadLibraryStyle(const ZyResourcePack& resources, const ZyString& library);

/// One reading of a definition with the user's settings.
///
/// From leastEnlargement on, a definition that lists its lengths reads as if it had been drawn that large.
class ZyStyleSource
{
public:
    /// The definition must outlive the source.
    ZyStyleSource(const ZyStyleDefinition& definition, const ZyStyleSettings& settings);

    const ZyStyleDefinition& GetDefinition() const { return m_definition; }
    const ZyXMLItem& GetRoot() const { return m_enlargement > 1 ? m_enlargedRoot : m_definition.GetRoot(); }
    /// The size factors are what is still to be applied.
    const ZyStyleSettings& GetSettings() const { return m_settings; }

    /// Throws when the picture is missing, or when all that were made would fill the memory.
    ZyBitmap CopyRequiredPicture(const ZyString& name);
    /// A missing picture is one transparent pixel.
    ZyBitmap CopyPicture(const ZyString& name);
    /// A copy in that size. A few bytes can ask for any number of any size, so each is counted before it is made.
    ZyBitmap Scale(const ZyBitmap& picture, ZySize size);

    /// Of the user's size, from which on pictures grow. Less is not worth the blur.
    static constexpr double leastEnlargement = 1.5;

private:
    const ZyStyleDefinition& m_definition;
    ZyStyleSettings m_settings;
    double m_enlargement = 1;
    ZyXMLItem m_enlargedRoot;
    std::int64_t m_madePixels = 0;
};
