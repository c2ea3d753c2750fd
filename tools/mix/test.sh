#!/usr/bin/env bash
# Measures what sox makes: test.sh PATH_OF_MIX
set -euo pipefail
mix=$1
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
unset DISPLAY
export HOME=$folder XDG_CONFIG_HOME=$folder

make() { sox -D -r "$2" -c "$3" -n -b 24 "$1.wav" "${@:4}"; } # NAME RATE CHANNELS EFFECTS...
make low 44100 2 synth 4 sine 55 gain -20
make high 96000 1 synth 4 sine 3520 gain -26
make nothing 48000 2 trim 0 4
make faint 48000 1 synth 4 sine 1000 gain -80
make blip 48000 1 synth 0.2 sine 1000 gain -20
make slow 2000 1 synth 4 sine 220 gain -20
make wide 48000 10 synth 1 sine 1000 gain -30
make note 48000 1 synth 1 sine 440 gain -10 pad 0 7
make hum 48000 1 synth 8 sine 50 gain -60
make ultrasound 96000 1 synth 4 sine 30000 gain -10
make tenth 48000 1 synth 4 sine 4800 gain -20
make border 48000 1 synth 4 sine 600 gain -20
make lowborder 8000 1 synth 4 sine 200 gain -20
make steps 48000 1 synth 4 sine 659.3 synth sine mix 740 gain -20
make rumble 48000 1 synth 4 sine 6 gain -20
make dull 8000 1 synth 4 pinknoise gain -10
sox -D -m note.wav hum.wav pauses.wav
sox -D -m high.wav ultrasound.wav bats.wav
sox low.wav low.aiff
flac -s low.wav
lame --quiet low.wav low.mp3
echo text >text.flac
head -c 300000 low.wav >cut.wav
python3 - <<'PYTHON'
import struct
wave = open("low.wav", "rb").read()
form, data = wave[12:wave.index(b"data")], wave[wave.index(b"data") + 8:]
unknown = b"\xff" * 4
sizes = b"ds64" + struct.pack("<IQQQI", 28, 0, len(data), 0, 0)
no_audio = b"JUNK" + struct.pack("<I", 60000) + b"\x00\x00\x7f\x00\x00\x7f\x00\x00\x81\x00\x00\x81" * 5000
open("long.wav", "wb").write(b"RF64" + unknown + b"WAVE" + sizes + form + b"data" + unknown + data + no_audio)
PYTHON

"$mix" --pictures pictures {low,high,nothing,faint,blip,slow,wide,pauses,bats,cut,long,tenth,border,lowborder,steps,rumble}.wav >output 2>&1
sox -V1 -D -n -r 48000 -b 16 -t wav - synth 4 sine 110 gain -20 | "$mix" --pictures piped /dev/stdin >>output 2>&1
if "$mix" "$folder" >>output 2>&1; then exit 1; fi
DISPLAY=/no/such/display "$mix" low.{aiff,flac,mp3} >>output 2>&1
if "$mix" --pictures pictures text.flac >>output 2>&1; then exit 1; fi
cat output

expect() {
    LC_ALL=C grep -qP "^$1$" output || { echo "No line like: $1" >&2 && exit 1; }
}
inTune='\([+-]?[0-5] cents\)'
for name in low.{wav,aiff,flac,mp3} long.wav; do
    expect "$name(\t-2\d\.\d){3}\t5[45]\.\d Hz A1 $inTune"
done
expect "high.wav(\t-2\d\.\d){3}\t35\d\d\.\d Hz A7 $inTune"
expect "bats.wav(\t\S+){3}\t35\d\d\.\d Hz A7 $inTune"
expect "pauses.wav(\t\S+){3}\t4[34]\d\.\d Hz A4 $inTune"
expect "tenth.wav(\t\S+){3}\t4800\.0 Hz D8 .*"
expect "border.wav(\t\S+){3}\t600\.0 Hz D5 .*"
expect "lowborder.wav(\t\S+){3}\t200\.0 Hz G3 .*"
expect "steps.wav(\t\S+){3}\t740\.0 Hz F#5 .*, 659\.3 Hz E5 .*"
expect "rumble.wav(\t\S+){3}\t"
expect "stdin(\t-2\d\.\d){3}\t1[01]\d\.\d Hz A2 $inTune"
expect 'nothing.wav(\tsilence){3}\t'
expect 'faint.wav(\t-8\d\.\d){2}\tbelow -70\t.*'
expect 'blip.wav(\ttoo short){3}\t(999|1000)\.\d Hz.*'
expect 'slow.wav(\t-){3}\t2[12]\d\.\d Hz A3.*'
expect 'slow.wav has no loudness.*'
expect 'wide.wav has 10 channels: only the first 8 .*'
expect 'cut.wav is cut off: only 1.1 s of its 4.0 s are there.'
expect '.* is a folder.*'
# The address sanitizer would end the program.
if ! grep -q __asan_init "$mix"; then
    cp low.aiff huge.aiff
    truncate -s 1T huge.aiff
    if "$mix" huge.aiff >>output 2>&1; then exit 1; fi
    expect "huge.aiff doesn't fit into the free memory.*"
fi
# Every tab shows the sound: its picture differs from that of a silent track of the same name.
"$mix" --pictures silent /dev/stdin <nothing.wav
for tab in spectrum sonogram collisions loudness; do
    [ -s piped/$tab.png ] && ! cmp -s {piped,silent}/$tab.png || { echo "No sound in $tab.png" >&2 && exit 1; }
done
# Its sonogram is full up to the oldest row, however slowly that rises.
"$mix" --pictures dull dull.wav
for name in dull silent; do convert $name/sonogram.png -crop 600x2+210+130 +repage rgb:$name.top; done
! cmp -s {dull,silent}.top || { echo "The sonogram isn't full" >&2 && exit 1; }
settings="$folder/Tarvelon/Tarvelon ZyQuorlith"
mkdir -p "$settings"
echo '<StyleConfiguration Style="Large"/>' >"$settings/Style.cfg"
"$mix" --pictures large /dev/stdin <nothing.wav
! cmp -s {large,silent}/spectrum.png || { echo 'The style "Large" is missing' >&2 && exit 1; }
rm "$settings/Style.cfg"
"$mix" --manual manual low.wav
[ -s manual/ZyQuorlith_documentation.htm ] && [ -s manual/images/ZyQuorlith.png ] || { echo "No manual" >&2 && exit 1; }
expect '.*text.flac: Could not load flac file.'

# With its display it ends, too.
Xvfb -displayfd 1 -nolisten tcp -noreset -screen 0 1024x768x24 >display 2>/dev/null & server=$!
until read -r number <display; do kill -0 $server; sleep 0.1; done
export DISPLAY=:$number
"$mix" low.wav >lost 2>&1 & shown=$!
# The host's window, and in it the editor.
until [ "$(xdotool search --onlyvisible --name ZyQuorlith 2>/dev/null | wc -l)" -ge 2 ]; do
    kill -0 $shown || { cat lost >&2 && exit 1; }
    sleep 0.1
done
kill $server
if wait $shown; then exit 1; fi
grep -x 'The display has ended.' lost
