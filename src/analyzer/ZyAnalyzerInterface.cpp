/*
 * Answers numbered requests from a host by passing them on to one analyzer effect, its processor
 * and its editor view. Call finds or makes the instance, and Answer unpacks the arguments and
 * picks the action. The host and the effect share the parameters through an array of records: the
 * host writes a value there and then reports its index, while DescribeParameters copies the
 * effect's state back. Tell carries notices the other way, once SetHost has supplied a function.
 * Audio flows only after InitProcessing has been accepted.
 */
#include "analyzer/ZyAnalyzerInterface.h"

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"

#include <algorithm>

namespace
{
constexpr int mostChannels = 128;

// Callers in other modules pass these numbers, so an existing one must keep its value.
enum class Request : std::int64_t
{
    SetHost = 0,
    Destroy = 1,
    GetDescriptor = 2,
    Start = 3,
    ParameterChanged = 4,
    CreateEditor = 5,
    DestroyEditor = 6,
    GetInstance = 7,
    StoreSettings = 11,
    LoadSettings = 12,
    Reserved = 13,
    Randomize = 15,
    InitProcessing = 100,
    Process = 101,
    IsReady = 102,
    GetLatency = 103,
    Perform = 104,
    GetTailSize = 105,
    ProcessUpdate = 106,
    InitProcessingGUI = 107,
};

// What the host is told.
constexpr std::int64_t parametersChanged = 2;
constexpr std::int64_t parameterChanged = 3; ///< With its index.

template <typename T>
T* GetPointer(const ZyPluginArguments& arguments, std::size_t index)
{
    // The entry holds an address as a number; 0 becomes null, which the requests check before they
    // use it. An index beyond the four entries throws.
    return reinterpret_cast<T*>(arguments.entries.at(index).value);
}

int GetInteger(const ZyPluginArguments& arguments, std::size_t index)
{
    return static_cast<int>(arguments.entries.at(index).value);
}

// Borrows the characters, so the string has to outlive the record that shows it.
ZyPluginText Show(const ZyString& text) { return {text.GetData(), static_cast<std::int64_t>(text.GetLength())}; }
} // namespace

std::int64_t ZyAnalyzerInterface::Call(ZyAnalyzerInterface* instance, std::int64_t request,
                                       const ZyPluginArguments* arguments, ViewFactory createView)
{
    // The caller needs the address of the new instance for its later requests; SetHost and
    // GetInstance return it.
    if (!instance)
        instance = new ZyAnalyzerInterface;
    // Handled here and not in Answer, so that no method is still running on the object when it is
    // deleted.
    if (static_cast<Request>(request) == Request::Destroy)
    {
        delete instance;
        return 0;
    }
    // Missing arguments become four empty entries, which read as null or 0.
    return instance->Answer(request, arguments ? *arguments : ZyPluginArguments(), createView);
}

ZyAnalyzerInterface::ZyAnalyzerInterface() : m_effect(std::make_unique<ZyQuorlithAudioEffectPlugin>())
{
    m_descriptor.flags |= ZyPluginDescriptor::PanelDoesNotScroll | ZyPluginDescriptor::WantsTransport;
    // The descriptor points into this object, so the object must stay where it is while a host
    // uses it.
    m_descriptor.parameters = m_parameters.data();
    m_descriptor.parameterCount = static_cast<std::int32_t>(m_parameters.size());
    // Fills the records before a host can ask for them. No host is known yet, so no notice goes
    // out.
    DescribeParameters();
}

// Defined here because the header only declares the effect's class. The members go in reverse
// order: the view and the processor before the effect that they came from.
ZyAnalyzerInterface::~ZyAnalyzerInterface() = default;

