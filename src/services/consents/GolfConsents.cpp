#include "services/consents/GolfConsents.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/PlatformServicesHandlers.h"
#include "engine/device/CompanyPages.h"
#include "net/GolfNetworkManager.h"
#include "net/heartbeat/OutsideScreen.h"
#include "net/screens/UIConnectingPage.h"
#include "protocol/Request.h"
#include "services/ServicesEnvironments.h"
#include "services/consents/UIConsentsIdfaPopup.h"
#include "services/consents/UIPrivacyPolicyPopup.h"
#include "services/consents/UITargetAdsPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(GolfConsents) {
    FIELDS(endpointUrl_Development, endpointUrl_Production);
}

using Orv_Consents::ConsentRules;
using Orv_Consents::ConsentsPersistence;
using Orv_Consents::ConsentStatus;
using Orv_Consents::PopupToTrigger;

namespace {

void SendAnswer(ConsentStatus::ConsentType type, bool given) {
    Services::Get<ConsentService>().SetUserAnswer(static_cast<int>(type), given);
}

template <typename Popup>
void HideIfShown() {
    if (UIManager::Instance && UIManager::Instance->FindShown(TypeOf<Popup>().name)) UIManager::Instance->Hide<Popup>();
}

/// While the menus wait for an answer nothing else is going on.
void ShowProgressBehind(bool shown) {
    if (UIManager::Instance->FindShown("UIConnectingPage")) UIManager::Instance->Get<UIConnectingPage>()->SetProgressShown(shown);
}

}  // namespace

// What is known

GolfConsents::TargetedAds GolfConsents::Ads() const {
    if (!isSettled || status.IsFallback) return TargetedAds::Unknown;
    if (status.TargetedAdsConsentIsNotRelevantToUser) return TargetedAds::NotRelevant;
    return status.TargetedAdsConsentIsGiven ? TargetedAds::Allowed : TargetedAds::Refused;
}

bool GolfConsents::MayReport() const {
    if (!isSettled) return false;
    if (status.IsFallback) return counters[ConsentsPersistence::MayReport] != 0;
    const bool isAskedForHere = status.TargetedAdsConsentIsNotRelevantToUser ? parameters.privacyPolicy.IsEnabled_NonGdprCountries
                                                                             : parameters.privacyPolicy.IsEnabled_GdprCountries;
    return status.PrivacyPolicyConsentIsGiven || !isAskedForHere;
}

void GolfConsents::Remember() {
    if (!status.IsFallback) counters.Set(ConsentsPersistence::MayReport, MayReport());
    Changed.Raise();
}

void GolfConsents::OpenLinkToPrivacyPolicy() {
    Services::Get<CompanyPages>().Show(CompanyPage::PrivacyPolicy);
    Tell(Step::ReadPolicy);
}

void GolfConsents::Tell(Step step, bool agreed) {
    Asked.Raise({.step = step,
                 .agreed = agreed,
                 .isRevoking = state == ConsentState::OptionsTargetedAdsToggle,
                 .isAtLaunch = !isSettled,
                 .hasAdsInPolicy = Rules().DeterminePopupType() != Orv_Consents::PrivacyPolicyPopupType::JustPrivacyPolicy});
}

// From state to state

void GolfConsents::ChangeState(ConsentState next) {
    using enum ConsentState;
    state = next;
    switch (next) {
        case Idle: return Rest();
        case Initialization: return SetUpService();
        case FetchConsents: fetching = Start(Fetch()); return;
        case ApplyIdfaLogicOrPlainConsentRule: return DecideAboutIdfaFirst();
        case PrivacyPolicyPopupRules: return DecideAboutPolicy();
        case PrivacyPolicyPopup: return ShowPrivacyPolicyPopup();
        case PreIdfaLaunchPopup:
            counters.Set(ConsentsPersistence::IdfaSkipped, parameters.idfa.NumSessionsToWaitBeforeShowingAtLaunch);
            return ShowPreIdfaPopup(IdfaLaunchPopupRules);
        case IdfaLaunchPopupRules: return DecideAboutIdfa();
        case IdfaLaunchPopup: return AskForIdfa(Idle);

        case TargetedAdsPopupRules: return DecideAboutVideo();
        case TargetedAdsPopup: counters.Set(ConsentsPersistence::NeverSeenTargetedAds, 0); return ShowTargetedAdsPopup(false);
        case PreIdfaVideoPopup: return ShowPreIdfaPopup(IdfaVideoRules);
        case IdfaVideoRules: return ChangeState(Rules().ShouldAskForIdfaAtVideo() ? IdfaVideoPopup : TriggerPendingVideoRequest);
        case IdfaVideoPopup: return AskForIdfa(TriggerPendingVideoRequest);
        case TriggerPendingVideoRequest: return RunVideo();

        case OptionsTargetedAdsToggle: return ShowTargetedAdsPopup(true);
        case WaitingForAnimationToFinish: return;
    }
}

