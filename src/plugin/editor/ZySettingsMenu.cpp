#include "plugin/editor/ZySettingsMenu.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "dialogs/ZyNoteWindow.h"
#include "dialogs/ZyProgressWindow.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/editor/ZyEditStyle.h"
#include "io/desktop/ZyExecute.h"
#include "io/network/ZyUpdateCheck.h"
#include "io/network/ZyWebAddress.h"
#include "io/network/ZyWebService.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyControllerEditor.h"
#include "plugin/editor/ZyEditorWindow.h"
#include "plugin/editor/ZySettingsWindow.h"
#include "richtext/ZyFormatMarkup.h"

namespace
{
enum Command
{
    MIDISettingsCommand = 0,
    StyleCommand = 1,
    HomeCommand = 10,
    ContactCommand = 11,
    MailCommand = 12,
    TutorialsCommand = 13,
    UpdateCommand = 15,
    SettingsCommand = 20,
    DefaultSizeCommand = 21,
    DefaultSettingsCommand = 22,
    ResetCommand = 23,
    FirstEditorModeCommand = 30,
};

/// What a row says in place of an address that is not set.
ZyString NameOrDescribe(const ZyString& address, const char* description)
{
    return address.IsEmpty() ? ZyTranslate(description) : address;
}
} // namespace

void ZySettingsMenu::Show(ZyCaptionButton& button)
{
    m_menu = std::make_unique<ZyMenu>("MixerModeMenu");
    AddWindowRows();
    m_menu->AddSeparator();
    AddDefaultRows();
    m_menu->AddSeparator();
    AddEditorModeRows();
    m_menu->AddSeparator();
    AddWebRows();
    m_menu->OpenBelow(button, &m_editor);
}

void ZySettingsMenu::AddWindowRows()
{
    AddRow(SettingsCommand, "Settings",
           "Displays plugin processing settings defining mostly audio quality and performance.", ZyStdIcon::Process);
    AddRow(MIDISettingsCommand, "MIDI settings", "Displays a setup for external MIDI controllers.", ZyStdIcon::Process);
    AddRow(StyleCommand, "Style", "Shows a style configuration, which defines appearance and size of the plugin.",
           ZyStdIcon::Eye);
}

void ZySettingsMenu::AddDefaultRows()
{
    if (m_editor.IsResizable())
        AddRow(DefaultSizeCommand, "Set default editor size",
               "Sets current size of the GUI as default for all new instances of this plugin.", ZyStdIcon::Process);
    AddRow(ResetCommand, "Reset default editor size and style",
           "Reverts to original style and default size of the GUI.", ZyStdIcon::Process);
    AddRow(DefaultSettingsCommand, "Set default settings",
           "Sets current settings as defaults which will be used every time the plugin is open.", ZyStdIcon::Process);
}

void ZySettingsMenu::AddEditorModeRows()
{
    for (const ZyEditorMode mode : {ZyEditorMode::Sliders, ZyEditorMode::Knobs, ZyEditorMode::Buttons})
        AddRow(FirstEditorModeCommand + static_cast<int>(mode), zyEditorModeNames.GetName(mode),
               "Changes the editor mode for all instances of the plugin, the change may need restart of your host.",
               mode == m_editor.GetEditorMode() ? ZyStdIcon::CheckBoxOn : ZyStdIcon::CheckBoxOff);
}

void ZySettingsMenu::AddWebRows()
{
    const ZyWebService service = ZyWebService::Load();
    AddRow(UpdateCommand, "Check for updates", "Checks Tarvelon server for potential updates.", ZyStdIcon::Process);
    AddRow(HomeCommand, "Home", ZyFormatMarkup("Opens {0}", NameOrDescribe(service.host, "Tarvelon home page.")),
           ZyStdIcon::WWW);
    AddRow(TutorialsCommand, "Audio tutorials", "Opens Tarvelon audio processing tutorials page.", ZyStdIcon::WWW);
    AddRow(ContactCommand, "Contact support", "Lets you write a message to Tarvelon.", ZyStdIcon::Pencil);
    AddRow(MailCommand, "Mail support",
           ZyFormatMarkup("Opens {0} in your mail client.", NameOrDescribe(service.supportMail, "a mail to Tarvelon")),
           ZyStdIcon::Mail);
}

