#include "promotions/PromotionsSession.h"

#include "promotions/GolfPromoEvents.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/rules/GolfRuledActions.h"

void PromotionsSession::EndPromotions() {
    GolfPromoManager::Instance()->SaveAllDataAndCleanUp();
}

void PromotionsSession::StartPromotions(bool isNewUser, bool isFirstLogin) {
    GolfPromoManager& promotions = *GolfPromoManager::Instance();
    promotions.OnSessionState();
    promotions.ResetPromotionsAndBadgesState(isNewUser, isFirstLogin);
    GolfPromoEvents::TriggerSessionStateEvents();
    promotions.LobbyButton().TryPromoElection();
}

void PromotionsSession::StartRuledActions() {
    GolfRuledActions::Instance()->OnSessionStarted();
}
void PromotionsSession::OnMatchEnded(int playerRank) {
    if (GolfRuledActions* rules = GolfRuledActions::Instance()) rules->OnMatchEnded(playerRank);
}
