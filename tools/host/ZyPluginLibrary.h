#pragma once

#include <filesystem>

/// A plug-in's library, loaded the way hosts do it and unloaded with this object.
class ZyPluginLibrary
{
public:
    /// Takes a VST 3 bundle or the library itself. Throws std::runtime_error with the system's reason.
    explicit ZyPluginLibrary(const std::filesystem::path& path);
    ~ZyPluginLibrary();
    ZyPluginLibrary(const ZyPluginLibrary&) = delete;
    ZyPluginLibrary& operator=(const ZyPluginLibrary&) = delete;

    /// Null when the library exports no such function.
    template <typename Function>
    Function* Find(const char* name) const
    {
        return reinterpret_cast<Function*>(FindAddress(name));
    }

    /// The listener hears, on any thread, what the library's code throws and no host learns. False for a plug-in that
    /// isn't of this framework.
    bool ListenToErrors(void (*listener)(const char* report)) const;
    void PrintErrors() const; ///< Each once.

    void* GetHandle() const { return m_handle; }

private:
    void* FindAddress(const char* name) const;

    void* m_handle;
};
