#include "ads/GolfVideoAds.h"

#include <algorithm>

#include "ads/ProgressiveReward.h"
#include "ads/UIAdBreakPopup.h"
#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/player/PlayerData.h"
#include "core/gameevents/GameEventsSystem.h"
#include "core/gameevents/GolfGameEvents.h"
#include "core/text/Translation.h"
#include "engine/data/Base64.h"
#include "engine/data/Log.h"
#include "engine/time/Clocks.h"
#include "menu/doors/FriendRooms.h"
#include "menu/doors/Purchases.h"
#include "net/heartbeat/OutsideScreen.h"
#include "presentation/audio/AudioManager.h"
#include "protocol/Message.h"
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
    FIELDS(interstitialCheat);
}

/// One ad that is being shown.
struct GolfVideoAds::Video {
    std::string adId;
    std::string rawToken, token;     // as the server gave it, and what the network gets of it
    Placement* placement = nullptr;  // that showed it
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
    Waiting() { UIManager::Instance->Show<UIWaitingPopup>()->Setup(Translation::Text("feedback_please_wait")); }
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

/// Who watches what: the player's id and the ad, and for a box the slot that it lies in.
std::string Sid(const std::string& adId) {
    const std::string sid = PlayerData::Instance()->Id() + "_" + adId + "_admob";
    return adId == GolfVideoAds::timedBagReduceTimeAdId ? sid + "_" + std::to_string(BoxesManager::Instance()->currentSelectedSlot) : sid;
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
    interstitials.OnDataFromSessionStateReceived(status.video_interstitial_data);
    ProgressiveReward::GetOrCreate(true)->StartSession(status.video_progressive_reward_data);
}

bool GolfVideoAds::IsReady(const std::string& adId) const {
    return videoAdsAreEnabled && (adId != timedBagReduceTimeAdId || canReduceTime);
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
    if (!placements.empty() && wished == extras) return;
    extras = std::move(wished);
    TellNetworks();
    if (placements.empty()) StartInitialization();
    for (const auto& placement : placements)
        if (placement->IsReady() || placement->IsLoading()) placement->Forget("consent changed");
    DoPreloads();
}

/// Those behind the company's own want to hear of the player's choice themselves.
void GolfVideoAds::TellNetworks() {
    if (!extras.contains("npa")) return;
    for (const char* network : networks) Services::Get<MobileAds>().SetNetworkConsent(network, "gdpr", extras.at("npa") == "0");
}

void GolfVideoAds::StartInitialization() {
    using namespace Adcenter;
    ConfigurationHandlers::Current().videoAdsConfigurationHandler->ResolveUnitIds();
    const auto& all = Sheets().Configurations;
    const bool isLive = ServicesEnvironments::IsLive(ServicesEnvironments::Service::ADS);
    const auto ours = std::ranges::find_if(all, [=](const AdCenterConfiguration& one) {
        return one.Environment == (isLive ? EnvironmentType::Production : EnvironmentType::Development) &&
               one.OperatingSystem == OSType::Android;
    });
    if (ours == all.end()) return Log::Warning("There are no ads: the sheets have nothing for this platform");
    const auto provider = ours->ProviderConfigs.find(ProviderType::Admob);
    if (provider == ours->ProviderConfigs.end() || !provider->second.contains("AdMobAppKey"))
        return Log::Warning("There are no ads: the sheets have no key of their provider");
    Services::Get<MobileAds>().Initialize(provider->second.at("AdMobAppKey"));
    if (const auto unitId = provider->second.find("MoPubAdUnitId"); unitId != provider->second.end() && !unitId->second.empty())
        Services::Get<MobileAds>().InitializeNetwork("MoPub", unitId->second, [self = Ref<GolfVideoAds>(this)] {
            if (!self) return;
            self->networks.push_back("MoPub");
            self->TellNetworks();
        });
    for (const auto& config : ours->PlacementConfigs)
        if (config->Provider == ProviderType::Admob && config->Type != PlacementType::Unknown)
            placements.push_back(std::make_shared<Placement>(config));
    for (const AdConfig& ad : ours->AdConfigs)
        for (const auto& placement : placements)
            if (std::ranges::find(ad.PlacementsId, placement->Config().Id) != ad.PlacementsId.end())
                placementsByAd[ad.Id].push_back(placement.get());
}

/// In the background: everything, or the first place of each ad, and the others once it was shown.
void GolfVideoAds::DoPreloads(const std::string& shownAd) {
    if (Sheets().AggressivePreload) {
        for (const auto& placement : placements) PreloadIfWanted(*placement);
        return;
    }
    for (const auto& [adId, all] : placementsByAd)
        for (Placement* placement : all)
            if (shownAd.empty() ? placement == all.front() : adId == shownAd) PreloadIfWanted(*placement);
}

void GolfVideoAds::PreloadIfWanted(Placement& placement) {
    const bool isForPrize = placement.Config().Type == Adcenter::PlacementType::RewardedVideo;
    const bool mayInterrupt =
        HasInterstitials() && interstitials.CanBePreloadedInterstitialOnSessionState() && !FindReady(interstitialAdId);
    if (isForPrize ? videoAdsAreEnabled : mayInterrupt) placement.Preload(extras);
}

const std::vector<Placement*>& GolfVideoAds::PlacementsOf(const std::string& adId) const {
    static const std::vector<Placement*> none;
    const auto found = placementsByAd.find(adId);
    return found == placementsByAd.end() ? none : found->second;
}

Placement* GolfVideoAds::FindReady(const std::string& adId) const {
    const std::vector<Placement*>& all = PlacementsOf(adId);
    const auto ready = std::ranges::find_if(all, &Placement::IsReady);
    return ready == all.end() ? nullptr : *ready;
}

/// All places at once: the first that has an ad will do.
Routine GolfVideoAds::PreloadAd(std::string adId) {
    const double end = FrameTime::Now() + Sheets().LoadingTimeoutSeconds;
    const std::vector<Placement*>& all = PlacementsOf(adId);
    for (Placement* placement : all) placement->Preload(extras);
    while (!FindReady(adId) && std::ranges::any_of(all, &Placement::IsLoading) && FrameTime::Now() < end) co_await NextFrame();
    if (FindReady(adId)) co_return;
    for (Placement* placement : all)
        if (placement->IsLoading()) placement->Forget("timeout");
}

// For a prize

void GolfVideoAds::RequestVideoAds(const std::string& adId, std::function<void(bool)> ended) {
    const auto stopped = [ended] {
        if (ended) ended(false);
    };
    if (isWatching || !IsReady(adId)) return stopped();
    isWatching = true;
    if (!PlacementsOf(adId).empty()) PlacementsOf(adId).front()->Report.RewardedVideosButtonPress(adId);
    GolfConsents::GetOrCreate(true)->RewardedVideoRequest([this, adId, ended] { Start(PlayForPrize(adId, ended)); },
                                                          [this, stopped] {
                                                              isWatching = false;
                                                              stopped();
                                                          });
}

Routine GolfVideoAds::PlayForPrize(std::string adId, std::function<void(bool)> ended) {
    const auto video = std::make_shared<Video>(Video{.adId = adId});
    Routine watching = Watch(video);
    co_await watching;
    isWatching = false;
    if (ended) ended(video->hasWon);
}

Routine GolfVideoAds::Watch(std::shared_ptr<Video> video) {
    constexpr double longestTokenWait = 5;  // seconds
    const Waiting waiting;
    Routine loading = PreloadAd(video->adId);
    co_await loading;
    if (FindReady(video->adId)) {
        const Question token = CallRequestToken(video);
        while (token.IsAwaited(longestTokenWait)) co_await NextFrame();
    }
    if (!video->token.empty()) {
        Routine showing = ShowAd(video);
        co_await showing;
    }
    if (video->result == ShowResult::Failed) OnNoVideosAvailable(video->adId);
    if (video->result == ShowResult::Skipped) OnVideoAdsWatched.Raise(video->adId, "skipped");
    if (video->result != ShowResult::Success) co_return;
    OnVideoAdsWatched.Raise(video->adId, "success");
    const Question reward = CallRequestReward(video);
    while (reward.IsAwaited(Sheets().RewardTimeoutSeconds)) co_await NextFrame();
}

/// The ad has the screen and the sound until it ends, or is given up.
Routine GolfVideoAds::ShowAd(std::shared_ptr<Video> video) {
    constexpr double longestOpening = 5, longestAd = 120;  // seconds
    Placement* placement = FindReady(video->adId);
    if (!placement) co_return;
    {
        const OutsideScreen covered;
        const AudioManager::Silence silence;
        placement->Show(video->adId, video->token);
        video->placement = placement;
        DoPreloads(video->adId);
        const double start = FrameTime::Now();
        while (placement->IsShowing()) {
            const bool isOpen = placement->State() == Placement::PlacementState::Showing;
            if (FrameTime::Now() > start + (isOpen ? longestAd : longestOpening)) placement->Forget("no answer");
            co_await NextFrame();
        }
    }
    const bool wasShown = placement->State() == Placement::PlacementState::Dismissed;
    const bool hasReward = placement->Config().Type == Adcenter::PlacementType::RewardedVideo;
    const double end = FrameTime::Now() + Sheets().RewardedVideosDismissMaxDelaySeconds;
    while (wasShown && hasReward && !placement->IsRewarded() && FrameTime::Now() < end) co_await NextFrame();
    if (wasShown) video->result = hasReward && !placement->IsRewarded() ? ShowResult::Skipped : ShowResult::Success;
    DoPreloads(video->adId);
}

void GolfVideoAds::OnNoVideosAvailable(const std::string& adId) {
    OnVideoAdsWatched.Raise(adId, "not_available");
    UIFeedbackMessage::Say("video_ads_not_available_text");
}

// The server pays

Question GolfVideoAds::CallRequestToken(const std::shared_ptr<Video>& video) {
    req request = golf::Message<req::video_ads_token_request>({.sid = Sid(video->adId), .provider = "admob"});
    return Question::Ask<req::video_ads_token_response>(std::move(request), this, [waiting = std::weak_ptr(video)](const auto& answer) {
        const auto* token = answer.Success();
        const std::shared_ptr<Video> video = waiting.lock();
        if (!token || !video) return;
        video->rawToken = token->token;
        video->token = ExtractTokenFromRaw(token->token);
    });
}

/// A prize that comes after the player has stopped waiting is his all the same.
Question GolfVideoAds::CallRequestReward(const std::shared_ptr<Video>& video) {
    req request = golf::Message<req::video_ads_end_request>({.token = video->rawToken});
    return Question::Ask<req::video_ads_response>(std::move(request), this,
                                                  [this, waiting = std::weak_ptr(video), placement = video->placement](const auto& answer) {
                                                      const bool hasWon = TakeReward(answer);
                                                      if (hasWon) placement->Report.RewardedVideosRewardAttribution();
                                                      if (const std::shared_ptr<Video> video = waiting.lock()) video->hasWon = hasWon;
                                                  });
}

bool GolfVideoAds::TakeReward(const Question::Answer<golf::video_ads_response>& answer) {
    using Reward = golf::video_ads_response;
    const Reward* reward = answer.Success();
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

Routine GolfVideoAds::ShowInterstitialVideo() {
    constexpr float beforeAd = 1;  // second
    const std::vector<Placement*>& all = PlacementsOf(interstitialAdId);
    if (ShouldShowInterstitial() && !all.empty()) {
        all.front()->Report.AdOpportunity(interstitialAdId);
        if (FindReady(interstitialAdId)) {
            const std::unique_ptr<Waiting> waiting(GeneralValues::IsInterstitialAdBreakFrameEnabled() ? nullptr : new Waiting);
            if (!waiting) {
                Routine announcing = AnnounceAdBreak();
                co_await announcing;
            }
            co_await Seconds(beforeAd);
            const auto video = std::make_shared<Video>(Video{.adId = interstitialAdId});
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
        for (Placement* placement : all) placement->Preload(extras);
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
