#pragma once

#include "net/Question.h"
#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct season_state;
}  // namespace golf

class SeasonManager;

/// The season on the wire. What it hears goes to the season manager.
class OnSeason final : public BaseCallbackHandler {
public:
    OnSeason();
    /// The manager hears the answer, whatever it is.
    static Question RequestSeasonStatus(SeasonManager& manager, bool userHasChanged);

private:
    void Updated(const golf::season_state& state);
};
