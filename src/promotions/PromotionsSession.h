#pragma once

/// Promotions and the rules that open popups, when a session starts.
namespace PromotionsSession {

inline void StartPromotions(bool /*isNewUser*/, bool /*isFirstLogin*/) {}
inline void StartRuledActions() {}

}  // namespace PromotionsSession
