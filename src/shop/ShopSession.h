#pragma once

namespace golf {
struct session_state;
}

/// Offers, deals, free coins and the piggy bank, when a session starts.
namespace ShopSession {

void TakeFreeCoins(const golf::session_state& state);
void TakeDeals(const golf::session_state& state);
void TakeDailyDeals(const golf::session_state& state);
void StartStore(const golf::session_state& state);
void TakePiggyBank(const golf::session_state& state);

}  // namespace ShopSession
