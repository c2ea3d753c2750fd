# For the trials in other people's hosts: waits until a command succeeds. A host may need more than a minute to
# start on a busy machine; after four it shows what that and the host have said, which lies in the folder $home.
until_true() {
    local end=$((SECONDS + 240))
    while ((SECONDS < end)); do
        "$@" >"$home/last" 2>&1 && return
        sleep 0.1
    done
    echo "It never came about: $*" >&2
    cat "$home/last" "$home/log" >&2
    return 1
}
# Prints the windows with that title. The search fails where some window ends meanwhile, such as a tip.
find_window() {
    until_true xdotool search --onlyvisible --name "$1" && cat "$home/last"
}
# Starts a screen of that size, as in 800x600, and its window manager. A window that came before that might never get
# the keys.
start_desktop() {
    Xvfb -displayfd 3 -nolisten tcp -noreset -screen 0 "$1x24" 3>"$home/display" 2>>"$home/log" &
    until_true test -s "$home/display"
    DISPLAY=:$(<"$home/display")
    export DISPLAY
    openbox >/dev/null 2>&1 &
    until_true xdotool get_desktop
}
