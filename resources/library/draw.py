#!/usr/bin/env python3
"""Draws the pictures that are built into the library, as a resource pack: draw.py FOLDER writes ZyLibraryPack.inc"""
import math
import struct
import sys
from pathlib import Path

text, blue, red, yellow = (0xE9, 0xE6, 0xE1), (0x57, 0xBA, 0xF0), (0xFF, 0x6B, 0x5E), (0xF2, 0xB8, 0x4B)

letters = {
    "M": [[(0, 1), (0, 0), (0.5, 0.6), (1, 0), (1, 1)]],
    "S": [[(1, 0.1), (0.8, 0), (0.2, 0), (0, 0.25), (0.2, 0.45), (0.8, 0.55), (1, 0.75), (0.8, 1), (0.2, 1), (0, 0.9)]],
    "B": [[(0, 0.5), (0, 0), (0.7, 0), (0.9, 0.25), (0.7, 0.5), (0, 0.5), (0, 1), (0.8, 1), (1, 0.75), (0.7, 0.5)]],
    "0": [[(0, 0), (1, 0), (1, 1), (0, 1), (0, 0)]],
    "1": [[(0, 0.3), (0.6, 0), (0.6, 1)]],
    "2": [[(0, 0), (1, 0), (1, 0.5), (0, 0.5), (0, 1), (1, 1)]],
    "3": [[(0, 0), (1, 0), (1, 1), (0, 1)], [(0, 0.5), (1, 0.5)]],
    "4": [[(0, 0), (0, 0.5), (1, 0.5)], [(1, 0), (1, 1)]],
    "5": [[(1, 0), (0, 0), (0, 0.5), (1, 0.5), (1, 1), (0, 1)]],
    "6": [[(1, 0), (0, 0), (0, 1), (1, 1), (1, 0.5), (0, 0.5)]],
    "7": [[(0, 0), (1, 0), (0.4, 1)]],
    "8": [[(0, 0), (1, 0), (1, 1), (0, 1), (0, 0)], [(0, 0.5), (1, 0.5)]],
    "9": [[(1, 0.5), (0, 0.5), (0, 0), (1, 0), (1, 1), (0, 1)]],
}

# The response of a filter from the lowest frequency, 0, to the highest, 1; levels go from -1 to 1.
filters = {
    "bandpass": lambda x: 0.5 - 24 * (x - 0.5) ** 2,
    "highpass": lambda x: 0.4 - 20 * max(0.5 - x, 0) ** 2,
    "highshelf": lambda x: 0.6 * math.tanh(8 * (x - 0.5)),
    "lowpass": lambda x: 0.4 - 20 * max(x - 0.5, 0) ** 2,
    "lowshelf": lambda x: -0.6 * math.tanh(8 * (x - 0.5)),
    "highslope": lambda x: 1.6 * max(x - 0.5, 0),
    "lowslope": lambda x: 1.6 * max(0.5 - x, 0),
    "notch": lambda x: 0.5 - 1.4 * math.exp(-(((x - 0.5) / 0.07) ** 2)),
    "allpass": lambda x: 0,
    "peak": lambda x: 1.4 * math.exp(-(((x - 0.5) / 0.13) ** 2)) - 0.6,
}


def get_distance(x, y, line):
    """From a point to the nearest one on a line of several points."""
    distances = []
    for (ax, ay), (bx, by) in zip(line, line[1:]):
        dx, dy = bx - ax, by - ay
        share = min(max(((x - ax) * dx + (y - ay) * dy) / ((dx * dx + dy * dy) or 1), 0), 1)
        distances.append(math.hypot(x - ax - share * dx, y - ay - share * dy))
    return min(distances)


def draw(width, height, lines, color, thickness=1.5, footer=b""):
    """The lines as an uncompressed 32-bit TGA file, top row first."""
    pixels = bytearray()
    for y in range(height):
        for x in range(width):
            distance = min(get_distance(x + 0.5, y + 0.5, line) for line in lines)
            alpha = min(max(thickness / 2 + 0.5 - distance, 0), 1)
            pixels += bytes([*reversed(color), round(255 * alpha)])
    return struct.pack("<xxB9xHHBB", 2, width, height, 32, 0x28) + pixels + footer


def place(shape, left, top, width, height):
    return [[(left + x * width, top + y * height) for x, y in line] for line in shape]


def get_pictures():
    """The element, the name and the file of each."""
    footer = bytes(8) + b"TRUEVISION-XFILE.\0"
    bars = [[(5 + 5.5 * i, 27), (5 + 5.5 * i, 27 - height)] for i, height in enumerate([9, 20, 14, 6, 11])]
    yield "resource", "logo", draw(32, 32, bars, blue, 3, footer)
    for name, color in ("Mute", red), ("Solo", yellow), ("Bypass", blue):
        for state in 0, 1:
            letter = place(letters[name[0]], 2.5, 2, 6, 7)
            yield "resourceMultiBand", f"MultiBand{name}{state}", draw(11, 11, letter, color if state else text, 1.5, footer)
    for name, response in filters.items():
        curve = [(x, 8 - 6 * min(max(response((x - 2) / 22), -1), 1)) for x in range(2, 25)]
        yield "resourceEq", f"Eq{name}", draw(26, 16, [curve], text)
    ring = [(9.5 + 8 * math.cos(angle / 8 * math.pi), 9.5 + 8 * math.sin(angle / 8 * math.pi)) for angle in range(17)]
    for number in ["", *map(str, range(1, 11))]:
        left = 9.5 - (len(number) * 5 - 2) / 2
        digits = [line for i, digit in enumerate(number) for line in place(letters[digit], left + 5 * i, 6.5, 3, 6)]
        yield "resourceEq", f"Eqeqpoint{number}", draw(19, 19, [ring, *digits], text, 1.2)


def main(folder):
    index, data = "", b""
    for element, name, picture in get_pictures():
        index += f'<{element} id="{name}" offset="{len(data)}" size="{len(picture)}"/>\n'
        data += picture
    index = f"<solution><resources>\n{index}</resources></solution>\n".encode()
    pack = struct.pack("<III", 0, len(index), len(data)) + index + data
    Path(folder, "ZyLibraryPack.inc").write_text(",".join(map(str, pack)) + "\n", encoding="ascii")


if __name__ == "__main__":
    main(sys.argv[1])
