#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/player/BoxItem.h"
#include "config/player/CostData.h"
#include "core/scene/Manager.h"
#include "net/Question.h"
#include "rewards/RoomsAbove.h"

namespace golf {
struct req;
struct piggy;
struct piggy_points;
}  // namespace golf

namespace PiggyBank {

struct PiggyBankReward {
    int productID = 0, quantity = 0;
};

/// The bank that the player has now.
struct PiggyBankStatus {
    std::string id;  // players read it as its level
    int current_progression = 0, max_progression = 0;
    std::string productId;  // that opens it
    CostData cost;          // unless it is paid with real money
    std::vector<PiggyBankReward> rewards;

    explicit PiggyBankStatus(const golf::piggy& told);
    bool IsCompleted() const { return current_progression >= max_progression; }
};

/// What a kind of box puts into it.
struct PiggyBankPointsConfigData {
    int boxId = 0, points = 0;
};

}  // namespace PiggyBank

/// The piggy bank: boxes that the player opens fill it, and a full one can be bought. Then UIOpenPiggyBankPage shows what was in it, and
/// the next one begins. While a full one isn't bought, a popup reminds of it, ever more rarely.
class GolfPiggyBankManager final : public Manager<GolfPiggyBankManager>, public IPiggyBank {
public:
    Event<> OnPiggyBankStatusChangedAction;          // another bank, or none
    Event<int, int> OnPiggyBankStatusUpdatedAction;  // points before and now
    // For reports, with the bank's id
    Event<const std::string&> PopupAppeared, Filled, Opened;

    void OnSessionStateReceived(const std::vector<golf::piggy_points>& points);
    void ReceivePiggyBankProgressionUpdateResponse(int points);
    void ReceiveClaimPiggyBankResponse(const golf::req& message);

    /// Null while the player has none.
    const PiggyBank::PiggyBankStatus* GetStatus() const { return status ? &*status : nullptr; }
    static bool IsFeatureUnlocked();
    bool IsPiggyBankVisible() const { return status && IsFeatureUnlocked(); }
    bool IsPiggyBankCompleted() const { return status && status->IsCompleted(); }
    bool IsJustCompleted() const override { return isJustCompleted; }
    /// Bought already: it only has to be opened.
    bool IsPiggyBankOwned() const;
    bool IsPiggyBankInAppPurchase() const;
    /// Ascending.
    const std::vector<PiggyBank::PiggyBankPointsConfigData>& GetPiggyBankBagIdsListContainedOrderedByPoints() const { return points; }

    /// Buys and opens the full bank, or leads to where the player gets what it costs.
    void TryBuyPiggyBankRequest();

    void SetPiggyBankEarnedPopupShown() { canShowEarnedPopup = false; }
    bool CanPiggyBankPopupBeShown() const;
    void SetPiggyBankPopupShown();

    void OnWake() override;

private:
    void OnLevelChanged(int level);
    void SendPiggyBankStatusRequest();
    void OnPiggyBankStatusReceived(const golf::piggy* told);
    void CheckIfPlayerPrefAreWellSet();

    void TryBuyPiggyBank();
    void Claim();
    /// The player waits for what is in the bank, but not for ever.
    Routine WaitForPrizes();
    void ShowError();
    Routine OpenNow();
    void ShowOpened();

    std::optional<PiggyBank::PiggyBankStatus> status;
    std::vector<PiggyBank::PiggyBankPointsConfigData> points;
    Question asking;
    Prizes unseen;  // what was in the last one, until its page shows it
    RoutineHandle opening;
    bool isBuying = false, isJustCompleted = false, canShowEarnedPopup = false;
};
