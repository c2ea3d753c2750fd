#!/usr/bin/env bash
# Measures tones that sox makes: test.sh PATH_OF_MIX
set -euo pipefail
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

sox -D -n -r 44100 -b 24 -c 2 "$folder/low.wav" synth 4 sine 55 gain -20
sox -D -n -r 96000 -b 16 -c 1 "$folder/high.wav" synth 4 sine 3520 gain -26
sox -D -n -r 48000 -b 16 -c 2 "$folder/nothing.wav" trim 0 1
"$1" "$folder"/{low,high,nothing}.wav | tee "$folder/table"

expect() {
    grep -qP "^$1$" "$folder/table" || { echo "No row like: $1" >&2 && exit 1; }
}
expect 'low.wav(\t-2\d\.\d){3}\t5[45]\.\d Hz A1 \([+-]?[0-5] cents\).*'
expect 'high.wav(\t-2\d\.\d){3}\t35\d\d\.\d Hz A7 \([+-]?[0-5] cents\).*'
expect 'nothing.wav(\tsilence){3}\t'
