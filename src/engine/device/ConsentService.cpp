#include "engine/device/ConsentService.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(ConsentService::Record) {
    Field("kind", &ConsentService::Record::type);
    Field("state", &ConsentService::Record::state);
    Field("shouldAsk", &ConsentService::Record::shouldAsk);
    Field("isGiven", &ConsentService::Record::isGiven);
    Field("readOnly", &ConsentService::Record::readOnly);
}
REGISTER(ConsentServiceStandIn) {
    Field("setUpSucceeds", &ConsentServiceStandIn::setUpSucceeds);
    Field("result", &ConsentServiceStandIn::result);
    Field("records", &ConsentServiceStandIn::records);
    Field("keepsSilent", &ConsentServiceStandIn::keepsSilent);
    Field("delay", &ConsentServiceStandIn::delay);
}

std::unique_ptr<ConsentService> ConsentService::MakeStandIn() {
    return std::make_unique<ConsentServiceStandIn>();
}

bool ConsentServiceStandIn::SetUp(std::string newUserId, std::string newToken, std::string newEndpoint, std::string newCountry) {
    userId = std::move(newUserId);
    token = std::move(newToken);
    endpoint = std::move(newEndpoint);
    country = std::move(newCountry);
    return setUpSucceeds;
}

void ConsentServiceStandIn::Fetch(bool, std::function<void(Answer)> done) {
    fetches++;
    if (keepsSilent) return;
    Services::Answer(
        [answer = Answer{result, records}, done = std::move(done)] {
            if (done) done(answer);
        },
        delay);
}

bool ConsentServiceStandIn::SetUserAnswer(int type, bool agreed) {
    auto record = std::ranges::find(records, type, &Record::type);
    if (record == records.end() || record->readOnly) return false;
    constexpr int answered = 3;
    record->state = answered;
    record->shouldAsk = false;
    record->isGiven = agreed;
    return true;
}
