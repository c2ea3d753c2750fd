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
