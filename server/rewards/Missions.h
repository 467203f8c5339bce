#pragma once

#include <cstdint>
#include <string>

#include "protocol/Missions.h"
#include "protocol/Request.h"
#include "server/Player.h"
#include "server/Sheets.h"

class ServerCore;

/// A player's missions, a few at a time, and the big chest that their points fill. Whoever claims one waits for the next.
class Missions {
public:
    Missions(ServerCore& server, Player& player);

    /// As they are at this moment; nothing for whoever hasn't reached their level.
    golf::Optional<golf::get_missions_response> Status();

    /// Progress only grows, and never beyond the goal.
    golf::score_mission_response Score(const std::string& slot, std::uint32_t value);
    /// Once a day for nothing; otherwise for a product that the player owns, as a new mission before its time always is.
    golf::replace_mission_response Replace(const golf::replace_mission_request& request);
    /// Of a mission, or of the big chest.
    golf::claim_mission_response Claim(const std::string& slot);

private:
    bool AreOpen() const;
    void DealFirst();
    void DealDue();
    /// What the player hasn't touched by the next day makes room for another.
    void RenewUntouched();
    golf::mission& Deal(const std::string& slot, const Sheets::Row& row);
    const Sheets::Row& Draw(const golf::mission* leaving = nullptr) const;
    void SetUpChest(std::uint32_t points);

    golf::mission* Find(const std::string& slot);
    std::string FreeSlot() const;  // empty when there is none
    std::int32_t SecondsToNext() const;
    bool CanReplace() const;
    void GivePrizes(const golf::mission& mission, golf::claim_mission_response& answer);
    void AddPoints(std::uint32_t points, golf::claim_mission_response& answer);
    void Keep() { player.Remember(Record, held); }

    static constexpr const char* Record = "missions";
    ServerCore& server;
    Player& player;
    golf::get_missions_response held;  // only its missions count
};
