#include "progression/collections/GolfCollectionsManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "config/handlers/GoalsConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "content/downloads/SpriteManagers.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "menu/UIPopupPriorityManager.h"
#include "progression/collections/UICollectionsPage.h"
#include "protocol/Collections.h"
#include "protocol/Message.h"
#include "rewards/Delivery.h"
#include "rewards/cards/UICardsSpawnPage.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "ui/RoomsAbove.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIManager.h"

using golf::req;
using ZOCollections::CollectionsStatus;
constexpr ZOCollections::CollectionPerk multiplierPerk = GolfCollectionPerk::LeaderBoardMultiplier;

REGISTER(GolfCollectionsManager) {}

static const GolfCollectionsConfigurationHandler& Configs() {
    return *ConfigurationHandlers::Current().CollectionsConfigs;
}

void GolfCollectionsManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<ICollectionFrames>(this);
    UIPopupPriorityManager::GetOrCreate(true)
        ->TurnOf(AutomaticPopup::CollectionPrizes)
        .Once(this, &GolfCollectionsManager::TryToShowPrizesPopup);
    if (FramesDownloadManager* frames = FramesDownloadManager::Get())
        frames->OnBundleLoadedInRam.Do(this, [this](const std::string& name, Sprite* picture) { FrameLoaded.Raise(name, picture); });
    if (ConfigurationManager* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.Add(this, &GolfCollectionsManager::TakeConfiguration);
    TakeConfiguration();
}

// What belongs together

void GolfCollectionsManager::TakeConfiguration() {
    *collections = {};
    for (const CustomizationItemConfig& item : ConfigurationHandlers::Current().CustomizationConfigs->GetItems())
        if (item.CollectionId > 0) SetupItemInCollectionsData(static_cast<uint32_t>(item.ID), static_cast<uint32_t>(item.CollectionId));
}

void GolfCollectionsManager::SetupItemInCollectionsData(uint32_t itemId, uint32_t collectionId) {
    collections->AddUnique(collectionId, {collectionId, {}});
    std::vector<uint32_t>& items = collections->Find(collectionId)->ItemsList;
    if (std::ranges::find(items, itemId) == items.end()) items.push_back(itemId);
}

std::vector<GolfCollection> GolfCollectionsManager::GetGolfCollectionsList() const {
    std::vector<GolfCollection> list;
    for (const ZOCollections::CollectionsConfigData& collection : *collections)
        if (status && status->UserStatus.contains(collection.CollectionId))
            list.emplace_back(collection.CollectionId, collection.ItemsList);
    std::ranges::sort(list, std::less());
    return list;
}

std::optional<GolfCollection> GolfCollectionsManager::FindCollection(uint32_t collectionId) const {
    const ZOCollections::CollectionsConfigData* collection = collections->Find(collectionId);
    if (!collection || !status || !status->UserStatus.contains(collectionId)) return std::nullopt;
    return GolfCollection(collectionId, collection->ItemsList);
}

// What the server tells

bool GolfCollectionsManager::IsFeatureUnlockedForLevel(int level) {
    return level >= Configs().MinLevelForFeature;
}

bool GolfCollectionsManager::IsFeatureUnlocked() {
    const PlayerData* player = PlayerData::Instance();
    return player && IsFeatureUnlockedForLevel(player->ActivityDetails->Level());
}

void GolfCollectionsManager::OnSessionStateReceived(bool userHasChanged) {
    if (userHasChanged) OnCollectionsStatusReceived(std::nullopt);
    PlayerData::Instance()->ActivityDetails->OnLevelChanged.Once(this, &GolfCollectionsManager::OnLevelChanged);
    SendCollectionsStatusRequest();
}

void GolfCollectionsManager::OnLevelChanged(int) {
    if (!status && !asking.IsAwaited()) SendCollectionsStatusRequest();
}

