#include "engine/device/NewsBoard.h"

#include "engine/objects/TypeInfo.h"

REGISTER(NewsBoardStandIn) {
    Field("messages", &NewsBoardStandIn::messages);
    Field("unread", &NewsBoardStandIn::unread);
    Field("unreadUrgent", &NewsBoardStandIn::unreadUrgent);
    Field("available", &NewsBoardStandIn::available);
    Field("staysOpen", &NewsBoardStandIn::staysOpen);
}

std::unique_ptr<NewsBoard> NewsBoard::MakeStandIn() {
    return std::make_unique<NewsBoardStandIn>();
}

void NewsBoardStandIn::Tell(std::function<void()> Listener::*call) {
    if (listener.*call) Services::Answer(listener.*call);
}

void NewsBoardStandIn::Start(Settings newSettings, Listener newListener) {
    settings = std::move(newSettings);
    listener = std::move(newListener);
    running = true;
    if (listener.availabilityChanged) Services::Answer([tell = listener.availabilityChanged, value = available ? 1u : 0u] { tell(value); });
    if (unread > 0) SetUnread(unread, unreadUrgent);
}

void NewsBoardStandIn::SetUnread(int newUnread, int urgent) {
    unread = newUnread;
    unreadUrgent = urgent;
    messages = std::max(messages, unread);
    if (running && listener.unreadCountChanged)
        Services::Answer([tell = listener.unreadCountChanged, count = static_cast<uint32_t>(unread)] { tell(count); });
}

bool NewsBoardStandIn::ShowBoard() {
    if (!running || !available || showing) return false;
    showing = true;
    Tell(&Listener::willAppear);
    Tell(&Listener::didAppear);
    if (unread > 0) SetUnread(0, 0);
    if (!staysOpen) Dismiss();
    return true;
}

void NewsBoardStandIn::Dismiss() {
    if (!showing) return;
    showing = false;
    Tell(&Listener::willDisappear);
    Tell(&Listener::didDisappear);
}

void NewsBoardStandIn::TapMessage(std::string action, std::string parameters, std::function<void(bool)> done) {
    Services::Answer([listener = listener, action = std::move(action), parameters = std::move(parameters), done = std::move(done)] {
        bool performed =
            listener.canPerform && listener.canPerform(action, parameters) && listener.perform && listener.perform(action, parameters);
        if (done) done(performed);
    });
}
