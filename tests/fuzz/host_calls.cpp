// A host that calls instances of both formats in any order and with any values that the interfaces allow.

#include "host/ZyVst3HostObjects.h"
#include "plugin/vst2/ZyVst2Interface.h"

#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <span>

#include <pluginterfaces/base/ipluginbase.h>
#include <pluginterfaces/base/smartpointer.h>
#include <pluginterfaces/vst/ivstcomponent.h>
#include <pluginterfaces/vst/ivstprocesscontext.h>

using namespace Steinberg;
using namespace Steinberg::Vst;

extern "C"
{
    Vst2::AEffect* VSTPluginMain(Vst2::DispatcherFunction host);
}

namespace
{
// Has to exceed the largest answer of Choices::TakeSampleCount, which is 249 * 249 / 32 = 1937,
// because each buffer in Channels has this length.
constexpr int longestBlock = 2000;

/// Decides by the bytes of the input; zero behind its end.
class Choices
{
public:
    explicit Choices(std::span<const std::uint8_t> bytes) : m_bytes(bytes) {}

    bool AreLeft() const { return !m_bytes.empty(); }
    // Answers 0 to 255. A call that begins with the last bytes still gets all of its arguments,
    // the rest of them being 0.
    int Take()
    {
        if (m_bytes.empty())
            return 0;
        const int byte = m_bytes[0];
        m_bytes = m_bytes.subspan(1);
        return byte;
    }
    // Bytes below 240 stand for themselves. The others pick an odd number by their remainder: 240
    // % 7 is 2 and gives 10007, 245 % 7 is 0 and gives -1.
    int TakeNumber()
    {
        constexpr std::array odd{-1, 10000, 10007, 10129, 32767, 1 << 30, std::numeric_limits<int>::min()};
        const int byte = Take();
        return byte < 240 ? byte : odd[static_cast<std::size_t>(byte) % odd.size()];
    }
    // Mostly a fraction from 0 to 239 / 240, so exactly 1.0 comes only from the table, for
    // instance by 242 % 7 = 4. Callers that narrow to float turn 1e-40 into a denormal number.
    double TakeValue()
    {
        using Limits = std::numeric_limits<double>;
        constexpr std::array odd{-1e30, 1e30, Limits::quiet_NaN(), 0.0, 1.0, 1e-40, Limits::infinity()};
        const int byte = Take();
        return byte < 240 ? byte / 240.0 : odd[static_cast<std::size_t>(byte) % odd.size()];
    }
    // Squaring favours short blocks yet reaches long ones: 10 gives 3, 100 gives 312. Bytes from
    // 250 give -3 to 2, so negative and empty blocks occur as well.
    int TakeSampleCount()
    {
        const int byte = Take();
        return byte < 250 ? byte * byte / 32 : byte - 253;
    }

private:
    std::span<const std::uint8_t> m_bytes;
};

/// Buffers for a block, some of them missing and some given twice.
struct Channels
{
    explicit Channels(Choices& choices)
    {
        // Below 180 a channel gets the buffer of its own index, from 180 to 199 the next one, and
        // above that null. If channel 3 draws 180 and channel 4 draws 0, both point to buffer 4.
        // The ninth buffer is there for channel 7 when it is shifted.
        for (std::size_t channel = 0; channel < pointers.size(); ++channel)
        {
            const int choice = choices.Take();
            pointers[channel] = choice < 200 ? buffers[(channel + choice / 180) % buffers.size()].data() : nullptr;
        }
    }

    // Shared by all instances of Channels. Inputs and outputs of one call can therefore be the
    // same memory, and what one block writes there can be the input of the next.
    static inline std::array<std::array<float, longestBlock>, 9> buffers{};
    std::array<float*, 8> pointers;
};

// Holds one effect from its creation to effClose. Between calls it keeps only the chunk that the
// effect last handed out, so that a later effSetChunk can give it back.
class Vst2Host
{
public:
    Vst2Host() : m_effect(VSTPluginMain(Answer)) {}
    ~Vst2Host() { m_effect->dispatcher(m_effect, Vst2::effClose, 0, 0, nullptr, 0); }

