#include "plugin/editor/ZySettingsWindow.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyPanel.h"
#include "gui/controls/ZyStatic.h"
#include "io/ZyXMLEntities.h"
#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/editor/ZyChannelModeTexts.h"
#include "presets/ZyPresetList.h"
#include "presets/editor/ZyExchangePresetsOnline.h"

namespace
{
struct Protection
{
    const char* title;
    const char* description;
    int glideStep;
};
constexpr Protection protections[]{
    {"Minimal protection", "Minimal quality, minimal CPU hit.", 2048},
    {"Normal protection", "Normal quality, average CPU hit, usually good enough.", 256},
    {"High protection", "High quality, higher CPU hit.", 32},
    {"Very high protection", "Very high quality, very high CPU hit, artifacts very rare.", 8},
    {"Extreme protection", "Maximum quality, extreme CPU hit, artifacts caused only by digital audio limitations.", 1},
};

struct SurroundLayout
{
    const char* title;
    const char* prefix;
    std::array<const char*, 8> channels;
};
constexpr SurroundLayout surroundLayouts[]{
    {"5.1", "51", {"L", "R", "C", "LFe", "L surr", "R surr"}},
    {"6.1", "61", {"L", "R", "C", "LFe", "L surr", "R surr", "C surround"}},
    {"7.1", "71", {"L", "R", "C", "LFe", "L surr", "R surr", "L center", "R center"}},
};

ZyCheckBox& AddBox(ZyControl& panel, const ZyString& name, const ZyString& title, const ZyString& description)
{
    return ZyAddRow<ZyCheckBoxWithInfo>(panel, name, ZyTranslate(title), ZyEscapeText(ZyTranslate(description)));
}

/// A radio button that shows what the instance says. Each click chooses, also one on the button that is on.
ZyCheckBox& AddChoice(ZyControl& panel, const char* title, const char* description, std::function<bool()> isChosen,
                      std::function<void()> choose)
{
    ZyCheckBox& box = AddBox(panel, title, title, description);
    box.BindState({[isChosen] { return static_cast<ZyCheckBoxState>(isChosen()); }, [](ZyCheckBoxState) {}});
    box.OnNotify.Connect(panel, [&panel, choose] {
        choose();
        panel.Invalidate();
    });
    return box;
}

ZyControl& AddPanel(ZyControl& window, const char* name, const ZyString& caption)
{
    auto& panel = ZyAddRow<ZyPanel>(window, name);
    panel.SetCaption(ZyTranslate(caption), ZyCaptionType::Normal);
    return panel;
}
} // namespace

ZySettingsWindow::ZySettingsWindow(ZyAudioPlugin& plugin) : ZyWindow("Settings"), m_plugin(plugin)
{
    SetCaption(ZyTranslate("Settings"), ZyCaptionType::Large);
    SetStoresChildrenState(false);
    AddGeneralSettings(AddPanel(*this, "general", "General settings"));
    AddChannelModes(AddPanel(*this, "Channel", "Channel mode"));
    AddProtectionLevels(AddPanel(*this, "Modulator", "Automation protection"));
}

void ZySettingsWindow::AddGeneralSettings(ZyControl& panel)
{
    OnToggle(AddBox(panel, "enableonlinepresetexchange", "Enable online preset exchange",
                    "This feature shares your presets and receives presets from other users."),
             ZyPluginSettings::ExchangesPresets(), ZyPluginSettings::SetExchangesPresets);
    auto& exchange = panel.AddChild<ZyButton>("onlinepresetexchangenow", ZyTranslate("Exchange now!"));
    exchange.GetPlacement().ratio = {0, 0};
    exchange.OnClick.Connect(*this, &ZySettingsWindow::ExchangeNow);
    panel.GetLastLayout()->AddControl(exchange);
    OnToggle(AddBox(panel, "showconfirmations", "Show confirmations for destructive actions",
                    "Should a confirmation window be shown when resetting settings etc.?"),
             ZyPluginSettings::IsConfirmationEnabled(), ZyPluginSettings::SetConfirmationEnabled);
    OnToggle(AddBox(panel, "automationcompatibilitymode", "Automation compatibility mode",
                    "Fixes host automation assignments. Note that it is a system global setting."),
             ZyPluginSettings::OrdersParameters(), ZyPluginSettings::SetOrdersParameters,
             "The automation compatibility mode has been changed. You need to restart the plugin in order for the "
             "settings to change effect. Note that this setting should be disabled only if your host does not select "
             "correct parameters after updating the plugin.");
    OnToggle(AddBox(panel, "TabletMode", "Tablet mode",
                    "Enables better support for tablets at the expense of worse support for mouse."),
             ZyWindowSystem::Get().IsTabletMode(), [](bool isOn) {
                 ZyPluginSettings::SetTabletMode(isOn);
                 ZyWindowSystem::Get().SetTabletMode(isOn);
             });
    OnToggle(
        AddBox(panel, "SurroundActivated", "Activate surround",
               "You may disable surround for some older hosts, which do not support surround compliant plugins."),
        ZyPluginSettings::HasSurround(), ZyPluginSettings::SetSurround,
        "Please restart your host for the settings to take effect. You may also need to make your host rescan "
        "the plugins. Note that the VST 2 then has other channels. Hosts such as Ardour keep the old connections in "
        "existing projects, where some channels of surround tracks may fall silent until you remove the plugin and "
        "insert it anew.");
}

