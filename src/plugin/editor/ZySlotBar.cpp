#include "plugin/editor/ZySlotBar.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyClipboard.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZySelector.h"
#include "io/ZyCurrentPreset.h"
#include "io/desktop/ZyLoadDocumentation.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "presets/ZyPresetElements.h"

#include <algorithm>

namespace
{
constexpr const char* clipboardFormat = "ZyAudioPluginSettings";

constexpr const char* previousHelp =
    "<name>A/B button</name> switches between this and previous preset. You can do the same thing by clicking on "
    "particular preset, but this makes it easier letting you close your eyes and listen, hence avoiding prejudice.";
constexpr const char* copyHelp = "<name><img icon=clipboardcopy> button</name> copies current settings to clipboard. "
                                 "Other presets and upsampling settings are not copied.";
constexpr const char* pasteHelp =
    "<name><img icon=clipboardpaste> button</name> pastes settings from clipboard into current preset.<p>That replaces "
    "all that <reference>Presets A to H</reference> switch between.";

/// Loading gives defaults for all that is missing, so what another plug-in has copied would wipe the settings, even if
/// both have a parameter "Gain". Earlier versions don't tell whose settings they are.
bool IsOfPlugin(const ZyXMLItem& pasted, const ZyString& plugin, ZyXMLItem own)
{
    ZyCurrentPreset::RemoveFromXml(own); // Signal generators have it, too.
    return pasted.GetAttribute(zySettingsOwner, plugin) == plugin &&
           std::ranges::any_of(own.GetAttributes(),
                               [&pasted](const ZyAttribute& each) { return pasted.HasAttribute(each.name); });
}
} // namespace

ZySlotBar::ZySlotBar(ZyTarvelonAudioEffectPlugin& plugin)
    : ZyContainer("container"),
      m_plugin(plugin),
      m_row(AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top)),
      m_selector(AddChild<ZySelector>("presets"))
{
    AddSelector();
    AddButton("AH", ZyContentData("A/B").SetBorders({8, 0}), ZyTranslate(previousHelp), &ZySlotBar::ChoosePreviousSlot);
    AddButton("copy", ZyStdIcon::ClipboardCopy, ZyTranslate(copyHelp), &ZySlotBar::CopySettingsToClipboard);
    AddButton("paste", ZyStdIcon::ClipboardPaste, ZyTranslate(pasteHelp), &ZySlotBar::PasteSettingsFromClipboard);
}

void ZySlotBar::AddSelector()
{
    m_selector.SetFont(ZyStdFont::Bold);
    m_selector.SetShaded(true);
    m_selector.SetHelp(ZyLoadDocumentation("FAHPresets", m_plugin.GetName()));
    for (int slot = 0; slot < ZyTarvelonAudioEffectPlugin::slotCount; ++slot)
        m_selector.AddItem(ZyContentData(std::string(1, static_cast<char>('A' + slot)).c_str(),
                                         ZyContentData::singleLine | ZyTextCenter));
    m_selector.BindSelection(
        {[this] { return m_plugin.GetSlot(); }, [this](int slot) { m_plugin.SetSlot(m_shownSlot = slot); }});
    m_row.AddControl(m_selector);
}

void ZySlotBar::AddButton(const char* name, ZyContentData content, const ZyString& help, void (ZySlotBar::*action)())
{
    auto& button = AddChild<ZyButton>(name, std::move(content));
    button.SetHelp(help);
    button.SetFocusedByClick(false); // An Enter too many after a message would paste over what has changed since.
    button.GetPlacement().ratio.x = 0;
    button.OnClick.Connect(*this, [this, action] {
        try
        {
            (this->*action)();
        }
        catch (const ZyException& failure)
        {
            ShowError(failure.GetMessage());
        }
    });
    m_row.AddControl(button);
}

void ZySlotBar::Refresh()
{
    if (const int slot = m_plugin.GetSlot(); std::exchange(m_shownSlot, slot) != slot)
        m_selector.Invalidate();
}

void ZySlotBar::ChoosePreviousSlot()
{
    m_plugin.SetPreviousSlot();
    Refresh();
}

void ZySlotBar::CopySettingsToClipboard()
{
    ZyXMLItem settings(clipboardFormat);
    m_plugin.CopySettingsTo(settings);
    settings.SetAttribute(zySettingsOwner, m_plugin.GetName());
    ZyClipboard::SetItem(clipboardFormat, settings);
}

void ZySlotBar::PasteSettingsFromClipboard()
try
{
    const ZyXMLItem pasted = ZyClipboard::GetItem(clipboardFormat);
    ZyXMLItem own;
    m_plugin.CopySettingsTo(own);
    if (!IsOfPlugin(pasted, m_plugin.GetName(), std::move(own)))
        throw ZyException(ZyTranslate("The clipboard holds no settings of this plugin."));
    m_plugin.ApplySettings(pasted);
}
catch (const ZyException& failure)
{
    throw ZyException(ZyTranslate("Could not paste the settings. ") + failure.GetMessage());
}
