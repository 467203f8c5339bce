#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "promotions/offers/PromoSetComponent.h"

namespace Corvalen::PromoSystem {

/// A part of an offer's layout that shows something by its name, also from a pack that isn't here yet.
///
///     <image keepAspect="true"><SpriteAssetComponent assetBundleName="promo_welcome" assetName="promo_welcome"/></image>
class AssetComponent : public Component, public IReloadableComponent {
public:
    std::string assetName, assetBundleName;  // without a pack it is the game's own
    bool onEnable = true;                    // shows it by itself; else when somebody reloads it

    void SetAssetName(const std::string& value) { assetName = value; }
    void SetAssetBundleName(const std::string& value) { assetBundleName = value; }
    /// Its pack was asked for, and is here or can't be had.
    bool IsReady() const { return isReady; }

    void ReloadComponent() override;
    void OnEnable() override {
        if (onEnable) ReloadComponent();
    }

protected:
    /// What was there stays when there is nothing of that name.
    virtual void ShowAsset() = 0;

private:
    bool isReady = false;
};

/// A drawing, in the image beside it.
class SpriteAssetComponent final : public AssetComponent {
    void ShowAsset() override;
};

/// A copy of a layout, below it.
class TemplateAssetComponent final : public AssetComponent {
    void ShowAsset() override;

    NotCloned<Ref<SceneObject>> shown;
};

}  // namespace Corvalen::PromoSystem
