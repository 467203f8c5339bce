#include "social/profile/UIUserDataContent.h"

#include <algorithm>
#include <cmath>

#include "config/TerrainType.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/data/Text.h"
#include "menu/Menu.h"
#include "net/GameStatus.h"
#include "progression/collections/GolfCollectionsManager.h"
#include "protocol/Profile.h"
#include "ui/screens/UIManager.h"

REGISTER(UIUserDataContent) {
    FIELDS(TfTotalWinningsValue, TfWinRateValue, TfWinStreakValue, tfHolesInOneValue, worldRankValueText, worldTopRankValueText,
           countryRankValueText, itemScrollerContrainer, UITrailRootInstance, UIHoleRootInstance, UIBallRootInstance, clubTemplate,
           showsCollections, collectionsSection, uiCollectionsBar, multiplierValueText);
    METHODS(Signal_OnItemRelease, Signal_OnCollectionViewRelease);
}

namespace {

/// "12%": halves go to the even neighbour.
std::string WinRate(const GameActivityUserDetails& activity) {
    if (activity.GamesPlayed < 1) return "0%";
    const float rate = static_cast<float>(activity.GamesWon) / static_cast<float>(activity.GamesPlayed) * 100;
    return std::to_string(std::lrint(rate)) + "%";
}

std::string Rank(int place) {
    return place < 1 ? "-" : "#" + std::to_string(place);
}

}  // namespace

void UIUserDataContent::ResetData() {
    for (const Ref<Text>& value :
         {TfTotalWinningsValue, TfWinRateValue, TfWinStreakValue, tfHolesInOneValue, worldRankValueText, countryRankValueText})
        value->SetText("---");
    worldTopRankValueText->SetText({});
    MakeClubCards();
    ShowItems({});
    for (size_t i = 0; i < clubsItems.size(); i++)
        clubsItems[i]->ResetForPopup(*ClubsManager::Instance()->GetEquippedClubForTerrainType(clubTypes[i]));
    itemScrollerContrainer->SetNormalizedPosition({0, 1});
}

void UIUserDataContent::FillData(const GameActivityUserDetails& activity, const golf::user_data* profile) {
    isThePlayer = !profile;
    FillStatistics(activity);
    SetupCollectionsBar();
    if (isThePlayer) {
        const std::vector<int>* worn = CustomizationDataHolder::GetDataList(CustomizationSlotId::BallItems);
        ShowItems(worn ? *worn : std::vector<int>());
        return ShowClubs(ClubsManager::Instance()->getEquippedClubs(), nullptr);
    }
    constexpr size_t complete = 3;
    std::vector<int> worn = profile->equipped_items.OrDefault().ball_items;
    if (worn.size() < complete) CharacterCustomizationManager::InsertMissingItemID(worn);
    ShowItems(worn);
    ShowClubs(profile->equipped_items.OrDefault().clubs, profile);
}

void UIUserDataContent::FillStatistics(const GameActivityUserDetails& activity) {
    TfTotalWinningsValue->SetText(KDT::Core::StringUtils::FormatGroupSeparator(activity.TotalWinnings));
    const std::string won = std::to_string(activity.GamesWon), played = std::to_string(activity.GamesPlayed);
    TfWinRateValue->SetText(WinRate(activity) + " (" + Translation::Text("profile_games_won_value", {{"$W", won}, {"$P", played}}) + ")");
    TfWinStreakValue->SetText(Translation::Text(
        "profile_win_streak_value", {{"$V", std::to_string(activity.WinStreak)}, {"$R", std::to_string(activity.BestWinStreak)}}));
    tfHolesInOneValue->SetText(std::to_string(activity.HolesInOne));
    const bool isBestOfAll = activity.BestRankGlobal == 1;
    worldRankValueText->SetText(isBestOfAll ? "" : Rank(activity.BestRankGlobal));
    worldTopRankValueText->SetText(isBestOfAll ? Rank(1) : "");
    countryRankValueText->SetText(Rank(activity.BestRankCountry));
}

