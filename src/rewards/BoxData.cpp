#include "rewards/BoxData.h"

REGISTER(ShopBoxUIInfo) {
    Field("particlesColor", &ShopBoxUIInfo::particlesColor);
    Field("particlesSizeMin", &ShopBoxUIInfo::particlesSizeMin);
    Field("particlesSizeMax", &ShopBoxUIInfo::particlesSizeMax);
    Field("BackgroundSprite", &ShopBoxUIInfo::BackgroundSprite);
}
REGISTER(BoxData) {
    Field("category", &BoxData::category);
    Field("icon", &BoxData::icon);
    Field("shopUIInfo", &BoxData::shopUIInfo);
    Field("boxMdl", &BoxData::boxMdl);
    Field("runtimeAnimatorController", &BoxData::runtimeAnimatorController);
    Field("FxOpen", &BoxData::FxOpen);
    Field("FxGolden", &BoxData::FxGolden);
    Field("light", &BoxData::light);
    Field("MtGolden", &BoxData::MtGolden);
}
REGISTER(BoxDatabase) {
    Field("resources", &BoxDatabase::resources);
}
