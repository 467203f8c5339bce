#include "matchview/page/UIIngameRank.h"

#include <algorithm>
#include <cmath>

#include "core/text/Translation.h"
#include "engine/objects/Layout.h"
#include "engine/time/Clocks.h"
#include "gameplay/match/Match.h"
#include "matchview/page/UIIngame.h"
#include "menu/Menu.h"

REGISTER(UIIngameRankItem) {
    FIELDS(TfName, TfScore, TfPosition, TfShootoutDistance, FlagGo, positionGO, scoreGo, shootoutGo, MainBg, PositionBg, PositionBgAngle,
           currentUserColor, currentUserPointsColor, currentUserPositionColor, currentUserPositionBgColor, otherUserColor,
           otherUserPointsColor, otherUserPositionColor, otherUserPositionBgColor);
    METHODS(Signal_OnProfileRelease);
}

REGISTER(UIIngameRank) {
    FIELDS(LeaderboardButton, LeaderboardContainer, LeaderboardContainers, arrowImage, rowTemplate);
    METHODS(Signal_OnLeaderBoardButtonClick);
}

// One row

void UIIngameRankItem::Setup(const std::string& playerName, bool itsme) {
    UpdateName(playerName, itsme);
    TfScore->SetText("0");
    TfPosition->SetText("6");
}

void UIIngameRankItem::UpdateName(const std::string& playerName, bool itsme) {
    const bool isMarked = itsme && !Menu::IsSignedInWithFacebook();
    const std::string you = isMarked ? Translation::Text("gameplay_you") : "";
    TfName->SetText(you.empty() ? playerName : playerName.empty() ? you : playerName + " (" + you + ")");
    MainBg->SetColor(itsme ? currentUserColor : otherUserColor);
    TfScore->SetColor(itsme ? currentUserPointsColor : otherUserPointsColor);
    TfPosition->SetColor(itsme ? currentUserPositionColor : otherUserPositionColor);
    for (const Ref<ImageView>& part : {PositionBg, PositionBgAngle})
        if (part) part->SetColor(itsme ? currentUserPositionBgColor : otherUserPositionBgColor);
}

void UIIngameRankItem::UpdatePosition(int score, int position, bool flagActive) {
    if (hasLeft) return;
    TfScore->SetText(score == 0 ? "-" : std::to_string(score));
    TfPosition->SetText(std::to_string(position));
    SetFlagActive(flagActive);
}

void UIIngameRankItem::UpdateShootoutFlagDistance(double flagDistance, int position) {
    if (hasLeft) return;
    constexpr double unknown = 1000;
    shootoutGo->SetActive(true);
    TfShootoutDistance->SetText(flagDistance >= unknown ? "-"
                                                        : GolfPlayer::GetFlagDistanceYardStr(flagDistance) + " " +
                                                              Translation::Text("shootout_distance_yards_short"));
    TfPosition->SetText(std::to_string(position));
    SetFlagActive(false);
    scoreGo->SetActive(false);
}

void UIIngameRankItem::SetFlagActive(bool active) {
    if (FlagGo && FlagGo->IsActiveSelf() != active) FlagGo->SetActive(active);
}

void UIIngameRankItem::SetAsQuitted() {
    hasLeft = true;
    SetFlagActive(false);
    TfPosition->SetText("-");  // somebody else has the place now
    TfName->SetColor({1, 1, 1, 0.6f});
}

void UIIngameRankItem::MoveTo(SceneObject& slot) {
    if (Object().Parent() == &slot) return;
    const bool isSeen = Object().IsActive();
    Object().SetParent(&slot, isSeen ? Keep::World : Keep::Local);
    if (!isSeen) RectPlace::Of(Object()).SetAnchoredPosition({});
    isGliding = isSeen;
}

void UIIngameRankItem::Signal_OnProfileRelease() {
    Menu::OpenProfile(userId);
}

void UIIngameRankItem::OnFrame() {
    if (!isGliding) return;
    constexpr float rate = 9, near = 0.5f;  // a part of the way in each second; units
    RectPlace& place = RectPlace::Of(Object());
    Vector2 left = place.AnchoredPosition() * std::exp(-rate * FrameTime::Delta());
    if (left.Length() < near) {
        left = {};
        isGliding = false;
    }
    place.SetAnchoredPosition(left);
}

// The panel

void UIIngameRank::Open(bool open) {
    ToggleLeaderboard = open;
    LeaderboardContainer->SetActive(open);
    if (arrowImage) arrowImage->Object().SetLocalScale({open ? 1.0f : -1.0f, -1, 1});
}

