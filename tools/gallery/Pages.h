#pragma once

#include "core/text/ZyString.h"

#include <functional>
#include <span>

class ZyControl;

/// Takes a line for each thing that happens on a page: the program prints it, tests wait for it.
using ZyGalleryLog = std::function<void(const ZyString& line)>;

/// One family of controls to look at and to try out.
struct ZyGalleryPage
{
    using Filler = void(ZyControl& page, const ZyGalleryLog& log);

    const char* name;
    std::function<Filler> fill; ///< Builds the page's controls in an empty window or container.
};

std::span<const ZyGalleryPage> GetGalleryPages();
/// Throws when there is no page of that name, and says which there are.
const ZyGalleryPage& GetGalleryPage(const ZyString& name);
