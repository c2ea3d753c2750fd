#!/usr/bin/env bash
# A checkout that has been built and then copied or moved can be configured again, and keeps what was set.
set -euo pipefail
sources=$(realpath "$(dirname "$0")/..")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
unset SUDO_USER DOAS_USER
cd "$folder"

mkdir -p first/tools
cp "$sources/CMakePresets.json" first
cp "$sources/tools/prepare" first/tools
touch first/packages.txt
cat >first/CMakeLists.txt <<'END'
cmake_minimum_required(VERSION 3.25)
project(Checkout LANGUAGES NONE)
set(INSIDE "" CACHE PATH "")
set(OUTSIDE "" CACHE PATH "")
file(WRITE ${CMAKE_BINARY_DIR}/built "${INSIDE} ${OUTSIDE}")
END
configure() { (cd "$1" && tools/prepare build && cmake --preset dev "${@:2}" >/dev/null); }
expect() { [ "$(<"$1/build/dev/built")" = "$2" ] || { echo "$1 has: $(<"$1/build/dev/built")" >&2 && exit 1; }; }

configure first -DINSIDE="$folder/first/sdk" -DOUTSIDE="$folder/first-sdk"
cp -r first "a & [копия]"
rm first/build/dev/built
configure "a & [копия]"
expect "a & [копия]" "$folder/a & [копия]/sdk $folder/first-sdk"
[ ! -e first/build/dev/built ] || { echo "The copy builds into the original." >&2 && exit 1; }
mv "a & [копия]" moved
ln -s moved "a & [копия]"
(cd moved && cmake --preset dev >/dev/null) # Now CMake names it by both.
rm "a & [копия]"
mv moved again
configure again
expect again "$folder/again/sdk $folder/first-sdk"

# After a clock that was wrong, and after a power cut, it can still be built.
touch -d "2 hours" again/CMakeLists.txt
touch -d "2 minutes ago" again/build/dev/lost
configure again
cmake --build again/build/dev >/dev/null
[ ! -e again/build/dev/lost ] || { echo "An empty file is left." >&2 && exit 1; }

# Root may build where nothing belongs to it, as containers do, but not by somebody's sudo.
[ "$(id -u)" = 0 ] || exit 0
chown -R nobody again
configure again
if SUDO_USER=nobody configure again 2>refusal; then exit 1; fi
grep -q "without sudo" refusal
