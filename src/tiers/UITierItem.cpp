#include "tiers/UITierItem.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/StageDownloadHelperConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "content/PackPictures.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "customization/screens/Views.h"
#include "engine/data/Numbers.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/doors/FriendRooms.h"
#include "net/GameStatus.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UITiersPage.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/screens/UIManager.h"

REGISTER(UITierItem) {
    FIELDS(TierSnap, TierLogo, ImgBg, ImgTierImageStroke, BgLock, BgDownloading, bgTicket, bgUnlock, downloadingProgress,
           downloadingProgressStroke, ImgBoxBgs, TfTitle, tfPrizeLabel, TfPrizeValue, TfOnlineLabel, TfOnlineValue, TfFeeLabel, TfFeeValue,
           TfNewHoles, tfDownloadingProgress, tfLoading, tfDownloadingErrorBtnLabel, tfLocked, tfComingSoon, txTicketCount, newHoleObj,
           content, downloadingRoot, downloadingErrorRoot, iconLoadingImages, descriptionRoot, lockedRoot, comingSoonGo, glowCard, GOTicket,
           unlockGO, fxUnlock, bgGradient, ShadowsList, comingSoonAlphaGroup, FeeCoverLine, anim, lockedGoAnimation, ticketAnim,
           flipForInfoClip, flipForPlayClip, isChallengeTierItem, unlockBeginTime, unlockEndTime, glowDelay);
    METHODS(Signal_OnBtTierRelease, Signal_OnLockedTierRelease, Signal_OnBtInfoRelease, Signal_OnBtBackToPlayRelease);
}

namespace {

constexpr double longestStandstill = 30;  // seconds without any progress, until a download counts as failed

/// The landscapes that a match of the tier may take place on.
std::vector<const EnvironmentConfig*> EnvironmentsOf(const TierConfig& tier) {
    std::vector<const EnvironmentConfig*> result;
    for (const EnvironmentConfig& environment : ConfigurationHandlers::Current().HolesConfigs->GetAllEnvs())
        if (tier.Environment <= 0 || environment.ID == tier.Environment) result.push_back(&environment);
    return result;
}

CourseContent::Holes GetHolesRequired(int envId) {
    CourseContent::Holes result;
    const int level = PlayerData::Instance()->ActivityDetails->Level();
    for (const HoleConfig* hole : ConfigurationHandlers::Current().StageDownloadHelperConfigs->GetHolesToDownloadForLevel(level))
        if (hole->EnvironemntId == envId) result.push_back(hole->ID);
    return result;
}

}  // namespace

const TierConfig* UITierItem::InternalTierConfig() const {
    return ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId);
}

bool UITierItem::HasFreeTickets() const {
    const TierConfig* tier = InternalTierConfig();
    return tier && PlayerData::Instance()->UserProducts->GetFreeTicketsAmount(tier->FreeTicketId) > 0;
}

bool UITierItem::IsComingSoon() const {
    const TierConfig* tier = InternalTierConfig();
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    return tier && tier->isComingSoonInChallenge && ((rooms && rooms->HasRoom()) || UIManager::Instance->FindShown("UIRoomPage"));
}

// What it shows

void UITierItem::Setup(int id) {
    PackPictures::Loaded.RemoveAll(this);
    CourseContent::OnDownloadFailed.RemoveAll(this);
    tierId = id;
    const TierConfig* tier = InternalTierConfig();
    if (!tier) return;

    SetupImages(*tier);
    const bool isComingSoon = IsComingSoon();
    Views::Show(comingSoonGo, isComingSoon);
    if (tfComingSoon) tfComingSoon->SetKey("tier_comingsoon");
    if (comingSoonAlphaGroup) comingSoonAlphaGroup->SetAlpha(isComingSoon ? 0.5f : 1);
    if (TfTitle) TfTitle->SetText(tier->GetTierName());
    if (isChallengeTierItem) return;

    for (const Ref<SceneObject>& part : {unlockGO, glowCard, downloadingRoot, downloadingErrorRoot, fxUnlock}) Views::Show(part, false);
    if (lockedGoAnimation) lockedGoAnimation->Reset();
    isDisplayingInfo = false;
    Views::Show(content, true);
    SetupColours(*tier);
    SetupTexts(*tier);
    SetupNewHoles();
    SetupLock(*tier);
    SetupTicket();
    const bool isDownloading =
        std::ranges::any_of(EnvironmentsOf(*tier), [](const EnvironmentConfig* land) { return CourseContent::AreDownloading(land->ID); });
    if (tier->Environment > 0 && isDownloading) ShowDownload();
    if (IsFirstUnlocked() && !TierChoice::isRematch) StartUnlocking();
}

