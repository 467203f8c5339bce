#include "engine/device/StoreRating.h"

#include "engine/device/OutsideApps.h"

void RatePopupStandIn::StartWithDelegate(RateSettings newSettings, Listener newListener) {
    settings = std::move(newSettings);
    listener = std::move(newListener);
    started = true;
}

bool RatePopupStandIn::ShowRatePopup() {
    if (!CanShowRatePopup()) return false;
    showing = true;
    shown++;
    Services::Tell(listener.PopupWillAppearBehaviour, 0);
    Services::Tell(listener.PopupDidAppearBehaviour, 0);
    if (!listener.ShowRatePopupBehaviour) {
        Close(rated);
        return true;
    }
    auto close = [this, alive = std::weak_ptr(life)](int RatePopupStandIn::*counter) {
        return [this, alive, counter] {
            if (!alive.expired()) Close(this->*counter);
        };
    };
    Services::Answer([draw = listener.ShowRatePopupBehaviour, rate = close(&RatePopupStandIn::rated),
                      cancel = close(&RatePopupStandIn::cancelled)] { draw(rate, cancel); });
    return true;
}

void RatePopupStandIn::Close(int& counter) {
    if (!showing) return;
    showing = false;
    counter++;
    if (asksPlayer && &counter == &rated)
        NativeDialog::Show({"Practice store", "Thank you! The store would open here, and take your stars."}, {});
    Services::Tell(listener.PopupWillDisappearBehaviour, 0);
    Services::Tell(listener.PopupDidDisappearBehaviour, 0);
}

void InAppReviewStandIn::Show() {
    if (!initialized) return;
    shown++;
    Services::Tell(reviewed, delay);
}
