#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "net/Question.h"
#include "progression/missions/Mission.h"

class Sprite;
namespace golf {
struct claim_mission_response;
struct get_missions_response;
struct mission;
struct score_mission_response;
}  // namespace golf

namespace ZOMissions {

struct MissionsStatusServerData {
    std::vector<std::shared_ptr<Mission>> missions;  // one for each slot that is taken
    std::optional<BigPrizeStatus> bigPrizeStatus;
    bool CanReplace = false;         // for nothing
    float secsToNextGeneration = 0;  // from the moment at which it came; below 0 while none is due
};

/// What a claimed mission, or the big prize, has brought. The player has it, but for coins and gems; see Earning.
struct MissionClaim {
    std::shared_ptr<Mission> mission;   // none for the big prize
    int boxId = 0;                      // that the prizes come in; 0 for none
    bool isVideoCardAvailable = false;  // in that box
    Prizes prizes;
    std::uint32_t bigPrizePoints = 0;
};

}  // namespace ZOMissions

/// The player's missions, a few at a time. The server deals them, keeps their numbers and pays them; this listens to the game for it.
class GolfMissionsManager final : public Manager<GolfMissionsManager> {
public:
    using Mission = ZOMissions::Mission;

    // Products that pay for another mission, and for one before its time
    static constexpr const char* REPLACE_MISSION_PRODUCT_ID = "daily_miss_replace";
    static constexpr const char* REQUEST_NEW_MISSION_PRODUCT_ID = "daily_miss_new";

    static int MinLevelForFeature();
    static int MaxMissions();

    /// The day may have changed since the last status: other missions, and one may be replaced for nothing.
    void Refresh();
    /// Null for a player who has no missions, or doesn't know them yet.
    const ZOMissions::MissionsStatusServerData* GetStatus() const { return *status ? &**status : nullptr; }
    /// Seconds; -1 while none is due.
    float GetTimeToNextGeneration() const;
    int CompletedMissions() const;
    bool IsBigPrizeCompleted() const;
    Mission* GetMissionByMissionId(const std::string& missionId) const;

    /// False while the server thinks about something that the player wants, or can't be reached.
    bool AreInputsEnabled() const;
    bool IsClaiming() const { return claimAsked.IsAwaited(); }
    void SendClaimMissionPrizeRequest(const Mission& mission);
    void SendClaimBigPrizeRequest();
    /// For nothing, for a product that the player has, or for what that costs. So is a new one before its time, but never for nothing.
    void SendReplaceMissionRequest(const Mission& mission);
    void SendGetNewMissionRequest();

    /// Missions came, went or counted.
    Event<> OnMissionsStatusChangedAction;
    /// The server has counted: before, and now.
    Event<const Mission&, std::uint32_t, std::uint32_t> OnMissionsProgressChangedAction;
    /// The server was asked to count: before, and now.
    Event<const Mission&, std::uint32_t, std::uint32_t> OnMissionScoreUpdateRequestAction;
    /// Whoever shows the prizes moves them out and credits them; what is left is credited at once.
    Event<ZOMissions::MissionClaim&> Claimed;

    // Pictures and names
    static Sprite* GetBoxIcon(std::string_view kind);
    static Sprite* GetPrizeSpriteFromID(std::uint32_t productId);
    Sprite* GetBigPrizeIcon() const;
    std::string GetBigPrizeStringLocalized() const;

    void StartSession(bool isNewUser);
    void OnFrame() override;

private:
    void OnLevelChanged(int level);
    void SendMissionsStatusRequest();
    Routine RequestStatusUpdateDelayedTask(float seconds);
    void MissionStatusReceived(const golf::get_missions_response& told);
    void UpdateStatusFromProtoStatus(const golf::mission& told);
    void RaiseEventsOfToday();
    void RemoveMission(const Mission& mission);
    void RemoveAllMissions();
    /// Of the missions' pictures.
    void CheckBundles();

    void SendMissionScoreUpdateRequest(Mission& mission, std::uint32_t value);
    using ScoreAnswer = Question::Answer<golf::score_mission_response>;
    using ClaimAnswer = Question::Answer<golf::claim_mission_response>;
    void ReceiveMissionScoreUpdateResponse(const std::string& missionId, const ScoreAnswer& answer);
    void Claim(const std::string& slot);
    void ReceiveClaimPrizeResponse(const std::string& slot, const ClaimAnswer& answer);
    void PayWithProduct(const std::string& product, std::function<void(std::uint32_t productId)> use);
    void Replace(const std::string& slot, bool isNew, std::uint32_t productId);
    std::string FreeSlot() const;

    NotCloned<std::optional<ZOMissions::MissionsStatusServerData>> status;
    double statusTime = 0;       // when its countdown began, on NativeTime
    bool isNewSession = false;   // the next status tells of all missions
    bool hadNoMissions = false;  // the server has said so
    Question statusAsked, claimAsked, replaceAsked;
    RoutineHandle refreshing;
    std::vector<std::string> usedPacks;
};
