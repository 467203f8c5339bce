#include "luckyshot/UILuckyShotInGamePage.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "luckyshot/LuckyShotManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/GameSounds.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPrizeLuckyShot) {
    Field("PrizeText", &UIPrizeLuckyShot::PrizeText);
    Field("PrizeIcon", &UIPrizeLuckyShot::PrizeIcon);
    Field("Circle", &UIPrizeLuckyShot::Circle);
    Field("CheckIcon", &UIPrizeLuckyShot::CheckIcon);
}
REGISTER(UILuckyShotInGamePage, UIPage) {
    Field("Prizes", &UILuckyShotInGamePage::Prizes);
    Field("tfSeries", &UILuckyShotInGamePage::tfSeries);
    Field("tfOwned", &UILuckyShotInGamePage::tfOwned);
    Field("tfShoot", &UILuckyShotInGamePage::tfShoot);
    Field("btShot", &UILuckyShotInGamePage::btShot);
    Field("Badge", &UILuckyShotInGamePage::Badge);
    Field("EndLabel", &UILuckyShotInGamePage::EndLabel);
    Field("SpinAnimation", &UILuckyShotInGamePage::SpinAnimation);
    Method("Signal_OnBtQuitRelease", &UILuckyShotInGamePage::Signal_OnBtQuitRelease);
    Method("Signal_OnBtGoldenShotRelease", &UILuckyShotInGamePage::Signal_OnBtGoldenShotRelease);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// A prize

void UIPrizeLuckyShot::Show(const std::string& type, int amount, int icon, bool isGolden, bool isWon, const Color& ring) {
    const std::optional<int> box = Numbers::ParseInt(type);
    const bool isSoft = Utf8::Lower(type) == "coins";
    PrizeIcon->SetSprite(box ? BoxesManager::GetBoxSpriteFromInt(*box, isGolden)
                             : Sprite::Find((isSoft ? "sp_SoftCurrency_" : "sp_HardCurrency_") + std::to_string(icon)));
    PrizeText->SetText(box ? "1 " + BoxesManager::GetChestStringNameFromInt(*box) : Numbers::Grouped(amount));
    Circle->SetColor(ring);
    SetAchieved(isWon);
}

void UIPrizeLuckyShot::SetAchieved(bool isWon) {
    PrizeIcon->Object().SetActive(!isWon);
    PrizeText->Object().SetActive(!isWon);
    CheckIcon->SetActive(isWon);
    Circle->SetColor(Circle->GetColor().WithAlpha(isWon ? 0.4f : 1));
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The page

void UILuckyShotInGamePage::OnStart() {
    UserProducts::changeLuckyShotDelegate().Once(this, &UILuckyShotInGamePage::OnShotsChanged);
}

void UILuckyShotInGamePage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    quitting = isTurning = false;
    const std::optional<int> free = LuckyShotManager::Instance()->PlayedFreeShot();
    if (free) {
        // The free prizes are still on it
        if (*free >= 0) Prizes[static_cast<size_t>(*free)]->SetAchieved(true);
        Start(TurnToGolden());
    } else {
        SetupPrizes();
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

void UILuckyShotInGamePage::SetupPrizes() {
    const LuckyShotManager& manager = *LuckyShotManager::Instance();
    const LuckyShotConfigHandler& sheets = *ConfigurationHandlers::Current().LuckyShotConfigs;
    const auto* set = manager.Status() ? sheets.GetGoldenShotPrizesConfig(manager.Status()->prizeId) : nullptr;
    for (size_t i = 0; i < Prizes.size(); ++i) {
        const bool isThere = set && i < set->PrizesList.size();
        Prizes[i]->Object().SetActive(isThere);
        if (!isThere) continue;
        const auto* disc = i > 0 ? sheets.GetGoldenShotDiscConfig(static_cast<int>(i) - 1) : nullptr;
        const auto& golden = manager.Status()->golden_prizes;
        Prizes[i]->Show(set->PrizesList[i].first, set->PrizesList[i].second, i < set->IconIDs.size() ? set->IconIDs[i] : 1,
                        i < golden.size() && golden[i], manager.IsWon(static_cast<int>(i)),
                        disc ? disc->DiscColor : Color(0.09f, 0.2f, 0.3f, 1));
    }
}

void UILuckyShotInGamePage::UpdateContent() {
    const LuckyShotManager* manager = LuckyShotManager::Instance();
    if (!manager || !Object().IsActive()) return;
    const bool isFree = manager->IsFreeShotAvailable(), isOver = !isFree && manager->AvailablePrizes() < 1;
    const int owned = PlayerData::Instance()->UserProducts->GetLuckyShotsOwned();
    tfSeries->SetKey(isFree ? "lucky_shot" : "lucky_shot_golden");
    tfShoot->SetKey(isFree ? "button_free" : "menu_play");
    Badge->SetActive(owned > 0);
    tfOwned->SetText(std::to_string(owned));
    btShot->SetInteractable(isFree || owned > 0);
    btShot->Object().SetActive(!isOver);
    EndLabel->SetActive(isOver);
}

Routine UILuckyShotInGamePage::TurnToGolden() {
    constexpr float lookAtFreePrizes = 0.8f;
    isTurning = true;
    btShot->SetInteractable(false);
    co_await Seconds(lookAtFreePrizes);
    GameSounds::Play("free_golden_switch");
    SpinAnimation->Restart();
    co_await Seconds(SpinAnimation->Length() / 2);
    SetupPrizes();
    isTurning = false;
    UpdateContent();
}

/// Whoever gets golden shots while the page waits for one goes on at once.
void UILuckyShotInGamePage::OnShotsChanged() {
    if (!Object().IsActive() || isTurning) return;
    const bool wasWaiting = !btShot->IsInteractable();
    UpdateContent();
    if (wasWaiting && btShot->IsInteractable()) Signal_OnBtGoldenShotRelease();
}

void UILuckyShotInGamePage::OnFrame() {
    // Without a shot to take, the button tells when the next one comes.
    const LuckyShotManager* manager = LuckyShotManager::Instance();
    if (!manager || isTurning || btShot->IsInteractable()) return;
    tfShoot->SetText(Translation::Text("lucky_shot_free_in") + " " +
                     UIUtils::SecondsToTimeStringShort(static_cast<int>(manager->TimeToNextFreeShot())));
}

void UILuckyShotInGamePage::Signal_OnBtGoldenShotRelease() {
    if (!quitting && !isTurning) LuckyShotManager::Instance()->RestartGoldenShot();
}

void UILuckyShotInGamePage::Signal_OnBtQuitRelease() {
    if (!std::exchange(quitting, true)) LuckyShotManager::Instance()->Quit();
}
