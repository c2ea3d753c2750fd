#!/usr/bin/env bash
# Paints the pages that show the style, and compares them with the pictures of tests/data/gallery, or renews those:
#
#     pictures.sh compare|renew PATH_OF_GALLERY FOLDER_OF_STYLES
#
# To accept what changed: cmake --build build/release --target renew_gallery_pictures
set -euo pipefail
action=$1 gallery=$2 styles=$3
accepted=$(dirname "$(realpath "$0")")/../../tests/data/gallery
painted=$(dirname "$gallery")/pictures
mkdir -p "$painted"

# The letters of Inter change with its version, and with FreeType's. Those of DejaVu Sans are the same everywhere.
python3 - "$styles" "$painted" <<'END'
import struct, sys, zlib
from pathlib import Path
from xml.etree import ElementTree

styles, painted = map(Path, sys.argv[1:])
for name in "Default.zyrf", "Large.zyrf":
    data = (styles / name).read_bytes()
    resources = 12 + struct.unpack_from("<I", data, 4)[0]
    definition = ElementTree.fromstring(zlib.decompress(data[12:resources]))
    for font in definition.find("fonts"):
        ElementTree.SubElement(font, "face", name="DejaVu Sans", bold=str(int("Medium" in font.get("id"))))
    index = zlib.compress(ElementTree.tostring(definition))
    header = struct.pack("<III", 0, len(index), len(data) - resources)
    (painted / name).write_bytes(header + index + data[resources:])
END

"$gallery" --page Icons --picture "$painted/icons.png" --style "$painted/Default.zyrf"
"$gallery" --page States --picture "$painted/states.png" --style "$painted/Default.zyrf"
"$gallery" --page States --picture "$painted/states-large.png" --style "$painted/Large.zyrf"
"$gallery" --page States --picture "$painted/states-200.png" --style "$painted/Default.zyrf" --size 200

result=0
for name in icons.png states.png states-large.png states-200.png; do
    if [ "$action" = renew ]; then
        cp "$painted/$name" "$accepted/$name"
    elif ! count=$(compare -metric AE -fuzz 1.5% "$painted/$name" "$accepted/$name" "$painted/changes-$name" 2>&1); then
        echo "$painted/$name has $count different pixels, red in changes-$name beside it." >&2
        echo "If that is intended, build the target renew_gallery_pictures." >&2
        result=1
    fi
done
exit $result
