#pragma once

#include <string>
#include <vector>

#include "chat/ChatIDs.h"
#include "chat/ChatLogicAI.h"
#include "core/scene/Manager.h"

namespace golf {
struct ownership_info;
}

/// What players say to each other around matches and in rooms, and what this device's bots say.
class ChatManager final : public Manager<ChatManager> {
public:
    struct ChatMessageInfo {
        std::string userId;
        int indexId = 0;  // in the match
        ChatIDs messageId = ChatIDs::invalid;
        ChatCategories messageCategory = ChatCategories::chat_classic;
    };

    /// Shown at once, as if somebody else had said it.
    void SendGameChat(ChatIDs id, ChatCategories category);
    void SendRoomChat(ChatIDs id, ChatCategories category);
    static std::vector<ChatIDs> GetPhrasesList(ChatCategories category);

    Event<const ChatMessageInfo&> OnGameChatMessageReceived, OnRoomChatMessageReceived;

    /// What was said while the match was still played. Whoever shows it takes it.
    std::vector<ChatMessageInfo> TakeHeardInMatch() { return std::exchange(heardInMatch, {}); }

    /// A new match is being made: nobody has said anything yet.
    void OnMatchCreation();

    // From the server; messages that mean nothing here are dropped
    void OnChatReceived(const std::string& matchId, int messageId, int category, const std::string& userId);
    void HearInRoom(const std::string& userId, int messageId, int category);

    void OnStart() override;
    void OnFrame() override;

private:
    void OnBotTaken(const golf::ownership_info& bot);
    void SendGameChatForAI(const ChatLogicAI& bot, ChatIDs id);
    void LetBotsAnswer(const ChatMessageInfo& message);

    std::vector<ChatLogicAI> bots;
    int sentByBots = 0;  // in this match
    std::vector<ChatMessageInfo> heardInMatch;
};
