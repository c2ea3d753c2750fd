#include "plugin/ZyAudioEffectPlugin.h"

#include "core/text/ZyCharacters.h"
#include "io/ZyXMLItem.h"
#include "presets/ZyPresetManager.h"

#include <algorithm>

namespace
{
ZyString GetKey(const ZyParameter& parameter) { return "parameter" + parameter.GetInfo().name; }

ZyString GetGroupKey(const ZyParameter& parameter)
{
    ZyString key = GetKey(parameter);
    std::size_t length = key.GetLength();
    while (length > 0 && (ZyIsBlank(key[length - 1]) || ZyIsDigit(key[length - 1])))
        length--;
    return key.Mid(0, length);
}
} // namespace

ZyAudioEffectPlugin::Parameters ZyAudioEffectPlugin::ListDynamicParameters() const
{
    const std::scoped_lock guard(m_dynamicLock);
    return m_dynamicParameters;
}

ZyAudioEffectPlugin::Parameters ZyAudioEffectPlugin::ListParameters() const
{
    Parameters all = m_parameters;
    std::ranges::copy(ListDynamicParameters(), std::back_inserter(all));
    return all;
}

bool ZyAudioEffectPlugin::HasAutomation() const
{
    return !m_specialAdapters.empty() ||
           std::ranges::any_of(ListParameters(), [](const auto& each) { return each->GetInfo().isExposed; });
}

void ZyAudioEffectPlugin::WatchDynamicParameters(std::function<void(Adapters)> watcher)
{
    const std::scoped_lock guard(m_dynamicLock);
    m_dynamicWatcher = std::move(watcher);
    TellDynamicWatcher();
}

void ZyAudioEffectPlugin::SetDynamicParameters(Parameters parameters, Adapters adapters)
{
    const std::scoped_lock guard(m_dynamicLock);
    for (const auto& parameter : parameters)
        parameter->SetListener(this);
    m_dynamicParameters = std::move(parameters);
    m_dynamicAdapters = std::move(adapters);
    if (m_dynamicWatcher)
        TellDynamicWatcher();
}

/// Under the lock, so that it gets the lists in order.
void ZyAudioEffectPlugin::TellDynamicWatcher() const
{
    Adapters exposed;
    std::ranges::copy_if(m_dynamicParameters, std::back_inserter(exposed),
                         [](const auto& each) { return each->GetInfo().isExposed; });
    std::ranges::copy(m_dynamicAdapters, std::back_inserter(exposed));
    m_dynamicWatcher(std::move(exposed));
}

void ZyAudioEffectPlugin::StoreSettings(ZyXMLItem& item) const
{
    for (const auto& parameter : ListParameters())
        parameter->Store(item, GetKey(*parameter));
    for (const auto& parameter : m_specialParameters)
        parameter->Store(item);
    Store(item);
}

void ZyAudioEffectPlugin::LoadSettings(const ZyXMLItem& item)
{
    std::vector<std::function<void()>> replacements;
    for (const auto& parameter : m_specialParameters)
        replacements.push_back(parameter->PrepareLoad(item));
    const std::function<void()> loadOwn = PrepareLoad(item);
    for (const auto& replace : replacements)
        replace();
    for (const auto& parameter : m_parameters)
        parameter->Load(item, GetKey(*parameter));
    loadOwn();
    for (const auto& parameter : ListDynamicParameters())
        parameter->Load(item, GetKey(*parameter));
}

void ZyAudioEffectPlugin::StoreParameterGroup(int first, ZyXMLItem& item) const
{
    for (auto i = static_cast<std::size_t>(first); i < GetGroupEnd(first); i++)
        m_parameters[i]->Store(item, GetGroupKey(*m_parameters[i]));
}

void ZyAudioEffectPlugin::LoadParameterGroup(int first, const ZyXMLItem& item)
{
    for (auto i = static_cast<std::size_t>(first); i < GetGroupEnd(first); i++)
        m_parameters[i]->Load(item, GetGroupKey(*m_parameters[i]));
}

void ZyAudioEffectPlugin::AddGroupPresets(int first, ZyString type)
{
    const auto store = [this, first](ZyXMLItem& preset) { StoreParameterGroup(first, preset); };
    const auto load = [this, first](const ZyXMLItem& preset) {
        LoadParameterGroup(first, preset);
        if (onGroupPresetLoaded)
            onGroupPresetLoaded();
    };
    m_groupPresets[first] = std::make_shared<ZyPresetManager>(ZyPresetKind{std::move(type), store, load});
}

ZyPresetManager* ZyAudioEffectPlugin::GetGroupPresets(int first) const
{
    const auto found = m_groupPresets.find(first);
    return found == m_groupPresets.end() ? nullptr : found->second.get();
}

void ZyAudioEffectPlugin::Randomize(double amount)
{
    for (const auto& parameter : m_parameters)
        if (parameter->IsRandomizable())
            parameter->Randomize(amount);
    if (amount >= 1)
        RandomizeSpecialParameters();
}

void ZyAudioEffectPlugin::RandomizeSpecialParameters()
{
    for (const auto& parameter : m_specialParameters)
        parameter->MixPresetsByChance();
}

void ZyAudioEffectPlugin::RandomizeParameterObjects()
{
    for (const auto& [first, presets] : m_groupPresets)
        presets->RandomizeWithPresets();
}

std::size_t ZyAudioEffectPlugin::GetGroupEnd(int first) const
{
    std::size_t end = std::min(static_cast<std::size_t>(first) + 1, m_parameters.size());
    while (end < m_parameters.size() && !m_parameters[end]->GetInfo().startsGroup)
        end++;
    return end;
}

void ZyAudioEffectPlugin::OnParameterSet(const ZyParameter& parameter)
{
    const auto found = std::ranges::find(m_parameters, &parameter, [](const auto& each) { return each.get(); });
    ParameterChanged(found == m_parameters.end() ? -1 : static_cast<int>(found - m_parameters.begin()));
}
