/*
 * Translates each step of the privacy and tracking questions into an analytics event. OnAsked
 * receives every moment from GolfConsents, picks the wording from its flags and hands it to
 * ReportPolicy or ReportTracking, which differ in event type and context.
 */
#include "analytics/reports/ConsentReports.h"

#include "analytics/GolfHalvern.h"

REGISTER(ConsentReports) {}

namespace {

// Without a result `click_result` is left out, which is how an impression is told from an answer.
void ReportPolicy(const char* step, const char* context, const char* result = nullptr) {
    Json event = Json::Object({{"step", step}, {"context", context}});
    if (result) event.Set("click_result", result);
    GolfHalvern::Report("privacy_policy_consent", event);
}

/// The question about tracking, in the game's own words or in the system's.
void ReportTracking(const char* type, const GolfConsents::Moment& moment, const char* result = nullptr) {
    Json event = Json::Object({{"context", moment.isAtLaunch ? "launch" : "rewarded_video_request"}});
    if (result) event.Set("click_result", result);
    GolfHalvern::Report(type, event);
}

}  // namespace

void ConsentReports::OnStart() {
    GolfConsents::GetOrCreate(true)->Asked.Add(this, &ConsentReports::OnAsked);
}

void ConsentReports::OnAsked(const GolfConsents::Moment& moment) {
    using enum GolfConsents::Step;
    // These three are worked out for every step, though each case uses only what applies to it.
    // `agreed` has a meaning only for answers. For example, SawTargetedAds while revoking gives an
    // impression in "settings_popup".
    const char* policy = moment.hasAdsInPolicy ? "privacy_policy_with_ad_consent" : "privacy_policy_update";
    const char* ads = moment.isRevoking ? "settings_popup" : "video_ad";
    const char* permission = moment.agreed ? "gave_ad_permission" : "denied_ad_permission";
    switch (moment.step) {
        case SawPolicy: return ReportPolicy("impression", policy);
        case AnsweredPolicy:
            // If the policy didn't ask about ads, there is no permission to tell, and the answer
            // isn't reported.
            if (moment.hasAdsInPolicy) ReportPolicy("click", policy, permission);
            return;
        case ReadPolicy: return ReportPolicy("click", policy, "privacy_policy");
        case SawTargetedAds: return ReportPolicy("impression", ads);
        case AnsweredTargetedAds: return ReportPolicy("click", ads, permission);
        case AllowedInOptions: return ReportPolicy("click", "settings", permission);
        case SawPreIdfa: return ReportTracking("pre_idfa_popup", moment);
        case AnsweredPreIdfa: return ReportTracking("pre_idfa_popup", moment, moment.agreed ? "allow" : "dismiss");
        case SawIdfa: return ReportTracking("idfa_native_popup", moment);
        // A refusal is called "revoke" in the system's question, but "dismiss" in the game's own.
        case AnsweredIdfa: return ReportTracking("idfa_native_popup", moment, moment.agreed ? "allow" : "revoke");
    }
}
