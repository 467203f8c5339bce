#pragma once

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "promotions/prize/GolfPom.h"
#include "promotions/prize/PomBundle.h"

/// A product that the prize promotion asks for: how many of it the player has, and a button that sells it.
class UIPOMItem final : public Component {
public:
    Ref<ImageView> background, backgroundFooterGradient;
    Ref<SceneObject> container;  // its picture comes here
    Ref<RectPlace> progressBar;  // as wide as it is full
    Ref<Text> progessBarValue, contents, ownedText, oldPriceText, priceText;
    Ref<SceneObject> redLine;           // the old price, crossed out
    Ref<SceneObject> ownedRoot, stars;  // with all that is needed, and before
    Ref<SceneObject> disappearingParticles;
    Ref<Button> bt;
    Ref<ClipPlayer> completedAnimation, progressBarValueAnimation;

    Event<> OnAnimationEnded;

    void Setup(const Orv_Pom::PomPromoItem& item, const UIPOMItemData& look, SceneObject& content);
    void RefreshPrice();
    /// The player has more than was drawn last.
    bool IsBehind() const { return GolfPom::NumOwnedItems(itemData) > progessBarLastValue; }
    /// Fills what has been added since it was drawn last, and then raises the event.
    void RefreshData();
    void PlayDisappearAnimation();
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
