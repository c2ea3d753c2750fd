#!/usr/bin/env python3
"""Writes the character tables that the build takes from the Unicode character database: text-tables.py FOLDER"""
import sys
import unicodedata
from pathlib import Path

# The names of stored files compare by these data for good, so they must not grow with the installed Unicode version.
unicode = unicodedata.ucd_3_2_0


def base_letters():
    """Every composed letter with its letter without diacritics, in ascending order; Hangul syllables are no letters."""
    for code in range(0xC0, 0xFB4F):
        parts = unicode.decomposition(chr(code)).split()
        if len(parts) > 1 and not parts[0].startswith("<") and code != 0x344:
            yield f"{{{code:#06x}, {ord(unicode.normalize('NFD', chr(code))[0]):#06x}}},"


def main(folder):
    Path(folder, "ZyBaseLetters.inc").write_text("\n".join(base_letters()) + "\n", encoding="ascii")


if __name__ == "__main__":
    main(sys.argv[1])
