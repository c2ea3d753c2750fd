"""Copies a style file, but writes its texts in DejaVu Sans: steady_style.py SOURCE TARGET

The letters of Inter change with its version, and with FreeType's. Tests that know pixels or places need others.
"""
import struct
import sys
import zlib
from pathlib import Path
from xml.etree import ElementTree


def main(source, target):
    data = Path(source).read_bytes()
    resources = 12 + struct.unpack_from("<I", data, 4)[0]
    definition = ElementTree.fromstring(zlib.decompress(data[12:resources]))
    for font in definition.find("fonts"):
        ElementTree.SubElement(font, "face", name="DejaVu Sans", bold=str(int("Medium" in font.get("id"))))
    index = zlib.compress(ElementTree.tostring(definition))
    header = struct.pack("<III", 0, len(index), len(data) - resources)
    Path(target).write_bytes(header + index + data[resources:])


main(*sys.argv[1:])
