#pragma once

#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyProductIdentity.h"

#include <memory>

#include <pluginterfaces/base/ipluginbase.h>

/// Offers the one plug-in class of this module to VST 3 hosts. It lives as long as the module; references are only
/// counted.
class ZyVst3Factory final : public Steinberg::IPluginFactory3
{
public:
    using tresult = Steinberg::tresult;
    using FIDString = Steinberg::FIDString;

    /// What the hosts show. All of it must outlive the factory.
    struct Product
    {
        const ZyProductIdentity& identity;
        const char* url;
        const char* email;
    };
    /// Makes the plug-in object of a new instance, or null when it can't.
    using CreatePlugin = std::shared_ptr<ZyAudioPlugin> (*)();

    constexpr ZyVst3Factory(const Product& product, CreatePlugin createPlugin)
        : m_product(product), m_createPlugin(createPlugin)
    {}

    tresult PLUGIN_API queryInterface(const Steinberg::TUID id, void** object) override;
    Steinberg::uint32 PLUGIN_API addRef() override { return ++m_references; }
    Steinberg::uint32 PLUGIN_API release() override { return --m_references; }

    tresult PLUGIN_API getFactoryInfo(Steinberg::PFactoryInfo* info) override;
    Steinberg::int32 PLUGIN_API countClasses() override { return 1; }
    tresult PLUGIN_API getClassInfo(Steinberg::int32 index, Steinberg::PClassInfo* info) override;
    tresult PLUGIN_API getClassInfo2(Steinberg::int32 index, Steinberg::PClassInfo2* info) override;
    tresult PLUGIN_API getClassInfoUnicode(Steinberg::int32 index, Steinberg::PClassInfoW* info) override;
    tresult PLUGIN_API createInstance(FIDString classID, FIDString interfaceID, void** object) override;
    tresult PLUGIN_API setHostContext(Steinberg::FUnknown*) override { return Steinberg::kNotImplemented; }

private:
    Steinberg::PClassInfo2 GetInfo() const;

    Product m_product;
    CreatePlugin m_createPlugin;
    std::atomic<Steinberg::uint32> m_references = 0;
};
