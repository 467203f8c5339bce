#include "progression/collections/UICollectionItem.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/Translation.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UICustomizationItem.h"
#include "customization/screens/Views.h"
#include "engine/data/Numbers.h"
#include "engine/time/Clocks.h"
#include "progression/collections/GolfCollectionsManager.h"
#include "progression/collections/UICollectionsBar.h"
#include "progression/collections/UICollectionsPage.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UICollectionsCustomizationItem) {
    FIELDS(clubStored, itemStored, buyButton, imgBuyBox, tfWhereToFind, tfBuyCost);
    METHODS(Signal_OnBuyRelease);
}
REGISTER(CustomizationItemsListAdapter, RecyclingList) {}
REGISTER(UICollectionItem) {
    FIELDS(tfName, tfMultiplier, tfCount, scroller, animName, animMultiplier, animLeftArrow, animRightArrow, collected);
}
REGISTER(UIRecapCollectionItem) {
    FIELDS(tfBaseLabel, tfBaseValue, tfPowerLabel, tfPowerValue, tfMultiplierLabel, tfMultiplierValue, bar);
}
REGISTER(CollectionsListAdapter, RecyclingList) {
    FIELDS(collectionTemplate, recapTemplate);
}

namespace {

std::string Times(double number) {
    return Numbers::Fixed(number, 1) + "x";
}

template <typename View>
class RowOf final : public RowHolder {
public:
    Ref<View> view;
    void CollectViews() override { view = root->Get<View>(); }
};

}  // namespace

// A piece

void UICollectionsCustomizationItem::Setup(int id) {
    itemId = id;
    const bool isClub = ProductIdsMapper::ProductIsClub(id);
    clubStored->Object().SetActive(isClub);
    itemStored->Object().SetActive(!isClub);
    if (isClub) {
        clubStored->SetupForCollection(id);
        tfWhereToFind->SetKey(Views::WhereToFind(clubStored->GetClub()->Config->SpecialCollectionTag));
    } else {
        itemStored->Setup(id);
    }
    const ProductData* box = Box();
    buyButton->SetActive(box != nullptr);
    if (!box) return;
    imgBuyBox->SetSpriteNamed(box->PurchaseImage);
    tfBuyCost->SetText(Numbers::Grouped(box->PurchasePrice));
}

/// That such pieces are found in. Null for one that the player has, or that comes from elsewhere.
const ProductData* UICollectionsCustomizationItem::Box() const {
    const CustomizationItemData* item = CharacterCustomizationManager::Instance()->GetCustomizationItem(itemId);
    const bool isMissing = ProductIdsMapper::ProductIsClub(itemId) ? !clubStored->GetClub()->IsOwned() : itemStored->IsLocked();
    if (!item || !isMissing || item->Config->SpecialCollectionTag != CustomizationSpecialCollectionTag::none) return nullptr;
    constexpr const char* boxes[] = {"bag_common", "bag_premium", "bag_vip", "bag_vip"};  // by rarity
    return ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(boxes[static_cast<size_t>(item->Config->Rarity)]);
}

void UICollectionsCustomizationItem::Signal_OnBuyRelease() {
    if (const ProductData* box = Box()) UIManager::Instance->Get<UICollectionsPage>()->BuyBox(*box);
}

std::unique_ptr<RowHolder> CustomizationItemsListAdapter::CreateViewsHolder(int itemIndex) {
    return NewHolder<RowOf<UICollectionsCustomizationItem>>(itemIndex);
}
void CustomizationItemsListAdapter::UpdateViewsHolder(RowHolder& row) {
    static_cast<RowOf<UICollectionsCustomizationItem>&>(row).view->Setup(Data[row.itemIndex]);
}

// A collection

void UICollectionItem::Setup(uint32_t id) {
    collectionId = id;
    animRoutine.Stop();
    for (const Ref<ClipPlayer>& anim : {animName, animMultiplier, animLeftArrow, animRightArrow})
        if (anim) anim->Reset();
    const GolfCollectionsManager& manager = *GolfCollectionsManager::Instance();
    const std::optional<GolfCollection> collection = manager.FindCollection(id);
    if (!collection) return;
    Show(*collection, manager.GetMultiplier(id));
    scroller->Data.ResetItems(collection->ItemsList, true);
}

void UICollectionItem::Show(const GolfCollection& collection, double multiplier) {
    level = collection.Level;
    const bool isCollected = multiplier > 0 && collection.IsCollected();
    std::string name = Translation::Text(collection.NameTag());
    if (isCollected)
        name += ": " + (collection.IsMaxed() ? Translation::Text("stats_max_level")
                                             : Translation::Text("piggy_bank_level", {{"$", std::to_string(level)}}));
    tfName->SetText(name);
    tfMultiplier->SetText(isCollected ? Times(multiplier) : Translation::Text("collection_not_collected"));
    const int all = static_cast<int>(collection.ItemsList.size());
    Views::Write(tfCount, std::to_string(all - collection.lockedItems) + "/" + std::to_string(all));
    Views::Show(collected, isCollected);
}

