#include "config/player/UserProducts.h"

#include <algorithm>

#include "config/RoomsAbove.h"
#include "config/document/CellText.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/data/Numbers.h"
#include "engine/storage/Settings.h"
#include "protocol/Request.h"

namespace {

using Ids = ProductIdsMapper;

constexpr const char* foundOrderKey = "_found_order_";
constexpr const char* nextFoundOrderKey = "_found_order_max_";

std::string NewItemsKey() {
    const PlayerData* player = PlayerData::Instance();
    return (player ? player->Id() : "") + "_" + "_new_items_";
}

bool IsKeptHere(int id) {
    return Ids::ProductIsCustomizationItem(id) || Ids::ProductIsPomItem(id) || Ids::ProductIsTierFreeTicket(id) ||
           Ids::ProductIsTierStarterKit(id) || Ids::ProductIsMissionReplace(id) || Ids::ProductIsMissionGetNew(id) ||
           Ids::ProductIsPiggyBank(id);
}

int QuantityOf(const std::vector<golf::product_info>& products, int id, int whenMissing) {
    auto found = std::find_if(products.begin(), products.end(), [&](const golf::product_info& product) { return product.id == id; });
    return found == products.end() ? whenMissing : found->quantity;
}

/// The change that makes a balance the final amount, also beyond the range of whole numbers on the wire.
int Difference(uint64_t finalAmount, uint64_t balance) {
    return static_cast<int32_t>(static_cast<uint32_t>(finalAmount) - static_cast<uint32_t>(balance));
}

}  // namespace

Event<>& UserProducts::changeLuckyShotDelegate() {
    static Event<> changed;
    return changed;
}

UserProducts::UserProducts(const golf::session_state& sessionData) {
    if (IBoxOwner* boxes = RoomAbove<IBoxOwner>()) boxes->ResetBoxes();
    for (const golf::product_info& product : sessionData.products) TakeProduct(product, sessionData.products);
}

void UserProducts::TakeProduct(const golf::product_info& product, const std::vector<golf::product_info>& all) {
    const int id = product.id;
    if (HandOn(id, product.quantity)) return;
    if (IsKeptHere(id)) productsOwned.AddUnique(id, {id, product.quantity});
    if (!Ids::ProductIsClub(id)) return;
    IClubOwner* clubs = RoomAbove<IClubOwner>();
    const IClubOwner::Club club = clubs ? clubs->FindClub(id) : IClubOwner::Club();
    if (club.cardsId) clubs->UpdateClubQuantity(id, product.quantity, QuantityOf(all, club.cardsId, 1));
}

bool UserProducts::HandOn(int id, int amount) {
    if (Ids::ProductIsBag(id) || Ids::ProductIsTimedBag(id)) {
        if (IBoxOwner* boxes = RoomAbove<IBoxOwner>()) boxes->AddBoxes(id, amount);
    } else if (Ids::ProductIsBallPower(id)) {
        if (IBallPowerOwner* powers = RoomAbove<IBallPowerOwner>()) powers->SetBallPowerQuantity(id, amount);
    } else if (Ids::ProductIsLuckyShot(id)) {
        SetLuckyShotOwned(amount);
    } else if (Ids::ProductIsBadge(id)) {
        if (IBadgeOwner* badges = RoomAbove<IBadgeOwner>()) badges->AddBadge(id);
    } else {
        return false;
    }
    return true;
}

int UserProducts::GetFreeTicketsAmount(int freeTicketId) const {
    const ProductInfo* tickets = GetProductInfo(freeTicketId);
    return tickets ? tickets->quantity : 0;
}

void UserProducts::UpdateProduct(int productId, golf::user_info_update::type_enum type, uint64_t finalAmount, bool shouldEquip) {
    if (IWaitingPopup* popup = RoomAbove<IWaitingPopup>()) popup->Hide();
    const PlayerData* player = PlayerData::Instance();
    Expect(player != nullptr, "products changed without a player");
    CurrenciesData& balances = *player->CurrenciesData;
    switch (type) {
        case golf::user_info_update::coins: return balances.AddSoftCurrency(Difference(finalAmount, balances.SoftCurrency));
        case golf::user_info_update::cash: return balances.AddHardCurrency(Difference(finalAmount, balances.HardCurrency));
        case golf::user_info_update::product: return HandleProduct(productId, static_cast<int>(finalAmount), shouldEquip);
        default: return;
    }
}

