#pragma once

#include "core/text/ZyNameComparison.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"

/// Pictures, fonts and other small files in one: an XML index that names them, and their data.
///
/// Any number of threads may read a pack that nobody changes.
class ZyResourcePack
{
public:
    /// What all resources of a pack may unfold to where that is counted.
    static constexpr std::int64_t usualAllowance = 32 << 20;

    /// Replaces everything by the pack that begins at the stream's position; a failure leaves all as it was. Entries
    /// that reach beyond the data are left out.
    void Load(ZyStream& stream);
    void Write(ZyStream& stream) const { Write(stream, m_index); }
    /// With a changed copy of the index, which must list the same resources.
    void Write(ZyStream& stream, const ZyXMLItem& index) const;

    /// Also holds whatever else the pack's owner keeps there.
    const ZyXMLItem& GetIndex() const { return m_index; }
    /// The element that names the resource, with its further attributes, or null. Names match with ZyCompareNames.
    const ZyXMLItem* FindResource(const ZyString& name) const;
    /// A stream of its own on the resource, decompressed if need be. The pack must outlive it. Throws when the pack has
    /// no such resource.
    ZyMemoryStream OpenResource(const ZyString& name) const;
    /// For a pack that may be anybody's, in which a few bytes can unfold to any size again and again: takes what it
    /// decompresses from `allowance`, a number of bytes, and throws when that isn't enough.
    ZyMemoryStream OpenResource(const ZyString& name, std::int64_t& allowance) const;

    /// Appends a resource. The index gets further attributes from whoever needs them.
    ZyXMLItem& Add(const ZyString& name, std::span<const std::byte> data);
    /// Appends those of another pack that have no namesake here, with all their attributes.
    void AddMissing(const ZyResourcePack& other);

private:
    struct Entry
    {
        const ZyXMLItem* item;
        std::size_t offset;
        std::size_t size;
    };

    void ReadEntries();
    void AddEntry(const Entry& entry);
    const Entry* FindEntry(const ZyString& name) const;
    std::span<const std::byte> GetData(const Entry& entry) const;

    ZyXMLItem m_index{"solution"};
    std::vector<Entry> m_entries;
    ZyNameMap<std::size_t> m_places; ///< Of the first entry with each name. A style asks for thousands.
    std::vector<std::byte> m_data;
};
