#!/usr/bin/env bash
# tells_how_it_ended.sh CLIENT SERVICE: ends the program in every bad way, on several of its screens. Each start has to
# report how the one before it ended, once, and nothing of one that ended in order.
set -euo pipefail
shopt -s nullglob
client=$1 service=$2
export SDL_VIDEODRIVER=offscreen
# The program itself has to notice its crash, not the sanitiser. That one ends it when it gets no memory.
export ASAN_OPTIONS=detect_leaks=0:handle_segv=0:handle_abort=0:abort_on_error=1
no_memory=OUT_OF_MEMORY
grep -q __asan_init "$client" && no_memory=SIGNAL_6

folder=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null; wait; rm -rf "$folder"' EXIT
port=$((10000 + $$ % 3000 * 3)) # others may run this test beside us, and the other ones take those from 20000 on
printf '{"auth_port": %d, "game_port": %d}' $port $((port + 1)) >"$folder/settings.json"
"$service" --state="$folder/state.json" --build-settings="$folder/settings.json" >"$folder/service.log" 2>&1 &

user=$folder/user crash=$folder/user/crash
reports=0 code= screen=

fail() {
    echo "$*"
    tail -n 30 "$folder/log" "$user/logs/velmo.log"
    exit 1
}
until_found() { # until_found PATTERN FILE
    for ((i = 0; i < 900; ++i)); do
        grep -qs "$1" "$2" && return
        sleep 0.1
    done
    fail "No $1 within 90 s."
}

# The present run has reported the last one's end, if that was a bad one.
check_report() {
    local found=("$crash"/coda/*.json)
    [ -z "$code" ] || reports=$((reports + 1))
    [ ${#found[@]} = $reports ] || fail "There are ${#found[@]} reports, rather than $reports, after ${code:-a good end}."
    [ -z "$code" ] || grep -q "\"code_name\":\"$code\",\"message\":\"[^\"]*$screen" "${found[-1]}" ||
        fail "Not $code at $screen: $(cut -c 1-600 "${found[-1]}")"
}

# run SCREEN DEATH CODE [OPTION...]: starts the program, and ends it so once it shows that screen. CODE is what the next
# start has to call it.
run() {
    "$client" --user-data="$user" --build-settings="$folder/settings.json" --no-whitelist \
        --resources="$(dirname "$client")/content" "${@:4}" >"$folder/log" 2>&1 &
    local program=$!
    until_found "\"pid\":$program,.*\"schermata\":\"[^\"]*$1" "$crash/sessione.json"
    check_report
    screen=$1 code=$3
    case $2 in
        freeze)
            until_found '"in_corso":true' "$crash/blocco_$program.json"
            kill -KILL $program
            ;;
        itself) ;;
        memory) prlimit --pid $program --as=1 ;;
        power) # what was written last isn't on the disk
            kill -KILL $program
            : >"$crash/sessione.json"
            screen=
            ;;
        *) kill -s "$2" $program ;;
    esac
    wait $program 2>/dev/null || true
}

selection=(--user=guest --pass=guest --live-test-slot=3)
world=(--user=guest --pass=guest)

run login_ui KILL CHIUSURA_ANOMALA
run char_select_ui SEGV SIGNAL_11 "${selection[@]}"
run in_gioco ABRT SIGNAL_6 "${world[@]}"
run login_ui itself SIGNAL_6 --crash-test=abort
run login_ui freeze GIOCO_FERMO --crash-test=blocca
run fase freeze GIOCO_FERMO "${world[@]}" --crash-test=blocca # on its way into the world
run in_gioco memory $no_memory "${world[@]}"
run login_ui power CHIUSURA_ANOMALA
run char_select_ui KILL CHIUSURA_ANOMALA "${selection[@]}"
run login_ui TERM ""
run login_ui TERM ""
