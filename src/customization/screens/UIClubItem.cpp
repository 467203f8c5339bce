#include "customization/screens/UIClubItem.h"

#include <algorithm>

#include "config/TerrainType.h"
#include "config/player/PlayerData.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "core/time/TimeManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "customization/screens/UIClubRarityData.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/UIPopupInfoStats.h"
#include "customization/screens/Views.h"
#include "menu/UIHeader.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIClubItem) {
    FIELDS(bg, coloredPart, IcoImage, loadingObj, SelectedGO, TfName, TfLevel, TfTerrain, LevelAnim, AnswerAnim, expRoot, ExpBar, ExpBarBg,
           UpgradableBar, NotUpgradableBar, TfExp, ExpAnim, BarLightFX, statsContainer, statBarPower, statBarAccuracy, statBarGuideline,
           UpgradeGO, upgradeArrow, UpgradeBtnEnterAnim, TfUpgradeButtonLabel, TfUpgradeButtonCost, CurrencyIcon, UpgradeFX, LockedObj,
           EquippedObj, IsNewGO, rarityContainerPremium, rarityContainerVip, rarityContainerLegend, shadowGo, CollectionLockedObj,
           tfNewDeal, TfLockedLabel, TfUnlockLabel, TfEquippedLabel, TfNewLabel, TfEquippedBg, TfNewBg, ElementsToHideForCard,
           IsSectionPlaceholder, paintsName);
    METHODS(Signal_OnEquipRelease, Signal_OnClubUpgradeRelease, Signal_OnClubUpgradeInCollectionRelease, Signal_OnCardLockedRelease,
            Signal_OnCardLockedReleaseFromCollections);
}

namespace {

constexpr float iconRetry = 1;  // seconds until it is looked for again
constexpr uint64_t million = 1'000'000;

std::string PriceText(int price) {
    using namespace KDT::Core::StringUtils;
    return static_cast<uint64_t>(price) < million ? FormatGroupSeparator(price) : FormatGroupSeparatorMK(price, "");
}

bool IsNew(const Club& club) {
    const PlayerData* player = PlayerData::Instance();
    return player && player->UserProducts->IsNewItem(club.ID()) && !ClubsManager::Instance()->IsEquipped(club.ID());
}

}  // namespace

::Club* UIClubItem::GetClub() const {
    ClubsManager* clubs = ClubsManager::Instance();
    return clubs && clubId >= 0 ? clubs->GetClub(clubId) : nullptr;
}

// Set-ups

void UIClubItem::Setup(const ::Club& shown, bool usePrevExp, bool forceUnlocked) {
    movement.Stop();
    OnDisable();
    clubId = shown.ID();
    isForcedUnlocked = forceUnlocked;
    const ::Club& club = *GetClub();
    const bool isUnlocked = forceUnlocked || card || (club.IsOwned() && ClubsManager::Instance()->IsClubTypeUnlocked(club.Terrain()));

    ShowLook(club, UIClubRarityData::Of(club));
    Views::Show(UpgradeFX, false);
    const bool isFull = club.Level >= club.MaxLevel();
    ShowCards(club.getQuantity(usePrevExp), club.getQuantityForTheNextLevel(club.Level < 1 && forceUnlocked ? 1 : 0), isFull);
    Views::Write(TfLevel, std::to_string(std::max(club.Level, 1)));
    Views::Show(LevelAnim, isUnlocked);
    SetupStats(club, forceUnlocked);
    ShowMarks(club, !isUnlocked);
    ToggleUpgradeUi(club, isUnlocked && !isFull && club.CanLevelUp() && !usePrevExp && !ClubsManager::Instance()->IsUpgrading(clubId),
                    false);
    if (!tfNewDeal) return;
    Views::Show(tfNewDeal, !club.IsOwned());
    Views::Write(tfNewDeal, Translation::Text("label_new"));
    Views::Show(expRoot, club.IsOwned());
}

void UIClubItem::SetupForDeal(const ::Club& club) {
    Setup(club, false, true);
    Views::Show(statsContainer, false);
    ToggleUpgradeUi(club, false, false);
    Views::Show(expRoot, club.IsOwned() || !tfNewDeal);
}

void UIClubItem::RefreshStatus() {
    if (const ::Club* club = GetClub()) Setup(*club, false, isForcedUnlocked);
}

void UIClubItem::SetupForCard(ICardFace& face) {
    card = &face;
    Views::Show(LockedObj, false);
    for (const Ref<SceneObject>& element : ElementsToHideForCard) Views::Show(element, false);
    Object().SetLocalRotation({});
    Object().SetLocalScale({0.78f, 0.785f, 1.2f});
    RectPlace::Of(Object()).SetPivot({0.5f, 0.5f});
    RectPlace::Of(Object()).SetAnchoredPosition({0, 0});
    Views::Show(shadowGo, UIManager::Instance && UIManager::Instance->IsActiveInScene<UICustomizationTabsPage>());
}

