#pragma once

#include "chat/UIChatMenu.h"
#include "rewards/match/Rematch.h"
#include "rewards/match/RewardPrizes.h"
#include "rewards/match/RewardRanking.h"
#include "ui/screens/UIObject.h"

/// What a match brought: the ranking, coins, experience, new levels, a box. Then home, or the same again.
/// Coins and awards are the player's, however early the page is left.
class UIRewardPage final : public UIPage, public IChatPage {
public:
    /// The player was one of the first three, and has this level from now on.
    static inline Event<int> PodiumReached;

    Ref<RewardRanking> ranking;
    Ref<RewardPrizes> prizes;
    Ref<Text> GamePlayModeText, BtPlayAgainText, FreeTicketCountText;
    Ref<ImageView> TierLogo;
    Ref<SceneObject> TierLogoObj, TierModeObj, AwayNote, RushModeIcon, StandardModeIcon, freeTicketBadge, eligibleForLeaderboardBadge;
    Ref<SceneObject> BtBack, BtPlayAgain;
    Ref<SceneObject> PromoDisplayGo;
    Ref<UIChatMenu> ChatButton;
    Ref<UIChatPanel> chatPanel;

    void Signal_OnBtExitRelease();
    void Signal_OnBtPlayAgainClick() { rematch.Ask(); }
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
    Routine RewardAnimation();

    RoutineHandle RewardAnimationRef;
    bool exitFromBackButton = false;
    Rematch rematch;
};
