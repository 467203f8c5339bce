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

    /// The service's own numbers for types, states and results.
    struct Record {
        int type = 0, state = 0;
        bool shouldAsk = false, isGiven = false, readOnly = false;
    };
    struct Answer {
        int result = 0;
        std::vector<Record> records;
    };

    virtual bool SetUp(std::string userId, std::string token, std::string endpoint, std::string country) = 0;
    /// Forced: also when an earlier answer is still valid.
    virtual void Fetch(bool forced, std::function<void(Answer)> done) = 0;
    virtual bool SetUserAnswer(int type, bool agreed) = 0;
    virtual void InvalidateCache(int type) = 0;
    virtual void SetCacheDays(int type, int days) = 0;
};

/// Keeps the answers among the player's settings, so that he is asked once.
class ConsentServiceStandIn final : public ConsentService {
public:
    using Interface = ConsentService;

    bool setUpSucceeds = true;
    int result = 0;
    std::vector<Record> records = {{0, 2, true, false, false}, {1, 2, true, false, false}};  // of who hasn't answered yet
    bool keepsSilent = false;                                                                // Fetch never answers
    float delay = 0;

    std::string userId, token, endpoint, country;  // as given to SetUp
    int fetches = 0;

    bool SetUp(std::string userId, std::string token, std::string endpoint, std::string country) override;
    void Fetch(bool forced, std::function<void(Answer)> done) override;
    bool SetUserAnswer(int type, bool agreed) override;
    void InvalidateCache(int) override {}
    void SetCacheDays(int, int) override {}

private:
    std::string KeyOf(const Record& record) const;
    std::vector<Record> Current() const;
};
