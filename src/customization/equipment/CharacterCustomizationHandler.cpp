#include "customization/equipment/CharacterCustomizationHandler.h"

#include <algorithm>

#include "config/document/ConfigurationParser.h"
#include "customization/looks/JointParentSetter.h"
#include "customization/looks/ResourcesUnloaderManager.h"
#include "engine/time/Clocks.h"

REGISTER(CharacterCustomizationHandler) {
    FIELDS(ThisCharacter, AllowDelayedBlitting, RenderTextureGeneratorGroups, RandomEquipAtStart);
}

namespace {

constexpr int mostReplacedMaterials = 5;       // until what nobody shows any more is thrown away
constexpr float betweenRandomOutfits = 0.25f;  // seconds

const CharacterCustomizationManager& Catalogue() {
    const CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    Expect(catalogue != nullptr, "items are worn without a catalogue");
    return *catalogue;
}

bool Has(const std::vector<int>& ids, int id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

}  // namespace

void CharacterCustomizationHandler::OnWake() {
    CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    if (!catalogue) return;
    catalogue->Rebuilt.Add(this, &CharacterCustomizationHandler::Initialize);
    if (catalogue->IsBuilt()) Initialize();
}

void CharacterCustomizationHandler::Initialize() {
    initialized = true;
    equippedItems.clear();
    assembly->Forget();
    assembly->Painter.groups = RenderTextureGeneratorGroups;
    AttachNewParts();
    if (RandomEquipAtStart) RandomEquip();
    OnInitializationFinished.Raise();
}

/// What content packs have brought since the last time, where a JointParentSetter has a place for it.
void CharacterCustomizationHandler::AttachNewParts() {
    JointParentSetter* joints = GetInChildren<JointParentSetter>(true);
    if (!joints) return;
    std::vector<Ref<AttachableMesh>> missing;
    for (const Ref<AttachableMesh>& part : Catalogue().GetAttachableMeshes())
        if (part && !Object().FindDeep(part->Object().name)) missing.push_back(part);
    if (!missing.empty()) joints->InstantiateAndAttachChildren(missing);
}

void CharacterCustomizationHandler::OnFrame() {
    if (assembly->Painter.IsPending() && assembly->Painter.PaintSome(Object(), FrameTime::Delta()))
        assembly->CheckRuntimeMaterialSharingObjects(Object(), WornModels());
}

// What may be worn

bool CharacterCustomizationHandler::MayWear(const Item& item) const {
    return initialized && item.HasLooks() && (item.Config->CharacterMask & ThisCharacter);
}

bool CharacterCustomizationHandler::CanWearNow(const Item& item) const {
    const int version = VersionMatrix::Current(), latest = item.Config->MaxClientVersion;
    return MayWear(item) && version >= item.Config->MinClientVersion && (latest < 1 || latest >= version);
}

bool CharacterCustomizationHandler::IsEquippable(int itemId, bool inTheory) const {
    const Item* item = initialized ? Catalogue().GetCustomizationItem(itemId) : nullptr;
    return item && (inTheory ? MayWear(*item) : CanWearNow(*item));
}

bool CharacterCustomizationHandler::IsEquipped(int itemId) const {
    return Has(equippedItems, itemId);
}

std::vector<const CustomizationItemData*> CharacterCustomizationHandler::GetEquippedItemsOfType(int typeId) const {
    std::vector<const Item*> worn;
    if (!initialized) return worn;
    for (const Item* item : Catalogue().GetItemsOfType(typeId))
        if (IsEquipped(item->ID())) worn.push_back(item);
    return worn;
}

// Changes by the player

bool CharacterCustomizationHandler::Equip(int itemId) {
    const Item* item = initialized ? Catalogue().GetCustomizationItem(itemId) : nullptr;
    std::vector<int> underWay;
    return item && EquipInternal(*item, underWay, false);
}

bool CharacterCustomizationHandler::Unequip(int itemId) {
    const Item* item = initialized ? Catalogue().GetCustomizationItem(itemId) : nullptr;
    if (!item || !MayWear(*item)) return false;
    if (!IsEquipped(itemId)) return true;
    UnequipInternal(*item);
    FinalizeSession(true, true);
    return true;
}

void CharacterCustomizationHandler::UnequipAll() {
    if (!initialized) return;
    for (int id : std::vector<int>(equippedItems))
        if (const Item* item = Catalogue().GetCustomizationItem(id)) UnequipInternal(*item);
    equippedItems.clear();
    FinalizeSession(false, false);
}

int CharacterCustomizationHandler::EquipList(const std::vector<int>& ids) {
    return static_cast<int>(std::ranges::count_if(ids, [this](int id) { return Equip(id); }));
}

int CharacterCustomizationHandler::SetEquippedItems(std::vector<int> ids) {
    if (!initialized) return 0;
    for (int id : std::vector<int>(equippedItems))
        if (const Item* item = Catalogue().GetCustomizationItem(id)) UnequipInternal(*item);
    equippedItems.clear();
    assembly->ForceCleanupAllItems();
    int count = 0;
    for (int id : ids) {
        std::vector<int> underWay;
        const Item* item = Catalogue().GetCustomizationItem(id);
        count += item && EquipInternal(*item, underWay, true);
    }
    FinalizeSession(true, !AllowDelayedBlitting);
    return count;
}

int CharacterCustomizationHandler::SetEquippedItemsAndWriteInstances(std::vector<int> ids, std::vector<std::string> texts) {
    assembly->Painter.SetWritings(std::move(texts));
    return SetEquippedItems(std::move(ids));
}

void CharacterCustomizationHandler::RandomEquip() {
    if (initialized) SetEquippedItems(Catalogue().GenerateRandomEquipmentSet(ThisCharacter));
}

void CharacterCustomizationHandler::ToggleStressTest() {
    if (stressTest)
        stressTest.Stop();
    else
        stressTest = Start(StressTest());
}

Routine CharacterCustomizationHandler::StressTest() {
    while (true) {
        RandomEquip();
        co_await Seconds(betweenRandomOutfits);
    }
}

void CharacterCustomizationHandler::RestoreSavedTempState() {
    if (savedState) SetEquippedItemsAndWriteInstances(savedState->EquippedItems, savedState->WriteInstances);
}

void CharacterCustomizationHandler::SetTempFallbackDictionary(const TypeFallbacks& fallbacks) {
    if (fallbacks.empty()) return;
    tempFallbacks = fallbacks;
    std::erase_if(tempFallbacks, [](const auto& fallback) {
        return !Catalogue().GetTypes().Has(fallback.first) || !Catalogue().GetCustomizationItem(fallback.second);
    });
}

void CharacterCustomizationHandler::SetWriteInstances(std::vector<std::string> texts) {
    assembly->Painter.SetWritings(std::move(texts));
    PaintNow();
}

// The rules

bool CharacterCustomizationHandler::EquipInternal(const Item& wanted, std::vector<int>& underWay, bool quietly) {
    if (!MayWear(wanted) || IsEquipped(wanted.ID())) return false;
    const Item* item = CanWearNow(wanted) ? &wanted : Catalogue().GetReplacement(wanted);
    if (!item || !MayWear(*item) || IsEquipped(item->ID()) || Has(underWay, item->ID())) return false;

    underWay.push_back(item->ID());
    if (item->Type) MakeRoomFor(*item, underWay, quietly);
    std::erase(underWay, item->ID());

    if (item->Model) assembly->EquipModel(Object(), *item->Model);
    equippedItems.push_back(item->ID());
    if (quietly) return true;
    if (underWay.empty()) FinalizeSession(true, true);
    OnItemEquipped.Raise(item->ID());
    return true;
}

void CharacterCustomizationHandler::MakeRoomFor(const Item& item, std::vector<int>& underWay, bool quietly) {
    using Criteria = CustomizationItemTypeComboCriteria;
    const CustomizationItemTypeConfig& type = *item.Type;
    auto takeOff = [&](const Item* other) {
        if (other && IsEquipped(other->ID())) UnequipInternal(*other);
    };
    if (type.ComboCriteria == Criteria::Exclusive || type.ComboCriteria == Criteria::Single) TakeOffType(type.ID);
    for (int excluded : type.ExcludedTypesIds) TakeOffType(excluded);
    for (int excluded : type.ExcludedItemsIds) takeOff(Catalogue().GetCustomizationItem(excluded));
    if (!quietly && item.Model)
        for (const std::string& tag : item.Model->UnequipWhenManuallyEquipped) takeOff(Catalogue().GetCustomizationItem(tag));
    for (int needed : type.NeededItemsIds)
        if (const Item* other = Catalogue().GetCustomizationItem(needed)) EquipInternal(*other, underWay, false);
}

void CharacterCustomizationHandler::UnequipInternal(const Item& item) {
    if (item.Model) assembly->UnequipModel(Object(), *item.Model);
    std::erase(equippedItems, item.ID());
}

void CharacterCustomizationHandler::TakeOffType(int typeId) {
    for (const Item* item : GetEquippedItemsOfType(typeId)) UnequipInternal(*item);
}

void CharacterCustomizationHandler::FinalizeSession(bool withFallbacks, bool paintAtOnce) {
    auto fit = [this](const GOAlternatives& alternative) { return FitOf(alternative); };
    assembly->CheckNeededAndExcludedGOs(Object(), WornModels(), fit);
    assembly->CheckAlternativeGOToUse(Object(), WornModels());
    if (withFallbacks && CheckTypesFallbacks()) assembly->CheckNeededAndExcludedGOs(Object(), WornModels(), fit);
    if (paintAtOnce) PaintNow();
    ResourcesUnloaderManager* unloader = ResourcesUnloaderManager::Instance();
    if (ModelAssembly::ReplacedMaterials <= mostReplacedMaterials || !unloader) return;
    ModelAssembly::ReplacedMaterials = 0;
    unloader->RequestUnloadUnusedAssets();
}

void CharacterCustomizationHandler::PaintNow() {
    assembly->Painter.PaintAll(Object());
    assembly->CheckRuntimeMaterialSharingObjects(Object(), WornModels());
}

bool CharacterCustomizationHandler::CheckTypesFallbacks() {
    bool hasAny = false;
    for (const CustomizationItemTypeConfig& type : Catalogue().GetTypes()) {
        auto own = EnableTempFallbacks ? tempFallbacks.find(type.ID) : tempFallbacks.end();
        const Item* fallback = Catalogue().GetCustomizationItem(own == tempFallbacks.end() ? type.UnequipFallback : own->second);
        if (!fallback || IsTypeEquipped(type.ID) || IsTypeExcluded(type.ID)) continue;
        std::vector<int> underWay;
        hasAny |= EquipInternal(*fallback, underWay, true);
    }
    return hasAny;
}

bool CharacterCustomizationHandler::IsTypeExcluded(int typeId) const {
    return std::any_of(equippedItems.begin(), equippedItems.end(), [&](int id) {
        const Item* item = Catalogue().GetCustomizationItem(id);
        return item && item->Type && Has(item->Type->ExcludedTypesIds, typeId);
    });
}

int CharacterCustomizationHandler::FitOf(const GOAlternatives& alternative) const {
    int fit = 0;
    for (const std::string& tag : alternative.EquippedItems) {
        const Item* item = Catalogue().GetCustomizationItem(tag);
        fit += item && IsEquipped(item->ID());
    }
    for (const std::string& tag : alternative.EquippedTypes) {
        const CustomizationItemTypeConfig* type = Catalogue().GetCustomizationItemType(tag);
        fit += type && IsTypeEquipped(type->ID);
    }
    return fit;
}

std::vector<const CharacterCustomizationModelSO*> CharacterCustomizationHandler::WornModels() const {
    std::vector<const CharacterCustomizationModelSO*> models;
    for (int id : equippedItems) {
        const Item* item = Catalogue().GetCustomizationItem(id);
        if (item && item->Model) models.push_back(item->Model.Get());
    }
    return models;
}

std::optional<IOutfit::HoleEffect> CharacterCustomizationHandler::EquippedHoleEffect() const {
    for (const Item* item : GetEquippedItemsOfType(CustomizationTypes::HoleEffect))
        if (item->OtherModel && !item->OtherModel->apparence.empty())
            return HoleEffect{item->OtherModel->apparence, item->OtherModel->duration};
    return {};
}
