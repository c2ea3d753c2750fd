#include "core/ZyMemoryFunctions.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

#include <cstdlib>

ZyMemoryFunctions zyMemoryFunctions{ZyAllocate, ZyFree, ZyReallocate, [] {}, [] {}};

namespace
{
void* Check(void* block)
{
    if (!block)
        throw ZyException(ZyTranslate("Out of memory."));
    return block;
}
} // namespace

void* ZyAllocate(std::size_t size) { return Check(std::malloc(size)); }

void ZyFree(void* block)
{
    if (!block)
        throw ZyException("NULL cannot be released.");
    std::free(block);
}

void* ZyReallocate(void* block, std::size_t size)
{
    if (size == 0)
    {
        if (block)
            zyMemoryFunctions.release(block);
        return nullptr;
    }
    return block ? Check(std::realloc(block, size)) : zyMemoryFunctions.allocate(size);
}
