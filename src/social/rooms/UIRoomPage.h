#pragma once

#include <vector>

#include "chat/UIChatMenu.h"
#include "engine/canvas/Toggle.h"
#include "rewards/match/RankChoices.h"
#include "social/rooms/FriendsChallenges.h"
#include "social/rooms/UIPlayerInfoItem.h"
#include "tiers/UITiersScroller.h"
#include "ui/screens/UIObject.h"

/// Friends meet here before a match, and come back to their results. The host chooses the land, says who may come and begins the match.
class UIRoomPage final : public UIPage, public IChatPage {
public:
    std::vector<Ref<UIPlayerInfoItem>> playerInfoItems;
    Ref<UITiersScroller> TiersScroller;
    Ref<SceneObject> BackButton, btPlayNow, matchInProgressGo, waitsForHost, modes, FakeBtClassic, FakeBtRush, roomAccessibilityRoot;
    Ref<Button> BtPlayClassic, BtPlayRush;
    Ref<Toggle> roomAccessibilityToggle;
    Ref<UIChatMenu> chatMenu;
    Ref<UIChatPanel> chatPanel;

    void Signal_OnBtExitRelease();
    void Signal_OnBtPlayClassicRelease() { ChooseMode(GameplayTypes::standard); }
    void Signal_OnBtPlayRushRelease() { ChooseMode(GameplayTypes::rush); }
    void Signal_OnBtPlayRelease();
    void Signal_OnEmptyUserReleased();
    void ToggleRoomAccessibility(bool isPublic);
    /// The carousel has come to rest at another card.
    void SendScrollerIndexChanged(int idx);

    void OnChatPanelClosed() override { chatMenu->OnChatHideClick(); }
    void SendChat(ChatIDs id, ChatCategories category) override;
    ChatCategories GetDefaultChatCategory() const override;

    void InvokeShowStart() override;
    void OnBackButton() override { Signal_OnBtExitRelease(); }

private:
    void Listen();
    void ShowRoom();
    void ShowRows();
    void ShowTier(const ChallengeTierInfo& tier);
    void ShowMode();
    void ShowStatus(FriendsChallenges::MatchStatus status);
    void ShowChat(const ChatManager::ChatMessageInfo& message);
    void OnUserHasJoined(int before, int now);
    void OnRankStopwatchClicked(int score);
    void ChooseMode(GameplayTypes mode);
    void TakeMode(GameplayTypes mode);
    bool CanPlay() const;
    void QuitRoom();
    Routine LeaveSoon();
    Routine PlayResults();
    std::vector<Ref<UIRewardInfo>> ResultRows() const;

    RankChoices choices;
    GameplayTypes mode = GameplayTypes::standard;
    bool isInitializingScroller = false;
};