void UITierItem::SetupColours(const TierConfig& tier) {
    Views::Paint(ImgBg, tier.HasBgGradient ? Color::white : tier.BgColor);
    Views::Paint(ImgTierImageStroke, tier.ImgStrokeColor);
    for (const Ref<ImageView>& box : {BgLock, BgDownloading, bgUnlock}) Views::Paint(box, tier.BgBoxColor);
    for (const Ref<ImageView>& box : ImgBoxBgs) Views::Paint(box, tier.BgBoxColor);
    for (const Ref<Outline>& shadow : ShadowsList) shadow->SetColor(tier.FontShadowColor);
    if (!bgGradient) return;
    if (tier.HasBgGradient)
        bgGradient->SetColors(tier.BgGradientStartColor, tier.BgGradientEndColor);
    else
        bgGradient->SetColors(Color::white, Color::white);
}

void UITierItem::SetupTexts(const TierConfig& tier) {
    Views::Write(TfPrizeValue, KDT::Core::StringUtils::FormatGroupSeparator(tier.GetPrize(0)));
    Views::Write(tfPrizeLabel, Translation::Text("tier_prize", {{"$", " "}}));
    if (tfLoading) tfLoading->SetKey("menu_downloading_new_levels");
    Views::Write(tfDownloadingErrorBtnLabel, Translation::Text("network_error_retry"));
    Views::Write(TfFeeLabel, Translation::Text("tier_fee") + ": ");
    Views::Write(TfFeeValue, KDT::Core::StringUtils::FormatGroupSeparator(tier.GetFee()));
    Views::Write(TfOnlineLabel, Translation::Text("tier_players_online") + ": ");
    Views::Write(TfOnlineValue, KDT::Core::StringUtils::FormatGroupSeparator(tier.GetTierDisplayPopulation()));
}

void UITierItem::SetupImages(const TierConfig& tier) {
    const bool isBuiltIn = tier.PackageName.empty();
    Sprite* logo = isBuiltIn ? Sprite::Find(tier.InternalTierLogoSpriteName) : PackPictures::TierLogo(tier.PackageName);
    Sprite* snap = isBuiltIn ? Sprite::Find(tier.InternalTierSnapSpriteName) : PackPictures::TierSnap(tier.PackageName);
    const bool isComing = !isBuiltIn && !logo;
    Views::Show(iconLoadingImages, isComing);
    for (const auto& [image, picture] : {std::pair(TierLogo, logo), std::pair(TierSnap, snap)}) {
        if (!image) continue;
        image->SetSprite(picture);
        image->Object().SetActive(picture != nullptr);
    }
    if (isComing) PackPictures::Loaded.Once(this, &UITierItem::OnPictureLoaded);
}

/// Pictures and tickets come in packs of their own.
void UITierItem::OnPictureLoaded(const std::string& pack) {
    const TierConfig* tier = InternalTierConfig();
    if (!tier) return;
    if (pack == tier->PackageName) SetupImages(*tier);
    if (bgTicket) bgTicket->SetSprite(TicketPicture(tier->FreeTicketId));
}

/// For a while after the tier got new holes; the session's start notes when that was.
void UITierItem::SetupNewHoles() {
    if (!newHoleObj) return;
    const std::string key = "time" + PlayerData::Instance()->Id() + std::to_string(tierId);
    const double announced = Numbers::ParseFraction(Settings::Player().GetText(key)).value_or(0);
    const double age = (static_cast<double>(WallClock::LocalTicks()) - announced) / static_cast<double>(WallClock::ticksPerSecond);
    newHoleObj->SetActive(announced > 0 && age < ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("newHolesBadgeTime", 0));
    if (TfNewHoles) TfNewHoles->SetKey("new_holes");
}

