#include "progression/missions/GolfMissionsManager.h"

#include <algorithm>
#include <utility>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "content/downloads/SpriteManagers.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/canvas/Sprite.h"
#include "engine/time/Clocks.h"
#include "menu/doors/Boxes.h"
#include "menu/doors/Purchases.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Missions.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"

using golf::req;
using ZOGameEvents::GameEventsSystem;
using ZOMissions::MissionClaim;
using ZOMissions::MissionsStatusServerData;

REGISTER(GolfMissionsManager) {}

static constexpr const char* BigChestSlot = "big_chest";

static const GolfMissionsConfigurationHandler& Configuration() {
    return *ConfigurationHandlers::Current().MissionsConfigs;
}

int GolfMissionsManager::MinLevelForFeature() {
    return Configuration().MinLevelForFeature;
}
int GolfMissionsManager::MaxMissions() {
    return Configuration().MaxMissions;
}

// The status

void GolfMissionsManager::StartSession(bool isNewUser) {
    isNewSession = true;
    if (isNewUser || !MissionsFeatureConfig::IsFeatureEnabled()) RemoveAllMissions();
    if (!MissionsFeatureConfig::IsFeatureEnabled()) return;
    PlayerData::Instance()->ActivityDetails->OnLevelChanged.Once(this, &GolfMissionsManager::OnLevelChanged);
    SendMissionsStatusRequest();
}

void GolfMissionsManager::OnLevelChanged(int level) {
    if (!GetStatus() && level >= MinLevelForFeature()) SendMissionsStatusRequest();
}

void GolfMissionsManager::SendMissionsStatusRequest() {
    statusAsked = Question::Ask<req::get_missions_response>(golf::Message(req::get_missions_request), this, [this](const auto& answer) {
        if (!answer) return;  // the new session has asked again
        if (const auto* told = answer.Told()) return MissionStatusReceived(*told);
        hadNoMissions = true;
        RemoveAllMissions();
    });
}

void GolfMissionsManager::MissionStatusReceived(const golf::get_missions_response& told) {
    // What happened before the first mission was there doesn't count for it.
    if (std::exchange(hadNoMissions, false)) GameEventsSystem::ForgetWaiting();
    if (!GetStatus()) status->emplace();
    MissionsStatusServerData& now = **status;
    if (std::exchange(isNewSession, false))
        for (const auto& mission : std::vector(now.missions))
            if (std::ranges::find(told.missions, mission->SlotId, &golf::mission::slot_id) == told.missions.end()) RemoveMission(*mission);
    for (const golf::mission& one : told.missions) {
        if (one.slot_id == BigChestSlot)
            now.bigPrizeStatus = {ZOMissions::ConvertProtoMissionPrizes(one.prizes), one.current_progression, one.goal};
        else
            UpdateStatusFromProtoStatus(one);
    }
    now.CanReplace = told.can_replace;
    now.secsToNextGeneration = static_cast<float>(told.secs_to_next_timestamp);
    statusTime = NativeTime::Now();
    CheckBundles();
    OnMissionsStatusChangedAction.Raise();
    RaiseEventsOfToday();
}

void GolfMissionsManager::UpdateStatusFromProtoStatus(const golf::mission& told) {
    auto& missions = (*status)->missions;
    auto place = std::ranges::find(missions, told.slot_id, &Mission::SlotId);
    if (place != missions.end() && (*place)->Id() == told.id) return (*place)->Update(told);
    const GolfMissionConfigData* config = Configuration().missions.Find(told.id);
    if (!config) return Log::Error("mission {} CONFIG DATA NOT FOUND", told.id);

    const auto mission = std::make_shared<Mission>(
        *config, told, [this](Mission& counting, std::uint32_t value) { SendMissionScoreUpdateRequest(counting, value); });
    if (place == missions.end()) {
        missions.push_back(mission);
    } else {
        GameEventsSystem::RemoveGameEventItem(*place, this);
        *place = mission;
    }
    GameEventsSystem::AddGameEventItem(mission, this);
}

