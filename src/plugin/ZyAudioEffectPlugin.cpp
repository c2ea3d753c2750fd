#include "plugin/ZyAudioEffectPlugin.h"

#include "core/ZyException.h"
#include "core/text/ZyCharacters.h"
#include "core/text/ZyFormatter.h"
#include "plugin/ZyOwnSettings.h"
#include "presets/ZyPresetManager.h"

#include <algorithm>

namespace
{
ZyString RemoveNumber(const ZyString& name)
{
    std::size_t length = name.GetLength();
    while (length > 0 && (ZyIsBlank(name[length - 1]) || ZyIsDigit(name[length - 1])))
        --length;
    return name.Mid(0, length);
}
} // namespace

/// The group is that of the parameter before it, and from then on its own.
void ZyAudioEffectPlugin::Connect(ZyParameter& parameter, ZyString& group)
{
    parameter.SetListener(this);
    const ZyParameterInfo& info = parameter.GetInfo();
    if (info.startsGroup)
        group = info.name;
    else if (info.endsGroup)
        group.Clear();
    parameter.SetGroup(group);
}

void ZyAudioEffectPlugin::AdoptParameter(std::shared_ptr<ZyParameter> parameter)
{
    Connect(*parameter, m_group);
    m_parameters.push_back(std::move(parameter));
}

void ZyAudioEffectPlugin::AdoptSpecialParameter(std::unique_ptr<ZyParameterSpecialBase> parameter)
{
    for (const auto& other : m_specialParameters)
        other->Meet(*parameter);
    for (const auto& adapter : parameter->GetAdapters())
        AddAutomationAdapter(*adapter);
    const auto getOrder = [](const auto& each) { return each->GetOrder(); };
    const auto place = std::ranges::upper_bound(m_specialParameters, parameter->GetOrder(), {}, getOrder);
    m_specialParameters.insert(place, std::move(parameter));
}

ZyAudioEffectPlugin::Parameters ZyAudioEffectPlugin::ListDynamicParameters() const
{
    const std::lock_guard guard(m_dynamicLock);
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
    const std::lock_guard guard(m_dynamicLock);
    m_dynamicWatcher = std::move(watcher);
    TellDynamicWatcher();
}

void ZyAudioEffectPlugin::SetDynamicParameters(Parameters parameters, Adapters adapters)
{
    const std::lock_guard guard(m_dynamicLock);
    ZyString group = m_group;
    for (const auto& parameter : parameters)
        Connect(*parameter, group);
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

namespace
{
/// A later version may add a parameter to the group of one that comes and goes, and call it alike.
ZyStoredParameters ListStored(const ZyAudioEffectPlugin::Parameters& parameters,
                              const ZyAudioEffectPlugin::Parameters& dynamic = {})
{
    ZyStoredParameters stored;
    for (const auto& parameter : parameters)
        stored.Add(parameter, parameter->GetInfo().name, parameter->GetGroupText(0));
    for (const auto& parameter : dynamic)
        stored.Add(parameter, parameter->GetInfo().name, ZyString::JoinWithDash("Dynamic", parameter->GetGroupText(0)));
    return stored;
}
} // namespace

void ZyAudioEffectPlugin::StoreSettings(ZyXMLItem& item) const
{
    ListStored(m_parameters, ListDynamicParameters()).Store(item);
    for (const auto& parameter : m_specialParameters)
        parameter->Store(item);
    ZyStoreOwnSettings(item, [this](ZyXMLItem& own) { Store(own); });
}

void ZyAudioEffectPlugin::LoadSettings(const ZyXMLItem& item)
{
    std::vector<std::function<void()>> replacements;
    for (const auto& parameter : m_specialParameters)
        replacements.push_back(parameter->PrepareLoad(item));
    const std::optional<ZyXMLItem> own = ZySeparateOwnSettings(item);
    const std::function<void()> loadOwn = PrepareLoad(own ? *own : item);
    for (const auto& replace : replacements)
        replace();
    const ZyStoredParameters::Keys keys = ListStored(m_parameters).Load(item);
    loadOwn();
    ListStored(m_parameters, ListDynamicParameters()).Load(item, keys);
}

ZyStoredParameters ZyAudioEffectPlugin::ListStoredGroup(int first) const
{
    ZyStoredParameters group;
    for (auto i = static_cast<std::size_t>(first); i < GetGroupEnd(first); ++i)
        group.Add(m_parameters[i], RemoveNumber(m_parameters[i]->GetInfo().name));
    return group;
}

void ZyAudioEffectPlugin::StoreParameterGroup(int first, ZyXMLItem& item) const
{
    ListStoredGroup(first).Store(item);
    item.GetOrAddSubItem(zyOwnSettingsName); // Else what the group of another version has more would take those values.
}

void ZyAudioEffectPlugin::LoadParameterGroup(int first, const ZyXMLItem& item) { ListStoredGroup(first).Load(item); }

void ZyAudioEffectPlugin::AddGroupPresets(const ZyParameter& firstParameter, ZyString type)
{
    const auto found = std::ranges::find(m_parameters, &firstParameter, [](const auto& each) { return each.get(); });
    if (found == m_parameters.end() || !firstParameter.GetInfo().startsGroup)
        throw ZyException(ZyFormat("\"{0}\" begins no group that could have presets.", firstParameter.GetInfo().name));
    const auto first = static_cast<int>(found - m_parameters.begin());
    const auto store = [this, first](ZyXMLItem& preset) { StoreParameterGroup(first, preset); };
    const auto load = [this, first](const ZyXMLItem& preset) {
        loadGroupPreset([&] { LoadParameterGroup(first, preset); });
    };
    const auto storeOwn = [this, first](ZyXMLItem& preset) { ListStoredGroup(first).Store(preset); };
    m_groupPresets.emplace_back(&firstParameter,
                                std::make_shared<ZyPresetManager>(ZyPresetKind{
                                    .type = std::move(type), .store = store, .load = load, .storeOwn = storeOwn}));
}

ZyPresetManager* ZyAudioEffectPlugin::GetGroupPresets(const ZyParameter& first) const
{
    const auto found = std::ranges::find(m_groupPresets, &first, [](const auto& each) { return each.first; });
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
        ++end;
    return end;
}
