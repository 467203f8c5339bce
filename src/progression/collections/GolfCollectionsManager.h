#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "config/document/RecordTable.h"
#include "core/scene/Manager.h"
#include "menu/doors/CollectionFrames.h"
#include "net/Question.h"
#include "progression/collections/CollectionsStatus.h"
#include "progression/collections/GolfCollection.h"

namespace golf {
struct claim_collections_response;
struct collections_update_rank_response;
}  // namespace golf
struct GolfCollectionTierConfigData;

namespace ZOCollections {

/// Clubs and things for the ball that belong together.
struct CollectionsConfigData {
    uint32_t CollectionId = 0;
    std::vector<uint32_t> ItemsList;  // each once, in the order of the sheet
};

}  // namespace ZOCollections

/// The player's collections. The catalogue says what belongs to them, the server what each is worth; all together they bring the player
/// from tier to tier. A tier has a frame for the player's picture and a prize, which he collects in a popup.
class GolfCollectionsManager final : public Manager<GolfCollectionsManager>, public ICollectionFrames {
public:
    Event<> OnCollectionsStatusChangedAction;                  // all of it is new
    Event<uint32_t, double> OnCollectionsStatusUpdatedAction;  // a collection is worth something else
    Event<> OnCollectionsTierClaimedAction;

    void OnSessionStateReceived(bool userHasChanged);
    void ReceiveCollectionUpdateResponse(const golf::collections_update_rank_response& update);

    static bool IsFeatureUnlockedForLevel(int level);
    static bool IsFeatureUnlocked();
    /// The server has told what they are worth.
    bool IsFeatureUnlockedAndReady() const { return status && IsFeatureUnlocked(); }

    /// Those that the server counts, as they are now, in the order in which they are shown.
    std::vector<GolfCollection> GetGolfCollectionsList() const;
    /// Nothing when the server doesn't count it.
    std::optional<GolfCollection> FindCollection(uint32_t collectionId) const;
    double GetMultiplier(uint32_t collectionId) const;

    /// 0 without collections: so much more than once do points in the rankings count.
    double LeaderBoardMultiplier() const;
    /// Of the way through all tiers, 0 to 1.
    double GetMultiplierProgression() const;
    static int GetTiersCount();
    /// Of the box that the next tier brings.
    Sprite* GetUserNextPrizeSpriteByMultiplier() const;

    bool ArePrizesAvailable() const { return status && !status->UnclaimedPrizes.empty(); }
    /// Shows the prize that waits, unless it is being claimed.
    void TryToShowPrizesPopup();

    // The frames around players
    Look OfPlayer() const override;
    Look Of(double multiplier, int level) const override;
    Sprite* FindFrame(const std::string& name) const override;
    std::string FrameToClaim() const override { return status ? GetTierFrameSpriteName(status->GetFirstTierIdToClaim()) : ""; }

    const RecordTable<uint32_t, ZOCollections::CollectionsConfigData>& GetCollections() const { return *collections; }
    void SetupItemInCollectionsData(uint32_t itemId, uint32_t collectionId);

    void OnWake() override;

private:
    void TakeConfiguration();
    void OnLevelChanged(int level);
    void SendCollectionsStatusRequest();
    void OnCollectionsStatusReceived(std::optional<ZOCollections::CollectionsStatus> next);

    Routine ShowPrizesWhenFree();
    void SendClaimTierRequest();
    using ClaimAnswer = Question::Answer<golf::claim_collections_response>;
    void ReceiveClaimPrizeResponse(const ClaimAnswer& answer);
    static void OpenPrize(const golf::claim_collections_response& prize, const ClaimAnswer& answer);

    static std::string GetTierFrameSpriteName(uint32_t tier);
    uint32_t GetUserTierIdToShow() const;
    void SaveLastFrameId() const;
    static std::string RememberedFrame();

    NotCloned<RecordTable<uint32_t, ZOCollections::CollectionsConfigData>> collections;
    std::optional<ZOCollections::CollectionsStatus> status;
    Question asking, claiming;
    RoutineHandle showingPrizes;
};
