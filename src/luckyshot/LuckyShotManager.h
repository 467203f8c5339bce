#pragma once

#include <optional>

#include "core/scene/Manager.h"
#include "luckyshot/LuckyShotGame.h"
#include "menu/doors/LuckyShot.h"
#include "net/Question.h"
#include "protocol/LuckyShot.h"
#include "ui/RoomsAbove.h"

/// What lucky shots there are: a free one a day, and golden ones that the player owns. The server says which hole and prizes it is, and is
/// asked anew after every shot. Prizes are numbered from the cup outwards: 0 is the cup.
class LuckyShotManager final : public Manager<LuckyShotManager>, public ILuckyShot, public ILuckyShotButton {
public:
    static inline bool IsLocked = true;        // until the start is over
    static inline bool UpdateArrived = false;  // a status has come in answer to the last question

    bool IsFreeShotAvailable() const { return isFreeShotAvailable; }
    /// Seconds; goes on while the game is in the background.
    float TimeToNextFreeShot() const;
    int SessionCounter() const;
    const std::optional<golf::lucky_shot>& Status() const { return status; }
    bool IsWon(int prize) const;
    /// Prizes of the golden series that are left.
    int AvailablePrizes() const;

    // From the server
    void OnDataReceived(const golf::lucky_shot& next);
    void OnSessionStateReceived();
    void RequestUpdate() override;
    bool IsAsking() const { return update.IsAwaited(); }

    void StartGameLuckyShot() override;
    LuckyShotGame& Game() const { return *game; }

    bool LuckyShotButtonHasBadge() const override;
    bool LuckyShotIsTriggeredAtStartup() const;

    void OnWake() override;
    void OnStart() override;

private:
    void OnConnectionEnded();

    std::optional<golf::lucky_shot> status;
    bool isFreeShotAvailable = false;
    Question update;
    double nextFreeShotAt = 0;  // on the native clock
    Ref<LuckyShotGame> game;
};
