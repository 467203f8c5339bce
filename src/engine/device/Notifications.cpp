#include "engine/device/Notifications.h"

#include "engine/objects/TypeInfo.h"

REGISTER(PushMessages::Payload) {
    Field("available", &PushMessages::Payload::available);
    Field("hasOpenedApp", &PushMessages::Payload::hasOpenedApp);
    Field("kind", &PushMessages::Payload::type);
    Field("recipientId", &PushMessages::Payload::recipientId);
    Field("recipientName", &PushMessages::Payload::recipientName);
    Field("roomId", &PushMessages::Payload::roomId);
    Field("hostId", &PushMessages::Payload::hostId);
}
REGISTER(PushMessages::StartNotification) {
    Field("kind", &PushMessages::StartNotification::type);
    Field("messageId", &PushMessages::StartNotification::messageId);
}
REGISTER(PushMessagesStandIn) {
    Field("token", &PushMessagesStandIn::token);
    Field("payload", &PushMessagesStandIn::payload);
    Field("startNotification", &PushMessagesStandIn::startNotification);
}

std::unique_ptr<LocalNotifications> LocalNotifications::MakeStandIn() {
    return std::make_unique<LocalNotificationsStandIn>();
}
std::unique_ptr<PushMessages> PushMessages::MakeStandIn() {
    return std::make_unique<PushMessagesStandIn>();
}

void LocalNotificationsStandIn::Schedule(std::string group, std::string messageId, std::string title, std::string text,
                                         int64_t delaySeconds) {
    scheduled.push_back({std::move(group), std::move(messageId), std::move(title), std::move(text), delaySeconds});
}
