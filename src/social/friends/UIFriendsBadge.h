#pragma once

#include "chat/ChatManager.h"
#include "engine/canvas/Text.h"
#include "menu/MenuElement.h"

/// The number on the footer's button "Friends": who sits in the player's room, else how many friends are online. Guests see a "1" until
/// they have been invited to sign in, at each start of the game anew.
class UIFriendsBadge final : public Component, public MenuElement {
public:
    Ref<SceneObject> badgeGo;
    Ref<Text> tfBadgeCount;

    /// Guests have been invited now.
    static void StopTeasing();

    void Setup(MenuMoment moment) override;
    void OnWake() override { Tease(); }

private:
    static void Tease();
    static int Count();
    void Show();
    void OnCountChanged(int) { Show(); }
    /// Who is somewhere else hears that the others talk.
    void OnRoomChat(const ChatManager::ChatMessageInfo&);
};
