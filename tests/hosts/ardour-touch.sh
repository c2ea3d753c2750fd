#!/usr/bin/env bash
# In a real host, whose editors of VST 2 plug-ins have a thread of their own, a user drags a knob, a generator and an
# envelope while their automation is in Touch mode. All are recorded, and play back as they were drawn.
# usage: ardour-touch.sh TEST_EFFECT, which ends with 77 where the host or openbox isn't installed
set -euo pipefail
command -v openbox xdotool >/dev/null || exit 77
here=$(dirname "$(realpath "$0")")
. "$here/find-ardour.sh"
bundle=$(realpath "$1")

home=$(mktemp -d)
end_all() {
    kill $(jobs -p)
    wait
    rm -rf "$home"
} 2>/dev/null
trap end_all EXIT
export HOME=$home XDG_CONFIG_HOME=$home/.config XDG_CACHE_HOME=$home/.cache LXVST_PATH=$home/.vst
# With a style whose texts are as wide everywhere, each control has its place.
export XDG_DATA_DIRS=$(dirname "$bundle")/steady:/usr/local/share:/usr/share

. "$here/until-true.sh"

mkdir -p "$home/.vst" "$home/.vst3" "$XDG_CONFIG_HOME/$ardour"
cp -r "$bundle" "$home/.vst3"
library=$home/.vst3/ZyTestEffect.vst3/Contents/x86_64-linux/ZyTestEffect.so
touch -d '1 hour ago' "$library" # Older than what the scanner writes about it.
ln "$library" "$home/.vst/ZyTestEffect.so"
"/usr/lib/$ardour"/ardour-vst3-scanner -f "$home/.vst3/ZyTestEffect.vst3" >"$home/log"
"/usr/lib/$ardour"/ardour-vst-scanner -f "$home/.vst/ZyTestEffect.so" >>"$home/log"

run_step() {
    timeout 240 "$ardour-lua" "$here/ardour-touch.lua" "$1" "$home/session" | tee "$home/output"
    grep -q "^done: $1" "$home/output"
}
run_step make

# The session opens with both editors beside each other.
python3 - "$home/session/mix.ardour" <<'END'
import sys, xml.etree.ElementTree as tree
session = tree.parse(sys.argv[1])
root = session.getroot()
extra = root.find("Extra")
extra = tree.SubElement(root, "Extra") if extra is None else extra
ui = tree.SubElement(extra, "UI")
for route in root.iter("Route"):
    for plugin in route.iter("Processor"):
        if plugin.get("type") in ("vst3", "lxvst"):
            place = 0 if plugin.get("type") == "vst3" else 1000
            tree.SubElement(ui, "Window", {"name": f"P-{route.get('id')}-{plugin.get('id')}", "visible": "1",
                                           "x-off": str(place), "y-off": "0", "x-size": "980", "y-size": "600",
                                           "custom-ui": "1"})
session.write(sys.argv[1])
END

start_desktop 2000x1400

# It begins without a question where it finds no sound system but the one that needs no device.
touch "$XDG_CONFIG_HOME/$ardour/.a${ardour#ardour}"
echo '<instant><no-memory-warning/></instant>' >"$XDG_CONFIG_HOME/$ardour/instant.xml"
echo '<Ardour><Config><Option name="hide-dummy-backend" value="0"/></Config></Ardour>' >"$XDG_CONFIG_HOME/$ardour/config"
cp -rs "/usr/lib/$ardour" "$home/lib"
find "$home/lib/backends" -type l ! -name '*dummy*' -delete
GTK_PATH=/etc/$ardour:/usr/lib/$ardour ARDOUR_DATA_PATH=/usr/share/$ardour ARDOUR_CONFIG_PATH=/etc/$ardour \
    ARDOUR_DLL_PATH=$home/lib "/usr/lib/$ardour"/ardour-[0-9]* "$home/session/mix.ardour" >>"$home/log" 2>&1 &
host=$!

find_window 'mix - Ardour'
find_window 'Track 1: ZyTestEffect'
find_window 'Track 2: ZyTestEffect'
has_editors() { [ "$(find_window '^ZyTestEffect$' | wc -l)" = 2 ]; }
until_true has_editors
sleep 2 # They are laid out.
press_in_host() { xdotool windowactivate --sync "$(find_window 'mix - Ardour' | head -1)" key "$1"; }

press_in_host space
drag() { # EDITOR X Y STEP_X STEP_Y
    local step
    xdotool mousemove --window "$1" "$2" "$3" sleep 0.1 mousedown 1
    for step in {1..8}; do
        xdotool mousemove --window "$1" $(($2 + step * $4)) $(($3 + step * $5)) sleep 0.05
    done
    xdotool sleep 0.3 mouseup 1 sleep 0.3
}
for editor in $(find_window '^ZyTestEffect$'); do
    drag "$editor" 22 47 0 -10
    drag "$editor" 165 337 10 0
    drag "$editor" 719 397 0 -9
done
kill -0 "$host" # It has crashed here.

press_in_host space
touch "$home/drawn"
press_in_host ctrl+s
until_true test "$home/session/mix.ardour" -nt "$home/drawn"
kill "$host"
wait "$host" || true
run_step play
