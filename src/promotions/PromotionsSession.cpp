#include "promotions/PromotionsSession.h"

#include "promotions/GolfPromoManager.h"
#include "promotions/rules/GolfRuledActions.h"

void PromotionsSession::EndPromotions() {
    GolfPromoManager::Instance()->EndSession();
}
void PromotionsSession::StartPromotions(bool isNewUser, bool isFirstLogin) {
    GolfPromoManager::Instance()->StartSession(isNewUser, isFirstLogin);
}
void PromotionsSession::StartRuledActions() {
    GolfRuledActions::Instance()->OnSessionStarted();
}
void PromotionsSession::OnMatchEnded(int playerRank) {
    if (GolfRuledActions* rules = GolfRuledActions::Instance()) rules->OnMatchEnded(playerRank);
}