    // The first byte settles the kind of call: below 80 it is itself the opcode, up to 119 a
    // parameter is set, up to 129 one is read, and the rest process a block. Of those, 130 to 149
    // use process and the higher ones processReplacing.
    void Call(Choices& choices)
    {
        const int choice = choices.Take();
        if (choice < 80)
            Dispatch(choice, choices);
        else if (choice < 120)
            m_effect->setParameter(m_effect, choices.TakeNumber(), static_cast<float>(choices.TakeValue()));
        else if (choice < 130)
            m_effect->getParameter(m_effect, choices.TakeNumber());
        else
        {
            Channels inputs(choices), outputs(choices);
            const auto process = choice < 150 ? m_effect->process : m_effect->processReplacing;
            // The two highest choices replace a whole pointer array by null, unlike Channels,
            // which leaves out single channels.
            process(m_effect, choice == 255 ? nullptr : inputs.pointers.data(),
                    choice == 254 ? nullptr : outputs.pointers.data(), choices.TakeSampleCount());
        }
    }

private:
    // The time is static because the effect reads it through the returned address after this
    // function has ended. It moves on with every callback, whatever the opcode, and both effects
    // share it. With all flags set, each field is declared valid, even a tempo that grows by 1e9
    // each time.
    static std::intptr_t Answer(Vst2::AEffect*, std::int32_t opcode, std::int32_t, std::intptr_t, void*, float)
    {
        static Vst2::VstTimeInfo time{};
        time.flags = -1;
        time.tempo += 1e9;
        time.ppqPos += 0.7;
        return opcode == Vst2::audioMasterVersion   ? Vst2::kVstVersion
               : opcode == Vst2::audioMasterGetTime ? reinterpret_cast<std::intptr_t>(&time)
                                                    : 0;
    }

    void Dispatch(int opcode, Choices& choices)
    {
        // Zeroed and large, as the effect may write text or a structure into it. The alignment
        // lets the same bytes serve as a speaker arrangement or as the place for a chunk's
        // address.
        alignas(16) std::array<char, 4096> buffer{};
        std::intptr_t value = choices.TakeNumber();
        void* pointer = choices.Take() < 240 ? buffer.data() : nullptr;
        switch (opcode)
        {
        // Closing is left to the destructor, which still needs a live effect for its own effClose.
        case Vst2::effClose:
            return;
        // Both stay null and 0 until an effGetChunk has been answered, so a chunk may be set
        // before there is one.
        case Vst2::effSetChunk:
            pointer = m_chunk;
            value = m_chunkSize;
            break;
        case Vst2::effProcessEvents:
            SendNote(choices);
            return;
        case Vst2::effSetSpeakerArrangement:
        case Vst2::effGetSpeakerArrangement:
            // These opcodes carry one arrangement in the value and one in the pointer. Both can be
            // the same buffer here, and either can be null.
            reinterpret_cast<Vst2::VstSpeakerArrangement*>(buffer.data())->numChannels = choices.TakeNumber();
            value = reinterpret_cast<std::intptr_t>(choices.Take() < 240 ? buffer.data() : nullptr);
            break;
        default:
            break;
        }
        const auto answer = m_effect->dispatcher(m_effect, opcode, choices.TakeNumber(), value, pointer,
                                                 static_cast<float>(choices.TakeValue() * 100000));
        // The effect has put the chunk's address at the start of the buffer and returned its size.
        // With a null pointer nothing was handed over, and the previous chunk is kept.
        if (opcode == Vst2::effGetChunk && pointer)
        {
            m_chunk = *static_cast<void**>(pointer);
            m_chunkSize = answer;
        }
    }

    void SendNote(Choices& choices)
    {
        Vst2::VstMidiEvent note{};
        note.event = {choices.Take() < 240 ? Vst2::kVstMidiType : 6, sizeof note, choices.TakeNumber(), 0};
        for (auto& byte : note.midiData)
            byte = static_cast<std::uint8_t>(choices.Take());
        // Lays the pointers out directly behind the head. The head counts two events, but only the
        // first pointer is set, so the effect meets a null entry as well.
        struct
        {
            Vst2::VstEvents head{2, 0};
            void* events[2]{};
        } list;
        list.events[0] = &note;
        m_effect->dispatcher(m_effect, Vst2::effProcessEvents, 0, 0, &list, 0);
    }

