#pragma once

#include <string>
#include <vector>

#include "protocol/VideoAds.h"
#include "server/Player.h"

class ServerCore;
class Sheets;

/// What players get for watching videos. Each prize costs a token, which is asked for before the video, is good for this player and this
/// placement alone, and pays once. It belongs to the player, not to the link: a video may end in the next session.
class Videos {
public:
    Videos(ServerCore& server, Player& player) : server(server), player(player) {}

    /// A ladder whose time is over begins anew: with a session, and when the player asks for it.
    void StartSession();
    golf::video_ads Status() const;

    /// The raw text for a video of this "sid"; without a token in it when the player may not watch one now.
    std::string IssueToken(const std::string& sid);
    golf::video_ads_response Pay(const std::string& rawToken);
    golf::video_ads_reset_progressive_response Reset();

    /// Such a box leaves room for a card more.
    static bool HasCardFor(int timedBox, const Sheets& sheets);
    void OfferCard(int timedBox);

private:
    bool MayWatch(const std::string& placement) const;
    int SecondsToNextLadder() const;
    golf::video_progressive Ladder() const;
    int SkipsToday() const;

    void PayStep(golf::video_ads_response& answer, int seen);
    void PayCard(golf::video_ads_response& answer);
    void PayHour(golf::video_ads_response& answer, int slot);

    ServerCore& server;
    Player& player;
};