bool GolfConsents::IsQuestion(ConsentState state) {
    using enum ConsentState;
    return state == PrivacyPolicyPopup || state == TargetedAdsPopup || state == PreIdfaLaunchPopup || state == PreIdfaVideoPopup ||
           state == OptionsTargetedAdsToggle;
}

void GolfConsents::Rest() {
    if (IsAsking()) {
        isSettled = true;
        Remember();
    }
    if (!video) return;
    if (!video->isAskedAbout) return ChangeState(ConsentState::TargetedAdsPopupRules);
    const Video lost = *std::exchange(video, {});
    lost.stopped();
}

/// The link is gone, and with it what was being asked. The next session begins anew.
void GolfConsents::Abandon() {
    state = ConsentState::Idle;
    fetch++;
    fetching.Stop();
    HideIfShown<UIPrivacyPolicyPopup>();
    HideIfShown<UITargetAdsPopup>();
    HideIfShown<UIConsentsIdfaPopup>();
    if (const std::optional<Video> lost = std::exchange(video, {})) lost->stopped();
}

void GolfConsents::WaitForAnimation(ConsentState next) {
    afterAnimation = next;
    ChangeState(ConsentState::WaitingForAnimationToFinish);
}

void GolfConsents::AnimationFinished() {
    if (state == ConsentState::WaitingForAnimationToFinish) return ChangeState(afterAnimation);
    if (!IsQuestion(state)) return;
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    const bool isLinkLost = connection && !connection->IsConnected();
    isLinkLost ? Abandon() : ChangeState(ConsentState::Idle);
}

// At the start of a session

void GolfConsents::OnSessionState(const golf::session_state& session) {
    Abandon();
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionEnded.Once(this, &GolfConsents::OnDisconnection);
    const auto& tokens = session.subsystem_auth_token_data;
    const auto ours = std::ranges::find(tokens, golf::subsystem_auth_token::bramble, &golf::subsystem_auth_token::type);
    token = ours == tokens.end() ? "" : ours->token;
    country = session.country_code;
    userId = session.user_id;
    hasSession = true;
    isSettled = false;
    Changed.Raise();
    ChangeState(ConsentState::Initialization);
}

/// The service learns who the player is: only on a safe way.
const std::string& GolfConsents::Endpoint() const {
    const bool isLive = ServicesEnvironments::IsLive(ServicesEnvironments::Service::GDPR);
    const std::string& wanted = isLive ? parameters.general.ProductionUrl : parameters.general.DevelopmentUrl;
    return wanted.starts_with("https://") ? wanted : isLive ? endpointUrl_Production : endpointUrl_Development;
}

void GolfConsents::SetUpService() {
    parameters = Orv_Consents::ConsentParameters::Read(*ConfigurationHandlers::Current().consentsConfigurationHandler);
    parameters.idfa = idfa;
    counters.StartSession(userId);
    ConsentService& service = Services::Get<ConsentService>();
    const bool isReady = service.SetupWithCustomToken(userId, token, Endpoint(), country);
    for (ConsentStatus::ConsentType type : {ConsentStatus::ConsentType::PrivacyPolicy, ConsentStatus::ConsentType::TargetedAds}) {
        service.InvalidateCachedData(static_cast<int>(type));
        service.SetCachedDataValidityDuration(static_cast<int>(type), 0);
    }
    status = ConsentStatus::CreateFallback();
    if (isReady && !TokenIsEmpty()) status.TargetedAdsConsentIsNotRelevantToUser = counters[ConsentsPersistence::AdsNotRelevant] == 1;
    ChangeState(isReady ? ConsentState::FetchConsents : ConsentState::Idle);
}

Routine GolfConsents::Fetch() {
    const int number = ++fetch;
    Services::Get<ConsentService>().FetchCurrentConsents(false,
                                                         [self = Ref<GolfConsents>(this), number](const ConsentService::Answer& answer) {
                                                             if (self && self->fetch == number) self->TakeAnswer(answer);
                                                         });
    co_await Seconds(parameters.general.FetchRequestTimeoutSeconds);
    Fail();
}

