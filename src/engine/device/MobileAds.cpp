/*
 * Plays advertisements without a network company: PracticeAd goes through loading, opening and
 * closing, and the fields of MobileAdsStandIn decide how each step ends. Load and Show tell their
 * results through Later, which hands them to Services::Answer. What those answers need lies in a
 * shared State that they hold only weakly, so they fall silent once the ad is destroyed.
 */
#include "engine/device/MobileAds.h"

#include "engine/data/Text.h"
#include "engine/device/Device.h"

namespace {

class PracticeAd final : public MobileAd {
public:
    PracticeAd(AdKind kind, std::string unitId) { shown.kind = kind, shown.unitId = std::move(unitId); }

    void SetListener(Listener newListener) override { state->listener = std::move(newListener); }
    bool IsLoaded() const override { return state->loaded; }
    void SetVerification(std::string userId, std::string customData) override {
        shown.userId = std::move(userId);
        shown.customData = std::move(customData);
    }
    std::string Adapter() const override { return state->loaded ? Company().adapter : ""; }

    void Load(Extras extras) override {
        MobileAdsStandIn& company = Company();
        company.requests.push_back(std::move(extras));
        // `loads` is settled when the request is made; a change of the field or the network during
        // the delay doesn't alter this answer.
        Later(company.loadSeconds, [loads = company.loads && Device::Network() != Reachability::None](State& ad) {
            ad.loaded = loads;
            if (loads)
                Call(ad.listener.loaded);
            else
                Call(ad.listener.failedToLoad, "no ad for this place");
        });
    }

    void Show() override {
        MobileAdsStandIn& company = Company();
        if (!state->loaded || !company.shows) return Later(0, [](State& ad) { Call(ad.listener.failedToShow, "not ready"); });
        // Recorded before the silent return, so an ad that never reports anything still appears in
        // the list.
        company.shown.push_back(shown);
        if (company.keepsSilent) return;
        // `shown` is copied because it belongs to the ad and not to State. The weak pointer lets a
        // screen call back after the ad is gone, without effect.
        Later(0, [shown = shown, weak = std::weak_ptr(state)](State& ad) {
            Call(ad.listener.opening);
            if (const MobileAdsStandIn::Screen& screen = Company().screen)
                screen(shown, [weak, kind = shown.kind](bool watched) {
                    if (std::shared_ptr<State> ad = weak.lock()) Close(*ad, kind, watched);
                });
        });
        if (!company.screen)
            Later(company.watchSeconds, [kind = shown.kind, finishes = company.finishes](State& ad) { Close(ad, kind, finishes); });
    }

private:
    struct State {
        Listener listener;
        bool loaded = false;
    };

    // Clears `loaded` first, so another Show fails until the next Load. The reward comes before
    // `closed`, and only for a video watched to the end: by default rewarded("reward", 1), then
    // closed.
    static void Close(State& ad, AdKind kind, bool watchedToTheEnd) {
        const MobileAdsStandIn& company = Company();
        ad.loaded = false;
        if (company.clicks) Call(ad.listener.leavingApplication);
        if (kind == AdKind::RewardedVideo && watchedToTheEnd) Call(ad.listener.rewarded, company.rewardType, company.rewardAmount);
        Call(ad.listener.closed);
    }
    static MobileAdsStandIn& Company() { return Services::Script<MobileAdsStandIn>(); }

    template <typename... Parameters, typename... Arguments>
    static void Call(std::function<void(Parameters...)> listener, const Arguments&... arguments) {
        if (listener) listener(arguments...);
    }

    template <typename Use>
    void Later(float delay, Use use) {
        Services::Answer(
            [weak = std::weak_ptr(state), use = std::move(use)] {
                // The locked pointer keeps State alive during the call, even if a listener
                // destroys the ad.
                if (std::shared_ptr<State> ad = weak.lock()) use(*ad);
            },
            delay);
    }

    std::shared_ptr<State> state = std::make_shared<State>();
    MobileAdsStandIn::Shown shown;
};

}  // namespace

std::unique_ptr<MobileAd> MobileAdsStandIn::CreateAd(AdKind kind, std::string unitId) {
    return std::make_unique<PracticeAd>(kind, std::move(unitId));
}

void MobileAdsStandIn::InitializeNetwork(std::string, std::string, std::function<void()> done) {
    Services::Tell(done, 0);
}

void MobileAdsStandIn::SetNetworkConsent(std::string network, std::string choice, bool given) {
    consents.push_back(Format("{} {} {}", network, choice, given ? 1 : 0));
}
