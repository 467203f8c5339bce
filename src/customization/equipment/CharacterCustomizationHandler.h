#pragma once

#include <map>
#include <optional>
#include <vector>

#include "customization/CharacterCustomizationManager.h"
#include "customization/looks/ModelAssembly.h"
#include "gameplay/state/RoomsAbove.h"

using TypeFallbacks = std::map<int, int>;  // item by type

VALUE_NAMES(CharacterFilterFlag, FilterNone, FilterBall, FilterClub, FilterAll)

/// Dresses one ball or club: keeps what is equipped by the catalogue's rules and shows it. On a participant, and in the menus' scene.
/// Each rebuild of the catalogue leaves it empty until OnInitializationFinished, when whoever knows what it wears says so again.
class CharacterCustomizationHandler final : public Component, public IOutfit {
public:
    CharacterFilterFlag ThisCharacter = FilterBall;
    bool AllowDelayedBlitting = true;                                     // whole outfits are painted over several frames
    std::vector<std::string> RenderTextureGeneratorGroups = {"Default"};  // by the numbers in the looks
    bool RandomEquipAtStart = false;                                      // for developers
    bool EnableTempFallbacks = true;

    Event<int> OnItemEquipped;  // its id, when it was equipped by itself
    Event<> OnInitializationFinished;

    bool IsInitialized() const { return initialized; }
    /// False when the rules forbid it. What can't be worn here is replaced by its default.
    bool Equip(int itemId);
    bool Unequip(int itemId);
    void UnequipAll();
    /// One after the other; gives how many it put on.
    int EquipList(const std::vector<int>& ids);
    /// The whole list at once, in place of what it wears; gives how many of them it wears now.
    int SetEquippedItems(std::vector<int> ids);
    /// With the texts that some of them write on it.
    int SetEquippedItemsAndWriteInstances(std::vector<int> ids, std::vector<std::string> texts);
    void RandomEquip();
    /// For developers: another random outfit every moment, until it is called again.
    void ToggleStressTest();
    /// Keeps what it wears and writes, for one change that is taken back.
    void SaveTempState() { savedState = {equippedItems, assembly->Painter.Writings()}; }
    void RestoreSavedTempState();
    /// Items by their types, worn when nothing of that type is, before the type's own fallback. An empty list changes nothing.
    void SetTempFallbackDictionary(const TypeFallbacks& fallbacks);
    const TypeFallbacks& GetTempFallbackDictionary() const { return tempFallbacks; }
    /// Other texts on what it wears.
    void SetWriteInstances(std::vector<std::string> texts);
    /// Its look is there and made for this. Not only `inTheory`: this version of the game may show it, too.
    bool IsEquippable(int itemId, bool inTheory) const;
    bool IsEquipped(int itemId) const;
    bool IsTypeEquipped(int typeId) const { return !GetEquippedItemsOfType(typeId).empty(); }
    const std::vector<int>& GetEquippedItems() const { return equippedItems; }
    std::vector<const CustomizationItemData*> GetEquippedItemsOfType(int typeId) const;

    std::optional<HoleEffect> EquippedHoleEffect() const override;
    void OnWake() override;
    void OnFrame() override;

private:
    using Item = CustomizationItemData;

    struct SavedState {
        std::vector<int> EquippedItems;
        std::vector<std::string> WriteInstances;
    };

    void Initialize();
    void AttachNewParts();
    Routine StressTest();
    bool MayWear(const Item& item) const;
    bool CanWearNow(const Item& item) const;
    /// `underWay`: the items that are being equipped because they need each other. `quietly`: as a part of something larger.
    bool EquipInternal(const Item& item, std::vector<int>& underWay, bool quietly);
    void MakeRoomFor(const Item& item, std::vector<int>& underWay, bool quietly);
    void UnequipInternal(const Item& item);
    void TakeOffType(int typeId);
    void FinalizeSession(bool withFallbacks, bool paintAtOnce);
    void PaintNow();
    bool CheckTypesFallbacks();
    bool IsTypeExcluded(int typeId) const;
    int FitOf(const GOAlternatives& alternative) const;
    std::vector<const CharacterCustomizationModelSO*> WornModels() const;

    std::vector<int> equippedItems;
    TypeFallbacks tempFallbacks;
    std::optional<SavedState> savedState;
    RoutineHandle stressTest;
    NotCloned<ModelAssembly> assembly;
    bool initialized = false;
};
