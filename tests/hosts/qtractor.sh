#!/usr/bin/env bash
# A real host's scanner lists the plug-in in each format that the host takes. On a screen at 200 % the host doubles the
# editor, and that has one size however often it opens. What the user changes in it is saved with the project, and comes
# back.
# usage: qtractor.sh BUNDLE SEQUENCER, which ends with 77 where the host or openbox isn't installed
set -euo pipefail
scanner=$(find /usr/lib -name qtractor_plugin_scan -print -quit)
[ -n "$scanner" ] && command -v openbox >/dev/null || exit 77

library=$(realpath "$1")/Contents/x86_64-linux/ZyQuorlith.so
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
cp "$2" "$home/sequencer.so" # To preload it: that takes no path with a blank.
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
write_project() { # With the plug-in in that format.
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
   <filename>$library</filename><index>0</index><label>ZyQuorlith</label><activated>1</activated>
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
    timeout 20 xdotool search --sync --onlyvisible --name '^ZyQuorlith$'
}
in_editor() { xdotool windowactivate --sync "$(find_window '^ZyQuorlith - ')" "$@"; } # The host's window around it.
has_size() { xdotool search --onlyvisible --name '^ZyQuorlith$' getwindowgeometry | tee /dev/stderr | grep -q "Geometry: $1$"; }
is_closed() { ! xdotool search --onlyvisible --name "$1" && ! grep -q 'X Error' "$home/last"; }

# The key may come to nothing while the editor's window becomes active. It waits before it is pressed again: an editor
# that is about to close would leave it to the host's own window.
close_editor() {
    is_closed '^ZyQuorlith$' && return
    if ((SECONDS >= next_press)); then
        in_editor key alt+F4
        next_press=$((SECONDS + 10))
    fi
    return 1
}

# The project holds the state as a zlib stream in another one, behind its length and in Base64.
has_saved() {
    xdotool windowactivate --sync "$host" key ctrl+s
    python3 - "$home/mix.qtr" "$1" <<'END'
import base64, re, sys, xml.etree.ElementTree, zlib
chunk = xml.etree.ElementTree.parse(sys.argv[1]).find(".//config").text
chunk = zlib.decompress(base64.b64decode(chunk)[4:])
state = zlib.decompressobj().decompress(chunk[chunk.index(b"\x78\xda"):])
name = re.search(b'NameOverride="(.*?)"', state)[1].decode()
assert name == sys.argv[2], name
END
}
rename() { # Adds to the name that is there.
    until_true open_editor
    until_true has_size 1600x900
    # Keys may overtake a click that the window manager looks at first.
    in_editor mousemove --window "$(find_window '^ZyQuorlith$')" 133 131 click 1 sleep 1 key End type "$1"
    xdotool key Return
}

for format in $formats; do
    write_project "$format"
    start_host
    for _ in {1..10}; do
        until_true open_editor
        until_true has_size 1600x900
        next_press=0
        until_true close_editor
    done

    rename ' takes'
    until_true has_saved 'Lead vocal takes'
    end_host
    start_host
    rename ' 1 to 3'
    until_true has_saved 'Lead vocal takes 1 to 3'
    end_host
done
