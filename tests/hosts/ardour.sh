#!/usr/bin/env bash
# A real host finds the plug-in in both formats, and a session with it on several tracks survives saving and reopening.
# Its automation steps through presets while no editor is open. Mono tracks are heard and treated alike in both formats.
# usage: ardour.sh BUNDLE SIDE_CHAIN_EFFECT, which ends with 77 where the host isn't installed
set -euo pipefail
here=$(dirname "$(realpath "$0")")
. "$here/find-ardour.sh"
bundle=$(realpath "$1")
effect=$(realpath "$2")

home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
export HOME=$home XDG_CONFIG_HOME=$home/.config XDG_CACHE_HOME=$home/.cache LXVST_PATH=$home/.vst

mkdir "$home/.vst" "$home/.vst3"
cp -r "$bundle" "$effect" "$home/.vst3"
for library in "$home"/.vst3/*/Contents/x86_64-linux/*.so; do
    # The host hides a plug-in that is not older than what the scanner wrote about it.
    touch -d '1 hour ago' "$library"
    ln "$library" "$home/.vst"
done

scan() { # SCANNER PLUGIN EXPECTED...
    local output
    output=$("/usr/lib/$ardour/$1" -f -v "$2")
    for text in "${@:3}"; do
        grep -qF "$text" <<<"$output" || { echo "$1 did not find: $text" && echo "$output" && exit 1; }
    done
}
scan ardour-vst3-scanner "$home/.vst3/ZyQuorlith.vst3" 'name="ZyQuorlith" vendor="Tarvelon"' 'n_inputs="2" n_outputs="2"'
scan ardour-vst-scanner "$home/.vst/ZyQuorlith.so" 'name="ZyQuorlith" creator="Tarvelon"' 'n_inputs="2" n_outputs="2"'
scan ardour-vst3-scanner "$home/.vst3/ZySideChainEffect.vst3" 'n_inputs="2" n_outputs="2"'
scan ardour-vst-scanner "$home/.vst/ZySideChainEffect.so" 'n_inputs="4" n_outputs="2"'

mkdir -p "$XDG_CONFIG_HOME/Tarvelon"
echo "<presets>$(printf '<preset name="P" NameOverride="%s"/>' First Second Third Fourth)</presets>" \
    >"$XDG_CONFIG_HOME/Tarvelon/ZyQuorlithpresets.xml"

for step in save reopen automate widen; do
    timeout 240 "$ardour-lua" "$here/ardour.lua" $step "$home/session" | tee "$home/output"
    grep -q "^done: $step" "$home/output"
done

# The session holds each state as a zlib stream in Base64, behind a header in one of the formats.
python3 - "$home/session/mix.ardour" <<'END'
import base64, re, sys, xml.etree.ElementTree, zlib
chunks = [base64.b64decode(chunk.text) for chunk in xml.etree.ElementTree.parse(sys.argv[1]).iter("chunk")]
states = [zlib.decompressobj().decompress(chunk[chunk.index(b"\x78\xda"):]) for chunk in chunks]
names = [re.search(b'NameOverride="(.*?)"', state)[1] for state in states]
assert names == [b"Third"] * 4, names
END
