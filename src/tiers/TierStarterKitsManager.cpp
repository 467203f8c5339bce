#include "tiers/TierStarterKitsManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/TierStarterKitsConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/downloads/SpriteManagers.h"
#include "core/time/DateTimeUtil.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "menu/Menu.h"
#include "menu/doors/FriendRooms.h"

REGISTER(TierStarterKitsManager) {}

/// Null, without a word, for a kit that isn't there.
static const TierStarterKitsData* Defined(int starterKitId) {
    return ConfigurationHandlers::Current().TierStarterKitsConfigs->StarterKitsByID.Find(starterKitId);
}

// One kit

StarterKitPromoState::StarterKitPromoState(int starterKitId) : starterKitId(starterKitId), baseTime(NativeTime::Now()) {
    const Settings& settings = Settings::Player();
    lastActivationTriggerIdx = settings.GetInt(Key("_starterkit_trigger_"));
    matchPlayed = settings.GetInt(Key("_starterkit_matches_"));
    alreadyVisited = settings.GetInt(Key("_starterkit_first_")) > 0;

    const std::string end = settings.GetText(Key("_starterkit_"));
    const std::optional<DateTime> date = end.empty() ? std::nullopt : DateTimeUtil::DateStrToDateTime(end);
    if (!date) return;
    const double left = static_cast<double>(date->ticks - DateTime::LocalNow().ticks) / static_cast<double>(DateTime::ticksPerSecond);
    if (left > 0) timer = std::min<double>(left, Defined(starterKitId)->Duration);  // a clock that was put back gains nothing
}

std::string StarterKitPromoState::Key(const char* what) const {
    return PlayerData::Instance()->Id() + what + std::to_string(starterKitId);
}

double StarterKitPromoState::GetElapsedTime() const {
    if (Defined(starterKitId)->WithoutTimer) return TierStarterKitsManager::IsOwned(starterKitId) ? -1 : 1;
    const double left = timer - (NativeTime::Now() - baseTime);
    return left > 0 ? left : -1;
}

bool StarterKitPromoState::IsCompleted() const {
    return lastActivationTriggerIdx >= static_cast<int>(Defined(starterKitId)->GetTriggerMatches().size());
}

bool StarterKitPromoState::ConditionsAreMet(bool forceForFirstVisit) const {
    const TierStarterKitsData& kit = *Defined(starterKitId);
    if (PlayerData::Instance()->ActivityDetails->Level() > kit.LevelMax || IsCompleted()) return false;
    const int needed = kit.GetTriggerMatches()[static_cast<size_t>(lastActivationTriggerIdx)];
    return needed >= 0 && (matchPlayed >= needed || forceForFirstVisit);
}

void StarterKitPromoState::StartPromo() {
    timer = Defined(starterKitId)->Duration;
    baseTime = NativeTime::Now();
    lastActivationTriggerIdx++;
    matchPlayed = 0;
    Settings& settings = Settings::Player();
    settings.SetText(Key("_starterkit_"), DateTimeUtil::DateTimeToDateStr(DateTime::LocalNow().AddSeconds(timer)));
    settings.SetInt(Key("_starterkit_trigger_"), lastActivationTriggerIdx);
    settings.SetInt(Key("_starterkit_matches_"), matchPlayed);
}

void StarterKitPromoState::CountMatch() {
    Settings::Player().SetInt(Key("_starterkit_matches_"), ++matchPlayed);
}

bool StarterKitPromoState::SetAlreadyVisited() {
    if (alreadyVisited) return false;
    alreadyVisited = true;
    Settings::Player().SetInt(Key("_starterkit_first_"), 1);
    return true;
}

// All of them

void TierStarterKitsManager::OnSessionStateReceived() {
    StarterKitPromoStates.clear();
    for (const TierStarterKitsData& kit : ConfigurationHandlers::Current().TierStarterKitsConfigs->StarterKitsByID)
        StarterKitPromoStates.emplace(kit.ID, StarterKitPromoState(kit.ID));
    PlayerData::Instance()->ActivityDetails->OnLevelChanged.Once(this, &TierStarterKitsManager::OnLevelChanged);
    CheckBundlesToDownload();
}

// Their packs

