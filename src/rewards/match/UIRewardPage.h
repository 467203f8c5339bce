#pragma once

#include <vector>

#include "chat/ChatManager.h"
#include "chat/UIChatMenu.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/match/RankChoices.h"
#include "rewards/match/UILevelUpPopup.h"
#include "ui/screens/UIObject.h"

/// What a match brought: the ranking, coins, experience, new levels, a box. Then home, or the same again.
/// Coins and awards are the player's, however early the page is left.
class UIRewardPage final : public UIPage, public IChatPage {
public:
    /// The player was one of the first three, and has this level from now on.
    static inline Event<int> PodiumReached;

    std::vector<Ref<UIRewardInfo>> OthersRanks;  // from the winner down
    Ref<Text> WinText, GamePlayModeText, BtPlayAgainText, XpText, GoldText, BoxText, FreeTicketCountText;
    Ref<ImageView> TierLogo, BoxIcon;
    Ref<SceneObject> YouWin, Paper, TierLogoObj, TierModeObj, RushModeIcon, StandardModeIcon;
    Ref<SceneObject> XpReward, BoxReward, BoxFull, GoldReward, freeTicketBadge, eligibleForLeaderboardBadge;
    Ref<SceneObject> seasonPointsFeedbackPosition;
    Ref<SceneObject> BtBack, BtPlayAgain;
    Ref<ClipPlayer> BoxAnim;
    Ref<SceneObject> PromoDisplayGo;
    Ref<UIChatMenu> ChatButton;
    Ref<UIChatPanel> chatPanel;

    void Signal_OnBtExitRelease();
    void Signal_OnBtPlayAgainClick();
    void OnNotEligibleForLeaderboardsWinningsClicked();

    void OnChatPanelClosed() override { ChatButton->OnChatHideClick(); }
    void SendChat(ChatIDs id, ChatCategories category) override;
    ChatCategories GetDefaultChatCategory() const override;

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;

private:
    void SetupTexts();
    void SetTierLogo();
    void SetupBox();
    void UpdateRankItems();
    void ShowAvatar(UIRewardInfo& row);
    void OnRankStopwatchClicked(int score);
    void UpdateRank();
    Routine UpdateRankAnimation(float delay);
    int RowsToShow() const;

    void OnChatMessageReceived(const ChatManager::ChatMessageInfo& message);

    Routine RewardAnimation();
    Routine ShowLevels();
    Routine ShowBox();
    Routine Present(Ref<SceneObject> reward, float seconds);

    bool CanAffordNextMatchInSameTier() const;

    RoutineHandle RewardAnimationRef;
    bool exitFromBackButton = false;
    RankChoices rankItemsShowingPoints;
};
