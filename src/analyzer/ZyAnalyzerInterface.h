#pragma once

#include "core/ZyLibrary.h"
#include "plugin/ZyAudioEffectProcessor.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>

class ZyControl;
class ZyQuorlithAudioEffectPlugin;

// The analyzer as other modules of this framework drive it: one function that takes numbered requests. The records
// cross from one module to another, so their layout is fixed.

/// What goes along with a request. The caller owns it.
struct ZyPluginArguments
{
    enum class Mode : std::int32_t
    {
        Empty,
        Value,
        OwnedObject, ///< The caller deletes it when the request has returned.
    };
    struct Entry
    {
        Mode mode = Mode::Empty;
        std::int64_t value = 0; ///< A number, or the address of what it says.
    };
    std::array<Entry, 4> entries;
};
static_assert(sizeof(ZyPluginArguments) == 64);

/// The function through which the analyzer asks its host for something, in the same way.
using ZyPluginHostFunction = std::int64_t (*)(void* host, std::int64_t request, ZyPluginArguments* arguments);

struct ZyPluginText
{
    const char16_t* characters = u"";
    std::int64_t length = 0;
};

/// One parameter. The host may change its value and then reports the change with a request.
struct ZyPluginParameterRecord
{
    enum Flag : std::uint8_t
    {
        Structural = 0x20, ///< A change has the effect compute again what depends on its parameters.
        Randomizable = 0x40,
    };
    enum EditorFlag : std::uint8_t
    {
        Framed = 0x01,
        Enabled = 0x04, ///< The parameter means something to what the editor shows now.
    };
    enum PanelFlag : std::uint8_t
    {
        InMainPanel = 0x04,
    };
    static constexpr std::int32_t realNumberType = 1;

    std::uint8_t flags = Structural | Randomizable;
    std::uint8_t editorFlags = Framed | Enabled;
    std::uint8_t panelFlags = InMainPanel;
    std::int32_t type = realNumberType;
    ZyPluginText name;
    ZyPluginText shortName;
    ZyPluginText help;
    std::array<ZyPluginText, 2> qualifiers;
    std::array<std::int64_t, 5> unused{};
    ZyPluginText format;
    std::int32_t order = 0;
    double minimum = 0;
    double maximum = 0;
    double defaultValue = 0;
    double value = 0;
    double glidingValue = 0;
    double glideStart = 0;
    std::int32_t scale = 0;
    std::array<std::int64_t, 11> theHostsOwn{};
};
static_assert(sizeof(ZyPluginParameterRecord) == 296 && offsetof(ZyPluginParameterRecord, order) == 144);

struct ZyPluginDescriptor
{
    struct List
    {
        std::int32_t capacity = 0;
        void* items = nullptr;
        std::int32_t count = 0;
    };
    struct Counters
    {
        std::array<std::int64_t, 26> blocks{};
        std::array<double, 8> factors{1, 1, 1, 1, 1, 1, 1, 1};
    };

    enum Flag : std::int32_t
    {
        AlwaysSet = 0x22, ///< By every effect; no host reads these bits.
        PanelDoesNotScroll = 0x04,
        WantsTransport = 0x40,
    };

    std::int32_t flags = AlwaysSet;
    ZyPluginParameterRecord* parameters = nullptr;
    std::int32_t parameterCount = 0;
    void* specialParameters = nullptr;
    std::int32_t specialParameterCount = 0;
    List furtherParameters;
    List furtherSpecialParameters;
    std::int32_t inputGroupCount = 1;
    std::int32_t inputGroupLimit = 1;
    std::int32_t outputGroupCount = 1;
    void* midiListener = nullptr;
    Counters ownCounters;
    Counters* counters = &ownCounters;
    std::array<std::int32_t, 2> limits{-1, 0};
    std::int32_t maximumBlockSize = std::numeric_limits<std::int32_t>::max();
    std::array<double, 8> factors{1, 1, 1, 1, 1, 1, 1, 1};
};
static_assert(offsetof(ZyPluginDescriptor, midiListener) == 104 && offsetof(ZyPluginDescriptor, counters) == 384 &&
              offsetof(ZyPluginDescriptor, factors) == 408);

/// One analyzer that lives behind the function.
class ZyAnalyzerInterface
{
public:
    /// The analyzer's own controls inside one of the host's. They leave it when this object dies.
    class View : public ZyObject
    {
    public:
        virtual void ProcessUpdate() = 0;
    };
    using ViewFactory = std::unique_ptr<View> (*)(ZyQuorlithAudioEffectPlugin& analyzer, ZyControl& parent);

    /// Answers a request to an instance, or to a new one where it is null; the request GetInstance returns that one.
    /// A request that does not exist is answered with -1. Without a factory, the request for an editor makes none.
    static std::int64_t Call(ZyAnalyzerInterface* instance, std::int64_t request, const ZyPluginArguments* arguments,
                             ViewFactory createView = nullptr);

private:
    ZyAnalyzerInterface();
    ~ZyAnalyzerInterface();

    std::int64_t Answer(std::int64_t request, const ZyPluginArguments& arguments, ViewFactory createView);
    void InitProcessing(int channelCount, double sampleRate);
    void TakeParameter(int index);
    void FollowAveraging(); ///< Other instances may have changed it.
    void DescribeParameters();
    void Tell(std::int64_t notice, std::int64_t value) const;

    ZyInstanceHold m_hold;
    std::unique_ptr<ZyQuorlithAudioEffectPlugin> m_effect;
    std::unique_ptr<ZyAudioEffectProcessor> m_processor;
    std::unique_ptr<View> m_view;
    std::array<ZyPluginParameterRecord, 7> m_parameters;
    ZyPluginDescriptor m_descriptor;
    void* m_host = nullptr;
    ZyPluginHostFunction m_callHost = nullptr;
};
