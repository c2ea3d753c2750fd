#pragma once

#include "io/ZyXMLItem.h"

#include <functional>

/// The folder of this plug-in's own settings. Whoever writes there creates it.
ZyString ZyGetOwnDataPath();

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

    /// Throws, with a text for the user, when the file is there but can't be read, so that no setting in it counts.
    void Check() const;

    /// See ZyChangeXMLFile. A change that meets a damaged file sets it aside, and throws to say so.
    void Change(const std::function<void(ZyXMLItem&)>& change) const;

private:
    ZyString m_path;
};
