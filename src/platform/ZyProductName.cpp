#include "platform/ZyProductName.h"

#include <atomic>

namespace
{
constinit std::atomic<const char*> productName = "ZyQuorlith";
} // namespace

const char* ZyGetProductName() noexcept { return productName; }

void ZySetProductName(const char* name) noexcept { productName = name; }