bool TierStarterKitsManager::IsStarterKitDownloadable(const TierConfig& tier) const {
    const TierStarterKitsData* kit = Defined(tier.StarterKitId);
    if (!kit || kit->Package.empty() || IsOwned(kit->ID)) return false;
    const PlayerData& player = *PlayerData::Instance();
    const int level = player.ActivityDetails->Level();
    const bool isFarAway = player.TiersData->IsTierLocked(static_cast<uint32_t>(tier.ID)) && tier.LevelLock > level + 1;
    if (isFarAway || level > kit->LevelMax) return false;
    return GetPromoElapsedTime(kit->ID) > 0 || !IsStarterKitCompleted(kit->ID);
}

void TierStarterKitsManager::CheckBundlesToDownload() {
    bundlesToDownload.clear();
    for (const TierConfig& tier : ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID) {
        if (!IsStarterKitDownloadable(tier)) continue;
        const std::string& package = Defined(tier.StarterKitId)->Package;
        if (!std::ranges::count(bundlesToDownload, package)) bundlesToDownload.push_back(package);
    }
    if (auto* packs = TierStarterKitsDownloadManager::Get()) packs->SetRequestsAsDownloadable(bundlesToDownload);
}

void TierStarterKitsManager::NotifyUse() {
    if (auto* packs = TierStarterKitsDownloadManager::Get()) packs->SetRequestsLoadInRam(bundlesToDownload, true);
}
void TierStarterKitsManager::NotifyUnuse() {
    if (auto* packs = TierStarterKitsDownloadManager::Get()) packs->SetRequestsLoadInRam(bundlesToDownload, false);
}

// Offers

const TierStarterKitsData* TierStarterKitsManager::KitOf(int tierId) {
    const TierConfig* tier = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId);
    return tier ? Defined(tier->StarterKitId) : nullptr;
}

bool TierStarterKitsManager::IsOwned(int starterKitId) {
    return PlayerData::Instance()->UserProducts->IsProductOwned(starterKitId);
}

void TierStarterKitsManager::OnTierVisit(int tierId) {
    const TierStarterKitsData* kit = KitOf(tierId);
    const auto state = kit ? StarterKitPromoStates.find(kit->ID) : StarterKitPromoStates.end();
    if (state == StarterKitPromoStates.end() || state->second.GetElapsedTime() > 0 || IsOwned(kit->ID)) return;
    const bool isFirstVisit = state->second.SetAlreadyVisited();
    const PlayerData& player = *PlayerData::Instance();
    if (player.TiersData->IsTierLocked(static_cast<uint32_t>(tierId))) return;
    const int ticket = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId)->FreeTicketId;
    if (player.UserProducts->GetFreeTicketsAmount(ticket) == 0 && state->second.ConditionsAreMet(isFirstVisit)) StartPromo(kit->ID);
}

void TierStarterKitsManager::OnMatchPlayed(int tierId) {
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    const TierStarterKitsData* kit = KitOf(tierId);
    const auto state = kit ? StarterKitPromoStates.find(kit->ID) : StarterKitPromoStates.end();
    if ((rooms && rooms->HasRoom()) || state == StarterKitPromoStates.end() || state->second.GetElapsedTime() > 0) return;
    state->second.CountMatch();
}

void TierStarterKitsManager::StartPromo(int starterKitId) {
    const auto state = StarterKitPromoStates.find(starterKitId);
    if (state == StarterKitPromoStates.end() || !Defined(starterKitId)) return;
    state->second.StartPromo();
    Activated.Raise(starterKitId, state->second.OffersMade());
}

bool TierStarterKitsManager::IsStarterKitActive(int starterKitId) const {
    return Menu::Has("UIShopPage") && Defined(starterKitId) && !IsOwned(starterKitId) && GetPromoElapsedTime(starterKitId) > 0;
}

double TierStarterKitsManager::GetPromoElapsedTime(int starterKitId) const {
    const auto state = StarterKitPromoStates.find(starterKitId);
    return state == StarterKitPromoStates.end() || !Defined(starterKitId) ? -1 : state->second.GetElapsedTime();
}

bool TierStarterKitsManager::IsStarterKitCompleted(int starterKitId) const {
    const auto state = StarterKitPromoStates.find(starterKitId);
    return state != StarterKitPromoStates.end() && Defined(starterKitId) && state->second.IsCompleted();
}

TierStarterKitBundleData* TierStarterKitsManager::GetTierStarterKitBundleData(int starterKitId) const {
    const TierStarterKitsData* kit = Defined(starterKitId);
    const auto* packs = TierStarterKitsDownloadManager::Get();
    return kit && packs ? packs->GetData(kit->Package) : nullptr;
}
