#pragma once

#include <optional>
#include <vector>

#include "config/player/FriendData.h"
#include "seasons/leaderboards/LeaderboardListAdapter.h"
#include "seasons/leaderboards/LeaderboardsManager.h"
#include "seasons/leaderboards/UIBoardEmblem.h"
#include "ui/screens/UIObject.h"
#include "ui/widgets/LayoutAdapters.h"

/// What the places of one step win.
class UILeaderboardInfoPrize final : public Component {
public:
    Ref<Text> TfAmount, TsPositions;
    Ref<ImageView> icon;

    /// Hidden when there is no such prize.
    void Setup(const Board& board, int step, int league);
    /// Coins, gems, or the box.
    static Sprite* PictureOf(const LeaderboardPrize& prize);
};

/// Who has won most this week: in the player's league, among friends, in the country, in the world. Opens on the board where the player's
/// place is worth most.
class UILeaderboardPage final : public UIPage {
public:
    Ref<Text> TfTitle, TfCompetitionEnd, TfNoResults;
    std::vector<Ref<UITabButtonSelector>> tabs;  // in the order of the categories
    std::vector<Ref<UILeaderboardInfoPrize>> Prizes;
    Ref<LeaderboardListAdapter> newScroller;
    Ref<UIBoardEmblem> emblem;
    Ref<SceneObject> LoadingFillScroller, NoResultsGo, BtInviteFriends, prizesRoot, btLastWeekResults, remainingTimeRoot;

    /// Of the player, or of the board that shows.
    static inline int UserLeagueIdx = 0;
    LeaderboardCategories CurrentLeaderboardCategory() const { return leaderboardCategory; }

    /// 0 League to 3 World
    void Signal_OnTabRelease(int category);
    void Signal_OnInfoRelease();
    void Signal_OnLastWeekResultsRelease();
    void Signal_OnInviteFriendsRelease();
    void Signal_OnBackRelease();

    void PlayShowSound() override {}
    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnBackRelease(); }
    void OnFrame() override;

private:
    void ShowCategory(LeaderboardCategories category);
    void SetupBoard();
    Routine Fill();
    void LeaderboardDataResponse(const golf::leaderboard& standings);
    BoardRow::ScoreType ScoreType() const;
    void ShowStandings();
    void ShowFriends(Board::Entries entries, std::optional<golf::leaderboard_entry> own);
    void ShowNoResults(const std::string& key, bool withInvitation = false);
    LeaderboardCategories BestCategory(const golf::leaderboard& standings) const;
    void OnFriendChanged(const FriendData& someone);

    LeaderboardCategories leaderboardCategory = LeaderboardCategories::NONE;
    bool isChoosingBest = false;  // with the first standings of this run
    std::optional<golf::leaderboard> standings;
    RoutineHandle filling;
    double timeShownAt = -1;  // game time
    double leftAt = 0;        // place of the list when the player left; he finds it there again
};
