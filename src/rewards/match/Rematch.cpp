#include "rewards/match/Rematch.h"

#include <utility>

#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "gameplay/match/Match.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/UIHeader.h"
#include "menu/doors/Promotions.h"
#include "net/GameStatus.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

bool Rematch::IsAffordable() {
    const PlayerData& player = *PlayerData::Instance();
    const TierConfig* tier = Match::Instance()->LastMatchResults->TierCfg;
    if (!tier) return false;
    return player.UserProducts->GetFreeTicketsAmount(tier->FreeTicketId) > 0 ||
           player.CurrenciesData->CanAfford(CostData::SoftCurrency, tier->GetFee());
}

void Rematch::Ask() {
    if (!IsAffordable()) {
        IPromotions* promotions = RoomAbove<IPromotions>();
        if (!std::exchange(isOfferSeen, true) && promotions && promotions->OfferCoins()) return;
        GameSounds::Play("popup_in");
        return UIManager::Instance->Get<UIHeader>()->GoToShopSection("SoftCurrency");
    }
    const int tier = Match::Instance()->LastMatchResults->TierCfg->ID;
    GameStatus::Instance()->QuitGameInstantly(true);
    TierChoice::isRematch = true;
    OnEnterGameQueue::Send(tier);
    UIManager::Instance->Show("UIMatchmaking");
}