void GolfCollectionsManager::SendCollectionsStatusRequest() {
    if (!IsFeatureUnlocked()) return status.reset();
    asking = Question::Ask<req::get_collections_response>(golf::Message(req::get_collections_request), this, [this](const auto& answer) {
        if (!answer) return;  // the new session has asked again
        const auto* told = answer.Success();
        if (!told) return status.reset();
        OnCollectionsStatusReceived(CollectionsStatus(told->collections_state.OrDefault()));
        SaveLastFrameId();
    });
}

void GolfCollectionsManager::OnCollectionsStatusReceived(std::optional<CollectionsStatus> next) {
    status = std::move(next);
    OnCollectionsStatusChangedAction.Raise();
    PlayerChanged.Raise();
}

void GolfCollectionsManager::ReceiveCollectionUpdateResponse(const golf::collections_update_rank_response& update) {
    if (!status || update.status != golf::collections_update_rank_response::success) return;
    const CollectionsStatus next(update.collections_state.OrDefault());
    for (uint32_t id : update.updated_collections) {
        const auto known = status->UserStatus.find(id);
        if (known == status->UserStatus.end() || !next.UserStatus.contains(id)) continue;
        const double value = next.GetValue(id, multiplierPerk);
        if (std::exchange(known->second[multiplierPerk], value) != value) OnCollectionsStatusUpdatedAction.Raise(id, value);
    }
    if (next.UnclaimedPrizes.size() > status->UnclaimedPrizes.size()) {
        status->UnclaimedPrizes = next.UnclaimedPrizes;
        if (!showingPrizes) showingPrizes = Start(ShowPrizesWhenFree());
    }
    PlayerChanged.Raise();
}

// What they are worth

double GolfCollectionsManager::GetMultiplier(uint32_t collectionId) const {
    return status ? status->GetValue(collectionId, multiplierPerk) : 0;
}

double GolfCollectionsManager::LeaderBoardMultiplier() const {
    return status ? status->GetCurrentValueByPerk(multiplierPerk) : 0;
}

int GolfCollectionsManager::GetTiersCount() {
    return static_cast<int>(Configs().tiers.Count());
}

double GolfCollectionsManager::GetMultiplierProgression() const {
    return GetTiersCount() > 0 ? std::min(LeaderBoardMultiplier() / GetTiersCount(), 1.0) : 0;
}

Sprite* GolfCollectionsManager::GetUserNextPrizeSpriteByMultiplier() const {
    const int next = static_cast<int>(CollectionsStatus::TierOf(LeaderBoardMultiplier())) + 1;
    const GolfCollectionTierConfigData* tier = Configs().tiers.Find(next);
    return BoxesManager::GetBoxSpriteFromInt(tier ? tier->prizeId : 0, false);
}

// Prizes

/// Not over a match, an open box, or anything else that the player is busy with.
Routine GolfCollectionsManager::ShowPrizesWhenFree() {
    const auto isBusy = [] {
        const IMatchState* match = RoomAbove<IMatchState>();
        const auto* page = UIManager::Instance->Get<UICollectionsPage>();
        return (match && !match->IsOffgame()) || UICardsSpawnPage::Current() || UIManager::Instance->Popups().ActivePopupsCount() > 0 ||
               (page && page->IsUpgradeItem());
    };
    // For a moment, not a frame: a box that an answer brought may be about to show.
    constexpr double longEnough = 0.5;  // seconds
    for (double freeSince = RealTime::Now(); RealTime::Now() - freeSince < longEnough;) {
        if (isBusy()) freeSince = RealTime::Now();
        co_await NextFrame();
    }
    TryToShowPrizesPopup();
}

void GolfCollectionsManager::TryToShowPrizesPopup() {
    if (!IsFeatureUnlockedAndReady() || claiming.IsAwaited()) return;
    const GolfCollectionTierConfigData* tier = Configs().tiers.Find(static_cast<int>(status->GetFirstTierIdToClaim()));
    if (!tier || !ArePrizesAvailable()) return;
    auto* popup = UIManager::Instance->Show<UIMultiplePrizePopup>();
    popup->Setup(
        {BoxItem::Announce(ProductIdsMapper::Frame, 1), BoxItem::Announce(tier->prizeId, 1)},
        [self = Ref<GolfCollectionsManager>(this)] {
            if (self) self->SendClaimTierRequest();
        },
        false);
    popup->SetupTexts("levelup_title", "collection_acquisition_popup_descr", "menu_collect");
}

