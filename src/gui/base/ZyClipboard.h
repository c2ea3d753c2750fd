#pragma once

#include "io/ZyXMLItem.h"

/// What the user copies and pastes, also between programs. For the GUI thread.
///
/// Formats are names that programs agree on. The clipboard holds one thing at a time. All functions throw a ZyException
/// with a text to show when the clipboard can't be reached.
class ZyClipboard
{
public:
    /// Copying nothing, also as a text, leaves the clipboard as it is.
    static void SetData(const ZyString& format, std::string data);
    static std::string GetData(const ZyString& format); ///< Throws as well when there is nothing in this format.

    static void SetText(const ZyString& text);
    /// Empty when the clipboard holds no text. Of a longer one, only the beginning is pasted.
    static ZyString GetText();
    static constexpr std::size_t longestText = 1'000'000; ///< In bytes.

    /// Copies a whole document, such as settings.
    static void SetItem(const ZyString& format, const ZyXMLItem& item);
    /// Throws as well when the clipboard holds nothing in this format, or no document that settings could make.
    static ZyXMLItem GetItem(const ZyString& format);
};
