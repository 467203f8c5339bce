#pragma once

#include <optional>

#include "engine/objects/Component.h"
#include "luckyshot/LentEquipment.h"
#include "luckyshot/LuckyShotPrize.h"

class LuckyShotTarget;

/// One ball at a time at a ring target. A game is one routine: the hole comes, and then shots follow one another until the player leaves or
/// the link is lost. A new day brings its own hole, also in the middle of a game. Switched on while one runs.
class LuckyShotGame final : public Component {
public:
    static constexpr int noPrize = -1;

    void Begin();
    void End();
    /// Back to the menus.
    void Quit();
    bool IsRunning() const { return game.IsRunning(); }

    /// The player has asked for a shot and not struck yet.
    bool MayShoot() const { return canShoot; }
    /// The button of the page; false when there is no shot to take.
    bool RestartGoldenShot();
    /// Back to the page, as long as the ball wasn't struck.
    void CancelShot();
    /// The ball has left the course.
    void OnBallLost();
    /// What the last shot came to, when it was the free one and golden ones follow.
    std::optional<int> PlayedFreeShot() const;

    void OnWake() override;
    void OnFrame() override;

private:
    // The day's hole
    Routine Play();
    Routine OpenHole();
    Routine Prepare();
    Routine Download(int land, int hole);
    void OnHoleLoaded();
    void OnAllHolesLoaded(bool success) { isHoleLoaded = success; }
    void OnEnvAndHoleDownloadFailed(const std::string&) { ++failedDownloads; }
    bool IsAnotherDay() const;

    // Shots
    Routine PlayShots();
    Routine AskPlayer();
    Routine TakeShot();
    Routine Settle(int ring);
    Routine Restart();
    void PutOnTee();
    void LetPlayerAim();

    // What a shot comes to
    void OnPlayer_Shot();
    void OnPlayer_Stopped();
    void OnPlayer_InHole();
    /// The first result of a shot counts.
    void Finish(int won);
    void FinishOnGround(int ring);
    int PrizeInCup() const;

    RoutineHandle game;
    int holeId = 0;  // that is being played
    std::optional<bool> isHoleLoaded;
    int failedDownloads = 0;
    bool isShotWanted = false, canShoot = false, isRolling = false, wasFree = false;
    std::optional<int> result;
    Ref<LuckyShotTarget> target;
    LentEquipment lent;
    LuckyShotPrize prize;
};
