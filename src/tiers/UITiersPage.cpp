#include "tiers/UITiersPage.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "engine/time/Clocks.h"
#include "gameplay/match/Match.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "menu/Menu.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "rewards/RoomsAbove.h"
#include "tiers/TierStarterKitsManager.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UITiersPage, UIPage) {
    FIELDS(TiersScroller, RushSprite, ClassicSprite, GameModeAnim, tfModeDescription, modeIcon);
    METHODS(OnBtMainRelease);
}

// Coming and going

void UITiersPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    ShowMode();

    const GameplayTypes type = GameStatus::Instance()->SelectedGameplayType;
    const TiersData& tiers = *PlayerData::Instance()->TiersData;
    if (tiers.IsNewTierUnlocked()) TierChoice::ForceToTierId = tiers.GetFirstUnlockedTierId(type);
    TiersScroller->InitScroller(ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID, type, -1);
    if (TierStarterKitsManager* kits = TierStarterKitsManager::Instance()) kits->NotifyUse();
    StartBanner();
    RewardMoments::PrizesCollected.Once(TiersScroller.Get(), &UITiersScroller::ShowTickets);
    AppStateManager::Change(StateManager::State::Tier_Page);
}

void UITiersPage::InvokeHideEnd() {
    RewardMoments::PrizesCollected.RemoveAll(TiersScroller.Get());
    TiersScroller->Reset();
    TiersScroller->OnInvokeHideEnd();
    Menu::UnframePage();
    TierChoice::isRematch = false;
    if (TierStarterKitsManager* kits = TierStarterKitsManager::Instance()) kits->NotifyUnuse();
    UIPage::InvokeHideEnd();
}

void UITiersPage::PlayShowSound() {
    GameSounds::Play("window_in", 0.5f);
}
void UITiersPage::OnBtMainRelease() {
    UIManager::Instance->Show("UIMain");
}

// Playing

void UITiersPage::OnBtPlayRelease(int tierId) {
    const TierConfig* tier = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId);
    const bool isLeaving = UIManager::Instance->Get<UITiersPage>()->IsHiding();  // the second of two quick taps
    if (!tier || isLeaving) return;
    const PlayerData& player = *PlayerData::Instance();
    const bool hasTicket = player.UserProducts->GetFreeTicketsAmount(tier->FreeTicketId) > 0;
    if (!hasTicket && !player.CurrenciesData->CanAfford(CostData::CurrencyTypes::SoftCurrency, tier->GetFee())) {
        GameSounds::Play("popup_in");
        UIManager::Instance->Get<UIHeader>()->GoToShopSection("SoftCurrency");
        return;
    }
    Match::Instance()->CurrentSelectedTierId = tierId;
    OnEnterGameQueue::Send(tierId);
    UIManager::Instance->Show<UIMatchmaking>();
}

// The banner

void UITiersPage::ShowMode() {
    const bool isRush = GameStatus::Instance()->SelectedGameplayType == GameplayTypes::rush;
    const char* title = isRush ? "game_mode_title_rush" : "game_mode_title_standard";
    Menu::FramePage(RushGameplayTypeConfig::IsRushEnabled() ? Translation::Text(title) : "");
    modeIcon->SetSprite((isRush ? RushSprite : ClassicSprite).Get());
    tfModeDescription->SetKey(isRush ? "tier_info_rush_description" : "tier_info_standard_description");
}

bool UITiersPage::IsKitOffered() const {
    const TierConfig* tier = TiersScroller->GetActualTierConfig();
    const TierStarterKitsManager* kits = TierStarterKitsManager::Instance();
    return tier && kits && kits->IsStarterKitActive(tier->StarterKitId);
}

void UITiersPage::StartBanner() {
    gameModeEnabled = !IsKitOffered();
    GameModeAnim->Object().SetActive(gameModeEnabled);
    if (!gameModeEnabled) return;
    GameModeAnim->Restart();
    GameModeAnim->State()->speed = 0;  // OnFrame moves it, in both directions
}

void UITiersPage::NotifyStarterKitBtnVisibility(bool starterKitBtnVis) {
    if (starterKitBtnVis && gameModeEnabled) gameModeEnabled = !IsKitOffered();
}

void UITiersPage::OnFrame() {
    if (!GameModeAnim->Object().IsActive()) return;
    constexpr float comes = 2, goes = -2.5f;  // of the clip in a second
    ClipState& clip = *GameModeAnim->State();
    const float part = std::clamp(clip.NormalizedTime() + (gameModeEnabled ? comes : goes) * FrameTime::Delta(), 0.0f, 1.0f);
    clip.SetNormalizedTime(part);
    if (part <= 0 && !gameModeEnabled) GameModeAnim->Object().SetActive(false);
}
