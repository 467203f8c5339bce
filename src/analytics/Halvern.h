#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "analytics/events/EventBatch.h"

class HttpRequest;

namespace Corvalen {

/// Brings events to the analytics service: in batches, and again until an answer comes. What hasn't arrived when the game is left waits in
/// a file. Main thread only.
class Halvern {
public:
    struct Service {
        std::string address, apiKey, hmacKey;
    };
    /// What a player lets us tell.
    enum class Consent { Nothing, NothingPersonal, Everything };

    Halvern(Service service, std::string savePath, std::function<Consent(const std::string& userId)> consentOf);
    ~Halvern();
    Halvern(const Halvern&) = delete;

    /// Events belong to this play from now on. Without one they are refused.
    void SetPlay(const std::string& userId, const std::string& sessionId);
    /// `json` is one object. False when it isn't, or when nobody plays.
    bool Queue(const std::string& type, const std::string& json);

    /// Takes back what waits in the file.
    void Start();
    /// Puts everything into the file that hasn't arrived for certain.
    void Stop();

    /// One batch of those that wait, unless one is on its way.
    void Transmit();
    bool IsTransmitting() const;
    /// The start of a session is told at once and by itself. Also called when a player has given his consent.
    void TransmitVipEvents();

private:
    struct Package {
        std::vector<PendingEvent> events;
        std::string vipEventName;  // empty for a batch
        std::shared_ptr<HttpRequest> request;
    };
    Consent ConsentOf(const PendingEvent& event) const { return consentOf(event.userId); }
    std::vector<PendingEvent> GetPackage();
    void Transmit(std::vector<PendingEvent> events, const std::string& vipEventName);
    void OnAnswer(const std::shared_ptr<Package>& package, const HttpRequest& request);
    void Requeue(std::vector<PendingEvent>& events);
    void DropOldest();

    const Service service;
    const std::string savePath;
    const std::function<Consent(const std::string& userId)> consentOf;
    std::optional<std::string> userId, sessionId;
    std::vector<PendingEvent> events;  // the oldest first
    std::vector<std::shared_ptr<Package>> underway;
    bool started = false;
};

}  // namespace Corvalen
