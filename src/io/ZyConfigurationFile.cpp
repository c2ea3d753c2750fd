/*
 * Reads and changes settings that live in one XML file, going back to the file at each call
 * instead of keeping a copy. Load hides a failure behind an empty configuration, and Check reports
 * the same failure to the user. Change leaves locking and saving to ZyChangeXMLFile.
 */
#include "io/ZyConfigurationFile.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyChangeXMLFile.h"
#include "io/ZyXML.h"
#include "platform/ZyProductName.h"

namespace
{
constexpr const char* rootName = "Configuration";
} // namespace

ZyString ZyGetOwnDataPath()
{
    return ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/Tarvelon " + ZyGetProductName();
}

ZyConfigurationFile ZyConfigurationFile::ForAllPlugins()
{
    return ZyConfigurationFile(ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/ZyPluginConfiguration.xml");
}

ZyConfigurationFile ZyConfigurationFile::ForThisPlugin()
{
    return ZyConfigurationFile(ZyGetOwnDataPath() + "/GlobalConfiguration.xml");
}

ZyXMLItem ZyConfigurationFile::Load() const
{
    // Stays as it is when reading throws, because the assignment below then never happens.
    ZyXMLItem root(rootName);
    try
    {
        root = ZyXML::ReadFile(m_path);
        root.SetName(rootName);
    }
    catch (const ZyException&)
    {
        // Every setting has its default.
    }
    return root;
}

void ZyConfigurationFile::Check() const
try
{
    if (!ZyIsFileMissing(m_path))
        ZyXML::ReadFile(m_path);
}
catch (const ZyException& failure)
{
    throw ZyException(ZyFormat(ZyTranslate("The settings in \"{0}\" cannot be read, so none of them counts."), m_path) +
                          " " + failure.GetMessage(),
                      failure.GetCode());
}

void ZyConfigurationFile::Change(const std::function<void(ZyXMLItem&)>& change) const
{
    const auto changeAndName = [&](ZyXMLItem& root) {
        change(root);
        // Named after the change, since the root of a new file has no name and the function might
        // set another.
        root.SetName(rootName);
    };
    // Throwing here skips both the change and the save. The damaged file has already been renamed,
    // so the next attempt finds none and begins a new one.
    ZyChangeXMLFile(m_path, changeAndName, [](const ZyString& keptPath) {
        throw ZyException(ZyFormat(ZyTranslate("The settings are damaged, so new ones begin. The old ones have been "
                                               "kept as \"{0}\". Please make your change again."),
                                   keptPath),
                          ZyErrorCode::Data);
    });
}
