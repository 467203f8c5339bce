#include "rewards/cards/UICardsSpawnPage.h"

#include <algorithm>

#include "config/TerrainType.h"
#include "core/utils/GameUtils.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/objects/Layout.h"
#include "gameplay/course/StageManager.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Notices.h"
#include "net/GameStatus.h"
#include "presentation/UICamera3DManager.h"
#include "rewards/Delivery.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UICardsSpawnPage, UIPage) {
    FIELDS(card);
}

namespace {
constexpr int mostPlaces = 5;  // that a layout has
}

bool UICardsSpawnPage::IsInLuckyShot() {
    return GameStatus::Is(GameStateTypes::PlayingLuckyShot);
}

UICardsSpawnPage* UICardsSpawnPage::Current() {
    for (const Ref<UIObject>& screen : UIManager::Instance->GetAllActiveObjects())
        if (auto* page = dynamic_cast<UICardsSpawnPage*>(screen.Get())) return page;
    return nullptr;
}

// Coming and going

void UICardsSpawnPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    if (!lightSettings) lightSettings = Lighting::Current();
    if (StageManager* stage = StageManager::Instance()) stage->SetDefaultLightingSettings();

    UIManager& screens = *UIManager::Instance;
    screens.HideAll<UISharedBackground>();
    screens.Hide<UIFooter>();
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.EnableCurrencyButtons(false);
    INotices::SetFriendsPaused(true);
    RememberEquipment();
    EnterScene();
}

void UICardsSpawnPage::InvokeHideEnd() {
    UIPage::InvokeHideEnd();
    CreditPrizes();
    ClearEquipTokens();
    if (lightSettings) Lighting::Current() = *lightSettings;
    lightSettings.reset();
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->OnMain();
    INotices::SetFriendsPaused(IsInLuckyShot());
    UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
}

void UICardsSpawnPage::CreditPrizes() {
    Delivery::CreditAll(m_kReceivedItems);
}

void UICardsSpawnPage::RememberEquipment() {
    const PlayerCustomizationDataManager* worn = PlayerCustomizationDataManager::Instance();
    if (!worn) return;
    if (worn->BallItems) ballItemsOnEnter = worn->BallItems->GetEquippedItems();
    if (worn->Clubs) clubsOnEnter = worn->Clubs->GetEquippedItems();
}

Club* UICardsSpawnPage::GetClubOnEnter(TerrainType terrain) const {
    ClubsManager* clubs = ClubsManager::Instance();
    if (!clubs) return nullptr;
    for (int id : clubsOnEnter)
        if (Club* club = clubs->GetClub(id); club && club->Terrain() == terrain) return club;
    return nullptr;
}

int UICardsSpawnPage::ItemOnEnter(int typeId) const {
    const auto* catalogue = CharacterCustomizationManager::Instance();
    if (!catalogue) return 0;
    for (int id : ballItemsOnEnter)
        if (const CustomizationItemData* item = catalogue->GetCustomizationItem(id); item && item->Type && item->Type->ID == typeId)
            return id;
    return 0;
}

// Cards

void UICardsSpawnPage::UseLayout(int count) {
    places.clear();
    const int layout = std::clamp(count, 0, mostPlaces);
    const SceneObject* group = CardsPositions->Find("_" + std::to_string(layout) + "Card");
    Expect(group != nullptr, "no places for so many cards");
    for (SceneObject* place : group->Children()) places.emplace_back(place);
}

void UICardsSpawnPage::RetrieveTokensSpawnPositions() {
    currrentSpawnSetup = DefineSpawnSetup();
    tokenShownCount = 0;
    UseLayout(currrentSpawnSetup);
}

UICard* UICardsSpawnPage::SpawnCard(SceneObject& from) {
    if (cards.size() >= places.size()) return nullptr;
    SceneObject* object = Layout::Create(card, CardsRoot.Get());
    UICard* made = object ? object->Get<UICard>() : nullptr;
    Expect(made != nullptr, "the layout of a card has no UICard");
    object->SetLayerInChildren(CardsRoot->layer);
    object->SetPosition(from.Position());
    made->CanRevealEffectBefore = canRevealEffectBefore;
    made->Initialize(*places[cards.size()], *this, GetDefaultRarityType());
    GameSounds::Play("menu_card_out");
    cards.emplace_back(made);
    return made;
}