void UITierItem::SetupLock(const TierConfig& tier) {
    const bool isLocked = PlayerData::Instance()->TiersData->IsTierLocked(static_cast<uint32_t>(tierId));
    Views::Show(lockedRoot, isLocked);
    Views::Show(descriptionRoot, !isLocked);
    if (isLocked) Views::Write(tfLocked, Translation::Text("unlocks_at_level", {{"$1", std::to_string(tier.LevelLock)}}));
}

// Free tickets

Sprite* UITierItem::TicketPicture(int ticketId) {
    Sprite* own = PackPictures::FreeTicket(ticketId);
    return own ? own : Sprite::Find("sp_FreeTicket");
}

void UITierItem::SetupTicket() {
    Views::Show(GOTicket, false);
    Views::Show(FeeCoverLine, false);
    if (HasFreeTickets() && !IsFirstUnlocked()) SetFreeTicket(false);
}

void UITierItem::SetFreeTicket(bool playAnimation) {
    const TierConfig& tier = *InternalTierConfig();
    if (FeeCoverLine && TfFeeValue) {
        FeeCoverLine->SetWidth(std::min(TfFeeValue->PreferredWidth(), TfFeeValue->Place().Width()) + 10);
        FeeCoverLine->Object().SetActive(true);
    }
    Views::Write(txTicketCount, std::to_string(PlayerData::Instance()->UserProducts->GetFreeTicketsAmount(tier.FreeTicketId)));
    if (bgTicket) bgTicket->SetSprite(TicketPicture(tier.FreeTicketId));
    PackPictures::Loaded.Once(this, &UITierItem::OnPictureLoaded);
    Views::Show(GOTicket, true);
    if (!ticketAnim) return;
    ticketAnim->Reset();
    if (playAnimation) {
        ticketAnim->State()->speed = 1.25f;
        ticketAnim->Play();
        GameSounds::Play("popup_in");
    } else {
        ticketAnim->SampleAtNormalized({}, 1);
    }
}

// A tier that has just opened

bool UITierItem::IsFirstUnlocked() const {
    const TierConfig* tier = InternalTierConfig();
    const TiersData& tiers = *PlayerData::Instance()->TiersData;
    return tier && tiers.IsNewTierUnlocked() && tiers.GetFirstUnlockedTierId(tier->GameplayType) == tierId;
}

void UITierItem::StartUnlocking() {
    GameSounds::Play("reward_padlock");
    PlayerData::Instance()->TiersData->ShowedUnlockAnimation();
    Object().SetActive(true);
    unlocking = Start(Unlock());
    Start(GlowLater());
}

Routine UITierItem::Unlock() {
    InputBlock untilItIsOpen = InputBlock::Hold();
    Views::Show(unlockGO, true);
    Views::Show(descriptionRoot, true);
    Views::Show(lockedRoot, false);
    co_await Seconds(unlockBeginTime);
    Views::Show(fxUnlock, true);
    co_await Seconds(unlockEndTime);
    Views::Show(unlockGO, false);
    untilItIsOpen.Release();
    if (TierStarterKitsManager* kits = TierStarterKitsManager::Instance()) kits->OnTierVisit(tierId);
    if (HasFreeTickets()) SetFreeTicket(true);
}

Routine UITierItem::GlowLater() {
    Views::Show(glowCard, false);
    co_await Seconds(glowDelay);
    Views::Show(glowCard, true);
}

// Taps

void UITierItem::Signal_OnLockedTierRelease() {
    if (!lockedGoAnimation || lockedGoAnimation->IsPlaying()) return;
    GameSounds::Play("refused");
    lockedGoAnimation->Restart();
}

void UITierItem::Signal_OnBtInfoRelease() {
    if (anim) anim->Play(flipForInfoClip);
    isDisplayingInfo = true;
}

