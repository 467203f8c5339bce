#pragma once

#include <string>
#include <string_view>

#include "engine/objects/Event.h"

class SceneObject;
class UIObject;
enum class MenuMoment;

/// What all menu screens do in the same way.
namespace Menu {

/// Shows the screen of that class. What isn't part of the game yet is announced instead: a tap always has an answer.
/// Null when the screen isn't there.
UIObject* Open(std::string_view screenClass);
/// The profile of anybody, over whatever shows.
void OpenProfile(const std::string& userId);
/// Whether it is part of the game.
bool Has(std::string_view screenClass);

/// What stands around a page that was opened from the home page: its title and the player's balances above, nothing below, and the view of
/// the home page behind it. The title is a text that is translated already.
void FramePage(const std::string& title);
/// When the page has gone.
void UnframePage();

/// Sets up all menu elements below an object.
void SetupElements(const SceneObject& screen, MenuMoment moment);

/// The player waits in a room for friends: buttons that lead away do nothing.
bool IsHeldInRoom();
bool IsSignedInWithFacebook();
/// Friends are those of the social network. When the player hasn't signed in with it or keeps them to himself, asks for that; false then.
bool MayMeetFriends();

// What happens in the menus, for those who look after other things then.

inline Event<> HomePageShown, HomePageHidden, ShopShown;
enum class ShopDoor { Footer, CurrencyBar, FreeCoinsButton };  // who comes through the bar wants coins: the shop greets without its show
inline Event<ShopDoor> ShopVisited;
inline Event<> LoginIncentiveShown;

}  // namespace Menu
