#pragma once

#include <cstdlib>
#include <new>

/// How often the current thread has allocated or freed. Include this in one source file of a test program only: it
/// replaces the program's operators new and delete. They are not inlined, or the compiler takes them for mismatched.
thread_local int allocationCount = 0;

[[gnu::noinline]] void* operator new(std::size_t size, std::align_val_t alignment)
{
    ++allocationCount;
    void* memory = nullptr;
    if (posix_memalign(&memory, static_cast<std::size_t>(alignment), size) != 0)
        throw std::bad_alloc();
    return memory;
}
[[gnu::noinline]] void* operator new(std::size_t size)
{
    return operator new (size, std::align_val_t{__STDCPP_DEFAULT_NEW_ALIGNMENT__});
}
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    ++allocationCount;
    return std::malloc(size);
}

[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    ++allocationCount;
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept { operator delete(memory); }
void operator delete(void* memory, std::align_val_t) noexcept { operator delete(memory); }
void operator delete(void* memory, std::size_t, std::align_val_t) noexcept { operator delete(memory); }
