#include "../Land.h"
#include "../Plants.h"

const Land& TheLand() {
    static const Land forest = {
        .name = "forest",
        .plants = {roundTree, blossomTree, roundTree, fir, roundTree, fir, bush},
        .smallThings = {tuft, tuft, Blossom("white"), tuft, Blossom("yellow"), tuft, Blossom("red-light"), tuft, Blossom("purple-light")},
        .backdrop = {{FarTree, 45, 26, 50, 1, 1.8f}, {FarFir, 70, 25, 56, 0.8f, 1.5f}, {Peak, 16, 64, 80, 1.1f, 2.2f}},
        .isGrassy = true,
    };
    return forest;
}
