#include "engine/device/TrackingPermission.h"

#include "engine/objects/TypeInfo.h"

REGISTER(TrackingPermissionStandIn) {
    Field("needed", &TrackingPermissionStandIn::needed);
    Field("authorizes", &TrackingPermissionStandIn::authorizes);
    Field("status", &TrackingPermissionStandIn::status);
}

std::unique_ptr<TrackingPermission> TrackingPermission::MakeStandIn() {
    return std::make_unique<TrackingPermissionStandIn>();
}

void TrackingPermissionStandIn::TriggerIdfaPopup(std::function<void()> done) {
    asked++;
    Services::Answer([done = std::move(done)] {
        auto& system = Services::Script<TrackingPermissionStandIn>();
        system.status = system.authorizes ? IdfaAuthorizationStatus::Authorized : IdfaAuthorizationStatus::Denied;
        done();
    });
}
