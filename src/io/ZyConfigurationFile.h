#pragma once

#include "io/ZyXMLItem.h"

#include <functional>

/// The folder of this plug-in's own settings. Whoever writes there creates it.
ZyString ZyGetOwnDataPath();
/// Gives another plug-in than ZyQuorlith its own folder, before it reads any settings. The name must be a literal.
void ZySetOwnProductName(const char* name);

/// Settings that outlive a host project, as the attributes of one XML element. Many instances and processes share them.
class ZyConfigurationFile
{
public:
    explicit ZyConfigurationFile(ZyString path) : m_path(std::move(path)) {}

    static ZyConfigurationFile ForAllPlugins(); ///< "ZyPluginConfiguration.xml"
    static ZyConfigurationFile ForThisPlugin(); ///< "GlobalConfiguration.xml"

    const ZyString& GetPath() const { return m_path; }

    /// What the file holds now. One that is missing or unreadable gives an empty configuration.
    ZyXMLItem Load() const;

    /// See ZyChangeXMLFile.
    void Change(const std::function<void(ZyXMLItem&)>& change) const;

private:
    ZyString m_path;
};
