#include "shop/piggybank/UIPiggyBankItem.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/Translation.h"
#include "core/utils/GameUtils.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "menu/doors/Purchases.h"
#include "rewards/prizes/ProductPicture.h"
#include "shop/piggybank/GolfPiggyBankManager.h"
#include "shop/piggybank/PiggyBankPopups.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIPiggyBankItem) {
    FIELDS(tfDesc, tfLevel, tfBalloon, bar, imgPiggyBank, imgPiggyBankProgress, imgPiggyBankCompleted, fullGlow, rewardPanel, rewardItem,
           tfBtnCost, imgBtn, buyLook, waitLook, goBalloon);
    METHODS(Signal_OnPiggyBankBuyClick, Signal_OnPiggyBankInfoBagClick);
}

void UIPiggyBankItem::Setup() {
    const GolfPiggyBankManager* manager = GolfPiggyBankManager::Instance();
    const PiggyBank::PiggyBankStatus* bank = manager ? manager->GetStatus() : nullptr;
    if (!bank) return;
    const bool isFull = bank->IsCompleted();
    imgPiggyBank->SetSprite((isFull ? imgPiggyBankCompleted : imgPiggyBankProgress).Get());
    fullGlow->SetActive(isFull);
    tfDesc->SetKey(isFull ? "piggy_bank_description_completed" : "piggy_bank_description");
    tfLevel->SetText(Translation::Text("piggy_bank_level", {{"$", bank->id}}));
    bar->Show(static_cast<std::uint32_t>(bank->current_progression), static_cast<std::uint32_t>(bank->max_progression));
    if (isFull) bar->SetText(Translation::Text("piggy_bank_full_bar"));
    ShowRewards(bank->rewards);
    ShowPrice();
    disapearRoutine.Stop();
    goBalloon->SetActive(false);
    tfBalloon->SetKey("piggy_bank_balloon_buy_button");
}

/// Null for what isn't a card.
static const RandomItemConfig* CardOf(int product) {
    return ConfigurationHandlers::Current().productsPlaceholders->GetItem(product);
}
/// Money comes first, then golden shots, then cards from the rarest down.
static int PlaceOf(int product) {
    if (ProductIdsMapper::ProductIsHardCurrency(product) || ProductIdsMapper::ProductIsSoftCurrency(product)) return 0;
    const RandomItemConfig* card = CardOf(product);
    return card ? 5 - static_cast<int>(card->Rarity) : 1;
}

void UIPiggyBankItem::ShowRewards(std::vector<PiggyBank::PiggyBankReward> all) {
    std::ranges::stable_sort(all, {}, [](const auto& reward) { return PlaceOf(reward.productID); });
    GameUtils::DestroyChildren(*rewardPanel, true);
    for (const auto& [product, quantity] : all) {
        if (quantity < 1) continue;
        const RandomItemConfig* card = CardOf(product);
        constexpr const char* cards[] = {"sp_CardCommon", "sp_CardPremium", "sp_CardVip", "sp_CardVip"};  // by rarity
        const ProductPicture picture = ProductPicture::Of(product);
        const SceneObject& reward = *Layout::Create(rewardItem, rewardPanel.Get());
        reward.GetInChildren<Text>(true)->SetText(picture.isCurrency ? Numbers::Grouped(quantity) : "x" + std::to_string(quantity));
        reward.FindDeep("icon")->Get<ImageView>()->SetSprite(card ? Sprite::Find(cards[static_cast<size_t>(card->Rarity)])
                                                                  : picture.sprite);
    }
}

void UIPiggyBankItem::ShowPrice() {
    const GolfPiggyBankManager& manager = *GolfPiggyBankManager::Instance();
    const PiggyBank::PiggyBankStatus& bank = *manager.GetStatus();
    isProductAvailable = true;
    if (manager.IsPiggyBankOwned()) {
        tfBtnCost->ActiveObject(false);
    } else if (manager.IsPiggyBankInAppPurchase()) {
        const IPurchases* store = RoomAbove<IPurchases>();
        const auto offer = store ? store->Find(bank.productId) : std::nullopt;
        isProductAvailable = offer.has_value();
        tfBtnCost->SetupAndActivate(offer ? offer->price : "error", false, {});
    } else {
        tfBtnCost->SetupAndActivate(bank.cost.Cost, bank.cost.Currency);
    }
    imgBtn->SetSprite((bank.IsCompleted() && isProductAvailable ? buyLook : waitLook).Get());
}

void UIPiggyBankItem::Signal_OnPiggyBankBuyClick() {
    GolfPiggyBankManager& manager = *GolfPiggyBankManager::Instance();
    if (!manager.IsPiggyBankCompleted()) {
        if (!disapearRoutine) disapearRoutine = Start(ShowBalloon());
    } else if (isProductAvailable) {
        manager.TryBuyPiggyBankRequest();
    }
}

Routine UIPiggyBankItem::ShowBalloon() {
    constexpr float readingTime = 2;  // seconds
    GameSounds::Play("refused");
    goBalloon->SetActive(true);
    co_await Seconds(readingTime);
    goBalloon->SetActive(false);
}

void UIPiggyBankItem::Signal_OnPiggyBankInfoBagClick() {
    UIManager::Instance->Show<UIPiggyBankInfoBagPopup>();
}

void UIPiggyBankItem::OnEnable() {
    if (GolfPiggyBankManager* manager = GolfPiggyBankManager::Instance()) {
        manager->OnPiggyBankStatusChangedAction.WhileActive(this, &UIPiggyBankItem::Setup);
        manager->OnPiggyBankStatusUpdatedAction.WhileActive(this, [this](int, int) { Setup(); });
    }
    if (IPurchases* store = RoomAbove<IPurchases>()) store->OffersChanged.WhileActive(this, &UIPiggyBankItem::Setup);
}
