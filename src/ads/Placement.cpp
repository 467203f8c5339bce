#include "ads/Placement.h"

#include "config/player/PlayerData.h"

Placement::Placement(std::shared_ptr<const Adcenter::PlacementConfig> placement)
    : Report(placement->Type, placement->UnitIdKey), config(std::move(placement)) {}

void Placement::Preload(const MobileAd::Extras& extras) {
    if (IsLoading() || IsReady() || IsShowing()) return;
    const bool isVideo = config->Type == Adcenter::PlacementType::RewardedVideo;
    ad = Services::Get<MobileAds>().CreateAd(isVideo ? AdKind::RewardedVideo : AdKind::Interstitial, config->UnitIdKey);
    ad->SetListener({
        .loaded =
            [this] {
                state = PlacementState::Ready;
                network = EventReport::NetworkOf(ad->Adapter());
                Report.LoadSuccess(network);
            },
        .opening =
            [this] {
                state = PlacementState::Showing;
                Report.Show(network, shownAs);
            },
        .closed =
            [this] {
                const bool wasSeen = state == PlacementState::Showing;
                state = wasSeen ? PlacementState::Dismissed : PlacementState::None;
                wasSeen ? Report.Dismiss(network) : Report.ShowFailure(network, "closed before it opened");
            },
        .failedToLoad =
            [this](const std::string& reason) {
                state = PlacementState::None;
                Report.LoadFailure(reason);
            },
        .failedToShow =
            [this](const std::string& reason) {
                state = PlacementState::None;
                Report.ShowFailure(network, reason);
            },
        .leavingApplication = [this] { Report.Click(network); },
        .rewarded =
            [this](const std::string&, double) {
                isRewarded = true;
                Report.Reward(network);
            },
    });
    state = PlacementState::Loading;
    Report.StartLoad();
    ad->Load(extras);
}

void Placement::Show(const std::string& name, const std::string& token) {
    if (!IsReady()) return;
    isRewarded = false;
    shownAs = name;
    state = PlacementState::RequestingShow;
    if (!token.empty()) ad->SetVerification(PlayerData::Instance()->Id(), token);
    ad->Show();
}

void Placement::Forget(const std::string& reason) {
    if (IsLoading()) Report.LoadFailure(reason);
    if (IsShowing()) Report.ShowFailure(network, reason);
    state = PlacementState::None;
    ad.reset();
}
