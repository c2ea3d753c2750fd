#pragma once

#include "io/values/ZyValueRef.h"
#include "parameters/ZyParameterSource.h"
#include "parameters/ZyParameterSpecialBase.h"
#include "parameters/ZyStoredParameters.h"
#include "plugin/ZyAudioEffectProcessor.h"
#include "plugin/ZyEffectChannels.h"

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

class ZyMIDIProcessor;

/// An effect without its host: parameters and settings, and a processor for the audio thread.
///
/// The plug-in object owns it and calls it on one thread at a time, never on the audio thread.
class ZyAudioEffectPlugin : public ZyObject, public ZyParameterSource, private ZyParameterListener
{
public:
    using Adapters = std::vector<std::shared_ptr<ZyAutomationAdapter>>;

    const Parameters& GetParameters() const { return m_parameters; }
    Parameters ListParameters() const override; ///< Those, and behind them the dynamic ones. Any thread.
    /// Those of the special parameters and the effect's own, in the order in which they were added.
    const std::vector<ZyAutomationAdapter*>& GetSpecialAdapters() const { return m_specialAdapters; }
    /// Whether there is anything of the effect's own that hosts and MIDI controllers can move.
    bool HasAutomation() const;
    /// For the plug-in object, before the effect is in use: the function gets each list of what is dynamic and may be
    /// automated, the present one at once.
    void WatchDynamicParameters(std::function<void(Adapters)> watcher);

    /// Makes what processes the audio from now on. The one before may still be at work, and takes part of a block more.
    /// It stays, also when settings are loaded, until its channels or the sample rate change or the effect asks for
    /// another with RequestProcessor.
    virtual std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels,
                                                                   double sampleRate) = 0;

    virtual int GetTailSize() const { return 0; }        ///< In samples; negative when it never ends.
    virtual int GetInputGroupCount() const { return 1; } ///< The main input and up to 15 side-chains.
    virtual bool WantsTransport() const { return false; }
    virtual ZyMIDIProcessor* GetMIDIListener() { return nullptr; }

    /// Every parameter as an attribute, and whatever else the effect keeps.
    void StoreSettings(ZyXMLItem& item) const;
    /// What the item lacks gets its default. A damaged one throws before anything has changed.
    void LoadSettings(const ZyXMLItem& item);

    /// Makes settings that were never in use here fit this instance and its present ones: the user's default settings,
    /// and those of a new slot.
    virtual void AdaptDefaults(ZyXMLItem&, const ZyXMLItem& /*present*/) const {}
    /// The settings that were just loaded are those that the host has kept for this instance.
    virtual void JoinProject() {}

    /// The parameters from `first` to the end of its group. Numbers at the ends of their names do not count, so that
    /// one band's settings can be loaded into another.
    void StoreParameterGroup(int first, ZyXMLItem& item) const;
    void LoadParameterGroup(int first, const ZyXMLItem& item);
    ZyPresetManager* GetGroupPresets(const ZyParameter& first) const override;
    /// Moves the parameters that allow it by at most the amount. With 1 they get new values, and the special ones mix.
    void Randomize(double amount);
    // Each special parameter, by its chance, and each group takes a mix of its own presets.
    void RandomizeSpecialParameters();
    void RandomizeParameterObjects();

    /// A setting that is no parameter, for a control: the host learns of the user's edits.
    template <typename T, typename Setting>
    ZyValueRef<T> BindSetting(std::atomic<Setting>& setting)
    {
        return {[&setting] { return static_cast<T>(setting.load()); },
                [this, &setting](T value) {
                    setting = static_cast<Setting>(value);
                    ReportEdit();
                }};
    }
    /// The user has changed what the effect stores besides its parameters.
    void ReportEdit() const
    {
        if (onEdit)
            onEdit();
    }
    std::function<void()> onEdit; ///< For the plug-in object, which tells the host.
    /// For the plug-in object, which tells the host what the given function changes.
    std::function<void(const std::function<void()>& load)> loadGroupPreset = [](const auto& load) { load(); };
    std::function<void()> onProcessorRequest; ///< For the plug-in object. Any thread.

protected:
    // In the constructor, in the order in which they are numbered.
    template <typename Parameter, typename... Arguments>
    Parameter& AddParameter(Arguments&&... arguments)
    {
        const auto parameter = std::make_shared<Parameter>(std::forward<Arguments>(arguments)...);
        AdoptParameter(parameter);
        return *parameter;
    }
    /// A generator, an envelope or an ADSR. For the host, they follow the others.
    template <typename Parameter, typename... Arguments>
    Parameter& AddSpecialParameter(Arguments&&... arguments)
    {
        auto parameter = std::make_unique<Parameter>(std::forward<Arguments>(arguments)...);
        Parameter& added = *parameter;
        AdoptSpecialParameter(std::move(parameter));
        return added;
    }
    /// Host parameters of the effect's own making, among the special ones. The effect keeps and stores the adapter.
    void AddAutomationAdapter(ZyAutomationAdapter& adapter) { m_specialAdapters.push_back(&adapter); }
    /// One that several effects have in common; it is not for the host.
    ZyParameter& AddSharedParameter(std::shared_ptr<ZyParameter> parameter)
    {
        return *m_parameters.emplace_back(std::move(parameter));
    }

    /// Gives presets to the group that begins with that parameter. Groups of one type share them. Throws when it begins
    /// none.
    void AddGroupPresets(const ZyParameter& first, ZyString type);

    /// Replaces the parameters that come and go while the effect lives. Panels show them, MIDI controllers can move
    /// them and settings keep their values, which are loaded after Load; hosts don't see them, and they don't glide.
    /// The adapters, such as those of a special parameter, are there for MIDI controllers only: the effect stores them.
    /// Any thread but the audio thread.
    void SetDynamicParameters(Parameters parameters, Adapters adapters = {});

    /// Also of a dynamic one. On the thread that sets the new value: for parameters that the host may automate this can
    /// be the audio thread.
    void ParameterChanged(const ZyParameter&) override {}

    /// Any thread, the audio thread included: InitProcessing is to run soon, since something has changed that a
    /// processor keeps for its life, such as its latency. The host learns of a new latency.
    void RequestProcessor() const
    {
        if (onProcessorRequest)
            onProcessorRequest();
    }

    virtual void Store(ZyXMLItem&) const {}
    /// Reads the item, and throws when it is damaged. Nothing changes before the function that it returns is called,
    /// which never throws. The item lives until then.
    virtual std::function<void()> PrepareLoad(const ZyXMLItem&)
    {
        return [] {};
    }

private:
    void Connect(ZyParameter& parameter, ZyString& group);
    void AdoptParameter(std::shared_ptr<ZyParameter> parameter);
    void AdoptSpecialParameter(std::unique_ptr<ZyParameterSpecialBase> parameter);
    ZyStoredParameters ListStoredGroup(int first) const;
    std::size_t GetGroupEnd(int first) const;
    Parameters ListDynamicParameters() const;
    void TellDynamicWatcher() const;

    Parameters m_parameters;
    ZyString m_group; ///< That of the parameter that was added last.
    std::vector<std::unique_ptr<ZyParameterSpecialBase>> m_specialParameters; ///< By GetOrder, as they are stored.
    std::vector<ZyAutomationAdapter*> m_specialAdapters;
    std::vector<std::pair<const ZyParameter*, std::shared_ptr<ZyPresetManager>>> m_groupPresets; ///< By the first.
    mutable std::mutex m_dynamicLock;
    Parameters m_dynamicParameters;
    Adapters m_dynamicAdapters;
    std::function<void(Adapters)> m_dynamicWatcher;
};
