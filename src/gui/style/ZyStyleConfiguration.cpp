#include "gui/style/ZyStyleConfiguration.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyTexturedStyle.h"
#include "io/ZyChangeXMLFile.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyXML.h"

namespace
{
ZyXMLItem keptSettings; ///< Of the style, as this process has read or written them last.

ZyString GetPath() { return ZyGetOwnDataPath() + "/Style.cfg"; }

ZyXMLItem GetOriginalSettings()
{
    ZyXMLItem settings;
    settings.SetAttributes({{"Style", "Silver (standard sliders)"},
                            {"maincolor0", "5072877C"},
                            {"maincolor1", "407392FF"},
                            {"maincolor2", "81B7E7DC"},
                            {"maincolor3", "12A3F1FF"}});
    return settings;
}

ZyXMLItem ReadConfiguration()
try
{
    return ZyXML::ReadFile(GetPath());
}
catch (const ZyException&)
{
    return GetOriginalSettings();
}

ZyXMLItem GetSettings(const ZyTexturedStyle& style)
{
    ZyXMLItem settings("StyleConfiguration");
    style.StoreSettings(settings);
    return settings;
}
} // namespace

ZyTexturedStyle& ZyStartStyle()
{
    if (!dynamic_cast<ZyTexturedStyle*>(&ZyStyle::GetDefault()))
    {
        auto style = std::make_unique<ZyTexturedStyle>(ReadConfiguration());
        keptSettings = GetSettings(*style);
        ZyWindowSystem::Get().SetDefaultStyle(std::move(style));
    }
    return static_cast<ZyTexturedStyle&>(ZyStyle::GetDefault());
}

void ZyStoreStyleConfiguration(const ZyTexturedStyle& style)
{
    ZyXMLItem present = GetSettings(style);
    if (present == keptSettings)
        return;
    bool isDamaged = false;
    const auto change = [&](ZyXMLItem& root) {
        if (root.GetAttributes().empty() && !isDamaged) // The user may just have reset the style.
            root = GetSettings(ZyTexturedStyle(GetOriginalSettings()));
        root.SetName(present.GetName());
        for (const auto& [name, value] : present.GetAttributes())
            if (isDamaged || keptSettings.GetAttribute(name) != value)
                root.SetAttribute(name, value);
    };
    ZyChangeXMLFile(GetPath(), change, [&](const ZyString&) { isDamaged = true; });
    keptSettings = std::move(present);
}

void ZyDeleteStyleConfiguration()
{
    if (ZyFile::Exists(GetPath()))
        ZyFile::Delete(GetPath());
}
