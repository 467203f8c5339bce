#include "promotions/offers/AssetComponent.h"

#include "engine/canvas/ImageView.h"
#include "engine/objects/Layout.h"
#include "promotions/offers/Beside.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(AssetComponent) {
    FIELDS(assetName, assetBundleName, onEnable);
    METHODS(SetAssetName, SetAssetBundleName);
}
REGISTER(SpriteAssetComponent, AssetComponent) {}
REGISTER(TemplateAssetComponent, AssetComponent) {}

namespace Corvalen::PromoSystem {

void AssetComponent::ReloadComponent() {
    if (assetName.empty() || !PromoManager::Instance()) return;
    PromoManager::Instance()->delegates.delivery->LoadGameAsset(assetBundleName, [self = Ref<AssetComponent>(this)] {
        if (!self) return;
        self->ShowAsset();
        self->isReady = true;
    });
}

void SpriteAssetComponent::ShowAsset() {
    if (Sprite* sprite = Sprite::Find(assetName)) Beside<ImageView>(*this).SetSprite(sprite);
}

void TemplateAssetComponent::ShowAsset() {
    SceneObject* copy = Layout::Create(assetName, &Object());
    if (!copy) return;
    if (*shown) (*shown)->Destroy();
    *shown = copy;
}

}  // namespace Corvalen::PromoSystem
