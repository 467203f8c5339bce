#include "luckyshot/UILuckyShotInGamePage.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "luckyshot/LuckyShotManager.h"
#include "menu/doors/Purchases.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UILuckyShotInGamePage, UIPage) {
    FIELDS(Prizes, tfSeries, tfOwned, AbTestMainText, AbTestRibbonText, AbTestRibbon, NoShotsContent, tfPrice, tfNextFree, btShot, Badge,
           EndLabel, SpinAnimation);
    METHODS(Signal_OnBtQuitRelease, Signal_OnBtGoldenShotRelease);
}

namespace {

constexpr const char* goldenShot = "golden_shot_0";

const ProductData* Offer() {
    return ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(goldenShot);
}

int OwnedShots() {
    return PlayerData::Instance()->UserProducts->GetLuckyShotsOwned();
}

}  // namespace

void UILuckyShotInGamePage::OnStart() {
    UserProducts::changeLuckyShotDelegate().Once(this, &UILuckyShotInGamePage::OnShotsChanged);
}

void UILuckyShotInGamePage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    quitting = isTurning = false;
    const std::optional<int> free = LuckyShotManager::Instance()->Game().PlayedFreeShot();
    if (free) {
        // The free prizes are still on it
        if (*free >= 0 && *free < static_cast<int>(Prizes.size())) Prizes[static_cast<size_t>(*free)]->SetAchieved(true);
        Start(TurnToGolden());
    } else {
        UIPrizeLuckyShot::ShowAll(Prizes);
        UpdateContent();
    }
    if (AppStateManager* state = AppStateManager::Instance()) state->SetOverridingState(StateManager::State::Lucky_Shot, "LuckyShotPopup");
}

void UILuckyShotInGamePage::InvokeHideEnd() {
    UIPage::InvokeHideEnd();
    if (AppStateManager* state = AppStateManager::Instance()) state->RemoveOverridingState();
}

void UILuckyShotInGamePage::PlayShowSound() {
    GameSounds::Play("window_in", 0.5f);
}

void UILuckyShotInGamePage::UpdateContent() {
    const LuckyShotManager* manager = LuckyShotManager::Instance();
    if (!manager || !Object().IsActive()) return;
    const bool isFree = manager->IsFreeShotAvailable(), isOver = !isFree && manager->AvailablePrizes() < 1;
    const int owned = OwnedShots();
    const ProductData* offer = RoomAbove<IPurchases>() ? Offer() : nullptr;
    const std::string amount = std::to_string(offer ? offer->Amount : 0);
    waitsForShot = !isFree && !isOver && owned < 1;
    tfSeries->SetKey(isFree ? "lucky_shot" : "lucky_shot_golden");
    Badge->SetActive(owned > 0);
    tfOwned->SetText(std::to_string(owned));

    btShot->Object().SetActive(!isOver);
    EndLabel->SetActive(isOver);
    btShot->SetInteractable(!waitsForShot || offer);
    const bool hasRibbon = manager->LuckyShotButtonHasBadge();
    AbTestMainText->SetText(isFree                       ? Translation::Text("button_free")
                            : hasRibbon || !waitsForShot ? Translation::Text("menu_play")
                                                         : Translation::Text("lucky_shot_x_shots", {{"$", amount}}));
    AbTestRibbon->SetActive(waitsForShot && offer && hasRibbon);
    AbTestRibbonText->SetText(Translation::Text("lucky_shot_x_shots_2", {{"$", amount}}));
    NoShotsContent->SetActive(waitsForShot && offer);
    if (offer) tfPrice->SetText(std::to_string(offer->PurchasePrice));
    tfNextFree->Object().SetActive(!isFree && owned < 1);
}

Routine UILuckyShotInGamePage::TurnToGolden() {
    constexpr float lookAtFreePrizes = 0.8f;
    isTurning = true;
    btShot->SetInteractable(false);
    co_await Seconds(lookAtFreePrizes);
    GameSounds::Play("free_golden_switch");
    SpinAnimation->Restart();
    co_await Seconds(SpinAnimation->Length() / 2);
    UIPrizeLuckyShot::ShowAll(Prizes);
    isTurning = false;
    UpdateContent();
}

void UILuckyShotInGamePage::OnShotsChanged() {
    if (!Object().IsActive() || isTurning) return;
    const bool isPlayedAtOnce = waitsForShot && OwnedShots() > 0;
    UpdateContent();
    if (isPlayedAtOnce && !quitting) LuckyShotManager::Instance()->Game().RestartGoldenShot();
}

void UILuckyShotInGamePage::OnFrame() {
    if (!tfNextFree->Object().IsActive()) return;
    tfNextFree->SetText(Translation::Text("lucky_shot_free_in") + " " +
                        UIUtils::SecondsToTimeStringShort(static_cast<int>(LuckyShotManager::Instance()->TimeToNextFreeShot())));
}

// Buttons

void UILuckyShotInGamePage::Signal_OnBtGoldenShotRelease() {
    if (quitting || isTurning || LuckyShotManager::Instance()->Game().RestartGoldenShot() || !waitsForShot) return;
    if (IPurchases* purchases = RoomAbove<IPurchases>()) purchases->Checkout(goldenShot, [](auto&) {});  // OnShotsChanged goes on
}

void UILuckyShotInGamePage::Signal_OnBtQuitRelease() {
    if (!std::exchange(quitting, true)) LuckyShotManager::Instance()->Game().Quit();
}
