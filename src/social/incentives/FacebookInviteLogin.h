#pragma once

#include <string>
#include <vector>

#include "core/scene/Manager.h"

/// Invites guests to sign in with the social network after a good match, once at each of the configured levels. Those who
/// have done so are rewarded for friends whom they bring along.
class FacebookInviteLogin final : public Manager<FacebookInviteLogin> {
public:
    /// The player stood on the podium, and has this level now.
    void OnMatchWon(int level);
    bool FacebookInviteLoginAlreadyShown(int level) const;
    void SetFacebookInviteLoginAlreadyShown(int level);

    void OnWake() override;

private:
    void AskForRewards();
    /// The server knows which of them came into the game; what that brings stands in a later session's state.
    void OnRewardFacebookReferrals(const std::vector<std::string>& requestIds);
};
