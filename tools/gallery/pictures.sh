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

"$gallery" --page Icons --picture "$painted/icons.png" --style "$styles/Default.zyrf"
"$gallery" --page States --picture "$painted/states.png" --style "$styles/Default.zyrf"
"$gallery" --page States --picture "$painted/states-large.png" --style "$styles/Large.zyrf"
"$gallery" --page States --picture "$painted/states-200.png" --style "$styles/Default.zyrf" --size 200

# How many colour values differ by more than 3 of 255: that much depends on the version of librsvg. What ImageMagick
# calls fuzz is another thing in each of its versions.
count_changes() {
    python3 - "$@" <<'END'
import subprocess, sys

old, new = (subprocess.run(["convert", name, "-depth", "8", "pam:-"], check=True, stdout=subprocess.PIPE).stdout
            for name in sys.argv[1:])
print(sum(abs(a - b) > 3 for a, b in zip(old, new)) + abs(len(old) - len(new)))
END
}

result=0
for name in icons.png states.png states-large.png states-200.png; do
    if [ "$action" = renew ]; then
        cp "$painted/$name" "$accepted/$name"
        continue
    fi
    count=$(count_changes "$painted/$name" "$accepted/$name")
    if [ "$count" != 0 ]; then
        compare "$painted/$name" "$accepted/$name" "$painted/changes-$name" || true
        echo "$painted/$name has $count different values, red in changes-$name beside it." >&2
        echo "If that is intended, build the target renew_gallery_pictures." >&2
        result=1
    fi
done
exit $result
