#include "plugin/editor/ZyPluginEditor.h"

#include "core/ZyException.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "io/ZyConfigurationFile.h"
#include "platform/ZyGuiThread.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyEffectView.h"

#include <algorithm>

using namespace std::chrono_literals;

/// The window with all its controls. It lives until its last dialog has returned, and holds the instance as long.
class ZyPluginEditor::Content final : public ZyWindow
{
public:
    Content(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size, const Fill& fill)
        : ZyWindow(plugin->GetName(), Kind::Embedded), m_plugin(std::move(plugin))
    {
        SetSavesState(false);
        SetClosesOnEscape(false);
        SetMinimalClientSize(size);
        ZyControl& root = AddChild<ZyControl>("Editor");
        root.SetControlType(ZyControlType::Empty);
        root.SetTabStop(false);
        SetOverlayControl(&root);
        m_view = fill(root, *m_plugin);
        OnSizeWanted.Connect(*this,
                             [this](const ZyOnSizeWantedParams& params) { m_plugin->ResizeEditor(params.size); });
        UpdateWindowLayout();
        if (const auto stored = ZyPluginSettings::GetDefaultSize(m_plugin->GetName()))
            TakeHostSize(FitOnScreen(*stored));
    }

    void OpenIn(std::uintptr_t hostWindow)
    {
        Close();
        ZyWindowSystem::Get().SetTabletMode(ZyPluginSettings::IsTabletMode()); // Another program may have changed it.
        UpdateView();
        ShowEmbedded(hostWindow);
        m_plugin->SetEditorOpen(true);
        StartTimer(50ms);
    }

    void CloseEditor()
    {
        StopTimer();
        m_plugin->SetEditorOpen(false);
        Close();
    }

private:
    void OnTimer() override
    {
        m_plugin->ProcessUpdate();
        const unsigned revision = m_plugin->GetSettingsRevision();
        if (std::exchange(m_settingsRevision, revision) != revision)
            Relayout();
        UpdateView();
    }

    void UpdateView()
    {
        if (m_view)
            m_view->ProcessUpdate();
    }

    /// The stored size, no smaller than the content needs and no wider than the screen. Nobody has to have a screen
    /// yet.
    ZySize FitOnScreen(ZySize size) const
    {
        if (ZyWindowSystem::Get().HasDesktop())
            size.x = std::min(size.x, GetWorkArea().GetWidth() - 32);
        return {std::max(size.x, GetMinimalSize().x), std::max(size.y, GetMinimalSize().y)};
    }

    std::shared_ptr<ZyTarvelonAudioEffectPlugin> m_plugin;
    ZyEffectView* m_view = nullptr;
    unsigned m_settingsRevision = 0; ///< Of the settings that the controls show.
};

ZyPluginEditor::ZyPluginEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size, Fill fill)
    : m_plugin(std::move(plugin)), m_size(size), m_fill(std::move(fill))
{}

ZyPluginEditor::~ZyPluginEditor()
{
    // Dialogs that have not returned yet hold the content.
    const bool isDone = ZyGuiThread::Call([this] {
        if (m_content)
            m_content->CloseEditor();
        m_content.reset();
    });
    // The process is ending, and with the GUI thread went all that could take the window down.
    if (!isDone)
        static_cast<void>(m_content.release());
}

void ZyPluginEditor::WithContent(const std::function<void(Content& content)>& task)
{
    const bool isDone = ZyGuiThread::Call([&] {
        if (!m_content)
        {
            ZyWindowSystem::Get().SetStateFolder(ZyGetOwnDataPath());
            ZyStartStyle();
            ZyMessageDialogWindow::InstallServices();
            m_content = std::make_unique<Content>(m_plugin, m_size, m_fill);
        }
        task(*m_content);
    });
    if (!isDone)
        throw ZyException("The editor is closing for good.", ZyErrorCode::Open);
}

ZySize ZyPluginEditor::GetSize()
{
    ZySize size{0, 0};
    WithContent([&](const Content& content) { size = content.GetCurrentSize(); });
    return size;
}

ZySize ZyPluginEditor::GetMinimumSize()
{
    ZySize size{0, 0};
    WithContent([&](const Content& content) { size = content.GetMinimalSize(); });
    return size;
}

void ZyPluginEditor::SetSize(ZySize size)
{
    WithContent([size](Content& content) { content.TakeHostSize(size); });
}

void ZyPluginEditor::Open(std::uintptr_t hostWindow)
{
    WithContent([hostWindow](Content& content) { content.OpenIn(hostWindow); });
}

void ZyPluginEditor::Close()
{
    ZyGuiThread::Call([this] {
        if (m_content)
            m_content->CloseEditor();
    });
}

bool ZyPluginEditor::ProcessKey(const ZyHostKey& key)
{
    bool isWanted = false;
    ZyGuiThread::Call([&] {
        if (!m_content || !m_content->IsOpen())
            return;
        ZyNativeEvent mouse{.type = ZyNativeEvent::Type::MouseMove};
        const ZyPoint position = m_content->GetMousePosition();
        mouse.x = position.x;
        mouse.y = position.y;
        mouse.modifiers = m_content->GetModifierKeys();
        for (const ZyNativeEvent& event : TranslateHostKey(key, mouse))
            isWanted |= m_content->OfferEvent(event);
    });
    return isWanted;
}