void UIIngameRank::Signal_OnLeaderBoardButtonClick() {
    Open(!ToggleLeaderboard);
    if (UIIngame* page = Object().GetInParents<UIIngame>()) page->DisableTapPrompt();
}

void UIIngameRank::Clear() {
    Open(false);
    for (const Ref<SceneObject>& slot : LeaderboardContainers) slot->SetActive(false);
    for (const auto& [id, row] : RankItems)
        if (row) row->Object().DestroyNow();
    RankItems.clear();
    players.clear();
}

void UIIngameRank::NameRow(UIIngameRankItem& row, const GolfPlayer& player) {
    const bool itsme = &player == Match::Instance()->ThePlayer.Get();
    row.Setup(itsme ? player.PlayerDisplayName() : player.Nickname, itsme);
    row.userId = player.LongUserId;
}

UIIngameRankItem& UIIngameRank::AddRow(GolfPlayer& player, size_t slot) {
    LeaderboardContainers[slot]->SetActive(true);
    SceneObject* object = Layout::Create(rowTemplate, LeaderboardContainers[slot].Get());
    Expect(object != nullptr, "the ranking's row has no layout");
    UIIngameRankItem& row = *object->Get<UIIngameRankItem>();
    NameRow(row, player);
    RankItems[player.ID()] = &row;
    players.push_back(&player);
    return row;
}

UIIngameRankItem* UIIngameRank::RowOf(std::uint32_t playerId) const {
    const auto row = RankItems.find(playerId);
    return row == RankItems.end() ? nullptr : row->second.Get();
}

void UIIngameRank::InitializeLeaderboard() {
    Clear();
    Match& match = *Match::Instance();
    std::vector<Ref<GolfPlayer>> all = match.GetPlayers();
    all.push_back(match.ThePlayer);
    for (const Ref<GolfPlayer>& player : all)
        if (player && players.size() < LeaderboardContainers.size()) AddRow(*player, players.size());
    UpdateLeaderboard();
}

void UIIngameRank::UpdateLeaderboard() {
    std::erase_if(players, [](const Ref<GolfPlayer>& player) { return !player; });
    IngameRankManager::SortForClassic(players);
    for (size_t i = 0; i < players.size(); i++) {
        UIIngameRankItem* row = RowOf(players[i]->ID());
        if (!row) continue;
        row->UpdatePosition(players[i]->TotalScore, static_cast<int>(i) + 1, players[i]->LastHoleCompleted());
        row->MoveTo(*LeaderboardContainers[i]);
    }
}

void UIIngameRank::OnPlayerQuit(std::uint32_t playerId) {
    UIIngameRankItem* row = RowOf(playerId);
    if (!row) return;
    row->MoveTo(*LeaderboardContainers[std::max<size_t>(players.size(), 1) - 1]);
    row->SetAsQuitted();
    std::erase_if(players, [&](const Ref<GolfPlayer>& player) { return !player || player->ID() == playerId; });
    if (Match::Instance()->IsInShootoutHole())
        UpdateLeaderboardShootout();
    else
        UpdateLeaderboard();
}

// On the shootout hole

void UIIngameRank::InitializeLeaderboardShootout() {
    Clear();
    Match& match = *Match::Instance();
    if (!match.ShootoutData) return;
    for (const ShootoutRankInfo& info : match.ShootoutData->rankInfo) {
        GolfPlayer* player = match.GetPlayerById(info.PlayerId);
        if (player && players.size() < LeaderboardContainers.size())
            AddRow(*player, players.size()).UpdateShootoutFlagDistance(info.flagDistance, static_cast<int>(players.size()));
    }
}

void UIIngameRank::UpdateLeaderboardShootout() {
    Match& match = *Match::Instance();
    if (!match.ShootoutData) return;
    const std::vector<ShootoutRankInfo>& ranking = match.ShootoutData->rankInfo;
    for (size_t i = 0; i < std::min(ranking.size(), LeaderboardContainers.size()); i++) {
        UIIngameRankItem* row = RowOf(ranking[i].PlayerId);
        if (!row) continue;
        row->UpdateShootoutFlagDistance(ranking[i].flagDistance, static_cast<int>(i) + 1);
        row->MoveTo(*LeaderboardContainers[i]);
        if (match.ShootoutData->HasPlayerQuitted(ranking[i].PlayerId)) row->SetAsQuitted();
    }
}
