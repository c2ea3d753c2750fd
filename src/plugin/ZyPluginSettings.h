#pragma once

#include "core/ZyVector2D.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyParameterLook.h"

#include <optional>

/// What the user has chosen for all projects. Every call reads or changes the configuration files; changes throw when
/// they cannot be saved.
class ZyPluginSettings
{
public:
    // For all of the maker's plug-ins.
    static bool HasSurround(); ///< Instances made from now on have groups of eight channels.
    static void SetSurround(bool surround);
    static bool IsConfirmationEnabled();
    static void SetConfirmationEnabled(bool enabled);
    static bool IsTabletMode(); ///< Nothing moves the mouse pointer.
    static void SetTabletMode(bool tabletMode);
    /// The first question writes the answer "no" into the file, where that can be done.
    static bool ExchangesPresets();
    static void SetExchangesPresets(bool exchanges);

    // For this one.
    static bool OrdersParameters(); ///< Hosts see the parameters in the order that all versions share.
    static void SetOrdersParameters(bool orders);
    static ZyEditorMode GetEditorMode();
    static void SetEditorMode(ZyEditorMode mode);

    /// The size of a plug-in's new editor on the screen, whatever its host makes of sizes.
    static std::optional<ZySize> GetDefaultSize(const ZyString& pluginName);
    static void SetDefaultSize(const ZyString& pluginName, std::optional<ZySize> size);

    /// The settings of a new instance; nothing where there are none or they cannot be read.
    static std::optional<ZyXMLItem> GetDefaultSettings();
    static void SetDefaultSettings(const ZyXMLItem& settings);
};
