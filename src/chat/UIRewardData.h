#pragma once

#include "chat/ChatIDs.h"
#include "core/scene/Database.h"
#include "engine/canvas/Sprite.h"
#include "protocol/Match.h"

/// How talkative the computer opponents of one level are. Times are seconds.
class ChatBotData final : public Asset {
public:
    golf::ownership_info::level_type botType = golf::ownership_info::tutorial;
    float chatChance = 50, replyChance = 50;  // percent
    float minFirstChatTime = 3, maxFirstChatTime = 5;
    float minReplyChatTime = 1, maxReplyChatTime = 3;
    float maxStayInRewardTime = 10;
    float minDurationForReplyTime = 10, maxDurationForReplyTime = 15;
};

/// The chat after a match: its pictures, and what computer opponents say.
class UIRewardData final : public Asset {
public:
    using Lines = std::vector<ChatIDs>;

    std::vector<Ref<Sprite>> ChatEmoticons;  // the first one is emoticon_1
    std::vector<Ref<ChatBotData>> chatBots;

    Lines chatWonClassic{ChatIDs::chat_classic_1, ChatIDs::chat_classic_2, ChatIDs::chat_classic_5, ChatIDs::chat_classic_6};
    Lines chatLostClassic{ChatIDs::chat_classic_1, ChatIDs::chat_classic_3, ChatIDs::chat_classic_4, ChatIDs::chat_classic_6};
    Lines chatWonRush{ChatIDs::chat_rush_1, ChatIDs::chat_rush_2, ChatIDs::chat_rush_5, ChatIDs::chat_rush_6};
    Lines chatLostRush{ChatIDs::chat_rush_1, ChatIDs::chat_rush_3, ChatIDs::chat_rush_4, ChatIDs::chat_rush_6};
    Lines emoticonsWon{ChatIDs::emoticon_1, ChatIDs::emoticon_3, ChatIDs::emoticon_5};
    Lines emoticonsLost{ChatIDs::emoticon_1, ChatIDs::emoticon_2, ChatIDs::emoticon_4};
};

class UIRewardDatabase final : public Database<UIRewardData> {};
