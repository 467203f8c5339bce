#include "engine/device/StoreRating.h"

#include "engine/objects/TypeInfo.h"

REGISTER(RatePopupStandIn) {
    Field("canShow", &RatePopupStandIn::canShow);
}
REGISTER(InAppReviewStandIn) {
    Field("initialized", &InAppReviewStandIn::initialized);
    Field("delay", &InAppReviewStandIn::delay);
}

std::unique_ptr<RatePopup> RatePopup::MakeStandIn() {
    return std::make_unique<RatePopupStandIn>();
}
std::unique_ptr<InAppReview> InAppReview::MakeStandIn() {
    return std::make_unique<InAppReviewStandIn>();
}

void RatePopupStandIn::Start(Settings newSettings, Listener newListener) {
    settings = std::move(newSettings);
    listener = std::move(newListener);
    started = true;
}

void RatePopupStandIn::Tell(std::function<void()> Listener::*call) {
    if (listener.*call) Services::Answer(listener.*call);
}

bool RatePopupStandIn::Show() {
    if (!CanShow()) return false;
    showing = true;
    shown++;
    Tell(&Listener::willAppear);
    Tell(&Listener::didAppear);
    if (!listener.draw) {
        Close(rated);
        return true;
    }
    auto close = [this, alive = std::weak_ptr(life)](int RatePopupStandIn::*counter) {
        return [this, alive, counter] {
            if (!alive.expired()) Close(this->*counter);
        };
    };
    Services::Answer([draw = listener.draw, rate = close(&RatePopupStandIn::rated), cancel = close(&RatePopupStandIn::cancelled)] {
        draw(rate, cancel);
    });
    return true;
}

void RatePopupStandIn::Close(int& counter) {
    if (!showing) return;
    showing = false;
    counter++;
    Tell(&Listener::willDisappear);
    Tell(&Listener::didDisappear);
}

void InAppReviewStandIn::Show() {
    if (!initialized) return;
    shown++;
    if (reviewed) Services::Answer(reviewed, delay);
}
