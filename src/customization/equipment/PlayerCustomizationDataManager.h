#pragma once

#include <map>

#include "config/RoomsAbove.h"
#include "core/scene/Manager.h"
#include "customization/equipment/CharacterCustomizationHandler.h"
#include "customization/equipment/CustomizationDataHolder.h"

/// Keeps what the player wears by the rules, and writes back into the CustomizationDataHolder what changes. Sends nothing by itself.
class PlayerCustomizationDataManager final : public Manager<PlayerCustomizationDataManager>, public IItemOwner {
public:
    // Set by the scene; there all the time, while the balls that show the ball items come and go.
    Ref<CharacterCustomizationHandler> BallItems, Clubs;

    Event<> OnDataInitialized;  // after everything was put on anew
    Event<> OnBallChanged;      // after that, and after each change

    /// From now on this ball or bag has what the player's own has, whenever it is active.
    void ShowOn(CharacterCustomizationHandler& handler);
    CharacterCustomizationHandler* GetCustomizationHandlerForSlot(CustomizationSlotId slot) const;
    void ApplyData();
    bool Equip(CustomizationSlotId slot, int id);
    bool Unequip(CustomizationSlotId slot, int id);
    bool IsEquipped(CustomizationSlotId slot, int id) const;
    /// One change that is taken back: what the slot shows and keeps is as it was then.
    void SaveTmpState(CustomizationSlotId slot);
    void RestoreSavedTempState(CustomizationSlotId slot);
    void SynchServer() { CustomizationDataHolder::SendPlayerDataToServer(); }

    void UpdateFoundOrderOfItem(int productId, int foundOrder) override;
    void EquipBallItem(int productId) override;

    void OnWake() override;
    void OnStart() override;

private:
    void PutOn(CustomizationSlotId slot);
    bool Changed(CustomizationSlotId slot);
    void ShowWorn();
    void SetBundlePriorities() const;

    std::vector<Ref<CharacterCustomizationHandler>> shownOn;
};

/// Dresses the others of a match.
class GolfOpponentsCustomizationManager final : public Manager<GolfOpponentsCustomizationManager> {
public:
    /// Everybody in the match whose equipment is known.
    void OpponentDataArrived();

private:
    void Dress(std::uint32_t playerId);
};