std::int64_t ZyAnalyzerInterface::Answer(std::int64_t request, const ZyPluginArguments& arguments,
                                         ViewFactory createView)
{
    switch (static_cast<Request>(request))
    {
    case Request::SetHost:
        m_host = GetPointer<void>(arguments, 0);
        m_callHost = reinterpret_cast<ZyPluginHostFunction>(arguments.entries[1].value);
        return reinterpret_cast<std::int64_t>(this);
    case Request::GetInstance:
        return reinterpret_cast<std::int64_t>(this);
    case Request::GetDescriptor:
        return reinterpret_cast<std::int64_t>(&m_descriptor);
    case Request::ParameterChanged:
        TakeParameter(GetInteger(arguments, 0));
        return 0;
    case Request::StoreSettings:
        if (auto* const item = GetPointer<ZyXMLItem>(arguments, 0))
            m_effect->StoreSettings(*item);
        return 0;
    case Request::LoadSettings:
        if (const auto* const item = GetPointer<const ZyXMLItem>(arguments, 0))
        {
            m_effect->LoadSettings(*item);
            m_effect->JoinProject();
        }
        // Runs even without an item. The host reads values from the records, which would otherwise
        // keep those from before loading.
        DescribeParameters();
        return 0;
    case Request::Randomize:
        if (const auto* const amount = GetPointer<const double>(arguments, 0))
            m_effect->Randomize(*amount);
        DescribeParameters();
        return 0;
    case Request::InitProcessing:
        // The channel count is in the entry itself, but the sample rate is a double, so its entry
        // holds an address.
        if (const auto* const sampleRate = GetPointer<const double>(arguments, 1))
            InitProcessing(GetInteger(arguments, 0), *sampleRate);
        return 0;
    case Request::Process:
        // Entries 1 to 3 are the input channels, the output channels and the number of samples.
        // Without a processor or samples the outputs stay untouched.
        if (m_processor && GetInteger(arguments, 3) > 0)
            m_processor->Process({}, GetPointer<const float* const>(arguments, 1),
                                 GetPointer<float* const>(arguments, 2), GetInteger(arguments, 3));
        return 0;
    case Request::CreateEditor:
        // The old view goes first; otherwise it would still sit in its parent while the new one is
        // made. It also goes if no new one can be made.
        m_view = nullptr;
        if (auto* const parent = GetPointer<ZyControl>(arguments, 0); parent && createView)
            m_view = createView(*m_effect, *parent);
        return 0;
    case Request::DestroyEditor:
        m_view = nullptr;
        return 0;
    case Request::ProcessUpdate:
        // Must come before DescribeParameters, which would copy the new value into the record, so
        // that no difference would be left to report.
        FollowAveraging();
        if (m_view)
        {
            m_view->ProcessUpdate();
            DescribeParameters(); // Another tab uses other ones.
        }
        return 0;
    case Request::IsReady:
        return 1;
    case Request::Start:
    case Request::Reserved:
    case Request::GetLatency:
    case Request::Perform:
    case Request::GetTailSize:
    case Request::InitProcessingGUI:
        // Known requests with nothing to do get 0, so a caller can tell them from unknown ones,
        // which get -1.
        return 0;
    default:
        return -1;
    }
}

void ZyAnalyzerInterface::InitProcessing(int channelCount, double sampleRate)
{
    // The old processor goes even if the new format is refused. With 0 or 129 channels none is
    // left, and Process then does nothing.
    m_processor = nullptr;
    if (channelCount > 0 && channelCount <= mostChannels && sampleRate > 0)
        m_processor = m_effect->InitProcessing(channelCount, sampleRate);
}

void ZyAnalyzerInterface::TakeParameter(int index)
{
    if (index < 0 || index >= m_descriptor.parameterCount)
        return;
    const auto place = static_cast<std::size_t>(index);
    // The host has already written the value into the record; the request brings only the index,
    // which counts the same in both lists.
    m_effect->GetParameters()[place]->SetValue(m_parameters[place].value);
}

void ZyAnalyzerInterface::FollowAveraging()
{
    const auto& parameters = m_effect->GetParameters();
    // Compares the address of each parameter with that of averaging, and so finds its place, which
    // is also the index of its record.
    const auto index =
        std::ranges::find(parameters, &m_effect->averaging, &std::shared_ptr<ZyParameter>::get) - parameters.begin();
    ZyPluginParameterRecord& record = m_parameters[static_cast<std::size_t>(index)];
    const double value = m_effect->averaging.GetValue();
    if (record.value == value)
        return;
    // The record is complete before the notice, as the host may read it during the call. All three
    // values are set, so none keeps the old one.
    record.value = record.glidingValue = record.glideStart = value;
    Tell(parameterChanged, index);
}

void ZyAnalyzerInterface::DescribeParameters()
{
    bool haveFlagsChanged = false;
    for (std::size_t i = 0; i < m_parameters.size(); ++i)
    {
        const ZyParameter& parameter = *m_effect->GetParameters()[i];
        ZyPluginParameterRecord& record = m_parameters[i];
        record.name = Show(parameter.GetInfo().name);
        record.shortName = Show(parameter.GetInfo().shortName);
        record.help = Show(parameter.GetInfo().help);
        record.format = Show(parameter.GetInfo().format);
        record.minimum = parameter.GetMinimum();
        record.maximum = parameter.GetMaximum();
        record.defaultValue = parameter.GetDefault();
        record.value = record.glidingValue = record.glideStart = parameter.GetValue();
        const bool isUsed = m_effect->IsParameterUsed(parameter);
        constexpr std::uint8_t enabled = ZyPluginParameterRecord::Enabled;
        // Compares with the flag from last time, before the next line replaces it. A parameter no
        // longer used goes from 0x05 to 0x01, and Framed stays.
        haveFlagsChanged |= isUsed != ((record.editorFlags & enabled) != 0);
        record.editorFlags = isUsed ? record.editorFlags | enabled : record.editorFlags & ~enabled;
    }
    // One notice after the loop, however many flags have changed, so the host finds all records up
    // to date. Changed values alone cause none.
    if (haveFlagsChanged)
        Tell(parametersChanged, 0);
}

void ZyAnalyzerInterface::Tell(std::int64_t notice, std::int64_t value) const
{
    // Lives only during the call, so the host must not keep its address.
    ZyPluginArguments arguments{{ZyPluginArguments::Entry{ZyPluginArguments::Mode::Value, value}}};
    if (m_callHost)
        m_callHost(m_host, notice, &arguments);
}