/// Somebody may have logged in or reached a level before there was a mission that waits for it.
void GolfMissionsManager::RaiseEventsOfToday() {
    for (const auto& mission : std::vector((*status)->missions))
        for (const std::string& event : mission->Config.gameEvent) {
            if (event == "login_evt") GameStatus::Instance()->TriggerLoginGameEvent();
            if (event == "level_up_evt")
                GameEventsSystem::TriggerGameEvent<level_up_evt>(
                    {{"step", 0}, {"level", PlayerData::Instance()->ActivityDetails->Level()}});
        }
}

void GolfMissionsManager::RemoveMission(const Mission& mission) {
    auto& missions = (*status)->missions;
    const auto place = std::ranges::find(missions, &mission, &std::shared_ptr<Mission>::get);
    if (place == missions.end()) return;
    GameEventsSystem::RemoveGameEventItem(*place, this);
    missions.erase(place);
}

void GolfMissionsManager::RemoveAllMissions() {
    if (GetStatus())
        for (const auto& mission : std::vector((*status)->missions)) RemoveMission(*mission);
    CheckBundles();
    if (!GetStatus()) return;
    status->reset();
    OnMissionsStatusChangedAction.Raise();
}

void GolfMissionsManager::CheckBundles() {
    MissionsDownloadManager* packs = MissionsDownloadManager::Get();
    std::vector<std::string> wanted;
    if (GetStatus())
        for (const auto& mission : (*status)->missions)
            if (std::ranges::find(wanted, mission->Config.packageBundle) == wanted.end()) wanted.push_back(mission->Config.packageBundle);
    const auto without = [](std::vector<std::string> names, const std::vector<std::string>& others) {
        std::erase_if(names, [&](const std::string& name) { return std::ranges::find(others, name) != others.end(); });
        return names;
    };
    if (packs && wanted.empty()) {
        packs->UnLoadAllBundles();
    } else if (packs) {
        if (const auto dismissed = without(usedPacks, wanted); !dismissed.empty()) packs->NotifyDismissForBundles(dismissed);
        if (const auto added = without(wanted, usedPacks); !added.empty()) packs->NotifyUseOfBundles(added);
    }
    usedPacks = std::move(wanted);
}

// Time

float GolfMissionsManager::GetTimeToNextGeneration() const {
    if (!GetStatus() || GetStatus()->secsToNextGeneration < 0) return -1;
    return std::max(GetStatus()->secsToNextGeneration - static_cast<float>(NativeTime::Now() - statusTime), 0.0f);
}

void GolfMissionsManager::Refresh() {
    constexpr double lately = 10;  // seconds
    if (AreInputsEnabled() && NativeTime::Now() - statusTime > lately) SendMissionsStatusRequest();
}

void GolfMissionsManager::OnFrame() {
    const bool hasRoom = GetStatus() && static_cast<int>(GetStatus()->missions.size()) < MaxMissions();
    if (hasRoom && GetTimeToNextGeneration() == 0 && !refreshing && AreInputsEnabled())
        refreshing = Start(RequestStatusUpdateDelayedTask(2));
}

Routine GolfMissionsManager::RequestStatusUpdateDelayedTask(float seconds) {
    co_await Seconds(seconds);
    SendMissionsStatusRequest();
    while (statusAsked.IsAwaited()) co_await NextFrame();
}

// Progress

void GolfMissionsManager::SendMissionScoreUpdateRequest(Mission& mission, std::uint32_t value) {
    const std::uint32_t before = mission.ExpectedProgress();
    req request = golf::Message<req::score_mission_request>({.slot_id = mission.SlotId, .value = value});
    mission.OnAsked(value);
    Question::Ask<req::score_mission_response>(
        std::move(request), this, [this, id = mission.Id()](const auto& answer) { ReceiveMissionScoreUpdateResponse(id, answer); });
    OnMissionScoreUpdateRequestAction.Raise(mission, before, value);
}

void GolfMissionsManager::ReceiveMissionScoreUpdateResponse(const std::string& missionId, const ScoreAnswer& answer) {
    Mission* mission = GetMissionByMissionId(missionId);
    if (!mission) return;  // claimed or replaced meanwhile
    const auto* counted = answer.Success();
    mission->OnAnswered(answer && !counted);
    if (!counted || !counted->mission || counted->mission->id != missionId) return;
    const std::uint32_t before = mission->progress;
    mission->Update(*counted->mission);
    if (mission->progress != before) OnMissionsProgressChangedAction.Raise(*mission, before, mission->progress);
    OnMissionsStatusChangedAction.Raise();
}

