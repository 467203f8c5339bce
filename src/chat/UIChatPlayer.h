#pragma once

#include "chat/ChatIDs.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// The bubble beside a player, with what he said last.
class UIChatPlayer final : public Component {
public:
    Ref<SceneObject> ChatMessageBaloon, ChatIconBaloon;
    Ref<Text> tfChatMessage;
    Ref<ImageView> ChatIcon;
    Ref<ClipPlayer> EmoticonsAnim, ChatsAnim;

    void ClearChat();
    /// Without animation it is there as if it had been for a while.
    void ReceivedChatMessage(ChatIDs id, bool animate);
};
