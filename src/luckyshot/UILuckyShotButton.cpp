#include "luckyshot/UILuckyShotButton.h"

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"
#include "luckyshot/LuckyShotManager.h"
#include "ui/RoomsAbove.h"

REGISTER(UILuckyShotButton) {
    FIELDS(TimeLeftGoText, BadgeText, Badge, pulse);
}

void UILuckyShotButton::OnFrame() {
    constexpr double refresh = 0.5;
    constexpr int fewGames = 2;  // before that nobody is reminded
    const LuckyShotManager* manager = LuckyShotManager::Instance();
    const PlayerData* player = PlayerData::Instance();
    if (!manager || !player || RealTime::Now() - lastUpdateTime < refresh) return;
    lastUpdateTime = RealTime::Now();
    const bool isFree = manager->IsFreeShotAvailable() || manager->TimeToNextFreeShot() <= 0;
    if (pulse) isFree ? pulse->StartAnimation() : pulse->StopAnimation();
    const int shots = player->UserProducts->GetLuckyShotsOwned() + isFree;
    if (TimeLeftGoText)
        TimeLeftGoText->SetText(isFree ? Translation::Text("button_free")
                                       : Translation::Text("lucky_shot_free_in") + " " +
                                             UIUtils::SecondsToTimeStringShort(static_cast<int>(manager->TimeToNextFreeShot())));
    const IMatchState* game = RoomAbove<IMatchState>();
    if (Badge) Badge->SetActive(shots > 0 && !(game && game->IsInTutorial()) && player->ActivityDetails->GamesPlayed >= fewGames);
    if (BadgeText) BadgeText->SetText(std::to_string(shots));
}
