#pragma once

#include <string>

#include "chat/UIChatPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "menu/UserPicture.h"
#include "rewards/match/UIRewardInfo.h"

/// A seat of the room: free, kept for somebody who was invited, taken, or with what its player did in the last match.
class UIPlayerInfoItem final : public Component {
public:
    /// In the order of the rows.
    enum class Status { Reward, Default, Invited, Empty };
    struct Data {
        std::string UserId, UserName;  // nobody's on a free seat
        Status State = Status::Empty;
        bool IsHost = false, IsThePlayer = false;
        RankRow Result;  // with Reward

        static bool CompareDataSorting(const Data& a, const Data& b);
    };

    Ref<SceneObject> seat, emptyRoot, waiting, hostMark, matchInProgress, own, tfChallenge;
    Ref<Text> tfOrderNumber, tfUserName, tfState;  // the host, or somebody who hasn't answered
    Ref<Button> inviteUserButton;
    Ref<UIRewardInfo> result;
    Ref<UIChatPlayer> chatRoot;
    Ref<CanvasGroup> canvasRoot;

    void Setup(int idx, const Data& data, bool mayInvite);
    const Data& UserData() const { return playerData; }
    void ToggleMatchInProgress(bool on);
    void ToggleVisibility(bool on) { canvasRoot->SetAlpha(on ? 1 : 0); }
    void PlayRewardAnim();

private:
    Data playerData;
};
