#!/usr/bin/env bash
# A real host's scanner lists the VST 2.4 plug-in.
# usage: qtractor.sh BUNDLE, which ends with 77 where the host isn't installed
set -euo pipefail
scanner=$(find /usr/lib -name qtractor_plugin_scan -print -quit)
[ -n "$scanner" ] || exit 77

library=$(realpath "$1")/Contents/x86_64-linux/ZyQuorlith.so
found=$(QT_QPA_PLATFORM=offscreen timeout 60 "$scanner" <<<"VST2:$library")
echo "$found"
[[ $found == "VST|ZyQuorlith|2:2|"*"|0x5a795172" ]]
