#pragma once

/// Promotions and the rules that begin them, when a session starts.
namespace PromotionsSession {

/// Before the player is another one.
void EndPromotions();
void StartPromotions(bool isNewUser, bool isFirstLogin);
void StartRuledActions();
/// The results are there; 1 is the first.
void OnMatchEnded(int playerRank);

}  // namespace PromotionsSession
