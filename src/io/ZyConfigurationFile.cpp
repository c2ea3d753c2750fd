#include "io/ZyConfigurationFile.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyChangeXMLFile.h"
#include "io/ZyXML.h"

#include <atomic>

static constexpr const char* rootName = "Configuration";

static constinit std::atomic<const char*> productName{"ZyQuorlith"};

ZyString ZyGetOwnDataPath()
{
    return ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/Tarvelon " + productName.load();
}

void ZySetOwnProductName(const char* name) { productName = name; }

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

void ZyConfigurationFile::Change(const std::function<void(ZyXMLItem&)>& change) const
{
    ZyChangeXMLFile(m_path, [&](ZyXMLItem& root) {
        change(root);
        root.SetName(rootName);
    });
}
