#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "chat/UIRewardData.h"
#include "gameplay/ball/GolfPlayer.h"

/// What one of this device's bots says when its match is over: a line of its own perhaps, and perhaps an answer. Times are those of the
/// game.
class ChatLogicAI {
public:
    ChatLogicAI(ChatBotData& data, UIRewardData& lines, GolfPlayer& player);

    GolfPlayer* Player() const { return player.Get(); }
    const std::string& UserId() const { return userId; }

    /// Something to say at this moment.
    std::optional<ChatIDs> Speak(double now);
    /// Somebody has spoken. True when the bot is going to answer; at most once.
    bool Hear(double now);

private:
    bool HasFinished() const;
    ChatIDs ChooseLine() const;

    Ref<ChatBotData> data;
    Ref<UIRewardData> lines;
    Ref<GolfPlayer> player;
    std::string userId;

    double finishedAt = -1, lastMoment;  // when it was first seen to have finished; how long after that it may begin
    double speaksAt = -1, answersAt = -1;
    int sent = 0;
    bool hasAnswered = false;
};
