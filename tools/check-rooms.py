#!/usr/bin/env python3
"""Fails when a source file includes a header of a room that its own room may not use.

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
        for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
            included = re.match(r'\s*#\s*include\s+"([^"]+)"', line)
            other = included and room_of(included[1], uses)
            if other and other not in reachable(own, uses):
                wrong.append(f"{file}:{number}: {own} may not use {other}")
    print("\n".join(wrong) or f"{len(uses)} rooms include only what they may")
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1], sys.argv[2:]))
