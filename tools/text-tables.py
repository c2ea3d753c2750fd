#!/usr/bin/env python3
"""Writes the character tables that the build takes from Unicode data: text-tables.py FOLDER"""
import hashlib
import sys
import unicodedata
from pathlib import Path

# The names of stored files compare by these data for good, so they must not grow with the installed Unicode version.
unicode = unicodedata.ucd_3_2_0

# Python's codec, the names in order of preference, and the bytes that have another character or none (U+FFFD).
code_pages = [
    ("koi8_r", ["KOI8-R"]),
    ("koi8_u", ["KOI8-U", "KOI8-RU"]),
    ("iso8859_2", ["ISO-8859-2", "latin2", "iso-ir-101"]),
    ("iso8859_3", ["ISO-8859-3", "latin3", "iso-ir-109"]),
    ("iso8859_4", ["ISO-8859-4", "latin4", "iso-ir-110"]),
    ("iso8859_5", ["ISO-8859-5", "cyrillic", "iso-ir-144"]),
    ("iso8859_6", ["ISO-8859-6", "ISO-8859-6-I", "ECMA-114", "ASMO-708", "arabic", "iso-ir-127"]),
    ("iso8859_7", ["ISO-8859-7", "ECMA-118", "greek", "iso-ir-126"], dict.fromkeys([0xA4, 0xA5, 0xAA], "\uFFFD")),
    ("iso8859_8", ["ISO-8859-8", "ISO 8859-8-I", "iso-ir-138", "hebrew"],
     {0xAF: "\u203E", 0xFD: "\uFFFD", 0xFE: "\uFFFD"}),
    ("iso8859_9", ["ISO-8859-9", "iso-ir-148", "latin5"]),
    ("iso8859_10", ["ISO-8859-10", "iso-ir-157", "latin6", "ISO-8859-10:1992"]),
    ("iso8859_13", ["ISO-8859-13"]),
    ("iso8859_14", ["ISO-8859-14", "iso-ir-199", "latin8", "iso-celtic"]),
    ("iso8859_16", ["ISO-8859-16", "iso-ir-226", "latin10"]),
    ("cp850", ["IBM850", "CP850"]),
    ("cp874", ["IBM874", "CP874"]),
    ("cp866", ["IBM866", "CP866"]),
    ("cp1250", ["windows-1250", "CP1250"]),
    ("cp1251", ["windows-1251", "CP1251"]),
    ("cp1252", ["windows-1252", "CP1252", "ISO-8859-1"]),
    ("cp1253", ["windows-1253", "CP1253"]),
    ("cp1254", ["windows-1254", "CP1254"]),
    ("cp1255", ["windows-1255", "CP1255"]),
    ("cp1256", ["windows-1256", "CP1256"]),
    ("cp1257", ["windows-1257", "CP1257"]),
    ("cp1258", ["windows-1258", "CP1258"]),
    ("mac_roman", ["Apple Roman"]),
    ("hp_roman8", ["roman8", "hp-roman8"], dict.fromkeys(range(0x80, 0xA0), "\uFFFD")),
]


def base_letters():
    """Every composed letter with its letter without diacritics, in ascending order."""
    hangul = range(0xAC00, 0xD7A4)  # Syllables are no letters. Only newer Pythons take them apart.
    for code in [*range(0xC0, hangul.start), *range(hangul.stop, 0xFB4F)]:
        parts = unicode.decomposition(chr(code)).split()
        if len(parts) > 1 and not parts[0].startswith("<") and code != 0x344:
            yield f"{{{code:#06x}, {ord(unicode.normalize('NFD', chr(code))[0]):#06x}}},"


def code_page(codec, names, changes={}):
    """The names, and the characters of the bytes from 0x80 on."""
    characters = [changes.get(byte) or bytes([byte]).decode(codec, "replace") for byte in range(0x80, 0x100)]
    name_texts = ", ".join(f'u"{name}"' for name in names)
    character_texts = "".join(f"\\x{ord(character):04X}" for character in characters)
    return f'{{{{{name_texts}}}, u"{character_texts}"}},'


def write(path, lines, digest):
    """Fails where Python's data have changed: names and texts that are already stored must keep their meaning."""
    table = ("\n".join(lines) + "\n").encode("ascii")
    if hashlib.sha256(table).hexdigest() != digest:
        sys.exit(f"Python {sys.version.split()[0]} makes another {path.name} than the versions before it.")
    path.write_bytes(table)


def main(folder):
    write(Path(folder, "ZyBaseLetters.inc"), base_letters(),
          "e47f7884082d9f009d570f9c51b57f6487f28c6d12db5930080102b1c2199f1b")
    write(Path(folder, "ZyCodePages.inc"), (code_page(*page) for page in code_pages),
          "e4f4e6babf5c8c6e5a62c6814acce64321a0391b70c5d13f4c39c09dc84c6e27")


if __name__ == "__main__":
    main(sys.argv[1])
