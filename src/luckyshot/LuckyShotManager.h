#pragma once

#include <optional>
#include <vector>

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "menu/doors/LuckyShot.h"
#include "net/Question.h"
#include "protocol/LuckyShot.h"
#include "ui/RoomsAbove.h"

class GolfPlayer;
class LuckyShotTarget;

/// One ball at a time at a ring target: a free shot a day, and golden ones that the player owns. The server says which hole and prizes it
/// is, and takes each shot once; its status is asked for anew after every shot.
///
/// A game is one routine: the hole comes, and then shots follow one another until the player leaves or the link is lost. A new day brings
/// its own hole, also in the middle of a game. Prizes are numbered from the cup outwards: 0 is the cup.
class LuckyShotManager final : public Manager<LuckyShotManager>, public ILuckyShot, public ILuckyShotButton {
public:
    static constexpr int noPrize = -1;
    static inline bool IsLocked = true;        // until the start is over
    static inline bool UpdateArrived = false;  // a status has come in answer to the last question

    // What may be played
    bool IsFreeShotAvailable() const { return isFreeShotAvailable; }
    /// Seconds; goes on while the game is in the background.
    float TimeToNextFreeShot() const;
    int SessionCounter() const;
    const std::optional<golf::lucky_shot>& Status() const { return status; }
    bool IsWon(int prize) const;
    /// Prizes of the golden series that are left.
    int AvailablePrizes() const;
    /// What the last shot came to, when it was the free one and golden ones follow.
    std::optional<int> PlayedFreeShot() const;

    // From the server
    void OnDataReceived(const golf::lucky_shot& next);
    void OnSessionStateReceived();

    // The game
    void RequestUpdate() override;
    void StartGameLuckyShot() override;
    void EndGameLuckyShot();
    bool IsRunning() const { return game.IsRunning(); }
    /// The player has asked for a shot and not struck yet.
    bool MayShoot() const { return canShoot; }
    /// The button of the page; false when there is no shot to take.
    bool RestartGoldenShot();
    /// Back to the page, as long as the ball wasn't struck.
    void CancelShot();
    void Quit();
    /// The ball has left the course.
    void OnRespawnTriggerDetected();

    bool LuckyShotButtonHasBadge() const override;
    bool LuckyShotIsTriggeredAtStartup() const;

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Routine Play();
    /// The day's hole, from its rings back to the ball.
    Routine OpenHole();
    Routine Prepare();
    Routine Download(int land, int hole);
    void OnHoleLoaded();
    bool IsAnotherDay() const;
    /// One after the other, until the day is over.
    Routine PlayShots();
    Routine AskPlayer();
    Routine TakeShot();
    Routine Settle(int ring);
    void OnReceivePrize(const Question::Answer<golf::req::minigame_response>& answer);
    void ShowBalance(bool on);
    Routine GetPrizeDelayed(int ring);
    Routine OpenBox(bool isGolden);
    /// A prize that nobody shows any more is the player's all the same.
    void CreditPrize();
    Routine Restart();
    void PutOnTee();
    void LetPlayerAim();
    void OnAllHolesLoaded(bool success) { isHoleLoaded = success; }
    void OnEnvAndHoleDownloadFailed(const std::string&) { ++failedDownloads; }
    void OnPlayer_Shot();
    void OnPlayer_Stopped();
    void OnPlayer_InHole();
    void OnConnectionEnded();
    /// The first result of a shot counts.
    void Finish(int prize);
    void FinishOnGround(int ring);
    int PrizeInCup() const;

    void SaveEquipment();
    void EquipItems();
    void UnEquipItems();

    std::optional<golf::lucky_shot> status;
    bool isFreeShotAvailable = false;
    Question update;
    double nextFreeShotAt = 0;  // on the native clock

    RoutineHandle game;
    int holeId = 0;  // that is being played
    std::optional<bool> isHoleLoaded;
    int failedDownloads = 0;
    bool isShotWanted = false, canShoot = false, isRolling = false, wasFree = false;
    std::optional<int> result;
    struct {
        Prizes contents;
        int boxId = 0;  // 0 for coins or gems
        bool isVideoCardAvailable = false;
    } won;  // until it is shown
    Ref<LuckyShotTarget> target;
    EquippedIds previousEquipments;
};