    Vst2::AEffect* m_effect;
    // Memory of the effect, neither copied nor freed here.
    void* m_chunk = nullptr;
    std::intptr_t m_chunkSize = 0;
};

// Drives one object through three interfaces: processor and controller are queried from the
// component. Initializing, activating, setting up and processing come in whatever order the input
// gives, so no call may count on an earlier one.
class Vst3Host
{
public:
    Vst3Host()
    {
        // The function returns a reference that the caller has to release. The wrapper takes it
        // over without adding another, and the same holds for the created component below.
        const auto factory = owned(GetPluginFactory());
        PClassInfo info;
        factory->getClassInfo(0, &info);
        void* component = nullptr;
        factory->createInstance(info.cid, IComponent::iid, &component);
        m_component = owned(static_cast<IComponent*>(component));
        m_processor = FUnknownPtr<IAudioProcessor>(component ? m_component.get() : nullptr);
        m_controller = FUnknownPtr<IEditController>(component ? m_component.get() : nullptr);
    }
    // Also sent when the component was never initialized or has already been terminated by a call.
    ~Vst3Host() { m_component->terminate(); }

    // Choices from 100 process a block. The lower ones are spread by their remainder over 16
    // calls, so 17 and 33 both terminate the component.
    void Call(Choices& choices)
    {
        const int choice = choices.Take();
        if (choice >= 100)
            return Process(choices);
        // Identifier and value are taken ahead for every case, also for those that ignore them. As
        // ParamID is unsigned, -1 becomes its largest value.
        const ParamID id = static_cast<ParamID>(choices.TakeNumber());
        String128 text{u'7'};
        ParamValue value = choices.TakeValue();
        switch (choice % 16)
        {
        case 0:
            m_component->initialize(&m_application);
            break;
        case 1:
            m_component->terminate();
            break;
        case 2:
            m_component->setActive(choices.Take() & 1);
            break;
        case 3:
            DescribeBus(choices);
            break;
        case 4:
            Arrange(choices);
            break;
        case 5:
        {
            // The sample size is 0 below 200 and 1 from there on, which stand for 32 and 64 bits.
            // A value of 0.5 gives a rate of 50000, but negative, infinite and NaN rates come
            // through too. The block length announced here has no bearing on what Process sends.
            ProcessSetup setup{kRealtime, choices.Take() / 200, choices.TakeNumber(), value * 100000};
            m_processor->setupProcessing(setup);
            break;
        }
        case 6:
            // Replaces any earlier stream. The stored state stays here until a later setState,
            // possibly after the component has been terminated and initialized again.
            m_state.emplace(std::vector<std::uint8_t>(), 1 + choices.Take());
            m_component->getState(&*m_state);
            break;
        case 7:
            // Bytes from 200 start reading at offset 1, which shifts the whole state by a byte.
            // Before any getState a null stream is passed instead.
            if (m_state)
                m_state->seek(choices.Take() / 200, IBStream::kIBSeekSet, nullptr);
            m_component->setState(m_state ? &*m_state : nullptr);
            break;
        case 8:
        {
            ParameterInfo info;
            m_controller->getParameterInfo(choices.TakeNumber(), info);
            break;
        }
        case 9:
            m_controller->getParamStringByValue(id, value, text);
            break;
        case 10:
            m_controller->getParamValueByString(id, text, value);
            break;
        case 11:
            m_controller->setParamNormalized(id, value);
            break;
        case 12:
            m_controller->getParamNormalized(id);
            break;
        case 13:
            m_controller->setComponentHandler(choices.Take() & 1 ? &m_handler : nullptr);
            break;
        case 14:
            m_processor->getLatencySamples();
            m_processor->getTailSamples();
            break;
        default:
            m_component->activateBus(choices.Take() % 3, choices.Take() % 3, choices.TakeNumber(), true);
        }
    }

private:
    void DescribeBus(Choices& choices)
    {
        // Media types and directions are numbered 0 and 1, so 2 asks for a kind of bus that does
        // not exist.
        const int type = choices.Take() % 3, direction = choices.Take() % 3, index = choices.TakeNumber();
        BusInfo info;
        SpeakerArrangement arrangement;
        m_component->getBusCount(type, direction);
        m_component->getBusInfo(type, direction, index, info);
        m_processor->getBusArrangement(direction, index, arrangement);
    }

    void Arrange(Choices& choices)
    {
        // Inputs start at the first element and outputs at the second, with counts from -1 to 2.
        // The lists overlap when there are two inputs, and neither reaches past the third element.
        // A byte shifted by at most 55 needs 63 bits and so fits into the 64 of an arrangement.
        std::array<SpeakerArrangement, 4> arrangements;
        for (auto& each : arrangements)
            each = static_cast<SpeakerArrangement>(choices.Take()) << choices.Take() % 56;
        m_processor->setBusArrangements(arrangements.data(), choices.Take() % 4 - 1, arrangements.data() + 1,
                                        choices.Take() % 4 - 1);
    }

