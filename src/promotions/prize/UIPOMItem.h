#pragma once

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "promotions/prize/PomDisplayComponent.h"

/// A product that the prize promotion asks for: how many of it the player has, and a button that sells it.
class UIPOMItem final : public Component {
public:
    Ref<ImageView> background, icon;
    Ref<RectPlace> progressBar;  // as wide as it is full
    Ref<Text> progessBarValue, contents, oldPriceText, priceText;
    Ref<SceneObject> redLine, ownedRoot;
    Ref<Button> bt;
    Ref<ClipPlayer> completedAnimation;

    Event<> OnAnimationEnded;

    void Setup(const Orv_Pom::PomPromoItem& item, const POMBundleContainer::UIPOMItemData& look);
    void RefreshPrice();
    /// Fills what has been added since it was drawn last, and then raises the event.
    void RefreshData();
    void PlayDisappearAnimation() { completedAnimation->Restart("ShopPOMItemDisappear"); }
    /// The promotion is over.
    void OnDeactivate();

private:
    Routine Fill(int from, int to);
    void Draw(float owned);
    void ShowOwned(bool isComplete);

    Orv_Pom::PomPromoItem itemData;
    std::string product;  // that brings it
    int progessBarLastValue = 0;
};
