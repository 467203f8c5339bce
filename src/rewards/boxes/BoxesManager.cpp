#include "rewards/boxes/BoxesManager.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/GeneralValues.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/scene/DatabaseHandler.h"
#include "core/text/Translation.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Log.h"
#include "engine/time/Clocks.h"
#include "net/GameStatus.h"
#include "protocol/Boxes.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "rewards/BoxData.h"
#include "rewards/Delivery.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/WaitSign.h"
#include "ui/screens/UIManager.h"

using golf::req;

REGISTER(BoxesManager) {}

namespace {

const BoxesConfigurationHandler& Configs() {
    return *ConfigurationHandlers::Current().BoxesConfigs;
}

std::optional<BoxCategory> CategoryOf(int boxId) {
    if (const BoxConfig* box = Configs().GetBoxConfig(boxId)) return box->Category;
    if (const TimedBoxConfig* box = Configs().GetTimedBoxConfig(boxId)) return box->Category;
    return std::nullopt;
}

/// Boxes that are opened one after the other.
bool IsOpenedInTurn(BoxCategory category) {
    return category == BoxCategory::common || category == BoxCategory::premium || category == BoxCategory::vip ||
           category == BoxCategory::legendary;
}

void SortForOpening(std::vector<BoxCategory>& categories) {
    if (GeneralValues::GetIsBagOrderAscending())
        std::ranges::sort(categories, std::greater());
    else
        std::ranges::sort(categories);
}

std::shared_ptr<BoxItem> VideoCard() {
    auto card = BoxItem::Make(0, 1);
    card->type = BoxItem::video;
    return card;
}

}  // namespace

