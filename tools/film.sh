#!/usr/bin/env bash
# Plays a match and makes the README's film of it: docs/pictures/match.webp. Needs the Debian package "webp".
set -e
cd "$(dirname "$0")/.."
source tools/setup.sh
command -v img2webp > /dev/null || { echo 'Please install the package "webp".' >&2; exit 1; }

install_packages
configure build/play
cmake --build build/play --target journeys
FILM=1 build/play/bin/journeys --gtest_filter='MatchFilm*'
seconds=9
mapfile -t pictures < <(ls build/play/pictures/film/*.png | tail -n $((seconds * 12)))
img2webp -loop 0 -lossy -q 55 -m 6 -d 83 "${pictures[@]}" -o docs/pictures/match.webp
ls -l docs/pictures/match.webp