// What is played with

void UIUserDataContent::MakeClubCards() {
    using enum TerrainType;
    if (!clubsItems.empty()) return;
    for (TerrainType terrain : {Grass, Sand, Ice, Jungle, Cliffs, Sakura}) {
        if (ClubsManager::Instance()->GetEquippedClubForTerrainType(terrain)->Terrain() != terrain) continue;
        UIClubItem& card = SceneObject::Clone(*clubTemplate, &itemScrollerContrainer->content->Object());
        card.Object().SetActive(true);
        const int index = static_cast<int>(clubsItems.size());
        if (Button* button = card.Get<Button>())
            button->Clicked.Do(this, [this, index] {
                if (UICustomizationTabsPage* page = OpenCustomize()) {
                    page->Signal_ClubsRelease();
                    page->Signal_EquippedClubReleased(index);
                }
            });
        clubTypes.push_back(terrain);
        clubsItems.emplace_back(&card);
    }
}

void UIUserDataContent::ShowItems(const std::vector<int>& items) {
    constexpr int none = -1;
    for (const auto& [cell, type] : {std::pair(UITrailRootInstance, CustomizationTypes::Trail),
                                     {UIHoleRootInstance, CustomizationTypes::HoleEffect},
                                     {UIBallRootInstance, CustomizationTypes::Skin}}) {
        const auto worn = std::ranges::find_if(items, [type](int id) {
            const CustomizationItemData* item = CharacterCustomizationManager::Instance()->GetCustomizationItem(id);
            return item && item->Type && item->Type->ID == type;
        });
        cell->Setup(worn == items.end() ? none : *worn, nullptr, isThePlayer);
    }
}

void UIUserDataContent::ShowClubs(const std::vector<int>& clubs, const golf::user_data* profile) {
    for (size_t i = 0; i < clubsItems.size(); i++) {
        ClubsManager& all = *ClubsManager::Instance();
        const auto own = std::ranges::find_if(clubs, [&](int id) { return all.GetClub(id)->Terrain() == clubTypes[i]; });
        const ::Club& club = own == clubs.end() ? *all.GetDefaultClubForTerrainType(clubTypes[i]) : *all.GetClub(*own);
        clubsItems[i]->SetupForUserProfile(club, profile, own == clubs.end() ? -1 : static_cast<int>(own - clubs.begin()));
    }
}

// Collections

void UIUserDataContent::OnEnable() {
    if (GolfCollectionsManager* collections = GolfCollectionsManager::Instance())
        collections->OnCollectionsStatusChangedAction.WhileActive(this, &UIUserDataContent::SetupCollectionsBar);
}

void UIUserDataContent::SetupCollectionsBar() {
    const GolfCollectionsManager* collections = GolfCollectionsManager::Instance();
    collectionsSection->SetActive(showsCollections && isThePlayer && collections && collections->IsFeatureUnlockedAndReady());
    if (!collectionsSection->IsActiveSelf()) return;
    uiCollectionsBar->ShowPlayer();
    multiplierValueText->SetText(Format("x{:.1f}", collections->LeaderBoardMultiplier() + 1));
}

void UIUserDataContent::Signal_OnCollectionViewRelease() {
    if (!GameStatus::Instance()->IsOffgame()) return;
    UIManager::Instance->Hide("UIUserProfilePopup");
    Menu::Open("UICollectionsPage");
}

// What the player wears leads to where it is changed

void UIUserDataContent::Signal_OnItemRelease(int group) {
    if (UICustomizationTabsPage* page = OpenCustomize()) {
        page->Signal_EffectsRelease();
        page->Signal_EquippedItemReleased(group);
    }
}

UICustomizationTabsPage* UIUserDataContent::OpenCustomize() const {
    if (!isThePlayer || !GameStatus::Instance()->IsOffgame()) return nullptr;  // a match would go on behind the page
    UIManager::Instance->Hide("UIUserProfilePopup");
    return UIManager::Instance->Show<UICustomizationTabsPage>();
}
