#pragma once

#include "io/ZyXMLItem.h"

#include <functional>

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

    /// Lets the function change what the file holds, and saves it; nobody else can do so meanwhile. Throws when the
    /// file cannot be read or written. One that holds no XML is kept under another name.
    void Change(const std::function<void(ZyXMLItem&)>& change) const;

private:
    ZyXMLItem LoadForChange() const;

    ZyString m_path;
};