void ZySettingsWindow::ExchangeNow()
try
{
    constexpr const char* nothingNew = "There are no new presets available. Note that presets are managed by our "
                                       "administrators and this is done usually once a week.";
    if (const std::optional<int> added = ZyExchangePresetsOnline(ZyPresetList(m_plugin.GetName()), *this))
        ZyMessageDialogWindow::ShowInformation(
            *added > 0 ? ZyFormat(ZyTranslate("{0} presets have been added."), *added) : ZyTranslate(nothingNew), this);
}
catch (const ZyException& failure)
{
    ShowError(failure.GetMessage());
}

void ZySettingsWindow::OnToggle(ZyCheckBox& box, bool isOn, std::function<void(bool)> store, const ZyString& notice)
{
    box.SetCheck(isOn);
    box.OnNotify.Connect(*this, [this, &box, store, notice] {
        try
        {
            store(box.IsChecked());
            if (!notice.IsEmpty())
                ZyMessageDialogWindow::ShowInformation(ZyTranslate(notice), this);
        }
        catch (const ZyException& failure)
        {
            box.SetCheck(!box.IsChecked());
            ShowError(failure.GetMessage());
        }
    });
}

void ZySettingsWindow::AddChannelModes(ZyControl& panel)
{
    ZyCheckBoxGroup group;
    for (const ZyChannelModeTexts& row : zyChannelModes)
    {
        const auto isChosen = [this, &row] { return m_plugin.GetChannelMode() == row.mode; };
        const auto choose = [this, &row] { m_plugin.SetChannelMode(row.mode); };
        ZyCheckBox& box = AddChoice(panel, row.title, row.description, isChosen, choose);
        box.Enable(row.mode != ZyChannelMode::Surround || m_plugin.HasSurroundChannels());
        group.Add(box);
    }
    if (m_plugin.HasSurroundChannels())
        ZyAddRow<ZyButton>(panel, "SurroundSettings", ZyTranslate("Surround settings")).OnClick.Connect(*this, [this] {
            ZySurroundSettingsWindow(m_plugin).ShowModal(this);
        });
}

void ZySettingsWindow::AddProtectionLevels(ZyControl& panel)
{
    ZyCheckBoxGroup group;
    for (const Protection& row : protections)
    {
        const auto isChosen = [this, &row] { return m_plugin.GetGlideStep() == row.glideStep; };
        const auto choose = [this, &row] { m_plugin.SetGlideStep(row.glideStep); };
        ZyCheckBox& box = AddChoice(panel, row.title, row.description, isChosen, choose);
        group.Add(box);
        if (isChosen()) // Enter changes nothing here. In the first box, it would share the user's presets.
            box.SetFocus();
    }
}

ZySurroundSettingsWindow::ZySurroundSettingsWindow(ZyAudioPlugin& plugin) : ZyWindow("SurroundSettings")
{
    SetCaption(ZyTranslate("Surround settings"), ZyCaptionType::Large);
    SetStoresChildrenState(false);
    auto& panel = ZyAddRow<ZyPanel>(*this, "EnabledChannels");
    auto& table = panel.AddLayout<ZyLayoutGrid>(5);
    const auto addCell = [&](const ZyString& name, const ZyString& text) {
        table.AddControl(panel.AddChild<ZyStatic>(name, text));
    };
    table.SkipCells();
    addCell("Number", "Channel");
    for (const SurroundLayout& layout : surroundLayouts)
        addCell(layout.title, layout.title);
    for (std::size_t channel = 0; channel < 8; ++channel)
    {
        const ZyString number = ZyString::FromUnsigned(channel + 1);
        const ZyValueRef<ZyCheckBoxState> state(
            [&plugin, channel] { return static_cast<ZyCheckBoxState>(plugin.IsSurroundChannelOn(channel)); },
            [&plugin, channel](ZyCheckBoxState now) {
                plugin.SetSurroundChannel(channel, now == ZyCheckBoxState::On);
            });
        table.AddControl(panel.AddChild<ZyCheckBox>("check" + number, ZyString(), state));
        addCell("index" + number, number);
        for (const SurroundLayout& layout : surroundLayouts)
            layout.channels[channel] ? addCell(layout.prefix + number, layout.channels[channel]) : table.SkipCells();
    }
}
