#pragma once

#include <climits>
#include <optional>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "progression/collections/GolfCollection.h"
#include "ui/scrolling/ListAdapter.h"

class UIClubItem;
class UICollectionsBar;
class UICustomizationItem;
struct ProductData;

/// One piece of a collection, with what brings it: an upgrade for a club that has enough cards, a box for what is missing.
class UICollectionsCustomizationItem final : public Component {
public:
    Ref<UIClubItem> clubStored;
    Ref<UICustomizationItem> itemStored;
    Ref<SceneObject> buyButton;
    Ref<Text> tfWhereToFind, tfBuyCost;
    Ref<ImageView> imgBuyBox;

    void Setup(int itemId);
    void Signal_OnBuyRelease();

private:
    const ProductData* Box() const;

    int itemId = -1;
};

class CustomizationItemsListAdapter final : public ListAdapter<int> {
public:
    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowHolder& row) override;
};

/// A collection: what it is called, what it is worth, its pieces.
class UICollectionItem final : public Component {
public:
    Ref<Text> tfName, tfMultiplier, tfCount;
    Ref<CustomizationItemsListAdapter> scroller;
    Ref<ClipPlayer> animName, animMultiplier, animLeftArrow, animRightArrow;
    Ref<SceneObject> collected;  // behind the name, once nothing is missing

    void Setup(uint32_t collectionId);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(const GolfCollection& collection, double multiplier);
    void OnStatusUpdated(uint32_t collectionId, double multiplier);
    Routine PlayUpgrade(double multiplier);

    uint32_t collectionId = 0;  // 0 for none
    int level = 0;              // that it shows
    RoutineHandle animRoutine;
};

/// What all collections together make of a point in the rankings.
class UIRecapCollectionItem final : public Component {
public:
    Ref<Text> tfBaseLabel, tfBaseValue, tfPowerLabel, tfPowerValue, tfMultiplierLabel, tfMultiplierValue;
    Ref<UICollectionsBar> bar;

    void Setup();

    void OnEnable() override;
};

/// The summary, and the collections below it by their ids.
class CollectionsListAdapter final : public ListAdapter<uint32_t> {
public:
    static constexpr uint32_t NOT_A_COLLECTION = INT_MAX;  // the summary's

    Ref<SceneObject> collectionTemplate, recapTemplate;

    void Initialize(const std::vector<GolfCollection>& collections);

    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowHolder& row) override;
    bool IsRecyclable(const RowHolder& row, int itemIndex) const override;
    float SizeOfItem(int itemIndex) const override;
    void OnWake() override;
};