ZOMissions::Mission* GolfMissionsManager::GetMissionByMissionId(const std::string& missionId) const {
    if (!GetStatus()) return nullptr;
    const auto& missions = GetStatus()->missions;
    const auto found = std::ranges::find(missions, missionId, &Mission::Id);
    return found == missions.end() ? nullptr : found->get();
}

int GolfMissionsManager::CompletedMissions() const {
    return GetStatus() ? static_cast<int>(std::ranges::count_if(GetStatus()->missions, &Mission::IsCompleted)) : 0;
}

bool GolfMissionsManager::IsBigPrizeCompleted() const {
    return GetStatus() && GetStatus()->bigPrizeStatus && GetStatus()->bigPrizeStatus->IsCompleted();
}

// Claims

bool GolfMissionsManager::AreInputsEnabled() const {
    const GolfNetworkManager* link = GolfNetworkManager::Instance();
    return GetStatus() && link && link->IsConnected() && !statusAsked.IsAwaited() && !claimAsked.IsAwaited() && !replaceAsked.IsAwaited();
}

void GolfMissionsManager::SendClaimMissionPrizeRequest(const Mission& mission) {
    if (AreInputsEnabled()) Claim(mission.SlotId);
}

void GolfMissionsManager::SendClaimBigPrizeRequest() {
    if (AreInputsEnabled() && IsBigPrizeCompleted()) Claim(BigChestSlot);
}

void GolfMissionsManager::Claim(const std::string& slot) {
    claimAsked = Question::Ask<req::claim_mission_response>(golf::Message<req::claim_mission_request>({.slot_id = slot}), this,
                                                            [=, this](const auto& answer) { ReceiveClaimPrizeResponse(slot, answer); });
}

void GolfMissionsManager::ReceiveClaimPrizeResponse(const std::string& slot, const ClaimAnswer& answer) {
    const auto* given = answer.Success();
    if (!given) return;
    const Delivery delivery(*answer);
    MissionClaim claim{.boxId = static_cast<int>(given->timed_bag_id),
                       .isVideoCardAvailable = given->video_card_available,
                       .prizes = delivery.Take(given->prizes)};
    const Prizes inBox = delivery.Take(given->items_won);
    claim.prizes.insert(claim.prizes.end(), inBox.begin(), inBox.end());
    if (!GetStatus()) return Delivery::CreditAll(claim.prizes);

    MissionsStatusServerData& now = **status;
    for (const golf::user_info_update& change : given->prizes)
        if (change.type == golf::user_info_update::big_chest_point && now.bigPrizeStatus) {
            now.bigPrizeStatus->progress = static_cast<std::uint32_t>(change.final_amount);
            claim.bigPrizePoints = static_cast<std::uint32_t>(change.delta_amount);
        }
    if (const auto place = std::ranges::find(now.missions, slot, &Mission::SlotId); place != now.missions.end()) {
        claim.mission = *place;
        RemoveMission(*claim.mission);
    }
    if (!given->skip_timestamp) {
        now.secsToNextGeneration = static_cast<float>(given->secs_to_next_timestamp);
        statusTime = NativeTime::Now();
    }
    if (!answer.wasInterrupted) Claimed.Raise(claim);
    Delivery::CreditAll(claim.prizes);
    CheckBundles();
    OnMissionsStatusChangedAction.Raise();
    if (given->skip_timestamp || !claim.mission) SendMissionsStatusRequest();  // another mission, or the next big prize
}

// Replacing

void GolfMissionsManager::SendReplaceMissionRequest(const Mission& mission) {
    if (!AreInputsEnabled()) return;
    if (GetStatus()->CanReplace) return Replace(mission.SlotId, false, 0);
    PayWithProduct(REPLACE_MISSION_PRODUCT_ID, [this, slot = mission.SlotId](std::uint32_t product) { Replace(slot, false, product); });
}

