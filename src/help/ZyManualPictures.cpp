#include "help/ZyManualPictures.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyShorten.h"
#include "io/ZyMemoryStream.h"
#include "io/ZySaveFile.h"
#include "io/ZyStdFileStream.h"
#include "io/network/ZyWebAddress.h"

#include <algorithm>
#include <ranges>

namespace
{
constexpr std::size_t longestPath = 250;

bool IsPictureOfManual(const ZyString& file)
{
    const ZyString folder = ZyFile::GetDirectory(file);
    return ZyFile::GetExtension(file) == "png" && (folder.IsEmpty() || folder == "controls");
}
} // namespace

ZyManualPictures::ZyManualPictures(const ZyString& manualPath)
    : m_folder(ZyFile::GetSiblingPath(ZyFile::GetAbsolutePath(manualPath), "images")),
      m_list(GetPath("." + ZyFile::MakeFileName(ZyFile::GetFileName(manualPath)) + ".list"))
{
    ReadList();
}

void ZyManualPictures::ReadList()
{
    if (!ZyFile::GetFileSize(m_list))
        return;
    for (const ZyString& file : ZyStdFileStream(m_list, ZyStdFileStream::Mode::Read).ReadAllText().SplitByChar(u'\n'))
        if (IsPictureOfManual(file) && ZyFile::GetFileSize(GetPath(file)))
            m_earlier.insert(file);
}

void ZyManualPictures::WriteList() const
{
    ZyMemoryStream list;
    for (const ZyString& file : m_pictures | std::views::keys)
        list.WriteLine(file);
    ZySaveFile(m_list, list.GetData(), ZyDurability::Replaceable);
}

bool ZyManualPictures::IsFree(const ZyString& file) const
{
    return !m_pictures.contains(file) && (m_earlier.contains(file) || !ZyFile::Exists(GetPath(file)));
}

ZyString ZyManualPictures::Add(ZyBitmap picture, const ZyString& name, Folder folder)
{
    const ZyString prefix = folder == Folder::Controls ? "controls/" : "";
    const std::size_t room = longestPath - std::min(longestPath, GetPath(prefix).GetLength() - 1);
    const ZyString base = prefix + ZyFile::MakeFileName(ZyCut(name, room));
    ZyString file = base + ".png";
    for (int number = 0; !IsFree(file); ++number)
        file = base + ZyString::FromInteger(number) + ".png";
    m_pictures.emplace(file, std::move(picture));
    return "images/" + ZyEncodeFormValue(file, "/._-");
}

void ZyManualPictures::Write() const
{
    for (const ZyString& file : m_earlier)
        if (!m_pictures.contains(file))
            ZyFile::Delete(GetPath(file));
    ZyFile::CreatePath(m_folder);
    WriteList(); // First, so that the next run clears away what one that fails has left.
    for (const auto& [file, picture] : m_pictures)
    {
        ZyFile::CreatePath(ZyFile::GetDirectory(GetPath(file)));
        picture.SavePNG(GetPath(file));
    }
}
