#pragma once

#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/ZyControlContent.h"
#include "gui/base/ZyFindControl.h"
#include "gui/lists/ZyListBox.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyEditorWindow.h"
#include "support/DeafHost.h"
#include "support/FindCaptionButton.h"
#include "support/TemporaryFolder.h"
#include "support/TestDesktop.h"
#include "support/TestEffect.h"

#include <cstdlib>
#include <fstream>
#include <map>
#include <thread>

/// A user who has no configuration yet, and whose desktop only notes what it should open.
class Home
{
public:
    Home()
    {
        setenv("XDG_CONFIG_HOME", GetPath("config").c_str(), 1);
        setenv("PATH", (GetPath("").string() + ":" + m_path).c_str(), 1);
        SetOpenerResult(0);
    }
    ~Home() { setenv("PATH", m_path.c_str(), 1); }

    std::filesystem::path GetPath(const char* name) const { return m_folder.GetPath() / name; }
    void SetOpenerResult(int exitCode) const
    {
        std::ofstream(GetPath("xdg-open")) << "#!/bin/sh\necho \"$1\" > " << GetPath("opened") << "\nexit " << exitCode;
        std::filesystem::permissions(GetPath("xdg-open"), std::filesystem::perms::owner_all);
    }
    std::string GetOpened() const
    {
        std::string address;
        std::getline(std::ifstream(GetPath("opened")), address);
        return address;
    }

private:
    TemporaryFolder m_folder;
    const std::string m_path = std::getenv("PATH");
};

/// The test effect, with parameters that come and go.
class ChangingEffect final : public TestEffect
{
public:
    using TestEffect::SetDynamicParameters;
};

/// An instance with its open editor, and its host.
struct Frame final : DeafHost
{
    explicit Frame(const ZyTarvelonAudioEffectPlugin::Options& options = {}, ZyPluginEditor::Fill fill = nullptr)
        : plugin(std::make_shared<ZyTarvelonAudioEffectPlugin>("Test", std::unique_ptr<TestEffect>(effect), options))
    {
        plugin->SetHostAdapter(this);
        ZyStartStyle();
        ZyMessageDialogWindow::InstallServices();
        window = std::make_unique<ZyEditorWindow>(plugin, ZySize{800, 450}, std::move(fill));
        window->OpenIn(1);
    }
    ~Frame()
    {
        plugin->SetHostAdapter(nullptr);
        window->CloseEditor();
    }

    void SendAutomation(int index, double value) override
    {
        const std::lock_guard guard(lock);
        automation[index] = value;
    }
    void SendBypassAutomation(bool isBypassed) override { bypasses.push_back(isBypassed); }
    void ReportLatency() override { ++latencyReports; }
    void ReportStateChange() override { ++stateChanges; }
    void ChangeEditorSize(ZyHostSize size) override { wantedSize = size; }

    ChangingEffect* const effect = new ChangingEffect;
    const std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin;
    std::unique_ptr<ZyEditorWindow> window;

    std::mutex lock;
    std::map<int, double> automation;
    std::vector<bool> bypasses;
    std::atomic<int> latencyReports = 0, stateChanges = 0;
    ZyHostSize wantedSize;
};

/// The plain texts of all controls inside one.
inline std::string ReadTexts(const ZyControl& root)
{
    const auto* const shown = dynamic_cast<const ZyControlContent*>(&root);
    std::string texts = shown ? shown->GetContent().GetText().ToUTF8() + "\n" : "";
    for (const auto& child : root.GetChildren())
        texts += ReadTexts(*child);
    return texts;
}

/// The rows of the menu behind "Settings".
enum Row
{
    MIDISettingsRow = 0,
    StyleRow = 1,
    HomeRow = 10,
    ContactRow = 11,
    MailRow = 12,
    TutorialsRow = 13,
    UpdateRow = 15,
    SettingsRow = 20,
    DefaultSizeRow = 21,
    DefaultSettingsRow = 22,
    ResetRow = 23,
    SlidersRow = 30,
    KnobsRow = 31,
    ButtonsRow = 32,
};

class User : public Home, public TestDesktop
{
public:
    ~User() { EXPECT_EQ(m_awaited, 0); }

    void ClickCaption(const ZyControl& control, const ZyString& name) const { Click(FindCaptionButton(control, name)); }

    static ZyWindow& GetNewest() { return *ZyWindowSystem::GetWindows().back(); }

    void ChooseInMenu(int id) const
    {
        const ZyListBox& list = dynamic_cast<ZyMenu&>(GetNewest()).GetList();
        const ZyRect row = list.GetItemRect(list.FindItemById(id));
        Click(list, {row.x1 + 40, (row.y1 + row.y2) / 2});
    }

    /// Returns the window that is the newest afterwards.
    ZyWindow& Choose(const Frame& frame, int row) const
    {
        ClickCaption(*frame.window, "settings");
        ChooseInMenu(row);
        return GetNewest();
    }

    /// Call it before what opens the message.
    void ExpectMessage(const std::string& text, ZyModalValue answer = ZyModalValue::Ok)
    {
        ++m_awaited;
        WhenModal([this, text, answer](ZyWindow& dialog) {
            EXPECT_NE(ReadTexts(dialog).find(text), std::string::npos) << ReadTexts(dialog) << "lacks: " << text;
            --m_awaited;
            dialog.Close(answer);
        });
    }

    /// For what other threads and programs do.
    static void WaitUntil(const std::function<bool()>& isDone)
    {
        const auto end = std::chrono::steady_clock::now() + 30s;
        for (; !isDone() && std::chrono::steady_clock::now() < end; Settle())
            std::this_thread::sleep_for(2ms);
        EXPECT_TRUE(isDone());
    }
    void WaitForMessages() const
    {
        WaitUntil([this] { return m_awaited == 0; });
    }

private:
    int m_awaited = 0;
};
