#include "chat/ChatManager.h"

#include <algorithm>

#include "config/GeneralValues.h"
#include "config/player/PlayerData.h"
#include "core/scene/DatabaseHandler.h"
#include "core/time/TimeManager.h"
#include "engine/data/Numbers.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Message.h"
#include "protocol/Rooms.h"

REGISTER(ChatManager) {}

namespace {

/// What others say, after matches and in rooms.
class OnChat final : public BaseCallbackHandler {
public:
    OnChat() {
        RegisterEvent<golf::req::chat_message_notification>(&OnChat::Received);
        RegisterEvent<golf::req::room_chat_message>(&OnChat::ReceivedInRoom);
    }

private:
    void Received(const golf::chat_message_notification& said) {
        if (ChatManager* chat = ChatManager::Instance())
            chat->OnChatReceived(said.user_id_from, said.message_type, said.message_category, said.unique_user_id);
    }
    void ReceivedInRoom(const golf::room_chat_message& said) {
        if (ChatManager* chat = ChatManager::Instance()) chat->HearInRoom(said.user_id, said.message_type, said.message_category);
    }
};
CALLBACK_HANDLER(OnChat)

bool IsChatValid(int id, int category) {
    return id >= 0 && EnumerationOf(ChatIDs{}).Has(id) && EnumerationOf(ChatCategories{}).Has(category);
}

void Send(std::uint32_t matchId, ChatIDs id, ChatCategories category, const std::string& userId) {
    GolfNetworkManager::Send(golf::Message<golf::req::chat_message>({.user_id = std::to_string(matchId),
                                                                     .message_type = static_cast<int>(id),
                                                                     .message_category = static_cast<int>(category),
                                                                     .unique_user_id = userId}));
}

ChatCategories CategoryOfMatch() {
    return GameStatus::Instance()->SelectedGameplayType == GameplayTypes::rush ? ChatCategories::chat_rush : ChatCategories::chat_classic;
}

}  // namespace

void ChatManager::OnStart() {
    if (Match* match = Match::Instance()) match->BotTaken.Add(this, &ChatManager::OnBotTaken);
}

std::vector<ChatIDs> ChatManager::GetPhrasesList(ChatCategories category) {
    std::vector<ChatIDs> phrases = AllValues<ChatIDs>();
    std::erase_if(phrases, [&](ChatIDs id) { return Name(id).find(Name(category)) == std::string::npos; });
    return phrases;
}

// What the player says

void ChatManager::SendGameChat(ChatIDs id, ChatCategories category) {
    const Match* match = Match::Instance();
    if (!match || !match->ThePlayer) return;
    const std::uint32_t matchId = match->ThePlayer->ID();
    const std::string& userId = PlayerData::Instance()->Id();
    Send(matchId, id, category, userId);
    OnChatReceived(std::to_string(matchId), static_cast<int>(id), static_cast<int>(category), userId);
}

void ChatManager::SendRoomChat(ChatIDs id, ChatCategories category) {
    const std::string& userId = PlayerData::Instance()->Id();
    GolfNetworkManager::Send(golf::Message<golf::req::room_chat_message>(
        {.user_id = userId, .message_type = static_cast<int>(id), .message_category = static_cast<int>(category)}));
    HearInRoom(userId, static_cast<int>(id), static_cast<int>(category));
}

// What is heard

void ChatManager::OnChatReceived(const std::string& matchId, int messageId, int category, const std::string& userId) {
    if (!IsChatValid(messageId, category)) return;
    const auto kind = static_cast<ChatCategories>(category);
    if (kind != ChatCategories::emoticon && kind != CategoryOfMatch()) return;
    const ChatMessageInfo message{userId, Numbers::ParseInt(matchId).value_or(0), static_cast<ChatIDs>(messageId), kind};
    if (GameStatus::Instance()->IsPlayingMatches()) heardInMatch.push_back(message);
    OnGameChatMessageReceived.Raise(message);
    LetBotsAnswer(message);
}

void ChatManager::HearInRoom(const std::string& userId, int messageId, int category) {
    if (!IsChatValid(messageId, category)) return;
    const auto kind = static_cast<ChatCategories>(category);
    if (kind == ChatCategories::chat_classic || kind == ChatCategories::chat_rush) return;
    OnRoomChatMessageReceived.Raise({userId, 0, static_cast<ChatIDs>(messageId), kind});
}

// What this device's bots say

void ChatManager::OnMatchCreation() {
    bots.clear();
    heardInMatch.clear();
    sentByBots = 0;
}

void ChatManager::OnBotTaken(const golf::ownership_info& taken) {
    UIRewardData* lines = DatabaseHandler::GetDatabaseOfType<UIRewardDatabase>().Get("RewardData");
    GolfPlayer* player = Match::Instance()->GetPlayerById(static_cast<std::uint32_t>(taken.match_id));
    if (!lines || !player || player->HasCompletedAllHoles()) return;
    if (std::ranges::count(bots, player->LongUserId, &ChatLogicAI::UserId) > 0) return;
    const auto data = std::ranges::find(lines->chatBots, taken.level, [](const Ref<ChatBotData>& one) { return one->botType; });
    if (data != lines->chatBots.end()) bots.emplace_back(**data, *lines, *player);
}

void ChatManager::OnFrame() {
    for (ChatLogicAI& bot : bots) {
        if (sentByBots >= GeneralValues::GetMaxChatMessagesOverAll()) return;
        if (const std::optional<ChatIDs> line = bot.Speak(TimeManager::time())) SendGameChatForAI(bot, *line);
    }
}

void ChatManager::SendGameChatForAI(const ChatLogicAI& bot, ChatIDs id) {
    sentByBots++;
    const std::uint32_t matchId = bot.Player()->ID();
    const ChatCategories category = CategoryOfMatch();
    Send(matchId, id, category, bot.UserId());
    const ChatMessageInfo message{bot.UserId(), static_cast<int>(matchId), id, category};
    if (GameStatus::Instance()->IsPlayingMatches()) heardInMatch.push_back(message);
    OnGameChatMessageReceived.Raise(message);
}

/// One of them at most, and never to another bot of this device: they would go on for ever.
void ChatManager::LetBotsAnswer(const ChatMessageInfo& message) {
    if (std::ranges::count(bots, message.userId, &ChatLogicAI::UserId) > 0) return;
    for (ChatLogicAI& bot : bots)
        if (bot.Hear(TimeManager::time())) return;
}
