#include "chat/UIRewardData.h"

REGISTER(ChatBotData) {
    Field("botType", &ChatBotData::botType);
    Field("chatChance", &ChatBotData::chatChance);
    Field("replyChance", &ChatBotData::replyChance);
    Field("minFirstChatTime", &ChatBotData::minFirstChatTime);
    Field("maxFirstChatTime", &ChatBotData::maxFirstChatTime);
    Field("minReplyChatTime", &ChatBotData::minReplyChatTime);
    Field("maxReplyChatTime", &ChatBotData::maxReplyChatTime);
    Field("maxStayInRewardTime", &ChatBotData::maxStayInRewardTime);
    Field("minDurationForReplyTime", &ChatBotData::minDurationForReplyTime);
    Field("maxDurationForReplyTime", &ChatBotData::maxDurationForReplyTime);
}
REGISTER(UIRewardData) {
    Field("ChatEmoticons", &UIRewardData::ChatEmoticons);
    Field("chatBots", &UIRewardData::chatBots);
    Field("chatWonClassic", &UIRewardData::chatWonClassic);
    Field("chatLostClassic", &UIRewardData::chatLostClassic);
    Field("chatWonRush", &UIRewardData::chatWonRush);
    Field("chatLostRush", &UIRewardData::chatLostRush);
    Field("emoticonsWon", &UIRewardData::emoticonsWon);
    Field("emoticonsLost", &UIRewardData::emoticonsLost);
}
REGISTER(UIRewardDatabase) {
    Field("resources", &UIRewardDatabase::resources);
}
