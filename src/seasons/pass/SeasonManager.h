#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "engine/data/Enumeration.h"
#include "menu/doors/Season.h"
#include "net/Question.h"

class SeasonBundleData;
struct SeasonConfigData;
struct SeasonProgressionConfigData;
namespace golf {
struct claim_season_pass_prize_response;
}

enum class SeasonState { INACTIVE, COMINGSOON, ACTIVE, EXTENDED };
VALUE_NAMES(SeasonState, INACTIVE, COMINGSOON, ACTIVE, EXTENDED)
/// The track that a prize stands on. Both premium ones need the pass; the server has one of them.
enum class PrizeType { FREE, PREMIUM1, PREMIUM2 };
/// Of a prize. LOCKED needs the pass, UNCLAIMABLE more points.
enum class ItemDataStatus { LOCKED, CLAIMED, CLAIMABLE, UNCLAIMABLE };

/// The season as the server told it last, and the player's way through its ranks. The rank that the player is on is the first that isn't
/// complete; the prizes of those before it are earned.
class SeasonManager final : public Manager<SeasonManager>, public ISeason {
public:
    struct ClaimedPrize {
        int rank = 0;
        PrizeType prizeType = PrizeType::FREE;
        bool operator==(const ClaimedPrize&) const = default;
    };
    struct ProgressionData {
        int rank = 0;
        int progressionStep = 0, progressionStepCap = 0;  // points inside the rank, and how many it needs
        int points = 0;                                   // of the season
    };
    struct SeasonStatusServerData {
        std::string ID;
        SeasonState state = SeasonState::INACTIVE;
        std::vector<ClaimedPrize> claimedPrizes;
        double secsToStart = 0, secsToEnd = 0;
        bool isPremiumUser = false, firstTimeInSeason = false;
        int points = 0;
    };

    std::string seasonId;
    SeasonState State = SeasonState::INACTIVE;
    bool HaveToShowWelcomePopup = false;
    bool RankUp = false;  // points have raised the rank, and the season's page hasn't shown it
    ProgressionData ActualProgressionData, LastSeenProgressionData;

    /// Null for a season that the configuration doesn't know.
    const SeasonConfigData* Config() const;
    const SeasonProgressionConfigData* RankRow(int rank) const;
    int RankCount() const;
    /// Null while the season's look isn't loaded.
    SeasonBundleData* GetBundleData() const;
    ProgressionData PointsToProgressionData(int points) const;

    // Prizes
    ItemDataStatus GetItemStatus(int itemRank, PrizeType type) const;
    bool IsPrizeAlreadyClaimed(int itemRank, PrizeType type) const;
    bool IsPrizeClaimable(int itemRank, PrizeType type) const;
    int HowManyClaimablesPrizes() const;
    int HowManyClaimablesPrizesInSpecificRankRow(int rank) const;
    bool SeasonCompleted() const { return Rank() >= RankCount(); }
    bool AllPrizesClaimed() const { return static_cast<int>(claimedPrizes.size()) == 2 * RankCount(); }
    int MaxRank() const;

    // Seconds; -1 when it is over
    float GetComingSoonTimer() const { return Left(secsToStart); }
    float GetElapsedTimer() const { return Left(secsToEnd); }
    /// The season ends soon, and the player hasn't been reminded lately.
    bool IsSeasonTimerBadgeVisible() const;
    void SaveSeasonTimerBadge() const;

    // What screens showed last of a prize: a change moves once
    bool GetPreviousItemStatus(int itemRank, PrizeType type, ItemDataStatus& status) const;
    void SyncPreviousItemStatus(int itemRank, PrizeType type, ItemDataStatus status);
    void UpdateRowsItemDataStateOnRankUp(int rank);
    void OnSeasonStatusSeen() { LastSeenProgressionData = ActualProgressionData; }
    void OnWelcomePopupShown();

    // Requests. The player waits for the answers.
    void SendClaimPrizeRequest(int itemRank, PrizeType type);
    /// All that can be had now; they show together.
    void ClaimAllPrizes();
    bool IsClaimingPrize() const { return claiming.IsAwaited(); }
    void SendSkipRankRequest();

    void OnSessionStateReceived(bool userHasChanged);
    void OnSeasonStatusReceived(const SeasonStatusServerData& status, bool userHasChanged);
    /// The last season ended with them. They are the player's, and are shown as soon as the home page is clear.
    void KeepUncollectedPrizes(const Prizes& prizes);

    Event<> OnRankSkipped;
    Event<> RankGained;  // by points
    Event<const ClaimedPrize&> OnSeasonPrizeClaimed;

    // For rooms below
    bool IsActive() const override { return State == SeasonState::ACTIVE; }
    bool IsPremiumUser() const override { return isPremium; }
    int Rank() const override { return ActualProgressionData.rank; }
    bool TakePoints(int points) override;
    float ShowPoints(const Vector3& from, int points) override;
    void OfferPass() override;

    void OnWake() override;
    void OnFrame() override;

private:
    struct RowItemDataState {
        ItemDataStatus freeStatus = ItemDataStatus::UNCLAIMABLE, premiumStatus = ItemDataStatus::LOCKED;
    };

    float Left(double seconds) const;
    std::string SettingsKey(std::string_view ending = {}) const;
    void GenerateRowsItemDataState();
    void SyncAllPremiumItemStatus();
    void TakeRunningSeason(const SeasonStatusServerData& status);

    void TellOfPass();

    void RequestSeasonStatus(bool userHasChanged);
    Routine RequestStatusUpdateDelayed(float delay, bool userHasChanged);
    void OnLevelChanged(int level);
    void OnSeasonPoints(int pointsToAdd);

    // SeasonRequests.cpp
    using ClaimAnswer = Question::Answer<golf::claim_season_pass_prize_response>;
    Question ClaimPrizeRequest(const ClaimedPrize& prize, std::function<void(const ClaimAnswer&)> heard);
    Routine OfferPassAfterClaim(int rank);
    void ShowUncollectedPrizes();
    void HoldInput(const Question& question);
    Routine WaitFor(Question question);

    std::vector<ClaimedPrize> claimedPrizes;
    std::map<int, RowItemDataState> shownStatus;  // by rank
    bool isPremium = false;
    double baseTime = 0, secsToStart = -1, secsToEnd = -1;  // from the base time on
    Question asking, claiming, skipping;
    RoutineHandle askingLater, holding;
    NotCloned<Prizes> uncollected;
};
