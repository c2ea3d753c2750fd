#include "plugin/editor/ZyControllerEditor.h"

#include "core/text/ZyTranslate.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButtonRow.h"
#include "plugin/editor/ZyControllerPanels.h"

using namespace std::chrono_literals;

template <typename Section>
Section& ZyControllerEditor::AddSection()
{
    auto& section = AddChild<Section>(m_plugin);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(section);
    section.OnLearningChanges.Connect(*this, &ZyControllerEditor::FinishLearning);
    return section;
}

namespace
{
/// Users of an effect without parameters would search in vain for something to assign.
ZyString ComposeHelp(const ZyAudioEffectPlugin& effect)
{
    const ZyString help =
        ZyTranslate("<name>MIDI settings</name> window lets you configure, how the plugin reacts to various MIDI "
                    "messages. You can use MIDI controllers, MIDI notes and you can also configure a controller to "
                    "switch between presets, which is especially useful for realtime performances.");
    return effect.HasAutomation()
               ? help
               : help + ZyTranslate("<p>This plugin has no parameters of its own that a controller could move. There "
                                    "are only the settings of the controllers themselves, and the preset triggers.");
}
} // namespace

ZyControllerEditor::ZyControllerEditor(ZyAudioEffectPluginToAudioPluginAdapter& plugin)
    : ZyWindow("MIDISettings"),
      m_plugin(plugin),
      m_controllers(AddSection<ZyControllersPanel>()),
      m_notes(AddSection<ZyNotesPanel>()),
      m_trigger(AddSection<ZyPresetTriggerPanel>()),
      m_presetBar(*this, plugin.GetControllerPresets())
{
    SetCaption(ZyTranslate("MIDI settings"), ZyCaptionType::Large);
    SetHelp(ComposeHelp(plugin.GetEffect()));
    m_presetBar.AddToCaption();
    SetMinimalClientSize({600, 0});
    SetStoresChildrenState(false);
    ZyButtonRow::AddOkCancelBar(*this, false);
    Refresh();
}

std::array<ZyMIDISection*, 3> ZyControllerEditor::ListSections() const
{
    return {&m_controllers, &m_notes, &m_trigger};
}

void ZyControllerEditor::ChooseController(int index, bool learns)
{
    FinishLearning();
    m_controllers.Choose(index, learns);
    Learn();
}

void ZyControllerEditor::ShowModeless(ZyControl* owner)
{
    ZyWindow::ShowModeless(owner);
    StartTimer(50ms);
}

void ZyControllerEditor::OnHidden()
{
    StopTimer();
    for (ZyMIDISection* const section : ListSections())
        section->StopLearning();
    Learn();
}

void ZyControllerEditor::Refresh()
{
    Learn();
    for (ZyMIDISection* const section : ListSections())
        section->Refresh();
}

void ZyControllerEditor::FinishLearning()
{
    Learn();
    for (ZyMIDISection* const section : ListSections())
        section->FinishLearning();
}

/// What nobody is learning at this moment is dropped.
void ZyControllerEditor::Learn()
{
    if (const auto moved = m_plugin.TakeMovedController(); moved.channel != 0)
    {
        m_controllers.Learn(moved);
        m_trigger.Learn(moved);
    }
    if (const auto played = m_plugin.TakePlayedNote(); played.channel != 0)
        m_notes.Learn(played);
    m_plugin.isLearning = std::ranges::any_of(ListSections(), &ZyMIDISection::IsLearning);
}
