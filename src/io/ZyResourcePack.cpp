#include "io/ZyResourcePack.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyLittleEndian.h"
#include "io/ZyXML.h"
#include "io/ZyZLibStream.h"

#include <algorithm>

namespace
{
/// A hundred times what the index of a style takes.
constexpr ZyXML::Limits indexLimits{4 << 20, 100'000};

/// Takes memory only for what the stream really holds.
std::vector<std::byte> ReadBlock(ZyStream& stream, std::size_t size)
{
    constexpr std::size_t pieceSize = 1 << 16;
    std::vector<std::byte> block;
    while (block.size() < size)
    {
        const std::size_t count = std::min(size - block.size(), pieceSize);
        block.resize(block.size() + count);
        stream.ReadRequired(std::span(block).last(count));
    }
    return block;
}

bool IsResource(const ZyXMLItem& item) { return ZyAreNamesEqual(item.GetName().Mid(0, 8), u"resource"); }
} // namespace

void ZyResourcePack::Load(ZyStream& stream)
{
    ZyReadWord(stream);
    const std::size_t indexSize = ZyReadWord(stream);
    const std::size_t dataSize = ZyReadWord(stream);
    ZyMemoryStream document(ReadBlock(stream, indexSize));
    ZyResourcePack pack;
    if (indexSize > 0)
        pack.m_index = ZyXML::ReadCompressed(document, indexLimits);
    pack.m_data = ReadBlock(stream, dataSize);
    pack.ReadEntries();
    *this = std::move(pack);
}

void ZyResourcePack::ReadEntries()
{
    for (const auto& item : m_index.GetOrAddSubItem("resources").GetSubItems())
    {
        if (!IsResource(*item))
            continue;
        item->GetRequiredAttribute("id");
        const std::int64_t offset = item->GetRequiredAttribute("offset").ParseInteger();
        const std::int64_t size = item->GetRequiredAttribute("size").ParseInteger();
        const auto available = static_cast<std::int64_t>(m_data.size());
        if (offset >= 0 && size >= 0 && offset <= available && size <= available - offset)
            AddEntry({item.get(), static_cast<std::size_t>(offset), static_cast<std::size_t>(size)});
    }
}

void ZyResourcePack::AddEntry(const Entry& entry)
{
    m_places.try_emplace(entry.item->GetAttribute("id"), m_entries.size());
    m_entries.push_back(entry);
}

void ZyResourcePack::Write(ZyStream& stream, const ZyXMLItem& index) const
{
    ZyMemoryStream document;
    ZyXML::WriteCompressed(index, document, indexLimits);
    ZyWriteWord(stream, 0);
    ZyWriteWord(stream, static_cast<std::uint32_t>(document.GetData().size()));
    ZyWriteWord(stream, static_cast<std::uint32_t>(m_data.size()));
    stream.Write(document.GetData());
    stream.Write(m_data);
}

const ZyResourcePack::Entry* ZyResourcePack::FindEntry(const ZyString& name) const
{
    const auto place = m_places.find(name);
    return place == m_places.end() ? nullptr : &m_entries[place->second];
}

std::span<const std::byte> ZyResourcePack::GetData(const Entry& entry) const
{
    return std::span(m_data).subspan(entry.offset, entry.size);
}

const ZyXMLItem* ZyResourcePack::FindResource(const ZyString& name) const
{
    const Entry* entry = FindEntry(name);
    return entry ? entry->item : nullptr;
}

ZyMemoryStream ZyResourcePack::OpenResource(const ZyString& name) const
{
    std::int64_t allowance = ZyZLibStream::defaultLimit;
    return OpenResource(name, allowance);
}

ZyMemoryStream ZyResourcePack::OpenResource(const ZyString& name, std::int64_t& allowance) const
{
    const Entry* entry = FindEntry(name);
    if (!entry)
        throw ZyException(ZyFormat(ZyTranslate("Cannot find requested resource ({0})."), name));
    const auto data = GetData(*entry);
    if (entry->item->GetAttribute("compressed").ParseInteger() == 0)
        return ZyMemoryStream::ReadFrom(data);

    auto compressed = ZyMemoryStream::ReadFrom(data);
    ZyMemoryStream resource;
    ZyZLibStream(compressed, ZyZLibStream::Mode::Decompress, allowance).CopyTo(resource);
    allowance -= resource.GetSize();
    return ZyMemoryStream(resource.TakeData());
}

ZyXMLItem& ZyResourcePack::Add(const ZyString& name, std::span<const std::byte> data)
{
    ZyXMLItem& item = m_index.GetOrAddSubItem("resources").AddSubItem("resource");
    item.SetAttribute("id", name);
    item.SetAttributeInt("offset", static_cast<std::int64_t>(m_data.size()));
    item.SetAttributeInt("size", static_cast<std::int64_t>(data.size()));
    AddEntry({&item, m_data.size(), data.size()});
    m_data.insert(m_data.end(), data.begin(), data.end());
    return item;
}

void ZyResourcePack::AddMissing(const ZyResourcePack& other)
{
    for (const Entry& entry : other.m_entries)
    {
        const ZyString name = entry.item->GetAttribute("id");
        if (FindEntry(name))
            continue;
        ZyXMLItem& item = Add(name, other.GetData(entry));
        for (const ZyAttribute& attribute : entry.item->GetAttributes())
            if (!item.HasAttribute(attribute.name))
                item.SetAttribute(attribute.name, attribute.value);
    }
}
