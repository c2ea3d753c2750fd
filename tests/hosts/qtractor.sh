#!/usr/bin/env bash
# A real host's scanner lists the plug-in in each format that the host takes. On a screen at 200 % the host doubles the
# editor, and that has one size however often it opens. What the user changes in it is saved with the project, and comes
# back. Undo gives an effect the values that it had before the user chose another slot.
# usage: qtractor.sh BUNDLE EXAMPLE_PLUGIN SEQUENCER, which ends with 77 where the host or openbox isn't installed
set -euo pipefail
scanner=$(find /usr/lib -name qtractor_plugin_scan -print -quit)
[ -n "$scanner" ] && command -v openbox >/dev/null || exit 77

get_library() { echo "$(realpath "$1")/Contents/x86_64-linux/$(basename "$1" .vst3).so"; }
library=$(get_library "$1")
example=$(get_library "$2")
formats=VST2
! grep -qa VST3 "$scanner" || formats+=' VST3' # Debian 12's doesn't know it.
for format in $formats; do
    found=$(QT_QPA_PLATFORM=offscreen timeout 240 "$scanner" <<<"$format:$library")
    echo "$found"
    [[ $found == VST?([23])"|ZyQuorlith|2:2|"*"|0x"@(5a795172|bce825d8) ]]
done

home=$(mktemp -d)
end_all() {
    kill -9 "${qtractor:-}" || true # It would ask whether to save.
    kill $(jobs -p)                 # JACK has to take itself off its list.
    wait
    rm -rf "$home"
} 2>/dev/null
trap end_all EXIT
cp "$3" "$home/sequencer.so" # To preload it: that takes no path with a blank.
export HOME=$home XDG_CONFIG_HOME=$home/.config XDG_CACHE_HOME=$home/.cache XDG_RUNTIME_DIR=$home
export JACK_DEFAULT_SERVER=zyquorlith-$$ JACK_NO_AUDIO_RESERVATION=1

. "$(dirname "$(realpath "$0")")/until-true.sh"

start_desktop 2560x1600
xrdb -merge <<<"Xft.dpi: 192"
# It may write to a host that was just killed. If it died of that, its name would stay on JACK's list, which holds eight.
(trap '' PIPE && exec jackd -n "$JACK_DEFAULT_SERVER" -r -d dummy) >"$home/log" 2>&1 &
until_true test -S "/dev/shm/jack_${JACK_DEFAULT_SERVER}_$(id -u)_0"

mkdir -p "$XDG_CONFIG_HOME/rncbc.org"
printf '[Program]\nVersion=0.9.31\n[Plugins]\nOpenEditor=true\n' >"$XDG_CONFIG_HOME/rncbc.org/Qtractor.conf"
write_project() { # FORMAT LIBRARY [PARAMETER...]
    effect=$(basename "$2" .so)
    cat >"$home/mix.qtr" <<END
<!DOCTYPE qtractorSession>
<session version="Qtractor 0.9.31" name="mix">
 <properties><directory>$home</directory><sample-rate>48000</sample-rate></properties>
 <devices><audio-engine>
  <audio-bus mode="duplex" name="Master"><channels>2</channels></audio-bus>
 </audio-engine></devices>
 <tracks><track type="audio" name="Track">
  <properties><input-bus>Master</input-bus><output-bus>Master</output-bus></properties>
  <plugins><plugin type="$1">
   <filename>$2</filename><index>0</index><label>$effect</label><activated>1</activated>
   <params>${*:3}</params>
  </plugin></plugins>
 </track></tracks>
</session>
END
}
start_host() {
    LD_PRELOAD=$home/sequencer.so qtractor "$home/mix.qtr" >"$home/log" 2>&1 &
    qtractor=$!
    host=$(find_window '/mix.qtr' | tail -1)
}
end_host() {
    kill -9 "$qtractor"
    until_true is_closed '/mix.qtr' # Its window outlives it for a moment.
}
open_editor() {
    xdotool mousemove --window "$host" 373 361 click --repeat 2 --delay 50 1
    timeout 20 xdotool search --sync --onlyvisible --name "^$effect$"
}
in_editor() { xdotool windowactivate --sync "$(find_window "^$effect - ")" "$@"; } # The host's window around it.
has_size() { xdotool search --onlyvisible --name "^$effect$" getwindowgeometry | tee /dev/stderr | grep -q "Geometry: $1$"; }
is_closed() { ! xdotool search --onlyvisible --name "$1" && ! grep -q 'X Error' "$home/last"; }

# The project holds the state as a zlib stream in another one, behind its length and in Base64. The slots come last.
has_saved() { # TEXT, which stands in the state
    xdotool windowactivate --sync "$host" key ctrl+s
    python3 - "$home/mix.qtr" "$1" <<'END'
import base64, sys, xml.etree.ElementTree, zlib
chunk = xml.etree.ElementTree.parse(sys.argv[1]).find(".//config").text
chunk = zlib.decompress(base64.b64decode(chunk)[4:])
state = zlib.decompressobj().decompress(chunk[chunk.index(b"\x78\xda"):])
settings = state.partition(b"<Preset")[0].decode()
assert sys.argv[2] in settings, settings
END
}
rename() { # Adds to the name that is there.
    until_true open_editor
    until_true has_size 1600x900
    # Keys may overtake a click that the window manager looks at first.
    in_editor mousemove --window "$(find_window '^ZyQuorlith$')" 133 131 click 1 sleep 1 key End type "$1"
    xdotool key Return
}
choose_slot_b() {
    in_editor mousemove --window "$(find_window "^$effect$")" 270 585 click 1
    has_saved 'parameterClip="1" parameterGain="0"'
}
undo() {
    xdotool windowactivate --sync "$host" key ctrl+z
    has_saved 'parameterClip="0" parameterGain="-12"'
}

for format in $formats; do
    write_project "$format" "$library"
    start_host
    for _ in {1..10}; do
        until_true open_editor
        until_true has_size 1600x900
        in_editor key alt+F4
        until_true is_closed '^ZyQuorlith$'
    done

    rename ' takes'
    until_true has_saved 'NameOverride="Lead vocal takes"'
    end_host
    start_host
    rename ' 1 to 3'
    until_true has_saved 'NameOverride="Lead vocal takes 1 to 3"'
    end_host

    write_project "$format" "$example" '<param index="0">0.25</param>' '<param index="1">0</param>'
    start_host
    until_true open_editor
    until_true has_size 1600x600
    until_true choose_slot_b
    until_true undo
    end_host
done
