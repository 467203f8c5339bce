#include "progression/missions/UIMissionsButton.h"

#include "config/FeatureSwitches.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/UIMissionPopup.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIMissionsButton) {
    FIELDS(btProgressBG, imgChestPrize, animFreq, goRays, redCircle, padlock, tfMissionsCount, tfLabel, tfUnlock, bar, animBaloon);
    METHODS(Signal_OnBtMissionsRelease);
}

bool UIMissionsButton::IsLocked() {
    return PlayerData::Instance()->ActivityDetails->Level() < GolfMissionsManager::MinLevelForFeature();
}

void UIMissionsButton::SetupMissionsButton() {
    if (!GolfMissionsManager::Instance()) return;  // a home page by itself
    GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    missions.OnMissionsStatusChangedAction.Once(this, &UIMissionsButton::SetupMissionsButton);
    if (!MissionsFeatureConfig::IsFeatureEnabled()) return;

    padlock->SetActive(IsLocked());
    const int completed = missions.CompletedMissions();
    const ZOMissions::MissionsStatusServerData* status = missions.GetStatus();
    redCircle->SetActive(!IsLocked() && !missions.IsBigPrizeCompleted() && completed > 0);
    tfMissionsCount->SetText(std::to_string(completed));
    if (IsLocked()) {
        imgChestPrize->SetSprite(GolfMissionsManager::GetBoxIcon("free"));
        tfUnlock->SetText(
            Translation::Text("missions_unlocks_at_level", {{"$", std::to_string(GolfMissionsManager::MinLevelForFeature())}}));
        return SetLook("grey", "mission_main_button_title", false);
    }
    imgChestPrize->SetSprite(missions.GetBigPrizeIcon());
    if (missions.IsBigPrizeCompleted()) return SetLook("green", "battle_pass_claim_reward", true);
    if (completed > 0) return SetLook("yellow", "menu_collect", true);
    SetLook("blue", "mission_main_button_title", false);
    if (status && status->bigPrizeStatus) bar->Show(status->bigPrizeStatus->progress, status->bigPrizeStatus->total);
}

void UIMissionsButton::SetLook(const char* look, const char* labelKey, bool calls) {
    btProgressBG->SetLook(look);
    tfLabel->SetKey(labelKey);
    goRays->SetActive(calls);
    bar->Object().SetActive(!calls && !IsLocked());
    animFreq->SetEnabled(calls);
}

void UIMissionsButton::Signal_OnBtMissionsRelease() {
    if (IsLocked()) {
        GameSounds::Play("refused");
        animBaloon->Object().SetActive(true);
        animBaloon->Play();
    } else if (GolfMissionsManager::Instance()->GetStatus()) {
        UIManager::Instance->Show<UIMissionPopup>();
    }
}
