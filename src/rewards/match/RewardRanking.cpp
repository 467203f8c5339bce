#include "rewards/match/RewardRanking.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/player/UserAvatar.h"
#include "engine/device/Input.h"
#include "gameplay/match/Match.h"
#include "rewards/SecondsOrTap.h"
#include "ui/GameSounds.h"

REGISTER(RewardRanking) {
    FIELDS(OthersRanks);
}

static MatchResultsData& Results() {
    return *Match::Instance()->LastMatchResults;
}

void RewardRanking::Begin() {
    isUp = isChanged = false;
    choices.Clear();
    for (const Ref<UIRewardInfo>& row : OthersRanks) {
        row->SetVisible(false);
        row->chat->ClearChat();
        row->OnStopWatchClick.Once(this, &RewardRanking::OnRankStopwatchClicked);
    }
    Match::Instance()->ResultsChanged.WhileActive(this, &RewardRanking::OnResultsChanged);
    if (ChatManager* chat = ChatManager::Instance()) chat->OnGameChatMessageReceived.WhileActive(this, &RewardRanking::OnChatMessageReceived);
}

Routine RewardRanking::Appear() {
    constexpr float between = 0.15f;  // seconds
    bool isHurried = false;
    FillRows();
    for (size_t i = 0; i < RowsToShow(); i++) {
        OthersRanks[i]->SetVisible(true);
        OthersRanks[i]->PlayAnim();
        if (isHurried) continue;
        GameSounds::Play("menu_rew_players");
        co_await SecondsOrTap(between, 0);
        isHurried = Input::PointerWentDown();
    }
    isUp = true;
    if (isChanged) OnResultsChanged();
    if (ChatManager* chat = ChatManager::Instance())
        for (const ChatManager::ChatMessageInfo& message : chat->TakeHeardInMatch()) OnChatMessageReceived(message);
}

// The rows

size_t RewardRanking::RowsToShow() const {
    return std::min(Results().Ranks.size() + Match::Instance()->PlayerThatHaveLeft.size(), OthersRanks.size());
}

void RewardRanking::FillRows() {
    Match& match = *Match::Instance();
    MatchResultsData& results = Results();
    const bool isRush = results.GamePlayType == GameplayTypes::rush, withShootout = match.IsInMatchWithShootout();
    static const ShootoutInfo nobody;
    const ShootoutInfo* shootout = withShootout ? (match.ShootoutData ? &*match.ShootoutData : &nobody) : nullptr;
    const std::vector<RankRow> rows = MakeRankRows(results.Ranks, match.PlayerThatHaveLeft, OthersRanks.size(), shootout);
    for (size_t i = 0; i < rows.size(); i++) {
        const bool isPlayer = match.ThePlayer && rows[i].playerId == match.ThePlayer->ID();
        RankRow row = rows[i];
        if (isPlayer) row.name = PlayerData::Instance()->CoreDetails->DisplayName;
        OthersRanks[i]->Setup(row, isPlayer, isRush, withShootout);
        ShowAvatar(*OthersRanks[i]);
    }
    choices.ShowAgain(OthersRanks);
}

void RewardRanking::ShowAvatar(UIRewardInfo& row) {
    const std::string id = row.UserId();
    const auto received = [target = Ref<UIRewardInfo>(&row), id](Sprite* sprite, const std::string&) {
        if (target && target->UserId() == id) target->UpdateSprite(sprite);
    };
    Sprite* picture = UserAvatar::GetOrRequestUserAvatar(id, received, {}, UserAvatar::SizeTier::Small).sprite;
    row.UpdateSprite(picture ? picture : UserAvatar::DefaultSprite());
}

void RewardRanking::OnResultsChanged() {
    isChanged = !isUp;
    if (isChanged) return;
    FillRows();
    for (size_t i = 0; i < RowsToShow(); i++) OthersRanks[i]->SetVisible(true);
}

void RewardRanking::OnRankStopwatchClicked(int score) {
    choices.Toggle(OthersRanks, score);
}

/// Not of those who have left, or still run: nobody would see where it comes from.
void RewardRanking::OnChatMessageReceived(const ChatManager::ChatMessageInfo& message) {
    const MatchResultsData& results = Results();
    for (size_t i = 0; i < std::min(results.Ranks.size(), OthersRanks.size()); i++) {
        const PlayerInRankData& rank = results.Ranks[i];
        const bool isHere = rank.Player && (results.GamePlayType != GameplayTypes::rush || rank.time > 0);
        if (isHere && static_cast<int>(rank.PlayerID) == message.indexId)
            OthersRanks[i]->chat->ReceivedChatMessage(message.messageId, true);
    }
}
