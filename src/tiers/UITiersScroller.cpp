#include "tiers/UITiersScroller.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/doors/FriendRooms.h"
#include "net/GameStatus.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UIStarterKitBt.h"
#include "tiers/UITierItem.h"
#include "tiers/UITiersPage.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UITiersScroller) {
    FIELDS(card, scrollerController, btScrollLeft, btScrollRight, canvasBtnLeft, canvasBtnRight, btStarterKit, AlphaArrowSpeed);
    METHODS(Signal_OnActualItemChanged, Signal_OnLeftRelease, Signal_OnRightRelease);
}

static std::string LastIndexKey(std::string_view gameplayType) {
    return PlayerData::Instance()->Id() + "_LastTierIndex_" + std::string(gameplayType);
}

// Cards

void UITiersScroller::InitScroller(const RecordTable<int, TierConfig>& data, GameplayTypes validGameplay, int forcedIndex) {
    isInRoom = false;
    MakeCards(data, validGameplay);
    playerPrefID = LastIndexKey(Name(GameStatus::Instance()->SelectedGameplayType));
    Begin(StartIndex(forcedIndex));
}

void UITiersScroller::InitForRoom(const RecordTable<int, TierConfig>& data, GameplayTypes validGameplay, int tierId) {
    isInRoom = true;
    MakeCards(data, validGameplay);
    const auto own = std::ranges::find(scrollerEntries, tierId);
    Begin(own == scrollerEntries.end() ? 0 : static_cast<int>(own - scrollerEntries.begin()));
}

void UITiersScroller::MakeCards(const RecordTable<int, TierConfig>& data, GameplayTypes validGameplay) {
    Reset();
    std::vector<const TierConfig*> tiers;
    for (const TierConfig& tier : data)
        if (tier.GameplayType == validGameplay && (!isInRoom || tier.AvailableForChallenge)) tiers.push_back(&tier);
    std::ranges::stable_sort(tiers, {}, &TierConfig::ScrollIdx);

    for (const TierConfig* tier : tiers) {
        scrollerEntries.push_back(tier->ID);
        SceneObject* object = Layout::Create(card, &scrollerController->scrollerContent->Object());
        Expect(object != nullptr, "tier cards have no layout");
        object->Get<UITierItem>()->Setup(tier->ID);
    }
    scrollerController->Init(static_cast<int>(tiers.size()));
}

void UITiersScroller::Begin(int index) {
    if (scrollerEntries.empty()) return;
    const int last = static_cast<int>(scrollerEntries.size()) - 1;
    scrollerController->SetScrollActualItemIdx(std::clamp(index, 0, last));
    constexpr float beyond = 0.45f;  // of a card
    scrollerController->SetupMinMaxDragIdx(-beyond, std::max(beyond, static_cast<float>(last) + beyond));
    scrollerInitialized = true;
}

void UITiersScroller::MoveTo(int tierId) {
    const auto own = std::ranges::find(scrollerEntries, tierId);
    const int index = static_cast<int>(own - scrollerEntries.begin());
    if (own != scrollerEntries.end() && index != actualItemIdx) scrollerController->SetScrollActualItemIdx(index);
}

int UITiersScroller::StartIndex(int forcedIndex) const {
    const auto forced = std::ranges::find(scrollerEntries, TierChoice::ForceToTierId);
    if (forced != scrollerEntries.end()) {
        const int index = static_cast<int>(forced - scrollerEntries.begin());
        for (GameplayTypes type : {GameplayTypes::rush, GameplayTypes::standard})
            Settings::Player().SetInt(LastIndexKey(Name(type)), index);
        return index;
    }
    return forcedIndex > 0 ? forcedIndex : ReadLastScrollerIdx();
}

int UITiersScroller::ReadLastScrollerIdx() const {
    return Settings::Player().GetInt(playerPrefID);
}

