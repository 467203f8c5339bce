#!/usr/bin/env bash
# Brings the shots that bots play up to date. Run it when a course, a club or the ball has changed; holes can be named by their numbers.
set -e
cd "$(dirname "$0")/.."
source tools/setup.sh

configure build/play
cmake --build build/play --target record_shots assets
holes=("$@")
[ ${#holes[@]} -gt 0 ] || mapfile -t holes < <(python3 - << 'END'
import json
sheets = json.load(open("assets/sheets/courses.json"))
for sheet in ("holes", "newHoles", "shootoutHoles"):
    for hole in sheets[sheet]:
        if hole["difficulty"] > 0 and hole["minClientVersion"] == 0:
            print(hole["id"])
END
)
printf '%s\n' "${holes[@]}" | xargs -P "$(nproc)" -I HOLE build/play/bin/record_shots build/play/assets assets/data/shots HOLE
