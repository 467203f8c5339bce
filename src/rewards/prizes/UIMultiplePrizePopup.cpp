#include "rewards/prizes/UIMultiplePrizePopup.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/time/TimeManager.h"
#include "core/utils/GameUtils.h"
#include "engine/objects/Layout.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/prizes/ProductPicture.h"
#include "ui/GameSounds.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPrizeItem) {
    Field("icon", &UIPrizeItem::icon);
    Field("frame", &UIPrizeItem::frame);
    Field("tfDescr", &UIPrizeItem::tfDescr);
    Field("loader", &UIPrizeItem::loader);
    Field("collectFx", &UIPrizeItem::collectFx);
}
REGISTER(UIMultiplePrizePopup, UIPopup) {
    Field("TfTitle", &UIMultiplePrizePopup::TfTitle);
    Field("tfCollect", &UIMultiplePrizePopup::tfCollect);
    Field("tfYourItems", &UIMultiplePrizePopup::tfYourItems);
    Field("collectBtn", &UIMultiplePrizePopup::collectBtn);
    Field("list", &UIMultiplePrizePopup::list);
    Field("buttonClose", &UIMultiplePrizePopup::buttonClose);
    Field("PrizeRoot", &UIMultiplePrizePopup::PrizeRoot);
    Field("row", &UIMultiplePrizePopup::row);
    Method("Signal_OnCollectRelease", &UIMultiplePrizePopup::Signal_OnCollectRelease);
}

// A line

int UIPrizeItem::ProductId() const {
    if (update.type == golf::user_info_update::cash) return ProductIdsMapper::HardCurrency;
    if (update.type == golf::user_info_update::coins) return ProductIdsMapper::SoftCurrency;
    return update.product_id;
}

void UIPrizeItem::Setup(const golf::user_info_update& next) {
    update = next;
    const ProductPicture picture = ProductPicture::Of(ProductId());
    tfDescr->SetText(picture.Describe(update.delta_amount));
    constexpr const char* frames[] = {"card_blue", "card_yellow", "card_purple", "card_red"};
    frame->SetSpriteNamed(frames[static_cast<size_t>(picture.rarity)]);
    ShowPicture();
}

/// Pictures of clubs and items come when their models are there.
void UIPrizeItem::ShowPicture() {
    Sprite* sprite = ProductPicture::Of(ProductId()).sprite;
    icon->SetSprite(sprite);
    icon->Object().SetActive(sprite != nullptr);
    loader->SetActive(!sprite);
    pictureTriedAt = sprite ? -1 : TimeManager::time();
}

void UIPrizeItem::OnFrame() {
    constexpr double tryAgainAfter = 1;  // seconds
    if (pictureTriedAt >= 0 && TimeManager::time() > pictureTriedAt + tryAgainAfter) ShowPicture();
}

float UIPrizeItem::Collect(bool withEffect) {
    if (withEffect && collectFx) collectFx->SetActive(true);
    if (!IsCurrency()) return withEffect ? 0.15f : 0;
    // The balance has it already: the counter follows from where it was.
    const CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    const bool isHard = update.type == golf::user_info_update::cash;
    const int before = GameUtils::CurrencyTrim(isHard ? balances.PrevHardCurrency : balances.PrevSoftCurrency);
    UIManager::Instance->Show<UICurrencyFeedback>()->AddCurrency(
        before, update.delta_amount, isHard ? UICurrencyAnimationData::Hard : UICurrencyAnimationData::Soft, icon->Object().Position());
    GameSounds::Play(isHard ? "collect_gems" : "collect_coins");
    return 0.4f;
}

// The popup

void UIMultiplePrizePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    SetupTexts("promo_acquisition_title", "purchase_completed_descr", "menu_collect");
    collectBtn->SetAlpha(1);
    AppStateManager::ChangeMinor("MultiplePrizePopup");
}

void UIMultiplePrizePopup::PlayShowSound() {
    GameSounds::Play("menu_congratulation_panel");
}

void UIMultiplePrizePopup::SetupTexts(const std::string& titleTag, const std::string& descrTag, const std::string& collectTag) {
    TfTitle->SetKey(titleTag);
    tfYourItems->SetKey(descrTag);
    tfCollect->SetKey(collectTag);
}

void UIMultiplePrizePopup::Setup(const std::vector<golf::user_info_update>& products, std::function<void()> continueCallback,
                                 bool showCloseButton) {
    buttonClose->SetActive(showCloseButton);
    action = std::move(continueCallback);
    for (const Ref<UIPrizeItem>& item : prizeItems)
        if (item) item->Object().DestroyNow();
    prizeItems.clear();
    boxesCategoryToOpen.clear();
    for (const golf::user_info_update& update : products) {
        const bool isWrapping =
            update.type == golf::user_info_update::product &&
            (ProductIdsMapper::ProductIsPromotion(update.product_id) || ProductIdsMapper::ProductIsPomItem(update.product_id));
        if (isWrapping) continue;
        auto* item = Layout::Create(row, PrizeRoot.Get())->Get<UIPrizeItem>();
        item->Setup(update);
        prizeItems.emplace_back(item);
        if (BoxesManager::IsBox(update.product_id))
            boxesCategoryToOpen.insert(boxesCategoryToOpen.end(), static_cast<size_t>(std::max(update.delta_amount, 0)),
                                       BoxesManager::GetCategoryFromInt(update.product_id));
    }
    if (!boxesCategoryToOpen.empty()) BoxesManager::Instance()->AddBoxBought(boxesCategoryToOpen);

    constexpr float mostHeight = 560;
    list->SetHeight(std::min(RectPlace::Of(*PrizeRoot).PreferredHeight(), mostHeight));
}

void UIMultiplePrizePopup::Signal_OnCollectRelease() {
    if (IsHiding() || collectBtn->Alpha() < 1) return;
    collectBtn->SetAlpha(0);
    Start(Collect());
}

Routine UIMultiplePrizePopup::Collect() {
    bool hadCurrency = false;
    for (const Ref<UIPrizeItem>& item : std::vector(prizeItems)) {
        if (!item) continue;
        hadCurrency |= item->IsCurrency();
        co_await SecondsOrTap(item->Collect(itemCollectAnimEnabled));
    }
    co_await SecondsOrTap((hadCurrency ? 1.0f : 0) + std::max(additiveDelayBeforeClosePopup, 0.0f));
    UIManager::Instance->Get<UIFooter>()->OnRefreshBadgeState();
    const auto next = std::exchange(*action, {});
    UIManager::Instance->Hide(*this);
    if (next)
        next();
    else if (!boxesCategoryToOpen.empty())
        BoxesManager::Instance()->OpenMultipleBox(true);
}

void UIMultiplePrizePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
    itemCollectAnimEnabled = false;
    additiveDelayBeforeClosePopup = 0;
    if (AppStateManager* state = AppStateManager::Instance()) state->Back();
}