void UICollectionItem::OnEnable() {
    if (GolfCollectionsManager* manager = GolfCollectionsManager::Instance())
        manager->OnCollectionsStatusUpdatedAction.WhileActive(this, &UICollectionItem::OnStatusUpdated);
}

void UICollectionItem::OnDisable() {
    collectionId = 0;
}

void UICollectionItem::OnStatusUpdated(uint32_t id, double multiplier) {
    if (id != collectionId) return;
    animRoutine.Stop();
    animRoutine = Start(PlayUpgrade(multiplier));
}

namespace {

/// The page waits for as long as this lives, also when the routine that holds it is stopped.
class Growth {
public:
    Growth() { page->SetUpgradeItem(true); }
    ~Growth() {
        if (page) page->SetUpgradeItem(false);
    }
    Growth(const Growth&) = delete;

private:
    const Ref<UICollectionsPage> page{UIManager::Instance->Get<UICollectionsPage>()};
};

}  // namespace

Routine UICollectionItem::PlayUpgrade(double multiplier) {
    constexpr double patience = 2;  // seconds for the club's new level to be known here
    const Growth growth;
    std::optional<GolfCollection> collection;
    const double end = FrameTime::Now() + patience;
    do {
        co_await NextFrame();
        collection = GolfCollectionsManager::Instance()->FindCollection(collectionId);
    } while (collection && collection->Level == level && FrameTime::Now() < end);

    if (collection) {
        GameSounds::Play("menu_stats_upgrade_ready");
        for (const Ref<ClipPlayer>& anim : {animName, animMultiplier, animLeftArrow, animRightArrow})
            if (anim) anim->Restart();
        const float duration = animMultiplier ? animMultiplier->Length() : 0;
        co_await Seconds(duration / 3);
        Show(*collection, multiplier);
        co_await Seconds(duration * 2 / 3);
    }
}

// The summary

void UIRecapCollectionItem::Setup() {
    const GolfCollectionsManager* manager = GolfCollectionsManager::Instance();
    if (!manager) return;
    const double bonus = manager->LeaderBoardMultiplier();
    Views::Write(tfBaseLabel, Translation::Text("collection_base_label"));
    Views::Write(tfBaseValue, "1.0x");
    Views::Write(tfPowerLabel, Translation::Text("collection_power_label"));
    Views::Write(tfPowerValue, Times(bonus));
    Views::Write(tfMultiplierLabel, Translation::Text("collection_multiplier_label"));
    Views::Write(tfMultiplierValue, Times(bonus + 1));
    if (bar) bar->ShowPlayer();
}

void UIRecapCollectionItem::OnEnable() {
    if (GolfCollectionsManager* manager = GolfCollectionsManager::Instance())
        manager->PlayerChanged.WhileActive(this, &UIRecapCollectionItem::Setup);
}
// All of them

void CollectionsListAdapter::OnWake() {
    ListAdapter::OnWake();
    collectionTemplate->SetActive(false);
    recapTemplate->SetActive(false);
}

void CollectionsListAdapter::Initialize(const std::vector<GolfCollection>& collections) {
    std::vector<uint32_t> ids = {NOT_A_COLLECTION};
    for (const GolfCollection& collection : collections) ids.push_back(collection.CollectionId);
    Data.ResetItems(std::move(ids));
}

std::unique_ptr<RowHolder> CollectionsListAdapter::CreateViewsHolder(int itemIndex) {
    if (itemIndex == 0) return NewHolder<RowOf<UIRecapCollectionItem>>(itemIndex, recapTemplate.Get());
    return NewHolder<RowOf<UICollectionItem>>(itemIndex, collectionTemplate.Get());
}

void CollectionsListAdapter::UpdateViewsHolder(RowHolder& row) {
    if (auto* summary = row.root->Get<UIRecapCollectionItem>())
        summary->Setup();
    else
        row.root->Get<UICollectionItem>()->Setup(Data[row.itemIndex]);
}

bool CollectionsListAdapter::IsRecyclable(const RowHolder& row, int itemIndex) const {
    return (row.root->Get<UIRecapCollectionItem>() != nullptr) == (itemIndex == 0);
}

float CollectionsListAdapter::SizeOfItem(int itemIndex) const {
    return RectPlace::Of(itemIndex == 0 ? *recapTemplate : *collectionTemplate).Height();
}
