#pragma once

#include "engine/objects/Component.h"
#include "protocol/Match.h"

/// Takes the players of a new match from matchmaking to their first hole. On the game manager's object.
class MatchStart final : public Component {
public:
    /// The land and the holes of a match, before they are loaded. Whoever listens may choose others.
    static inline Event<int&, std::vector<int>&> CourseChosen;

    /// All who take part, and the course they play on.
    void TakeIn(const golf::game_starting& starting);
    /// Everybody is ready. Nothing for a match that was left meanwhile.
    void StartGameReceived(const golf::game_started& started);

private:
    void TakePlayer(const golf::golf_player& player);
    void TakeOpponent(golf::golf_player player);
    void LoadCourse(const golf::game_starting& starting);
    void OnAllHolesLoaded(bool success);
    Routine GiveUpLater(int match) const;

    /// Half the difference between the slowest link and this one: all begin at the same moment.
    Routine BeginTogether(golf::game_started started, float syncWait, int match);
    void ChooseClub();
    bool IsStill(int match) const;

    int matchNumber = 0;  // counts what was taken in
    int environment = 0;  // of the last one
    std::vector<int> holes;
    bool isFirstMatch = true;  // of this run
    int lastPlayedTerrainType = -1;
};
