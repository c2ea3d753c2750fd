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
ZyString GetPath() { return ZyGetOwnDataPath() + "/Style.cfg"; }

ZyXMLItem ReadConfiguration()
{
    try
    {
        return ZyXML::ReadFile(GetPath());
    }
    catch (const ZyException&)
    {
        ZyXMLItem settings;
        settings.SetAttributes({{"Style", "Silver (standard sliders)"},
                                {"maincolor0", "5072877C"},
                                {"maincolor1", "407392FF"},
                                {"maincolor2", "81B7E7DC"},
                                {"maincolor3", "12A3F1FF"}});
        return settings;
    }
}
} // namespace

ZyTexturedStyle& ZyStartStyle()
{
    if (!dynamic_cast<ZyTexturedStyle*>(&ZyStyle::GetDefault()))
        ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyTexturedStyle>(ReadConfiguration()));
    return static_cast<ZyTexturedStyle&>(ZyStyle::GetDefault());
}

void ZyStoreStyleConfiguration(const ZyTexturedStyle& style)
{
    ZyChangeXMLFile(GetPath(), [&style](ZyXMLItem& root) {
        root.SetName("StyleConfiguration");
        style.StoreSettings(root);
    });
}

void ZyDeleteStyleConfiguration()
{
    if (ZyFile::Exists(GetPath()))
        ZyFile::Delete(GetPath());
}
