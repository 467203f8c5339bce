#include "ads/GolfVideoAds.h"

#include <algorithm>

#include "ads/ProgressiveReward.h"
#include "ads/UIAdBreakPopup.h"
#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "core/gameevents/GameEventsSystem.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/data/Base64.h"
#include "engine/time/Clocks.h"
#include "menu/doors/FriendRooms.h"
#include "menu/doors/Purchases.h"
#include "net/heartbeat/OutsideScreen.h"
#include "presentation/audio/AudioManager.h"
#include "protocol/Request.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/boxes/UIUnlockBoxPopup.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "services/ServicesEnvironments.h"
#include "services/consents/GolfConsents.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

using golf::req;

REGISTER(GolfVideoAds) {
    Field("interstitialCheat", &GolfVideoAds::interstitialCheat);
}

/// One ad that is being shown.
struct GolfVideoAds::Video {
    std::string ad;
    std::string rawToken, token;  // as the server gave it, and what the network gets of it
    AdUnit* unit = nullptr;       // that showed it
    ShowResult result = ShowResult::Failed;
    bool hasWon = false;
};

namespace {

const VideoAdsConfigurationHandler& Sheets() {
    return *ConfigurationHandlers::Current().videoAdsConfigurationHandler;
}

/// "Please wait" over everything, until it goes out of scope.
class Waiting {
public:
    Waiting() { UIManager::Instance->Show<UIWaitingPopup>()->Setup(LocalizationManager::GetLocaleString("feedback_please_wait")); }
    ~Waiting() {
        if (World::Exists() && UIManager::Instance) UIManager::Instance->Hide<UIWaitingPopup>();
    }
    Waiting(const Waiting&) = delete;
};

/// The text for the network in what the server has sent: Base64 of {"c": {"admob_token_data": text}}. Empty when there is none.
std::string ExtractTokenFromRaw(const std::string& rawToken) {
    const std::optional<std::string> text = Base64::Decode(rawToken);
    const std::optional<Json> content = text ? Json::Parse(*text) : std::nullopt;
    return content ? (*content)["c"]["admob_token_data"].AsText() : "";
}

/// Who watches what: the player's id and the placement, and for a box the slot that it lies in.
std::string Sid(const std::string& ad) {
    const std::string sid = PlayerData::Instance()->Id() + "_" + ad + "_admob";
    return ad == GolfVideoAds::timedBagReduceTimeAdId ? sid + "_" + std::to_string(BoxesManager::Instance()->currentSelectedSlot) : sid;
}

}  // namespace

void GolfVideoAds::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IRewardedVideos>(this);
    ServeRoomsBelow<IAds>(this);
    GolfConsents::GetOrCreate(true)->Changed.Once(this, &GolfVideoAds::OnConsentReceived);
    AchievementEvent.Once(this, &GolfVideoAds::OnAchievement);
}

void GolfVideoAds::OnAchievement(std::string_view event, const ZOGameEvents::GameEventTriggerData&) {
    if (event == "match_start") interstitials.OnNewGameStarted();
    if (event == "match_end") interstitials.OnMatchPlayed();
}

void GolfVideoAds::OnSessionState(const golf::session_state& state) {
    const golf::video_ads& status = state.video_ads_status.OrDefault();
    hasSession = true;
    videoAdsAreEnabled = static_cast<bool>(status.video_progressive_reward_data);
    canReduceTime = !status.video_indexed_timed_bag_reduce_time_data.OrDefault().indexes.empty();
    interstitials.StartSession(status.video_interstitial_data);
    ProgressiveReward::GetOrCreate(true)->StartSession(status.video_progressive_reward_data);
}

bool GolfVideoAds::IsReady(const std::string& placement) const {
    return videoAdsAreEnabled && (placement != timedBagReduceTimeAdId || canReduceTime);
}

bool GolfVideoAds::HasInterstitials() const {
    const IPurchases* purchases = RoomAbove<IPurchases>();
    return interstitials.AreEnabled() && !(purchases && purchases->HasPaid());
}

// Filling the places

