#!/usr/bin/env bash
# ends_in_order.sh CLIENT SERVICE: starts the program itself, and ends it from outside on each of its first screens.
set -euo pipefail
set -m # or the programs wouldn't hear Ctrl+C
client=$1 service=$2
export SDL_VIDEODRIVER=offscreen ASAN_OPTIONS=detect_leaks=0 # the video driver's own would count

folder=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null; wait; rm -rf "$folder"' EXIT
port=$((20000 + $$ % 10000)) # others may run this test beside us
printf '{"auth_port": %d, "game_port": %d}' $port $((port + 1)) >"$folder/settings.json"

log=$folder/service.log
"$service" --state="$folder/state.json" --build-settings="$folder/settings.json" >"$log" 2>&1 &

# try SIGNAL LINE [OPTION...]: sends the signal once the log has such a line.
try() {
    local signal=$1 line=$2 code=0 user=$folder/user
    rm -rf "$user"
    "$client" --user-data="$user" --build-settings="$folder/settings.json" --no-whitelist "${@:3}" >"$folder/log" 2>&1 &
    local program=$!
    for ((i = 0; i < 300; ++i)); do
        grep -qs "$line" "$user/logs/velmo.log" && break
        sleep 0.1
    done
    kill -s "$signal" $program
    wait $program || code=$?
    if [ $i = 300 ] || [ $code != 0 ] || ! grep -q '"clean_shutdown": true' "$user/lastrun.json"; then
        echo "SIG$signal after '$line' ended with code $code, $((i / 10)) s after the start:"
        cat "$folder/log" "$log"
        exit 1
    fi
}

try TERM "Lastrun state saved"
try HUP "Lastrun state saved"
try INT "Already in SELECT phase" --user=guest --pass=guest --live-test-slot=3
try TERM "Phase changed to: 5" --user=guest --pass=guest
