#pragma once

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyConfigurationFile.h"
#include "presets/ZyPresetElements.h"
#include "presets/ZyPresetManager.h"
#include "support/ReadFile.h"
#include "support/TemporarySettings.h"

#include <fstream>

/// A user's settings in a folder of their own, and an object with presets: a text, which must not be "bad".
struct PresetHome
{
    static void UseService(const ZyString& host)
    {
        ZyConfigurationFile::ForAllPlugins().Change(
            [&](ZyXMLItem& item) { item.SetAttribute("WebServiceHost", host); });
    }

    /// Such as "A=1 Bass(B=2)": each preset with its value, each folder with what it holds.
    static std::string Describe(const ZyXMLItem& parent)
    {
        ZyString text;
        for (const auto& item : parent.GetSubItems())
            text += (text.IsEmpty() ? "" : " ") + item->GetAttribute("name") +
                    (item->IsNamed("preset") ? "=" + ZyGetPresetContent(*item).GetAttribute("value")
                                             : "(" + Describe(*item) + ")");
        return text.ToUTF8();
    }
    std::string Describe() const { return Describe(*list.Read()); }

    /// Of the list, in a folder that exists.
    std::filesystem::path GetFile() const
    {
        const std::filesystem::path file = ZyFile::ToNative(list.GetPath());
        create_directories(file.parent_path());
        return file;
    }
    void Write(const std::string& items) const { std::ofstream(GetFile()) << "<list>" << items << "</list>"; }

    ZyXMLItem Make(const ZyString& name, const ZyString& newValue)
    {
        value = newValue;
        return manager.MakePreset(name);
    }

    void Load(const ZyXMLItem& preset)
    {
        if (preset.GetAttribute("value") == "bad")
            throw ZyException("Bad value.");
        value = preset.GetAttribute("value");
        loaded.CopyFrom(preset);
    }

    TemporarySettings folder;
    ZyString value = "0";
    ZyXMLItem loaded;
    bool exchanges = false;
    ZyPresetManager manager{{.type = "Test",
                             .store = [this](ZyXMLItem& preset) { preset.SetAttribute("value", value); },
                             .load = [this](const ZyXMLItem& preset) { Load(preset); },
                             .exchangesOnline = [this] { return exchanges; }}};
    const ZyPresetList& list = manager.GetList();
};
