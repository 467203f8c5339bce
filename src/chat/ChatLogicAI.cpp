#include "chat/ChatLogicAI.h"

#include "config/GeneralValues.h"
#include "engine/math/Random.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"

namespace {

constexpr int lastWinner = 3;  // places that count as won

ChatIDs Pick(const UIRewardData::Lines& lines) {
    return lines.empty() ? ChatIDs::invalid : lines[static_cast<size_t>(Random::Shared().Whole(0, static_cast<int>(lines.size())))];
}

bool Happens(float percent) {
    return Random::Shared().Fraction(0, 100) <= percent;
}

}  // namespace

ChatLogicAI::ChatLogicAI(ChatBotData& data, UIRewardData& lines, GolfPlayer& player)
    : data(&data),
      lines(&lines),
      player(&player),
      userId(player.LongUserId),
      lastMoment(Random::Shared().Fraction(data.minDurationForReplyTime, data.maxDurationForReplyTime)) {}

bool ChatLogicAI::HasFinished() const {
    if (!player || Match::Instance()->IsPlayerInShootoutInProgressState(*player)) return false;
    // The last hole of some matches is a playoff: whoever isn't in it never comes there.
    const StageManager* stage = StageManager::Instance();
    const bool isDecided = GameStatus::Instance()->CurrentGameState() == GameStateTypes::Reward;
    return player->HasCompletedAllHoles() || (isDecided && stage && stage->IsInLastHoleBeforeShootout(player->HoleCounter - 1));
}

std::optional<ChatIDs> ChatLogicAI::Speak(double now) {
    if (!HasFinished()) return std::nullopt;
    if (finishedAt < 0) {
        finishedAt = now;
        const float delay = Random::Shared().Fraction(data->minFirstChatTime, data->maxFirstChatTime);
        if (Happens(data->chatChance) && delay < lastMoment) speaksAt = now + delay;
    }
    for (double* moment : {&speaksAt, &answersAt}) {
        if (*moment < 0 || now < *moment) continue;
        *moment = -1;
        sent++;
        return ChooseLine();
    }
    return std::nullopt;
}

bool ChatLogicAI::Hear(double now) {
    const bool isStillHere = finishedAt >= 0 && now < finishedAt + data->maxStayInRewardTime && HasFinished();
    if (!isStillHere || speaksAt >= 0 || hasAnswered || sent >= GeneralValues::GetMaxChatMessages() || !Happens(data->replyChance))
        return false;
    hasAnswered = true;
    answersAt = now + Random::Shared().Fraction(data->minReplyChatTime, data->maxReplyChatTime);
    return true;
}

ChatIDs ChatLogicAI::ChooseLine() const {
    const bool hasWon = player->GetCurrentRank() >= 1 && player->GetCurrentRank() <= lastWinner;
    if (Random::Shared().Chance(0.5f)) return Pick(hasWon ? lines->emoticonsWon : lines->emoticonsLost);
    if (GameStatus::Instance()->SelectedGameplayType == GameplayTypes::rush) return Pick(hasWon ? lines->chatWonRush : lines->chatLostRush);
    return Pick(hasWon ? lines->chatWonClassic : lines->chatLostClassic);
}
