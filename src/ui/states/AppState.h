#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Enumeration.h"

namespace StateManager {

/// Which page or mode the player is in.
enum class State {
    Undefined,
    Application_Loading,
    MainPage,
    Shop,
    Customize_Clubs,
    Customize_Balls,
    Leaderboard_Country,
    Leaderboard_World,
    Leaderboard_League,
    Leaderboard_Friends,
    Social_Challenge,
    Social_Gifts,
    Social_Inbox,
    User_Profile,
    Tutorial,
    Reward_Page,
    Matchmaking_Page,
    Tier_Page,
    Connecting_To_Server,
    Login_Page,
    In_Game,
    Lucky_Shot,
    In_Game_Shootout
};
VALUE_NAMES(State, Undefined, Application_Loading, MainPage, Shop, Customize_Clubs, Customize_Balls, Leaderboard_Country, Leaderboard_World,
            Leaderboard_League, Leaderboard_Friends, Social_Challenge, Social_Gifts, Social_Inbox, User_Profile, Tutorial, Reward_Page,
            Matchmaking_Page, Tier_Page, Connecting_To_Server, Login_Page, In_Game, Lucky_Shot, In_Game_Shootout)

enum class ExtraState { None };
VALUE_NAMES(ExtraState, None)

/// A popup or a phase of play inside a major state; nothing for the state itself.
using Step = std::optional<std::string>;

struct StepDescription {
    State major = State::Undefined;
    Step minor;

    bool operator==(const StepDescription&) const = default;
    /// "Shop" or "Shop|ChatPanel"
    std::string ToString() const;
};

/// A major state with every step that was taken in it.
class AppState {
public:
    static constexpr char STR_SEPARATOR = '|';

    explicit AppState(State majorState, Step minorState = {}) : majorState(majorState), minorStates{std::move(minorState)} {}
    /// Reads "Shop" or "Shop|ChatPanel"; anything else is an error.
    explicit AppState(std::string_view stringState);

    State MajorState() const { return majorState; }
    const Step& MinorState() const { return minorStates.back(); }
    StepDescription Description() const { return {majorState, MinorState()}; }
    /// False, and no change, when this is the current step already.
    bool SetMinorState(const Step& minorState);

    bool HasPreviousStep() const { return minorStates.size() > 1; }
    Step GetPreviousStep() const { return GetPreviousStep(1); }
    /// So many steps back; the sign doesn't count. Nothing beyond the oldest one.
    Step GetPreviousStep(int step) const;
    Step GetStepFromBeginning(int step) const;
    int GetStepsCount() const { return static_cast<int>(minorStates.size()); }

    /// Only the current steps are compared.
    bool operator==(const AppState& other) const { return Description() == other.Description(); }
    std::string ToString() const { return Description().ToString(); }
    /// "Shop: * > ChatPanel": all steps, the oldest first.
    std::string StringDump() const;

private:
    State majorState;
    std::vector<Step> minorStates;  // the oldest first, never empty
};

}  // namespace StateManager
