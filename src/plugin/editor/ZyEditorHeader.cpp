#include "plugin/editor/ZyEditorHeader.h"

#include "core/text/ZyTranslate.h"
#include "gui/lists/ZyListBox.h"
#include "io/desktop/ZyLoadDocumentation.h"
#include "plugin/ZyAudioPlugin.h"
#include "plugin/editor/ZyChannelModeTexts.h"
#include "richtext/ZyFormatMarkup.h"

namespace
{
constexpr const char* panicHelp =
    "<name>! button</name> resets the plugin state. You can use it to force the plugin to rereport latency to the host "
    "and to avoid any audio problems.<p>For example, some plugins having a look-ahead feature report the size of the "
    "look-ahead delay as latency, but this is inconvenient to be done every time the look-ahead changes as it usually "
    "causes the playback to stop. So after you tweak the latency to a correct value, just click this button to make "
    "the track in time with other minimizing phasing artifacts caused by the look-ahead delay mixing with undelayed "
    "audio signal in your host.<p>Another example, if some malfunctioning plugin generates extremely high values for "
    "the input of this plugin, a potential filter in it may start generating very high values as well and as a result "
    "the playback will stop. You can just click this button to reset the plugin and the playback will start again.";

ZyString GetShortName(ZyChannelMode mode) { return zyChannelModes.at(static_cast<std::size_t>(mode)).shortName; }
} // namespace

ZyEditorHeader::ZyEditorHeader(ZyControl& editor, ZyAudioPlugin& plugin, ZyPresetManager& presets)
    : m_editor(editor), m_plugin(plugin), m_presetBar(editor, presets)
{
    editor.SetCaption(plugin.GetName(), ZyCaptionType::Large);
    editor.SetCaptionContent(ZyContentData::CreateFromSTML(ZyFormatMarkup("<p singleline=1>{0} <normal>({1})",
                                                                          plugin.GetName(), plugin.GetVersion()))
                                 .SetBorders({0, 0}));
    editor.SetCaptionButtons(ZyControl::HelpButton);
    editor.SetHelp(ZyLoadDocumentation(plugin.GetName()));

    m_presetBar.AddToCaption().SetHelp(ZyLoadDocumentation("FPresets", plugin.GetName()));
    AddBypass();
    AddButton("Panic", "!", ZyTranslate(panicHelp)).OnItem.Connect(editor, [&plugin] { plugin.ResetProcessing(); });
    m_channelMode = &AddMenuButton("ChannelMode", GetShortName(plugin.GetChannelMode()), "FChannelMode");
    m_channelMode->OnItem.Connect(editor, [this] { ShowChannelModeMenu(); });
    m_settings = &AddMenuButton("settings", ZyTranslate("Settings"), "FPluginSettings");
    m_settings->SetSeparated(true);
}

void ZyEditorHeader::AddBypass()
{
    const ZyValueRef<bool> state([&plugin = m_plugin] { return plugin.IsBypassed(); },
                                 [&plugin = m_plugin](bool isOn) { plugin.SwitchBypass(isOn); });
    m_bypass = &m_editor.AddContent(std::make_unique<ZyCaptionButton>("Bypass", ZyTranslate("Bypass"), true, state));
    m_bypass->SetHelp(ZyTranslate("<name>Bypass button</name> lets the audio pass this instance by, so that the "
                                  "plugin neither changes nor hears it."));
    m_bypass->SetStoresState(false);
    m_bypass->OnItem.Connect(m_editor, [this] { Update(); });
}

ZyCaptionButton& ZyEditorHeader::AddButton(const char* name, const ZyString& text, ZyString help)
{
    ZyCaptionButton& button = m_editor.AddContent(std::make_unique<ZyCaptionButton>(name, text));
    button.SetHelp(std::move(help));
    return button;
}

/// It is on while its menu is open.
ZyCaptionButton& ZyEditorHeader::AddMenuButton(const char* name, const ZyString& text, const char* document)
{
    ZyCaptionButton& button = m_editor.AddContent(std::make_unique<ZyCaptionButton>(name, text, true));
    button.SetHelp(ZyLoadDocumentation(document, m_plugin.GetName()));
    button.SetStoresState(false);
    return button;
}

void ZyEditorHeader::Update()
{
    if (const bool isBypassed = m_plugin.IsBypassed(); std::exchange(m_showsBypass, isBypassed) != isBypassed)
        m_bypass->Refresh();
    if (const ZyString mode = GetShortName(m_plugin.GetChannelMode()); mode != m_channelMode->GetContent().GetText())
        m_channelMode->SetContent(mode);
}

void ZyEditorHeader::ShowChannelModeMenu()
{
    m_menu = std::make_unique<ZyMenu>("ChannelModeMenu");
    for (const ZyChannelModeTexts& row : zyChannelModes)
    {
        const ZyString markup =
            ZyFormatMarkup(ZyMakeTitledMarkup("{0}", "{1}"), row.title, ZyTranslate(row.description));
        ZyMenuItem& item = m_menu->AddItem(ZyContentData::CreateFromSTML(markup), static_cast<int>(row.mode));
        item.isEnabled = row.mode != ZyChannelMode::Surround || m_plugin.HasSurroundChannels();
        item.OnNotify.Connect(m_editor, [this, mode = row.mode] {
            m_plugin.SetChannelMode(mode);
            Update();
        });
    }
    m_menu->OpenBelow(*m_channelMode, &m_editor);
    m_menu->GetList().SetCurrentIndex(static_cast<int>(m_plugin.GetChannelMode()));
}
