#pragma once

#include <vector>

#include "core/scene/Manager.h"

/// Invites guests to sign in with the social network after a good match, once at each of the configured levels.
class FacebookInviteLogin final : public Manager<FacebookInviteLogin> {
public:
    /// The player stood on the podium, and has this level now.
    void OnMatchWon(int level);
    bool FacebookInviteLoginAlreadyShown(int level) const;
    void SetFacebookInviteLoginAlreadyShown(int level);

    void OnWake() override;
};