void UIClubItem::SetupForEquippedLocked(const ::Club& club) {
    Setup(club);
    Views::Write(TfName, "");
    Views::Show(IcoImage, false);
    Views::Show(LevelAnim, false);
    ShowMarks(club, true);
    Views::Write(TfLockedLabel, Translation::Text("menu_locked"));
}

void UIClubItem::SetSelected(bool on) {
    Views::Show(SelectedGO, on);
}

// Parts

void UIClubItem::ShowLook(const ::Club& club, const UIClubRarityData& look) {
    using Rarity = CustomizationItemRarity;
    if (look.BgSprite) Views::SetSprite(bg, look.BgSprite.Get());
    Views::Paint(coloredPart, look.TopAngleColor);
    Views::Paint(ExpBarBg, look.EmptyBarColor);
    Views::PaintOutline(TfExp, look.ExpOutlineColor);
    Views::Paint(TfLockedLabel, look.LockedTextColor);
    Views::Paint(TfUnlockLabel, look.LockedTextColor);
    Views::PaintOutline(TfName, look.TitleOutline);
    if (paintsName) Views::Paint(TfName, look.TitleOutline);
    Views::Write(TfName, Translation::Text(club.Config->Tag + "_name"));
    Views::Write(TfTerrain, Translation::Text(Utf8::Lower(std::string(::Name(club.Terrain()))) + "_terrain_type"));
    Views::Show(rarityContainerPremium, club.Config->Rarity == Rarity::premium);
    Views::Show(rarityContainerVip, club.Config->Rarity == Rarity::vip);
    Views::Show(rarityContainerLegend, club.Config->Rarity == Rarity::legendary);
    SetIconImage(club);
}

void UIClubItem::SetIconImage(const ::Club& club) {
    if (!IcoImage) return;
    Sprite* icon = club.GetClubIconForUi();
    iconTriedAt = icon ? -1 : static_cast<float>(TimeManager::time());
    Views::Show(IcoImage, true);
    IcoImage->SetSprite(icon);
    IcoImage->SetAlpha(icon ? 1 : 0);
    Views::Show(loadingObj, !icon);
}

void UIClubItem::OnFrame() {
    if (iconTriedAt >= 0 && TimeManager::time() - iconTriedAt > iconRetry)
        if (const ::Club* club = GetClub()) SetIconImage(*club);
}

void UIClubItem::ShowCards(int cards, int needed, bool isFull) {
    shownCards = cards;
    Views::Write(TfExp, isFull ? Translation::Text("stats_max") : std::to_string(std::max(cards, 0)) + "/" + std::to_string(needed));
    FillBar(isFull || needed <= 0 ? 1 : static_cast<float>(cards) / static_cast<float>(needed));
}

void UIClubItem::FillBar(float part) {
    if (!ExpBar) return;
    ExpBar->SetFill(std::clamp(part, 0.0f, 1.0f));
    const Ref<Sprite>& sprite = part >= 1 ? UpgradableBar : NotUpgradableBar;
    if (sprite) ExpBar->SetSprite(sprite.Get());
}

void UIClubItem::SetupStats(const ::Club& club, bool forceUnlocked) {
    if (!statsContainer) return;
    const UIClubRarityData& look = UIClubRarityData::Of(club);
    const int extra = club.Level < 1 && forceUnlocked ? 1 : 0;
    if (statBarPower) statBarPower->Setup(look, "stat_power", club.GetPowerLevel(extra));
    if (statBarAccuracy) statBarAccuracy->Setup(look, "stat_accuracy", club.GetAccuracyLevel(extra));
    if (statBarGuideline) statBarGuideline->Setup(look, "stat_guideline", club.GetGuidelineLevel(extra));
}

void UIClubItem::ShowMarks(const ::Club& club, bool isLocked) {
    Views::Show(IsNewGO, !isLocked && IsNew(club));
    Views::WriteOnPlate(TfNewLabel, TfNewBg, Translation::Text("label_new"));
    Views::Show(EquippedObj, !isLocked && !IsSectionPlaceholder && ClubsManager::Instance()->IsEquipped(club.ID()));
    Views::WriteOnPlate(TfEquippedLabel, TfEquippedBg, Translation::Text("item_equipped"));

    Views::Show(LockedObj, isLocked);
    Views::Show(statsContainer, !isLocked);
    Views::Show(expRoot, !isLocked);
    if (!isLocked) return;
    // A closed terrain is named first; in an open one the club itself has to be found.
    const bool isTerrainOpen = ClubsManager::Instance()->IsClubTypeUnlocked(club.Terrain());
    Views::Write(TfLockedLabel, isTerrainOpen ? "" : LockedText(club));
    Views::Write(TfUnlockLabel, isTerrainOpen ? Translation::Text(Views::WhereToFind(club.Config->SpecialCollectionTag)) : "");
}