void GolfCollectionsManager::SendClaimTierRequest() {
    const uint32_t tier = status ? status->GetFirstTierIdToClaim() : 0;
    if (tier == 0) return;
    claiming = Question::Ask<req::claim_collections_response>(golf::Message<req::claim_collections_request>({.milestone_id = tier}), this,
                                                              &GolfCollectionsManager::ReceiveClaimPrizeResponse);
}

void GolfCollectionsManager::ReceiveClaimPrizeResponse(const ClaimAnswer& answer) {
    if (!answer) return;  // the new session's status tells what came of it
    const auto* prize = answer.Success();
    if (!prize) {
        UIFeedbackMessage::Say("feedback_error");
        if (status) status->UnclaimedPrizes.clear();  // until it is known what there is
        return SendCollectionsStatusRequest();
    }
    OpenPrize(*prize, answer);
    if (!status) return;
    status->UnclaimedPrizes = prize->collection_state.OrDefault().unclaimed_milestones_ids;
    SaveLastFrameId();
    OnCollectionsTierClaimedAction.Raise();
    PlayerChanged.Raise();
}

void GolfCollectionsManager::OpenPrize(const golf::claim_collections_response& prize, const ClaimAnswer& answer) {
    Prizes contents = Delivery(*answer).Take(prize.items_won);
    const int box = prize.update_data.empty() ? 0 : prize.update_data.front().product_id;
    if (answer.wasInterrupted || !BoxesManager::IsBox(box)) return Delivery::CreditAll(contents);
    const bool mayHaveVideo = ProductIdsMapper::ProductIsTimedBag(box) && prize.video_card_available;
    BoxesManager::Instance()->OpenBox(BoxesManager::GetCategoryFromInt(box), BoxOpening::Collections, false);
    BoxesManager::Instance()->OnProgressiveChestResponse(std::move(contents), mayHaveVideo);
}

// Frames

ICollectionFrames::Look GolfCollectionsManager::OfPlayer() const {
    if (!IsFeatureUnlocked()) return {};
    if (!status) return {.frame = RememberedFrame()};
    return {.frame = GetTierFrameSpriteName(GetUserTierIdToShow()), .bonus = LeaderBoardMultiplier()};
}

ICollectionFrames::Look GolfCollectionsManager::Of(double multiplier, int level) const {
    if (!IsFeatureUnlockedForLevel(level)) return {};
    return {.frame = GetTierFrameSpriteName(CollectionsStatus::TierOf(multiplier)), .bonus = multiplier};
}

Sprite* GolfCollectionsManager::FindFrame(const std::string& name) const {
    const FramesDownloadManager* frames = FramesDownloadManager::Get();
    const FrameBundleData* frame = frames ? frames->GetFramesBundleData(name) : nullptr;
    return frame ? frame->sprite.Get() : nullptr;
}

std::string GolfCollectionsManager::GetTierFrameSpriteName(uint32_t tier) {
    const GolfCollectionTierConfigData* config = Configs().tiers.Find(static_cast<int>(tier));
    return config ? config->Icon : "";
}

/// The highest one whose prize the player has: the frame comes with it.
uint32_t GolfCollectionsManager::GetUserTierIdToShow() const {
    if (!ArePrizesAvailable()) return status->GetCollectionTierIdByPerk(multiplierPerk);
    const uint32_t next = status->GetFirstTierIdToClaim();
    return next > 0 ? next - 1 : 0;
}

/// Before the server has told anything the player sees the frame that he had last.
static std::string FrameKey() {
    return PlayerData::Instance()->Id() + "_last_frame_id";
}
void GolfCollectionsManager::SaveLastFrameId() const {
    Settings::Player().SetText(FrameKey(), GetTierFrameSpriteName(GetUserTierIdToShow()));
}
std::string GolfCollectionsManager::RememberedFrame() {
    return Settings::Player().GetText(FrameKey());
}
