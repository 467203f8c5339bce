#include "chat/UIRewardData.h"

REGISTER(ChatBotData) {
    FIELDS(botType, chatChance, replyChance, minFirstChatTime, maxFirstChatTime, minReplyChatTime, maxReplyChatTime, maxStayInRewardTime,
           minDurationForReplyTime, maxDurationForReplyTime);
}
REGISTER(UIRewardData) {
    FIELDS(ChatEmoticons, chatBots, chatWonClassic, chatLostClassic, chatWonRush, chatLostRush, emoticonsWon, emoticonsLost);
}
REGISTER(UIRewardDatabase) {
    FIELDS(resources);
}