void UserProducts::HandleProduct(int productId, int finalAmount, bool shouldEquip) {
    if (Ids::ProductIsCustomizationItem(productId)) {
        HandleCustomizationItem(productId, finalAmount, shouldEquip);
    } else if (Ids::ProductIsClubQuantity(productId)) {
        HandleClubCards(productId, finalAmount, shouldEquip);
    } else if (!HandOn(productId, finalAmount)) {
        UpdateProductsOwnedDict(productId, finalAmount);
    }
}

void UserProducts::HandleCustomizationItem(int productId, int finalAmount, bool shouldEquip) {
    const bool wasOwned = IsProductOwned(productId);
    UpdateProductsOwnedDict(productId, finalAmount);
    if (wasOwned) return;
    OnNewItem(productId);

    Settings& settings = Settings::Player();
    const int order = settings.GetInt(nextFoundOrderKey, 1);
    settings.SetInt(foundOrderKey + std::to_string(productId), order);
    settings.SetInt(nextFoundOrderKey, order + 1);

    if (IItemOwner* items = RoomAbove<IItemOwner>()) {
        items->UpdateFoundOrderOfItem(productId, order);
        if (shouldEquip) items->EquipBallItem(productId);
    }
}

void UserProducts::HandleClubCards(int productId, int finalAmount, bool shouldEquip) {
    IClubOwner* clubs = RoomAbove<IClubOwner>();
    const IClubOwner::Club club = clubs ? clubs->FindClubByCards(productId) : IClubOwner::Club();
    if (!club.cardsId) return;
    if (club.level < 1) OnNewItem(club.id);
    clubs->UpdateClubQuantity(club.id, std::max(club.level, 1), finalAmount);
    if (shouldEquip) clubs->EquipClub(club.id);
}

void UserProducts::UpdateProductsOwnedDict(int productId, int finalAmount) {
    if (ProductInfo* owned = productsOwned.Find(productId))
        owned->quantity = finalAmount;
    else
        productsOwned.AddUnique(productId, {productId, finalAmount, false, true});
}

void UserProducts::SetLuckyShotOwned(int quantity) {
    luckyShotAvailable = quantity;
    changeLuckyShotDelegate().Raise();
}

void UserProducts::UpdateLuckyShotOwned(int delta) {
    SetLuckyShotOwned(luckyShotAvailable + delta);
    if (luckyShotAvailable < 0) SetLuckyShotOwned(0);
}

void UserProducts::OnNewItem(int equipId) {
    if (IsNewItem(equipId)) return;
    if (ProductInfo* owned = productsOwned.Find(equipId)) owned->isNew = true;
    isNewItems.push_back(equipId);
    NewItemsChanged();
}

void UserProducts::UpdateNewItems(int equipId) {
    if (std::erase(isNewItems, equipId) == 0) return;
    if (ProductInfo* owned = productsOwned.Find(equipId)) owned->isNew = false;
    NewItemsChanged();
}

void UserProducts::FreeNewItems() {
    for (int id : isNewItems)
        if (ProductInfo* owned = productsOwned.Find(id)) owned->isNew = false;
    isNewItems.clear();
    NewItemsChanged();
}

bool UserProducts::IsNewItem(int equipId) const {
    return std::find(isNewItems.begin(), isNewItems.end(), equipId) != isNewItems.end();
}

void UserProducts::NewItemsChanged() const {
    if (INewItemsBadge* badge = RoomAbove<INewItemsBadge>()) badge->UpdateUpgradeCount();
    Settings::Player().SetText(NewItemsKey(), SetupNewItemsString());
}

void UserProducts::ParseNewItem() {
    ReadNewItemsString(Settings::Player().GetText(NewItemsKey()));
}

std::string UserProducts::SetupNewItemsString() const {
    std::string text;
    for (int id : isNewItems) text += (text.empty() ? "" : ",") + std::to_string(id);
    return text.empty() ? "-1" : text;
}

void UserProducts::ReadNewItemsString(std::string_view text) {
    for (const std::string& piece : CellText::Split(text, ',')) {
        const std::optional<int> id = Numbers::ParseInt(piece);
        if (!id || *id == -1) continue;
        isNewItems.push_back(*id);
        ProductInfo* owned = Ids::ProductIsCustomizationItem(*id) ? productsOwned.Find(*id) : nullptr;
        if (owned) owned->isNew = true;
    }
}
