#pragma once

#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

/// A document that may be compressed, such as a plug-in's state.
inline ZyXMLItem ReadXml(std::span<const std::byte> document)
{
    auto stream = ZyMemoryStream::ReadFrom(document);
    return ZyXML::ReadCompressed(stream);
}

inline ZyXMLItem ParseXml(std::string_view text) { return ReadXml(std::as_bytes(std::span(text))); }

/// An element that has just these attributes: a control's description, or its stored state.
inline ZyXMLItem MakeItem(std::vector<ZyAttribute> attributes)
{
    ZyXMLItem item("control");
    item.SetAttributes(std::move(attributes));
    return item;
}
