#pragma once

/// Promotions and the rules that open popups, when a session starts.
namespace PromotionsSession {

/// Keeps what the last session knew.
inline void UnloadPromotions() {}
inline void StartPromotions(bool /*isNewUser*/, bool /*isFirstLogin*/) {}
inline void StartRuledActions() {}

}  // namespace PromotionsSession
