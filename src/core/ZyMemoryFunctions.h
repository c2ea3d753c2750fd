#pragma once

#include <cstddef>

/// The heap that modules of this framework share. They hand this table to each other, so its order is fixed.
struct ZyMemoryFunctions
{
    void* (*allocate)(std::size_t size);
    void (*release)(void* block);
    void* (*reallocate)(void* block, std::size_t size);
    void (*firstHook)();
    void (*secondHook)();
};

/// The table in use. ZyLibrary::ShakeHands replaces it with another module's before the first use.
extern ZyMemoryFunctions zyMemoryFunctions;

/// Throws "Out of memory.".
void* ZyAllocate(std::size_t size);
/// Throws "NULL cannot be released." for a null pointer.
void ZyFree(void* block);
/// Size 0 releases the block and a null pointer allocates one, both through the table.
void* ZyReallocate(void* block, std::size_t size);
