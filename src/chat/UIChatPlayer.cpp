#include "chat/UIChatPlayer.h"

#include "chat/UIRewardData.h"
#include "core/scene/DatabaseHandler.h"
#include "core/text/Translation.h"
#include "ui/GameSounds.h"

REGISTER(UIChatPlayer) {
    FIELDS(ChatMessageBaloon, ChatIconBaloon, tfChatMessage, ChatIcon, EmoticonsAnim, ChatsAnim);
}

/// Null for a phrase.
static Sprite* PictureOf(ChatIDs id) {
    const UIRewardData* data = DatabaseHandler::GetDatabaseOfType<UIRewardDatabase>().Get("RewardData");
    const int index = static_cast<int>(id) - static_cast<int>(ChatIDs::emoticon_1);
    const bool isEmoticon = data && index >= 0 && index < static_cast<int>(data->ChatEmoticons.size());
    return isEmoticon ? data->ChatEmoticons[static_cast<size_t>(index)].Get() : nullptr;
}

void UIChatPlayer::ClearChat() {
    ChatMessageBaloon->SetActive(false);
    ChatIconBaloon->SetActive(false);
}

void UIChatPlayer::ReceivedChatMessage(ChatIDs id, bool animate) {
    if (id == ChatIDs::invalid || !Object().IsActive()) return;
    ClearChat();
    Sprite* picture = PictureOf(id);
    if (picture)
        ChatIcon->SetSprite(picture);
    else
        tfChatMessage->SetText(Translation::Text(Name(id)));
    (picture ? ChatIconBaloon : ChatMessageBaloon)->SetActive(true);
    ClipPlayer& bubble = picture ? *EmoticonsAnim : *ChatsAnim;
    if (!animate) return bubble.SampleAtNormalized({}, 1);
    GameSounds::Play("chat_message");
    bubble.Restart();
}
