#include "plugin/vst3/ZyVst3Factory.h"

#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"
#include "plugin/vst3/ZyVst3Guard.h"

using namespace Steinberg;

tresult PLUGIN_API ZyVst3Factory::queryInterface(const TUID id, void** object)
{
    if (!object)
        return kInvalidArgument;
    QUERY_INTERFACE(id, object, FUnknown::iid, IPluginFactory)
    QUERY_INTERFACE(id, object, IPluginFactory::iid, IPluginFactory)
    QUERY_INTERFACE(id, object, IPluginFactory2::iid, IPluginFactory2)
    QUERY_INTERFACE(id, object, IPluginFactory3::iid, IPluginFactory3)
    *object = nullptr;
    return kNoInterface;
}

tresult PLUGIN_API ZyVst3Factory::getFactoryInfo(PFactoryInfo* info)
{
    if (!info)
        return kInvalidArgument;
    *info = PFactoryInfo(m_product.identity.maker, m_product.url, m_product.email, PFactoryInfo::kUnicode);
    return kResultOk;
}

PClassInfo2 ZyVst3Factory::GetInfo() const
{
    const ZyProductIdentity& product = m_product.identity;
    TUID classID{};
    std::string_view("Tarvelon").copy(classID, 8); // Projects find it by that, whoever has made it.
    product.code.copy(classID + 8, 4);
    product.code.copy(classID + 12, 4);
    return PClassInfo2(classID, PClassInfo::kManyInstances, kVstAudioEffectClass, product.name, 0, product.category,
                       nullptr, product.version, kVstVersionString);
}

tresult PLUGIN_API ZyVst3Factory::getClassInfo(int32 index, PClassInfo* info)
{
    if (index != 0 || !info)
        return kInvalidArgument;
    const PClassInfo2 full = GetInfo();
    *info = PClassInfo(full.cid, full.cardinality, full.category, full.name);
    return kResultOk;
}

tresult PLUGIN_API ZyVst3Factory::getClassInfo2(int32 index, PClassInfo2* info)
{
    if (index != 0 || !info)
        return kInvalidArgument;
    *info = GetInfo();
    return kResultOk;
}

tresult PLUGIN_API ZyVst3Factory::getClassInfoUnicode(int32 index, PClassInfoW* info)
{
    if (index != 0 || !info)
        return kInvalidArgument;
    info->fromAscii(GetInfo());
    return kResultOk;
}

tresult PLUGIN_API ZyVst3Factory::createInstance(FIDString wantedClass, FIDString interfaceID, void** object)
{
    if (!wantedClass || !interfaceID || !object)
        return kInvalidArgument;
    *object = nullptr;
    if (!FUnknownPrivate::iidEqual(wantedClass, GetInfo().cid))
        return kNoInterface;
    return ZyVst3Guard("VST3 Plugin main", [&]() -> tresult {
        const ZyInstanceHold hold; // Until the adapter has its own.
        std::shared_ptr<ZyAudioPlugin> plugin = m_createPlugin();
        if (!plugin)
            return kResultFalse;
        const auto adapter = owned(new ZyAudioPluginVST3Adapter(std::move(plugin)));
        return adapter->queryInterface(interfaceID, object);
    });
}
