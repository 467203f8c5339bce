#include "engine/device/TrackingPermission.h"

void TrackingPermissionStandIn::TriggerIdfaPopup(std::function<void()> done) {
    asked++;
    Services::Answer([done = std::move(done)] {
        auto& system = Services::Script<TrackingPermissionStandIn>();
        system.status = system.authorizes ? IdfaAuthorizationStatus::Authorized : IdfaAuthorizationStatus::Denied;
        done();
    });
}
