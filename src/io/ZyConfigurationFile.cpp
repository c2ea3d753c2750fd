#include "io/ZyConfigurationFile.h"

#include "core/ZyException.h"
#include "core/ZyFile.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZyFileLock.h"

#include <system_error>

namespace
{
constexpr const char* rootName = "Configuration";

std::unique_ptr<ZyFileLock> Lock(const ZyString& path)
try
{
    return std::make_unique<ZyFileLock>(ZyFile::ToNative(path));
}
catch (const std::system_error&)
{
    throw ZyStdFileStream::GetCreateError(path);
}

/// Moves a file out of the way without replacing anything.
void KeepDamagedFile(const ZyString& path)
{
    ZyString kept = path + ".damaged";
    for (int number = 2; ZyFile::Exists(kept); ++number)
        kept = path + ".damaged" + ZyString::FromInteger(number);
    ZyFile::Rename(path, kept);
}
} // namespace

ZyConfigurationFile ZyConfigurationFile::ForAllPlugins()
{
    return ZyConfigurationFile(ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/ZyPluginConfiguration.xml");
}

ZyConfigurationFile ZyConfigurationFile::ForThisPlugin()
{
    return ZyConfigurationFile(ZyFile::GetSystemPath(ZySystemFolder::UserData) +
                               "/Tarvelon ZyQuorlith/GlobalConfiguration.xml");
}

ZyXMLItem ZyConfigurationFile::Load() const
{
    ZyXMLItem root(rootName);
    try
    {
        root.ReadFile(m_path);
        root.SetName(rootName);
    }
    catch (const ZyException&)
    {
        // Every setting has its default.
    }
    return root;
}

void ZyConfigurationFile::Change(const std::function<void(ZyXMLItem&)>& change) const
{
    ZyFile::CreatePath(ZyFile::GetDirectory(m_path));
    const auto lock = Lock(m_path + ".lock"); // The file itself is replaced, and its lock would go with it.
    ZyXMLItem root = LoadForChange();
    change(root);
    root.SetName(rootName);
    root.WriteFile(m_path);
}

ZyXMLItem ZyConfigurationFile::LoadForChange() const
{
    ZyXMLItem root;
    std::error_code error; // What merely can't be reached now, as on a network, must not count as missing.
    if (std::filesystem::status(ZyFile::ToNative(m_path), error).type() == std::filesystem::file_type::not_found)
        return root;
    ZyMemoryStream document;
    ZyStdFileStream(m_path, ZyStdFileStream::Mode::Read).CopyTo(document);
    document.Seek(0);
    try
    {
        root.Read(document);
    }
    catch (const ZyException&)
    {
        KeepDamagedFile(m_path);
    }
    return root;
}
