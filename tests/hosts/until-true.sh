# For the trials in other people's hosts: waits until a command succeeds. After a minute it shows what that and the host
# have said, which lies in the folder $home.
until_true() {
    local end=$((SECONDS + 60))
    while ((SECONDS < end)); do
        "$@" >"$home/last" 2>&1 && return
        sleep 0.1
    done
    echo "It never came about: $*" >&2
    cat "$home/last" "$home/log" >&2
    return 1
}
