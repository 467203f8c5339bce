/*
 * Keeps events in a queue and posts them to the analytics service, so that an event either waits
 * or belongs to a package underway. Queue marks each with the play that SetPlay named, and the two
 * ways to transmit move events from the queue into packages. OnAnswer hands a reply to
 * HalvernEvents, or puts the events back after a failure. Consent is asked for when an event is
 * about to leave, for the player it was made under. Start and Stop bridge two runs through a file.
 */
#include "analytics/Halvern.h"

#include <algorithm>

#include "analytics/HalvernEvents.h"
#include "analytics/events/EventTable.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"
#include "engine/web/Http.h"

namespace Corvalen {

namespace {

constexpr size_t eventsPerPackage = 20;
constexpr size_t mostEvents = 1000;    // that wait; about a month of play without a network
constexpr size_t droppedAtOnce = 100;  // so that each further one costs nothing
constexpr float longestRequest = 30;   // seconds

// Each of these types gets a request to itself, and its name becomes the topic under which
// HalvernEvents publishes the whole reply.
bool IsVip(const PendingEvent& event) {
    return event.type == "client_init" || event.type == "init";
}

/// Leaves out of them what the player doesn't want to be told. For good: they may have to be sent again.
void RemovePersonalFields(std::vector<PendingEvent>& events) {
    for (PendingEvent& event : events)
        if (const EventTable* table = EventTable::Find(event.type); table && table->HasPersonalFields())
            event.json = table->WithoutPersonalFields(event.json);
}

}  // namespace

Halvern::Halvern(Service service, std::string savePath, std::function<Consent(const std::string&)> consentOf)
    : service(std::move(service)), savePath(std::move(savePath)), consentOf(std::move(consentOf)) {}

Halvern::~Halvern() {
    Stop();
}

void Halvern::SetPlay(const std::string& user, const std::string& session) {
    userId = user;
    sessionId = session;
}

bool Halvern::Queue(const std::string& type, const std::string& json) {
    if (!userId || !sessionId || type.empty() || json.find('{') == std::string::npos) {
        Log::Info("The analytics event {} is lost: {}", type, userId ? "it holds no object" : "nobody plays yet");
        return false;
    }
    events.push_back({*userId, *sessionId, type, json, WallClock::LocalTicks()});
    DropOldest();
    if (IsVip(events.back())) TransmitVipEvents();
    return true;
}

void Halvern::DropOldest() {
    // With 1001 waiting, the oldest 101 go and 900 stay, so the next cut comes only after 101
    // more.
    if (events.size() > mostEvents) events.erase(events.begin(), events.end() - (mostEvents - droppedAtOnce));
}

// Between two runs

void Halvern::Start() {
    // A second Start would read the same file again and double its events.
    if (std::exchange(started, true)) return;
    for (PendingEvent& event : EventBatch::Deserialize(Files::Read(savePath).value_or(""))) events.push_back(std::move(event));
    DropOldest();
}

void Halvern::Stop() {
    // Without a Start the file hasn't been read yet, and writing now would replace what waits in
    // it. After an explicit Stop, the destructor's call ends here too.
    if (!std::exchange(started, false)) return;
    while (!underway.empty()) {  // nobody knows whether these have arrived; the service knows what it has already
        // Packages are taken from the back and put in front of the queue, so with A and B
        // underway, A ends up before B again. Each leaves underway before Cancel, so that OnAnswer
        // ignores it should the request still call back.
        const std::shared_ptr<Package> package = underway.back();
        underway.pop_back();
        package->request->Cancel();
        Requeue(package->events);
    }
    // They name the player.
    if (Files::WriteSecret(savePath, EventBatch::Serialize(events))) events.clear();
}

// On their way

void Halvern::TransmitVipEvents() {
    if (Device::Network() == Reachability::None) return;
    const auto isSentAlone = [this](const PendingEvent& event) { return IsVip(event) && ConsentOf(event) != Consent::Nothing; };
    // Erasing invalidates the iterator, so each round searches anew.
    for (auto next = std::ranges::find_if(events, isSentAlone); next != events.end(); next = std::ranges::find_if(events, isSentAlone)) {
        std::vector<PendingEvent> alone{std::move(*next)};
        events.erase(next);
        const std::string type = alone.front().type;
        Transmit(std::move(alone), type);
    }
}

void Halvern::Transmit() {
    if (IsTransmitting() || Device::Network() == Reachability::None) return;
    if (std::vector<PendingEvent> package = GetPackage(); !package.empty()) Transmit(std::move(package), "");
}

bool Halvern::IsTransmitting() const {
    // Only a batch has an empty name, so events sent alone don't hold a batch back.
    return std::ranges::any_of(underway, [](const auto& package) { return package->vipEventName.empty(); });
}

/// The oldest that may be sent, and those after it of the same play.
std::vector<PendingEvent> Halvern::GetPackage() {
    // A package holds one player's events, so the consent found for the first holds for the rest.
    // If none may be sent, all three iterators are the end and the package stays empty. 45 allowed
    // events of one play leave as 20, 20 and 5.
    const auto first = std::ranges::find_if(events, [this](const PendingEvent& event) { return ConsentOf(event) != Consent::Nothing; });
    const auto isOther = [&](const PendingEvent& event) { return !event.IsOfSamePlay(*first); };
    const auto most = first + std::min<std::ptrdiff_t>(eventsPerPackage, events.end() - first);
    const auto last = std::find_if(first, most, isOther);
    std::vector<PendingEvent> package(std::make_move_iterator(first), std::make_move_iterator(last));
    events.erase(first, last);
    return package;
}

void Halvern::Transmit(std::vector<PendingEvent> sent, const std::string& vipEventName) {
    if (ConsentOf(sent.front()) == Consent::NothingPersonal) RemovePersonalFields(sent);
    auto package = std::make_shared<Package>(Package{std::move(sent), vipEventName, nullptr});
    HttpOrder order{.url = service.address, .method = HttpMethod::Post, .totalSeconds = longestRequest, .followRedirects = false};
    // BuildBody sorts the package's own events. The checksum below has to be made from exactly the
    // text that is sent.
    order.body = EventBatch::BuildBody(package->events, WallClock::LocalTicks());
    order.headers = {{"Accept", "application/json"},
                     {"apikey", service.apiKey},
                     {"checksum", EventBatch::Checksum(order.body, service.hmacKey)},
                     {"Content-Type", "text/plain; charset=utf-8"}};
    // Listed before it is sent, because OnAnswer accepts only listed packages. The callback holds
    // the package weakly, since the package itself owns the request.
    underway.push_back(package);
    package->request = Http::Send(std::move(order), [this, sent = std::weak_ptr(package)](const HttpRequest& request) {
        if (const auto package = sent.lock()) OnAnswer(package, request);
    });
}

/// Any answer means that the events have arrived, an error too.
void Halvern::OnAnswer(const std::shared_ptr<Package>& package, const HttpRequest& request) {
    if (std::erase(underway, package) == 0) return;
    // Nothing is sent again from here; the events wait for a later call that transmits.
    if (request.Failure() != HttpFailure::None) return Requeue(package->events);
    HalvernEvents::send(Json::Parse(request.Body()).value_or(Json()), package->vipEventName);
}

void Halvern::Requeue(std::vector<PendingEvent>& back) {
    events.insert(events.begin(), std::make_move_iterator(back.begin()), std::make_move_iterator(back.end()));
    DropOldest();
}

}  // namespace Corvalen
