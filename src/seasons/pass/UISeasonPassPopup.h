#pragma once

#include "core/visual/CountdownShower.h"
#include "engine/canvas/ImageView.h"
#include "menu/doors/Purchases.h"
#include "seasons/pass/SeasonItemsListAdapter.h"
#include "seasons/pass/SpeedUpNote.h"
#include "ui/screens/UIObject.h"

/// Offers the pass: what it is; or, for who has come some way, the prizes that it brings at once.
class UISeasonPassPopup final : public UIPopup {
public:
    Ref<Text> tfDescription, tfTop, tfPre, tfPost, tfRank, tfPrice;
    Ref<ImageView> prizeImage, rankGlow, rankImg;
    Ref<SceneObject> loading, plainGroup, scrollerGroup, rankReachedGroup, timerGroup;
    Ref<Button> btBuy;
    Ref<CountdownShower> countdown;
    Ref<SeasonItemsListAdapter> scroller;
    Ref<SpeedUpNote> speedUp;

    /// Dressed for how far the player is.
    static void Offer();
    /// With a text of its own; empty for the usual one.
    static void OfferWithPrizes(const std::string& descriptionTag);

    // After it was shown
    void SetupTexts(const std::string& descriptionTag);
    void SetPrizesScrollerEnabled(bool on);
    void SetRankReachedEnabled(bool on);

    void Signal_OnBuyRelease();
    void Signal_OnInfoRelease();

    void InvokeShowStart() override;

private:
    void OnSeasonStatusChanged();
    void OnThemeLoaded(const std::string& pack, SeasonBundleData& look);
    void ShowTheme(const SeasonBundleData* look);
    void ShowPrice();
};
