#!/usr/bin/env python3
"""Fails when a source file includes a header of a room that its own room may not use, and when a header has a global
function without the prefix "Zy".

usage: check-rooms.py SOURCE_FOLDER ROOM:USED[,USED...] ...
"""
import re
import sys
from pathlib import Path


def reachable(room, uses):
    seen, waiting = set(), [room]
    while waiting:
        current = waiting.pop()
        if current not in seen:
            seen.add(current)
            waiting += uses[current]
    return seen


def room_of(path, rooms):
    return max((room for room in rooms if path.startswith(room + "/")), key=len, default=None)


def find_bare_functions(header):
    """Formatted code begins each declaration outside of classes at the margin."""
    outside = re.sub(r"^namespace.*?^} // namespace", "", header, flags=re.M | re.S)
    return re.findall(r"^[\w\[][\w:<>,&*\[\] ]*[ &*](?!Zy)([A-Z]\w*)\(", outside, flags=re.M)


def main(source, entries):
    uses = {}
    for entry in entries:
        room, _, used = entry.partition(":")
        uses[room] = [name for name in used.split(",") if name]
    wrong = []
    for file in sorted(Path(source).rglob("*")):
        if file.suffix not in (".h", ".cpp"):
            continue
        own = room_of(str(file.relative_to(source)), uses)
        if own is None:
            wrong.append(f"{file} lies in no room, so nothing builds it")
            continue
        text = file.read_text(encoding="utf-8")
        if file.suffix == ".h":
            wrong += [f"{file}: {name} lacks the prefix Zy" for name in find_bare_functions(text)]
        for number, line in enumerate(text.splitlines(), 1):
            included = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
            other = included and room_of(included[1], uses)
            if other and other not in reachable(own, uses):
                wrong.append(f"{file}:{number}: {own} may not use {other}")
    print("\n".join(wrong) or f"{len(uses)} rooms include only what they may, and their global functions have the prefix")
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1], sys.argv[2:]))
