#!/usr/bin/env bash
# A real host finds the plug-in in both formats, and a session with it on several tracks survives saving and reopening.
# usage: ardour.sh BUNDLE, which ends with 77 where the host isn't installed
set -euo pipefail
command -v ardour7-lua >/dev/null || exit 77
here=$(dirname "$(realpath "$0")")
bundle=$(realpath "$1")

home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export HOME=$home XDG_CONFIG_HOME=$home/.config XDG_CACHE_HOME=$home/.cache LXVST_PATH=$home/.vst
export LD_LIBRARY_PATH=/usr/lib/ardour7

mkdir "$home/.vst" "$home/.vst3"
cp -r "$bundle" "$home/.vst3"
library=$home/.vst3/ZyQuorlith.vst3/Contents/x86_64-linux/ZyQuorlith.so
# The host hides a plug-in that is not older than what the scanner wrote about it.
touch -d '1 hour ago' "$library"
ln "$library" "$home/.vst/ZyQuorlith.so"

scan() { # SCANNER PLUGIN EXPECTED...
    local output
    output=$("/usr/lib/ardour7/$1" -f -v "$2")
    for text in "${@:3}"; do
        grep -qF "$text" <<<"$output" || { echo "$1 did not find: $text" && echo "$output" && exit 1; }
    done
}
scan ardour-vst3-scanner "$home/.vst3/ZyQuorlith.vst3" 'name="ZyQuorlith" vendor="Tarvelon"' 'n_inputs="2" n_outputs="2"'
scan ardour-vst-scanner "$home/.vst/ZyQuorlith.so" 'name="ZyQuorlith" creator="Tarvelon"' 'n_inputs="2" n_outputs="2"'

for step in save reopen; do
    timeout 100 ardour7-lua "$here/ardour.lua" $step "$home/session" | tee "$home/output"
    grep -q "^done: $step" "$home/output"
done
