#pragma once

#include "journeys/Journey.h"
#include "social/friends/FriendsManager.h"

/// From the start of the game to the home page of somebody with friends, by touches alone: a guest who looks for friends is asked to sign
/// in, and gets a prize for it.
inline void SignIn(Journey& journey) {
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && journey.Sees("UIMain"); }));
    journey.Pass(1);
    journey.Tap("Friends");
    journey.Pass(1);
    journey.Tap("btLogin");
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIGenericPrizePopup"); }));
    journey.Pass(1);
    journey.Tap("continueBtn");
    ASSERT_TRUE(
        journey.Until([&] { return !journey.Sees("UIGenericPrizePopup") && !FriendsManager::Instance()->Friends().AllFriends().empty(); }));
    journey.Pass(1);
}
