/*
 * Declares messages planned on the device and messages pushed by the server, each as an interface
 * with an implementation in memory. The local one collects what was scheduled; the push one
 * returns what was put into its fields until it is told to forget it.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// Messages that the device itself shows later, when the game isn't running.
class LocalNotifications : public OutsideService {
public:
    using StandIn = class LocalNotificationsStandIn;

    virtual void Schedule(std::string group, std::string messageId, std::string title, std::string text, int64_t delaySeconds) = 0;
    virtual void CancelAll() = 0;
};

class LocalNotificationsStandIn final : public LocalNotifications {
public:
    using Interface = LocalNotifications;

    struct Notification {
        std::string group, messageId, title, text;
        int64_t delaySeconds = 0;
    };
    // Nothing leaves the list when its delay runs out; only CancelAll empties it, for every group
    // at once.
    std::vector<Notification> scheduled;

    void Schedule(std::string group, std::string messageId, std::string title, std::string text, int64_t delaySeconds) override;
    void CancelAll() override { scheduled.clear(); }
};

/// Messages from the server that reach the device outside the game, and the one that started the game.
class PushMessages : public OutsideService {
public:
    using StandIn = class PushMessagesStandIn;

    struct Payload {
        bool available = false, hasOpenedApp = false;
        std::string type, recipientId, recipientName, roomId, hostId;
    };
    struct StartNotification {
        std::string type, messageId;
    };

    virtual std::string Token() const = 0;
    // Reading doesn't use the payload up: the same one comes back until ForgetPayload, so the
    // caller has to forget it once handled.
    virtual Payload Waiting() const = 0;
    virtual void ForgetPayload() = 0;
    virtual StartNotification StartedBy() const = 0;
    // Separate from ForgetPayload: forgetting one leaves the other waiting.
    virtual void ForgetStartNotification() = 0;
};

class PushMessagesStandIn final : public PushMessages {
public:
    using Interface = PushMessages;

    std::string token;
    Payload payload;
    StartNotification startNotification;

    std::string Token() const override { return token; }
    Payload Waiting() const override { return payload; }
    // Back to the defaults, so `available` and `hasOpenedApp` are false again and the texts empty.
    void ForgetPayload() override { payload = {}; }
    StartNotification StartedBy() const override { return startNotification; }
    void ForgetStartNotification() override { startNotification = {}; }
};
