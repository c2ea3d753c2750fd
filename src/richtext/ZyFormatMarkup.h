#pragma once

#include "core/text/ZyFormatter.h"
#include "io/ZyXMLEntities.h"

/// The way by which names from outside (tracks, files, presets, what users type) get into markup.
///
/// Like ZyFormat, but every text among the arguments is shown as it stands, whatever signs it holds:
/// ZyFormatMarkup("Delete <b>{0}</b>?", name). As the value of an attribute, put it between double quotes.
template <typename... Arguments>
ZyString ZyFormatMarkup(ZyString pattern, const Arguments&... arguments)
{
    const auto escape = []<typename T>(const T& argument) {
        if constexpr (std::is_arithmetic_v<T> && !std::same_as<T, char16_t>)
            return argument;
        else
            return ZyEscapeText(ZyString(argument));
    };
    return ZyFormat(std::move(pattern), escape(arguments)...);
}

/// A title that leads, with its fainter description below. Both are markup.
inline ZyString ZyMakeTitledMarkup(const ZyString& title, const ZyString& description)
{
    return "<left><b>" + title + "</b><p><alpha value=170>" + description + "</alpha>";
}