void ZySettingsMenu::AddRow(int id, const ZyString& title, const ZyString& description, ZyStdIcon icon)
{
    ZyMenuItem& item = m_menu->AddItem(ZyTranslate(title), ZyTranslate(description), icon, id);
    item.OnNotify.Connect(m_editor, [this, id] { RunCommand(id); });
}

void ZySettingsMenu::RunCommand(int id)
try
{
    ZyTarvelonAudioEffectPlugin& plugin = m_editor.GetPlugin();
    switch (id)
    {
    case SettingsCommand:
        return ShowWindow(m_settingsWindow, std::make_unique<ZySettingsWindow>(plugin));
    case MIDISettingsCommand:
        return ShowWindow(m_midiWindow, std::make_unique<ZyControllerEditor>(plugin));
    case StyleCommand:
        return ZyEditStyle(m_editor);
    case DefaultSizeCommand:
        return SetDefaultSize();
    case ResetCommand:
        return ResetDefaultSizeAndStyle();
    case DefaultSettingsCommand:
        return SetDefaultSettings();
    case UpdateCommand:
        return CheckForUpdates();
    case HomeCommand:
        return OpenPage("/plugins/product.php?id=" + ZyEncodeFormValue(plugin.GetName()));
    case TutorialsCommand:
        return OpenPage("/audiotutorials/");
    case ContactCommand:
        return ContactSupport();
    case MailCommand:
        return MailSupport();
    default:
        return SetEditorMode(static_cast<ZyEditorMode>(id - FirstEditorModeCommand));
    }
}
catch (const ZyException& failure)
{
    m_editor.ShowError(failure.GetMessage());
}

void ZySettingsMenu::ShowWindow(std::unique_ptr<ZyWindow>& holder, std::unique_ptr<ZyWindow> window)
{
    holder = std::move(window);
    holder->ShowModeless(&m_editor);
}

void ZySettingsMenu::RefreshWindows()
{
    if (m_settingsWindow)
        m_settingsWindow->Refresh();
}

void ZySettingsMenu::Tell(const ZyString& message)
{
    ZyMessageDialogWindow::ShowInformation(ZyTranslate(message), &m_editor);
}

bool ZySettingsMenu::Ask(const ZyString& question)
{
    return ZyMessageDialogWindow::ShowQuestion(ZyTranslate(question), &m_editor);
}

// Defaults.

void ZySettingsMenu::SetDefaultSize()
{
    const ZyString name = m_editor.GetPlugin().GetName();
    const ZySize size = m_editor.GetCurrentSize();
    const std::optional<ZySize> earlier = ZyPluginSettings::GetDefaultSize(name);
    if (earlier && *earlier != size &&
        !Ask(ZyFormat(ZyTranslate("The default editor size is {0} x {1}. Are you sure you want to replace it with the "
                                  "current {2} x {3}?"),
                      earlier->x, earlier->y, size.x, size.y)))
        return;
    ZyPluginSettings::SetDefaultSize(name, size);
    Tell("Default editor size has successfully been set.");
}

void ZySettingsMenu::ResetDefaultSizeAndStyle()
{
    if (!Ask("Are you sure you want to reset the default editor size and style?"))
        return;
    ZyPluginSettings::SetDefaultSize(m_editor.GetPlugin().GetName(), std::nullopt);
    ZyDeleteStyleConfiguration();
    Tell("Default editor size and style has successfully been reverted to original settings. Please restart your host "
         "for the changes to take effect.");
}