void UITierItem::Signal_OnBtBackToPlayRelease() {
    if (anim) anim->Play(flipForPlayClip);
    isDisplayingInfo = false;
}

void UITierItem::OnItemChanged(bool isCurrentlyActive) {
    if (!isCurrentlyActive && isDisplayingInfo) Signal_OnBtBackToPlayRelease();
}

void UITierItem::Signal_OnBtTierRelease() {
    if (!BtnsEnabled || unlocking || waitingForConfiguration) return;
    ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (configuration && configuration->CheckIfConfigHasChangedAndUpdateIfNeeded()) {
        waitingForConfiguration = Start(WaitForConfiguration());
        return;
    }
    if (configuration && !configuration->HasLastConfigDownloaded()) return;
    const TierConfig* tier = InternalTierConfig();
    if (!tier || (lockedRoot && lockedRoot->IsActiveSelf()) || CourseContent::AreBundlesChanged()) return;
    if (RequestContent(*tier))
        UITiersPage::OnBtPlayRelease(tierId);
    else
        ShowDownload();
}

Routine UITierItem::WaitForConfiguration() {
    while (!ConfigurationManager::Instance()->DataReady) co_await EndOfFrame();
    UIManager::Instance->Show<UITiersPage>();
}

// What the tier's matches need

bool UITierItem::RequestContent(const TierConfig& tier) const {
    bool isThere = true;
    for (const EnvironmentConfig* land : EnvironmentsOf(tier)) {
        if (land->DownloadRule == BundleDownloadRule::Local) continue;
        const CourseContent::Holes holes = GetHolesRequired(land->ID);
        if (CourseContent::AreDownloaded(land->ID, holes)) continue;
        CourseContent::StartDownload(land->ID, holes, false, true);
        isThere = false;
    }
    return isThere;
}

void UITierItem::ShowDownload() {
    const TierConfig& tier = *InternalTierConfig();
    Views::Paint(downloadingProgress, tier.BgColor);
    Views::Paint(downloadingProgressStroke, tier.BgColor);
    Views::Show(downloadingErrorRoot, false);
    Views::Show(downloadingRoot, true);
    if (downloadingProgress) downloadingProgress->SetFill(0);
    Views::Write(tfDownloadingProgress, "");
    bestProgress = 0;
    lastGain = FrameTime::Now();
    CourseContent::OnDownloadFailed.Once(this, &UITierItem::OnDownloadFailed);
}

void UITierItem::ShowDownloadProgress() {
    const std::vector<const EnvironmentConfig*> lands = EnvironmentsOf(*InternalTierConfig());
    float progress = 0;
    for (const EnvironmentConfig* land : lands)
        progress +=
            land->DownloadRule == BundleDownloadRule::Local ? 1 : CourseContent::DownloadProgress(land->ID, GetHolesRequired(land->ID));
    progress = lands.empty() ? 1 : progress / static_cast<float>(lands.size());
    if (downloadingProgress) downloadingProgress->SetFill(progress);
    Views::Write(tfDownloadingProgress, std::to_string(static_cast<int>(std::ceil(progress * 100))) + "%");
    if (progress >= 1) return Views::Show(downloadingRoot, false);
    if (progress > bestProgress) {
        bestProgress = progress;
        lastGain = FrameTime::Now();
    }
    if (FrameTime::Now() - lastGain > longestStandstill) ShowFailure();
}

/// It is still tried behind the scenes; a tap begins anew.
void UITierItem::ShowFailure() {
    Views::Show(downloadingRoot, false);
    Views::Show(downloadingErrorRoot, true);
}

/// Packs of a landscape begin with its name.
void UITierItem::OnDownloadFailed(const std::string& pack) {
    const bool isOurs = std::ranges::any_of(EnvironmentsOf(*InternalTierConfig()),
                                            [&](const EnvironmentConfig* land) { return pack.starts_with(land->SceneName); });
    if (isOurs) ShowFailure();
}

void UITierItem::OnFrame() {
    if (downloadingRoot && downloadingRoot->IsActive()) ShowDownloadProgress();
}
