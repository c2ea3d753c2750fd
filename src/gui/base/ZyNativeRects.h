#pragma once

#include "core/ZyRect.h"
#include "platform/ZyNativeWindow.h"

/// The desktop's rectangles have a size, ours have last pixels.
constexpr ZyNativeRect ToNative(const ZyRect& rect) { return {rect.x1, rect.y1, rect.GetWidth(), rect.GetHeight()}; }

constexpr ZyRect FromNative(const ZyNativeRect& rect)
{
    return ZyRect::FromSize(rect.x, rect.y, rect.width, rect.height);
}
