#!/usr/bin/env bash
# Photographs the holes that the cards of the tiers show, each from its best side, into assets/photos. Run it when one of them looks different.
# With names, only those: tools/photograph_lands.sh jungle cliffs
set -e
cd "$(dirname "$0")/.."
source tools/setup.sh
configure build/play
cmake --build build/play --target photograph_hole

wanted=" $* "
failed=0
photograph() {  # NAME HOLE from X Y Z to X Y Z: the camera, and what is in the middle of the picture
    local name=$1
    shift
    [ "$wanted" = "  " ] || [[ "$wanted" = *" $name "* ]] || return 0
    echo "$name"
    build/play/bin/photograph_hole 720x600 "assets/photos/$name.jpg" "$@" > /dev/null 2>&1 || { echo "$name: there is no picture of $1" >&2; failed=1; }
}

photograph meadow       forest_windmill    from -5 4.5 6    to 3 1 22
photograph meadow_pro   forest_old_bridge  from -5 5 9      to 2 .4 23
photograph dunes        desert_oasis       from 4 4 6       to -1 .6 30
photograph dunes_pro    desert_canyon      from 1 5 1       to 1.5 2.5 18
photograph glacier      snow_frozen_lake   from -4 4.5 4    to 3 .4 30
photograph glacier_pro  snow_icefall       from -1 5 14     to 6 1.6 34
photograph jungle       jungle_river       from 5 5 4       to -1 .6 24
photograph cliffs       cliffs_lighthouse  from 9 12.5 9     to -1 5.2 29
photograph sakura       sakura_koi         from 6 5.5 4     to -1.2 .9 21
exit $failed