/// Ads are loaded once the player's wishes are known, and loaded anew when they change.
void GolfVideoAds::OnConsentReceived() {
    const GolfConsents& consents = *GolfConsents::Instance();
    if (!hasSession || !consents.IsSettled()) return;
    const bool isFree = consents.Ads() == GolfConsents::TargetedAds::NotRelevant;
    const bool isAllowed = isFree || consents.Ads() == GolfConsents::TargetedAds::Allowed;
    MobileAd::Extras wished;
    if (!isFree) wished["npa"] = isAllowed ? "0" : "1";
    if (!units.empty() && wished == extras) return;
    extras = std::move(wished);
    TellNetworks();
    if (units.empty()) Prepare();
    for (const auto& unit : units)
        if (unit->IsReady() || unit->IsLoading()) unit->Forget("consent changed");
    DoPreloads();
}

/// Those behind the company's own want to hear of the player's choice themselves.
void GolfVideoAds::TellNetworks() {
    if (!extras.contains("npa")) return;
    for (const char* network : networks) Services::Get<MobileAds>().SetNetworkConsent(network, "gdpr", extras.at("npa") == "0");
}

void GolfVideoAds::Prepare() {
    using namespace Adcenter;
    ConfigurationHandlers::Current().videoAdsConfigurationHandler->ResolveUnitIds();
    const auto& all = Sheets().Configurations;
    const bool isLive = ServicesEnvironments::IsLive(ServicesEnvironments::Service::ADS);
    const auto ours = std::ranges::find_if(all, [=](const AdCenterConfiguration& one) {
        return one.Environment == (isLive ? EnvironmentType::Production : EnvironmentType::Development) &&
               one.OperatingSystem == OSType::Android;
    });
    if (ours == all.end()) return;
    const auto provider = ours->ProviderConfigs.find(ProviderType::Admob);
    if (provider == ours->ProviderConfigs.end() || !provider->second.contains("AdMobAppKey")) return;
    Services::Get<MobileAds>().Initialize(provider->second.at("AdMobAppKey"));
    if (const auto unit = provider->second.find("MoPubAdUnitId"); unit != provider->second.end() && !unit->second.empty())
        Services::Get<MobileAds>().InitializeNetwork("MoPub", unit->second, [self = Ref<GolfVideoAds>(this)] {
            if (!self) return;
            self->networks.push_back("MoPub");
            self->TellNetworks();
        });
    for (const auto& placement : ours->PlacementConfigs)
        if (placement->Provider == ProviderType::Admob && placement->Type != PlacementType::Unknown)
            units.push_back(std::make_shared<AdUnit>(placement));
    for (const AdConfig& ad : ours->AdConfigs)
        for (const auto& unit : units)
            if (std::ranges::find(ad.PlacementsId, unit->Config().Id) != ad.PlacementsId.end()) places[ad.Id].push_back(unit.get());
}

/// In the background: everything, or the first place of each ad, and the others once it was shown.
void GolfVideoAds::DoPreloads(const std::string& shownAd) {
    if (Sheets().AggressivePreload) {
        for (const auto& unit : units) PreloadIfWanted(*unit);
        return;
    }
    for (const auto& [ad, all] : places)
        for (AdUnit* unit : all)
            if (shownAd.empty() ? unit == all.front() : ad == shownAd) PreloadIfWanted(*unit);
}

void GolfVideoAds::PreloadIfWanted(AdUnit& unit) {
    const bool isForPrize = unit.Config().Type == Adcenter::PlacementType::RewardedVideo;
    const bool mayInterrupt =
        HasInterstitials() && interstitials.CanBePreloadedInterstitialOnSessionState() && !FindReady(interstitialAdId);
    if (isForPrize ? videoAdsAreEnabled : mayInterrupt) unit.Preload(extras);
}

const std::vector<AdUnit*>& GolfVideoAds::PlacesOf(const std::string& ad) const {
    static const std::vector<AdUnit*> none;
    const auto found = places.find(ad);
    return found == places.end() ? none : found->second;
}

AdUnit* GolfVideoAds::FindReady(const std::string& ad) const {
    const std::vector<AdUnit*>& all = PlacesOf(ad);
    const auto ready = std::ranges::find_if(all, &AdUnit::IsReady);
    return ready == all.end() ? nullptr : *ready;
}

/// All places at once: the first that has an ad will do.
Routine GolfVideoAds::PreloadAd(std::string ad) {
    const double end = FrameTime::Now() + Sheets().LoadingTimeoutSeconds;
    const std::vector<AdUnit*>& all = PlacesOf(ad);
    for (AdUnit* unit : all) unit->Preload(extras);
    while (!FindReady(ad) && std::ranges::any_of(all, &AdUnit::IsLoading) && FrameTime::Now() < end) co_await NextFrame();
    if (FindReady(ad)) co_return;
    for (AdUnit* unit : all)
        if (unit->IsLoading()) unit->Forget("timeout");
}

