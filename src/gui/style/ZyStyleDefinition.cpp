/*
 * Turns a resource pack into a style that can be painted with. The definition serves the pack's
 * XML, decoded pictures and raw font bytes, and keeps each decoded picture for later calls. A
 * source joins one definition with one set of settings: its constructor decides once whether
 * lengths are enlarged, and later copies follow that decision. Const reads of the definition still
 * change its cache and allowances without a lock, so calls must not overlap.
 */
#include "gui/style/ZyStyleDefinition.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyStdFileStream.h"

#include <algorithm>
#include <set>

namespace
{
// Opening and parsing both lie inside the function's try block, so a ZyException from either gives
// null. Other exceptions, such as std::bad_alloc, pass through.
template <typename Open>
std::shared_ptr<const ZyStyleDefinition> TryToRead(Open open)
try
{
    auto stream = open();
    return std::make_shared<const ZyStyleDefinition>(stream);
}
catch (const ZyException&)
{
    return nullptr;
}

using NameSet = std::set<ZyString, ZyNameLess>;

// Products are cut, not rounded: with a factor of 1.5 a length of 5 becomes 7.
void EnlargeAttributes(ZyXMLItem& item, const NameSet& names, double factor)
{
    for (const auto& [name, value] : item.GetAttributes())
        if (names.contains(name))
            item.SetAttributeInt(name, static_cast<std::int64_t>(item.GetAttributeInt(name) * factor));
    for (const auto& subItem : item.GetSubItems())
        EnlargeAttributes(*subItem, names, factor);
}
} // namespace

ZyStyleDefinition::ZyStyleDefinition(ZyStream& stream) { m_pack.Load(stream); }

void ZyStyleDefinition::Write(ZyStream& stream, const ZyStyleSettings& settings) const
{
    // The settings go into a copy, as the pack's own index must go on saying what GetOwnSettings
    // reads.
    ZyXMLItem root;
    root.CopyFrom(GetRoot());
    settings.Store(root);
    m_pack.Write(stream, root);
}

ZyStyleSettings ZyStyleDefinition::GetOwnSettings() const
{
    ZyStyleSettings settings;
    settings.Load(GetRoot());
    return settings;
}

const ZyBitmap& ZyStyleDefinition::GetPicture(const ZyString& name) const
{
    const ZyXMLItem* resource = FindResource(name);
    // A missing resource gives a null key. It never gets into the map, because opening the
    // resource throws first.
    if (const auto found = m_pictures.find(resource); found != m_pictures.end())
        return found->second;
    ZyMemoryStream stream = m_pack.OpenResource(name, m_allowance);
    ZyBitmap picture;
    picture.LoadTGA(stream, m_pixelAllowance);
    // Cached pictures return above, so each is charged once. Widening the first factor keeps the
    // product from overflowing an int.
    m_pixelAllowance -= std::int64_t{picture.GetWidth()} * picture.GetHeight();
    return m_pictures[resource] = std::move(picture);
}

std::span<const std::byte> ZyStyleDefinition::GetFontData(const ZyString& name) const
{
    // Unpacked bytes would belong to the temporary stream below, and the returned span would
    // dangle.
    if (const ZyXMLItem* resource = FindResource(name); resource && resource->GetAttributeBool("compressed"))
        throw ZyException(ZyTranslate("Attempt to attach compressed resource using memory-stream."), ZyErrorCode::Data);
    // The stream of an uncompressed resource reads the pack's own bytes.
    return m_pack.OpenResource(name).GetData();
}

std::shared_ptr<const ZyStyleDefinition> ZyReadLibraryStyle(const ZyResourcePack& resources, const ZyString& library)
{
    // A packed style that is there but broken counts as absent, so the file beside the library
    // gets its turn.
    if (auto packed = TryToRead([&] { return resources.OpenResource("zystyle"); }))
        return packed;
    const ZyString path = ZyFile::GetSiblingPath(library, "zystyle.zyrf");
    return TryToRead([&] { return ZyStdFileStream(path, ZyStdFileStream::Mode::Read); });
}

ZyStyleSource::ZyStyleSource(const ZyStyleDefinition& definition, const ZyStyleSettings& settings)
    : m_definition(definition), m_settings(settings)
{
    auto& [x, y] = m_settings.sizeFactors;
    const ZyString lengths = definition.GetRoot().GetAttribute("lengths");
    // Returning here leaves the enlargement at 1, and GetRoot then hands out the definition's own
    // document.
    if (std::min(x, y) < leastEnlargement || lengths.IsEmpty())
        return;
    // The smaller factor goes into the lengths and the rest stays in the settings, so neither
    // remainder falls below 1: factors of 1.5 and 2 leave 1 and about 1.33.
    m_enlargement = std::min(x, y);
    x /= m_enlargement;
    y /= m_enlargement;
    m_enlargedRoot.CopyFrom(definition.GetRoot());
    const std::vector<ZyString> names = lengths.SplitByChar(' ');
    EnlargeAttributes(m_enlargedRoot, NameSet(names.begin(), names.end()), m_enlargement);
}

ZyBitmap ZyStyleSource::Scale(const ZyBitmap& picture, ZySize size)
{
    // The sum runs over all copies from this source: one of 4096 by 4096 just fits, and one more
    // pixel throws.
    m_madePixels += std::int64_t{size.x} * size.y;
    if (m_madePixels > ZyStyleDefinition::mostPixels)
        throw ZyException(ZyTranslate("The pictures of the style are too large."), ZyErrorCode::Data);
    return picture.Resized(size);
}

ZyBitmap ZyStyleSource::CopyRequiredPicture(const ZyString& name)
{
    const ZyBitmap& picture = m_definition.GetPicture(name);
    return Scale(picture, picture.GetSize());
}

ZyBitmap ZyStyleSource::CopyPicture(const ZyString& name)
{
    if (!m_definition.FindResource(name))
        return ZyBitmap({1, 1});
    const ZyString detailed = name + "@2";
    if (m_enlargement == 1 || !m_definition.FindResource(detailed))
        return CopyRequiredPicture(name);
    // The usual picture sets the size and the detailed one gives the pixels: 10 by 10 at 1.5
    // becomes 15 by 15, however large the detailed one is.
    const ZySize size = m_definition.GetPicture(name).GetSize();
    return Scale(m_definition.GetPicture(detailed),
                 {static_cast<int>(size.x * m_enlargement), static_cast<int>(size.y * m_enlargement)});
}
