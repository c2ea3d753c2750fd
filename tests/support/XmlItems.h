#pragma once

#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

#include <algorithm>

/// A document that may be compressed, such as a plug-in's state.
inline ZyXMLItem ReadXml(std::span<const std::byte> document)
{
    auto stream = ZyMemoryStream::ReadFrom(document);
    return ZyXML::ReadCompressed(stream);
}

inline ZyXMLItem ParseXml(std::string_view text) { return ReadXml(std::as_bytes(std::span(text))); }

/// Single quotes stand for double ones.
inline ZyXMLItem ParseQuoted(std::string_view text)
{
    std::string xml(text);
    std::ranges::replace(xml, '\'', '"');
    return ParseXml(xml);
}

inline std::string Repeat(std::string_view text, std::size_t count)
{
    std::string all;
    for (std::size_t i = 0; i < count; ++i)
        all += text;
    return all;
}

/// The item and all below it.
inline std::vector<ZyXMLItem*> ListElements(ZyXMLItem& item)
{
    std::vector<ZyXMLItem*> elements{&item};
    for (const auto& inner : item.GetSubItems())
        std::ranges::copy(ListElements(*inner), std::back_inserter(elements));
    return elements;
}

/// With zlib, whatever the length.
inline std::vector<std::byte> Compress(std::string_view text)
{
    ZyMemoryStream stream;
    ZyZLibStream compressor(stream, ZyZLibStream::Mode::Compress, std::ssize(text));
    compressor.Write(std::as_bytes(std::span(text)));
    compressor.FinishCompression();
    return stream.TakeData();
}

/// An element that has just these attributes: a control's description, or its stored state.
inline ZyXMLItem MakeItem(std::vector<ZyAttribute> attributes)
{
    ZyXMLItem item("control");
    item.SetAttributes(std::move(attributes));
    return item;
}
