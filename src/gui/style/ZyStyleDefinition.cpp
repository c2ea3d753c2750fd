#include "gui/style/ZyStyleDefinition.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyTranslate.h"
#include "gui/style/ZyStyleAttributes.h"
#include "io/ZyStdFileStream.h"

#include <algorithm>

namespace
{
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
} // namespace

ZyStyleDefinition::ZyStyleDefinition(ZyStream& stream) { m_pack.Load(stream); }

void ZyStyleDefinition::Write(ZyStream& stream, const ZyStyleSettings& settings) const
{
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
    if (const auto found = m_pictures.find(resource); found != m_pictures.end())
        return found->second;
    ZyMemoryStream stream = m_pack.OpenResource(name);
    ZyBitmap picture;
    picture.LoadTGA(stream);
    return m_pictures[resource] = std::move(picture);
}

std::span<const std::byte> ZyStyleDefinition::GetFontData(const ZyString& name) const
{
    if (const ZyXMLItem* resource = FindResource(name); resource && resource->GetAttributeBool("compressed"))
        throw ZyException(ZyTranslate("Attempt to attach compressed resource using memory-stream."), ZyErrorCode::Data);
    // The stream of an uncompressed resource reads the pack's own bytes.
    return m_pack.OpenResource(name).GetData();
}

std::shared_ptr<const ZyStyleDefinition> ZyReadLibraryStyle(const ZyResourcePack& resources, const ZyString& library)
{
    if (auto packed = TryToRead([&] { return resources.OpenResource("zystyle"); }))
        return packed;
    const ZyString path = ZyFile::GetSiblingPath(library, "zystyle.zyrf");
    return TryToRead([&] { return ZyStdFileStream(path, ZyStdFileStream::Mode::Read); });
}

ZyBitmap ZyStyleSource::CopyRequiredPicture(const ZyString& name)
{
    constexpr std::int64_t mostPixels = 1 << 24;
    const ZyBitmap& picture = m_definition.GetPicture(name);
    m_copiedPixels += std::int64_t{picture.GetWidth()} * picture.GetHeight();
    if (m_copiedPixels > mostPixels)
        throw ZyException(ZyTranslate("The pictures of the style are too large."), ZyErrorCode::Data);
    return picture;
}

ZyBitmap ZyStyleSource::CopyPicture(const ZyString& name)
{
    return m_definition.FindResource(name) ? CopyRequiredPicture(name) : ZyBitmap({1, 1});
}

ZyBitmap ZyStyleSource::CopyDetailedPicture(const ZyString& name)
{
    const bool isEnlarged = std::max(m_settings.sizeFactors.x, m_settings.sizeFactors.y) >= leastEnlargement;
    return CopyPicture(isEnlarged && m_definition.FindResource(name + "@2") ? name + "@2" : name);
}
