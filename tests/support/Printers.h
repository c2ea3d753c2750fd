#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"
#include "platform/ZyNativeWindow.h"
#include "plugin/ZyHostSize.h"

#include <ostream>
#include <type_traits>

// Failed tests name values, not their bytes. Each test sees this header without including it: a program that knew it
// only in some places would print what the linker found first.

template <typename T>
requires std::is_arithmetic_v<T>
void PrintTo(const ZyVector2DT<T>& vector, std::ostream* out) { *out << vector.x << ", " << vector.y; }

inline void PrintTo(const ZyRect& rect, std::ostream* out)
{
    *out << rect.x1 << ", " << rect.y1 << " to " << rect.x2 << ", " << rect.y2;
}

inline void PrintTo(const ZyNativeRect& rect, std::ostream* out)
{
    *out << rect.x << ", " << rect.y << ", " << rect.width << " x " << rect.height;
}

/// Blue, green, red, alpha.
inline void PrintTo(ZyColor color, std::ostream* out)
{
    *out << static_cast<int>(color.blue) << ' ' << static_cast<int>(color.green) << ' ' << static_cast<int>(color.red)
         << ' ' << static_cast<int>(color.alpha);
}

inline void PrintTo(ZyHostSize size, std::ostream* out) { *out << size.width << " x " << size.height; }
