/*
 * Turns what players do with videos, offers and prizes into analytics events. OnStart subscribes
 * to the sources, and each handler builds one event and passes it to GolfHalvern::Report. The
 * video handlers meet in ReportVideo, while promotion events are renamed, filtered and copied by
 * their EventTable.
 */
#include "analytics/reports/AdReports.h"

#include "ads/GolfVideoAds.h"
#include "analytics/GolfHalvern.h"
#include "analytics/events/EventTable.h"
#include "menu/doors/VideoLadder.h"
#include "promotions/PromotionReports.h"
#include "promotions/offers/PromoManager.h"
#include "rewards/RoomsAbove.h"
#include "shop/freerewards/UIFreeCoinsPopup.h"

REGISTER(AdReports) {}

namespace {

/// `result` is null for an offer that was turned down.
void ReportVideo(const std::string& placement, const char* result) {
    // Whether there is a result decides between "watch" and "skip", so a caller must pass null for
    // a skipped video and not an empty text.
    Json event = Json::Object({{"placement", placement}, {"popup_action", result ? "watch" : "skip"}});
    if (result) event.Set("result", result);
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    // The ladder matters only for the progressive placement, and may be absent. The index becomes
    // a double because the table has `progressive_reward` as a Fraction.
    if (placement == GolfVideoAds::progressiveRewardAdId && videos && videos->Ladder())
        event.Set("progressive_reward", static_cast<double>(videos->Ladder()->prize_index));
    GolfHalvern::Report("video_ads", event);
}

}  // namespace

void AdReports::OnStart() {
    GolfVideoAds::GetOrCreate(true)->OnVideoAdsWatched.Add(this, &AdReports::OnVideoAdsWatched);
    UIFreeCoinsPopup::Left.Do(this, &AdReports::OnFreeRewardsLeft);
    RewardMoments::VideoCardLeft.Do(this, [] { ReportVideo(GolfVideoAds::bagCommonCardAdId, nullptr); });
    PromotionReports::OfferEvent.Do(this, &AdReports::OnPromotionEvent);
    PromotionReports::PrizeRedeemed.Do(this, &AdReports::OnPrizeRedeemed);
}

// `c_str()` is never null, so each video that comes through here counts as watched, whatever its
// result says. Interstitials aren't chosen by the player and are left out.
void AdReports::OnVideoAdsWatched(const std::string& placement, const std::string& result) {
    if (placement != GolfVideoAds::interstitialAdId) ReportVideo(placement, result.c_str());
}

/// The player may have left a video there that would have brought something.
void AdReports::OnFreeRewardsLeft() {
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    // Without a ladder, or with a finished one, there was no video left to turn down.
    if (videos && videos->Ladder() && !videos->IsFinished()) ReportVideo(GolfVideoAds::progressiveRewardAdId, nullptr);
}

// Offers

/// The engine has another name for one of their places.
void AdReports::OnPromotionEvent(const std::string& name, const Json& values) {
    // "promo_shoppage_click" becomes "promo_shoppagepopup_click". A name that already has "popup"
    // doesn't match, because the underscore is part of the prefix.
    constexpr std::string_view engineName = "promo_shoppage_";
    const std::string type = name.starts_with(engineName) ? "promo_shoppagepopup_" + name.substr(engineName.size()) : name;
    const EventTable* table = EventTable::Find(type);
    // The prefix is checked as well, since Find also knows types such as "offer" that mustn't be
    // filled from a promotion's values.
    if (!table || !type.starts_with("promo_") || values.Size() == 0) return;
    Json event = Json::Object();
    // A required field is written even when its text is empty, an optional one only with content.
    // Values without a field in the table are never looked at.
    for (const EventTable::Field& field : table->fields)
        if (const std::string& text = values[field.key].AsText(); field.isRequired || !text.empty()) event.Set(field.key, text);
    GolfHalvern::Report(type, event);
}

void AdReports::OnPrizeRedeemed(const std::string& promotion) {
    // The offer may be unknown to the manager by now; the prize is then reported with 0 time left.
    const Corvalen::PromoSystem::Offer* offer = Corvalen::PromoSystem::PromoManager::Instance()->GetOffer(promotion);
    GolfHalvern::Report(
        "prize_redeemed",
        Json::Object({{"prize_id", promotion}, {"prize_reason", "POM"}, {"time_left", offer ? offer->GetRemainingActiveTime() : 0}}));
}