std::string UIClubItem::LockedText(const ::Club& club) {
    const std::string place = Utf8::Lower(std::string(::Name(club.Terrain())));
    return Translation::Text(place + "_locked_" + (club.Config->MinTierUnlockClient < 2 ? "1" : "2"));
}

void UIClubItem::ToggleUpgradeUi(const ::Club& club, bool canUpgrade, bool withEntry) {
    Views::Show(UpgradeGO, canUpgrade);
    Views::Show(upgradeArrow, canUpgrade);
    if (upgradeArrow) upgradeArrow->SetLocalScale({1, 1, 1});
    auto blink = [&](const Ref<UIClubStatBar>& bar, int level, int next) {
        if (bar) bar->ToggleAnimation(canUpgrade && UpgradeGO, level, next);  // only where it can be had
    };
    blink(statBarPower, club.GetPowerLevel(), club.GetPowerLevel(1));
    blink(statBarAccuracy, club.GetAccuracyLevel(), club.GetAccuracyLevel(1));
    blink(statBarGuideline, club.GetGuidelineLevel(), club.GetGuidelineLevel(1));
    if (!canUpgrade || !UpgradeGO) return;
    Views::Show(expRoot, false);
    Views::Write(TfUpgradeButtonLabel, Translation::Text("stat_upgrade"));
    Views::Write(TfUpgradeButtonCost, PriceText(club.UpgradeCost()));
    Views::SetSprite(CurrencyIcon, Sprite::Find(club.CostsHardCurrency() ? "sp_HardCurrency_1" : "sp_SoftCurrency_1"));
    if (!withEntry) return;
    GameSounds::Play("menu_stats_upgrade_ready");
    if (UpgradeBtnEnterAnim) UpgradeBtnEnterAnim->Restart("upgrade_show");
}

// Taps

void UIClubItem::Signal_OnEquipRelease() {
    const ::Club* club = GetClub();
    if (!club || !club->IsOwned() || UICustomizationTabsPage::ActiveAnimations > 0) return;
    ClubsManager& clubs = *ClubsManager::Instance();
    UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
    GameSounds::Play("click");
    if (card) {
        CustomizationDataHolder::EquipFromCardItem = true;
        const ::Club* before = card->GetClubOnEnter(club->Terrain());
        if (!clubs.IsEquipped(clubId))
            clubs.EquipClub(clubId);
        else if (before && before->ID() != clubId)
            clubs.EquipClub(before->ID());
        else
            clubs.UnequipClub(clubId);
        card->OnEquipRelease();
    } else if (IsInShop && clubs.IsEquipped(clubId)) {
        UIManager::Instance->Show<UIPopupInfoStats>();
    }
    OnClick.Raise(*this);
    PlayerData::Instance()->UserProducts->UpdateNewItems(clubId);
    RefreshStatus();
}

void UIClubItem::Signal_OnClubUpgradeRelease() {
    Upgrade(&UIClubItem::UpgradingClub);
}
void UIClubItem::Signal_OnClubUpgradeInCollectionRelease() {
    Upgrade(&UIClubItem::UpgradingClubInCollection);
}

void UIClubItem::Upgrade(Routine (UIClubItem::*show)(int gems)) {
    ::Club* club = GetClub();
    ClubsManager& clubs = *ClubsManager::Instance();
    if (!club || isUpgrading || !club->CanLevelUp() || club->Level >= club->MaxLevel() || clubs.IsUpgrading(clubId)) return;
    const CostData::CurrencyTypes currency = club->CostsHardCurrency() ? CostData::HardCurrency : CostData::SoftCurrency;
    if (!PlayerData::Instance()->CurrenciesData->CanAfford(currency, club->UpgradeCost()))
        return UIManager::Instance->Get<UIHeader>()->GoToShopFor(currency);
    const int gems = clubs.GemsForUpgrade(*club);
    if (!clubs.SendUpgradeItem(*club)) return;
    GameSounds::Play("menu_stats_upgrade_pressed");
    movement.Stop();
    movement = Start((this->*show)(gems));
    OnUpgradeClick.Raise(*this);
}

/// To the boxes that it can be found in.
void UIClubItem::Signal_OnCardLockedRelease() {
    Views::LookInBoxes();
}
