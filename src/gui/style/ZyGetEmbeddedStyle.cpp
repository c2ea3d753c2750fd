#include "gui/style/ZyGetEmbeddedStyle.h"

// The assembler copies the file at once, where the compiler would take seconds for a list of a million numbers.
asm(".pushsection .rodata\n"
    ".globl zyEmbeddedStyleBegin, zyEmbeddedStyleEnd\n"
    ".hidden zyEmbeddedStyleBegin, zyEmbeddedStyleEnd\n"
    "zyEmbeddedStyleBegin:\n"
    ".incbin \"" ZY_EMBEDDED_STYLE "\"\n"
    "zyEmbeddedStyleEnd:\n"
    ".popsection");

extern "C" __attribute__((visibility("hidden"))) const std::byte zyEmbeddedStyleBegin[], zyEmbeddedStyleEnd[];

std::span<const std::byte> ZyGetEmbeddedStyle() { return {+zyEmbeddedStyleBegin, +zyEmbeddedStyleEnd}; }
