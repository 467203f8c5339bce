#pragma once

#include "config/player/BoxItem.h"
#include "engine/objects/Routine.h"
#include "net/Question.h"
#include "protocol/LuckyShot.h"

class LentEquipment;

/// What a shot has won, until the player has seen it.
class LuckyShotPrize {
public:
    void Take(const Question::Answer<golf::minigame_response>& answer);
    bool IsEmpty() const { return contents.empty(); }
    /// Ends when the player has closed what shows it. Cards of a box are put on for good, instead of what was lent.
    Routine Show(bool isGolden, const LentEquipment* lent);
    /// One that nobody shows any more is the player's all the same.
    void Credit();
    /// The game is left, perhaps while it is shown.
    void Abandon();

private:
    Routine OpenBox(bool isGolden, const LentEquipment* lent);

    Prizes contents;
    int boxId = 0;  // 0 for coins or gems
    bool isVideoCardAvailable = false;
};
