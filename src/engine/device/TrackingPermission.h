#pragma once

#include <functional>
#include <memory>

#include "engine/data/Enumeration.h"
#include "engine/device/Services.h"

enum class IdfaAuthorizationStatus { NotDetermined, Authorized, Denied, Restricted, Unknown };
VALUE_NAMES(IdfaAuthorizationStatus, NotDetermined, Authorized, Denied, Restricted, Unknown)

/// Some systems ask the player themselves whether an app may recognise him in others, and tell the app.
class TrackingPermission : public OutsideService {
public:
    using StandIn = class TrackingPermissionStandIn;

    /// This system has such a question.
    virtual bool IsNeeded() const = 0;
    virtual IdfaAuthorizationStatus GetAuthorizationStatus() const = 0;
    virtual void TriggerIdfaPopup(std::function<void()> done) = 0;
};

class TrackingPermissionStandIn final : public TrackingPermission {
public:
    using Interface = TrackingPermission;

    bool needed = false;
    bool authorizes = true;  // what the player says
    IdfaAuthorizationStatus status = IdfaAuthorizationStatus::Unknown;
    int asked = 0;

    bool IsNeeded() const override { return needed; }
    IdfaAuthorizationStatus GetAuthorizationStatus() const override { return status; }
    void TriggerIdfaPopup(std::function<void()> done) override;
};