void GolfMissionsManager::SendGetNewMissionRequest() {
    if (!AreInputsEnabled() || FreeSlot().empty()) return;
    PayWithProduct(REQUEST_NEW_MISSION_PRODUCT_ID, [this](std::uint32_t product) {
        if (const std::string slot = FreeSlot(); !slot.empty()) Replace(slot, true, product);  // a mission may have come meanwhile
    });
}

void GolfMissionsManager::PayWithProduct(const std::string& product, std::function<void(std::uint32_t productId)> use) {
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product);
    IPurchases* purchases = RoomAbove<IPurchases>();
    if (!row || !purchases) return Log::Error("nobody sells {}", product);
    const int id = row->ProductId;
    const ProductInfo* owned = PlayerData::Instance()->UserProducts->GetProductInfo(id);
    if (owned && owned->quantity > 0) return use(static_cast<std::uint32_t>(id));

    purchases->Checkout(product, [self = Ref<GolfMissionsManager>(this), id, use = std::move(use)](Prizes&) {
        if (self) use(static_cast<std::uint32_t>(id));
    });
}

void GolfMissionsManager::Replace(const std::string& slot, bool isNew, std::uint32_t productId) {
    using Replacement = golf::replace_mission_request;
    req request = golf::Message<req::replace_mission_request>(
        {.type = isNew ? Replacement::new_ : Replacement::replace, .slot_id = slot, .purchase_id = productId});
    replaceAsked = Question::Ask<req::replace_mission_response>(std::move(request), this, [=, this](const auto& answer) {
        const auto* replaced = answer.Success();
        if (!replaced) return;
        if (productId != 0) {
            UserProducts& products = *PlayerData::Instance()->UserProducts;
            const ProductInfo* owned = products.GetProductInfo(static_cast<int>(productId));
            if (owned && owned->quantity > 0)
                products.UpdateProduct(owned->id, golf::user_info_update::product, static_cast<std::uint64_t>(owned->quantity - 1), false);
        }
        if (!GetStatus() || !replaced->mission) return;
        if (productId == 0) (*status)->CanReplace = false;
        UpdateStatusFromProtoStatus(*replaced->mission);
        CheckBundles();
        OnMissionsStatusChangedAction.Raise();
    });
}

std::string GolfMissionsManager::FreeSlot() const {
    for (int number = 1; GetStatus() && number <= MaxMissions(); number++) {
        std::string slot = "slot_" + std::to_string(number);
        if (std::ranges::find(GetStatus()->missions, slot, &Mission::SlotId) == GetStatus()->missions.end()) return slot;
    }
    return {};
}

// Pictures and names

Sprite* GolfMissionsManager::GetBoxIcon(std::string_view kind) {
    const IBoxes* boxes = RoomAbove<IBoxes>();
    return boxes ? boxes->IconOf(std::string(kind)) : nullptr;
}

Sprite* GolfMissionsManager::GetPrizeSpriteFromID(std::uint32_t productId) {
    const int id = static_cast<int>(productId);
    if (id == ProductIdsMapper::HardCurrency) return Sprite::Find("sp_HardCurrency_1");
    if (id == ProductIdsMapper::SoftCurrency) return Sprite::Find("sp_SoftCurrency_1");
    return BoxesManager::IsBox(id) ? GetBoxIcon(Name(BoxesManager::GetCategoryFromInt(id))) : nullptr;
}

Sprite* GolfMissionsManager::GetBigPrizeIcon() const {
    const ZOMissions::MissionsStatusServerData* now = GetStatus();
    if (!now || !now->bigPrizeStatus || now->bigPrizeStatus->prizes.empty()) return GetBoxIcon("timedPremium");
    return GetPrizeSpriteFromID(now->bigPrizeStatus->prizes.front().prizeId);
}

std::string GolfMissionsManager::GetBigPrizeStringLocalized() const {
    const ZOMissions::MissionsStatusServerData* now = GetStatus();
    if (!now || !now->bigPrizeStatus || now->bigPrizeStatus->prizes.empty()) return {};
    return BoxesManager::GetChestStringNameFromInt(static_cast<int>(now->bigPrizeStatus->prizes.front().prizeId));
}
