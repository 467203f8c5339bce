#include "seasons/pass/SeasonManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/downloads/SpriteManagers.h"
#include "core/platform/PluginsUtils.h"
#include "engine/data/Dates.h"
#include "engine/data/Log.h"
#include "engine/storage/Settings.h"
#include "net/GameStatus.h"
#include "protocol/SeasonPass.h"
#include "seasons/pass/OnSeason.h"
#include "seasons/pass/UISeasonMenu.h"
#include "seasons/pass/UISeasonPassPopup.h"
#include "seasons/pass/UISeasonPointsFeedback.h"
#include "seasons/pass/UISeasonUnlockPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(SeasonManager) {}

void SeasonManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<ISeason>(this);
}

// The configuration of the season

static const SeasonConfigurationHandler& Seasons() {
    return *ConfigurationHandlers::Current().SeasonConfigs;
}

const SeasonConfigData* SeasonManager::Config() const {
    return Seasons().GetSeasonData(seasonId);
}

const SeasonProgressionConfigData* SeasonManager::RankRow(int rank) const {
    const SeasonConfigData* season = Config();
    if (!season) return nullptr;
    const auto row = std::ranges::find(season->progression, rank, &SeasonProgressionConfigData::rank);
    return row == season->progression.end() ? nullptr : *row;
}

int SeasonManager::RankCount() const {
    const SeasonConfigData* season = Config();
    return season ? static_cast<int>(season->progression.size()) : 0;
}

int SeasonManager::MaxRank() const {
    int most = 0;
    if (const SeasonConfigData* season = Config())
        for (const SeasonProgressionConfigData* row : season->progression) most = std::max(most, row->rank);
    return most;
}

SeasonBundleData* SeasonManager::GetBundleData() const {
    const SeasonConfigData* season = Config();
    const SeasonDownloadManager* looks = SeasonDownloadManager::Get();
    return season && looks ? looks->GetData(season->Package) : nullptr;
}

SeasonManager::ProgressionData SeasonManager::PointsToProgressionData(int points) const {
    const SeasonConfigData* season = Config();
    if (!season) return {};
    int previous = 0;
    for (const SeasonProgressionConfigData* row : season->progression) {
        const bool isComplete = points >= row->points;
        if (!isComplete || row->isMaxRank)
            return {.rank = row->rank + (isComplete ? 1 : 0),
                    .progressionStep = points - previous,
                    .progressionStepCap = row->points - previous,
                    .points = points};
        previous = row->points;
    }
    return {};
}

// What the server tells

void SeasonManager::OnSessionStateReceived(bool userHasChanged) {
    if (userHasChanged) uncollected->clear();
    RequestSeasonStatus(userHasChanged);
    PlayerData::Instance()->ActivityDetails->OnLevelChanged.Once(this, &SeasonManager::OnLevelChanged);
}

void SeasonManager::RequestSeasonStatus(bool userHasChanged) {
    asking = OnSeason::RequestSeasonStatus(*this, userHasChanged);
}

void SeasonManager::OnSeasonStatusReceived(const SeasonStatusServerData& status, bool userHasChanged) {
    askingLater.Stop();
    HaveToShowWelcomePopup = false;
    const std::string previousSeason = State == SeasonState::INACTIVE ? "" : seasonId;
    const bool wasPremium = isPremium;
    seasonId = status.ID;
    State = status.state;
    if (State != SeasonState::INACTIVE && !Config()) {
        Log::Error("SeasonManager - OnSeasonStatusReceived {} but no season data in config   ID: {}", Name(State), seasonId);
        State = SeasonState::INACTIVE;
    }
    const bool isOther = userHasChanged || previousSeason != seasonId;
    if (State != SeasonState::INACTIVE) {
        baseTime = PluginsUtils::GetNativeRealtimeSinceStartup();
        if (State == SeasonState::COMINGSOON)
            secsToStart = status.secsToStart;
        else
            TakeRunningSeason(status);
        if (isOther) {
            RankUp = false;
            LastSeenProgressionData = ActualProgressionData;
            GenerateRowsItemDataState();
        }
    }
    const bool hasBoughtPass = State != SeasonState::INACTIVE && !isOther && !wasPremium && isPremium;
    if (hasBoughtPass) SyncAllPremiumItemStatus();
    OnSeasonStatusChanged.Raise();
    if (hasBoughtPass) TellOfPass();
}