/// Also counts when it comes too late for questions.
void GolfConsents::TakeAnswer(const ConsentService::Answer& answer) {
    const bool isInTime = state == ConsentState::FetchConsents;
    fetching.Stop();
    if (answer.result != ConsentService::FetchConsentResult::Success) {
        if (isInTime) Fail();
        return;
    }
    status = ConsentStatus::Of(answer.records);
    counters.Set(ConsentsPersistence::AdsNotRelevant, status.TargetedAdsConsentIsNotRelevantToUser);
    isInTime ? ChangeState(ConsentState::ApplyIdfaLogicOrPlainConsentRule) : Remember();
}

/// Without the service nobody is asked.
void GolfConsents::Fail() {
    status = ConsentStatus::CreateFallback();
    ChangeState(ConsentState::Idle);
}

void GolfConsents::DecideAboutPolicy() {
    switch (Rules().DetermineLaunchQuestion()) {
        case ConsentRules::Launch::AskForPolicy: return ChangeState(ConsentState::PrivacyPolicyPopup);
        case ConsentRules::Launch::SkipToIdfa: return ChangeState(ConsentState::IdfaLaunchPopupRules);
        case ConsentRules::Launch::NothingToAsk: return ChangeState(ConsentState::Idle);
    }
}

void GolfConsents::ShowPrivacyPolicyPopup() {
    counters.CountUp(ConsentsPersistence::PolicySeen);
    counters.Set(ConsentsPersistence::SessionsSincePolicy, 0);
    UIManager::Instance->Get<UIPrivacyPolicyPopup>()->Setup(Rules().DeterminePopupType());
    UIManager::Instance->Show<UIPrivacyPolicyPopup>();
    ShowProgressBehind(false);
    OnPrivacyPolicySeen();
}

void GolfConsents::PrivacyPolicyWithAdConsentResponse(bool adConsentIsGiven) {
    if (state != ConsentState::PrivacyPolicyPopup) return;
    WaitForAnimation(ConsentState::IdfaLaunchPopupRules);
    SetTargetedAdsConsent(adConsentIsGiven);
    ConfirmPrivacyPolicyPopupWasSeen();
    Tell(Step::AnsweredPolicy, adConsentIsGiven);
}

void GolfConsents::PrivacyPolicyOk() {
    if (state != ConsentState::PrivacyPolicyPopup) return;
    WaitForAnimation(ConsentState::IdfaLaunchPopupRules);
    ConfirmPrivacyPolicyPopupWasSeen();
    Tell(Step::AnsweredPolicy);
}

void GolfConsents::ConfirmPrivacyPolicyPopupWasSeen() {
    status.PrivacyPolicyConsentIsGiven = true;
    SendAnswer(ConsentStatus::ConsentType::PrivacyPolicy, true);
    HideIfShown<UIPrivacyPolicyPopup>();
    ShowProgressBehind(true);
}

void GolfConsents::SetTargetedAdsConsent(bool given) {
    status.TargetedAdsConsentIsGiven = given;
    status.TargetedAdsState = ConsentStatus::ConsentState::Answered;
    status.HasAnsweredNegativelyToTargetedAds = !given;
    SendAnswer(ConsentStatus::ConsentType::TargetedAds, given);
    Changed.Raise();
}

// Before a video

void GolfConsents::RewardedVideoRequest(std::function<void()> go, std::function<void()> stopped) {
    if (video) return stopped();
    video = {std::move(go), std::move(stopped)};
    if (state == ConsentState::Idle && !IsAsking()) ChangeState(ConsentState::TargetedAdsPopupRules);
}

void GolfConsents::DecideAboutVideo() {
    video->isAskedAbout = true;
    switch (Rules().DeterminePopupToTrigger()) {
        case PopupToTrigger::None: return RunVideo();
        case PopupToTrigger::TargetedAds: return ChangeState(ConsentState::TargetedAdsPopup);
        case PopupToTrigger::PreIdfa: return ChangeState(ConsentState::PreIdfaVideoPopup);
        case PopupToTrigger::AdsCannotBeTriggered: ChangeState(ConsentState::Idle); UIManager::Instance->Show<UITargetAdsNegativePopup>();
    }
}

void GolfConsents::RunVideo() {
    const Video next = *std::exchange(video, {});
    ChangeState(ConsentState::Idle);  // first: it may ask for something itself
    next.go();
}

void GolfConsents::ShowTargetedAdsPopup(bool isRevoking) {
    UIManager::Instance->Get<UITargetAdsPopup>()->Setup(isRevoking);
    UIManager::Instance->Show<UITargetAdsPopup>();
    Tell(Step::SawTargetedAds);
}

