#pragma once

#include "core/threads/ZyEvent.h"

/// What an event about one item tells: a caption button, a row, a branch.
template <typename Item>
struct ZyOnItemParams : ZyEventParams
{
    Item item{};
};