void SeasonManager::TakeRunningSeason(const SeasonStatusServerData& status) {
    secsToStart = -1;
    secsToEnd = status.secsToEnd;
    claimedPrizes = status.claimedPrizes;
    isPremium = status.isPremiumUser;
    ActualProgressionData = PointsToProgressionData(status.points);
    Settings& settings = Settings::Player();
    if (status.firstTimeInSeason && Rank() == 1) settings.SetInt(SettingsKey(), 1);
    HaveToShowWelcomePopup = settings.GetInt(SettingsKey()) == 1;
}

/// The season's page has a show of its own for it.
void SeasonManager::TellOfPass() {
    OnPlayerBecomePremium.Raise();
    if (GameStatus::Instance()->IsOffgame() && !UIManager::Instance->IsActiveInScene<UISeasonMenu>())
        UIManager::Instance->Show<UISeasonUnlockPopup>()->Setup(true);
}

std::string SeasonManager::SettingsKey(std::string_view ending) const {
    return PlayerData::Instance()->Id() + "_season_" + seasonId + std::string(ending);
}

void SeasonManager::OnWelcomePopupShown() {
    HaveToShowWelcomePopup = false;
    Settings::Player().SetInt(SettingsKey(), 0);
}

/// While no season is open for the player, nobody knows which one will be: any of them may begin at this level.
void SeasonManager::OnLevelChanged(int level) {
    if (State != SeasonState::INACTIVE) return;
    for (const SeasonConfigData& season : Seasons().GetSeasonsData())
        if (level >= season.UserLevelToUnlockFeature) return RequestSeasonStatus(false);
}

// Time

float SeasonManager::Left(double seconds) const {
    const double left = seconds - (PluginsUtils::GetNativeRealtimeSinceStartup() - baseTime);
    return left <= 0 ? -1 : static_cast<float>(left);
}

/// When the time is up, the server knows what comes next. Nobody is disturbed in a match.
void SeasonManager::OnFrame() {
    if (State == SeasonState::INACTIVE || askingLater || asking.IsAwaited()) return;
    const bool isComing = State == SeasonState::COMINGSOON;
    if ((isComing ? GetComingSoonTimer() : GetElapsedTimer()) >= 0) return;
    if (const GameStatus* game = GameStatus::Instance(); game && game->IsOffgame())
        askingLater = Start(RequestStatusUpdateDelayed(2, isComing));
}

Routine SeasonManager::RequestStatusUpdateDelayed(float delay, bool userHasChanged) {
    co_await Seconds(delay);
    RequestSeasonStatus(userHasChanged);
}

static constexpr const char* badgeMoment = "yyMMddHHmm";

bool SeasonManager::IsSeasonTimerBadgeVisible() const {
    const SeasonConfigData* season = Config();
    if (!season || !IsActive() || season->TimerBadgeTimeBeforeEnd < 1) return false;
    if (GetElapsedTimer() > static_cast<float>(season->TimerBadgeTimeBeforeEnd)) return false;
    const std::string shown = Settings::Player().GetText(SettingsKey("_timer"));
    if (shown.size() != 10) return true;
    const auto part = [&](size_t at) { return std::atoi(shown.substr(at, 2).c_str()); };
    const std::optional<DateTime> last = DateTime::From(2000 + part(0), part(2), part(4), part(6), part(8));
    if (!last) return true;
    constexpr std::int64_t minute = 60 * DateTime::ticksPerSecond;
    return (DateTime::LocalNow().ticks - last->ticks) / minute * 60 >= season->TimerBadgeInterval;
}

void SeasonManager::SaveSeasonTimerBadge() const {
    Settings::Player().SetText(SettingsKey("_timer"), DateTime::LocalNow().Text(badgeMoment));
}

// Points

bool SeasonManager::TakePoints(int points) {
    if (!IsActive() || SeasonCompleted()) return false;
    OnSeasonPoints(points);
    return true;
}

