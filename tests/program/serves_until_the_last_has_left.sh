#!/usr/bin/env bash
# serves_until_the_last_has_left.sh SERVICE: people who come at the same time share a practice service. One of them is
# killed, and the other plays on; then he leaves too.
set -euo pipefail
service=$1
folder=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$folder"' EXIT

play() {
    exec 9>>"$folder/players"
    flock --shared 9
    "$service" --for-all="$folder" --state="$folder/state.json" 9>&- && cp "$folder/server.json" "$folder/$1" && exec sleep 300
}
is_served() { (exec 3<>"/dev/tcp/127.0.0.1/$port") 2>/dev/null; }
until_true() {
    for ((i = 0; i < 300; ++i)); do
        "$@" && return
        sleep 0.1
    done
    echo "Not within 30 s: $*"
    cat "$folder/service.log"
    exit 1
}
is_gone() { ! is_served; }

play first &
first=$!
play second &
second=$!
until_true test -s "$folder/first" -a -s "$folder/second"
cmp "$folder/first" "$folder/second"
port=$(grep -o '"auth_port":[0-9]*' "$folder/first" | grep -o '[0-9]*$')
is_served

kill -KILL $first
sleep 1
is_served || { echo "It ended with the first of them."; exit 1; }
kill $second
until_true is_gone
