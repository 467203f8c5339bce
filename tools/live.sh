#!/usr/bin/env bash
# Plays the developers' game beside your editor: after each change it is built, and comes back with the page that was open.
# Screens, texts and sheets take about two seconds, code about ten. Ends with the game.
set -e
cd "$(dirname "$0")/.."
source tools/setup.sh

install_packages
configure build/play
home=$PWD/build/play/live
mkdir -p "$home"
server= game=

stop() { [ -z "$1" ] || { kill "$1" && wait "$1"; } 2> /dev/null || true; }
trap 'stop "$game"; stop "$server"' EXIT

build() { cmake --build build/play --target golf_dev practice_server assets; }
# What the server has read: it must begin anew when that is another one.
servers_files() { stat -L -c %Y build/play/bin/practice_server build/play/lib/libpractice.so build/play/assets/config/*; }
start() {
    if [ "$(servers_files)" != "$known" ]; then
        stop "$server"
        known=$(servers_files)
        : > "$home/address"
        build/play/bin/practice_server "$home" > "$home/address" &
        server=$!
        until [ -s "$home/address" ]; do kill -0 $server && sleep 0.05; done
    fi
    read -r -a place < "$home/address"
    build/play/bin/golf_dev "${place[@]}" --data "$home/player" "$@" &
    game=$!
}
changed() { [ -n "$(find assets src server tools CMakeLists.txt -newer "$home/built" -type f -print -quit)" ]; }

touch "$home/built"
build
start "$@"
while kill -0 $game 2> /dev/null; do
    sleep 0.2
    changed || continue
    touch "$home/built"
    build || continue  # the fault stands in the terminal; the game goes on as it was
    stop "$game"
    start "$@"
done
