#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "config/BoxCategory.h"
#include "config/RoomsAbove.h"
#include "config/handlers/BoxesConfigurationHandler.h"
#include "config/player/BoxItem.h"
#include "core/scene/Manager.h"
#include "menu/doors/Boxes.h"
#include "net/Question.h"

namespace golf {
struct bag_response;
struct item_won;
struct user_timed_bag;
}  // namespace golf

/// A box in one of the four slots.
struct TimedBox {
    enum TimedBoxState { collected, waiting, ready };

    const TimedBoxConfig* timedBoxConfig = nullptr;  // never null
    TimedBoxState state = collected;
    int slotId = 0;                 // from 0; the server counts from 1
    int remainingTimeReceived = 0;  // seconds, when it began to wait
    double readyAt = 0;             // of a waiting one, on NativeTime

    /// Gems for opening it now.
    int PriceToOpen() const;
};

/// How a box is opened: handed to UIOpenBoxPage, which uses it up.
struct BoxOpening {
    /// Who had its contents ready. NONE asks the server.
    enum FromPrizeSituation { NONE, ProgressiveReward, GoldenShot, Pom, RewardPage, FacebookLoginPrize, Season, Missions, Collections };

    BoxCategory category = BoxCategory::common;
    const TimedBoxConfig* timedBoxConfigRef = nullptr;  // of a timed box
    bool isGoldenChest = false;
    FromPrizeSituation FromPrize = NONE;
    bool fromShop = false;
    bool isContinouosOpen = false;  // all that the player owns, one after the other
    std::string returnTo;           // a screen over the home page; when it's empty, that of whoever gave the prize

    bool IsTimedBox() const { return timedBoxConfigRef != nullptr; }
};

/// The player's boxes: those that open at once, and the four slots of those that take their time. The server owns them all; this mirrors
/// what it told last. Shown through UIOpenBoxPage, which gets the contents when it waits for them. Nobody waiting: they are credited.
class BoxesManager final : public Manager<BoxesManager>, public IBoxOwner, public IBoxes {
public:
    static constexpr int SlotCount = 4;

    static inline bool AreTimedBoxesEnabled = true;
    Event<> PaidToOpen;            // a box that would have taken longer
    int currentSelectedSlot = -1;  // that the player tapped last

    // Opening. Each shows the page.
    void OpenBox(BoxCategory category, BoxOpening::FromPrizeSituation fromPrize, bool isGoldenChest, bool fromShop = false);
    void OpenMultipleBox(bool fromShop);
    /// One that the player has bought on this screen, and comes back to.
    void OpenBoughtBox(int boxId, const std::string& screen);
    /// The one in the selected slot.
    void OpenTimedBox();
    /// A prize whose contents are known already.
    void OpenPrizeBox(int boxId, BoxOpening::FromPrizeSituation fromPrize, Prizes contents, bool isVideoCardAvailable = false);
    void AddBoxBought(std::vector<BoxCategory> categories);
    /// A prize whose contents are known already, after OpenBox.
    void OnProgressiveChestResponse(Prizes contents, bool isVideoCardAvailable);

    // Owned boxes
    int GetBoxAmount(BoxCategory category) const;
    /// Of the kinds that are opened one after the other.
    int GetAllBoxesAmount() const;
    /// The next box to open, those just bought first; nothing when there is none. Takes a bought one off its list.
    std::optional<BoxCategory> GetNextBoxCategory();
    /// The one after it.
    std::optional<BoxCategory> GetNextNextBoxCategory() const;

    // Slots
    void InitTimedBoxes(const std::vector<golf::user_timed_bag>& boxes, int speedUpSeconds);
    /// False for a box that the configuration doesn't know.
    bool AddTimedBoxInSlot(const golf::user_timed_bag& box);
    /// Null for an empty one.
    const TimedBox* InSlot(int slot) const;
    const TimedBox* GetTutorialTimedBox() const;
    int FullSlotsNumber() const;
    const TimedBox* getCurrentOpeningTimedBox() const { return FindBox(TimedBox::waiting); }
    bool IsThereTimedBoxOpening() const { return getCurrentOpeningTimedBox() != nullptr; }
    bool IsThereTimedBoxReady() const { return FindBox(TimedBox::ready) != nullptr; }
    /// Seconds until the unlocking box is ready, as counters show them; -1 without one.
    float CurrentOpeningTimedBoxTimer() const;
    /// Seconds until a reminder is due; -1 for none.
    float TimeToOpeningTimedBox() const;
    float ChestSpeedUpTimer() const;
    static float GetChestSpeedupFactor();

    // Requests of the unlock popup
    void SendStartTimedBoxRequest(int slot);
    void SendOpenWaitingTimedBoxRequest(int slot);
    /// Of the page. It gets what is in the box; once it has gone, the player does.
    void RequestContents(const BoxOpening& opening);
    /// The answer with what is in a plain box, whoever asked for it.
    void OnOpenBoxResponse(const Question::Answer<golf::bag_response>& answer);
    /// Of the free chest, which somebody else has asked for.
    void OnFreeChestResponse(Prizes contents) { TakeContents(std::move(contents)); }
    /// A video has shortened the wait of the selected box; the server's new slots.
    void OnVideoAdsReward(const std::vector<golf::user_timed_bag>& boxes);

    // How boxes are called and look, by product id
    static bool IsBox(int id);
    static BoxCategory GetCategoryFromInt(int boxId);
    static Sprite* GetBoxSpriteFromInt(int boxId, bool isGolden);
    static std::string GetChestStringNameFromInt(int boxId);

    // For rooms below
    void ResetBoxes() override;
    void AddBoxes(int id, int quantity) override;
    bool ChestSpeedUpActive() const override { return speedUpEnds > 0; }
    Prizes ParseItemsWon(const std::vector<golf::item_won>& items) override;
    int GetBoxAmount() const override;
    std::vector<Slot> TimedBoxesSlots() const override;
    Sprite* IconOf(const std::string& kind) const override;

    void OnWake() override;
    void OnFrame() override;

private:
    void TakeConfiguration();
    void ShowPage(BoxOpening opening);
    void RequestTimedContents(int slot);
    void TakeContents(Prizes prizes);
    const TimedBox* FindBox(TimedBox::TimedBoxState state) const;
    void PutIntoSlot(const golf::user_timed_bag& box);
    void RemoveTimedBoxFromSlot(int slot);
    static void Wait(TimedBox& box, int seconds);
    Routine TimedInputBlocking();
    /// By itself, unless the player is busy with something else by now: then it waits for a tap.
    void OpenReadyBox(int slot);

    std::array<std::optional<TimedBox>, SlotCount> slots;
    Question starting;
    double speedUpEnds = 0;                          // on NativeTime; 0 while none runs
    std::map<int, int> boxes;                        // by product
    std::vector<BoxCategory> boxBought, ownedBoxes;  // to open first; all that were there when the last one was chosen
};
