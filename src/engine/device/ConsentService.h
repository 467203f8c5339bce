#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// Keeps, for each player, what was agreed to: the privacy policy, targeted ads.
class ConsentService : public OutsideService {
public:
    using StandIn = class ConsentServiceStandIn;

    enum class FetchConsentResult {
        Success,
        AlreadyFetching,
        NoUserId,
        NoEndpointUrl,
        NoToken,
        InvalidToken,
        ConnectionError,
        UnknownError
    };
    /// The service's own numbers for types and states.
    struct ConsentData {
        int type = 0, state = 0;
        bool shouldAskConsent = false, consentIsGiven = false, readOnly = false;
    };
    struct Answer {
        FetchConsentResult result = FetchConsentResult::Success;
        std::vector<ConsentData> records;
    };

    virtual bool SetupWithCustomToken(std::string userId, std::string token, std::string endpoint, std::string country) = 0;
    /// Forced: also when an earlier answer is still valid.
    virtual void FetchCurrentConsents(bool forced, std::function<void(Answer)> done) = 0;
    virtual bool SetUserAnswer(int type, bool agreed) = 0;
    virtual void InvalidateCachedData(int type) = 0;
    virtual void SetCachedDataValidityDuration(int type, int days) = 0;
};

/// Keeps the answers among the player's settings, so that he is asked once.
class ConsentServiceStandIn final : public ConsentService {
public:
    using Interface = ConsentService;

    bool setUpSucceeds = true;
    FetchConsentResult result = FetchConsentResult::Success;
    std::vector<ConsentData> records = {{0, 2, true, false, false}, {1, 2, true, false, false}};  // of who hasn't answered yet
    bool keepsSilent = false;                                                                     // never answers
    float delay = 0;

    std::string userId, token, endpoint, country;  // as given to SetupWithCustomToken
    int fetches = 0;

    bool SetupWithCustomToken(std::string userId, std::string token, std::string endpoint, std::string country) override;
    void FetchCurrentConsents(bool forced, std::function<void(Answer)> done) override;
    bool SetUserAnswer(int type, bool agreed) override;
    void InvalidateCachedData(int) override {}
    void SetCachedDataValidityDuration(int, int) override {}

private:
    std::string KeyOf(const ConsentData& record) const;
    std::vector<ConsentData> Current() const;
};
