#pragma once

#include "core/text/ZyString.h"

#include <filesystem>

/// A font file and the name that its face goes by.
struct ZyFontDescriptor
{
    std::filesystem::path file;
    int faceIndex = 0;
    /// The family, followed by the style where that is more than regular, bold or italic: "Inter", "Inter Medium".
    ZyString faceName;
    bool isBold = false;
    bool isItalic = false;

    void SetFaceName(const ZyString& family, const ZyString& style);
};

/// The fonts that are installed, listed on first use. They belong to the GUI thread.
namespace ZySystemFonts
{
/// Names differ in more than case and blanks. Throws when there is no such face, or none in that style; with isAnyStyle
/// it then gives the face that comes closest to regular.
const ZyFontDescriptor& Find(const ZyString& faceName, bool isBold, bool isItalic, bool isAnyStyle);

/// What the system offers in place of a font that is missing. Throws only when no font is installed at all.
ZyFontDescriptor FindSubstitute(const ZyString& faceName, bool isBold, bool isItalic);

/// Lists the fonts anew. What Find gave before is no longer valid.
void Rescan();
} // namespace ZySystemFonts
