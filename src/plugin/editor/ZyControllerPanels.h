#pragma once

#include "gui/controls/ZyPanel.h"
#include "io/values/ZyValueNumber.h"
#include "plugin/ZyAudioEffectPluginToAudioPluginAdapter.h"

#include <bitset>

class ZyButton;
class ZyCaptionButton;
class ZyListBox;

/// One section of the MIDI settings, which "Enable" switches as a whole. Its controls are bound to the instance, so
/// each edit takes effect at once.
class ZyMIDISection : public ZyPanel
{
public:
    using Plugin = ZyAudioEffectPluginToAudioPluginAdapter;

    /// Gives what the user has moved or played to all that is learning.
    virtual void Learn(Plugin::MIDISource source) = 0;
    virtual void StopLearning() = 0;
    virtual bool IsLearning() const = 0;
    /// Switches off what has learned. Otherwise the next source, which is meant for another one, would replace its own.
    virtual void FinishLearning() = 0;
    void Refresh() override; ///< Shows what has changed elsewhere.

    /// Fired before and after a switch "Learn" changes, and when the user turns to another controller: what came until
    /// then belongs to those that were learning before.
    ZyEvent<ZyEventParams> OnLearningChanges;

protected:
    ZyMIDISection(const char* name, const ZyString& caption, const ZyString& help, Plugin& plugin,
                  std::atomic<bool>& isEnabled);

    ZyCaptionButton& AddLearnButton(ZyControl& panel, ZyValueRef<bool> isLearning);
    void AddChannel(ZyControl& panel, ZyValueRef<int> channel);
    void AddControllerNumber(ZyControl& panel, ZyValueRef<int> number);
    template <typename Control>
    Control& AddValue(ZyControl& panel, const char* name, const char* label, std::unique_ptr<ZyValue> value,
                      const char* help);

    Plugin& m_plugin;

private:
    std::atomic<bool>& m_isEnabled;
    ZyCaptionButton& m_enable;
    std::optional<bool> m_showsEnabled;
    std::vector<ZyControl*> m_values;
};

/// The 32 controllers of one kind in a list, and beside it the settings of the current one.
template <typename Controller>
class ZyControllerSection : public ZyMIDISection
{
public:
    void Learn(Plugin::MIDISource source) override;
    void StopLearning() override { m_learning.reset(); }
    bool IsLearning() const override { return m_learning.any(); }
    void FinishLearning() override;
    void Choose(int index, bool learns);
    void Refresh() override;

protected:
    ZyControllerSection(const char* name, const char* listName, const ZyString& help, Plugin& plugin,
                        std::atomic<bool>& isEnabled);

    Controller& GetController(int index) const;
    Controller& GetCurrent() const;
    /// A member of whichever controller is current.
    template <typename T>
    ZyValueRef<int> Bind(std::atomic<T> Controller::*member) const;
    template <typename T, typename Parameter>
    ZyValueRef<T> BindParameter(Parameter Controller::*member) const;
    /// A slider from 0 to 1.
    void AddSlider(const char* name, const char* label, ZyParameterFloat Controller::*member, ZyNumberText text,
                   const char* help);
    ZyNumberText GetTargetText() const; ///< A position as the controlled parameter shows it.

    ZyControl *m_midiPanel = nullptr, *m_valuesPanel = nullptr;

private:
    void AddList(const char* name);
    void AddParameterButton();
    ZyControl& AddPanel(const char* name);
    void RefreshList();
    void SelectParameter();

    ZyListBox* m_list = nullptr;
    ZyButton* m_parameter = nullptr;
    ZyCaptionButton* m_learn = nullptr;
    std::bitset<ZyMIDIControllers::count> m_learning, m_learned, m_shownEnabled;
};

class ZyControllersPanel final : public ZyControllerSection<ZyController>
{
public:
    explicit ZyControllersPanel(Plugin& plugin);
    void Refresh() override;

private:
    ZyControl* m_invert = nullptr;
    bool m_showsInverted = false;
};

class ZyNotesPanel final : public ZyControllerSection<ZyNoteController>
{
public:
    explicit ZyNotesPanel(Plugin& plugin);
};

class ZyPresetTriggerPanel final : public ZyMIDISection
{
public:
    explicit ZyPresetTriggerPanel(Plugin& plugin);

    void Learn(Plugin::MIDISource source) override;
    void StopLearning() override { m_isLearning = false; }
    bool IsLearning() const override { return m_isLearning; }
    void FinishLearning() override;

private:
    bool m_isLearning = false, m_hasLearned = false;
    ZyCaptionButton& m_learn;
};
