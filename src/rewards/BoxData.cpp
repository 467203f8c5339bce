#include "rewards/BoxData.h"

REGISTER(ShopBoxUIInfo) {
    FIELDS(particlesColor, particlesSizeMin, particlesSizeMax, BackgroundSprite);
}
REGISTER(BoxData) {
    FIELDS(category, icon, shopUIInfo, boxMdl, runtimeAnimatorController, FxOpen, FxGolden, light, MtGolden);
}
REGISTER(BoxDatabase) {
    FIELDS(resources);
}