// For a prize

void GolfVideoAds::RequestVideoAds(const std::string& placement, std::function<void(bool)> ended) {
    const auto stopped = [ended] {
        if (ended) ended(false);
    };
    if (isWatching || !IsReady(placement)) return stopped();
    isWatching = true;
    if (!PlacesOf(placement).empty()) PlacesOf(placement).front()->Funnel.RewardedVideosButtonPress(placement);
    GolfConsents::GetOrCreate(true)->BeforeVideo([this, placement, ended] { Start(PlayForPrize(placement, ended)); },
                                                 [this, stopped] {
                                                     isWatching = false;
                                                     stopped();
                                                 });
}

Routine GolfVideoAds::PlayForPrize(std::string ad, std::function<void(bool)> ended) {
    const auto video = std::make_shared<Video>(Video{.ad = ad});
    Routine watching = Watch(video);
    co_await watching;
    isWatching = false;
    if (ended) ended(video->hasWon);
}

Routine GolfVideoAds::Watch(std::shared_ptr<Video> video) {
    constexpr double longestTokenWait = 5;  // seconds
    const Waiting waiting;
    Routine loading = PreloadAd(video->ad);
    co_await loading;
    if (FindReady(video->ad)) {
        const Question token = CallRequestToken(video);
        while (token.IsAwaited(longestTokenWait)) co_await NextFrame();
    }
    if (!video->token.empty()) {
        Routine showing = ShowAd(video);
        co_await showing;
    }
    if (video->result == ShowResult::Failed) OnNoVideosAvailable(video->ad);
    if (video->result == ShowResult::Skipped) OnVideoAdsWatched.Raise(video->ad, "skipped");
    if (video->result != ShowResult::Success) co_return;
    OnVideoAdsWatched.Raise(video->ad, "success");
    const Question reward = CallRequestReward(video);
    while (reward.IsAwaited(Sheets().RewardTimeoutSeconds)) co_await NextFrame();
}

/// The ad has the screen and the sound until it ends, or is given up.
Routine GolfVideoAds::ShowAd(std::shared_ptr<Video> video) {
    constexpr double longestOpening = 5, longestAd = 120;  // seconds
    AdUnit* unit = FindReady(video->ad);
    if (!unit) co_return;
    {
        const OutsideScreen covered;
        const AudioManager::Silence silence;
        unit->Show(video->ad, video->token);
        video->unit = unit;
        DoPreloads(video->ad);
        const double start = FrameTime::Now();
        while (unit->IsShowing()) {
            const bool isOpen = unit->State() == AdUnit::PlacementState::Showing;
            if (FrameTime::Now() > start + (isOpen ? longestAd : longestOpening)) unit->Forget("no answer");
            co_await NextFrame();
        }
    }
    const bool wasShown = unit->State() == AdUnit::PlacementState::Dismissed;
    const bool hasReward = unit->Config().Type == Adcenter::PlacementType::RewardedVideo;
    const double end = FrameTime::Now() + Sheets().RewardedVideosDismissMaxDelaySeconds;
    while (wasShown && hasReward && !unit->IsRewarded() && FrameTime::Now() < end) co_await NextFrame();
    if (wasShown) video->result = hasReward && !unit->IsRewarded() ? ShowResult::Skipped : ShowResult::Success;
    DoPreloads(video->ad);
}

void GolfVideoAds::OnNoVideosAvailable(const std::string& ad) {
    OnVideoAdsWatched.Raise(ad, "not_available");
    UIManager::Instance->Get<UIFeedbackMessage>()->Setup("video_ads_not_available_text", true);
    UIManager::Instance->Show<UIFeedbackMessage>();
}

// The server pays

Question GolfVideoAds::CallRequestToken(const std::shared_ptr<Video>& video) {
    req request;
    request.type = req::video_ads_token_request;
    request.video_ads_token_request_data = golf::video_ads_token_request{.sid = Sid(video->ad), .provider = "admob"};
    return Question::Ask(std::move(request), req::video_ads_token_response, this,
                         [waiting = std::weak_ptr(video)](const Question::Answer& answer) {
                             const auto* token = answer.Success(&req::video_ads_token_response_data);
                             const std::shared_ptr<Video> video = waiting.lock();
                             if (!token || !video) return;
                             video->rawToken = token->token;
                             video->token = ExtractTokenFromRaw(token->token);
                         });
}

