#include "ads/AdUnit.h"

#include "config/player/PlayerData.h"

AdUnit::AdUnit(std::shared_ptr<const Adcenter::PlacementConfig> placement)
    : Funnel(placement->Type, placement->UnitIdKey), config(std::move(placement)) {}

void AdUnit::Preload(const MobileAd::Extras& extras) {
    if (IsLoading() || IsReady() || IsShowing()) return;
    const bool isVideo = config->Type == Adcenter::PlacementType::RewardedVideo;
    ad = Services::Get<MobileAds>().CreateAd(isVideo ? AdKind::RewardedVideo : AdKind::Interstitial, config->UnitIdKey);
    ad->SetListener({
        .loaded =
            [this] {
                state = PlacementState::Ready;
                network = AdFunnel::NetworkOf(ad->Adapter());
                Funnel.LoadSuccess(network);
            },
        .opening =
            [this] {
                state = PlacementState::Showing;
                Funnel.Show(network, shownAs);
            },
        .closed =
            [this] {
                const bool wasSeen = state == PlacementState::Showing;
                state = wasSeen ? PlacementState::Dismissed : PlacementState::None;
                wasSeen ? Funnel.Dismiss(network) : Funnel.ShowFailure(network, "closed before it opened");
            },
        .failedToLoad =
            [this](const std::string& reason) {
                state = PlacementState::None;
                Funnel.LoadFailure(reason);
            },
        .failedToShow =
            [this](const std::string& reason) {
                state = PlacementState::None;
                Funnel.ShowFailure(network, reason);
            },
        .leavingApplication = [this] { Funnel.Click(network); },
        .rewarded =
            [this](const std::string&, double) {
                isRewarded = true;
                Funnel.Reward(network);
            },
    });
    state = PlacementState::Loading;
    Funnel.StartLoad();
    ad->Load(extras);
}

void AdUnit::Show(const std::string& name, const std::string& token) {
    if (!IsReady()) return;
    isRewarded = false;
    shownAs = name;
    state = PlacementState::RequestingShow;
    if (!token.empty()) ad->SetVerification(PlayerData::Instance()->Id(), token);
    ad->Show();
}

void AdUnit::Forget(const std::string& reason) {
    if (IsLoading()) Funnel.LoadFailure(reason);
    if (IsShowing()) Funnel.ShowFailure(network, reason);
    state = PlacementState::None;
    ad.reset();
}
