// Runs a fuzz target without a fuzzer: the corpus as it is, then seeded random changes of it.

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <random>
#include <set>
#include <vector>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);

namespace
{
using Bytes = std::vector<std::uint8_t>;

std::vector<Bytes> ReadCorpus(const std::filesystem::path& folder)
{
    std::vector<Bytes> corpus{Bytes{}};
    if (!std::filesystem::is_directory(folder))
        return corpus;
    // Folders have an order of their own on each machine, and the changes would differ.
    std::set<std::filesystem::path> paths;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        paths.insert(entry.path());
    for (const auto& path : paths)
    {
        std::ifstream file(path, std::ios::binary);
        corpus.emplace_back(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>());
    }
    return corpus;
}

void Change(Bytes& bytes, std::mt19937& random)
{
    const auto position = [&] { return bytes.empty() ? 0 : random() % bytes.size(); };
    switch (random() % 5)
    {
    case 0:
        bytes.insert(bytes.begin() + static_cast<std::ptrdiff_t>(position()), static_cast<std::uint8_t>(random()));
        break;
    case 1:
        bytes.resize(position());
        break;
    case 2:
        for (std::size_t i = position(), size = bytes.size(); i < size; ++i)
            bytes.push_back(bytes[i]);
        break;
    default:
        if (!bytes.empty())
            bytes[position()] = static_cast<std::uint8_t>(random());
    }
}
} // namespace

/// usage: fuzz_NAME [CORPUS_FOLDER [ROUNDS [SEED]]]
int main(int count, char** arguments)
{
    const auto corpus = ReadCorpus(count > 1 ? arguments[1] : "");
    const int rounds = count > 2 ? std::atoi(arguments[2]) : 5000;
    for (const auto& bytes : corpus)
        LLVMFuzzerTestOneInput(bytes.data(), bytes.size());
    std::mt19937 random(count > 3 ? static_cast<unsigned>(std::atoi(arguments[3])) : 1);
    for (int round = 0; round < rounds; ++round)
    {
        Bytes bytes = corpus[random() % corpus.size()];
        for (auto changes = 1 + random() % 8; changes > 0 && bytes.size() < 100000; --changes)
            Change(bytes, random);
        LLVMFuzzerTestOneInput(bytes.data(), bytes.size());
    }
    std::cout << corpus.size() << " stored and " << rounds << " changed inputs run clean\n";
}
