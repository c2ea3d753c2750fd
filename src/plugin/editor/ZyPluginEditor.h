#pragma once

#include "core/ZyVector2D.h"
#include "platform/ZyHeldKeys.h"
#include "plugin/ZyEditor.h"

#include <functional>
#include <memory>

class ZyControl;
class ZyEditorWindow;
class ZyEffectView;
class ZyTarvelonAudioEffectPlugin;

/// An instance's editor: a window of the toolkit that opens inside the host's.
class ZyPluginEditor final : public ZyEditor
{
public:
    /// Puts the effect's own controls into an empty one that lies between the parameters and the slots. Called on the
    /// GUI thread when the editor is first needed, and again, after the former ones have died, for another editor mode.
    /// The controls may use the instance as long as they live.
    /// Returns the one among them that wants regular updates, or null.
    using Fill = std::function<ZyEffectView*(ZyControl& root, ZyTarvelonAudioEffectPlugin& plugin)>;

    /// The window gets no smaller than the size, which is also the one that it has first. Without a function, there are
    /// only the parameters.
    ZyPluginEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size, Fill fill = nullptr);
    ~ZyPluginEditor() override;

    ZyHostSize GetSize() override;
    ZyHostSize GetMinimumSize() override;
    void SetSize(ZyHostSize size) override;
    void Open(std::uintptr_t hostWindow) override;
    void Close() override;
    bool ProcessKey(const ZyHostKey& key) override;

private:
    /// Runs a task on the GUI thread with the window, which it makes where there is none yet.
    void WithWindow(const std::function<void(ZyEditorWindow& window)>& task);

    std::shared_ptr<ZyTarvelonAudioEffectPlugin> m_plugin;
    ZySize m_size;
    Fill m_fill;
    std::unique_ptr<ZyEditorWindow> m_window; ///< The GUI thread's.
    ZyHeldKeys m_hostKeys;                    ///< Those that the host hands on. The GUI thread's, too.
};