/// A prize that comes after the player has stopped waiting is his all the same.
Question GolfVideoAds::CallRequestReward(const std::shared_ptr<Video>& video) {
    req request;
    request.type = req::video_ads_end_request;
    request.video_ads_end_request_data = golf::video_ads_end_request{.token = video->rawToken};
    return Question::Ask(std::move(request), req::video_ads_response, this,
                         [this, waiting = std::weak_ptr(video), unit = video->unit](const Question::Answer& answer) {
                             const bool hasWon = TakeReward(answer);
                             if (hasWon) unit->Funnel.RewardedVideosRewardAttribution();
                             if (const std::shared_ptr<Video> video = waiting.lock()) video->hasWon = hasWon;
                         });
}

bool GolfVideoAds::TakeReward(const Question::Answer& answer) {
    using Reward = golf::video_ads_response;
    const Reward* reward = answer.Success(&req::video_ads_response_data);
    if (!reward) return false;
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<watch_videoads_evt>(
        {{"progressiveReward", reward->placement == Reward::progressiveReward}, {"extraCard", reward->placement == Reward::bagcommoncard}});
    switch (reward->placement) {
        case Reward::progressiveReward: ProgressiveReward::Instance()->Take(*answer); break;
        case Reward::bagcommoncard:
            UIManager::Instance->Get<UIOpenBoxPage>()->OnVideoAdResponseSuccess(Delivery(*answer).Take(reward->indexed_prizes_result));
            break;
        case Reward::timedBagReduceTime: {
            const golf::video_ads& status = reward->video_ads_data.OrDefault();
            canReduceTime = !status.video_indexed_timed_bag_reduce_time_data.OrDefault().indexes.empty();
            BoxesManager::Instance()->OnVideoAdsReward(reward->user_timed_bags_result);
            break;
        }
        case Reward::unknown: return false;
    }
    return true;
}

// Between matches

bool GolfVideoAds::ShouldShowInterstitial(int moreMatches) const {
    if (interstitialCheat) return true;
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    return interstitials.CanShowInterstitial(moreMatches) && !(rooms && rooms->HasRoom());
}

Routine GolfVideoAds::TakeAdBreak() {
    constexpr float beforeAd = 1;  // second
    const std::vector<AdUnit*>& all = PlacesOf(interstitialAdId);
    if (ShouldShowInterstitial() && !all.empty()) {
        all.front()->Funnel.AdOpportunity(interstitialAdId);
        if (FindReady(interstitialAdId)) {
            const std::unique_ptr<Waiting> waiting(GeneralValues::IsInterstitialAdBreakFrameEnabled() ? nullptr : new Waiting);
            if (!waiting) {
                Routine announcing = AnnounceAdBreak();
                co_await announcing;
            }
            co_await Seconds(beforeAd);
            const auto video = std::make_shared<Video>(Video{.ad = interstitialAdId});
            Routine showing = ShowAd(video);
            co_await showing;
            if (video->result == ShowResult::Success) {
                interstitials.OnInterstitialShown();
                OnVideoAdsWatched.Raise(interstitialAdId, "success");
            }
            UIManager::Instance->Hide<UIAdBreakPopup>();
            UIManager::Instance->Fader->ResetFade();
        }
    }
    if (ShouldShowInterstitial(1))
        for (AdUnit* unit : all) unit->Preload(extras);
}

/// In a frame of its own colour. The designers choose how it comes and goes.
Routine GolfVideoAds::AnnounceAdBreak() {
    constexpr Color frame{0.149f, 0.5294f, 0.8f};
    const Ref<UIFader> fader = UIManager::Instance->Fader;
    if (const float seconds = GeneralValues::GetInterstitialAdBreakFrameFadeInDuration();
        GeneralValues::GetInterstitialAdBreakFrameFadeInEnabled() && seconds >= 0) {
        fader->FadeIn(seconds, frame.WithAlpha(GeneralValues::GetAdBreakFrameAlpha()));
        co_await Seconds(seconds);
    }
    UIManager::Instance->Show<UIAdBreakPopup>();
    fader->ResetFade();
    co_await Seconds(GeneralValues::GetInterstitialAdBreakFrameDuration());
    if (!GeneralValues::GetInterstitialAdBreakFrameFadeOutEnabled()) co_return;
    fader->FadeIn(GeneralValues::GetInterstitialAdBreakFrameFadeOutDuration());
    co_await Seconds(GeneralValues::GetInterstitialAdBreakFrameFadeOutDuration());
}
