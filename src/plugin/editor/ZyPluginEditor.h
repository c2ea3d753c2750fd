#pragma once

#include "plugin/ZyEditor.h"

#include <functional>
#include <memory>

class ZyControl;
class ZyEffectView;
class ZyTarvelonAudioEffectPlugin;

/// An instance's editor: a window of the toolkit that opens inside the host's.
class ZyPluginEditor final : public ZyEditor
{
public:
    /// Puts the instance's controls into an empty one that fills the window. Called on the GUI thread when the editor
    /// is first needed, and again after a failure. The controls may use the instance as long as they live.
    /// Returns the one among them that wants regular updates, or null.
    using Fill = std::function<ZyEffectView*(ZyControl& root, ZyTarvelonAudioEffectPlugin& plugin)>;

    /// The root gets no smaller than the size, which is also the one that it has first.
    ZyPluginEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size, Fill fill);
    ~ZyPluginEditor() override;

    ZySize GetSize() override;
    ZySize GetMinimumSize() override;
    void SetSize(ZySize size) override;
    void Open(std::uintptr_t hostWindow) override;
    void Close() override;
    bool ProcessKey(const ZyHostKey& key) override;

private:
    class Content;
    /// Runs a task on the GUI thread with the window, which it makes where there is none yet.
    void WithContent(const std::function<void(Content& content)>& task);

    std::shared_ptr<ZyTarvelonAudioEffectPlugin> m_plugin;
    ZySize m_size;
    Fill m_fill;
    std::unique_ptr<Content> m_content; ///< The GUI thread's.
};
