#include "platform/ZyProductName.h"

#include <atomic>

static constinit std::atomic<const char*> productName = "ZyQuorlith";

const char* ZyGetProductName() noexcept { return productName; }

void ZySetProductName(const char* name) noexcept { productName = name; }
