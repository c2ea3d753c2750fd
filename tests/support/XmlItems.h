#pragma once

#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"

inline ZyXMLItem ParseXml(std::string_view text)
{
    auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(text)));
    ZyXMLItem item;
    item.Read(stream);
    return item;
}

/// An element that has just these attributes: a control's description, or its stored state.
inline ZyXMLItem MakeItem(std::vector<ZyAttribute> attributes)
{
    ZyXMLItem item("control");
    item.SetAttributes(std::move(attributes));
    return item;
}
