#pragma once

#include <cstdint>
#include <vector>

#include "protocol/SeasonPass.h"
#include "server/Player.h"
#include "server/Sheets.h"

class Client;
class ServerCore;

/// A player's way through the season pass. Everybody has a calendar of his own, which begins when he reaches the level for it: a season
/// runs, then its prizes can still be collected for a while, and after a short pause the next one of the sheet begins.
class Season {
public:
    static constexpr std::int64_t day = 24 * 60 * 60;
    static constexpr std::int64_t running = 21 * day, extended = 1 * day, pause = 1 * day;  // seconds

    Season(ServerCore& server, Player& player);

    /// The answer to whoever asks for the season. That it is new to him is said once.
    golf::get_season_pass_response Tell();
    /// Only while one runs, or can still be collected from.
    golf::season_state State() const;

    /// What a place in a match is worth, from 1; nothing while no points count.
    golf::Optional<golf::user_info_update> Count(int position);
    void AddPoints(std::uint64_t points);
    golf::claim_season_pass_prize_response Claim(const golf::season_pass_prize& prize);
    /// What the season before brought and nobody collected: it's the player's now. Nothing when all of it was.
    std::vector<golf::item_won> BringUncollected();
    /// The rank that the player is on, for its price in gems.
    golf::skip_rank_response SkipRank();
    /// A pass that was bought is good for one season: this one, if it's open and has none, else the next. Boxes open faster, too.
    /// True when this season has one from now on.
    bool UsePass();
    /// After a purchase: the game hears of a new pass from the season itself.
    static void TellOfPass(Client& client);

private:
    enum class Phase { Locked, Running, Extended, ComingSoon };

    Phase PhaseNow() const;
    std::int64_t SecondsLeft() const;
    bool IsOpen() const { return phase == Phase::Running || phase == Phase::Extended; }
    /// The first rank that isn't complete; the number of ranks when all are.
    int Rank() const;
    void Keep() { player.Remember("season", state); }
    std::vector<const Sheets::Row*> RanksOf(const std::string& seasonId) const;
    /// What a prize is for this player: gems in place of a look that he has.
    golf::item_won PrizeOf(const Sheets::Row& rank, bool isPremium) const;
    golf::user_info_update Give(const golf::item_won& prize, std::vector<golf::item_won>& contents);

    ServerCore& server;
    Player& player;
    const Sheets::Row* season = nullptr;  // the one that runs, or comes next
    std::vector<const Sheets::Row*> ranks;
    std::int64_t elapsed = 0;  // since the calendar's present round began
    Phase phase = Phase::Locked;
    golf::season_state state;
};
