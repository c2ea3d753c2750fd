#include "plugin/editor/ZyPluginEditor.h"

#include "core/ZyGuard.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "help/ZyHelpWindow.h"
#include "io/ZyConfigurationFile.h"
#include "platform/ZyGuiThread.h"
#include "plugin/editor/ZyEditorWindow.h"

ZyPluginEditor::ZyPluginEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size, Fill fill)
    : m_plugin(std::move(plugin)), m_size(size), m_fill(std::move(fill))
{}

ZyPluginEditor::~ZyPluginEditor()
{
    if (!m_window) // The GUI thread may never have run, and the system may refuse it now.
        return;
    // Dialogs that have not returned yet hold the window.
    const bool isDone = ZyGuiThread::Call([this] {
        m_window->CloseEditor();
        m_window.reset();
    });
    // The process is ending, and with the GUI thread went all that could take the window down.
    if (!isDone)
        static_cast<void>(m_window.release());
}

void ZyPluginEditor::WithWindow(const std::function<void(ZyEditorWindow& window)>& task)
{
    const auto run = [&] {
        if (!m_window)
        {
            ZyWindowSystem::Get().SetStateFolder(ZyGetOwnDataPath());
            ZyStartStyle();
            ZyMessageDialogWindow::InstallServices();
            ZyHelpWindow::InstallServices();
            m_window = std::make_unique<ZyEditorWindow>(m_plugin, m_size, m_fill);
        }
        task(*m_window);
    };
    // A host only says that the editor doesn't open.
    const bool isDone = ZyReportThrown([&] { return ZyGuiThread::Call(run); });
    if (!isDone)
        throw ZyException("The editor is closing for good.", ZyErrorCode::Open);
}

ZyHostSize ZyPluginEditor::GetSize()
{
    ZyHostSize size;
    WithWindow([&](const ZyEditorWindow& window) { size = window.GetHostSize(); });
    return size;
}

ZyHostSize ZyPluginEditor::GetMinimumSize()
{
    ZyHostSize size;
    WithWindow([&](const ZyEditorWindow& window) { size = window.GetLeastHostSize(); });
    return size;
}

void ZyPluginEditor::SetSize(ZyHostSize size)
{
    WithWindow([size](ZyEditorWindow& window) { window.SetHostSize(size); });
}

void ZyPluginEditor::Open(std::uintptr_t hostWindow)
{
    WithWindow([this, hostWindow](ZyEditorWindow& window) {
        m_hostKeys = {}; // Those that were down when it closed were let go elsewhere.
        window.OpenIn(hostWindow);
    });
}

void ZyPluginEditor::Close()
{
    ZyGuiThread::Call([this] {
        if (m_window)
            m_window->CloseEditor();
    });
}

bool ZyPluginEditor::ProcessKey(const ZyHostKey& key)
{
    bool isWanted = false;
    ZyGuiThread::Call([&] {
        if (!m_window || !m_window->IsOpen())
            return;
        ZyNativeEvent mouse{.type = ZyNativeEvent::Type::MouseMove};
        const ZyPoint position = m_window->GetMousePosition();
        mouse.x = position.x;
        mouse.y = position.y;
        mouse.modifiers = m_window->GetHeldKeys().modifiers;
        const auto change = key.isDown ? ZyHeldKeys::Change::Press : ZyHeldKeys::Change::Release;
        isWanted = m_hostKeys.Tell(ZyIdentifyHostKey(key), change, [&] {
            bool isTaken = false;
            for (const ZyNativeEvent& event : ZyTranslateHostKey(key, mouse))
                isTaken |= m_window->OfferEvent(event);
            return isTaken;
        });
    });
    return isWanted;
}
