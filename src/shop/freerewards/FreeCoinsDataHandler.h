#pragma once

#include <functional>
#include <vector>

#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "menu/doors/FreeCoins.h"
#include "net/Question.h"
#include "rewards/RoomsAbove.h"

namespace golf {
struct req;
struct free_bonus;
}  // namespace golf

/// The coins and the box that come for nothing, every few hours. Neither is ready while the link is down.
class FreeCoinsDataHandler final : public Manager<FreeCoinsDataHandler>, public IFreeCoins, public IFreeChest {
public:
    Event<int> CoinsCollected;  // the server has given them

    void UpdateData(const std::vector<golf::free_bonus>& bonuses);

    bool IsFreeCoinsBonusReady() const override;
    bool IsFreeChestBonusReady() const override;
    /// Seconds; -1 when it isn't known, or ready.
    float TimeToNextFreeCoinsBonus() const override { return FreeCoinsBonusData.SecondsLeft(); }
    float TimeToNextFreeChestBonus() const { return FreeChestBonusData.SecondsLeft(); }
    int FreeCoinsBonusAmount() const;
    bool IsFreeChestActive() const;

    /// `collected` gets the coins once the server has given them: whoever shows them credits them.
    void CollectCoins(std::function<void(Prizes& coins)> collected);
    /// The same, with a popup.
    void CollectCoinsInPopup(std::function<void()> closed = {});
    /// Some players get them only when they are signed in with the social network. Those are asked to do so first, and get them afterwards;
    /// true then.
    bool AsksToSignInFirst();
    /// Of the free box, for the page that opens it.
    void RequestContents() override;

    void OnWake() override;
    void OnFrame() override;

private:
    struct Bonus {
        double readyAt = -1;  // on the clock that also runs while the phone sleeps; -1 when nothing is known
        int amount = 0;
        Question collecting;

        bool IsReady() const;
        float SecondsLeft() const;
        void Take(const golf::free_bonus& state);
    };
    void Collect(Bonus& bonus, bool isChest, std::function<void(const golf::req& answer)> collected);

    void OnSignInPrizeCollected();
    Routine CollectWhenBoxIsOpen();

    Bonus FreeCoinsBonusData, FreeChestBonusData;
    bool wantsCoinsAfterSignIn = false;
    bool freeCoinsBonusReady = false, freeChestBonusReady = false;
};
