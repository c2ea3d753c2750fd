#pragma once

#include "drawing/ZyStyleItems.h"

#include <functional>
#include <memory>
#include <variant>

class ZyBitmap;
class ZyDrawStyle;

/// Says which picture to show: none, one of the style's, or a bitmap that it shares.
class ZyImageSource
{
public:
    /// Asked whenever the picture is needed. What it returns may be null, and must last while it is drawn.
    using Callback = std::function<const ZyBitmap*()>;

    ZyImageSource() = default;
    ZyImageSource(ZyStdIcon icon) : m_source(icon) {}
    ZyImageSource(ZyStdBitmap bitmap) : m_source(bitmap) {}
    ZyImageSource(std::shared_ptr<const ZyBitmap> bitmap) : m_source(std::move(bitmap)) {}
    explicit ZyImageSource(Callback callback) : m_source(std::move(callback)) {}

    bool IsEmpty() const { return m_source.index() == 0; }
    /// An empty bitmap where there is no picture.
    const ZyBitmap& Get(const ZyDrawStyle& style) const;

private:
    std::variant<std::monostate, ZyStdIcon, ZyStdBitmap, std::shared_ptr<const ZyBitmap>, Callback> m_source;
};