    void Process(Choices& choices)
    {
        Channels inputs(choices), outputs(choices);
        // Inputs are counted from the first bus and outputs from the second. With two inputs, the
        // second bus is therefore input and output at once.
        std::array<AudioBusBuffers, 2> buses;
        buses[0].channelBuffers32 = choices.Take() < 240 ? inputs.pointers.data() : nullptr;
        buses[1].channelBuffers32 = choices.Take() < 240 ? outputs.pointers.data() : nullptr;
        // At most 8 channels, as many as Channels has pointers.
        for (auto& bus : buses)
            bus.numChannels = choices.Take() % 9;
        ProcessContext context{};
        // The factor spreads a byte over distant flags: 1 gives 1031, which sets bits 0, 1, 2 and
        // 10.
        context.state = static_cast<uint32>(choices.Take() * 1031);
        context.tempo = choices.TakeValue();
        context.projectTimeMusic = choices.TakeValue() * 100;
        ZyVst3HostParameterChanges changes;
        // Up to three changes, whose offsets may be negative, unsorted or behind the end of the
        // block.
        for (int count = choices.Take() % 4; count > 0; --count)
            changes.Add(static_cast<ParamID>(choices.TakeNumber()), choices.TakeValue(), choices.TakeNumber());
        ZyVst3HostEvents events;
        for (int count = choices.Take() % 4; count > 0; --count)
            events.events.push_back(MakeEvent(choices));

        ProcessData data;
        data.numSamples = choices.TakeSampleCount();
        data.numInputs = choices.Take() % 3;
        data.numOutputs = choices.Take() % 2;
        data.inputs = buses.data();
        data.outputs = &buses[1];
        data.processContext = &context;
        data.inputParameterChanges = &changes;
        // One list serves both ways, so events that the processor puts out go to the list it reads
        // from.
        data.inputEvents = data.outputEvents = &events;
        m_processor->process(data);
    }

    static Event MakeEvent(Choices& choices)
    {
        Event event{};
        event.type = static_cast<uint16>(choices.Take() % 4);
        event.sampleOffset = choices.TakeNumber();
        const auto channel = static_cast<int16>(choices.TakeNumber()), pitch = static_cast<int16>(choices.TakeNumber());
        const auto velocity = static_cast<float>(choices.TakeValue());
        // Static because a data event keeps only the address, which must stay valid after the
        // return. The event's size, 0 to 4, never exceeds this array.
        static constexpr std::array<uint8, 4> bytes{0x90, 60, 100, 0xF7};
        if (event.type == Event::kNoteOnEvent)
            event.noteOn = {channel, pitch, 0, velocity, 0, -1};
        else if (event.type == Event::kNoteOffEvent)
            event.noteOff = {channel, pitch, velocity, -1, 0};
        else if (event.type == Event::kDataEvent)
            event.data = {static_cast<uint32>(choices.Take() % 5), 0, bytes.data()};
        return event;
    }

    // Members are destroyed in reverse order, so the interface pointers further down are released
    // while application, handler and stream still exist.
    ZyVst3HostApplication m_application;
    ZyVst3HostHandler m_handler;
    std::optional<ZyVst3HostStream> m_state;
    IPtr<IComponent> m_component;
    IPtr<IAudioProcessor> m_processor;
    IPtr<IEditController> m_controller;
};

// The lowest bit of one byte picks the host. A missing one is created, and an existing one is
// destroyed by 251 to 255 or otherwise called. Two instances can so be alive together and share
// static state.
template <typename Host>
void UseOne(std::array<std::unique_ptr<Host>, 2>& hosts, Choices& choices)
{
    const int choice = choices.Take();
    auto& host = hosts[static_cast<std::size_t>(choice & 1)];
    if (!host)
        host = std::make_unique<Host>();
    else if (choice > 250)
        host = nullptr;
    else
        host->Call(choices);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    Choices choices(std::span(data, size));
    std::array<std::unique_ptr<Vst2Host>, 2> vst2;
    std::array<std::unique_ptr<Vst3Host>, 2> vst3;
    // Every turn takes at least one byte, so the loop ends. Hosts still alive then are closed by
    // the arrays' destructors.
    while (choices.AreLeft())
    {
        if (choices.Take() & 1)
            UseOne(vst2, choices);
        else
            UseOne(vst3, choices);
    }
    return 0;
}
