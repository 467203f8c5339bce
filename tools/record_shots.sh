#!/usr/bin/env bash
# Brings the shots that bots play up to date. Run it when a course, a club or the ball has changed; holes can be named by their numbers.
set -e
cd "$(dirname "$0")/.."
source tools/setup.sh

configure build/play
cmake --build build/play --target record_shots assets
holes=("$@")
[ ${#holes[@]} -gt 0 ] || holes=(1001 1002 1003 1004 1005 1101 2001 2002 2003 2101 3001 3002 3003 3101 7001 7002 7003 7101 4001 4002 4003 4005)
printf '%s\n' "${holes[@]}" | xargs -P "$(nproc)" -I HOLE build/play/bin/record_shots build/play/assets assets/data/shots HOLE
