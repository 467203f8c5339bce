#include "seasons/tiers/UITiersPage.h"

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
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "seasons/tiers/TierStarterKitsManager.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UITiersPage, UIPage) {
    Field("TiersScroller", &UITiersPage::TiersScroller);
    Field("RushSprite", &UITiersPage::RushSprite);
    Field("ClassicSprite", &UITiersPage::ClassicSprite);
    Field("GameModeAnim", &UITiersPage::GameModeAnim);
    Field("tfModeDescription", &UITiersPage::tfModeDescription);
    Field("modeIcon", &UITiersPage::modeIcon);
    Method("OnBtMainRelease", &UITiersPage::OnBtMainRelease);
}

// Coming and going

void UITiersPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    screens.Hide<UIFooter>();
    screens.Get<UISharedBackground>()->SetSkipAnimation(true);
    screens.Show<UISharedBackground>();
    screens.Show<UIHeader>()->SetupLayout(UIHeader::Layout::ShowPageName);
    ShowMode();

    const GameplayTypes type = GameStatus::Instance()->SelectedGameplayType;
    const TiersData& tiers = *PlayerData::Instance()->TiersData;
    if (tiers.IsNewTierUnlocked()) TierChoice::ForceToTierId = tiers.GetFirstUnlockedTierId(type);
    TiersScroller->InitScroller(ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID, type, -1, false);
    if (TierStarterKitsManager* kits = TierStarterKitsManager::Instance()) kits->NotifyUse();
    StartBanner();
    AppStateManager::Change(StateManager::State::Tier_Page);
}

void UITiersPage::InvokeHideStart() {
    TiersScroller->Reset();
    UIPage::InvokeHideStart();
}

void UITiersPage::InvokeHideEnd() {
    TiersScroller->OnInvokeHideEnd();
    UIManager::Instance->Hide<UISharedBackground>();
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
    if (!tier) return;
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
    const GameplayTypes type = GameStatus::Instance()->SelectedGameplayType;
    UIHeader& header = *UIManager::Instance->Get<UIHeader>();
    if (type == GameplayTypes::rush) {
        header.SetPageDescriptionText(Translation::Text("game_mode_title_rush"));
        modeIcon->SetSprite(RushSprite.Get());
        tfModeDescription->SetKey("tier_info_rush_description");
    } else if (type == GameplayTypes::standard) {
        header.SetPageDescriptionText(RushGameplayTypeConfig::IsRushEnabled() ? Translation::Text("game_mode_title_standard") : "");
        modeIcon->SetSprite(ClassicSprite.Get());
        tfModeDescription->SetKey("tier_info_standard_description");
    }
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
    UIPage::OnFrame();
    if (!GameModeAnim->Object().IsActive()) return;
    constexpr float comes = 2, goes = -2.5f;  // of the clip in a second
    ClipState& clip = *GameModeAnim->State();
    const float part = std::clamp(clip.NormalizedTime() + (gameModeEnabled ? comes : goes) * FrameTime::Delta(), 0.0f, 1.0f);
    clip.SetNormalizedTime(part);
    if (part <= 0 && !gameModeEnabled) GameModeAnim->Object().SetActive(false);
}
