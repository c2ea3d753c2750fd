#pragma once

#include "host/ZyPluginLibrary.h"

#include <stdexcept>

#include <pluginterfaces/base/ipluginbase.h>
#include <pluginterfaces/base/smartpointer.h>
#include <pluginterfaces/vst/ivstcomponent.h>

/// A library between its module entry and exit, with its factory.
class ZyVst3Module
{
public:
    explicit ZyVst3Module(const ZyPluginLibrary& library) : m_library(library)
    {
        auto* const entry = library.Find<bool(void*)>("ModuleEntry");
        auto* const makeFactory = library.Find<Steinberg::IPluginFactory*()>("GetPluginFactory");
        if (!entry || !makeFactory || !entry(library.GetHandle()))
        {
            throw std::runtime_error("The library is no VST 3 module.");
        }
        m_factory = Steinberg::owned(makeFactory());
    }
    ~ZyVst3Module()
    {
        m_factory = nullptr;
        m_library.Find<bool()>("ModuleExit")();
    }
    ZyVst3Module(const ZyVst3Module&) = delete;
    ZyVst3Module& operator=(const ZyVst3Module&) = delete;

    Steinberg::IPluginFactory& GetFactory() const { return *m_factory; }

    /// A fresh instance of the first class, not yet initialised; null when the plug-in makes none.
    Steinberg::IPtr<Steinberg::Vst::IComponent> MakeComponent() const
    {
        Steinberg::PClassInfo info;
        void* component = nullptr;
        m_factory->getClassInfo(0, &info);
        m_factory->createInstance(info.cid, Steinberg::Vst::IComponent::iid, &component);
        return Steinberg::owned(static_cast<Steinberg::Vst::IComponent*>(component));
    }

private:
    const ZyPluginLibrary& m_library;
    Steinberg::IPtr<Steinberg::IPluginFactory> m_factory;
};
