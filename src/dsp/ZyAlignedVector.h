/*
 * Gives std::vector storage that begins on a 64-byte boundary, through an allocator without state.
 */
#pragma once

#include <cstddef>
#include <new>
#include <vector>

/// Memory that begins where the widest vector instructions want it.
template <typename T>
struct ZyAlignedAllocator
{
    using value_type = T;
    static constexpr std::align_val_t alignment{64};

    ZyAlignedAllocator() = default;
    template <typename Other>
    ZyAlignedAllocator(const ZyAlignedAllocator<Other>&)
    {}

    T* allocate(std::size_t count) { return static_cast<T*>(::operator new(count * sizeof(T), alignment)); }
    // Needs the same alignment as in allocate: aligned new pairs only with aligned delete.
    void deallocate(T* memory, std::size_t) { ::operator delete(memory, alignment); }

    // Any allocator may free what another allocated, so vectors can hand over their memory.
    friend bool operator==(const ZyAlignedAllocator&, const ZyAlignedAllocator&) { return true; }
};

template <typename T>
using ZyAlignedVector = std::vector<T, ZyAlignedAllocator<T>>;
