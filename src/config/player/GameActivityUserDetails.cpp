#include "config/player/GameActivityUserDetails.h"

#include "config/RoomsAbove.h"
#include "protocol/Profile.h"
#include "protocol/Request.h"

GameActivityUserDetails::GameActivityUserDetails(const golf::session_state& data)
    : GamesWon(data.games_won),
      LossStreak(data.loss_streak),
      WinStreak(data.win_streak),
      BestWinStreak(data.best_win_streak),
      Xp(data.user_xp),
      CountryCode(data.country_code),
      League(data.current_league),
      level(data.user_level) {
    RefreshUserBadges();
}

void GameActivityUserDetails::SetLevel(int value) {
    if (level == value) return;
    level = value;
    OnLevelChanged.Raise(value);
}

void GameActivityUserDetails::OnUserInfoResponse(const golf::user_data& data) {
    GamesPlayed = data.games_played;
    GamesWon = data.games_won;
    SetLevel(data.level);
    LossStreak = data.loss_streak;
    TotalWinnings = data.total_winnings;
    WinStreak = data.win_streak;
    BestWinStreak = data.best_win_streak;
    Xp = data.xp;
    HolesInOne = data.holes_in_one;
    BestRankGlobal = data.best_rank_global;
    BestRankCountry = data.best_rank_country;
    CountryCode = data.country_code;
    Badges = data.badges;
}

void GameActivityUserDetails::RefreshUserBadges() {
    if (const IBadgeOwner* badges = RoomAbove<IBadgeOwner>()) Badges = badges->GetUserBadges();
}

UserData::UserData(const golf::user_data& userData)
    : CoreDetails(userData.user_id, userData.display_name, static_cast<float>(userData.collections_multiplier)) {
    ActivityDetails.OnUserInfoResponse(userData);
}
