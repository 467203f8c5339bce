#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "ads/InterstitialPlacementConfiguration.h"
#include "ads/Placement.h"
#include "core/gameevents/AchievementEvent.h"
#include "core/scene/Manager.h"
#include "menu/doors/Ads.h"
#include "net/Question.h"

namespace golf {
struct video_ads_response;
struct session_state;
}  // namespace golf

/// Shows ads: videos that the player watches for a prize, and those between two matches.
///
/// An ad of the game, such as "progressiveReward", is filled by the first of its places that has one ready. The server pays for a video,
/// and only for one that it gave a token for before; see ProgressiveReward for the prizes of the ladder.
class GolfVideoAds final : public Manager<GolfVideoAds>, public IRewardedVideos, public IAds {
public:
    static constexpr const char* progressiveRewardAdId = "progressiveReward";
    static constexpr const char* bagCommonCardAdId = "bagcommoncard";
    static constexpr const char* timedBagReduceTimeAdId = "timedBagReduceTime";
    static constexpr const char* interstitialAdId = "interstitial";

    void OnSessionState(const golf::session_state& state);

    // For a prize
    bool IsReady(const std::string& adId) const override;
    void RequestVideoAds(const std::string& adId, std::function<void(bool won)> ended) override;

    // Between matches
    bool interstitialCheat = false;  // for developers: after every match
    /// Shows one when it is due and there. Takes no time otherwise.
    Routine ShowInterstitialVideo();

    bool VideoAdsAreEnabled() const override { return videoAdsAreEnabled; }
    bool HasInterstitials() const override;
    bool InterstitialWasShownAfterLastMatch() const override { return interstitials.InterstitialWasShownAfterLastMatch(); }

    /// How a wish for an ad ended: "success", "skipped" or "not_available".
    Event<const std::string& /*adId*/, const std::string& /*result*/> OnVideoAdsWatched;

    void OnWake() override;

private:
    struct Video;

    void OnAchievement(std::string_view event, const ZOGameEvents::GameEventTriggerData& data);

    // Filling the places
    void StartInitialization();
    void OnConsentReceived();
    void TellNetworks();
    void DoPreloads(const std::string& shownAd = {});
    void PreloadIfWanted(Placement& placement);
    const std::vector<Placement*>& PlacementsOf(const std::string& adId) const;
    Placement* FindReady(const std::string& adId) const;
    Routine PreloadAd(std::string adId);

    Routine PlayForPrize(std::string adId, std::function<void(bool won)> ended);
    Routine Watch(std::shared_ptr<Video> video);
    Routine ShowAd(std::shared_ptr<Video> video);
    Question CallRequestToken(const std::shared_ptr<Video>& video);
    Question CallRequestReward(const std::shared_ptr<Video>& video);
    bool TakeReward(const Question::Answer<golf::video_ads_response>& answer);
    void OnNoVideosAvailable(const std::string& adId);

    bool ShouldShowInterstitial(int moreMatches = 0) const;
    Routine AnnounceAdBreak();

    std::vector<std::shared_ptr<Placement>> placements;
    std::map<std::string, std::vector<Placement*>> placementsByAd;  // by the name of the ad
    InterstitialPlacementConfiguration interstitials;
    bool videoAdsAreEnabled = false, canReduceTime = false, hasSession = false;
    bool isWatching = false;
    MobileAd::Extras extras;
    std::vector<const char*> networks = {"IronSource", "Fyber"};
};