void BoxesManager::OnWake() {
    Manager::OnWake();
    AreTimedBoxesEnabled = true;
    ServeRoomsBelow<IBoxOwner>(this);
    ServeRoomsBelow<IBoxes>(this);
    if (ConfigurationManager* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.Add(this, &BoxesManager::TakeConfiguration);
}

/// Boxes that lie here cost what they cost now; a kind that is gone stays as it was.
void BoxesManager::TakeConfiguration() {
    for (std::optional<TimedBox>& box : slots)
        if (const TimedBoxConfig* config = box ? Configs().GetTimedBoxConfig(box->timedBoxConfig->ID) : nullptr)
            box->timedBoxConfig = config;
}

// Opening

void BoxesManager::ShowPage(BoxOpening opening) {
    auto* page = UIManager::Instance->Get<UIOpenBoxPage>();
    page->Prepare(opening);
    UIManager::Instance->Show(*page);
}

void BoxesManager::OpenBox(BoxCategory category, BoxOpening::FromPrizeSituation fromPrize, bool isGoldenChest, bool fromShop) {
    boxBought.clear();
    ShowPage({.category = category, .isGoldenChest = isGoldenChest, .FromPrize = fromPrize, .fromShop = fromShop});
}

void BoxesManager::OpenMultipleBox(bool fromShop) {
    if (const std::optional<BoxCategory> first = GetNextBoxCategory())
        ShowPage({.category = *first, .fromShop = fromShop, .isContinouosOpen = true});
}

void BoxesManager::OpenBoughtBox(int boxId, const std::string& screen) {
    boxBought.clear();
    ShowPage({.category = GetCategoryFromInt(boxId), .returnTo = screen});
}

void BoxesManager::OpenTimedBox() {
    const TimedBox* box = InSlot(currentSelectedSlot);
    if (!box) return;
    Start(TimedInputBlocking());
    ShowPage({.category = box->timedBoxConfig->Category, .timedBoxConfigRef = box->timedBoxConfig});
}

void BoxesManager::OpenPrizeBox(int boxId, BoxOpening::FromPrizeSituation fromPrize, Prizes contents, bool isVideoCardAvailable) {
    const std::optional<BoxCategory> category = CategoryOf(boxId);
    if (!category) {
        Log::Error("no box {} to open", boxId);
        return Delivery::CreditAll(contents);
    }
    ShowPage({.category = *category, .timedBoxConfigRef = Configs().GetTimedBoxConfig(boxId), .FromPrize = fromPrize});
    OnProgressiveChestResponse(std::move(contents), isVideoCardAvailable);
}

void BoxesManager::AddBoxBought(std::vector<BoxCategory> categories) {
    boxBought = std::move(categories);
    SortForOpening(boxBought);
}

std::optional<BoxCategory> BoxesManager::GetNextBoxCategory() {
    ownedBoxes.clear();
    for (const auto& [id, count] : boxes)
        if (const BoxConfig* config = Configs().GetBoxConfig(id); config && count > 0 && IsOpenedInTurn(config->Category))
            ownedBoxes.insert(ownedBoxes.end(), static_cast<size_t>(count), config->Category);
    SortForOpening(ownedBoxes);
    // One that the player is only told of now may have been opened already, among others.
    std::erase_if(boxBought, [this](BoxCategory bought) {
        const auto last = std::ranges::find(ownedBoxes | std::views::reverse, bought);
        if (last == ownedBoxes.rend()) return true;
        ownedBoxes.erase(std::next(last).base());
        return false;
    });
    ownedBoxes.insert(ownedBoxes.begin(), boxBought.begin(), boxBought.end());
    if (!boxBought.empty()) boxBought.erase(boxBought.begin());
    return ownedBoxes.empty() ? std::nullopt : std::optional(ownedBoxes.front());
}

std::optional<BoxCategory> BoxesManager::GetNextNextBoxCategory() const {
    return ownedBoxes.size() < 2 ? std::nullopt : std::optional(ownedBoxes[1]);
}

// Owned boxes

void BoxesManager::ResetBoxes() {
    boxes.clear();
}

void BoxesManager::AddBoxes(int id, int quantity) {
    boxes[id] += quantity;
}

int BoxesManager::GetBoxAmount(BoxCategory category) const {
    int amount = 0;
    for (const auto& [id, count] : boxes)
        if (const BoxConfig* config = Configs().GetBoxConfig(id); config && config->Category == category) amount += std::max(count, 0);
    return amount;
}

int BoxesManager::GetAllBoxesAmount() const {
    return GetBoxAmount() + GetBoxAmount(BoxCategory::legendary);
}

int BoxesManager::GetBoxAmount() const {
    return GetBoxAmount(BoxCategory::common) + GetBoxAmount(BoxCategory::premium) + GetBoxAmount(BoxCategory::vip);
}

// Slots

void BoxesManager::InitTimedBoxes(const std::vector<golf::user_timed_bag>& received, int speedUpSeconds) {
    slots = {};
    speedUpEnds = speedUpSeconds > 0 ? NativeTime::Now() + speedUpSeconds : 0;
    if (received.empty()) {
        AreTimedBoxesEnabled = false;
        return;
    }
    for (const golf::user_timed_bag& box : received) PutIntoSlot(box);
    OnTimedBoxStateChanged.Raise();
}

void BoxesManager::PutIntoSlot(const golf::user_timed_bag& received) {
    if (received.slot < 1 || received.slot > SlotCount) return Log::Warning("the server fills the timed box slot {}", received.slot);
    const int slot = received.slot - 1;
    std::optional<TimedBox>& place = slots[static_cast<size_t>(slot)];
    place.reset();
    if (received.status == golf::user_timed_bag::empty) return;
    const TimedBoxConfig* config = Configs().GetTimedBoxConfig(static_cast<int>(received.id));
    if (!config) return Log::Warning("the timed box {} isn't configured", received.id);

    place = TimedBox{.timedBoxConfig = config, .slotId = slot};
    if (received.status == golf::user_timed_bag::ready) place->state = TimedBox::ready;
    if (received.status == golf::user_timed_bag::waiting) Wait(*place, static_cast<int>(received.seconds_remaining));
}

void BoxesManager::Wait(TimedBox& box, int seconds) {
    box.state = seconds > 0 ? TimedBox::waiting : TimedBox::ready;
    box.remainingTimeReceived = seconds;
    box.readyAt = NativeTime::Now() + seconds;
}

bool BoxesManager::AddTimedBoxInSlot(const golf::user_timed_bag& box) {
    PutIntoSlot(box);
    return box.slot > 0 && InSlot(box.slot - 1);
}

void BoxesManager::RemoveTimedBoxFromSlot(int slot) {
    if (InSlot(slot)) slots[static_cast<size_t>(slot)].reset();
    if (currentSelectedSlot == slot) currentSelectedSlot = -1;
}

const TimedBox* BoxesManager::InSlot(int slot) const {
    if (slot < 0 || slot >= SlotCount) return nullptr;
    const std::optional<TimedBox>& box = slots[static_cast<size_t>(slot)];
    return box ? &*box : nullptr;
}

const TimedBox* BoxesManager::FindBox(TimedBox::TimedBoxState state) const {
    if (!AreTimedBoxesEnabled) return nullptr;
    for (const std::optional<TimedBox>& box : slots)
        if (box && box->state == state) return &*box;
    return nullptr;
}

const TimedBox* BoxesManager::GetTutorialTimedBox() const {
    if (!AreTimedBoxesEnabled) return nullptr;
    for (const std::optional<TimedBox>& box : slots)
        if (box && box->timedBoxConfig->Category == BoxCategory::tutorial) return &*box;
    return nullptr;
}

int BoxesManager::FullSlotsNumber() const {
    if (!AreTimedBoxesEnabled) return 0;
    return static_cast<int>(std::ranges::count_if(slots, [](const std::optional<TimedBox>& box) { return box.has_value(); }));
}

std::vector<IBoxes::Slot> BoxesManager::TimedBoxesSlots() const {
    if (!AreTimedBoxesEnabled) return {};
    std::vector<Slot> all;
    for (const std::optional<TimedBox>& box : slots)
        all.push_back(!box ? Slot::Empty : box->state == TimedBox::waiting ? Slot::Unlocking : Slot::Filled);
    return all;
}

// Time

float BoxesManager::CurrentOpeningTimedBoxTimer() const {
    const TimedBox* box = getCurrentOpeningTimedBox();
    if (!box) return -1;
    // The first second shows the whole time, the last one never shows 0.
    return std::min(static_cast<float>(box->remainingTimeReceived), static_cast<float>(box->readyAt - NativeTime::Now()) + 1);
}

float BoxesManager::TimeToOpeningTimedBox() const {
    const TimedBox* box = getCurrentOpeningTimedBox();
    return box ? static_cast<float>(box->readyAt - NativeTime::Now()) + 1 : -1;
}

float BoxesManager::ChestSpeedUpTimer() const {
    return speedUpEnds > 0 ? std::max(static_cast<float>(speedUpEnds - NativeTime::Now()), 0.0f) : 0;
}

float BoxesManager::GetChestSpeedupFactor() {
    return ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("chestSpeedupFactor", 0.5f);
}

int TimedBox::PriceToOpen() const {
    if (state == collected) return timedBoxConfig->MaxPriceToOpen();
    if (state == ready || timedBoxConfig->TimePerPrice == 0) return 0;
    const double left = std::max(readyAt - NativeTime::Now(), 0.0);
    return static_cast<int>(std::ceil(left * timedBoxConfig->OpenPricePerTime / timedBoxConfig->TimePerPrice));
}

void BoxesManager::OnFrame() {
    const double now = NativeTime::Now();
    bool hasChanged = false;
    for (std::optional<TimedBox>& box : slots)
        if (box && box->state == TimedBox::waiting && now >= box->readyAt) {
            box->state = TimedBox::ready;
            hasChanged = true;
        }
    if (speedUpEnds > 0 && now >= speedUpEnds) {
        speedUpEnds = 0;
        hasChanged = true;
    }
    if (hasChanged) OnTimedBoxStateChanged.Raise();
}

// Requests and answers

void BoxesManager::SendStartTimedBoxRequest(int slot) {
    if (starting.IsAwaited() || !InSlot(slot)) return;
    req request = golf::Message<req::start_timed_bag_for_slot_request>({.slot = slot + 1});
    starting = Question::Ask<req::start_timed_bag_for_slot_response>(std::move(request), this, [=, this](const auto& answer) {
        const auto* begun = answer.Success();
        if (!begun || !InSlot(slot)) return;
        const auto box = std::ranges::find(begun->user_timed_bags, slot + 1, &golf::user_timed_bag::slot);
        if (box == begun->user_timed_bags.end()) return Log::Error("the server doesn't say when the box in slot {} is ready", slot + 1);
        Wait(*slots[static_cast<size_t>(slot)], static_cast<int>(box->seconds_remaining));
        GameSounds::Play("reward_money_in");
        OnTimedBoxStateChanged.Raise();
    });
}

void BoxesManager::SendOpenWaitingTimedBoxRequest(int slot) {
    const TimedBox* box = InSlot(slot);
    if (!box) return;
    const int price = box->PriceToOpen();
    req request = golf::Message<req::open_timed_bag_for_product_request>({.slot = slot + 1});
    Question::Ask<req::open_timed_bag_for_product_response>(std::move(request), this, [=, this](const auto& answer) {
        if (!answer.Success()) return;
        const auto& paid = (*answer).user_info_update_data;  // the price falls with time: the server may have taken the next one
        PlayerData::Instance()->CurrenciesData->SpendHardCurrency(paid ? -paid->delta_amount : price, true);
        if (!InSlot(slot)) return;
        slots[static_cast<size_t>(slot)]->state = TimedBox::ready;
        PaidToOpen.Raise();
        OnTimedBoxStateChanged.Raise();
        if (!answer.wasInterrupted) OpenReadyBox(slot);
    });
    Start(TimedInputBlocking());
}

Routine BoxesManager::TimedInputBlocking() {
    constexpr double patience = 2;  // seconds
    const InputBlock untilTheBoxStands = InputBlock::Hold();
    WaitSign::Show();
    const double end = FrameTime::Now() + patience;
    while (FrameTime::Now() < end && !UIManager::Instance->Get<UIOpenBoxPage>()->IsShown()) co_await NextFrame();
}

void BoxesManager::OpenReadyBox(int slot) {
    const GameStatus* game = GameStatus::Instance();
    const UIManager& screens = *UIManager::Instance;
    const bool isElsewhere = (game && game->CurrentGameState() != GameStateTypes::Menu) || screens.FindShown("UIMatchmaking") ||
                             screens.FindShown("UIOpenBoxPage");
    if (isElsewhere) return;
    currentSelectedSlot = slot;
    OpenTimedBox();
}

void BoxesManager::RequestContents(const BoxOpening& opening) {
    if (opening.IsTimedBox()) return RequestTimedContents(currentSelectedSlot);
    using Type = golf::bag_request;
    const Type::bag_type type = opening.category == BoxCategory::premium ? Type::premium
                                : opening.category == BoxCategory::vip   ? Type::vip
                                                                         : Type::common;
    Question::Ask<req::bag_response>(golf::Message<req::bag_request>({.type = type, .page = Type::bags}), this,
                                     &BoxesManager::OnOpenBoxResponse);
}

void BoxesManager::OnOpenBoxResponse(const Question::Answer<golf::bag_response>& answer) {
    const auto* opened = answer.Success();
    if (!opened) return;
    ResetBoxes();
    for (const golf::product_info& product : opened->products)
        if (ProductIdsMapper::ProductIsBag(product.id) || ProductIdsMapper::ProductIsTimedBag(product.id))
            AddBoxes(product.id, product.quantity);
    TakeContents(Delivery(*answer).Take(opened->items_won));
}

void BoxesManager::RequestTimedContents(int slot) {
    req request = golf::Message<req::open_timed_bag_for_slot_request>({.slot = slot + 1});
    Question::Ask<req::open_timed_bag_for_slot_response>(std::move(request), this, [=, this](const auto& answer) {
        const auto* opened = answer.Success();
        if (!opened) return;
        RemoveTimedBoxFromSlot(slot);
        if (opened->user_timed_bags.size() == SlotCount)
            for (const golf::user_timed_bag& box : opened->user_timed_bags) PutIntoSlot(box);
        Prizes prizes = Delivery(*answer).Take(opened->items_won);
        if (opened->video_card_available) prizes.push_back(VideoCard());
        TakeContents(std::move(prizes));
    });
}

void BoxesManager::OnProgressiveChestResponse(Prizes contents, bool isVideoCardAvailable) {
    if (isVideoCardAvailable) contents.push_back(VideoCard());
    UIManager::Instance->Get<UIOpenBoxPage>()->ReceiveItemsEarlier(std::move(contents));
}

void BoxesManager::TakeContents(Prizes prizes) {
    UIOpenBoxPage* page = UIManager::Instance->Get<UIOpenBoxPage>();
    if (page->AwaitsContents()) return page->ReceivedItems(std::move(prizes));
    Delivery::CreditAll(prizes);
}

void BoxesManager::OnVideoAdsReward(const std::vector<golf::user_timed_bag>& received) {
    const int slot = currentSelectedSlot;
    const auto shortened = std::ranges::find(received, slot + 1, &golf::user_timed_bag::slot);
    if (!InSlot(slot) || shortened == received.end()) return;
    Wait(*slots[static_cast<size_t>(slot)], static_cast<int>(shortened->seconds_remaining));
    OnTimedBoxStateChanged.Raise();
    if (InSlot(slot)->state == TimedBox::ready) OpenReadyBox(slot);
}

Prizes BoxesManager::ParseItemsWon(const std::vector<golf::item_won>& items) {
    return Delivery::OfSessionState().Take(items);
}

// Looks

bool BoxesManager::IsBox(int id) {
    return CategoryOf(id).has_value();
}

BoxCategory BoxesManager::GetCategoryFromInt(int boxId) {
    const std::optional<BoxCategory> category = CategoryOf(boxId);
    Expect(category.has_value(), "no such box");
    return *category;
}

Sprite* BoxesManager::GetBoxSpriteFromInt(int boxId, bool isGolden) {
    const char* name = "sp_Close";
    switch (CategoryOf(boxId).value_or(BoxCategory::free)) {
        case BoxCategory::common: name = "sp_BoxCommon"; break;
        case BoxCategory::premium: name = "sp_BoxPremium"; break;
        case BoxCategory::vip: name = "sp_BoxVip"; break;
        case BoxCategory::timedCommon: name = "sp_BoxTimedCommon"; break;
        case BoxCategory::timedPremium: name = "sp_BoxTimedPremium"; break;
        case BoxCategory::timedVip: name = "sp_BoxTimedVip"; break;
        default: return Sprite::Find(name);
    }
    return Sprite::Find(name + std::string(isGolden ? "_golden" : ""));
}

std::string BoxesManager::GetChestStringNameFromInt(int boxId) {
    // The texts of the boxes in the shop are one step behind their categories.
    switch (CategoryOf(boxId).value_or(BoxCategory::free)) {
        case BoxCategory::common: return Translation::Text("chest_premium");
        case BoxCategory::premium: return Translation::Text("chest_champion");
        case BoxCategory::vip: return Translation::Text("chest_vip");
        case BoxCategory::timedCommon: return Translation::Text("timed_bag_timedcommon");
        case BoxCategory::timedPremium: return Translation::Text("timed_bag_timedpremium");
        case BoxCategory::timedVip: return Translation::Text("timed_bag_timedvip");
        default: return {};
    }
}

Sprite* BoxesManager::IconOf(const std::string& kind) const {
    const BoxData* box = DatabaseHandler::GetDatabaseOfType<BoxDatabase>().Get(kind);
    return box ? box->icon.Get() : nullptr;
}
