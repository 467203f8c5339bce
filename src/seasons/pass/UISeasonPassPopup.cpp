#include "seasons/pass/UISeasonPassPopup.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "content/downloads/SpriteManagers.h"
#include "core/text/Translation.h"
#include "engine/canvas/Button.h"
#include "rewards/Delivery.h"
#include "seasons/pass/SeasonManager.h"
#include "seasons/pass/UISeasonInfoPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonPassPopup, UIPopup) {
    FIELDS(tfDescription, tfTop, tfPre, tfPost, tfRank, tfPrice, prizeImage, rankGlow, rankImg, loading, plainGroup, scrollerGroup,
           rankReachedGroup, timerGroup, btBuy, countdown, scroller, speedUp);
    METHODS(Signal_OnBuyRelease, Signal_OnInfoRelease);
}

namespace {
constexpr const char* product = "season_pass";
}

// Opening

static bool IsWanted() {
    const SeasonManager& season = *SeasonManager::Instance();
    return season.State != SeasonState::INACTIVE && !season.IsPremiumUser();
}

void UISeasonPassPopup::Offer() {
    constexpr int lastRankOfBeginners = 4;
    if (SeasonManager::Instance()->Rank() > lastRankOfBeginners) return OfferWithPrizes("");
    if (IsWanted()) UIManager::Instance->Show<UISeasonPassPopup>();
}

void UISeasonPassPopup::OfferWithPrizes(const std::string& descriptionTag) {
    if (!IsWanted()) return;
    auto& popup = *UIManager::Instance->Show<UISeasonPassPopup>();
    popup.SetupTexts(descriptionTag);
    popup.SetPrizesScrollerEnabled(true);
    popup.SetRankReachedEnabled(true);
}

void UISeasonPassPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    SeasonManager& season = *SeasonManager::Instance();
    scrollerGroup->SetActive(false);
    SetRankReachedEnabled(false);
    const SeasonConfigData* config = season.Config();
    tfDescription->SetKey(config ? config->DescriptionTag : "battle_pass_unlock_rewards_now");
    tfRank->SetText(std::to_string(std::max(season.Rank() - 1, 0)));
    for (const auto& [text, key] : {std::pair(tfTop, "get_pass_rank_reached_top"), std::pair(tfPre, "get_pass_rank_reached_pre"),
                                    std::pair(tfPost, "get_pass_rank_reached_post")}) {
        text->SetKey(key);
        text->Object().SetActive(!text->GetText().empty());
    }
    ShowTheme(season.GetBundleData());
    if (auto* looks = SeasonDownloadManager::Get()) looks->OnBundleLoadedInRam.WhileActive(this, &UISeasonPassPopup::OnThemeLoaded);
    season.OnSeasonStatusChanged.WhileActive(this, &UISeasonPassPopup::OnSeasonStatusChanged);
    OnSeasonStatusChanged();
    ShowPrice();
    if (IPurchases* store = RoomAbove<IPurchases>()) store->OffersChanged.WhileActive(this, &UISeasonPassPopup::ShowPrice);
}

/// Over, or the pass has come from somewhere else: there is nothing to offer any more.
void UISeasonPassPopup::OnSeasonStatusChanged() {
    if (!IsWanted()) return UIManager::Instance->Hide(*this);
    const SeasonManager& season = *SeasonManager::Instance();
    speedUp->Show();
    timerGroup->SetActive(season.IsActive());
    if (season.IsActive()) countdown->SetRemainigTime(season.GetElapsedTimer());
}

void UISeasonPassPopup::OnThemeLoaded(const std::string& pack, SeasonBundleData& look) {
    const SeasonConfigData* season = SeasonManager::Instance()->Config();
    if (season && season->Package == pack) ShowTheme(&look);
}

void UISeasonPassPopup::ShowTheme(const SeasonBundleData* look) {
    loading->SetActive(!look);
    prizeImage->Object().SetActive(look != nullptr);
    if (!look) return;
    prizeImage->SetSprite(look->PassPopupImg.Get());
    rankImg->SetMaterial(look->RankIconMaterial);
    rankGlow->SetColor(look->PrizeRowRankGlowColor);
    tfRank->SetColor(look->ProgressBarRankTextColor);
}

// What it says

void UISeasonPassPopup::SetupTexts(const std::string& descriptionTag) {
    tfDescription->SetKey(descriptionTag.empty() ? "battle_pass_unlock_rewards_now" : descriptionTag);
}

void UISeasonPassPopup::SetRankReachedEnabled(bool on) {
    rankReachedGroup->SetActive(on);
    plainGroup->SetActive(!on);
}

/// The prizes of all ranks that the player has completed.
void UISeasonPassPopup::SetPrizesScrollerEnabled(bool on) {
    scrollerGroup->SetActive(on);
    if (!on) return;
    const SeasonManager& season = *SeasonManager::Instance();
    std::vector<UISeasonItemData> prizes;
    for (int rank = 0; rank < season.Rank(); rank++)
        if (const SeasonProgressionConfigData* row = season.RankRow(rank); row && row->premiumPrizeId > 0)
            prizes.push_back(SeasonItemDataFactory::OfRank(*row, PrizeType::PREMIUM1));
    scroller->Data.ResetItems(std::move(prizes));
}

// Buying

void UISeasonPassPopup::ShowPrice() {
    const IPurchases* store = RoomAbove<IPurchases>();
    const std::optional<IPurchases::Offer> offer = store ? store->Find(product) : std::nullopt;
    btBuy->SetInteractable(offer.has_value());
    tfPrice->SetText(offer ? offer->price : "...");
}

/// The season hears of it from the server, and this popup from the season.
void UISeasonPassPopup::Signal_OnBuyRelease() {
    if (!IsHiding()) RoomAbove<IPurchases>()->Checkout(product, [](Prizes&) {});
}

void UISeasonPassPopup::Signal_OnInfoRelease() {
    UIManager::Instance->Show<UISeasonInfoPopup>();
}
