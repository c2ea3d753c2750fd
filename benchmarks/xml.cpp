// A preset list of 5 MB: reading it takes at most three times as long as expat takes to find its tags and texts,
// writing it compressed at most 1.5 times as long as zlib alone at level 9.

#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

#include <benchmark/benchmark.h>
#include <expat.h>
#include <zlib.h>

#include <random>
#include <stdexcept>

namespace
{
// Built at the first call and shared from then on. The benchmarks that use it call GetDocument
// before their loops, so building its 20 * 50 * 100 = 100,000 parameters is not timed.
const ZyXMLItem& GetPresets()
{
    static const ZyXMLItem presets = [] {
        ZyXMLItem root("presets");
        // With a fixed seed, each run measures the same document.
        std::mt19937 random(1);
        for (int folder = 0; folder < 20; ++folder)
        {
            ZyXMLItem& directory = root.AddSubItem("Directory");
            directory.SetAttribute("Name", "Folder " + ZyString::FromInteger(folder));
            for (int number = 0; number < 50; ++number)
            {
                ZyXMLItem& preset = directory.AddSubItem("preset");
                // The ampersand must be escaped in XML, so writing and reading have to deal with
                // an entity in each name.
                preset.SetAttribute("name", "Preset & more " + ZyString::FromInteger(number));
                for (int parameter = 0; parameter < 100; ++parameter)
                {
                    ZyXMLItem& item = preset.AddSubItem("parameter");
                    item.SetAttribute("id", "parameter" + ZyString::FromInteger(parameter));
                    // Dividing by 2 to the power of 32 brings the draw into the range from 0 up to
                    // but not including 1: 2147483648 becomes 0.5.
                    item.SetAttributeDouble("value", random() / 4294967296.0);
                }
            }
        }
        return root;
    }();
    return presets;
}

std::string GetDocument(ZyXML::Layout layout)
{
    ZyMemoryStream stream;
    ZyXML::Write(GetPresets(), stream, layout);
    const auto data = stream.GetData();
    // Copies the bytes, as the stream ends with this function.
    return {reinterpret_cast<const char*>(data.data()), data.size()};
}

void SetSpeed(benchmark::State& state, const std::string& document)
{
    // Called after the loop, when iterations() tells how many rounds were run. The speed refers to
    // the uncompressed document, also where the benchmark compresses.
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * document.size()));
}

void ReadWithExpat(benchmark::State& state)
{
    const std::string document = GetDocument(ZyXML::Layout::Indented);
    for (auto _ : state)
    {
        // Sums up start tags and the length of texts, so that the handlers have a result which the
        // compiler must keep.
        std::size_t count = 0;
        // A parser that has finished a document does not take another, so each round makes its
        // own.
        XML_Parser parser = XML_ParserCreate(nullptr);
        XML_SetUserData(parser, &count);
        XML_SetElementHandler(
            parser, [](void* data, const char*, const char**) { ++*static_cast<std::size_t*>(data); },
            [](void*, const char*) {});
        // Expat may hand over one text in several pieces, so the lengths are added up.
        XML_SetCharacterDataHandler(parser, [](void* data, const char*, int length) {
            *static_cast<std::size_t*>(data) += static_cast<std::size_t>(length);
        });
        // The 1 says that this is the whole document. A refused one would be timed only up to the
        // error, so it ends the run instead.
        if (XML_Parse(parser, document.data(), static_cast<int>(document.size()), 1) != XML_STATUS_OK)
            throw std::runtime_error("expat refuses the document");
        XML_ParserFree(parser);
        benchmark::DoNotOptimize(count);
    }
    SetSpeed(state, document);
}
BENCHMARK(ReadWithExpat)->Unit(benchmark::kMillisecond);

void Read(benchmark::State& state)
{
    const std::string document = GetDocument(ZyXML::Layout::Indented);
    for (auto _ : state)
    {
        // Each round needs a new stream, since reading leaves the old one at its end.
        auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(document)));
        benchmark::DoNotOptimize(ZyXML::Read(stream).GetSubItems().size());
    }
    SetSpeed(state, document);
}
BENCHMARK(Read)->Unit(benchmark::kMillisecond);

void CompressWithZLib(benchmark::State& state)
{
    const std::string document = GetDocument(ZyXML::Layout::Compact);
    // compressBound gives the most that zlib can need for this length, so one buffer made before
    // the loop serves all rounds.
    std::vector<Bytef> compressed(compressBound(document.size()));
    for (auto _ : state)
    {
        // Goes in as the room in the buffer and comes back as the compressed length, so it must be
        // set anew each round.
        uLongf size = compressed.size();
        compress2(compressed.data(), &size, reinterpret_cast<const Bytef*>(document.data()), document.size(), 9);
        benchmark::DoNotOptimize(size);
    }
    SetSpeed(state, document);
}
BENCHMARK(CompressWithZLib)->Unit(benchmark::kMillisecond);

void WriteCompressed(benchmark::State& state)
{
    // Only its size is used: it lets SetSpeed count the same bytes here as for zlib alone.
    const std::string document = GetDocument(ZyXML::Layout::Compact);
    for (auto _ : state)
    {
        ZyMemoryStream stream;
        ZyXML::WriteCompressed(GetPresets(), stream);
        benchmark::DoNotOptimize(stream.GetSize());
    }
    SetSpeed(state, document);
}
BENCHMARK(WriteCompressed)->Unit(benchmark::kMillisecond);
} // namespace
