#pragma once

#include "customization/equipment/CustomizationDataHolder.h"

/// Ball and club of a lucky shot, and what the player wore before.
class LentEquipment {
public:
    /// What the player wears now is put on again afterwards.
    void Remember();
    void PutOn(bool isFreeShot) const;
    void TakeOff() const;
    void Forget() { own.clear(); }

private:
    EquippedIds own;
};
