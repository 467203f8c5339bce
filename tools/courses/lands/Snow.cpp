#include "../Land.h"
#include "../Plants.h"

const Land& TheLand() {
    static const Land snow = {
        .name = "snow",
        .plants = {fir, fir, fir, rock},
        .low = rock,
        .smallThings = {pebbles, tuft},
        .backdrop = {{FarFir, 130, 24, 56, 0.8f, 1.5f}, {Peak, 18, 62, 80, 1.2f, 2.5f}},
    };
    return snow;
}