void ZySettingsMenu::SetDefaultSettings()
{
    const ZyTarvelonAudioEffectPlugin& plugin = m_editor.GetPlugin();
    if (plugin.HasOtherDefaultSettings() &&
        !Ask("There are default settings already. Are you sure you want to replace them with the current settings?"))
        return;
    plugin.SetDefaultSettingsToCurrent();
    Tell("Default settings have successfully been set.");
}

/// The effect's view may ask for the mode while it is made anew.
void ZySettingsMenu::SetEditorMode(ZyEditorMode mode)
{
    try
    {
        ZyPluginSettings::SetEditorMode(mode);
    }
    catch (...) // This editor changes also where the choice can't be kept.
    {
        m_editor.RebuildEditor(mode);
        throw;
    }
    m_editor.RebuildEditor(mode);
}

// The web.

void ZySettingsMenu::CancelWork() { m_opener.Cancel(); }

void ZySettingsMenu::CheckForUpdates()
{
    const ZyString page = ZyWebService::Load().GetRootPage("/updatecheck.php");
    ZyString newest;
    const auto ask = [&newest, page, product = m_editor.GetPlugin().GetName()](ZyProgress& progress) {
        newest = ZyFetchNewestVersion(page, product, progress.GetStopToken());
    };
    try
    {
        ZyProgressWindow window({.info = ZyTranslate("Checking for updates...")});
        if (!window.Run(&m_editor, ask))
            return;
    }
    catch (const ZyException&)
    {
        throw ZyException(ZyTranslate("Couldn't connect to Tarvelon server. Please check your internet connection."));
    }
    if (ZyIsNewerVersion(newest, m_editor.GetPlugin().GetVersion()))
        OfferUpdate(newest);
    else
        Tell("No new updates have been found.");
}

void ZySettingsMenu::OfferUpdate(const ZyString& version)
{
    const ZyString question =
        ZyFormat(ZyTranslate("There is a newer version {0} available. Would you like to proceed to the download page?"),
                 version);
    if (ZyMessageDialogWindow::ShowQuestion(question, &m_editor, ZyModalValue::Yes))
        OpenPage("/updatecheck.php?cmd=redirect&product=" + ZyEncodeFormValue(m_editor.GetPlugin().GetName()));
}

void ZySettingsMenu::OpenPage(const ZyString& path)
{
    const ZyString address = ZyWebService::Load().GetRootPage(path);
    m_opener.Start([address](std::stop_token stop) { ZyFile::OpenAddress(address, stop); }, m_editor,
                   [this, address](const std::optional<ZyString>& failure) {
                       if (failure)
                           Tell(ZyFormat(ZyTranslate("Could not open your web browser. The address is {0}"), address));
                   });
}

void ZySettingsMenu::ContactSupport()
{
    ZyWebService::Load().GetRootPage("/"); // Without a service it throws now, before the user types in vain.
    ZyContentData info(ZyTranslate("You can use this form to contact Tarvelon directly. You can present your notes, "
                                   "opinions, ideas, bugs or just anything you want our people to know. This way we "
                                   "would like to improve our software as much as possible!"),
                       ZyContentData::wrapped);
    ZyNoteWindow form("note", m_editor.GetPlugin().GetName() + " (prog)", info.SetImage(ZyStdBitmap::Notice));
    if (form.ShowModal(&m_editor) == ZyModalValue::Ok)
        Tell("Your note has successfully been posted.");
}

void ZySettingsMenu::MailSupport()
{
    const ZyString address = ZyWebService::Load().GetSupportMail();
    const auto open = [address, subject = m_editor.GetPlugin().GetName()](std::stop_token stop) {
        ZyFile::ExecuteMail(address, subject, stop);
    };
    m_opener.Start(open, m_editor, [this, address](const std::optional<ZyString>& failure) {
        if (failure)
            Tell(ZyTranslate("Could not open your mail client. There is probably none configured in your system.") +
                 ZyFormat(ZyTranslate(" The address is {0}"), address));
    });
}