/// What the gained ranks hold keeps the look that it had, until the season's page has shown the change.
void SeasonManager::OnSeasonPoints(int pointsToAdd) {
    if (State == SeasonState::INACTIVE) return;
    const int before = Rank();
    ActualProgressionData = PointsToProgressionData(ActualProgressionData.points + pointsToAdd);
    if (Rank() <= before) return;
    RankUp = true;
    UpdateRowsItemDataStateOnRankUp(before - 1);
    RankGained.Raise();
}

float SeasonManager::ShowPoints(const Vector3& from, int points) {
    auto& feedback = *UIManager::Instance->Show<UISeasonPointsFeedback>();
    feedback.ShowAnimation(from, points);
    return feedback.GetAnimTime();
}

void SeasonManager::OfferPass() {
    UISeasonPassPopup::Offer();
}

// Prizes

bool SeasonManager::IsPrizeAlreadyClaimed(int itemRank, PrizeType type) const {
    return std::ranges::find(claimedPrizes, ClaimedPrize{itemRank, type}) != claimedPrizes.end();
}

ItemDataStatus SeasonManager::GetItemStatus(int itemRank, PrizeType type) const {
    if (type != PrizeType::FREE && !isPremium) return ItemDataStatus::LOCKED;
    if (IsPrizeAlreadyClaimed(itemRank, type)) return ItemDataStatus::CLAIMED;
    return itemRank < Rank() ? ItemDataStatus::CLAIMABLE : ItemDataStatus::UNCLAIMABLE;
}

bool SeasonManager::IsPrizeClaimable(int itemRank, PrizeType type) const {
    return GetItemStatus(itemRank, type) == ItemDataStatus::CLAIMABLE;
}

int SeasonManager::HowManyClaimablesPrizesInSpecificRankRow(int rank) const {
    const SeasonProgressionConfigData* row = RankRow(rank);
    if (!row) return 0;
    return (row->freePrizeId > 0 && IsPrizeClaimable(rank, PrizeType::FREE)) +
           (row->premiumPrizeId > 0 && IsPrizeClaimable(rank, PrizeType::PREMIUM1));
}

int SeasonManager::HowManyClaimablesPrizes() const {
    int prizes = 0;
    for (int rank = 0; rank < Rank(); rank++) prizes += HowManyClaimablesPrizesInSpecificRankRow(rank);
    return prizes;
}

// What screens showed last

void SeasonManager::GenerateRowsItemDataState() {
    shownStatus.clear();
    if (const SeasonConfigData* season = Config())
        for (const SeasonProgressionConfigData* row : season->progression)
            shownStatus[row->rank] = {GetItemStatus(row->rank, PrizeType::FREE), GetItemStatus(row->rank, PrizeType::PREMIUM1)};
}

void SeasonManager::UpdateRowsItemDataStateOnRankUp(int rank) {
    for (auto& [of, shown] : shownStatus)
        if (of < rank) shown = {GetItemStatus(of, PrizeType::FREE), GetItemStatus(of, PrizeType::PREMIUM1)};
}

bool SeasonManager::GetPreviousItemStatus(int itemRank, PrizeType type, ItemDataStatus& status) const {
    const auto shown = shownStatus.find(itemRank);
    if (shown == shownStatus.end()) return false;
    status = type == PrizeType::FREE ? shown->second.freeStatus : shown->second.premiumStatus;
    return true;
}

void SeasonManager::SyncPreviousItemStatus(int itemRank, PrizeType type, ItemDataStatus status) {
    const auto shown = shownStatus.find(itemRank);
    if (shown != shownStatus.end()) (type == PrizeType::FREE ? shown->second.freeStatus : shown->second.premiumStatus) = status;
}

/// The pass has come: the page plays how the prizes unlock, and leaves them like this.
void SeasonManager::SyncAllPremiumItemStatus() {
    for (auto& [rank, shown] : shownStatus) shown.premiumStatus = rank >= Rank() ? ItemDataStatus::UNCLAIMABLE : ItemDataStatus::CLAIMABLE;
}