const TierConfig* UITiersScroller::GetActualTierConfig() const {
    if (actualItemIdx < 0 || actualItemIdx >= static_cast<int>(scrollerEntries.size())) return nullptr;
    return ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(scrollerEntries[static_cast<size_t>(actualItemIdx)]);
}

std::vector<UITierItem*> UITiersScroller::Cards() const {
    return scrollerController->scrollerContent->Object().GetAllInChildren<UITierItem>(true);
}

void UITiersScroller::ShowTickets() {
    for (UITierItem* item : Cards()) item->SetupTicket();
}

void UITiersScroller::Reset() {
    for (UITierItem* item : Cards()) item->Object().DestroyNow();
    scrollerController->ClearPool();
    scrollerEntries.clear();
    actualItemIdx = -1;
    starterKitBtnVisible = scrollerInitialized = false;
}

void UITiersScroller::OnInvokeHideEnd() {
    if (btStarterKit) btStarterKit->OnInvokeHideEnd();
    starterKitBtnVisible = false;
}

// The one in the middle

void UITiersScroller::Signal_OnActualItemChanged(int idx) {
    if (idx < 0 || idx >= static_cast<int>(scrollerEntries.size())) return;
    actualItemIdx = idx;
    const int tierId = scrollerEntries[static_cast<size_t>(idx)];
    if (btScrollLeft) btScrollLeft->SetActive(idx > 0);
    if (btScrollRight) btScrollRight->SetActive(idx + 1 < static_cast<int>(scrollerEntries.size()));
    for (UITierItem* item : Cards()) {
        const bool isActual = item->TierId() == tierId;
        item->BtnsEnabled = isActual && !item->IsComingSoon();
        item->OnItemChanged(isActual);
    }
    if (isInRoom) return;
    if (TierStarterKitsManager* kits = TierStarterKitsManager::Instance()) kits->OnTierVisit(tierId);
    if (!scrollerInitialized) return;
    TierChoice::ForceToTierId = tierId;
    Settings::Player().SetInt(playerPrefID, idx);
}

bool UITiersScroller::MayTurn() {
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    return UIManager::IsInputValid() && !(rooms && rooms->IsHostAndWaitingForMatch());
}

void UITiersScroller::Signal_OnLeftRelease() {
    if (!MayTurn()) return;
    GameSounds::Play("click");
    scrollerController->GoToPrevious();
}

void UITiersScroller::Signal_OnRightRelease() {
    if (!MayTurn()) return;
    GameSounds::Play("click");
    scrollerController->GoToNext();
}

// Each frame

void UITiersScroller::OnFrame() {
    if (actualItemIdx < 0) return;
    MoveArrows(FrameTime::Delta());
    UpdateStarterKit();
}

void UITiersScroller::MoveArrows(float seconds) {
    const float change = (scrollerController->IsMoving() ? -1 : 1) * AlphaArrowSpeed * seconds;
    for (const Ref<CanvasGroup>& arrow : {canvasBtnLeft, canvasBtnRight})
        if (arrow) arrow->SetAlpha(arrow->Alpha() + change);
}

/// The button of the kit comes when a card rests in the middle, and goes when it leaves. Units, and units a second.
void UITiersScroller::UpdateStarterKit() {
    if (!btStarterKit) return;
    constexpr float comesWithin = 30, staysWithin = 50, slow = 1500;
    const float place = scrollerController->IdxToLocalPosition(static_cast<float>(actualItemIdx)).x;
    const float distance = std::abs(place + scrollerController->scrollerContent->AnchoredPosition().x);
    const bool isSlow = scrollerController->IsDragging() || scrollerController->Speed() < slow;
    starterKitBtnVisible = distance < staysWithin && (starterKitBtnVisible || (distance < comesWithin && isSlow));
    btStarterKit->Setup(starterKitBtnVisible, GetActualTierConfig());
    if (UITiersPage* page = Object().GetInParents<UITiersPage>()) page->NotifyStarterKitBtnVisibility(starterKitBtnVisible);
}
