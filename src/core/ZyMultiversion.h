#pragma once

/// Put before a function with heavy loops: the compiler makes a second version of it for processors with wide vectors,
/// and the loader picks the one that the machine can run. Thread and address checks can't follow that choice.
#if defined(__clang__) || defined(__SANITIZE_THREAD__) || defined(__SANITIZE_ADDRESS__)
#define ZY_MULTIVERSION
#else
#define ZY_MULTIVERSION __attribute__((target_clones("default", "arch=x86-64-v3")))
#endif
