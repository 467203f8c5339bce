// Cards of clubs beyond the player's own bag: in profiles and collections.
#include <algorithm>

#include "core/text/Translation.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UIClubRarityData.h"
#include "customization/screens/Views.h"
#include "protocol/Profile.h"

namespace {

constexpr float secondsUntilNext = 1;  // for the gems to fly

}  // namespace

void UIClubItem::ResetForPopup(const ::Club& club) {
    ShowElsewhere(club, 1, true);
    Views::Write(TfName, "");
    Views::Write(TfLevel, "");
    Views::Show(IcoImage, false);
    Views::Show(loadingObj, true);
    iconTriedAt = -1;
}

void UIClubItem::SetupForUserProfile(const ::Club& club, const golf::user_data* profile, int index) {
    const ClubsManager& clubs = *ClubsManager::Instance();
    if (!profile) return ShowElsewhere(club, club.Level, clubs.IsClubTypeUnlocked(club.Terrain()));
    const auto place = static_cast<size_t>(index);
    const std::vector<int>& levels = profile->equipped_items_level;
    ShowElsewhere(club, place < levels.size() ? levels[place] : 1, clubs.IsUnlockedAtLevel(club.Terrain(), profile->level));
}

void UIClubItem::ShowElsewhere(const ::Club& club, int level, bool isUnlocked) {
    clubId = club.ID();
    ShowLook(club, UIClubRarityData::Of(club));
    Views::Show(IcoImage, isUnlocked);
    Views::Show(expRoot, false);
    Views::Show(IsNewGO, false);
    Views::Show(EquippedObj, false);
    Views::Show(UpgradeGO, false);
    Views::Show(upgradeArrow, false);
    Views::Show(CollectionLockedObj, false);
    Views::Show(LockedObj, !isUnlocked);
    if (!isUnlocked) Views::Write(TfName, Translation::Text("menu_locked"));
    Views::Write(TfLevel, isUnlocked ? std::to_string(std::max(level, 1)) : "");
}

void UIClubItem::SetupForCollection(int itemId) {
    const ::Club& club = *ClubsManager::Instance()->GetClub(itemId);
    movement.Stop();
    ShowElsewhere(club, club.Level, true);
    ShowInCollection(club, false);
}

void UIClubItem::ShowInCollection(const ::Club& club, bool withEntry) {
    const bool isOwned = club.IsOwned();
    ToggleUpgradeUi(club, isOwned && club.CanLevelUp() && club.Level < club.MaxLevel(), withEntry);
    Views::Write(TfLevel, std::to_string(std::max(club.Level, 1)));
    Views::Show(LevelAnim, isOwned);
    Views::Show(CollectionLockedObj, !isOwned);
    Views::Write(TfLockedLabel, LockedText(club));
    Views::Write(TfUnlockLabel, Translation::Text(Views::WhereToFind(club.Config->SpecialCollectionTag)));
}

Routine UIClubItem::UpgradingClubInCollection(int gems) {
    Views::Show(UpgradeGO, false);
    if (gems > 0) ShowUpgradeGemFeedback(gems);
    co_await Seconds(secondsUntilNext);
    while (ClubsManager::Instance()->IsUpgrading(clubId)) co_await NextFrame();
    ShowInCollection(*GetClub(), true);
    if (LevelAnim) LevelAnim->Restart();
}

void UIClubItem::Signal_OnCardLockedReleaseFromCollections() {
    const ::Club* club = GetClub();
    if (club && club->Config->Rarity != CustomizationItemRarity::common) Signal_OnCardLockedRelease();
}
