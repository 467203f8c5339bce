#pragma once

#include <vector>

#include "config/player/GameActivityUserDetails.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UICustomizationItem.h"
#include "engine/canvas/ScrollView.h"
#include "progression/collections/UICollectionsBar.h"

enum class TerrainType;
class UICustomizationTabsPage;

/// The lower half of a profile: what somebody has achieved, and what he plays with. The player's own things lead to where they are changed.
class UIUserDataContent final : public Component {
public:
    Ref<Text> TfTotalWinningsValue, TfWinRateValue, TfWinStreakValue, tfHolesInOneValue, worldRankValueText, countryRankValueText;
    Ref<Text> worldTopRankValueText;         // for the best of all
    Ref<ScrollView> itemScrollerContrainer;  // trail, hole effect, ball, then the clubs
    Ref<UICustomizationItem> UITrailRootInstance, UIHoleRootInstance, UIBallRootInstance;
    Ref<UIClubItem> clubTemplate;
    bool showsCollections = true;         // a popup has no room for them
    Ref<SceneObject> collectionsSection;  // for the player, once he has any
    Ref<UICollectionsBar> uiCollectionsBar;
    Ref<Text> multiplierValueText;

    void ResetData();
    /// Without a profile: the player.
    void FillData(const GameActivityUserDetails& activity, const golf::user_data* profile);

    /// 0 the ball, 2 the trail, 3 the hole effect
    void Signal_OnItemRelease(int group);
    void Signal_OnCollectionViewRelease();

    void OnEnable() override;

private:
    void SetupCollectionsBar();
    void FillStatistics(const GameActivityUserDetails& activity);
    void MakeClubCards();
    void ShowItems(const std::vector<int>& items);
    void ShowClubs(const std::vector<int>& clubs, const golf::user_data* profile);
    /// Null for another player's things.
    UICustomizationTabsPage* OpenCustomize() const;

    bool isThePlayer = false;
    std::vector<TerrainType> clubTypes;       // each has a card
    std::vector<Ref<UIClubItem>> clubsItems;  // in the same order
};
