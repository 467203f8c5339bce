#pragma once

#include <functional>
#include <vector>

#include "customization/ICardFace.h"
#include "customization/clubs/Club.h"
#include "customization/screens/UIClubStatBar.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"

class UIClubRarityData;
namespace golf {
struct user_data;
}

/// The card of a club, wherever clubs are seen: in the sections and the bag of the customize page, in a match, on reward cards, in deals.
/// Each layout leaves out other parts. Whoever shows it calls the set-up that fits the place; each of them draws the card anew.
class UIClubItem final : public Component {
public:
    // Looks
    Ref<ImageView> bg, coloredPart, IcoImage;
    Ref<SceneObject> loadingObj, SelectedGO;
    Ref<Text> TfName, TfLevel, TfTerrain;
    Ref<ClipPlayer> LevelAnim;
    Ref<ClipPlayer> AnswerAnim;  // the whole card, when it has got better
    // Cards towards the next level
    Ref<SceneObject> expRoot;
    Ref<ImageView> ExpBar, ExpBarBg;
    Ref<Sprite> UpgradableBar, NotUpgradableBar;  // the bar when it is full, and until then
    Ref<Text> TfExp;
    Ref<ClipPlayer> ExpAnim;
    Ref<SceneObject> BarLightFX;  // sweeps over the bar when it has become full
    // Stats
    Ref<SceneObject> statsContainer;
    Ref<UIClubStatBar> statBarPower, statBarAccuracy, statBarGuideline;
    // The upgrade
    Ref<CanvasGroup> UpgradeGO;
    Ref<SceneObject> upgradeArrow;
    Ref<SceneObject> UpgradeFX;  // plays by itself when it is shown
    Ref<ClipPlayer> UpgradeBtnEnterAnim;
    Ref<Text> TfUpgradeButtonLabel, TfUpgradeButtonCost;
    Ref<ImageView> CurrencyIcon;
    // Marks
    Ref<SceneObject> LockedObj, EquippedObj, IsNewGO, rarityContainerPremium, rarityContainerVip, rarityContainerLegend, shadowGo;
    Ref<SceneObject> CollectionLockedObj;  // over a club that a collection still lacks
    bool paintsName = false;               // its letters instead of their outline
    Ref<Text> TfLockedLabel, TfUnlockLabel, TfEquippedLabel, TfNewLabel;
    Ref<Text> tfNewDeal;  // in place of the bar, on deals with a club that the player doesn't have yet
    Ref<RectPlace> TfEquippedBg, TfNewBg;
    std::vector<Ref<SceneObject>> ElementsToHideForCard;

    bool IsInShop = false;              // a tap on the club in the bag explains the stats
    bool IsSectionPlaceholder = false;  // never shows that it is equipped
    int IndexInScroller = 0;            // from 1

    Event<UIClubItem&> OnClick, OnUpgradeClick;

    // Set-ups
    /// With `usePrevExp`: the cards before the last ones came. `forceUnlocked` shows a club that isn't owned as it would be.
    void Setup(const ::Club& club, bool usePrevExp = false, bool forceUnlocked = false);
    /// As something that is for sale: without its stats and its upgrade.
    void SetupForDeal(const ::Club& club);
    /// After or before the other: the card lies on a reward card.
    void SetupForCard(ICardFace& card);
    /// The bag's place for a terrain that isn't open yet.
    void SetupForEquippedLocked(const ::Club& club);
    /// As one of those that somebody plays with, by its place in his bag; the player himself when there is no profile.
    void SetupForUserProfile(const ::Club& club, const golf::user_data* profile, int index);
    /// Nothing but its colours, while the profile that it belongs to is on its way.
    void ResetForPopup(const ::Club& club);
    /// As a piece of a collection: its level or its upgrade, and where to find it.
    void SetupForCollection(int itemId);
    void SetSelected(bool on);
    void RefreshStatus();

    ::Club* GetClub() const;
    int ClubId() const { return clubId; }

    // Movements
    /// Counts the cards up, one after the other.
    void AnimateExpFromPrevToCurrent();
    /// From those that the card shows, once it has finished what it is doing.
    void AnimateExpFromCurrentToActual();
    /// The upgrade was started on another card of the same club.
    void Signal_UpgradeClubRemote();
    bool IsBusy() const { return isUpgrading || isCounting; }
    /// From what the club could do at this level to what it can do now, one bar after the other.
    Routine GainStats(int levelBefore);
    Event<const std::string& /*its key, as "stat_power"*/> StatGains;

    void Signal_OnEquipRelease();
    void Signal_OnClubUpgradeRelease();
    void Signal_OnClubUpgradeInCollectionRelease();
    void Signal_OnCardLockedRelease();
    /// Common clubs aren't looked for in the shop.
    void Signal_OnCardLockedReleaseFromCollections();

    void OnFrame() override;
    void OnDisable() override;

private:
    void ShowLook(const ::Club& club, const UIClubRarityData& look);
    void SetIconImage(const ::Club& club);
    void ShowCards(int cards, int needed, bool isFull);
    void FillBar(float part);
    void SetupStats(const ::Club& club, bool forceUnlocked);
    void ShowMarks(const ::Club& club, bool isLocked);
    void ToggleUpgradeUi(const ::Club& club, bool canUpgrade, bool withEntry);
    /// Without anything that belongs to the player's own.
    void ShowElsewhere(const ::Club& club, int level, bool isUnlocked);
    void ShowInCollection(const ::Club& club, bool withEntry);
    static std::string LockedText(const ::Club& club);

    Routine AddExp(int from, int amount);
    Routine CountWhenIdle();
    void Upgrade(Routine (UIClubItem::*show)(int gems));
    Routine UpgradingClub(int gems);
    Routine UpgradingClubInCollection(int gems);
    void ShowUpgradeGemFeedback(int gems);

    int clubId = -1;
    int shownCards = 0;
    bool isForcedUnlocked = false;
    Ref<ICardFace> card;
    float iconTriedAt = -1;  // on the game's clock; -1 when it is there
    bool isUpgrading = false, isCounting = false;
    int gemsToShow = 0;  // of the running upgrade, until they fly
    RoutineHandle movement, countingLater;
};