void GolfConsents::TargetedAdsConsentChoice(bool adConsentIsGiven) {
    const bool isRevoking = state == ConsentState::OptionsTargetedAdsToggle;
    if (!isRevoking && state != ConsentState::TargetedAdsPopup) return;
    counters.Set(ConsentsPersistence::VideosSinceChoice, 0);
    if (!adConsentIsGiven) counters.CountRefusal();
    SetTargetedAdsConsent(adConsentIsGiven);
    Tell(Step::AnsweredTargetedAds, adConsentIsGiven);
    const bool goesOn = !isRevoking && (adConsentIsGiven || parameters.targetedAds.DenialTakesToVideo);
    if (goesOn) WaitForAnimation(ConsentState::IdfaVideoRules);
    HideIfShown<UITargetAdsPopup>();
    if (goesOn) return;
    ChangeState(ConsentState::Idle);
    if (!isRevoking) UIManager::Instance->Show<UITargetAdsNegativePopup>();
}

// On the options page

void GolfConsents::OptionsTargetedAdsToggle(bool allowed) {
    if (state != ConsentState::Idle || IsAsking()) return;
    if (!allowed) return ChangeState(ConsentState::OptionsTargetedAdsToggle);
    SetTargetedAdsConsent(true);
    Tell(Step::AllowedInOptions, true);
}

// The system's question about tracking

void GolfConsents::DecideAboutIdfaFirst() {
    isPreparedForIdfa = false;
    if (!Rules().ShouldApplyIdfaLogicAtLaunch()) return ChangeState(ConsentState::PrivacyPolicyPopupRules);
    if (Rules().HasSkippedIdfaEnoughTimes()) return ChangeState(ConsentState::PreIdfaLaunchPopup);
    counters.CountUp(ConsentsPersistence::IdfaSkipped);
    ChangeState(ConsentState::Idle);
}

void GolfConsents::DecideAboutIdfa() {
    if (!Rules().IsIdfaEnabledAtLaunch()) return ChangeState(ConsentState::Idle);
    if (Rules().HasSkippedIdfaEnoughTimes())
        return ChangeState(Rules().ShouldAskForIdfaAtLaunch(isPreparedForIdfa) ? ConsentState::IdfaLaunchPopup : ConsentState::Idle);
    counters.CountUp(ConsentsPersistence::IdfaSkipped);
    ChangeState(ConsentState::Idle);
}

/// The game's own words before the system asks.
void GolfConsents::ShowPreIdfaPopup(ConsentState next) {
    status.PreIdfaPopupConsentIsGiven = false;
    const bool isAtLaunch = state == ConsentState::PreIdfaLaunchPopup;
    if (!(isAtLaunch ? parameters.idfa.PreIdfaPopupAtLaunchIsEnabled : parameters.idfa.PreIdfaPopupAtVideoRequestIsEnabled))
        return ChangeState(next);
    if (isAtLaunch && !Rules().ShouldPrepareForIdfaAtLaunch()) return ChangeState(ConsentState::Idle);
    UIManager::Instance->Show<UIConsentsIdfaPopup>();
    Tell(Step::SawPreIdfa);
}

void GolfConsents::PreIdfaConsentChoice(bool agreed) {
    const bool isAtLaunch = state == ConsentState::PreIdfaLaunchPopup;
    if (!isAtLaunch && state != ConsentState::PreIdfaVideoPopup) return;
    if (isAtLaunch) {
        counters.CountUp(ConsentsPersistence::PreIdfaSeen);
        counters.Set(ConsentsPersistence::SessionsSincePreIdfa, 0);
    }
    status.PreIdfaPopupConsentIsGiven = agreed;
    isPreparedForIdfa = true;
    Tell(Step::AnsweredPreIdfa, agreed);
    WaitForAnimation(isAtLaunch ? ConsentState::IdfaLaunchPopupRules : ConsentState::IdfaVideoRules);
    HideIfShown<UIConsentsIdfaPopup>();
}

void GolfConsents::AskForIdfa(ConsentState next) {
    Tell(Step::SawIdfa);
    TrackingPermission& system = Services::Get<TrackingPermission>();
    system.TriggerIdfaPopup([this, self = Ref<GolfConsents>(this), asked = state, next, covered = std::make_shared<OutsideScreen>()] {
        if (!self || state != asked) return;
        Tell(Step::AnsweredIdfa, Services::Get<TrackingPermission>().GetAuthorizationStatus() == IdfaAuthorizationStatus::Authorized);
        ChangeState(next);
    });
}
