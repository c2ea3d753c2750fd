#include "dialogs/ZyDirectoryTreeDynamic.h"

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "dialogs/ZyFileIcon.h"
#include "dialogs/ZyFilePrompts.h"
#include "io/ZyXML.h"

#include <algorithm>
#include <utility>

namespace
{
/// Anybody's folder may be browsed, so the file may be anything.
std::optional<ZyStdFont> ReadFolderFont(const ZyString& folder)
{
    constexpr std::uintmax_t largestSettings = 64 * 1024;
    const ZyString path = ZyFile::CombinePath(folder, ".dirsettings");
    if (const auto size = ZyFile::GetFileSize(path); !size || *size > largestSettings)
        return std::nullopt;
    return ZyGuard("Load directory settings", [&] {
        const ZyXMLItem settings = ZyXML::ReadFile(path);
        const ZyString* font = settings.FindAttribute("font");
        return font ? std::optional(zyStdFontNames.Parse<ZyStdFont>(*font)) : std::nullopt;
    });
}
} // namespace

ZyDirectoryTreeDynamic::ZyDirectoryTreeDynamic(ZyString name, Options options, bool isFile)
    : ZyTreeControlItem(ZyFilePrompts::MakeShowable(name), false),
      m_name(std::move(name)),
      m_options(options),
      m_isFile(isFile)
{}

void ZyDirectoryTreeDynamic::SetName(ZyString name)
{
    m_name = std::move(name);
    SetContent(ZyContentData(GetContent()).SetText(ZyFilePrompts::MakeShowable(m_name)));
}

ZyDirectoryTreeDynamic* ZyDirectoryTreeDynamic::GetParentFolder() const
{
    return static_cast<ZyDirectoryTreeDynamic*>(GetParent());
}

ZyString ZyDirectoryTreeDynamic::GetPath() const
{
    return GetParent() ? ZyFile::CombinePath(GetParentFolder()->GetPath(), m_name) : m_name;
}

ZyDirectoryTreeDynamic* ZyDirectoryTreeDynamic::FindEntry(const ZyString& name)
{
    auto* found = static_cast<ZyDirectoryTreeDynamic*>(FindChild(name));
    if ((!found || found->m_name != name) && ZyFile::IsDirectory(ZyFile::CombinePath(GetPath(), name)))
        return &InsertFolder(name);
    return found;
}

ZyDirectoryTreeDynamic& ZyDirectoryTreeDynamic::InsertFolder(const ZyString& name)
{
    const auto isBefore = [&name](const auto& child) {
        const auto& node = static_cast<const ZyDirectoryTreeDynamic&>(*child);
        return !node.m_isFile && ZyFile::IsListedBefore(node.m_name, name);
    };
    auto folder = std::make_unique<ZyDirectoryTreeDynamic>(name, m_options);
    ZyDirectoryTreeDynamic& inserted = *folder;
    InsertChild(static_cast<std::size_t>(std::ranges::count_if(GetChildren(), isBefore)), std::move(folder));
    return inserted;
}

bool ZyDirectoryTreeDynamic::HasChildren()
{
    if (!m_hasUnlistedChildren)
    {
        const ZyString path = GetPath();
        m_hasUnlistedChildren =
            !m_isFile && (m_options.includesFiles || !ZyFile::IsAccessibleFolder(path) || ZyFile::HasSubfolder(path));
    }
    return *m_hasUnlistedChildren || !GetLoadedChildren().empty();
}

void ZyDirectoryTreeDynamic::ForgetChildren()
{
    if (!GetLoadedChildren().empty())
        m_hasUnlistedChildren = true;
    DeleteChildren();
}

/// What can't be read has no children, or fewer.
void ZyDirectoryTreeDynamic::LoadChildren()
{
    m_hasUnlistedChildren = false;
    if (m_isFile)
        return;
    ZyGuard("ZyDirectoryTreeDynamic::LoadChildren", [this] {
        AddEntries(false);
        if (m_options.includesFiles)
            AddEntries(true);
    });
}

void ZyDirectoryTreeDynamic::AddEntries(bool areFiles)
{
    for (ZyString& name : ZyFile::FindFiles(GetPath(), {.folders = !areFiles, .files = areFiles}))
        AddChild(std::make_unique<ZyDirectoryTreeDynamic>(std::move(name), m_options, areFiles));
}

void ZyDirectoryTreeDynamic::LoadLook()
{
    const int iconSize = ZyGetFileIconSize();
    if (!m_options.readsFolderSettings || !GetParent() || std::exchange(m_iconSize, iconSize) == iconSize)
        return;
    const ZyString path = GetPath();
    SetContent(ZyAddFileIcon(GetContent(), path).SetFont(ReadFolderFont(path).value_or(ZyStdFont::Own)));
}
