#pragma once

#include <functional>

#include "core/scene/Manager.h"
#include "services/consents/ConsentRules.h"

namespace golf {
struct session_state;
}

/// What the player agreed to: the privacy policy, and ads that follow him. Asks him when it is time to.
///
/// Three ways lead through its states, each from Idle and back there: the questions at the start of a session, the one before a rewarded
/// video, and the change of mind on the options page.
class GolfConsents final : public Manager<GolfConsents> {
public:
    /// Where the service is, unless the configuration says otherwise.
    std::string endpointUrl_Development = "https://consents-dev.example.com/", endpointUrl_Production = "https://consents.example.com/";

    enum class TargetedAds { Unknown, NotRelevant, Refused, Allowed };
    TargetedAds Ads() const;
    /// Whether anything about the player may leave this machine: he accepted the policy, or needn't where he lives.
    bool MayReport() const;
    /// The questions of this session have been dealt with.
    bool IsSettled() const { return isSettled; }
    /// They are on their way. The menus wait.
    bool IsAsking() const { return hasSession && !isSettled; }

    /// Asks first when it is time to. Exactly one of the two is called, also when the link is lost or the back key is pressed.
    void RewardedVideoRequest(std::function<void()> go, std::function<void()> stopped);

    /// Ads(), MayReport() or IsSettled() has changed.
    Event<> Changed;

    /// What the player was shown, and what he did.
    enum class Step {
        SawPolicy,
        AnsweredPolicy,
        ReadPolicy,
        SawTargetedAds,
        AnsweredTargetedAds,
        AllowedInOptions,
        SawPreIdfa,
        AnsweredPreIdfa,
        SawIdfa,
        AnsweredIdfa
    };
    struct Moment {
        Step step;
        bool agreed = false;
        bool isRevoking = false;      // on the options page
        bool isAtLaunch = false;      // otherwise before a video
        bool hasAdsInPolicy = false;  // the popup about the policy asks about ads, too
    };
    Event<const Moment&> Asked;

    void OnSessionState(const golf::session_state& state);
    /// As they hold in this session.
    const Orv_Consents::ConsentParameters& Parameters() const { return parameters; }
    /// The server knows no consent service for this player.
    bool TokenIsEmpty() const { return token.empty(); }
    /// The player can be asked on the options page: the question makes sense where he lives.
    bool HasTargetedAdsChoice() const { return !TokenIsEmpty() && !status.TargetedAdsConsentIsNotRelevantToUser; }
    void OpenLinkToPrivacyPolicy();
    /// The player has it before him: the game's popup, or the page that the options lead to.
    void OnPrivacyPolicySeen() { Tell(Step::SawPolicy); }

    // Events from the screens. What doesn't fit the state of things does nothing.
    void PrivacyPolicyWithAdConsentResponse(bool adConsentIsGiven);
    void PrivacyPolicyOk();
    void OptionsTargetedAdsToggle(bool allowed);
    void TargetedAdsConsentChoice(bool adConsentIsGiven);
    void PreIdfaConsentChoice(bool agreed);
    /// A question has left the screen, answered or not.
    void AnimationFinished();

    /// For builds whose system asks about tracking.
    Orv_Consents::IdfaParameters idfa;

private:
    enum class ConsentState {
        Idle,
        Initialization,
        FetchConsents,
        PrivacyPolicyPopupRules,
        PrivacyPolicyPopup,
        IdfaLaunchPopupRules,
        IdfaLaunchPopup,
        TargetedAdsPopupRules,
        TargetedAdsPopup,
        IdfaVideoRules,
        PreIdfaVideoPopup,
        IdfaVideoPopup,
        TriggerPendingVideoRequest,
        OptionsTargetedAdsToggle,
        ApplyIdfaLogicOrPlainConsentRule,
        PreIdfaLaunchPopup,
        WaitingForAnimationToFinish,
    };
    struct Video {
        std::function<void()> go, stopped;
        bool isAskedAbout = false;  // otherwise it waits for other questions to end
    };

    void ChangeState(ConsentState next);
    void Rest();
    void Abandon();
    void OnDisconnection() { Abandon(); }
    static bool IsQuestion(ConsentState state);

    // At the start of a session
    const std::string& Endpoint() const;
    void SetUpService();
    Routine Fetch();
    void TakeAnswer(const ConsentService::Answer& answer);
    void Fail();
    void DecideAboutPolicy();
    void DecideAboutIdfaFirst();
    void DecideAboutIdfa();
    void ShowPrivacyPolicyPopup();
    void ConfirmPrivacyPolicyPopupWasSeen();

    // Before a video
    void DecideAboutVideo();
    void RunVideo();

    void ShowTargetedAdsPopup(bool isRevoking);
    void SetTargetedAdsConsent(bool given);
    void ShowPreIdfaPopup(ConsentState next);
    void AskForIdfa(ConsentState next);
    void WaitForAnimation(ConsentState next);
    void Remember();
    void Tell(Step step, bool agreed = false);
    Orv_Consents::ConsentRules Rules() { return {parameters, status, counters}; }

    ConsentState state = ConsentState::Idle, afterAnimation = ConsentState::Idle;
    Orv_Consents::ConsentParameters parameters;
    Orv_Consents::ConsentStatus status = Orv_Consents::ConsentStatus::CreateFallback();
    Orv_Consents::ConsentsPersistence counters;
    std::string token, country, userId;
    bool hasSession = false, isSettled = false;
    bool isPreparedForIdfa = false;
    int fetch = 0;  // answers to earlier ones count for nothing
    RoutineHandle fetching;
    std::optional<Video> video;
};