void UICardsSpawnPage::LayOut(SceneObject& from) {
    Prizes shuffled = m_kReceivedItems;
    while (cards.size() > shuffled.size()) {
        cards.back()->DestroyWithEffect();
        cards.pop_back();
    }
    if (shuffled.empty()) return;
    UseLayout(static_cast<int>(shuffled.size()));
    GameUtils::Shuffle(shuffled);
    if (shuffled.size() > places.size()) shuffled.resize(places.size());  // the others are credited without a card
    currrentSpawnSetup = static_cast<int>(shuffled.size());
    for (size_t i = 0; i < shuffled.size(); i++) {
        if (i >= cards.size()) SpawnCard(from);
        UICard& next = *cards[i];
        next.ChangeDest(*places[i]);
        const std::shared_ptr<BoxItem>& prize = shuffled[i];
        if (prize->type == BoxItem::video)
            next.SetupForVideoAds(prize);
        else
            next.Setup(prize->duplicateItem ? prize->duplicateItem : prize);
    }
}

std::shared_ptr<BoxItem> UICardsSpawnPage::PrizeInPlaceOf(const BoxItem& duplicate) const {
    const auto prize = std::ranges::find(m_kReceivedItems, duplicate.swapItem, [](const auto& item) { return item.get(); });
    Expect(prize != m_kReceivedItems.end(), "a duplicate without what came in its place");
    return *prize;
}

void UICardsSpawnPage::ClearEquipTokens() {
    for (const Ref<UICard>& each : cards)
        if (each) each->Object().DestroyNow();
    cards.clear();
    m_kReceivedItems.clear();
    tokenShownCount = 0;
}

float UICardsSpawnPage::DestroyCards() {
    constexpr float between = 0.15f;
    float delay = 0;
    for (const Ref<UICard>& each : cards) {
        if (each) each->DestroyWithEffect(delay);
        delay += between;
    }
    return delay;
}

void UICardsSpawnPage::TapCards() {
    for (const Ref<UICard>& next : cards) {
        if (!next || next->HasStartedCollecting() || next->IsVideoCard()) continue;
        if (!next->IsInPosition()) return HurryCards();
        return next->OnTokenClick();
    }
}

void UICardsSpawnPage::HurryCards() {
    for (const Ref<UICard>& each : cards)
        if (each) each->Hurry();
}

Routine UICardsSpawnPage::TurnCards() {
    constexpr float between = 0.16f;
    HurryCards();
    for (const Ref<UICard>& next : std::vector(cards)) {
        if (!next || next->HasStartedCollecting() || next->IsVideoCard()) continue;
        while (next && !next->IsInPosition()) co_await NextFrame();
        if (next) next->Turn();
        co_await Seconds(between);
    }
}

void UICardsSpawnPage::RefreshCards() {
    for (const Ref<UICard>& each : cards)
        if (each) each->Refresh();
}

void UICardsSpawnPage::OnEquipTokenShown(UICard&) {
    if (++tokenShownCount >= currrentSpawnSetup) OnAllTokensShown();
}

bool UICardsSpawnPage::AreAllTokensReady() const {
    return std::ranges::all_of(cards, [](const Ref<UICard>& each) { return each && each->IsInPosition() && each->DataReceived(); });
}

bool UICardsSpawnPage::AreAllTokensShownForBackBtn() const {
    return std::ranges::all_of(cards, [](const Ref<UICard>& each) { return each && (each->IsShown() || each->IsVideoCard()); });
}

UICard* UICardsSpawnPage::VideoCard() const {
    const auto found = std::ranges::find_if(cards, [](const Ref<UICard>& each) { return each && each->IsVideoCard(); });
    return found == cards.end() ? nullptr : found->Get();
}
