#pragma once

namespace golf {
struct session_state;
}

/// The menus, when a session starts.
namespace MenuSession {

/// What may open by itself on the home page.
void TakePopupReasons(const golf::session_state& state);
/// Fetches the player's picture on the home page anew.
void RefreshUser();
/// The balances in the header.
void UpdateCurrency();

}  // namespace MenuSession
